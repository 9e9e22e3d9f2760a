// Whole documents, read for what needs more of them than their pages one by one: the editor and the export.

import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { openPdf } from '../../../common/ui-actions.ts'
import { copyRecord, readSlide } from '../../../slides/slide-geometry.ts'
import type { PresentationDocument, Slide } from '../../../slides/types.ts'
import type { ImportSource } from '../../presentation-import.ts'

interface StoredDocument extends PresentationDocument {
  importSource?: ImportSource
}

type Progress = (text: string) => void

const loadImporter = () => import('../../presentation-import.ts')

/** Nothing when the library has no pages of it. One that is kept as PDF is converted, and stays as it is stored. */
export async function readDocument(
  { deckId, title }: DeckDetails,
  pdfName: string,
  progress: Progress,
): Promise<StoredDocument | undefined> {
  const stored = await storage.get('presentations', deckId)
  if (stored instanceof Blob) {
    const { editableFromPdf } = await loadImporter()
    return { ...(await editableFromPdf(stored, { openPdf, name: pdfName, progress })), title }
  }
  const { slides: given, ...document } = (stored ?? {}) as Partial<StoredDocument>
  const slides = Array.isArray(given) ? given.map(readSlide).filter(slide => slide !== undefined) : []
  return slides.length ? { title, ...document, slides } : undefined
}

/** The page still shows the picture of its source, though its own objects would do as well. */
const couldShowObjects = ({ sourceMode, needsOriginal }: Slide): boolean => sourceMode === 'original' && !needsOriginal

/** Lets imported pages show what can be edited, in place of their pictures. */
async function showObjects({ slides, importSource }: StoredDocument, progress: Progress): Promise<Slide[]> {
  const pdf = importSource?.pdf
  const lacksObjects = (slide: Slide) => couldShowObjects(slide) && slide.sourcePage && !slide.elements
  let rebuilt: Slide[] = []
  if (pdf && slides.some(lacksObjects)) {
    const { editableFromPdf } = await loadImporter()
    const { filename: name, extension, file: original } = importSource
    rebuilt = (await editableFromPdf(pdf, { openPdf, name, extension, original, progress })).slides
  }
  return slides.map(slide => {
    if (!couldShowObjects(slide)) return slide
    const source = lacksObjects(slide) ? rebuilt[slide.sourcePage! - 1] : undefined
    const { elements, sourceGraphics, conversionWarnings, sourceBackground, sourceViewport } = source ?? slide
    // Without objects the picture is all that there is of the page.
    if (!elements) return slide
    return {
      ...slide,
      elements: copyRecord(elements),
      sourceGraphics,
      conversionWarnings,
      sourceBackground,
      sourceViewport,
      sourceMode: 'elements',
    }
  })
}

/** The document as the editor takes it. Its first save replaces a PDF. */
export async function readEditable(deck: DeckDetails, progress: Progress): Promise<StoredDocument | undefined> {
  if (!deck.revision) progress(t('正在准备页面编辑…'))
  const document = await readDocument(deck, `${deck.title.replace(/\.(pptx?|pdf)$/i, '')}.pdf`, progress)
  if (!document?.importSource) return document
  if (!deck.revision) {
    const { deckId, sourceHash } = deck
    const notes = [...document.importSource.notes, '历史导入文档已提取可编辑文字与图片，请对照原稿核对。']
    return { ...document, deckId, sourceHash, importSource: { ...document.importSource, notes } }
  }
  return { ...document, slides: await showObjects(document, progress) }
}
