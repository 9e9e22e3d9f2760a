// The object that was copied last in this window. It outlives changes of page and document and is never stored.
import { copyRecord } from '../slide-geometry.ts'
import type { SlideObject } from '../types.ts'

let copied: SlideObject | undefined

export const copiedSlideObject = (): SlideObject | undefined => copied

/** Keeps a copy: what happens to the object later doesn't change what is pasted. */
export function copySlideObject(object: SlideObject): void {
  copied = copyRecord(object)
}
