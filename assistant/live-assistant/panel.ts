// The assistant's section in the workbench: its status line, its chosen entry, and the buttons round its list.

import type { Cue } from '../../common/flow-records.ts'
import { $, writeText, writeTitle } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { setupListHeight } from './list-height.ts'
import type { PanelOperations } from './operations.ts'
import { flowSections } from './play-order.ts'
import { findRow } from './row-focus.ts'
import type { View } from './state.ts'

/**
 * Connects the assistant's section to the shared operations: clicks go out through `operations`,
 * and the returned methods write feedback, scroll to a list entry and look up the chosen cue. Each
 * method reads `state` when it is called, so no copy can go stale. The elements are looked up
 * once, here, so the page must already contain them.
 */
export function createPanel({ state, operations }: Assistant): PanelOperations {
  const status = $('#assistant-status')
  const area = $('#assistant-viewport')
  const dialog = $<HTMLDialogElement>('#assistant-dialog')
  const manager = $('#flow-manager-screen')
  const editor = $('#slide-editor')
  /** Shown for a page that is made for the moment. */
  const quickProject = $('#slide-quick-project')
  const returnButton = $('#assistant-return')
  const resume = $<HTMLInputElement>('#assistant-resume-media')

  /** Where the operator looks while something covers the section. */
  function coveringStatus(): HTMLElement | null {
    // An open dialog comes first, even if it has no feedback line; the answer is then null and the
    // text appears only in the section.
    if (dialog.open) return dialog.querySelector<HTMLElement>('.assistant-dialog-feedback')
    if (!editor.hidden && !quickProject.hidden) return $('#slide-editor-status')
    return manager.hidden ? null : $('#flow-manager-status')
  }

  returnButton.addEventListener('click', () => void operations.goBack(resume.checked))
  $('#assistant-return-quick').addEventListener('click', () => returnButton.click())
  $('#assistant-add').addEventListener('click', () => operations.openLibrary('queue'))
  // The operations are looked up at the click, because `operations` is still empty while the panel
  // is being created.
  $('#assistant-undo-remove').addEventListener('click', () => void operations.guarded(operations.undoRemoval))
  $('#assistant-undo-insert').addEventListener('click', () => void operations.guarded(operations.undoInsertion))
  setupListHeight()

  return {
    feedback(message = '', elsewhere = message) {
      writeText(status, message)
      writeTitle(status, message)
      const covering = coveringStatus()
      if (!covering) return
      covering.textContent = elsewhere
      if (covering.id === 'flow-manager-status') covering.hidden = !elsewhere
    },
    revealFlowItem(itemId, { expand = false } = {}) {
      if (state.tab !== 'queue') return undefined
      const { items, owner } = state
      const index = items.findIndex(({ id }) => id === itemId)
      // An id that isn't in the list gives index -1, which lies in no section that starts at 0 or
      // later.
      const section = flowSections(items, owner.deckId).find(({ start, end }) => start <= index && index <= end)
      if (expand && section?.key !== undefined && !operations.deckExpanded(owner.id, section)) {
        operations.setDeckExpanded(owner.id, section, true)
        // The opened section must be drawn before its row can be found and measured.
        operations.renderNow()
      }
      // A row that isn't drawn is replaced by the heading of its section.
      const row = findRow(itemId, area) ?? (section && findRow(`deck:${section.id}`, area))
      // Without a height the area isn't laid out, and the boxes below would mean nothing.
      if (!row || !area.clientHeight) return undefined
      const rowBox = row.getBoundingClientRect()
      const areaBox = area.getBoundingClientRect()
      // Leaves a third of the spare height above the row. With the area at 100 and 400 high, and a
      // row at 500 and 40 high, the list moves by 500 - 100 - 120 = 280. A row taller than the
      // area is aligned with its top.
      area.scrollTop += rowBox.top - areaBox.top - Math.max(0, (areaBox.height - rowBox.height) / 3)
      return row
    },
    selectedCue() {
      const { tab, items, results, selected } = state
      const shortcuts = operations.listedShortcuts()
      const entries: Record<View, readonly Cue[]> = { queue: items, shortcuts, scripture: results, add: results }
      return entries[tab].find(({ id }) => id === selected)
    },
  }
}
