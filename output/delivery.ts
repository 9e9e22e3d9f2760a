// The only writer of new frames: `publish` changes the live state in place, `sendFrame` also waits until the
// screens show the frame and puts the previous one back when none does.
// What plays on a frame goes on from the one before it, or starts with its delivery.

import { samePage } from '../common/deck-records.ts'
import type { Frame, LiveSlide, LiveState } from '../common/frames/live-state.ts'
import type { PresentationFrame, SlideMediaState } from '../common/frames/presentation.ts'
import { t } from '../common/i18n.ts'
import type { DeliveryResult } from '../common/screens.ts'
import { setFeedback } from '../common/ui-actions.ts'
import { scriptureVersionOf } from '../scripture/bible-versions.ts'
import { busyError, confirmFrame, holdOutput } from './confirmation.ts'
import { outputError, requestDesktop } from './desktop-windows.ts'
import { changeLive, storedLive, writeLive } from './live-store.ts'
import { hasSilentWindow, intendedTargets, stillIntended } from './receipts.ts'
import { rebuildSilentWindows, recoverLiveFrame } from './recovery.ts'
import { recordOutputScene, rememberPassage } from './session.ts'
import { updateShown } from './shown.ts'
import { isProjectorOpen, outputBusy, outputState } from './state.ts'

/**
 * Writes a new live state. An edit in place is refused while a delivery holds the screens; a delivery passes
 * `recordScene: false`, since its session opens only when a screen has confirmed.
 */
export function publish(state: Frame, { recordScene = true } = {}): boolean {
  if (recordScene && outputBusy()) return false
  const { sent } = outputState
  // An output page may have scrolled it since.
  const scroll = storedLive()?.scroll
  if (sent && scroll !== undefined && scroll !== sent.scroll) changeLive({ ...sent, scroll })
  const next = { ...withEdition(withSlideMedia(state, sent, Date.now())), frameId: crypto.randomUUID() }
  try {
    writeLive(next, recordScene)
  } catch {
    setFeedback(t('无法同步投影画面。请在普通浏览窗口中打开岚光投影并允许站点存储。'))
    return false
  }
  // After the end of a session its last frame stays stored. Editing it behind closed windows is no new session.
  const isShowing = isProjectorOpen() || outputState.desktopState.status === 'minimized'
  if (recordScene && (isShowing || outputState.sceneActive)) aside(() => recordOutputScene(next))
  return true
}

function withEdition(state: Frame): Frame {
  if (state.kind !== 'scripture' || !state.ranges?.length || state.bibleVersion) return state
  return { ...state, bibleVersion: scriptureVersionOf(state) }
}

/** Runs what other parts of the console do at this moment. A fault of theirs must not turn a delivery into a failed one. */
export function aside(work: () => void): void {
  try {
    work()
  } catch (error) {
    console.error(error)
  }
}

/** `onPublished` runs once, when the first screen shows the frame. Fails with a message for the operator. */
export function sendFrame(state: Frame, onPublished?: () => void): Promise<DeliveryResult> {
  return holdOutput(async () => {
    const result = await deliverFrame(state, onPublished)
    if (result.confirmed >= result.expected) return result
    return { ...result, retry: result.confirmed ? recoverLiveFrame : () => sendFrame(state, onPublished) }
  })
}

/** Not every screen has shown the last frame that was sent. */
let wasIncomplete = false

async function deliverFrame(state: Frame, onPublished?: () => void): Promise<DeliveryResult> {
  if (outputState.endingScene) throw busyError()
  const targets = intendedTargets()
  if (!outputState.desktopState.targetIds.length) throw new Error(t('请先选择投影屏幕。'))
  const previous = outputState.sent
  const isInDoubt = wasIncomplete || hasSilentWindow()
  if (!publish(startingNow(state, previous, Date.now()), { recordScene: false })) {
    throw new Error(t('无法同步投影画面，请重试。'))
  }
  const frame = outputState.sent!
  try {
    await openWindows(targets)
    // The others show the frame meanwhile.
    if (isInDoubt) await rebuildSilentWindows()
    const result = await confirmFrame(frame.frameId, targets, () => onFirstReceipt(frame, onPublished))
    wasIncomplete = result.confirmed < result.expected
    if (!result.confirmed) restoreOutputSnapshot(previous, frame.frameId)
    return result
  } catch (error) {
    putBackQuietly(previous, frame.frameId)
    throw error
  }
}

const showsOn = (id: number): boolean => outputState.desktopState.visible.some(window => window.id === id)

/** Fails when afterwards none of the targets has a window that could show the frame. */
async function openWindows(targets: readonly number[]): Promise<void> {
  if (outputState.desktopState.targetIds.every(showsOn)) return
  let message = t('投影窗口未打开，请检查屏幕连接后重试。')
  try {
    await requestDesktop('show')
  } catch (error) {
    message = outputError(error)
    await requestDesktop('status').catch(() => {})
  }
  if (!stillIntended(targets).some(showsOn)) throw new Error(message)
}

function onFirstReceipt(frame: LiveState, onPublished?: () => void): void {
  aside(() => recordOutputScene(frame, true))
  if (frame.kind === 'scripture') rememberPassage(frame)
  if (onPublished) aside(onPublished)
}

/** Puts the frame before a failed one back, under its old id. A newer frame stays. */
export function restoreOutputSnapshot(previous: LiveState | undefined, frameId: string): void {
  if (outputState.sent?.frameId !== frameId) return
  writeLive(previous)
  updateShown()
}

function putBackQuietly(previous: LiveState | undefined, frameId: string): void {
  try {
    restoreOutputSnapshot(previous, frameId)
  } catch {}
}

/** The live frame, when the state only moves to another step of its page. */
function liveOfSamePage(state: PresentationFrame, live: LiveState | undefined): LiveSlide | undefined {
  if (live?.kind !== 'presentation') return undefined
  return samePage(live, state) && (live.step ?? 1) !== (state.step ?? 1) ? live : undefined
}

const playsSameMedium = (state: SlideMediaState, live: SlideMediaState): boolean =>
  (state.mediaIndex ?? 0) === (live.mediaIndex ?? 0)

/** Media plays on across the steps of a page and starts anew on another page. */
export function withSlideMedia(state: Frame, live: LiveState | undefined, now: number): Frame {
  if (state.kind !== 'presentation' || state.mediaStartedAt !== undefined) return state
  const before = liveOfSamePage(state, live)
  if (before && (state.mediaIndex === undefined || playsSameMedium(state, before))) {
    const { mediaIndex, mediaTriggered, mediaPlaying, mediaTime, mediaStartedAt } = before
    return { ...state, mediaIndex, mediaTriggered, mediaPlaying, mediaTime, mediaStartedAt }
  }
  return { ...state, mediaPlaying: true, mediaTime: 0, mediaStartedAt: now }
}

/**
 * What plays starts at the moment of its delivery, not when the operator prepared it. A film waits at its place until
 * a screen is ready for it.
 */
export function startingNow(state: Frame, live: LiveState | undefined, now: number): Frame {
  if (state.kind === 'video') return state.playing ? { ...state, startedAt: undefined } : state
  if (state.kind === 'countdown') return { ...state, endAt: state.endAt ?? now + state.seconds * 1000 }
  if (state.kind !== 'presentation' || !state.mediaPlaying || state.mediaStartedAt === undefined) return state
  const before = liveOfSamePage(state, live)
  return before && playsSameMedium(state, before) ? state : { ...state, mediaStartedAt: now }
}
