// Moving backgrounds: a silent video that plays behind a page's canvas, and the poster taken from a video file.
import { createCanvas, saveCanvas } from '../common/ui-actions.ts'
import type { Slide } from './types.ts'

type MovingSlide = Pick<Slide, 'sourceMode' | 'backgroundVideo' | 'backgroundImage' | 'aspectRatio'>

interface Playback {
  video: HTMLVideoElement
  /** Its address lasts as long as the playback, like that of the poster. */
  source: string
  poster: string
  file: Blob
}

const playbacks = new WeakMap<HTMLElement, Playback>()
const posterTimeoutMs = 8000
const posterSide = 480
const posterQuality = 0.82

/** Its video and the poster that stands for it wherever nothing moves. */
function motionFiles({ sourceMode, backgroundVideo, backgroundImage }: MovingSlide) {
  const isMoving = !sourceMode && backgroundVideo instanceof Blob && backgroundImage instanceof Blob
  return isMoving ? { file: backgroundVideo, poster: backgroundImage } : undefined
}

/** Also while the film is still the reference under which the library keeps it. */
export function hasSlideMotion({ sourceMode, backgroundVideo, backgroundImage }: MovingSlide): boolean {
  return !sourceMode && Boolean(backgroundVideo) && backgroundImage instanceof Blob
}

/** Without its source the decoder lets go of the file. */
function unload(video: HTMLVideoElement): void {
  video.removeAttribute('src')
  video.load()
}

export function releaseSlideMotion(host: HTMLElement): void {
  const playback = playbacks.get(host)
  if (!playback) return
  playbacks.delete(host)
  playback.video.pause()
  unload(playback.video)
  playback.video.remove()
  URL.revokeObjectURL(playback.source)
  URL.revokeObjectURL(playback.poster)
  host.classList.remove('has-slide-motion')
  host.style.removeProperty('--motion-ratio')
}

function createVideo(source: string, poster: string): HTMLVideoElement {
  const video = document.createElement('video')
  video.className = 'slide-motion-video'
  video.ariaHidden = 'true'
  video.muted = true
  video.defaultMuted = true
  video.loop = true
  video.playsInline = true
  video.poster = poster
  // The browser fits a poster into the box; as a background picture it covers it, like the video.
  video.style.backgroundImage = `url("${poster}")`
  video.src = source
  // Nobody sees it: the poster stands in its place.
  video.addEventListener('error', () => console.error('背景视频无法播放', video.error?.message))
  return video
}

/** Starts, keeps or ends the video behind the canvas in `host`; cheap enough for every repaint. */
export function syncSlideMotion(host: HTMLElement, slide: MovingSlide): void {
  const files = motionFiles(slide)
  if (files?.file !== playbacks.get(host)?.file) releaseSlideMotion(host)
  if (!files) return
  host.style.setProperty('--motion-ratio', String(slide.aspectRatio === '4:3' ? 4 / 3 : 16 / 9))
  if (playbacks.has(host)) return

  const source = URL.createObjectURL(files.file)
  const poster = URL.createObjectURL(files.poster)
  const video = createVideo(source, poster)
  playbacks.set(host, { video, source, poster, file: files.file })
  host.classList.add('has-slide-motion')
  host.prepend(video)
  // The poster stays when the video can't play, or is gone before it starts.
  video.play().catch(() => {})
}

/** Resolves with the first frame; the caller words the failure. */
async function firstFrame(video: HTMLVideoElement, source: string): Promise<void> {
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  const waiting = new AbortController()
  const timer = setTimeout(() => reject(new Error()), posterTimeoutMs)
  video.addEventListener('loadeddata', () => resolve(), { signal: waiting.signal })
  video.addEventListener('error', () => reject(new Error()), { signal: waiting.signal })
  video.src = source
  try {
    await promise
  } finally {
    clearTimeout(timer)
    waiting.abort()
  }
  // A sound file has data too, but no picture.
  if (!video.videoWidth) throw new Error()
}

/** The first frame of a video file as a small JPEG file; fails without a message when there is none. */
export async function readMotionPoster(file: Blob): Promise<Blob> {
  const video = document.createElement('video')
  video.muted = true
  video.preload = 'auto'
  const source = URL.createObjectURL(file)
  try {
    await firstFrame(video, source)
    const { videoWidth, videoHeight } = video
    const scale = Math.min(1, posterSide / Math.max(videoWidth, videoHeight))
    const side = (length: number) => Math.max(1, Math.round(length * scale))
    const { canvas, context } = createCanvas(side(videoWidth), side(videoHeight))
    context.drawImage(video, 0, 0, canvas.width, canvas.height)
    return await saveCanvas(canvas, '', 'image/jpeg', posterQuality)
  } finally {
    unload(video)
    URL.revokeObjectURL(source)
  }
}
