// The speaker's notes of the current page, written beside the canvas.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { session } from '../given.ts'
import { selectedObject } from '../object-editor.ts'
import { syncFloatingTools } from './floating-tools.ts'
import { isInspectorVisible, openTools, showTools } from './modes.ts'

/**
 * A page without notes empties the field. The index counts from 0, the label from 1; without a
 * document the label stays as it is.
 */
export function syncSpeakerNotes(): void {
  const text = $<HTMLTextAreaElement>('#slide-speaker-notes-text')
  const { model, index } = session
  const notes = session.slide()?.notes ?? ''
  // Writing it would move the caret.
  if (text.value !== notes) text.value = notes
  if (model) $('#slide-speaker-notes-page').textContent = t('第 {0} / {1} 页', [index + 1, model.slides.length])
}

/**
 * The inspector stays open. The floating tools are synced here because followSelection() returns
 * early while notes show and leaves them alone.
 */
export function closeSpeakerNotes(): void {
  showTools('text')
  syncFloatingTools(selectedObject())
  $('#slide-speaker-notes-open').focus({ preventScroll: true })
}

export function setupNotes(): void {
  const panel = $('#slide-editor')
  const trigger = $('#slide-speaker-notes-open')
  const text = $<HTMLTextAreaElement>('#slide-speaker-notes-text')

  trigger.addEventListener('click', () => {
    if (!session.isReady()) return
    // Closes only notes that can be seen. If the inspector was folded over them, the button brings
    // them back.
    if (isInspectorVisible() && panel.dataset.inspector === 'notes') {
      closeSpeakerNotes()
      return
    }
    finishCanvasText()
    syncSpeakerNotes()
    openTools('notes')
    // The field can take the focus only after openTools() has shown it.
    text.focus({ preventScroll: true })
  })
  $('#slide-speaker-notes-cancel').addEventListener('click', closeSpeakerNotes)
  text.addEventListener('input', () => {
    const slide = session.slide()
    if (!slide || !session.isReady()) return
    // Blank notes remove the property, so ' ' leaves none. Other text is stored untrimmed.
    if (text.value.trim()) slide.notes = text.value
    else delete slide.notes
  })
}
