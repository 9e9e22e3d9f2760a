// The console's copy of the live state and its writes of the stored one. Output pages run in processes of
// their own and write scroll positions back: one that still reads an older frame would put it over a newer one.

import type { LiveState } from '../common/frames/live-state.ts'
import { change, drawAfter } from '../common/signals.ts'
import { liveKey, readLocal } from '../common/storage.ts'
import { waitForAnswers } from './answers.ts'
import { outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

/** What the frame changes in the console is drawn once the screens have answered. It waits no longer for a slow one. */
const drawingPauseMs = 50

/** A late write follows its frame within moments, so the newest frames are enough. */
const rememberedFrames = 64

/** Frames that the console itself took off, oldest first. */
const replacedFrames = new Set<string>()

/** Takes over what has changed on the frame itself: the screens that show it go along. */
export function changeLive(next: LiveState): void {
  const { live, shown } = outputState
  const isShown = shown !== undefined && shown.frameId === live?.frameId
  change(outputState, { live: next, shown: isShown ? next : shown })
}

/**
 * Stores the live state, or removes it, and announces it; an edit changes the frame in place. Fails when the storage
 * refuses it.
 */
export function writeLive(next: LiveState | undefined, isEdit = false): void {
  const before = outputState.live?.frameId
  store(next)
  if (before !== undefined) replacedFrames.add(before)
  if (next) replacedFrames.delete(next.frameId)
  for (const oldest of replacedFrames) {
    if (replacedFrames.size <= rememberedFrames) break
    replacedFrames.delete(oldest)
  }
  if (next && isEdit) changeLive(next)
  else outputState.live = next
  surroundings.post({ type: 'sync' })
  if (next) drawAfter(waitForAnswers(next.frameId, drawingPauseMs))
}

function store(state: LiveState | undefined): void {
  if (state) surroundings.storage.setItem(liveKey, JSON.stringify(state))
  else surroundings.storage.removeItem(liveKey)
}

export function storedLive(): LiveState | undefined {
  return readLocal<LiveState | null>(liveKey, null) ?? undefined
}

/** Whether another window brought back a frame that the console had replaced; the right one is stored again. */
export function undoStaleWrite(stored: LiveState | undefined): boolean {
  if (!stored || !replacedFrames.has(stored.frameId)) return false
  store(outputState.live)
  surroundings.post({ type: 'sync' })
  return true
}
