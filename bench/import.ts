// What the import of slide files costs beside the same work done bare, how long it holds the console, and its memory.
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { closeBrowser, openPart } from '../testing/browser.ts'
import { convertWithOffice, type DeckFormat, type DeckName, hasOffice, makeDecks } from '../testing/decks.ts'
import type * as Part from '../testing/import-speed.ts'
import { makePdf } from '../testing/pdf.ts'
import { servePdfRenderer } from '../testing/pdf-renderer.ts'
import { startProgram } from '../testing/program.ts'
import { type Measure, readMemoryMb } from './measure.ts'

declare const part: typeof Part

const decks: DeckName[] = ['Focus', 'Freshes', 'Grey_Elegant', 'Vintage']
const rounds = 3
const longestPauseMs = 200
const photoPages = 100
const photoSize = { width: 1920, height: 1080 }
const memoryLookMs = 300
/**
 * Leaves room on a computer with 4 GB. Half of it is there before the import; of the rest the browser's collector lets
 * up to 250 MB more or less pile up from run to run.
 */
const photosLimitMb = 1200

interface Comparison {
  name: string
  format: DeckFormat
  task: 'timeReading' | 'timeDrawing' | 'timePdf'
  limit: number
  /** Does the bare work outside the page. */
  bare?(path: string): Promise<void>
}

async function compare({ name, format, task, limit, bare }: Comparison): Promise<Measure[]> {
  const paths = await makeDecks(decks, format)
  const { page, close } = await openPart('testing/import-speed.ts', {
    handle(request) {
      const path = paths[Number(/\/deck\/(\d)$/.exec(request.url)?.[1])]
      return path ? new Response(new Uint8Array(readFileSync(path))) : servePdfRenderer(request)
    },
  })
  const run = (index: number): Promise<Part.Timing> =>
    page.evaluate(async ([task, index]) => part[task](await (await fetch(`/deck/${index}`)).blob()), [
      task,
      index,
    ] as const)
  // The first import also loads what all of them need.
  await run(0)
  await bare?.(paths[0]!)
  const total = { ms: 0, bareMs: 0, pauseMs: 0 }
  for (let round = 0; round < rounds; round += 1) {
    for (const [index, path] of paths.entries()) {
      const { ms, bareMs = 0, pauseMs } = await run(index)
      const start = performance.now()
      await bare?.(path)
      total.ms += ms
      total.bareMs += bare ? performance.now() - start : bareMs
      total.pauseMs = Math.max(total.pauseMs, pauseMs)
    }
  }
  await close()
  await closeBrowser()
  return [
    { name, ms: total.ms / rounds, bareMs: total.bareMs / rounds, limit },
    { name: '  longest pause of the page meanwhile', ms: total.pauseMs, limit: longestPauseMs },
  ]
}

export async function measureDecks(): Promise<Measure[]> {
  if (!hasOffice) {
    console.log('The import of slide files is not measured: LibreOffice makes its decks, and there is none.')
    return []
  }
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  try {
    return [
      ...(await compare({
        name: 'four PPTX decks into records, against unpacking, parsing and decoding them once',
        format: 'pptx',
        task: 'timeReading',
        limit: 2,
      })),
      ...(await compare({
        name: 'four PPTX decks to drawn pages, against LibreOffice writing their PDF',
        format: 'pptx',
        task: 'timeDrawing',
        // The other road to these pages: at half of its wait, most of which goes into the photos, ours is clearly shorter.
        limit: 0.5,
        bare: path => convertWithOffice(folder, 'pdf', [path]),
      })),
      ...(await compare({
        name: 'four PDF decks, against their bare renderings with the encoding',
        format: 'pdf',
        task: 'timePdf',
        limit: 1.3,
      })),
    ]
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
}

/**
 * By its path, as the browser's own dialog does. Playwright would send the content as text in one message, which holds
 * up the page for minutes.
 */
async function chooseFile(page: Page, input: string, path: string): Promise<void> {
  await page.locator(input).waitFor({ state: 'attached' })
  const session = await page.context().newCDPSession(page)
  const expression = `document.querySelector(${JSON.stringify(input)})`
  const { result } = await session.send('Runtime.evaluate', { expression })
  await session.send('DOM.setFileInputFiles', { files: [path], objectId: result.objectId ?? '' })
  await session.detach()
}

export async function measurePhotos(): Promise<Measure[]> {
  const program = await startProgram()
  try {
    const page = await program.console()
    const jpeg = await page.evaluate(async ({ width, height }) => {
      const canvas = new OffscreenCanvas(width, height)
      const context = canvas.getContext('2d')!
      for (let spot = 0; spot < 20_000; spot += 1) {
        context.fillStyle = `hsl(${(spot * 137) % 360} 60% 50%)`
        context.fillRect((spot * 7919) % width, (spot * 104_729) % height, 40, 40)
      }
      const photo = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 })
      return btoa(Array.from(new Uint8Array(await photo.arrayBuffer()), byte => String.fromCharCode(byte)).join(''))
    }, photoSize)
    const photo = { jpeg: Buffer.from(jpeg, 'base64'), ...photoSize }
    const path = join(program.data, 'photos.pdf')
    writeFileSync(path, makePdf(Array(photoPages).fill({ photo })))

    let peakMb = 0
    const timer = setInterval(() => {
      peakMb = Math.max(peakMb, readMemoryMb(program))
    }, memoryLookMs)
    await page.click('#mode-presentation')
    await chooseFile(page, '[data-upload-for="presentation-file"] input', path)
    await page.locator('#presentation-booth').waitFor({ timeout: 0 })
    clearInterval(timer)
    return [
      { name: `a PDF of ${photoPages} pages with photos, all processes together`, mb: peakMb, limit: photosLimitMb },
    ]
  } finally {
    await program.close()
  }
}
