// Puts the panels away in which content for pages is chosen. Where the focus goes is for whoever has used them to say.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { session } from '../given.ts'
import { forgetSuggestion } from '../session.ts'
import { chosenKind, closePicker, kindNames } from './insert-picker.ts'
import { insertState } from './insert-state.ts'

export function renderInsertKind(): void {
  const kind = chosenKind()
  const isOpen = !$('#slide-insert-panel').hidden && !insertState.insertToCanvas
  for (const button of document.querySelectorAll<HTMLElement>('[data-insert-kind]')) {
    button.ariaExpanded = String(isOpen && button.dataset.insertKind === kind)
  }
  $('#slide-insert-heading').textContent = t('插入{0}页', [kindNames()[kind]])
}

export function hideInsertPanel(): void {
  const panel = $('#slide-insert-panel')
  closePicker()
  panel.hidden = true
  if (insertState.insertToCanvas) {
    insertState.insertToCanvas = false
    insertState.insertLibrary = undefined
    $('#slide-outline-panel').before(panel)
    panel.setAttribute('aria-labelledby', $('#slide-insert-heading').id)
  }
  renderInsertKind()
}

export function hideOutline(): void {
  $('#slide-outline-panel').hidden = true
  $('#slide-outline-open').ariaExpanded = 'false'
  forgetSuggestion()
}

export function hideDeckAdd(): void {
  const panel = $('#slide-deck-add-panel')
  // A file that couldn't be used is no matter any more.
  if (!panel.hidden) session.report('')
  panel.hidden = true
  $('#slide-deck-add').ariaExpanded = 'false'
}
