// The slide editor: makes and changes presentation documents in a workspace of its own.

import type { PresentationDocument } from '../slides/types.ts'
import type { QuickFlow, SaveDocument, SlideEditorOptions } from './surroundings.ts'

export { createExamplePresentation } from './template-pages.ts'

export interface EditOptions {
  copy?: boolean
  recovered?: boolean
  quick?: boolean
  /** Takes the focus when quick use ends. */
  opener?: HTMLElement | null
  flow?: QuickFlow
  /** Opens exactly the given page, not the overview of its group. */
  editCurrentPage?: boolean
}

export interface SlideEditor {
  /** Opens the templates for a new document. */
  choose(): void
  /** One page that goes to the screens or into a service without a document. */
  openQuick(opener: HTMLElement | null, options?: { flow?: QuickFlow }): void
  /** The editor takes the document over and changes it in place. */
  edit(document: PresentationDocument, page?: number, options?: EditOptions): void
  isOpen(): boolean
}

/** Answers nothing while there is no editor; what needs one then stays hidden. */
export function setupSlideEditor(_save: SaveDocument, _options: SlideEditorOptions): SlideEditor | undefined {
  return undefined
}
