// The slide editor: makes and changes presentation documents in a workspace of its own. Builds every tool once.

import { $ } from '../common/ui-actions.ts'
import { setupBackgrounds } from './backgrounds.ts'
import { setupCanvas } from './canvas.ts'
import { setupDeckSettings } from './deck-settings.ts'
import { findRecovery } from './drafts/recovery.ts'
import { setupDrafts } from './drafts.ts'
import { giveEditor } from './given.ts'
import { setupInsertion } from './insertion.ts'
import { setupInspector } from './inspector.ts'
import { edit, setupOpening } from './opening.ts'
import { setupPageCommands } from './page-commands.ts'
import { setupPageText } from './page-text.ts'
import { setupPages } from './pages.ts'
import { setupPictures } from './pictures.ts'
import { setupPlayback } from './playback.ts'
import { openQuick, setupQuickUse } from './quick-use.ts'
import { setupSaving } from './saving.ts'
import { createEditorSession } from './session.ts'
import { setupShortcuts } from './shortcuts.ts'
import { setupShownPage } from './shown-page.ts'
import type { SaveDocument, SlideEditorOptions } from './surroundings.ts'
import { choose } from './templates/chooser.ts'
import { setupTemplates } from './templates.ts'

export { bodyFragment, editorColor, readBodyRuns } from './page-text/body-runs.ts'
export { setupRichBody } from './page-text/rich-body.ts'
export { prepareSlideImage } from './pictures/picture-file.ts'
export { createExamplePresentation } from './template-pages.ts'
export type { EditOptions } from './types.ts'

/**
 * What the rest of the program can do with the editor once it is set up. Three of the members are
 * passed on from their modules unchanged; `isOpen` is made during the setup.
 */
export interface SlideEditor {
  edit: typeof edit
  openQuick: typeof openQuick
  choose: typeof choose
  isOpen(): boolean
}

export function setupSlideEditor(save: SaveDocument, options: SlideEditorOptions): SlideEditor {
  // Comes before all the setup calls: none of them is passed the session or the options as an
  // argument. `save` is written last and wins over a property of that name in the options.
  giveEditor(createEditorSession(), { ...options, save })
  setupDrafts()
  setupOpening()
  setupSaving()
  setupQuickUse()
  setupCanvas()
  setupPageText()
  setupInspector()
  setupPageCommands()
  setupTemplates()
  setupDeckSettings()
  setupBackgrounds()
  setupPictures()
  setupInsertion()
  setupPages()
  setupShownPage()
  setupShortcuts()
  setupPlayback()
  // Started once every tool has been set up, and not waited for, so the editor is returned while
  // the search may still be running.
  void findRecovery()

  // Both elements must be in the document when the setup runs.
  const workspaces = [$('#slide-templates'), $('#slide-editor')]
  // Reads the elements at each call instead of keeping a flag, so the answer can't fall behind
  // what is shown.
  const isOpen = () => workspaces.some(workspace => !workspace.hidden)
  for (const workspace of workspaces) {
    workspace.addEventListener('close', () => {
      // Closing one workspace while the other is visible is a move within the editor and isn't
      // reported. Only when both are hidden does the caller hear of it, if it gave a callback.
      if (!isOpen()) options.closed?.()
    })
  }
  return { edit, openQuick, choose, isOpen }
}
