// Pages and texts made from scripture, songs, files and notes.

import { whenChanged } from '../common/signals.ts'
import { createAddPages } from './insertion/add-pages.ts'
import { startingSelection } from './insertion/insert-choice.ts'
import { createContentInsertion } from './insertion/insert-content.ts'
import { createInsertPanel } from './insertion/insert-panel.ts'
import { createInsertPicker } from './insertion/insert-picker.ts'
import { setupMediaPages } from './insertion/media-pages.ts'
import { createOutline } from './insertion/outline.ts'
import type { Editor, InsertionOperations, InsertState } from './types.ts'

export function createInsertion(editor: Editor): InsertionOperations {
  const state: InsertState = {
    insertSelection: startingSelection(),
    insertLibrary: undefined,
    insertToCanvas: false,
  }
  const addPages = createAddPages(editor)
  const { insertContent, insertIncoming } = createContentInsertion(editor, state)
  const picker = createInsertPicker(editor, state)
  const outline = createOutline(editor, { addPages, insertIncoming })
  setupMediaPages(editor)
  const insertPanel = createInsertPanel(editor, state, { picker, addPages })
  whenChanged(
    () => editor.session.busy,
    () => {
      insertPanel.renderInsertKind()
      picker.operations.renderInsertPicker()
    },
  )

  return {
    ...addPages.operations,
    ...insertPanel,
    ...picker.operations,
    ...outline,
    insertContent,
    updateOutline() {
      addPages.syncContext()
      outline.updateOutline()
    },
  }
}
