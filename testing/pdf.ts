// PDF files for tests, from the drawing orders of each page, and the renderer that pages open them with.
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'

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

const renderer = resolve(import.meta.dirname, '../node_modules/pdfjs-dist')
const builtFiles: Record<string, string> = {
  'pdf.mjs': 'build/pdf.min.mjs',
  'pdf.worker.mjs': 'build/pdf.worker.min.mjs',
}

/** The answer to a page's request for a file of the renderer; nothing for other requests. */
export function servePdfRenderer({ url }: Request): Response | undefined {
  const { pathname } = new URL(url)
  if (!pathname.startsWith('/pdfjs/')) return undefined
  const name = pathname.slice('/pdfjs/'.length)
  const file = resolve(renderer, builtFiles[name] ?? name)
  if (!existsSync(file)) return undefined
  const type = name.endsWith('js') ? 'text/javascript' : 'application/octet-stream'
  return new Response(new Uint8Array(readFileSync(file)), { headers: { 'content-type': type } })
}
