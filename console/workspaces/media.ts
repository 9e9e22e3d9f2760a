// What the media library, the countdown tasks with their music, and the timed reminders are given.

import { whenChanged } from '../../common/signals.ts'
import { $, renderIcon, showFeedback } from '../../common/ui-actions.ts'
import { enhanceTextColor, enhanceTimeInput, renderReminderBadge } from '../../common/widgets/index.ts'
import { createMediaWorkspace } from '../../media/clips.ts'
import { type CountdownSound, createCountdownSound, createCountdownWorkspace } from '../../media/countdown.ts'
import { setupReminders } from '../../media/reminders.ts'
import { showsPicture } from '../../output/receipts.ts'
import { screens } from '../../output/screens.ts'
import { outputState } from '../../output/state.ts'
import { isNativeShowOpen } from '../../presentations/native-show.ts'
import { setMode } from '../mode-switch.ts'
import { controlVideo } from '../modes/media.ts'
import { consoleState } from '../state.ts'

export function createMedia(): void {
  consoleState.mediaWorkspace = createMediaWorkspace({
    renderIcon,
    videoCommand: controlVideo,
    preview: $('#preview'),
    screens,
    openAudio() {
      setMode('media')
      consoleState.mediaWorkspace.focusAudio()
    },
  })
}

/** They play the console's own sound, which would mix with the music of a countdown. */
const audioPlayers = '#media-audio-play, #audio-console-play, #assistant-audio-toggle'

/** The music follows the screens from the moment at which it is armed. */
function createMusic(): CountdownSound {
  const sound = createCountdownSound(message => showFeedback($('#countdown-music-feedback'), message))
  const sync = (shown = screens.shown()) => {
    // Behind windows that are away for a moment a countdown goes on, and its music waits. A frame that no screen has yet
    // may still fail.
    if (!shown && screens.isBusy()) return
    sound.sync(screens.live(), shown !== undefined, () => consoleState.mediaWorkspace.pauseAudio())
  }
  whenChanged(screens.shown, sync)
  return {
    ...sound,
    arm(...run) {
      sound.arm(...run)
      sync()
    },
  }
}

export function createCountdowns(): void {
  consoleState.countdownWorkspace = createCountdownWorkspace({ screens })
  consoleState.countdownSound = createMusic()
  // Captured, so that the countdown's music has stopped before the other sound begins.
  document.addEventListener(
    'click',
    ({ target }) => {
      if (target instanceof Element && target.closest(audioPlayers)) consoleState.countdownSound.stop()
    },
    true,
  )
}

export function createReminders(): void {
  // Speakers and the stream don't. While one of several windows is opened anew, the others still show it.
  const isSeen = () => outputState.desktopState.visible.some(({ id }) => showsPicture(id)) || isNativeShowOpen()
  setupReminders({ renderReminderBadge, enhanceTimeInput, enhanceTextColor }, isSeen)
}
