// Content that comes in continues the look of the current page.

import { newSlide } from '../../slides/slide-geometry.ts'
import { readSlideBackgroundColor } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import type { IncomingPage } from '../types.ts'

/**
 * Starts from a new slide in the current theme, not from a copy of the current page, so its notes
 * and texts stay out.
 */
export function completePages(incoming: readonly IncomingPage[], current?: Slide): Slide[] {
  const backgroundColor = readSlideBackgroundColor(current?.backgroundColor)
  const look = { ...newSlide('', current?.theme), ...(backgroundColor && { backgroundColor }) }
  // The page is spread last, so what it brings itself wins.
  return incoming.map(page => ({ ...look, ...page }))
}
