// The presentation library's controls in the console, and the drawing of its pages on a stage.
import type { PresentationState } from '../common/frames/presentation.ts'
import type { Screens } from '../common/screens.ts'

export interface PresentationControls {
  current(): PresentationState | undefined
  select(state: PresentationState, advance?: boolean): void
  step(direction: 1 | -1): void
  enter(): void
  leave(): void
  enterBroadcast(): void
  resetScene(): void
  openQuick(opener: HTMLElement | null): void
  previewDeck(deckId: string, page: number, options: { signal: AbortSignal; step?: number }): Promise<boolean>
  followLiveProgress(previous: PresentationState, current: PresentationState): void
  followSlideLink(state: PresentationState, target: string, advance?: boolean): void
  activateTrigger(state: PresentationState, id: string): void
  updateDeleteAvailability(): void
  nativeStopped(): void
}

export interface PresentationOptions {
  screens: Screens
  onBoothVisibility(visible: boolean): void
}

export function createPresentationControls(_options: PresentationOptions): PresentationControls {
  return {
    current: () => undefined,
    select() {},
    step() {},
    enter() {},
    leave() {},
    enterBroadcast() {},
    resetScene() {},
    openQuick() {},
    previewDeck: async () => false,
    followLiveProgress() {},
    followSlideLink() {},
    activateTrigger() {},
    updateDeleteAvailability() {},
    nativeStopped() {},
  }
}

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
