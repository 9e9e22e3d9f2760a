// The speaker's notes of the current page, written beside the canvas.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import type { Editor, InspectorOperations } from '../types.ts'

export function createNotes(editor: Editor): Pick<InspectorOperations, 'syncSpeakerNotes' | 'closeSpeakerNotes'> {
  const { session } = editor
  const panel = $('#slide-editor')
  const trigger = $('#slide-speaker-notes-open')
  const text = $<HTMLTextAreaElement>('#slide-speaker-notes-text')

  function syncSpeakerNotes(): void {
    const { model, index } = session
    const notes = session.slide()?.notes ?? ''
    // Writing it would move the caret.
    if (text.value !== notes) text.value = notes
    if (model) $('#slide-speaker-notes-page').textContent = t('第 {0} / {1} 页', [index + 1, model.slides.length])
  }

  function closeSpeakerNotes(): void {
    const { operations } = editor
    operations.showTools('text')
    operations.syncFloatingTools(operations.objectEditor.current())
    trigger.focus({ preventScroll: true })
  }

  trigger.addEventListener('click', () => {
    const { operations } = editor
    if (!session.isReady()) return
    if (operations.isInspectorVisible() && panel.dataset.inspector === 'notes') {
      closeSpeakerNotes()
      return
    }
    finishCanvasText()
    syncSpeakerNotes()
    operations.openTools('notes')
    text.focus({ preventScroll: true })
  })
  $('#slide-speaker-notes-cancel').addEventListener('click', closeSpeakerNotes)
  text.addEventListener('input', () => {
    const slide = session.slide()
    if (!slide || !session.isReady()) return
    if (text.value.trim()) slide.notes = text.value
    else delete slide.notes
  })

  return { syncSpeakerNotes, closeSpeakerNotes }
}
