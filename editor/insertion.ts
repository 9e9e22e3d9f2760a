// Pages and texts made from scripture, songs, files and notes.

import { type Editor, type InsertionOperations, later } from './types.ts'

export function createInsertion(_editor: Editor): InsertionOperations {
  return {
    showDeckAdd: later,
    closeDeckAdd: later,
    openResource: later,
    closeInsertPanel: later,
    renderInsertKind: later,
    renderInsertPicker: later,
    loadInsertLibrary: later,
    insertContent: later,
    updateOutline: later,
    closeOutline: later,
    revealOutline: later,
  }
}
