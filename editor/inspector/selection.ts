// What the inspector does when something else is selected on the canvas.

import { $ } from '../../common/ui-actions.ts'
import { carriesText } from '../../slides/slide-geometry.ts'
import type { Editor, ObjectEditorOptions } from '../types.ts'

export function createSelectionFollower(editor: Editor): ObjectEditorOptions['selected'] {
  const { session } = editor
  const panel = $('#slide-editor')

  return (element, { fromLayers, multiple }) => {
    const { operations } = editor
    const isSelected = element !== undefined || multiple
    const hasText = element !== undefined && carriesText(element)
    $('#slide-format-element').hidden = !hasText
    if (isSelected) {
      $('#slide-inspector-text-status').textContent = ''
      session.selectedBaseField = undefined
      operations.syncBaseSelection()
    }
    const wasForObject = session.formatTarget === 'elementStyle'
    // The fields are hidden beside notes and animations, but come back for what is selected by then.
    if (hasText) operations.setFormatTarget('elementStyle')
    else if (wasForObject) operations.setFormatTarget('bodyStyle')

    const mode = panel.dataset.inspector
    if (mode === 'notes') return
    if (mode === 'animation') {
      operations.animationPanel.refresh()
      return
    }

    if (element?.kind === 'text') operations.showTools('text', element)
    else if (isSelected) operations.showTools('object', element)
    // Whoever works on the page, or chooses what to insert, goes on with it.
    else if (mode === 'object' || (mode === 'text' && wasForObject)) operations.showTools('text')

    if (isSelected) {
      $<HTMLDetailsElement>('.slide-page-text-fallback').open = false
      if (!fromLayers) $('#slide-inspector').scrollTop = 0
    }
    operations.syncFloatingTools(element)
  }
}
