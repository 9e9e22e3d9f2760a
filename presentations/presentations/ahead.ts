// The page after the one on a screen is read and decoded while nobody waits for it: only drawing it is left then.

import { samePage } from '../../common/deck-records.ts'
import type { PresentationState } from '../../common/frames/presentation.ts'
import { deliveredMs } from '../../common/storage.ts'
import { nextPresentationStep, presentationStep } from '../../slides/sermon-outline.ts'
import { createPictureCache, type PictureCache } from '../../slides/slide-animation.ts'
import { drawAuthoredSlide } from '../../slides/slide-objects.ts'
import type { Slide } from '../../slides/types.ts'
import { readStoredPage } from './stored-page.ts'

interface PageAhead {
  state: PresentationState
  slide: Promise<Slide | undefined>
  pictures: PictureCache
}

/** Whoever draws a page decodes its pictures, however small it gets. */
const smallScale = 0.02

let ahead: PageAhead | undefined
let start: ReturnType<typeof setTimeout> | undefined

/** Whatever lines are still to come on this one. */
const pageAfter = (state: PresentationState): PresentationState | undefined =>
  nextPresentationStep({ ...state, step: presentationStep(state).count }, 1)

async function read(state: PresentationState): Promise<void> {
  void ahead?.pictures.release()
  const own = { state, slide: readStoredPage(state), pictures: createPictureCache() }
  ahead = own
  try {
    const slide = await own.slide
    if (slide && ahead === own) {
      await drawAuthoredSlide(document.createElement('canvas'), slide, smallScale, { bitmap: own.pictures.bitmap })
    }
  } catch {
    // Read again when it is asked for.
    if (ahead === own) ahead = undefined
  }
}

/** Once the other screens have had their time for the page that this one shows. */
export function readAhead(shown: PresentationState): void {
  clearTimeout(start)
  const next = pageAfter(shown)
  if (next?.revision && !samePage(ahead?.state, next)) start = setTimeout(read, deliveredMs, next)
}

/** Whoever takes the page releases its pictures. */
export function takeAhead(state: PresentationState): PageAhead | undefined {
  clearTimeout(start)
  if (!samePage(ahead?.state, state)) return undefined
  const taken = ahead
  ahead = undefined
  return taken
}
