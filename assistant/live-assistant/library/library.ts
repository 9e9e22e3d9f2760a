// The library of contents, from which a list is filled and items are pinned.

import { drawNow, whenChanged } from '../../../common/signals.ts'
import { $ } from '../../../common/ui-actions.ts'
import { controlsBusy, ownerId } from '../busy.ts'
import { state } from '../state.ts'
import type { LibraryVisit } from './library-entries.ts'
import { fillLibraryPanel, type LibraryPanel } from './library-panel.ts'

/**
 * Opens and closes the library by watching the state: a switch to the add tab fills a panel, and
 * leaving it releases that panel. Origin and kind must therefore be set in the state before the
 * tab changes.
 */
const host = $('#assistant-add-panel')
let opened: LibraryPanel | undefined

function open(): void {
  const owner = ownerId()
  const visit: LibraryVisit = {
    owner,
    isPinning: state.libraryOrigin === 'shortcuts',
    // Holds only while this panel is the open one and the owner is still the same.
    isActive: () => opened === panel && ownerId() === owner,
    isResting: () => controlsBusy() || state.importingLibrary,
  }
  const panel = fillLibraryPanel(visit, host)
  opened = panel
  drawNow()
  $('#assistant-browse-title').focus({ preventScroll: true })
  void panel.showKind(state.libraryKind)
}

function close(): void {
  opened?.release()
  opened = undefined
}

export function setupLibrary(): void {
  whenChanged(
    () => state.tab === 'add',
    isOpening => (isOpening ? open() : close()),
  )
}
