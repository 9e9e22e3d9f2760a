// Runs in a test's page: takes the pages of a PDF apart, and draws what came of them beside the renderer's own drawing.
import { openPdf } from '../common/ui-actions.ts'
import { type ExtractedPage, extractPdfPage } from '../presentations/pdf-elements.ts'
import { importedSlideAspectRatio, scaleFields, slidePageSize } from '../slides/slide-geometry.ts'
import { drawAuthoredSlide, type SlideCanvas } from '../slides/slide-objects.ts'
import { drawnScale, wrongPixels } from './page-likeness.ts'

export interface TakenPage extends ExtractedPage {
  /**
   * What the comparison of our drawing with the renderer's gave for this page, both of them `size`
   * large.
   */
  wrongPixels: number
}

export async function takePages(pdf: Blob): Promise<TakenPage[]> {
  const document = await openPdf(pdf)
  const taken: TakenPage[] = []
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number)
    const natural = page.getViewport({ scale: 1 })
    const aspectRatio = importedSlideAspectRatio(natural.width, natural.height)
    const { width, height } = slidePageSize({ aspectRatio })
    // Filling large canvases would take the most time.
    const size = { width: width * drawnScale, height: height * drawnScale }
    // The smaller ratio fits the whole page in: 600 by 800 within 960 by 540 gives min(1.6,
    // 0.675), so the height decides and room is left at the sides.
    const viewport = page.getViewport({ scale: Math.min(size.width / natural.width, size.height / natural.height) })
    const canvas = createCanvas(Math.ceil(viewport.width), Math.ceil(viewport.height))
    const rendering = page.render({ canvas, viewport, background: 'white', recordOperations: true })
    await rendering.promise
    // The extraction is given the canvas and the render task, hence the wait for its promise
    // before.
    const extracted = await extractPdfPage(page, viewport, rendering, canvas.width, canvas.height, size)
    for (const element of extracted.elements) {
      // The elements were extracted at `size`, and the drawing below is given `drawnScale` again,
      // so places and type sizes go back to slide units first. At a scale of 0.5, an x of 100
      // becomes 200.
      scaleFields(element, ['x', 'y', 'width', 'height', 'pdfBaseline'], 1 / drawnScale)
      scaleFields(element.style, ['size'], 1 / drawnScale)
    }

    const theirs = createCanvas(size.width, size.height)
    const context = theirs.getContext('2d')!
    context.fillStyle = 'white'
    context.fillRect(0, 0, size.width, size.height)
    // Half of the difference on each side centres the page on the white: 405 within 960 starts at
    // 277.5.
    context.drawImage(canvas, (size.width - canvas.width) / 2, (size.height - canvas.height) / 2)
    const ours = createCanvas(1, 1) as SlideCanvas
    const slide = { title: '', body: '', theme: 'light', layout: 'center', aspectRatio, ...extracted }
    await drawAuthoredSlide(ours, slide, drawnScale)
    taken.push({ ...extracted, wrongPixels: wrongPixels(ours, theirs, size) })
    page.cleanup()
  }
  await document.loadingTask.destroy()
  return taken
}

/**
 * Stands outside `takePages`, where `document` means the PDF.
 */
const createCanvas = (width: number, height: number) =>
  Object.assign(document.createElement('canvas'), { width, height })
