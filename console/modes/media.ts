// The video preview and its transport: while it is live it follows and moves the screens, else only itself.

import type { VideoFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { change, computed, followed, whenChanged } from '../../common/signals.ts'
import { $, writeText } from '../../common/ui-actions.ts'
import { releaseVideo, renderVideo, videoPosition } from '../../media/clips.ts'
import { publish } from '../../output/delivery.ts'
import { screens } from '../../output/screens.ts'
import { consoleState } from '../state.ts'
import { titleLibrary, writePage } from './headings.ts'
import { showsVideo } from './matching.ts'
import type { Mode } from './mode.ts'
import { createOutcomes } from './outcome.ts'

const currentVideo = (): VideoFrame | undefined => consoleState.mediaWorkspace.current()

/** The chosen film as the screens show it, if they do: the transport then moves it there. */
function liveVideo(): VideoFrame | undefined {
  const shown = screens.shown()
  return showsVideo(shown, currentVideo()) ? (shown as VideoFrame) : undefined
}

type Playback = Pick<VideoFrame, 'playing' | 'time' | 'startedAt' | 'loop'>

/** The chosen film in the preview. */
interface PreviewedFilm {
  /** The preview's own playback while the screens show something else; absent until somebody changes it. */
  playback?: Playback
  /** Infinite until the preview has loaded the film. */
  seconds: number
}

const untouched = { playback: undefined, seconds: Number.POSITIVE_INFINITY }
const film = followed<PreviewedFilm>({ ...untouched })
const pictures = createOutcomes()

const isReady = (item = currentVideo()): boolean => item !== undefined && pictures.of(item.mediaId) === 'ready'

/** What the preview plays: the screens' film while it is the chosen one. */
function previewedVideo(): VideoFrame | undefined {
  const live = liveVideo()
  if (live) return { ...live, projecting: true }
  const item = currentVideo()
  return item && { ...item, ...film.playback }
}

/** Stops the film in the preview where the frame has it. */
function standStill(frame: VideoFrame): void {
  const now = Date.now()
  film.playback = { loop: frame.loop, playing: false, time: videoPosition(frame, film.seconds, now), startedAt: now }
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
  const live = liveVideo()
  const reference = live ?? { ...item, ...film.playback }
  const next = nextVideoState(reference, item, film.seconds, Date.now(), action, value)
  if (live) {
    // The slider goes back to where the film is.
    if (!publish(next)) consoleState.mediaWorkspace.sync(previewedVideo())
    else if (action === 'toggle' && next.playing) consoleState.mediaWorkspace.pauseAudio()
    return
  }
  const { playing, time, startedAt, loop } = next
  film.playback = { playing, time, startedAt, loop }
}

/** The frame that the push sends: the preview's video from where it stands, or from its start when it has ended. */
function videoPushState(): VideoFrame | undefined {
  const item = currentVideo()
  if (!item) return undefined
  const reference = liveVideo() ?? { ...item, ...film.playback }
  const position = videoPosition(reference, film.seconds)
  return {
    ...item,
    loop: reference.loop ?? item.loop,
    playing: true,
    time: position >= film.seconds ? 0 : position,
  }
}

/** A video that has left the screens stands still in the preview, where it was. */
function followScreens(): void {
  let projected = liveVideo()
  whenChanged(liveVideo, live => {
    if (!live && projected && currentVideo()?.mediaId === projected.mediaId) standStill(projected)
    projected = live
  })
}

export function setupMedia(): void {
  // Another film begins at its beginning; one that was renamed goes on.
  whenChanged(
    () => currentVideo()?.mediaId,
    () => change(film, untouched),
  )
  followScreens()
  const transported = computed(previewedVideo)
  whenChanged(transported, state => consoleState.mediaWorkspace.sync(state))
}

function drawMedia(stage: HTMLElement): void {
  const state = previewedVideo()
  const render = renderVideo(stage, state, { preview: true })
  if (!state) return
  pictures.follow(state.mediaId, render)
  void render.then(isShown => {
    if (isShown) {
      const player = stage.querySelector('video')
      if (!player || currentVideo()?.mediaId !== state.mediaId) return
      film.seconds = player.duration || Number.POSITIVE_INFINITY
      // A damaged film can break off in the middle, and the screens keep its last picture.
      player.onerror = () => pictures.fail(state.mediaId)
    } else if (currentVideo()?.mediaId === state.mediaId) {
      // Its length may have been read before its picture failed, and the transport has believed it.
      consoleState.mediaWorkspace.sync(state)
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

const isAudio = (): boolean => consoleState.mediaWorkspace.selection().type === 'audio'

function caption(): string {
  const { item } = consoleState.mediaWorkspace.selection()
  return item?.title || (isAudio() ? t('请选择音频') : t('请选择视频'))
}

/** The preview's own film stops with it, so that it does not sound by itself on the way back. */
function leavePreview(stage: HTMLElement): void {
  const state = previewedVideo()
  if (film.playback?.playing && state && !state.projecting) standStill(state)
  releaseVideo(stage)
}

export const media: Mode = {
  icon: 'video',
  panes: ['media-library', 'media-controls'],
  title: '播放控制',
  pushLabel: '上屏播放',
  open() {
    titleLibrary(t('媒体'), t('本机'))
    consoleState.mediaWorkspace.open()
  },
  find(live) {
    if (live.kind !== 'video') return undefined
    return () => {
      consoleState.mediaWorkspace.selectVideo(live)
      return currentVideo()?.mediaId === live.mediaId
    }
  },
  caption,
  draw: drawMedia,
  writeLines,
  release: leavePreview,
  tick() {
    consoleState.mediaWorkspace.refreshProgress()
  },
  isLive: () => showsVideo(screens.live(), currentVideo()),
  isReady: () => isReady(),
  push() {
    const frame = videoPushState()
    return frame && { frame }
  },
}
