// The keys of the editor's workspace. They come last: what a control has done with a key is left alone, but for undo
// and redo.

import { $, isDialogOpen } from '../common/ui-actions.ts'
import { historyStep, isCanvasMeant, isForPanel, isInText } from './canvas-meant.ts'
import { takeCanvasKey } from './canvas-text.ts'
import { session } from './given.ts'
import { isInspectorVisible } from './inspector/modes.ts'
import { closeSpeakerNotes } from './inspector/notes.ts'
import { pressKey } from './object-editor.ts'
import { requestClose, save } from './saving.ts'

function asksForPage({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): boolean {
  if (altKey) return false
  const letter = key.toLowerCase()
  return (letter === 'm' && ctrlKey && !metaKey && !shiftKey) || (letter === 'n' && metaKey && shiftKey && !ctrlKey)
}

const isSave = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  key.toLowerCase() === 's' && (ctrlKey || metaKey) && !altKey

/** Closes the innermost thing that is open; false when there is nothing. */
function closeInnermost(event: KeyboardEvent): boolean {
  const panel = $('#slide-editor')
  const insertMenu = $('#slide-insert-menu')
  const settings = $('#slide-deck-settings')
  // One that was opened with the pointer leaves the focus outside, and doesn't hear the key itself.
  const picker = panel.querySelector<HTMLElement>(':popover-open:not([popover="manual"])')
  if (insertMenu.matches(':popover-open')) {
    insertMenu.hidePopover()
    $('#slide-insert-menu-toggle').focus()
  } else if (settings.matches(':popover-open')) {
    const opener = document.querySelector<HTMLElement>('[aria-controls="slide-deck-settings"][aria-expanded="true"]')
    settings.hidePopover()
    opener?.focus()
  } else if (picker) picker.hidePopover()
  else if (panel.dataset.inspector === 'notes' && isInspectorVisible()) closeSpeakerNotes()
  else if (session.quickMode && $('#slide-discard-notice').hidden) {
    event.stopPropagation()
    requestClose()
  } else return false
  return true
}

/** A text that is written comes before the object that holds it. */
const pressOnCanvas = (event: KeyboardEvent) => !takeCanvasKey(event) && !isForPanel(event) && pressKey(event)

function press(event: KeyboardEvent): boolean {
  if (!event.defaultPrevented && !session.quickMode && asksForPage(event)) {
    $('#slide-add').click()
    return true
  }
  const isMeant = isCanvasMeant(event.target)
  if (isMeant && !event.defaultPrevented && pressOnCanvas(event)) return true
  const step = isMeant ? historyStep(event) : undefined
  if (step) {
    session.travelHistory(step)
    return true
  }
  if (event.defaultPrevented) return false
  if (event.key === 'Escape') return closeInnermost(event)
  if (isSave(event)) {
    void save()
    return true
  }
  // Outside a text the browser would mark every word of the interface.
  const marksAll = event.key.toLowerCase() === 'a' && (event.ctrlKey || event.metaKey) && !event.altKey
  return marksAll && !isInText(event.target)
}

function handle(event: KeyboardEvent): void {
  if (event.isComposing || $('#slide-editor').hidden || session.busy) return
  if (press(event)) event.preventDefault()
}

export function setupShortcuts(): void {
  const panel = $('#slide-editor')

  panel.addEventListener('keydown', handle)
  // A control that went has dropped the focus: the keys are still meant for the editor.
  document.addEventListener('keydown', event => {
    if (event.target === document.body && !isDialogOpen()) handle(event)
    // In a dialog or while something runs it does nothing, but the browser would offer to save the page.
    else if (isSave(event) && !panel.hidden) event.preventDefault()
  })
}
