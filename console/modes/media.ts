// The video preview and its transport: on air it follows and moves the screens, else only itself.

import type { VideoFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { computed, followed, whenChanged } from '../../common/signals.ts'
import { $, writeText } from '../../common/ui-actions.ts'
import { releaseVideo, renderVideo, videoPosition } from '../../media/media.ts'
import { publish } from '../../output/delivery.ts'
import { screens } from '../../output/screens.ts'
import { shell } from '../shell-state.ts'
import { titleLibrary, writePage } from './headings.ts'
import { showsVideo } from './matching.ts'
import type { Mode } from './mode.ts'
import { createOutcomes } from './outcome.ts'

const currentVideo = (): VideoFrame | undefined => shell.mediaWorkspace?.current()

const videoIsLive = (): boolean => showsVideo(screens.shown(), currentVideo())

const videoOnAir = (): VideoFrame | undefined => (videoIsLive() ? (screens.shown() as VideoFrame) : undefined)

/** How the film stands in the preview while the screens show something else. */
const film = followed<{ frame?: VideoFrame }>({ frame: undefined })
const pictures = createOutcomes()

const isReady = (item = currentVideo()): boolean => item !== undefined && pictures.of(item.mediaId) === 'ready'

/** What the preview plays: the screens' film while it is the chosen one. */
function previewedVideo(): VideoFrame | undefined {
  const onAir = videoOnAir()
  return onAir ? { ...onAir, projecting: true } : (film.frame ?? currentVideo())
}

/** Endless while the preview does not know it. */
function previewDuration(): number {
  const duration = $('#preview').querySelector('video')?.duration
  return duration !== undefined && Number.isFinite(duration) ? duration : Number.POSITIVE_INFINITY
}

export type VideoCommand = 'seek' | 'toggle' | 'loop'

/** The next state of a video after a command of its transport. */
export function nextVideoState(
  reference: VideoFrame,
  item: VideoFrame,
  duration: number,
  now: number,
  action: VideoCommand,
  value?: number | boolean,
): VideoFrame {
  const position = videoPosition(reference, duration, now)
  const hasEnded = position >= duration
  const wasPlaying = reference.playing === true && !hasEnded
  const next = { ...reference, ...item, loop: reference.loop ?? item.loop, startedAt: now }
  if (action === 'seek')
    return { ...next, playing: wasPlaying, time: Math.min(duration, Math.max(0, Number(value) || 0)) }
  if (action === 'loop') return { ...next, playing: wasPlaying, time: position, loop: value === true }
  return { ...next, playing: !wasPlaying, time: hasEnded ? 0 : position }
}

export function controlVideo(action: VideoCommand, value?: number | boolean): void {
  const item = currentVideo()
  if (!item || (!isReady(item) && action !== 'loop')) return
  const onAir = videoOnAir()
  const reference = onAir ?? film.frame ?? item
  const next = nextVideoState(reference, item, previewDuration(), Date.now(), action, value)
  if (onAir) {
    // The slider goes back to where the film is.
    if (!publish(next)) shell.mediaWorkspace?.sync(previewedVideo())
    else if (action === 'toggle' && next.playing) shell.mediaWorkspace?.pauseAudio()
    return
  }
  film.frame = next
}

/** The frame that the push sends: the preview's video from where it stands, or from its start when it has ended. */
function videoPushState(): VideoFrame | undefined {
  const item = currentVideo()
  if (!item) return undefined
  const reference = videoOnAir() ?? film.frame ?? item
  const duration = previewDuration()
  const position = videoPosition(reference, duration)
  return { ...item, loop: reference.loop ?? item.loop, playing: true, time: position >= duration ? 0 : position }
}

/** Of the film that the preview loaded last. */
let length = { mediaId: '', seconds: Number.POSITIVE_INFINITY }

/** Endless while the preview has not loaded the film. */
const knownSeconds = (mediaId: string): number =>
  length.mediaId === mediaId ? length.seconds : Number.POSITIVE_INFINITY

/** Another film begins at its beginning; one that was renamed goes on. */
function followChoice(item: VideoFrame | undefined): void {
  if (film.frame?.mediaId !== item?.mediaId) film.frame = undefined
  else if (film.frame && item && film.frame.title !== item.title) film.frame = { ...film.frame, title: item.title }
}

/** A video that has left the screens stands still in the preview, where it was. */
function followScreens(): void {
  let projected = videoOnAir()
  whenChanged(videoOnAir, onAir => {
    const item = currentVideo()
    if (!onAir && projected && item?.mediaId === projected.mediaId) {
      const time = videoPosition(projected, knownSeconds(projected.mediaId))
      film.frame = { ...item, loop: projected.loop, playing: false, time, startedAt: Date.now() }
    }
    projected = onAir
  })
}

export function setupMedia(): void {
  whenChanged(currentVideo, followChoice)
  followScreens()
  const transported = computed(previewedVideo)
  whenChanged(transported, state => shell.mediaWorkspace?.sync(state))
}

function drawMedia(stage: HTMLElement): void {
  const state = previewedVideo()
  const render = renderVideo(stage, state, { preview: true })
  if (!state) return
  pictures.follow(state.mediaId, render)
  void render.then(isShown => {
    if (isShown) {
      length = { mediaId: state.mediaId, seconds: previewDuration() }
      // A damaged film can break off in the middle, and the screens keep its last picture.
      const player = stage.querySelector('video')
      if (player) player.onerror = () => pictures.fail(state.mediaId)
    } else if (currentVideo()?.mediaId === state.mediaId) {
      // Its length may have been read before its picture failed, and the transport has believed it.
      shell.mediaWorkspace?.sync(state)
    }
  })
}

function writeLines(): void {
  const item = currentVideo()
  const hasFailed = item !== undefined && pictures.of(item.mediaId) === 'failed'
  if (hasFailed) writePage(t('无法读取视频'), true)
  else writePage(isAudio() ? t('在控制台播放') : '')
  writeText($('#selection-count'), item ? t('视频') : '—')
}

const isAudio = (): boolean => shell.mediaWorkspace?.selection().type === 'audio'

function caption(): string {
  const { item } = shell.mediaWorkspace?.selection() ?? {}
  return item?.title || (isAudio() ? t('请选择音频') : t('请选择视频'))
}

/** The preview's own film stops with it, so that it does not sound by itself on the way back. */
function leavePreview(stage: HTMLElement): void {
  const { frame } = film
  if (frame?.playing) {
    const now = Date.now()
    const time = videoPosition(frame, knownSeconds(frame.mediaId), now)
    film.frame = { ...frame, playing: false, time, startedAt: now }
  }
  releaseVideo(stage)
}

export const media: Mode = {
  icon: 'video',
  panes: ['media-library', 'media-controls'],
  title: '播放控制',
  pushLabel: '上屏播放',
  open() {
    titleLibrary(t('媒体'), t('本机'))
    shell.mediaWorkspace?.open()
  },
  find(live) {
    if (live.kind !== 'video') return undefined
    return () => {
      shell.mediaWorkspace?.selectVideo(live)
      return currentVideo()?.mediaId === live.mediaId
    }
  },
  caption,
  draw: drawMedia,
  writeLines,
  release: leavePreview,
  tick() {
    shell.mediaWorkspace?.refreshProgress()
  },
  isLive: videoIsLive,
  isReady: () => isReady(),
  frame: videoPushState,
}
