// What one page passes on to many, and how it is taken back: plain functions of pages.

import { copyRecord } from '../../slides/slide-geometry.ts'
import { applySlideStyle, readSlideStyle, type SlideStyle, sameSlideStyle } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import { backgroundSnapshot, sameBackground, writeBackground } from '../page-commands/page-background.ts'
import type { BackgroundChange, PageBackground, StyleChange } from '../types.ts'

export interface BackgroundCount {
  changed: Slide[]
  same: number
  /** Imported pages keep what they came with. */
  skipped: number
}

/**
 * Only counts and changes no page. The three results add up to the number chosen: 6 pages with 1
 * imported leave 5 allowed, and if 3 of those differ, 2 are the same and 1 is skipped.
 */
export function countBackground(chosen: readonly Slide[], background: PageBackground): BackgroundCount {
  const allowed = chosen.filter(({ sourceMode }) => !sourceMode)
  const changed = allowed.filter(slide => !sameBackground(slide, background))
  return { changed, same: allowed.length - changed.length, skipped: chosen.length - allowed.length }
}

/**
 * Writes to every page it is given, without a check; imported or equal pages have to be left out
 * beforehand, as in the changed list of countBackground.
 */
export function spreadBackground(slides: readonly Slide[], background: PageBackground): BackgroundChange[] {
  return slides.map(slide => {
    const before = backgroundSnapshot(slide)
    writeBackground(slide, copyRecord(background))
    // Read back from the page, so that a later comparison is with what was really written.
    return { slide, before, after: backgroundSnapshot(slide) }
  })
}

/** Every page keeps its own layout. */
export function spreadStyle(slides: readonly Slide[], source: Slide): StyleChange[] {
  // flatMap lets a page drop out of the result by returning an empty list.
  return slides.flatMap(slide => {
    if (slide.sourceMode) return []
    const before = readSlideStyle(slide)
    // With the page's own layout put in, a difference in layout alone is no change, and applying
    // the style can't bring in the source's layout.
    const after = readSlideStyle({ ...source, layout: slide.layout })
    if (sameSlideStyle(before, after)) return []
    applySlideStyle(slide, after)
    return [{ slide, before, after }]
  })
}

interface Change<Look> {
  slide: Slide
  before: Look
  after: Look
}

export interface TakenBack {
  restored: Slide[]
  /** Changed by hand since. */
  kept: number
}

/** Pages that have left the document don't count. */
function takeBack<Look>(
  changes: readonly Change<Look>[],
  slides: readonly Slide[],
  isSame: (slide: Slide, look: Look) => boolean,
  write: (slide: Slide, look: Look) => void,
): TakenBack {
  // Pages are matched by identity, so an equal copy of a page doesn't count as the same one.
  const present = new Set(slides)
  const left = changes.filter(({ slide }) => present.has(slide))
  // Only a page that still looks as the batch left it is written to. With 3 changes, 1 page gone
  // and 1 edited since, left is 2, untouched 1 and kept 1.
  const untouched = left.filter(({ slide, after }) => isSame(slide, after))
  for (const { slide, before } of untouched) write(slide, before)
  return { restored: untouched.map(({ slide }) => slide), kept: left.length - untouched.length }
}

export const takeBackgroundsBack = (changes: readonly BackgroundChange[], slides: readonly Slide[]): TakenBack =>
  takeBack(changes, slides, sameBackground, writeBackground)

/**
 * The style has to be read from the page first, because sameSlideStyle compares two styles,
 * whereas sameBackground accepts the page itself.
 */
export const takeStylesBack = (changes: readonly StyleChange[], slides: readonly Slide[]): TakenBack =>
  takeBack<SlideStyle>(changes, slides, (slide, style) => sameSlideStyle(readSlideStyle(slide), style), applySlideStyle)
