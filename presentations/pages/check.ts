// Proves that a page can be shown, before it is needed.

import type { DeckDetails } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { openPdf } from '../../common/ui-actions.ts'
import { checkMediaFile } from '../../media/clips.ts'
import { drawAuthoredSlide } from '../../slides/slide-objects.ts'
import { drawPdfPage } from './pdf.ts'
import { mediaAt, readDetails } from './records.ts'
import { readPageMedia, readStoredPage } from './stored-page.ts'

const drawnScale = 0.2
const pdfSide = 320

export interface PresentationCheck {
  /** Fails with the cause `update` when the document has another one by now. */
  revision?: string
  checkMedia?: boolean
  mediaIndex?: number
}

async function checkPage(
  { deckId, revision }: DeckDetails,
  page: number,
  signal: AbortSignal,
  { checkMedia = false, mediaIndex }: PresentationCheck,
): Promise<void> {
  const slide = await readStoredPage({ deckId, revision, page })
  if (!slide) throw new Error(t('该页已移除，请重新选择。'))
  await drawAuthoredSlide(document.createElement('canvas'), slide, drawnScale)
  const media = checkMedia ? mediaAt(slide, mediaIndex) : undefined
  if (media) await checkMediaFile(media.type, (await readPageMedia(media)).blob, signal)
}

async function checkPdf(deckId: string, page: number, signal: AbortSignal): Promise<void> {
  const file = await storage.get('presentations', deckId)
  if (!(file instanceof Blob)) throw new Error(t('找不到演示文件。'))
  const pdf = await openPdf(file)
  try {
    await drawPdfPage(document.createElement('canvas'), pdf, page, pdfSide, signal)
  } finally {
    await pdf.loadingTask.destroy()
  }
}

async function check(deckId: string, page: number, signal: AbortSignal, options: PresentationCheck): Promise<void> {
  const details = await readDetails(deckId)
  if (!details) throw new Error(t('演示文件已不在文件列表中。'))
  if (options.revision && details.revision !== options.revision) {
    throw new Error(t('文档版本已更新。'), { cause: 'update' })
  }
  signal.throwIfAborted()
  await (details.revision ? checkPage(details, page, signal, options) : checkPdf(deckId, page, signal))
}

/** Fails with the reason. Reading and drawing know nothing of the signal, so it ends the wait for them. */
export function checkPresentation(
  deckId: string,
  page: number,
  signal: AbortSignal,
  options: PresentationCheck = {},
): Promise<void> {
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  const abort = () => reject(signal.reason)
  if (signal.aborted) abort()
  signal.addEventListener('abort', abort)
  check(deckId, page, signal, options)
    .then(resolve, reject)
    .finally(() => signal.removeEventListener('abort', abort))
  return promise
}
