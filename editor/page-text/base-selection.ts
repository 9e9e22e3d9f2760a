// Selecting the title or body of a page on the canvas, or the page itself.

import { $ } from '../../common/ui-actions.ts'
import type { Editor, PageTextOperations } from '../types.ts'

export function createBaseSelection(editor: Editor): Pick<PageTextOperations, 'selectBase'> {
  const { session } = editor
  return {
    selectBase(region) {
      const { operations } = editor
      // Several objects may be selected, of which none is the current one.
      if (region) operations.objectEditor.clear()
      session.selectedLetters = undefined
      session.selectedBaseField = region?.field
      operations.syncBaseSelection()
      $<HTMLDetailsElement>('.slide-page-text-fallback').open = false
      if (region) operations.setFormatTarget(`${region.field}Style`)

      const mode = $('#slide-editor').dataset.inspector
      if (mode === 'notes') return
      if (mode === 'animation') {
        operations.animationPanel.refresh()
        return
      }
      if (region) {
        operations.showTools('text')
        $('#slide-inspector').scrollTop = 0
      } else operations.showTools('page')
      operations.syncFloatingTools()
    },
  }
}
