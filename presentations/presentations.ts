// Draws pages of presentation documents on a stage, for the console and for the screens.

import type { PresentationState } from '../common/frames/presentation.ts'

export * from '../common/deck-records.ts'

export interface PresentationRenderOptions {
  preview?: boolean
  onAir?: boolean
  navigate?(state: PresentationState, target: string): void
  activateTrigger?(state: PresentationState, id: string): void
  activateMedia?(state: PresentationState): void
  command?(state: PresentationState, payload: unknown): void
}

/** Answers whether the page stands on the stage. */
export async function renderPresentation(
  _stage: HTMLElement,
  _state: PresentationState | undefined,
  _options?: PresentationRenderOptions,
): Promise<boolean> {
  return false
}

/** With `preserveAudio` the sound of a slide on air plays on after its picture has gone. */
export function releasePresentation(_stage: HTMLElement, _options?: { preserveAudio?: boolean }): void {}

export function syncPresentationAudio(_state: PresentationState | undefined, _rendered: boolean): void {}

/** The page's number in the state's revision, 0 when there is none. */
export async function resolveSlideLink(_state: PresentationState, _target: string): Promise<number> {
  return 0
}

export async function checkPresentation(
  _deckId: string,
  _page: number,
  _signal: AbortSignal,
  _options?: { revision?: string; checkMedia?: boolean; mediaIndex?: number },
): Promise<void> {
  throw new Error('演示文件已不在文件列表中。')
}
