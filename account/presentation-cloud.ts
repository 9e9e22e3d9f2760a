// The cloud copies of slide documents: their dialog, and what a document's card says and offers about its copy.

import type { PresentationState } from '../common/frames/presentation.ts'

export interface PresentationCloudOptions {
  /** The row that takes the button for the dialog. */
  host: HTMLElement
  /** Shows a message in the library's status line. */
  notice(message: string): void
  /** False while the library itself imports or exports, or a document is being edited. */
  canTransfer(): boolean
  /** The library reads its documents again. */
  changed(): void | Promise<void>
}

export interface PresentationCloud {
  /** All cards are about to be drawn anew. */
  beginCards(): void
  /** Adds the copy's state after the card's line of details, and its commands to the card's menu. */
  card(
    deck: Pick<PresentationState, 'deckId' | 'title'> & { revision?: string },
    meta: HTMLElement,
    menu: HTMLElement,
  ): void
}

/** Answers nothing where documents have no cloud copies. */
export function setupPresentationCloud(_options: PresentationCloudOptions): PresentationCloud | undefined {
  return undefined
}
