// The background of a page as one value that can be compared and passed on.

import { sameBackgroundGradient } from '../../slides/slide-background-gradient.ts'
import { backgroundKeys } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import type { PageBackground } from '../types.ts'

export function backgroundSnapshot(slide: Slide): PageBackground {
  return Object.fromEntries(backgroundKeys.flatMap(key => (slide[key] === undefined ? [] : [[key, slide[key]]])))
}

/** Files are the same only when they are the same object. */
export function sameBackground(slide: Slide, background: PageBackground): boolean {
  return backgroundKeys.every(key =>
    key === 'backgroundGradient' ? sameBackgroundGradient(slide[key], background[key]) : slide[key] === background[key],
  )
}

/** What the background lacks goes from the page. Call `invalidateStyleThumbnail` afterwards. */
export function writeBackground(slide: Slide, background: PageBackground): void {
  for (const key of backgroundKeys) {
    if (background[key] === undefined) delete (slide as Partial<Slide>)[key]
    else Object.assign(slide, { [key]: background[key] })
  }
}

/** The layout's own alignment applies, whatever was chosen for the one before. */
export function assignLayout(slide: Slide, layout: string): void {
  slide.layout = layout
  for (const name of ['titleStyle', 'bodyStyle'] as const) {
    const { align: _, ...style } = slide[name] ?? {}
    if (slide[name]) slide[name] = style
  }
}
