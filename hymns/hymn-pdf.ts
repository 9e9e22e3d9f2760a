// Draws pages of the PDF hymnal.
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { openPdf } from '../common/ui-actions.ts'

/** Pixels of a drawn page's longer side. */
const longerSide = 1920

/** Rounds up, but not for what a division left behind. */
const wholePixels = (length: number): number => Math.ceil(length - 0.001)

let hymnal: Promise<PDFDocumentProxy> | undefined

async function openHymnal(): Promise<PDFDocumentProxy> {
  try {
    const answer = await fetch('./local-hymns/new.pdf')
    if (!answer.ok) throw new Error(`The PDF hymnal answered ${answer.status}`)
    return await openPdf(await answer.blob())
  } catch (error) {
    hymnal = undefined
    throw error
  }
}

export async function renderPdfPage(number: number): Promise<HTMLCanvasElement> {
  hymnal ??= openHymnal()
  const page = await (await hymnal).getPage(number)
  const { width, height } = page.getViewport({ scale: 1 })
  const viewport = page.getViewport({ scale: longerSide / Math.max(width, height) })
  const canvas = document.createElement('canvas')
  canvas.width = wholePixels(viewport.width)
  canvas.height = wholePixels(viewport.height)
  await page.render({ canvas, viewport }).promise
  return canvas
}
