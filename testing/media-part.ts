// The media area as one module for tests, together with the library that it reads.
export { localState, storage } from '../common/storage.ts'
export { createConsoleAudio } from '../media/clips/audio-player.ts'
export { checkMedia, checkMediaFile, releaseVideo, renderVideo, videoPosition } from '../media/clips.ts'
export { type CountdownSound, createCountdownSound, getVersion, renderCountdown } from '../media/countdown.ts'
export { startReminderDisplay } from '../media/reminders.ts'
