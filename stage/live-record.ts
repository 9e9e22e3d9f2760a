// The one change that an output page makes to the stored live state.

import type { LiveState } from '../common/frames/live-state.ts'
import { readFrame } from '../common/frames/stored.ts'
import { liveKey, localState, readLocal } from '../common/storage.ts'

/** Keeps where the reader scrolled to, for every screen; nothing when the frame has left or stands there already. */
export function saveStageScroll(frameId: string, scroll: number): LiveState | undefined {
  const live = readLocal<LiveState | undefined>(liveKey, undefined)
  if (!live || live.frameId !== frameId || live.scroll === scroll) return undefined
  const scrolled: LiveState = { ...live, scroll }
  try {
    localState.setItem(liveKey, JSON.stringify(scrolled))
    return readFrame(scrolled)
  } catch {
    return undefined
  }
}
