// The console's copy of the live state and its writes of the stored one. They race with the output pages, which run in
// processes of their own and write scroll positions back: one that still reads an older frame would put it over a newer
// one.

import type { ScorePage } from '../common/frames/hymn.ts'
import { type LiveState, uncovered } from '../common/frames/live-state.ts'
import { readFrame, writtenFrame } from '../common/frames/stored.ts'
import { change, drawAfter } from '../common/signals.ts'
import { deliveredMs, liveKey, readLocal, saveLater, storage } from '../common/storage.ts'
import { waitForAnswers } from './confirmation.ts'
import { outputBusy, outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

/** How long drawing the console waits at most for the screens to answer with a new frame. */
const drawingPauseMs = 50

/** A late write follows its frame within moments, so the newest frames are enough. */
const rememberedFrames = 64

/** Frames that the console itself took off, oldest first. */
const replacedFrames = new Set<string>()

/**
 * The browser keeps what was written last in memory for many seconds, and a power cut would bring an older frame back.
 * A copy among the preferences is on the disk at once.
 */
const copyKey = 'hanxing-live-copy-v1'

/** Counts the writes, so that the start can tell which of the two is newer. */
type StoredLive = ReturnType<typeof writtenFrame> & { write?: number }

let writes = 0

/** Takes over what has changed on the frame itself: the screens that show it go along. */
export function changeLive(next: LiveState): void {
  const { sent, shown } = outputState
  const isShown = shown !== undefined && shown.frameId === sent?.frameId
  change(outputState, { sent: next, shown: isShown ? next : shown })
}

/** The screens show the stored frame, and answer. */
export const callScreens = (): void => surroundings.post({ type: 'sync' })

/**
 * Stores the live state, or removes it, and announces it; an edit changes the frame in place. Fails when the storage
 * refuses it.
 */
export function writeLive(next: LiveState | undefined, isEdit = false): void {
  const before = outputState.sent?.frameId
  store(next)
  if (before !== undefined) replacedFrames.add(before)
  if (next) replacedFrames.delete(next.frameId)
  for (const oldest of replacedFrames) {
    if (replacedFrames.size <= rememberedFrames) break
    replacedFrames.delete(oldest)
  }
  if (next && isEdit) changeLive(next)
  else outputState.sent = next
  callScreens()
  if (next) drawAfter(waitForAnswers(next.frameId, drawingPauseMs))
}

function store(state: LiveState | undefined): void {
  writes += 1
  if (state)
    surroundings.storage.setItem(
      liveKey,
      JSON.stringify({ ...writtenFrame(state), write: writes } satisfies StoredLive),
    )
  else surroundings.storage.removeItem(liveKey)
  saveLater(saveCopy, deliveredMs)
}

function saveCopy(): void {
  // A frame that no screen confirms is taken back.
  if (outputBusy()) {
    saveLater(saveCopy, deliveredMs)
    return
  }
  const { storage } = surroundings
  try {
    // A first frame that was taken back leaves its number, which tells it from the one that the browser may still have.
    storage.setItem(copyKey, storage.getItem(liveKey) ?? JSON.stringify({ write: writes }))
  } catch {
    // The browser's own copy holds.
  }
}

export function storedLive(): LiveState | undefined {
  const { write: _, ...live } = readLocal<StoredLive | { write?: number }>(liveKey, {})
  return 'frameId' in live ? readFrame(live) : undefined
}

/** At the start, before anybody reads the live state. */
export function restoreLive(): LiveState | undefined {
  const { write: stored = 0, frameId: standing } = readLocal<Partial<StoredLive>>(liveKey, {})
  const { write: copied = 0, frameId } = readLocal<Partial<StoredLive>>(copyKey, {})
  writes = Math.max(stored, copied)
  // Only the console counts: another page has written this frame since.
  if (standing && !stored) return storedLive()
  const { storage } = surroundings
  try {
    if (copied > stored && frameId) storage.setItem(liveKey, storage.getItem(copyKey)!)
    else if (copied > stored) storage.removeItem(liveKey)
  } catch {
    // The console starts with what the browser has.
  }
  return storedLive()
}

/** Whether the library has what the frame shows of it. */
async function isStored(frame: LiveState): Promise<boolean> {
  const has = async (record: Promise<unknown>) => Boolean(await record)
  const options = { files: false }
  if (frame.kind === 'video') return has(storage.get('mediaFiles', frame.mediaId, options))
  if (frame.kind === 'hymn') {
    const pages = (frame.sections ?? frame.slides ?? []) as ScorePage[]
    // The shipped ones lie beside the program.
    const score = pages.find(({ image }) => image)?.image
    return !score || has(storage.get('hymnScores', score, options))
  }
  if (frame.kind !== 'presentation') return true
  const { deckId, revision, page } = frame
  return has(
    revision
      ? storage.presentationPage(deckId, revision, page, options)
      : storage.get('presentations', deckId, options),
  )
}

/** Windows that open would tell everybody what the library lacks of the last picture after a copy was restored. */
export async function dropLostFrame(): Promise<void> {
  const { sent, desktopState } = outputState
  const frame = uncovered(sent)
  if (!frame || desktopState.status !== 'closed') return
  if (!(await isStored(frame)) && outputState.sent === sent) writeLive(undefined)
}

/** Whether another window brought back a frame that the console had replaced; the right one is stored again. */
export function undoStaleWrite(stored: LiveState | undefined): boolean {
  if (!stored || !replacedFrames.has(stored.frameId)) return false
  store(outputState.sent)
  callScreens()
  return true
}
