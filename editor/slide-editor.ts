// The slide editor: makes and changes presentation documents in a workspace of its own. Builds every tool once.

import { $ } from '../common/ui-actions.ts'
import { createBackgrounds } from './backgrounds.ts'
import { createCanvas } from './canvas.ts'
import { createDeckSettings } from './deck-settings.ts'
import { createDrafts } from './drafts.ts'
import { giveEditor } from './given.ts'
import { createInsertion } from './insertion.ts'
import { createInspector } from './inspector.ts'
import { createObjectDialogs } from './object-dialogs.ts'
import { createOpening } from './opening.ts'
import { createPageCommands } from './page-commands.ts'
import { createPageText } from './page-text.ts'
import { setupPages } from './pages.ts'
import { createPictures } from './pictures.ts'
import { setupPlayback } from './playback.ts'
import { createQuickUse } from './quick-use.ts'
import { createSaving } from './saving.ts'
import { createEditorSession } from './session.ts'
import { setupShortcuts } from './shortcuts.ts'
import { setupShownPage } from './shown-page.ts'
import type { SaveDocument, SlideEditorOptions } from './surroundings.ts'
import { createTemplates } from './templates.ts'
import type { Editor, EditorOperations, EditorSession, OpeningOperations, SessionOperations } from './types.ts'

export { createExamplePresentation } from './template-pages.ts'
export type { EditOptions } from './types.ts'

export interface SlideEditor extends OpeningOperations, Pick<SessionOperations, 'openQuick'> {
  /** Opens the templates for a new document. */
  choose(): void
  isOpen(): boolean
}

/** Builds every tool once, on the markup of the page. */
export function createEditor(save: SaveDocument, options: SlideEditorOptions): Editor {
  const editor: Editor = {
    options: { ...options, save },
    get session() {
      return session
    },
    get operations() {
      return operations
    },
  }
  const session: EditorSession = createEditorSession()
  giveEditor(editor)
  const operations: EditorOperations = {
    ...createDrafts(editor),
    ...createOpening(editor),
    ...createSaving(editor),
    ...createQuickUse(editor),
    ...createCanvas(editor),
    ...createPageText(editor),
    ...createInspector(editor),
    ...createObjectDialogs(editor),
    ...createPageCommands(editor),
    ...createTemplates(editor),
    ...createDeckSettings(editor),
    ...createBackgrounds(editor),
    ...createPictures(editor),
    ...createInsertion(editor),
  }
  setupPages()
  setupShownPage()
  setupShortcuts(editor)
  setupPlayback(editor)
  void operations.findRecovery()
  return editor
}

export function setupSlideEditor(save: SaveDocument, options: SlideEditorOptions): SlideEditor {
  const workspaces = [$('#slide-templates'), $('#slide-editor')]
  const { edit, openQuick, choose } = createEditor(save, options).operations
  const isOpen = () => workspaces.some(workspace => !workspace.hidden)
  for (const workspace of workspaces) {
    workspace.addEventListener('close', () => {
      if (!isOpen()) options.closed?.()
    })
  }
  return { edit, openQuick, choose, isOpen }
}
