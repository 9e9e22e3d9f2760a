// The button that plays the draft as it would run on the screens.

import { $ } from '../common/ui-actions.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import type { Editor } from './types.ts'

export function setupPlayback({ session, operations, options: { draftPreview } }: Editor): void {
  const button = $('#slide-editor-play-preview')
  const players = $('#slide-media-preview')
  button.hidden = !draftPreview
  button.addEventListener('click', () => {
    if (!session.isReady()) return
    finishCanvasText()
    operations.animationPanel.stopPreview()
    // The preview has the sound of the page as well.
    for (const player of players.querySelectorAll<HTMLMediaElement>('audio, video')) player.pause()
    draftPreview?.open(session.model!.slides, session.index + 1, session.deckFields.read().title, button)
  })
}
