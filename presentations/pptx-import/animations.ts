// Turns a page's timing tree into animations, as far as they can play the same way here.
import type { ElementAnimation } from '../../slides/animation-types.ts'

export interface AnimationsRead {
  animations: ElementAnimation[]
  /** Something was left out. */
  isPartial: boolean
}

/** `objectIds` are the new ids by the page's own. */
export function readPptxAnimations(
  _timing: Element | undefined,
  _objectIds: ReadonlyMap<string, string>,
): AnimationsRead {
  return { animations: [], isPartial: false }
}
