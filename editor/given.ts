// The editor of this page, for the tools that are plain modules: the open document, and what the other tools do.

import type { Editor, EditorSession } from './types.ts'

export let editor: Editor
export let session: EditorSession

/** Before any tool is set up. */
export function giveEditor(given: Editor): void {
  editor = given
  session = given.session
}
