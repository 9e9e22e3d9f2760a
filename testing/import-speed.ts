// Runs in a bench's page: times the import of slide files beside the same work done bare.
import { unzipSync } from 'fflate'
import type { PDFPageProxy } from 'pdfjs-dist'
import { openPdf } from '../common/ui-actions/pdf.ts'
import { parsePptx } from '../presentations/pptx-import.ts'
import { editableFromPdf, editableFromPptx } from '../presentations/presentation-import.ts'
import { slidePageSize } from '../slides/slide-geometry.ts'
import { drawAuthoredSlide } from '../slides/slide-objects.ts'
import type { Box, Slide } from '../slides/types.ts'

/**
 * Measures how long the import of a slide file takes and how long it blocks the page, with a plain
 * run of comparable work as the yardstick. Everything goes through time, which watches the page
 * with a timer while the work runs. For reading, the bare run comes first; for a PDF it has to
 * follow, because the imported slides tell it which pictures to render. Drawing has no bare
 * counterpart.
 */
export interface Timing {
  ms: number
  /** How long the page could do nothing else, at worst. */
  pauseMs: number
  /** The same work done bare. */
  bareMs?: number
}

async function time(work: () => Promise<unknown>): Promise<Timing> {
  const start = performance.now()
  let last = start
  let pauseMs = 0
  // A timer can't fire while the page is busy, so the gap between two looks shows the pause. Looks
  // at 0, 4 and 120 ms give a pause of 116.
  const look = () => {
    const now = performance.now()
    pauseMs = Math.max(pauseMs, now - last)
    last = now
  }
  const timer = setInterval(look)
  await work()
  clearInterval(timer)
  // One more look counts a pause that lasted until the work ended, and sets the end from which the
  // whole time is taken.
  look()
  return { ms: last - start, pauseMs }
}

async function readBare(deck: Blob): Promise<void> {
  const entries = unzipSync(new Uint8Array(await deck.arrayBuffer()))
  const parser = new DOMParser()
  for (const [name, bytes] of Object.entries(entries)) {
    if (/\.(xml|rels)$/.test(name)) parser.parseFromString(new TextDecoder().decode(bytes), 'text/xml')
    if (!/\.(png|jpe?g|gif)$/.test(name)) continue
    const picture = createImageBitmap(new Blob([bytes as Uint8Array<ArrayBuffer>]))
    // Each picture is decoded before the next begins, and its bitmap is closed at once to free the
    // memory. One that the browser can't decode is passed over, so that it doesn't end the run.
    await picture.then(
      bitmap => bitmap.close(),
      () => {},
    )
  }
}

export async function timeReading(deck: Blob): Promise<Timing> {
  const { ms: bareMs } = await time(() => readBare(deck))
  // Only the milliseconds of the bare run are kept; the pause is that of the import.
  return { ...(await time(() => parsePptx(deck))), bareMs }
}

/** From the file to the pictures of all its pages, without an office program. */
export function timeDrawing(deck: Blob): Promise<Timing> {
  return time(async () => {
    const { slides } = await editableFromPptx(deck, new File([deck], '.pptx'), '.pptx', {})
    const canvas = document.createElement('canvas')
    for (const slide of slides) await drawAuthoredSlide(canvas, slide)
  })
}

async function renderBare(page: PDFPageProxy, type: string, slide: Slide, part?: Box): Promise<void> {
  const size = slidePageSize(slide)
  const { width, height } = page.getViewport({ scale: 1 })
  // The smaller ratio keeps the whole page within the slide: a page of 960 × 540 on a slide of
  // 1920 × 1200 is scaled by 2, not by 2.22.
  const viewport = page.getViewport({ scale: Math.min(size.width / width, size.height / height) })
  const canvas = new OffscreenCanvas(Math.ceil(viewport.width), Math.ceil(viewport.height))
  await page.render({ canvas: canvas as unknown as HTMLCanvasElement, viewport }).promise
  let saved = canvas
  if (part) {
    saved = new OffscreenCanvas(Math.ceil(part.width), Math.ceil(part.height))
    // Drawing the page shifted by the box's own offset brings the corner of the box to the origin,
    // and the small canvas cuts off the rest.
    saved.getContext('2d')!.drawImage(canvas, -part.x, -part.y)
  }
  await saved.convertToBlob({ type, quality: 0.95 })
}

/** Two renderings for each page and one for each picture on it, all of them encoded. */
async function drawBare(file: Blob, slides: readonly Slide[]): Promise<void> {
  const pdf = await openPdf(file)
  for (const [index, slide] of slides.entries()) {
    // PDF pages count from 1 and slides from 0. This relies on the slides standing in the order of
    // the pages.
    const page = await pdf.getPage(index + 1)
    for (let turn = 0; turn < 2; turn += 1) await renderBare(page, 'image/webp', slide)
    for (const object of slide.elements ?? []) {
      if (object.kind === 'image') await renderBare(page, 'image/png', slide, object)
    }
    page.cleanup()
  }
  await pdf.loadingTask.destroy()
}

export async function timePdf(file: Blob): Promise<Timing> {
  let slides: Slide[] = []
  const timing = await time(async () => {
    // The slides leave through the outer variable, since time hands back nothing but the timing.
    slides = (await editableFromPdf(file, { openPdf, name: 'bench.pdf' })).slides
  })
  const { ms: bareMs } = await time(() => drawBare(file, slides))
  return { ...timing, bareMs }
}
