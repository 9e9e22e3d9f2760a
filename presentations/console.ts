// The presentations of the console: document library and slide booth, and the page that both have selected.

import { samePage } from '../common/deck-records.ts'
import type { DeckDetails, PresentationFrame } from '../common/frames/presentation.ts'
import type { QuickFlow } from '../editor/surroundings.ts'
import type { Area, Booth, Library } from './console/area.ts'
import { createBooth } from './console/booth.ts'
import { createLibrary } from './console/library.ts'
import { type PresentationOptions, withDefaults } from './console/options.ts'
import { keepSelection } from './console/saved-selection.ts'
import { createSelection } from './console/selection.ts'
import { setupNativeShow } from './native-show.ts'
import { resolveSlideLink } from './pages.ts'

export type { PresentationOptions } from './console/options.ts'
export { quickSlideSnapshot } from './console/quick-slides.ts'

export interface PresentationControls {
  current(): PresentationFrame | undefined
  /** With `advance` the screens follow, if they show the document. */
  select(state?: PresentationFrame, advance?: boolean): void
  move(page: number, advance?: boolean): void
  step(direction: 1 | -1): void
  open(): Promise<void>
  refreshLibrary(): Promise<void>
  enter(): Promise<void>
  leave(): void
  enterBroadcast(): void
  resetScene(): void
  openBooth(options?: { requireActive?: boolean }): Promise<void>
  openQuick(opener: HTMLElement | null, options?: { flow?: QuickFlow }): void
  /** Selects the document's page; false when it is not in the library, or the signal came first. */
  previewDeck(deckId: string, page: number, options: { signal: AbortSignal; step?: number }): Promise<boolean>
  importForFlow(file: File, progress: (text: string) => void): Promise<DeckDetails>
  followLiveProgress(previous: PresentationFrame, current: PresentationFrame): void
  followSlideLink(state: PresentationFrame, target: string, advance?: boolean): Promise<void>
  activateTrigger(state: PresentationFrame, id: string): void
  /** Nothing when the document is not the one in the booth. */
  pageHasMedia(state: PresentationFrame): boolean | undefined
}

/**
 * Puts the selection, booth and library together behind one object. Most calls go straight to one
 * of the three; the methods written out here need several of them, or must first check that the
 * selection still fits.
 */
export function createPresentationControls(given: PresentationOptions): PresentationControls {
  const options = withDefaults(given)
  const selection = createSelection(options.change)
  const area: Area = {
    options,
    selection,
    // A getter, because the area is handed to `createBooth` before `library` has its value. A
    // plain property would read the constant too early and throw; this way it is read when the
    // booth asks, which must be after both are created.
    get library() {
      return library
    },
    get booth() {
      return booth
    },
  }
  const booth: Booth = createBooth(area)
  const library: Library = createLibrary(area)
  keepSelection(selection)
  setupNativeShow()

  /** The selection, if it is still on the state's page. */
  function selectedPage(state: PresentationFrame): PresentationFrame | undefined {
    // Gives back the selection and not the state passed in, so that a step or trigger changed
    // since then is kept.
    const selected = selection.current()
    return samePage(selected, state) ? selected : undefined
  }

  return {
    current: selection.current,
    select: selection.select,
    move: selection.move,
    step: selection.step,
    open: library.open,
    refreshLibrary: library.refresh,
    enter: library.enter,
    leave: booth.close,
    // Does nothing without a running session or while a document is being edited. The caller
    // doesn't wait for the booth to open.
    enterBroadcast() {
      if (options.sessionActive() && !library.isEditing()) void booth.open()
    },
    resetScene: booth.resetScene,
    openBooth: booth.open,
    openQuick: library.openQuick,
    previewDeck: library.previewDeck,
    importForFlow: library.importForFlow,
    followLiveProgress: booth.followLiveProgress,
    async followSlideLink(state, target, advance) {
      // Resolving takes time, and the operator may turn the page meanwhile. If a link on page 3
      // leads to page 5 but page 4 is selected by the time the answer comes, the selection stays
      // on page 4.
      const page = await resolveSlideLink(state, target)
      if (page && selectedPage(state)) selection.move(page, advance)
    },
    activateTrigger(state, id) {
      const selected = selectedPage(state)
      // A trigger that is already active is not added again, so each id that comes through here
      // stands in the list once.
      if (!selected || selected.activeAnimationTriggers?.includes(id)) return
      // Builds a new list, since the old one belongs to a state that others may still hold.
      const scope = { ...selected, activeAnimationTriggers: [...(selected.activeAnimationTriggers ?? []), id] }
      // An open booth has to make the change itself. The whole state goes along as the scope,
      // because without one `pick` would begin the page at its first step.
      if (booth.isOpen()) booth.pick(selected.page, { scope })
      else selection.select(scope)
    },
    pageHasMedia: booth.pageHasMedia,
  }
}
