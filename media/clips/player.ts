// What every film and sound of the program needs of its player: its place in time, and its end.

const checkPauseMs = 100
/** A player may still stall for a moment after it has said that it plays. */
const steadyChecks = 5
/** Nobody sees or hears less between two screens. */
export const closeSeconds = 0.04
/** The playback rate makes up differences up to this, since it changes the sound, too; larger ones take a seek. */
export const catchUpSeconds = 0.5
/** After a seek, which costs time itself, the playback rate makes up differences up to this. */
const catchUpAfterSeekSeconds = 5
/** The time in which a difference is made up, as far as the playback rates allow. */
const makeGoodSeconds = 0.5
const slowest = 0.5
const fastest = 2

/**
 * Keeps a playing medium where `position` says it is now, in seconds. A start, a seek and each round of a loop
 * cost time, and each screen another: it plays faster or slower until it fits. Answers how to end it.
 */
export function keepInStep(player: HTMLMediaElement, position: () => number): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let fittingChecks = 0
  let hasSought = false

  function behind(): number {
    const seconds = position() - player.currentTime
    const { loop, duration } = player
    // At the seam of a loop the shorter way leads across it.
    return loop && Number.isFinite(duration) ? seconds - duration * Math.round(seconds / duration) : seconds
  }

  function adjust(): void {
    clearTimeout(timer)
    // It begins anew with the picture that is sought.
    if (player.seeking) return
    const seconds = behind()
    const fits = player.paused || Math.abs(seconds) < closeSeconds
    fittingChecks = fits ? fittingChecks + 1 : 0
    const isFar = !fits && Math.abs(seconds) > (hasSought ? catchUpAfterSeekSeconds : catchUpSeconds)
    if (isFar) player.currentTime += seconds
    hasSought = isFar || (hasSought && !fits)
    player.playbackRate = fits || isFar ? 1 : Math.min(fastest, Math.max(slowest, 1 + seconds / makeGoodSeconds))
    if (fittingChecks < steadyChecks) timer = setTimeout(adjust, checkPauseMs)
  }

  function begin(): void {
    fittingChecks = 0
    adjust()
  }

  const starts = ['playing', 'seeked']
  for (const event of starts) player.addEventListener(event, begin)
  return () => {
    for (const event of starts) player.removeEventListener(event, begin)
    clearTimeout(timer)
    player.playbackRate = 1
  }
}

/** Without this a player that has left the page keeps its file in memory, and may go on sounding. */
export function disposeMedia(element: HTMLMediaElement | HTMLImageElement, url?: string): void {
  const isPlayer = element instanceof HTMLMediaElement
  if (isPlayer) element.pause()
  element.removeAttribute('src')
  if (isPlayer) element.load()
  if (url) URL.revokeObjectURL(url)
}
