// Answers for the PDF renderer's files in a test's page, as the private origin does.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'

const folder = resolve(import.meta.dirname, '../node_modules/pdfjs-dist')
const moved: Record<string, string> = {
  'pdf.mjs': 'build/pdf.min.mjs',
  'pdf.worker.mjs': 'build/pdf.worker.min.mjs',
  'pdf.renderer.mjs': 'build/pdf.renderer.min.mjs',
}

/**
 * Gives undefined for a path that is not below `/pdfjs/`, so the caller can tell it apart.
 */
export function servePdfRenderer(request: Request): Response | undefined {
  const [, name] = /^\/pdfjs\/(.+)$/.exec(new URL(request.url).pathname) ?? []
  if (!name) return undefined
  const type = name.endsWith('js') ? 'text/javascript' : 'application/octet-stream'
  // `pdf.mjs` is read from `build/pdf.min.mjs`; a name that `moved` lacks counts as a path below
  // `folder`, and a file that does not exist throws.
  const content = readFileSync(resolve(folder, moved[name] ?? name))
  return new Response(new Uint8Array(content), { headers: { 'content-type': type } })
}
