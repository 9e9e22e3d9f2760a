// What the tools of the editor are given: the open document, and what lies around the editor.

import type { EditorOptions, EditorSession } from './types.ts'

export let session: EditorSession
export let options: EditorOptions

/** Before any tool is set up. */
export function giveEditor(open: EditorSession, given: EditorOptions): void {
  session = open
  options = given
}
