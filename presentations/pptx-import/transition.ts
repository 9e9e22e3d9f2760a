// The way in which a page follows the one before it.
import type { PageTransition } from '../../slides/animation-types.ts'

export interface TransitionRead {
  transition?: PageTransition
  /** Something was left out. */
  isPartial: boolean
}

export function readPptxTransition(_root: Element): TransitionRead {
  return { isPartial: false }
}
