// The presentation library of the console. It builds the editor, the cloud copies and PowerPoint's own show,
// and the rest of the console reaches them through it.

import { setupPresentationCloud } from '../account/presentation-cloud.ts'
import type { PresentationState } from '../common/frames/presentation.ts'
import { t } from '../common/i18n.ts'
import type { Screens } from '../common/screens.ts'
import { $, setFeedback } from '../common/ui-actions.ts'
import type { SlideEditor } from '../editor/slide-editor.ts'
import { setupNativeShow } from './native-show.ts'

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

const painted = () => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))

async function saveDocument(): Promise<void> {
  throw new Error(t('幻灯片文档库将在后续版本提供。'))
}

export function createPresentationControls(_options: PresentationOptions): PresentationControls {
  let editor: SlideEditor | undefined

  /** The editor is large, so the console's first picture doesn't wait for it. */
  async function loadEditor(): Promise<void> {
    await painted()
    const { setupSlideEditor } = await import('../editor/slide-editor.ts')
    editor = setupSlideEditor(saveDocument, {})
    setupPresentationCloud({
      host: $('#presentation-library'),
      notice: setFeedback,
      canTransfer: () => !editor?.isOpen(),
      changed() {},
    })
  }

  void loadEditor()
  const nativeShow = setupNativeShow()
  return {
    current: () => undefined,
    select() {},
    step() {},
    enter() {},
    leave() {},
    enterBroadcast() {},
    resetScene() {},
    openQuick: opener => editor?.openQuick(opener),
    previewDeck: async () => false,
    followLiveProgress() {},
    followSlideLink() {},
    activateTrigger() {},
    updateDeleteAvailability() {},
    nativeStopped: nativeShow.stopped,
  }
}
