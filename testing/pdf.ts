// PDF files for tests, from the drawing orders of each page.

export interface PdfPageMarkup {
  /** Points; a page of the 16:9 format without it. */
  size?: [width: number, height: number]
  /** Drawing orders; the font `/F1` is there. */
  content?: string
  /** The dictionaries of its annotations. */
  annotations?: string[]
}

export function makePdf(pages: readonly PdfPageMarkup[]): Uint8Array<ArrayBuffer> {
  const objects = [
    '',
    '<< /Type /Catalog /Pages 2 0 R >>',
    '',
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ]
  const kids = pages.map(({ size = [960, 540], content = '', annotations = [] }) => {
    objects.push(`<< /Length ${content.length} >>\nstream\n${content}\nendstream`)
    const id = objects.push(
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${size.join(' ')}] /Contents ${objects.length - 1} 0 R
        /Resources << /Font << /F1 3 0 R >> >> /Annots [${annotations.map(entry => `<< /Type /Annot ${entry} >>`).join(' ')}] >>`,
    )
    return `${id - 1} 0 R`
  })
  objects[2] = `<< /Type /Pages /Kids [${kids.join(' ')}] /Count ${kids.length} >>`
  const body = objects.map((object, id) => (id ? `${id} 0 obj ${object} endobj\n` : '')).join('')
  return new TextEncoder().encode(`%PDF-1.4\n${body}trailer << /Root 1 0 R >>`)
}
