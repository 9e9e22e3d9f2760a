// Waits for the fonts that a page is drawn with: a canvas takes the next family when one isn't there yet.
import { loadEmbeddedSlideFonts } from '../../common/slide-fonts.ts'
import type { Slide } from '../types.ts'

let ownFace: Promise<unknown> | undefined

/** The program's own face stands in for Source Han Sans where no such font is installed. Reading it takes its time. */
export function loadSlideFace(): Promise<unknown> {
  ownFace ??= document.fonts.load('16px "Noto Sans SC"').catch(() => {})
  return ownFace
}

export async function loadPageFonts(slide: Slide): Promise<void> {
  await loadSlideFace()
  const showsOriginal = slide.sourceMode === 'original' && slide.referenceImage
  if (slide.embeddedFonts && !showsOriginal) await loadEmbeddedSlideFonts(slide.embeddedFonts)
}
