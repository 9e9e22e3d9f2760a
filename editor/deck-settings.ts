// The settings of the whole document beside its name, and the tabs of the page tools.

import { $, anchorCommandPopover } from '../common/ui-actions.ts'
import type { Slide } from '../slides/types.ts'
import { refreshPreview } from './canvas/preview.ts'
import { session } from './given.ts'
import { setInspectorVisible } from './inspector/modes.ts'

/** The way to the speaker's name shows on the first page of a document, and only where the page shows the name. */
export function syncDeckSettings({ sourceMode, media }: Slide): void {
  $('#slide-edit-speaker').hidden = session.index > 0 || session.quickMode || sourceMode !== undefined || !!media
}

export const closeDeckSettings = (): void => $('#slide-deck-settings').hidePopover()

export function setupDeckSettings(): void {
  const panel = $('#slide-deck-settings')
  const speakerButton = $<HTMLButtonElement>('#slide-edit-speaker')

  const getOpener = anchorCommandPopover($<HTMLButtonElement>('#slide-deck-settings-toggle'), panel, {
    align: 'end',
    alternateTrigger: speakerButton,
    alternateAlign: 'start',
  })
  panel.addEventListener('toggle', event => {
    if (event.target !== panel || event.newState !== 'open' || getOpener() !== speakerButton) return
    const { input } = session.deckFields.inputs.speaker
    input.focus()
    input.select()
  })

  for (const name of ['speaker', 'chapter']) {
    $(`#slide-deck-${name}-field`).addEventListener('input', () => {
      if (!session.model) return
      session.syncSpeaker()
      refreshPreview()
    })
  }

  // The inspector itself shows the tools of the tab.
  for (const tab of document.querySelectorAll<HTMLElement>('[data-slide-tool]')) {
    tab.addEventListener('click', () => {
      if (session.busy) return
      setInspectorVisible(true)
      session.focus(tab)
    })
  }
}
