// The one way onto the screens: for the push button, the booth, the keys, the clicker, the assistant's list and quick
// use. What goes with a frame, whoever sends it, stands here.

import { samePage, sameRevision } from '../common/deck-records.ts'
import type { Frame } from '../common/frames/live-state.ts'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import type { DeliveryResult } from '../common/screens.ts'
import { drawAfter } from '../common/signals.ts'
import { deliveredMs, saveLater } from '../common/storage.ts'
import { Refusal } from '../common/ui-actions.ts'
import { replacedError } from '../output/confirmation.ts'
import { aside } from '../output/delivery.ts'
import { screens } from '../output/screens.ts'
import { outputState } from '../output/state.ts'
import { findNewestPage } from '../presentations/pages.ts'
import { rememberRecent } from './recent/store.ts'
import { consoleState } from './state.ts'
import { releaseFiles, stopAssistantVideo } from './workspaces/assistant/clips.ts'

interface OwnWork {
  /** The first screen shows the frame. */
  onAir?(): void
  /** The delivery has ended, and at least one screen shows the frame: also when that took another try. */
  delivered?(): unknown
}

/** How long drawing the console waits, so that a requested frame leaves first. */
const preparationMs = 50

type Wait = () => void

/** Cancels what is still being read or checked: for the screens, or to sound beside them. */
const waits = { screens: new Set<Wait>(), background: new Set<Wait>() }

const giveUp = (some: Iterable<Wait>): void => {
  for (const end of some) end()
}

/** Cancels all requests that are still being prepared. */
export function takeBackPrepared(): void {
  giveUp(waits.screens)
  giveUp(waits.background)
}

async function awaited<T>(work: Promise<T>, own: Set<Wait>): Promise<T> {
  const { promise, resolve, reject } = Promise.withResolvers<T>()
  const end = () => reject(replacedError())
  own.add(end)
  work.then(resolve, reject)
  try {
    return await promise
  } finally {
    own.delete(end)
  }
}

export const forBackground = <T>(work: Promise<T>): Promise<T> => awaited(work, waits.background)

/** A new request cancels the earlier ones, unless it is refused at once. */
export async function forScreens<T>(work: Promise<T>): Promise<T> {
  const earlier = [...waits.screens]
  const replacing = setTimeout(giveUp, 0, earlier)
  try {
    const result = await awaited(work, waits.screens)
    giveUp(earlier)
    return result
  } catch (error) {
    if (error instanceof Refusal) clearTimeout(replacing)
    throw error
  }
}

function prepared(frame: Promise<Frame>): Promise<Frame> {
  drawAfter(new Promise(resolve => setTimeout(resolve, preparationMs)))
  return forScreens(frame)
}

/** What else sounds gives way. Under black a countdown's music only waits. */
function silenceFor(frame: Frame): void {
  const { mediaWorkspace, countdownSound } = consoleState
  if (frame.kind !== 'countdown' && frame.kind !== 'black') countdownSound.stop()
  if (frame.kind !== 'video' || !frame.playing || frame.isAccompanied) return
  stopAssistantVideo()
  mediaWorkspace.pauseAudio()
}

function remember(): void {
  const sent = screens.sent()
  if (sent) saveLater(() => rememberRecent(sent), deliveredMs)
}

/** The page of a document that the screens showed last: a song may have come after it, or the end of the session. */
function lastPage(): PresentationFrame | undefined {
  const sent = screens.sent()
  return outputState.sceneRecord.ppt ?? (sent?.kind === 'presentation' ? sent : undefined)
}

/** The booth goes along from page to page while it is where the screens are. */
function followPage(before: PresentationFrame | undefined): void {
  const sent = screens.sent()
  const { presentation } = consoleState
  if (!before || sent?.kind !== 'presentation') return
  if (sameRevision(before, sent)) {
    presentation.followLiveProgress(before, sent)
    return
  }
  const chosen = presentation.current()
  if (!chosen || !sameRevision(chosen, sent)) return
  // The screens have left a page that was corrected, and the booth has had the new one since.
  findNewestPage(before).then(page => {
    const isStill = screens.sent()?.frameId === sent.frameId && presentation.current() === chosen
    if (isStill && samePage(page?.state, chosen)) presentation.followLiveProgress(chosen, sent)
  }, console.error)
}

/**
 * Puts a frame on the screens. Without anything to prepare it leaves at once: a second request in the same turn must
 * find the screens taken.
 */
export async function project(
  frame: Frame | Promise<Frame>,
  { onAir, delivered }: OwnWork = {},
): Promise<DeliveryResult> {
  if (!(frame instanceof Promise)) giveUp(waits.screens)
  const ready = frame instanceof Promise ? await prepared(frame) : frame
  const before = lastPage()
  async function follow(result: DeliveryResult): Promise<DeliveryResult> {
    const { confirmed, expected, retry } = result
    if (!confirmed) return { ...result, retry: retry && (async () => follow(await retry())) }
    if (confirmed === expected) releaseFiles()
    aside(() => followPage(before))
    // The frame is on the screens, whatever comes of it in the console.
    await Promise.resolve().then(delivered).catch(console.error)
    return result
  }
  const sending = screens.send(ready, () => {
    silenceFor(ready)
    remember()
    onAir?.()
  })
  return follow(await sending)
}

/** Turns the page that is on the screens in place; nobody has to wait for their answers. False when it was refused. */
export function turnPage(next: PresentationFrame): boolean {
  const before = lastPage()
  if (!screens.publish(next)) return false
  remember()
  followPage(before)
  return true
}
