// Draws a presentation state on a stage and keeps the picture while nothing that matters has changed.

import type { PresentationState, SlideMediaState } from '../../common/frames/presentation.ts'
import { fillStage } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'

export interface PresentationRenderOptions {
  /** A view of the console: smaller, with sound and controls, and with links to the web. */
  preview?: boolean
  /** This preview shows the frame that is on the screens. */
  onAir?: boolean
  /** Somebody has played, paused or sought the media of the preview on air. */
  command?(state: PresentationState, payload: SlideMediaState): void
  /** `target` is the linked page's `flowPageId`. */
  navigate?(state: PresentationState, target: string): void
  activateMedia?(state: PresentationState): void
  activateTrigger?(state: PresentationState, id: string): void
  /** The caller plays the media by hand; nothing else on the page moves. */
  localPlayback?: boolean
  /** Drawn in place of a stored page. */
  draftSlide?: Slide
}

/** Answers whether the page stands on the stage. */
export async function renderPresentation(
  stage: HTMLElement,
  _state: PresentationState | undefined,
  _options: PresentationRenderOptions = {},
): Promise<boolean> {
  fillStage(stage)
  return false
}

/** With `preserveAudio` the sound of a slide on air plays on after its picture has gone. */
export function releasePresentation(_stage: HTMLElement, _options: { preserveAudio?: boolean } = {}): void {}
