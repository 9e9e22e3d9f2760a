// What the inspector does when something else is selected on the canvas.

import { $ } from '../../common/ui-actions.ts'
import { carriesText } from '../../slides/slide-geometry.ts'
import { syncBaseSelection } from '../canvas/overlays.ts'
import { session } from '../given.ts'
import { setFormatTarget } from '../page-text/format-state.ts'
import { animationPanel } from '../slide-animation-panel.ts'
import type { ObjectEditorOptions } from '../types.ts'
import { syncFloatingTools } from './floating-tools.ts'
import { showTools } from './modes.ts'

export const followSelection: ObjectEditorOptions['selected'] = (element, { fromLayers, multiple }) => {
  const isSelected = element !== undefined || multiple
  const hasText = element !== undefined && carriesText(element)
  $('#slide-format-element').hidden = !hasText
  if (isSelected) {
    $('#slide-inspector-text-status').textContent = ''
    session.selectedBaseField = undefined
    syncBaseSelection()
  }
  const wasForObject = session.formatTarget === 'elementStyle'
  // The fields are hidden beside notes and animations, but come back for what is selected by then.
  if (hasText) setFormatTarget('elementStyle')
  else if (wasForObject) setFormatTarget('bodyStyle')

  const mode = $('#slide-editor').dataset.inspector
  if (mode === 'notes') return
  if (mode === 'animation') {
    animationPanel.refresh()
    return
  }

  if (element?.kind === 'text') showTools('text', element)
  else if (isSelected) showTools('object', element)
  // Whoever works on the page, or chooses what to insert, goes on with it.
  else if (mode === 'object' || (mode === 'text' && wasForObject)) showTools('text')

  if (isSelected) {
    $<HTMLDetailsElement>('.slide-page-text-fallback').open = false
    if (!fromLayers) $('#slide-inspector').scrollTop = 0
  }
  syncFloatingTools(element)
}
