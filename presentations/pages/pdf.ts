// Documents from older libraries that are still kept as PDF files.

import type { PDFDocumentProxy } from 'pdfjs-dist'
import { t } from '../../common/i18n.ts'
import { isAssetReference, storage } from '../../common/storage.ts'
import { openPdf } from '../../common/ui-actions.ts'
import type { PresentationDocument } from '../../slides/types.ts'

let opened: { deckId: string; pdf: Promise<PDFDocumentProxy> } | undefined

async function openStored(deckId: string): Promise<PDFDocumentProxy> {
  const stored = await storage.get('presentations', deckId, { files: false })
  if (!stored) throw new Error(t('找不到演示文件，请重新导入。'))
  const source = (stored as PresentationDocument).importSource as { pdf?: unknown } | undefined
  const file = await storage.files(isAssetReference(stored) ? stored : source?.pdf)
  if (!(file instanceof Blob)) throw new Error(t('找不到原稿 PDF。'))
  return openPdf(file)
}

/** The opened document, kept until another one is asked for. */
export function getPdf(deckId: string): Promise<PDFDocumentProxy> {
  if (opened?.deckId === deckId) return opened.pdf
  opened?.pdf.then(pdf => pdf.loadingTask.destroy()).catch(() => {})
  const entry = { deckId, pdf: openStored(deckId) }
  opened = entry
  entry.pdf.catch(() => {
    if (opened === entry) opened = undefined
  })
  return entry.pdf
}

/** Draws the page with a longer side of that many pixels; the signal ends it with a failure. */
export async function drawPdfPage(
  canvas: HTMLCanvasElement,
  pdf: PDFDocumentProxy,
  number: number,
  longerSide: number,
  signal: AbortSignal,
): Promise<void> {
  if (number > pdf.numPages) throw new Error(t('该页已移除，请重新选择。'))
  const page = await pdf.getPage(number)
  signal.throwIfAborted()
  const { width, height } = page.getViewport({ scale: 1 })
  const viewport = page.getViewport({ scale: longerSide / Math.max(width, height) })
  canvas.width = Math.ceil(viewport.width)
  canvas.height = Math.ceil(viewport.height)
  const task = page.render({ canvas, viewport })
  signal.addEventListener('abort', () => task.cancel(), { once: true })
  await task.promise
}
