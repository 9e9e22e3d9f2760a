// The player of a film or sound on a stage. Every window reads its place in time from the same frame, so that
// all screens play in step.
import type { VideoFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { button, element, screenText } from '../../common/ui-actions.ts'
import { catchUpSeconds, closeSeconds, disposeMedia, keepInStep } from './player.ts'

export interface VideoOptions {
  /** In the console, where nobody is asked to start what the browser has refused to play. */
  preview?: boolean
  muted?: boolean
}

/** Where a film or sound stands now, in seconds. */
export function videoPosition(
  frame: Pick<VideoFrame, 'playing' | 'loop' | 'time' | 'startedAt'> | undefined,
  duration = Number.POSITIVE_INFINITY,
  now = Date.now(),
): number {
  if (!frame) return 0
  const { playing, loop, time = 0, startedAt } = frame
  const position = time + (playing && startedAt ? Math.max(0, now - startedAt) / 1000 : 0)
  if (!Number.isFinite(duration)) return position
  return playing && loop && duration > 0 ? position % duration : Math.min(position, duration)
}

/** Not while it waits for the screens. */
const isRunning = ({ playing, startedAt }: VideoFrame): boolean => playing === true && Boolean(startedAt)

/**
 * How long a screen that has the film may take for the picture at its place before it is confirmed without it. With
 * less a first film loses its first words; with more a slow computer would take the film back for want of an answer.
 */
const pictureMs = 1000

interface StageView {
  mediaId: string
  frame: HTMLElement
  video: HTMLVideoElement
  permit: HTMLButtonElement
  /** The file plays here. A film that does not stays with its view, which then says so. */
  ready: Promise<boolean>
  state: VideoFrame
  /** Everything of the state that moves the player. */
  playback: string
  /** The player is where the state has it. */
  placed: Promise<void>
  /** As long as a window holds its file, others have it from there within moments. */
  file?: Blob
  url?: string
  endSteps(): void
}

const views = new WeakMap<HTMLElement, StageView>()

export function releaseVideo(stage: HTMLElement): void {
  const view = views.get(stage)
  if (!view) return
  views.delete(stage)
  view.endSteps()
  disposeMedia(view.video, view.url)
}

/** Takes the stage over from whatever was on it. */
function clearStage(stage: HTMLElement, frame: HTMLElement): void {
  releaseVideo(stage)
  stage.classList.remove('is-black')
  delete stage.dataset.pattern
  stage.replaceChildren(frame)
}

function showEmpty(stage: HTMLElement): void {
  if (stage.firstElementChild?.classList.contains('media-empty')) return
  clearStage(stage, element('div', 'presentation-frame media-empty', t('请选择视频')))
}

function createView(stage: HTMLElement, state: VideoFrame, preview: boolean): StageView {
  const frame = element('div', 'presentation-frame')
  const video = element('video', 'projected-video')
  video.playsInline = true
  // With less the browser lets a film that waits fall asleep, and its first words are over when it has woken up.
  video.preload = preview ? 'metadata' : 'auto'
  const start = () => {
    video.play().then(
      () => {
        permit.hidden = true
      },
      () => {},
    )
  }
  const permit = button(t('点击播放视频'), start, 'button primary video-permit')
  permit.hidden = true
  video.addEventListener('playing', () => {
    permit.hidden = true
  })
  frame.append(video, permit)
  if (state.mediaType === 'audio') frame.append(element('p', 'assistant-audio-screen', screenText(state.title)))
  const view: StageView = {
    mediaId: state.mediaId,
    frame,
    video,
    permit,
    ready: Promise.resolve(false),
    state,
    playback: '',
    placed: Promise.resolve(),
    endSteps: keepInStep(video, () => videoPosition(view.state, video.duration)),
  }
  video.addEventListener('pause', () => {
    const hasEnded = video.ended || videoPosition(view.state, video.duration) >= video.duration
    // A hidden or a removed player is paused by the browser, and for good reason.
    const isSeen = views.get(stage) === view && video.isConnected && !document.hidden
    // Nobody here has paused it: the other screens play on.
    if (isSeen && isRunning(view.state) && !hasEnded) start()
  })
  clearStage(stage, frame)
  views.set(stage, view)
  view.ready = load(stage, view).catch(() => false)
  view.ready.then(isReady => {
    if (!isReady && views.get(stage) === view) frame.textContent = t('无法播放此视频，请检查文件格式。')
  })
  return view
}

async function load(stage: HTMLElement, view: StageView): Promise<boolean> {
  const { video, state } = view
  const file = await storage.get('mediaFiles', view.mediaId)
  if (!(file instanceof Blob) || views.get(stage) !== view) return false
  const loaded = new Promise<boolean>(resolve => {
    // A film whose picture this computer can't decode loads like a sound, and would leave the screens black.
    video.addEventListener('loadedmetadata', () => resolve(state.mediaType === 'audio' || video.videoWidth > 0))
    video.addEventListener('error', () => resolve(false))
    video.addEventListener('emptied', () => {
      if (views.get(stage) !== view) resolve(false)
    })
  })
  view.file = file
  view.url = URL.createObjectURL(file)
  video.src = view.url
  return loaded
}

/** Settles when the picture at this place stands there, or takes too long. */
function seek(video: HTMLVideoElement, position: number): Promise<void> {
  return new Promise(resolve => {
    const isThere = video.currentTime === position && !video.seeking
    if (isThere && video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) resolve()
    video.addEventListener(isThere ? 'loadeddata' : 'seeked', () => resolve(), { once: true })
    setTimeout(resolve, pictureMs)
    if (!isThere) video.currentTime = position
  })
}

/** Moves the player to where the state has it, unless a newer state has come by then. */
async function applyPlayback(stage: HTMLElement, view: StageView, preview: boolean): Promise<void> {
  const { state, video, permit } = view
  const isCurrent = () => views.get(stage) === view && view.state === state
  if (!(await view.ready) || !isCurrent()) return
  const position = videoPosition(state, video.duration)
  if (!isRunning(state) || position >= video.duration) {
    permit.hidden = true
    video.pause()
    await seek(video, position)
    return
  }
  // A film that has waited here begins with its first word, and makes good what the start has cost. One that plays
  // goes where the operator has moved it, however near that is.
  const leeway = video.paused ? catchUpSeconds : closeSeconds
  if (Math.abs(position - video.currentTime) > leeway) video.currentTime = position
  video.play().catch(() => {
    if (!preview && isCurrent()) permit.hidden = false
  })
}

/** Answers whether the film stands on the stage; never fails. */
export async function renderVideo(
  stage: HTMLElement,
  state: VideoFrame | undefined,
  { preview = false, muted = false }: VideoOptions = {},
): Promise<boolean> {
  if (!state) {
    showEmpty(stage)
    return false
  }
  const known = views.get(stage)
  // A player that has failed after it was ready plays nothing any more.
  const isKept =
    known?.mediaId === state.mediaId &&
    known.frame.parentElement === stage &&
    !(known.video.error && known.video.parentElement)
  const view = isKept ? known : createView(stage, state, preview)
  const { video } = view
  video.ariaLabel = state.title
  video.muted = muted || (preview && state.projecting === true)
  video.loop = state.loop === true
  const { playing, time, startedAt, projecting } = state
  const playback = [playing, time, startedAt, projecting, video.loop].join(':')
  if (playback !== view.playback) {
    Object.assign(view, { playback, state })
    view.placed = applyPlayback(stage, view, preview)
  }
  const { ready, placed } = view
  return (await ready) && placed.then(() => true)
}
