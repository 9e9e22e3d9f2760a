// The library of contents, from which a list is filled and items are pinned.

import { $ } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import type { LibraryVisit } from './library-entries.ts'
import { fillLibraryPanel, type LibraryPanel } from './library-panel.ts'
import type { LibraryOperations } from './operations.ts'

/**
 * Opens the library as the add tab and holds the one panel in use, which closing releases. It does
 * nothing while the controls are busy or the tab is already open. Each opening gets a visit that
 * is bound to the owner at that time.
 */
export function createLibrary(assistant: Assistant): LibraryOperations {
  const { options, state, operations } = assistant
  const host = $('#assistant-add-panel')
  let opened: LibraryPanel | undefined

  return {
    openLibrary(origin, kind = 'video') {
      if (operations.controlsBusy() || state.tab === 'add') return
      options.openWorkbench()
      if (origin === 'queue') state.insertionAnchor = operations.selectedCue()?.id
      state.libraryOrigin = origin
      const owner = operations.ownerId()
      const visit: LibraryVisit = {
        owner,
        isPinning: origin === 'shortcuts',
        // Turns false once the library is closed, another panel is opened or the owner changes, so
        // late results can be told apart.
        isActive: () => opened === panel && operations.ownerId() === owner,
        isResting: () => operations.controlsBusy() || state.importingLibrary,
      }
      const panel = fillLibraryPanel(assistant, visit, host)
      opened = panel
      operations.switchTab('add')
      $('#assistant-browse-title').focus({ preventScroll: true })
      void panel.showKind(kind)
    },
    closeLibrary() {
      opened?.release()
      opened = undefined
    },
    renderLibrary: () => opened?.draw(),
  }
}
