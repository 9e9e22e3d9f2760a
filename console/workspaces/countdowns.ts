// What the countdown tasks and their music are given.

import { $, showFeedback } from '../../common/ui-actions.ts'
import { createCountdownSound, createCountdownWorkspace } from '../../media/countdown.ts'
import { screens } from '../../output/screens.ts'
import { renderPreviewOf } from '../preview.ts'
import { shell } from '../shell-state.ts'

/** They play the console's own sound, which would mix with the music of a countdown. */
const audioPlayers = '#media-audio-play, #audio-console-play, #assistant-audio-toggle'

export function createCountdowns(): void {
  shell.countdownWorkspace = createCountdownWorkspace({
    change: () => renderPreviewOf('countdown'),
    screens,
  })
  shell.countdownSound = createCountdownSound(message => {
    showFeedback($('#countdown-music-feedback'), message)
  })
  // Captured, so that the countdown's music has stopped before the other sound begins.
  document.addEventListener(
    'click',
    ({ target }) => {
      if (target instanceof Element && target.closest(audioPlayers)) shell.countdownSound?.stop()
    },
    true,
  )
}
