// The player of a film or sound on a stage. Every window reads its place in time from the same frame.
import type { VideoFrame } from '../../common/frames/media.ts'

export interface VideoOptions {
  /** In the console, where nobody is asked to start what the browser has refused to play. */
  preview?: boolean
  muted?: boolean
}

/** Answers whether the film stands on the stage. */
export async function renderVideo(
  _stage: HTMLElement,
  _frame: VideoFrame | undefined,
  _options?: VideoOptions,
): Promise<boolean> {
  return false
}

export function releaseVideo(_stage: HTMLElement): void {}

/** Where a film stands now, in seconds. */
export function videoPosition(
  frame: VideoFrame | undefined,
  duration = Number.POSITIVE_INFINITY,
  now = Date.now(),
): number {
  if (!frame) return 0
  const { playing, loop, time = 0, startedAt } = frame
  const position = time + (playing && startedAt ? Math.max(0, now - startedAt) / 1000 : 0)
  if (!Number.isFinite(duration)) return position
  return playing && loop && duration > 0 ? position % duration : Math.min(position, duration)
}
