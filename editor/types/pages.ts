// What the tools know of pages beside their contents.

import type { SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide } from '../../slides/types.ts'

export interface RemovedPage {
  slide: Slide
  /** Counted from 0. */
  position: number
}

/** The small picture of a page. */
export interface PageThumbnail {
  readonly slide: Slide
  readonly canvas: HTMLCanvasElement
  /** Shows the page as it is now. */
  ready: boolean
  loading: boolean
  /** Goes up with every change of the page: a drawing begun before is then out of date. */
  version: number
}

/** The canvas of the editor, with the places of what was drawn on it. */
export type EditorCanvas = SlideCanvas & {
  /** The page that these places belong to: the current one may still be on its way. */
  slotsFor?: Slide
}
