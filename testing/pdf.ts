// PDF files for tests, from the drawing orders of each page.

interface Photo {
  jpeg: Uint8Array
  width: number
  height: number
}

export interface PdfPageMarkup {
  /** Points; a page of the 16:9 format without it. */
  size?: [width: number, height: number]
  /** Covers the page, below what is drawn. */
  photo?: Photo
  /** Drawing orders; the font `/F1` is there. */
  content?: string
  /** The dictionaries of its annotations. */
  annotations?: string[]
}

const stream = (fields: string, content: string) =>
  `<< ${fields} /Length ${content.length} >>\nstream\n${content}\nendstream`

const photoStream = ({ jpeg, width, height }: Photo) =>
  stream(
    `/Type /XObject /Subtype /Image /Filter /DCTDecode /ColorSpace /DeviceRGB /BitsPerComponent 8 /Width ${width} /Height ${height}`,
    Buffer.from(jpeg).toString('latin1'),
  )

export function makePdf(pages: readonly PdfPageMarkup[]): Uint8Array<ArrayBuffer> {
  // By their numbers, which begin with 1; the second is the list of pages.
  const objects = [
    '',
    '<< /Type /Catalog /Pages 2 0 R >>',
    '',
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ]
  const add = (object: string) => `${objects.push(object) - 1} 0 R`
  const kids = pages.map(({ size = [960, 540], photo, content = '', annotations = [] }) => {
    const background = photo ? `q ${size[0]} 0 0 ${size[1]} 0 0 cm /Photo Do Q ` : ''
    const pictures = photo ? `/XObject << /Photo ${add(photoStream(photo))} >>` : ''
    return add(
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${size.join(' ')}] /Contents ${add(stream('', background + content))}
        /Resources << /Font << /F1 3 0 R >> ${pictures} >>
        /Annots [${annotations.map(fields => `<< /Type /Annot ${fields} >>`).join(' ')}] >>`,
    )
  })
  objects[2] = `<< /Type /Pages /Kids [${kids.join(' ')}] /Count ${kids.length} >>`
  let file = '%PDF-1.4\n'
  const places = objects.slice(1).map((object, index) => {
    const place = file.length
    file += `${index + 1} 0 obj ${object} endobj\n`
    return `${`${place}`.padStart(10, '0')} 00000 n \n`
  })
  const table = `xref\n0 ${objects.length}\n0000000000 65535 f \n${places.join('')}`
  const end = `${table}trailer << /Root 1 0 R /Size ${objects.length} >>\nstartxref\n${file.length}\n%%EOF`
  return new Uint8Array(Buffer.from(file + end, 'latin1'))
}
