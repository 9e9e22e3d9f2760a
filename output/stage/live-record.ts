// The stored live state as the pages read it, and the one change that an output page makes to it.

import type { LiveState } from '../../common/frames/live-state.ts'
import { liveKey, localState } from '../../common/storage.ts'

export { liveKey }

/** The stored JSON value, or the fallback when there is none that can be read. */
export function readLocal<T>(key: string, fallback: T): T {
  try {
    return (JSON.parse(localState.getItem(key) ?? 'null') as T | null) ?? fallback
  } catch {
    return fallback
  }
}

/** Keeps where the reader scrolled to, for every screen; nothing when the frame has left or stands there already. */
export function saveStageScroll(frameId: string, scroll: number): LiveState | undefined {
  const live = readLocal<LiveState | undefined>(liveKey, undefined)
  if (!live || live.frameId !== frameId || live.scroll === scroll) return undefined
  const scrolled: LiveState = { ...live, scroll }
  try {
    localState.setItem(liveKey, JSON.stringify(scrolled))
    return scrolled
  } catch {
    return undefined
  }
}
