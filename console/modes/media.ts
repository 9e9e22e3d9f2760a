// The video preview and its transport: on air it follows and moves the screens, else only itself.

import type { VideoFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { $, writeText } from '../../common/ui-actions.ts'
import { releaseVideo, renderVideo, videoPosition } from '../../media/media.ts'
import { publish } from '../../output/delivery.ts'
import { screens } from '../../output/screens.ts'
import { redrawPreview, redrawStatus } from '../redraw.ts'
import { shell } from '../shell-state.ts'
import { titleLibrary, writeCaption, writePage } from './headings.ts'
import { showsVideo } from './matching.ts'
import type { Mode } from './mode.ts'

const currentVideo = (): VideoFrame | undefined => shell.mediaWorkspace?.current()

const videoIsLive = (): boolean => showsVideo(screens.shown(), currentVideo())

const videoOnAir = (): VideoFrame | undefined => (videoIsLive() ? (screens.shown() as VideoFrame) : undefined)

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
  if (!item || (!shell.preview.videoReady && action !== 'loop')) return
  const onAir = videoOnAir()
  const reference = onAir ?? shell.preview.video ?? item
  const next = nextVideoState(reference, item, previewDuration(), Date.now(), action, value)
  if (onAir) {
    if (!publish(next)) redrawPreview()
    else if (action === 'toggle' && next.playing) shell.mediaWorkspace?.pauseAudio()
    return
  }
  shell.preview.video = next
  redrawPreview()
}

/** The frame that the push sends: the preview's video from where it stands, or from its start when it has ended. */
function videoPushState(): VideoFrame | undefined {
  const item = currentVideo()
  if (!item) return undefined
  const reference = videoOnAir() ?? shell.preview.video ?? item
  const duration = previewDuration()
  const position = videoPosition(reference, duration)
  return { ...item, loop: reference.loop ?? item.loop, playing: true, time: position >= duration ? 0 : position }
}

/** The live frame that the preview showed last. */
let projected: VideoFrame | undefined
let latest: Promise<boolean> | undefined
let loadedVideo = ''
/** Length of the film that the preview loaded last. */
let filmSeconds = Number.POSITIVE_INFINITY

/** A video that has left the screens stands still in the preview, where it was. */
function keepProjectedPosition(item: VideoFrame | undefined): void {
  if (projected && item?.mediaId === projected.mediaId) {
    const time = videoPosition(projected, filmSeconds)
    shell.preview.video = { ...item, loop: projected.loop, playing: false, time, startedAt: Date.now() }
  }
  projected = undefined
}

function drawMedia(stage: HTMLElement): void {
  const selection = shell.mediaWorkspace?.selection()
  const isAudio = selection?.type === 'audio'
  const item = currentVideo()
  const onAir = videoOnAir()
  if (!onAir) keepProjectedPosition(item)
  projected = onAir
  shell.preview.videoProjecting = onAir !== undefined
  const state = onAir ? { ...onAir, projecting: true } : (shell.preview.video ?? item)
  shell.mediaWorkspace?.sync(state)
  showVideo(stage, state)
  const title = isAudio ? (selection.item as { title?: string } | undefined)?.title : item?.title
  writeCaption(title || (isAudio ? t('请选择音频') : t('请选择视频')))
  writePage(isAudio ? t('在控制台播放') : '')
  writeText($('#selection-count'), item ? t('视频') : '—')
}

function showVideo(stage: HTMLElement, state: VideoFrame | undefined): void {
  const id = state?.mediaId ?? ''
  if (id !== loadedVideo) {
    shell.preview.videoReady = false
    filmSeconds = Number.POSITIVE_INFINITY
  }
  loadedVideo = id
  const render = renderVideo(stage, state, { preview: true })
  latest = render
  const settle = (isReady: boolean) => {
    if (latest !== render || shell.mode !== 'media') return
    shell.preview.videoReady = isReady
    if (isReady) {
      filmSeconds = previewDuration()
      // A damaged film can break off in the middle, and the screens keep its last picture.
      const film = stage.querySelector('video')
      if (film) film.onerror = () => writePage(t('无法读取视频'), true)
    }
    if (state && !isReady) {
      writePage(t('无法读取视频'), true)
      // Its length may have been read before its picture failed, and the transport has believed it.
      shell.mediaWorkspace?.sync(state)
    }
    redrawStatus()
  }
  render.then(settle, () => settle(false))
}

/** The preview turns to the screens' video, or away from it, as soon as they do; out of sight it keeps its place. */
export function syncVideoPreview(): void {
  const onAir = videoOnAir()
  if (shell.mode === 'media') {
    if ((onAir !== undefined) !== shell.preview.videoProjecting) redrawPreview()
  } else if (onAir) projected = onAir
  else keepProjectedPosition(currentVideo())
}

/** The preview's own film stops with it, so that it does not sound by itself on the way back. */
function leavePreview(stage: HTMLElement): void {
  const { video } = shell.preview
  if (video?.playing) {
    const now = Date.now()
    shell.preview.video = { ...video, playing: false, time: videoPosition(video, filmSeconds, now), startedAt: now }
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
    return false
  },
  restore(live, { enter }) {
    if (live.kind !== 'video') return false
    enter()
    shell.mediaWorkspace?.selectVideo(live)
    if (shell.preview.video?.mediaId !== live.mediaId) shell.preview.video = undefined
    redrawPreview()
    return videoIsLive()
  },
  draw: drawMedia,
  release: leavePreview,
  tick() {
    shell.mediaWorkspace?.refreshProgress()
  },
  isLive: videoIsLive,
  isReady: () => shell.preview.videoReady,
  frame: videoPushState,
}
