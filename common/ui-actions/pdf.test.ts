/*
 * Opens and draws PDF files in a real browser page, with the renderer fetched through the desktop
 * router from the built program. The page is opened once and shared; each test hands its bytes to
 * `draw`, which answers a number for a drawn page and a text for a failure.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { createRouter } from '../../desktop/router.ts'
import { openPart } from '../../testing/browser.ts'
import { buildIfChanged, builtFile } from '../../testing/program.ts'
import type * as actions from '../ui-actions.ts'

declare const part: typeof actions

let page: Page

beforeAll(async () => {
  buildIfChanged()
  const nothing = async () => new Response(null, { status: 404 })
  const route = createRouter({
    applicationDirectory: builtFile('app'),
    library: { handle: nothing },
    fileLibrary: { serve: nothing },
    contentRoutes: [],
  })
  ;({ page } = await openPart('common/ui-actions.ts', {
    // Only the path is kept, so the router sees its own origin whatever host the page asked.
    handle: ({ url }) => route(new Request(`hanxing://app${new URL(url).pathname}`)),
  }))
})

/** Opens the file with the served renderer; gives the share of dark pixels on its first page, or the failure. */
function draw(bytes: Uint8Array): Promise<number | string> {
  return page.evaluate(async encoded => {
    try {
      const pdf = await part.openPdf(await (await fetch(`data:application/pdf;base64,${encoded}`)).blob())
      const first = await pdf.getPage(1)
      const viewport = first.getViewport({ scale: 4 })
      const canvas = Object.assign(document.createElement('canvas'), { width: viewport.width, height: viewport.height })
      await first.render({ canvas, viewport }).promise
      await pdf.loadingTask.destroy()
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      // Looks at the red byte of each pixel's four. A white page gives 0 and an untouched canvas
      // 1, so neither passes for half dark.
      const dark = data.filter((value, index) => index % 4 === 0 && value < 128).length
      return dark / (canvas.width * canvas.height)
    } catch (error) {
      // Puts `Error: ` before the message, as the expected texts below have it.
      return String(error)
    }
  }, Buffer.from(bytes).toString('base64'))
}

// The left half of each page is dark.
test.each(['fax.pdf', 'jpeg-2000.pdf'])('a scanned page is drawn: %s', async name => {
  const bytes = readFileSync(resolve(import.meta.dirname, '../../testing/scans', name))
  // One decimal digit allows a difference below 0.05.
  expect(await draw(bytes)).toBeCloseTo(0.5, 1)
})

/**
 * `/O` and `/U` take 32 bytes each; this filler fits no password, so opening stops at the demand
 * for one.
 */
const protectedPdf = `%PDF-1.4
1 0 obj << /Type /Catalog /Pages 2 0 R >> endobj
2 0 obj << /Type /Pages /Kids [] /Count 0 >> endobj
3 0 obj << /Filter /Standard /V 1 /R 2 /P -4 /O (${'o'.repeat(32)}) /U (${'u'.repeat(32)}) >> endobj
trailer << /Root 1 0 R /Encrypt 3 0 R /ID [(one) (two)] >>`

test.each([
  ['protected', protectedPdf, 'Error: 这份 PDF 有密码保护，请先解除密码。'],
  ['broken', '%PDF-1.4 and then nothing', 'Error: 无法读取这份 PDF，文件可能已损坏。'],
])('a %s file fails with a sentence of its own', async (_, text, message) => {
  expect(await draw(Buffer.from(text))).toBe(message)
})
