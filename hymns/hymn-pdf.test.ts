/*
 * Draws pages of a tiny PDF hymnal in a browser and checks the size of each canvas. The request
 * handler plays the server: it gives out the pdf.js files and, once `isThere` is set, the hymnal
 * too. The order matters, since the first drawing has to fail before the later ones can show that
 * the failure was not kept.
 */
import { readFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import type * as hymnPdf from './hymn-pdf.ts'

declare const part: typeof hymnPdf

const renderer = resolve(import.meta.dirname, '../node_modules/pdfjs-dist/build')
const rendererFiles: Record<string, string> = { 'pdf.mjs': 'pdf.min.mjs', 'pdf.worker.mjs': 'pdf.worker.min.mjs' }

/** Two pages, one upright and one lying, of odd sizes. */
const hymnal = `%PDF-1.4
1 0 obj << /Type /Catalog /Pages 2 0 R >> endobj
2 0 obj << /Type /Pages /Kids [3 0 R 4 0 R] /Count 2 >> endobj
3 0 obj << /Type /Page /Parent 2 0 R /MediaBox [0 0 419.53 595.28] >> endobj
4 0 obj << /Type /Page /Parent 2 0 R /MediaBox [0 0 700.7 301] >> endobj
trailer << /Root 1 0 R >>`

test('a page of the PDF hymnal is drawn 1920 pixels long, and a hymnal that failed is opened again', async () => {
  let isThere = false
  const { page } = await openPart('hymns/hymn-pdf.ts', {
    async handle(request) {
      const { pathname } = new URL(request.url)
      if (pathname === '/local-hymns/new.pdf' && isThere) return new Response(hymnal)
      const file = rendererFiles[pathname.replace('/pdfjs/', '')]
      if (!file) return undefined
      return new Response(await readFile(resolve(renderer, file)), { headers: { 'content-type': 'text/javascript' } })
    },
  })
  const sizeOf = (number: number) =>
    page.evaluate(async number => {
      // A canvas cannot be handed out of the browser page, but its two measures can.
      const { width, height } = await part.renderPdfPage(number)
      return [width, height]
    }, number)
  await expect(sizeOf(1)).rejects.toThrow('404')
  isThere = true
  // The scale is 1920 / 595.28, about 3.2254, so the width of 419.53 becomes 1353.14 and is
  // rounded up to 1354.
  expect(await sizeOf(1)).toEqual([1354, 1920])
  expect(await sizeOf(2)).toEqual([1920, 825])
})
