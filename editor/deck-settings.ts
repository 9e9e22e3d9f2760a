// The settings of the whole document beside its name, and the tabs of the page tools.

import { $, anchorCommandPopover } from '../common/ui-actions.ts'
import type { DeckSettingsOperations, Editor } from './types.ts'

export function createDeckSettings(editor: Editor): DeckSettingsOperations {
  const { session } = editor
  const panel = $('#slide-deck-settings')
  const speakerButton = $<HTMLButtonElement>('#slide-edit-speaker')
  const getOpener = anchorCommandPopover($<HTMLButtonElement>('#slide-deck-settings-toggle'), panel, {
    align: 'end',
    alternateTrigger: speakerButton,
    alternateAlign: 'start',
  })
  panel.addEventListener('toggle', event => {
    if (event.target !== panel || event.newState !== 'open' || getOpener() !== speakerButton) return
    const { speaker } = session.deckFields.inputs
    speaker.focus()
    speaker.select()
  })

  for (const input of [session.deckFields.inputs.speaker, session.deckFields.inputs.chapter]) {
    input.addEventListener('input', () => {
      if (!session.model) return
      session.syncSpeaker()
      editor.operations.refreshPreview()
    })
  }

  // The inspector itself shows the tools of the tab.
  for (const tab of document.querySelectorAll<HTMLElement>('[data-slide-tool]')) {
    tab.addEventListener('click', () => {
      if (session.busy) return
      editor.operations.setInspectorVisible(true)
      session.focus(tab)
    })
  }

  return {
    syncDeckSettings({ sourceMode, media }) {
      speakerButton.hidden = session.index > 0 || session.quickMode || sourceMode !== undefined || !!media
    },
    closeDeckSettings: () => panel.hidePopover(),
  }
}
