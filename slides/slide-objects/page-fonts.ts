// Waits for the fonts that a page is drawn with: a canvas takes the next family when one isn't there yet.
import { loadEmbeddedSlideFonts } from '../../common/slide-fonts.ts'
import type { Slide } from '../types.ts'

/** The program's own face, which stands in for Source Han Sans where no such font is installed. */
let ownFace: Promise<unknown> | undefined

export async function loadPageFonts(slide: Slide): Promise<void> {
  ownFace ??= document.fonts.load('16px "Noto Sans SC"').catch(() => {})
  await ownFace
  const showsOriginal = slide.sourceMode === 'original' && slide.referenceImage
  if (slide.embeddedFonts && !showsOriginal) await loadEmbeddedSlideFonts(slide.embeddedFonts)
}
