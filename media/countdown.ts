// Countdowns: the task library, the clock on a stage and its music.

export {
  type CountdownWorkspace,
  createCountdownWorkspace,
} from './countdown/library.ts'
export { releaseCountdown, renderCountdown } from './countdown/scene.ts'
export { type CountdownSound, createCountdownSound } from './countdown/sound.ts'
export {
  clockFace,
  countdownIsActive,
  countdownState,
  countdownTarget,
  hasHours,
  readCountdown,
} from './countdown/timing.ts'
export { getVersion, keepOnAir, readVersion, type StoredTask } from './countdown/versions.ts'
