// Prefetches the page after the one on a screen: it is read and decoded while nobody waits, and only has to be drawn.

import { samePage } from '../../common/deck-records.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { deliveredMs } from '../../common/storage.ts'
import { nextPresentationStep, presentationStep } from '../../slides/sermon-outline.ts'
import { createPictureCache, type PictureCache, type PictureDecoder } from '../../slides/slide-animation.ts'
import { drawAuthoredSlide } from '../../slides/slide-objects.ts'
import type { Slide } from '../../slides/types.ts'
import { readStoredPage } from './stored-page.ts'

interface PageAhead {
  state: PresentationFrame
  slide: Promise<Slide | undefined>
  pictures: PictureCache
}

/** Whoever draws a page decodes its pictures, however small it gets. */
const smallScale = 0.02
/** Decoded they take ten times as much and more, in every window. */
const picturesBytes = 10e6

let ahead: PageAhead | undefined
let start: ReturnType<typeof setTimeout> | undefined

/** Whatever lines are still to come on this one. */
const pageAfter = (state: PresentationFrame): PresentationFrame | undefined =>
  nextPresentationStep({ ...state, step: presentationStep(state).count }, 1)

async function read(state: PresentationFrame): Promise<void> {
  void ahead?.pictures.release()
  const own = { state, slide: readStoredPage(state), pictures: createPictureCache() }
  ahead = own
  let bytes = 0
  const bitmap: PictureDecoder = async picture => {
    bytes += picture.size
    if (bytes > picturesBytes) throw new Error('Left until the page is drawn')
    return own.pictures.bitmap(picture)
  }
  const slide = await own.slide.catch(() => undefined)
  if (ahead !== own) return
  // What fails here is told when the page is asked for.
  if (slide) await drawAuthoredSlide(document.createElement('canvas'), slide, smallScale, { bitmap }).catch(() => {})
  else ahead = undefined
}

/** Once the other screens have had their time for the page that this one shows. */
export function readAhead(shown: PresentationFrame): void {
  clearTimeout(start)
  const next = pageAfter(shown)
  if (next?.revision && !samePage(ahead?.state, next)) start = setTimeout(read, deliveredMs, next)
}

/** Whoever takes the page releases its pictures. */
export function takeAhead(state: PresentationFrame): PageAhead | undefined {
  clearTimeout(start)
  if (!samePage(ahead?.state, state)) return undefined
  const taken = ahead
  ahead = undefined
  return taken
}
