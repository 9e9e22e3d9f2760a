// What the document library and the slide booth are given by the console.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import type { DeliveryResult, Screens } from '../../common/screens.ts'
import type { SlideEditorOptions } from '../../editor/surroundings.ts'

export interface PresentationOptions extends Omit<SlideEditorOptions, 'draftPreview'> {
  screens: Screens
  /** The selection has changed; with `advance` the screens follow, if they show the document. */
  change(state?: PresentationFrame, advance?: boolean): void
  /** The document's page that the screens show, or come back to after a moment of black. */
  lastProjection(): PresentationFrame | undefined
  /** The document is gone from the library. */
  removed(deckId: string): void
  onBoothVisibility(visible: boolean): void
  /** The booth shows the document. */
  onOpenDocument(state: PresentationFrame, isAutomatic: boolean): void
  /** True when the playback assistant's own list takes the step. */
  advanceDocument(state: PresentationFrame, direction: 1 | -1): boolean
  /** A running service holds pages of an older version of the document. */
  hasFlowUpdate(state: PresentationFrame): boolean
  /** The name of the newest saved flow that plays pages of the document. */
  flowWith(deckId: string): Promise<string | undefined>
  /** Delivers the page like the console's own push. */
  sendLive(state: PresentationFrame): Promise<DeliveryResult>
  /** Every screen shows the frame that was sent last. */
  outputComplete?(): boolean
  /** The slides mode is the console's current one. */
  isActive?(): boolean
  sessionActive?(): boolean
  /** The page that the running session showed last, quick slides left out. */
  getScenePpt?(): PresentationFrame | undefined
}

export type Surroundings = Required<Omit<PresentationOptions, keyof SlideEditorOptions>> &
  Omit<SlideEditorOptions, 'draftPreview'>

export const withDefaults = (options: PresentationOptions): Surroundings => ({
  outputComplete: () => false,
  isActive: () => true,
  sessionActive: () => false,
  getScenePpt: () => undefined,
  ...options,
})
