// How a page is drawn on a stage, and who hears of what somebody does on it.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import type { Slide } from '../../slides/types.ts'
import type { MediaCommand } from './sound.ts'

export interface PresentationRenderOptions {
  /** A view of the console: smaller, with sound and controls, and with links to the web. */
  preview?: boolean
  /** This preview shows the frame that is on the screens. */
  onAir?: boolean
  /** Somebody has played, paused or sought the media of the preview while it is live. */
  command?: MediaCommand
  /** `target` is the linked page's `flowPageId`. */
  navigate?(state: PresentationFrame, target: string): void
  activateMedia?(state: PresentationFrame): void
  activateTrigger?(state: PresentationFrame, id: string): void
  /** The caller plays the media by hand; nothing else on the page moves. The page stands once its film is read. */
  localPlayback?: boolean
  /** Drawn in place of a stored page. */
  draftSlide?: Slide
  /** The page is about to take the place of whatever is on the stage. */
  takeStage?(): void
}
