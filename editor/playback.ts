// The button that plays the draft as it would run on the screens.

import { $ } from '../common/ui-actions.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import { options, session } from './given.ts'
import { animationPanel } from './slide-animation-panel.ts'

export function setupPlayback(): void {
  const { draftPreview } = options
  const button = $('#slide-editor-play-preview')
  const players = $('#slide-media-preview')
  button.hidden = !draftPreview
  button.addEventListener('click', () => {
    if (!session.isReady()) return
    finishCanvasText()
    animationPanel.stopPreview()
    // The preview has the sound of the page as well.
    for (const player of players.querySelectorAll<HTMLMediaElement>('audio, video')) player.pause()
    draftPreview?.open(session.model!.slides, session.index + 1, session.deckFields.read().title, button)
  })
}
