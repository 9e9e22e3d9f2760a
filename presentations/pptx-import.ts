// Reads a PPTX file into pages of editable objects. It stores nothing, and nobody loads it before the first PPTX.
import { t } from '../common/i18n.ts'
import { openDeck } from './pptx-import/deck.ts'
import type { ImportedSlide, ParsedPptx } from './pptx-import/reading.ts'
import { readPptxSlide } from './pptx-import/slide.ts'

export { giveWay } from './pptx-import/parts.ts'
export type { ImportedObject, ImportedSlide, ParsedPptx } from './pptx-import/reading.ts'

const largestFile = 80 * 1024 * 1024

/** Fails with one sentence for the operator; what can't be converted is told page by page instead. */
export async function parsePptx(file: Blob): Promise<ParsedPptx> {
  if (file.size > largestFile) throw new Error(t('PPTX 文件超过 80 MB。'))
  const deck = await openDeck(new Uint8Array(await file.arrayBuffer()))
  const { reading, groups, customShows, width, height } = deck
  const slides: ImportedSlide[] = []
  try {
    for (const [position, entry] of deck.slides.entries()) {
      slides.push(await readPptxSlide(reading, entry, position))
      await reading.pause()
    }
  } finally {
    reading.drawer.close()
  }
  return {
    slides,
    aspectRatio: reading.aspectRatio,
    groups,
    customShows,
    fonts: [...new Set(slides.flatMap(({ sourceFonts = [] }) => sourceFonts))],
    width,
    height,
  }
}
