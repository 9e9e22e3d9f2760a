// What the document library and the slide booth share, and what each may ask of the other.

import type { DeckDetails, PresentationFrame } from '../../common/frames/presentation.ts'
import type { QuickFlow } from '../../editor/surroundings.ts'
import type { Surroundings } from './options.ts'
import type { Selection } from './selection.ts'

export interface EditRequest {
  /** The booth comes back when the editor closes, and shows the messages until then. */
  fromBooth?: boolean
  /** Opens the selected page itself, not the overview of its group. */
  editCurrentPage?: boolean
}

export interface Library {
  /** Ends when the list is loaded; all callers share one load. */
  open(): Promise<void>
  /** Reads the list anew. */
  refresh(): Promise<void>
  /** The slides mode has been entered, or its session is back after a reload. */
  enter(): Promise<void>
  previewDeck(deckId: string, page: number, options: { signal: AbortSignal; step?: number }): Promise<boolean>
  importForFlow(file: File, progress: (text: string) => void): Promise<DeckDetails>
  /** A message in the library's status line. */
  report(message: string): void
  /** The selected document's card, else the button that makes a new one. */
  focus(): void
  /** Opens the selected document in the editor, or a copy of it. */
  edit(copy: boolean, request?: EditRequest): Promise<void>
  isEditing(): boolean
  openQuick(opener: HTMLElement | null, options?: { flow?: QuickFlow }): void
  /** The booth shows the document. */
  opened(deckId: string): void
  /** The booth was closed by hand and stays closed when the editor closes. */
  forgetReturn(): void
}

export interface PickOptions {
  /** The page's thumbnail takes the focus. */
  focus?: boolean
  /** Fields that change with the page: a custom show, or all of another state. Else the page begins at its first step. */
  scope?: Partial<PresentationFrame>
}

export interface Booth {
  /**
   * Opens on the selection; with `requireActive` only if the slides mode is still shown by then. `isAutomatic` says that
   * nobody has chosen the document.
   */
  open(options?: { requireActive?: boolean; isAutomatic?: boolean }): Promise<void>
  close(): void
  isOpen(): boolean
  /** Selects a page and step for the preview; the screens stay as they are. */
  pick(page: number, options?: PickOptions): void
  /** The screens have moved on; the selection goes with them if it stood where they were. */
  followLiveProgress(previous: PresentationFrame, current: PresentationFrame): void
  /** Nothing when the booth does not know the document. */
  pageHasMedia(state: PresentationFrame): boolean | undefined
  /** The page that the running session showed last, as far as the booth knows. */
  scene(): PresentationFrame | undefined
  resetScene(): void
}

export interface Area {
  readonly options: Surroundings
  readonly selection: Selection
  // Neither may be asked before both are created.
  readonly library: Library
  readonly booth: Booth
}
