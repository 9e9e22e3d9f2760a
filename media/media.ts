// Videos and audio: the workspace, the player on a stage and the check of a file.
import type { VideoFrame } from '../common/frames/media.ts'
import type { Screens } from '../common/screens.ts'

export { disposeMedia, keepInStep } from './media/player.ts'

export interface MediaWorkspaceOptions {
  screens: Screens
  renderIcon(element: Element, name: string): void
  change(options?: { preservePlayback?: boolean }): void
  videoCommand(action: 'seek' | 'toggle' | 'loop', value?: number | boolean): void
  preview: HTMLElement
  openAudio(): void
}

export interface MediaWorkspace {
  open(): void
  focusAudio(): void
  current(): VideoFrame | undefined
  selection(): { type: 'audio' | 'video'; item: unknown } | undefined
  sync(state: VideoFrame | undefined): void
  pauseAudio(): void
  stopBackground(): void
  refreshProgress(): void
  /** Selects the video also where the list has lost it. */
  selectVideo(state: VideoFrame): void
}

export function createMediaWorkspace(_options: MediaWorkspaceOptions): MediaWorkspace {
  return {
    open() {},
    focusAudio() {},
    current: () => undefined,
    selection: () => undefined,
    sync() {},
    pauseAudio() {},
    stopBackground() {},
    refreshProgress() {},
    selectVideo() {},
  }
}

/** Answers whether the video stands on the stage. */
export async function renderVideo(
  _stage: HTMLElement,
  _frame: VideoFrame | undefined,
  _options?: { preview?: boolean; muted?: boolean },
): Promise<boolean> {
  return false
}

export function releaseVideo(_stage: HTMLElement): void {}

/** Where a video stands now, in seconds. */
export function videoPosition(frame: VideoFrame, duration: number, now = Date.now()): number {
  const running = frame.playing && frame.startedAt !== undefined ? Math.max(0, now - frame.startedAt) / 1000 : 0
  const position = (frame.time ?? 0) + running
  if (!Number.isFinite(duration) || duration <= 0) return position
  return frame.loop ? position % duration : Math.min(position, duration)
}

export async function checkMediaFile(_type: 'audio' | 'video', _file: unknown, _signal: AbortSignal): Promise<void> {
  throw new Error('本机无法解码这个文件。')
}
