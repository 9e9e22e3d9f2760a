// What the page commands and the canvas do for the other tools.

import type { SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide } from '../../slides/types.ts'
import type { PageTextField } from './inspector.ts'
import type { AnimationPanel, PreviewOptions } from './widgets.ts'

export interface RemovedPage {
  slide: Slide
  /** Counted from 0. */
  position: number
}

export interface PageCommandOperations {
  createBlankPage(layout?: string): void
  /** The switch for lines one by one, and the buttons for the page's style. */
  syncPageCommands(slide: Slide): void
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

export interface CanvasOperations {
  /** After every change of the current page. */
  refreshPreview(): void
  /** The outline of the selected page text. */
  syncBaseSelection(): void
  syncEmptyPlaceholders(slide: Slide): void
  /** Shows the field for the title or the body in the inspector. */
  revealPageText(field: PageTextField): void
  /** The page's shape, and the players of its sound and films. */
  syncPageMedia(slide: Slide): void
  releaseEditorMedia(): void
  /** The cards take the place of the canvas: a drawing on the way is dropped, moving backgrounds stop. */
  hideCanvas(): void
  /** The editor closes: zoom, players, drawings and thumbnails end. */
  closeCanvas(): void
  previewAnimations(mode: 'elements' | 'page', options?: PreviewOptions): Promise<void>
  stopAnimationPreview(): void
  readonly animationPanel: AnimationPanel
}
