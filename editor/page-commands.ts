// What can be done with the current page as a whole: new, copied, moved, removed, and its style passed on.

import { type Editor, later, type PageCommandOperations } from './types.ts'

export { assignLayout, backgroundSnapshot, sameBackground, writeBackground } from './page-commands/page-background.ts'

export function createPageCommands(_editor: Editor): PageCommandOperations {
  return { insertPage: later, createBlankPage: later, syncPageCommands: later }
}
