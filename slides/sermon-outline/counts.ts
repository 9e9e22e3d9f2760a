// How many steps the pages of a presentation have. The host counts them too, so nothing here needs a page.
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { animationTimeline } from '../slide-animation/timeline.ts'
import type { PresentationDocument, Slide } from '../types.ts'

/** What a document's summary tells of its pages, so that a state can be stepped without loading them. */
export type RevealMetadata = Pick<PresentationFrame, 'revealCounts' | 'hiddenPages'>

/** The number of body lines that appear one by one; 1 when the body is shown at once. */
export function bodyRevealCount(slide: Slide): number {
  if (slide.reveal !== true || slide.sourceMode || slide.media) return 1
  return Math.max(1, slide.body.split(/\r?\n/).filter(line => line.trim()).length)
}

export function slideRevealCount(slide: Slide): number {
  return animationTimeline(slide, bodyRevealCount(slide)).steps
}

/** Only what differs from plain pages is there. */
export function revealMetadata({ slides }: Pick<PresentationDocument, 'slides'>): RevealMetadata {
  const revealCounts = slides.map(slideRevealCount)
  const hiddenPages = slides.flatMap(({ hiddenInShow }, index) => (hiddenInShow === true ? [index + 1] : []))
  return {
    ...(revealCounts.some(count => count > 1) && { revealCounts }),
    ...(hiddenPages.length && { hiddenPages }),
  }
}
