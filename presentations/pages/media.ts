// The player of a page's film or sound. While it follows the screens, each window reads its place in time from
// the same state, so that all of them play in step.

import type { SlideMediaState } from '../../common/frames/presentation.ts'
import { disposeMedia, keepInStep, videoPosition } from '../../media/clips.ts'
import type { SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide, SlideMediaItem } from '../../slides/types.ts'
import { coverOf, createPageLayer, placeOnPage } from './page-layer.ts'
import { readPageMedia } from './stored-page.ts'

/**
 * At every change of the state the player is held against it, also while it plays well. Up to this it is left alone,
 * since a seek is seen and heard; what a start or a seek costs, `keepInStep` makes good.
 */
const leftAloneSeconds = 0.8
/** Where somebody seeks to lies farther away than what a busy moment costs. */
const soughtSeconds = 0.25

export interface PageMedia {
  readonly player: HTMLMediaElement
  /** Reads the file once; ends when the player has its first picture, or can't play it. */
  load(): Promise<void>
  /** Plays, stands and seeks as the state says. `report` hears what somebody does at the player's own controls. */
  follow(state: SlideMediaState, report?: (media: SlideMediaState) => void): void
  /** Follows nothing any more; a player that did stands still. */
  rest(): void
  release(): void
}

export interface MediaPlayerOptions {
  /** With sound and controls. */
  isPreview: boolean
}

/** Without a beginning the state has no clock: the player goes on from where it is. */
const hasClock = ({ mediaTime, mediaStartedAt }: SlideMediaState): boolean =>
  mediaTime !== undefined || mediaStartedAt !== undefined

const samePlayback = (one: SlideMediaState, other: SlideMediaState): boolean =>
  (['mediaPlaying', 'mediaTriggered', 'mediaTime', 'mediaStartedAt'] as const).every(key => one[key] === other[key])

/** Where the film or sound of a page stands now, in seconds, if it doesn't wait for a click. */
export function pageMediaPosition(state: SlideMediaState, duration?: number): number {
  const { mediaPlaying, mediaTime = 0, mediaStartedAt = 0 } = state
  return videoPosition({ playing: mediaPlaying !== false, time: mediaTime, startedAt: mediaStartedAt }, duration)
}

export function createPageMedia(item: SlideMediaItem, { isPreview }: MediaPlayerOptions): PageMedia {
  const { type, name, poster, clickToPlay } = item
  const player = document.createElement(type)
  player.className = type === 'video' ? 'projected-video' : 'slide-embedded-audio'
  player.controls = isPreview
  player.muted = !isPreview
  player.ariaLabel = name
  const addresses: string[] = []
  const addressOf = (file: Blob): string => {
    const address = URL.createObjectURL(file)
    addresses.push(address)
    return address
  }
  if (player instanceof HTMLVideoElement) {
    player.playsInline = true
    if (poster) player.poster = addressOf(poster)
  }

  let followed: SlideMediaState | undefined
  let report: ((media: SlideMediaState) => void) | undefined
  let lastReport = ''
  /** Where the state has sent the player. Its event may come much later, when the film has gone on. */
  let target = Number.NaN
  /** Somebody has moved the player to another place. */
  let isSought = false
  let isReleased = false
  let loading: Promise<void> | undefined
  /** As long as a window holds its file, others have it from there within moments. */
  let file: Blob | undefined

  const hasBegun = ({ mediaTriggered }: SlideMediaState): boolean => !clickToPlay || mediaTriggered === true
  const isPlaying = (state: SlideMediaState): boolean => state.mediaPlaying !== false && hasBegun(state)

  function position(): number {
    if (!followed || !hasClock(followed)) return player.currentTime
    return hasBegun(followed) ? pageMediaPosition(followed, player.duration) : 0
  }

  /** One that has ended may be a moment ahead of the others; playing would take it to its beginning. */
  const isOver = (): boolean => position() >= player.duration - (player.ended ? leftAloneSeconds : 0)
  const shouldPlay = (): boolean => followed !== undefined && isPlaying(followed) && !isOver()

  function seek(): void {
    if (Math.abs(position() - player.currentTime) <= leftAloneSeconds) return
    target = position()
    player.currentTime = target
  }

  function apply(): void {
    // Recorded films have an endless duration until they have ended.
    if (!followed || Number.isNaN(player.duration)) return
    seek()
    // A browser may refuse to play; then the player stands, and nobody has paused it.
    if (shouldPlay()) player.play().catch(() => {})
    else player.pause()
  }

  function tell(): void {
    // Out of the page the browser pauses it by itself.
    if (!report || !player.isConnected) return
    const { paused, ended, currentTime } = player
    const mediaPlaying = !paused && !ended
    const mediaTime = ended ? 0 : currentTime
    const text = JSON.stringify([mediaPlaying, mediaTime.toFixed(1)])
    if (text === lastReport) return
    lastReport = text
    report({ mediaPlaying, mediaTime, mediaStartedAt: Date.now(), ...(clickToPlay && { mediaTriggered: true }) })
  }

  function tellFailure(): void {
    const { error } = player
    if (error) console.error('页面媒体无法播放', type, error.message)
    // A film whose picture this computer can't decode loads like a sound.
    else if (player instanceof HTMLVideoElement && !player.videoWidth) console.error('页面视频没有画面')
  }

  // The events of what `apply` does come later, so the player is held against the state that is followed by then.
  for (const event of ['play', 'pause']) {
    player.addEventListener(event, () => {
      if (player.paused === shouldPlay()) tell()
    })
  }
  player.addEventListener('seeking', () => {
    const isNear = (time: number) => Math.abs(time - player.currentTime) < soughtSeconds
    if (!isNear(target) && !isNear(position())) isSought = true
  })
  player.addEventListener('seeked', () => {
    if (player.seeking) return
    if (isSought) tell()
    isSought = false
    target = Number.NaN
  })
  // A start that took long.
  player.addEventListener('playing', seek)
  player.addEventListener('ended', tell)
  player.addEventListener('loadedmetadata', apply)
  for (const event of ['loadedmetadata', 'error']) player.addEventListener(event, tellFailure)
  const endSteps = keepInStep(player, position)

  async function readFile(): Promise<void> {
    file = (await readPageMedia(item)).blob
    if (isReleased) return
    const known = new Promise<void>(resolve => {
      for (const event of ['loadeddata', 'error', 'emptied']) player.addEventListener(event, () => resolve())
    })
    player.src = addressOf(file)
    await known
  }

  return {
    player,
    load() {
      loading ??= readFile()
      return loading
    },
    follow(state, reporter) {
      const isSame = followed !== undefined && samePlayback(followed, state)
      followed = state
      report = reporter
      if (!isSame) lastReport = ''
      // Without a clock the operator's own pause stays.
      if (!isSame || hasClock(state)) apply()
    },
    rest() {
      if (!followed) return
      followed = undefined
      report = undefined
      player.pause()
    },
    release() {
      isReleased = true
      followed = undefined
      report = undefined
      endSteps()
      disposeMedia(player)
      player.remove()
      for (const address of addresses) URL.revokeObjectURL(address)
    },
  }
}

/** A player that leaves the document is paused by the browser; moved within it, it plays on. */
export function movePlayer(player: HTMLMediaElement, place: HTMLElement): void {
  if (player.isConnected && place.isConnected) place.moveBefore(player, null)
  else place.append(player)
}

/** Lays the player over the canvas: in the place of an imported film, else over the whole frame. */
export function placeImportedVideo(
  frame: HTMLElement,
  player: HTMLMediaElement,
  canvas: SlideCanvas,
  slide: Slide | undefined,
  media: SlideMediaItem,
): HTMLElement {
  const { type, placement } = media
  if (type !== 'video' || !placement) {
    movePlayer(player, frame)
    return player
  }
  const cover = coverOf(slide, media)
  const { flipH, flipV } = cover ?? placement
  player.classList.add('positioned-video')
  placeOnPage(player, canvas, cover ?? placement)
  player.style.scale = `${flipH ? -1 : 1} ${flipV ? -1 : 1}`
  player.style.borderRadius = cover?.imageMask === 'ellipse' ? '50%' : ''
  const layer = createPageLayer('presentation-video-layer', canvas)
  frame.classList.add('has-positioned-video')
  frame.append(layer)
  movePlayer(player, layer)
  return layer
}
