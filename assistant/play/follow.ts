// Keeps the position in step with what the screens show, whoever has sent it.

import type { Cue } from '../../common/flow-records.ts'
import { type LiveState, uncovered } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import type { DeliveryResult } from '../../common/screens.ts'
import { change, whenChanged } from '../../common/signals.ts'
import { feedback, ownerId, reportShown, whilePlaying } from '../busy.ts'
import { given } from '../given.ts'
import { noteAgain, noteEnd } from '../list/in-use.ts'
import { flowTarget, followDay, forgetPosition, matches, saveCursor, standAtShown } from '../list/position.ts'
import { hasRunOut } from '../list/targets.ts'
import { state } from '../state.ts'

/** What the screens have now; `missing` are the displays that are to show the newest frame and don't. */
function readScreens() {
  const { screens, missingScreens } = given
  const sent = screens.sent()
  return { sent, shown: screens.shown(), missing: sent ? missingScreens(sent) : [], isBusy: screens.isBusy() }
}

type ScreensNow = ReturnType<typeof readScreens>

/** A waived screen counts again as soon as it answers. */
function updateWaived({ missing, isBusy }: ScreensNow): void {
  if (!state.waivedScreens.size || isBusy) return
  state.waivedScreens = new Set([...state.waivedScreens].filter(id => missing.includes(id)))
}

const areWaived = (missing: readonly number[]) => missing.every(id => state.waivedScreens.has(id))

/** The screens have something else by now. What no screen has shown yet may still fail, and ends no way back. */
function dropOvertaken({ sent, shown }: ScreensNow): void {
  const { returnState, retryOutput } = state
  const isReplaced =
    shown !== undefined &&
    shown.assistantInterruption !== returnState?.interruption &&
    shown.frameId !== returnState?.retryFrame
  if (returnState && isReplaced) state.returnState = undefined
  if (retryOutput && retryOutput.frameId !== sent?.frameId) state.retryOutput = undefined
}

async function confirmLate(item: Cue, owner: string): Promise<void> {
  if (await whilePlaying(() => saveCursor(item, owner))) reportShown(t('投影屏幕均已确认'))
}

/** A screen that was missing has answered after all. */
function settleRetry(sent: LiveState): void {
  const { retryOutput } = state
  if (!retryOutput?.partial || retryOutput.frameId !== sent.frameId) return
  state.retryOutput = undefined
  if (retryOutput.queued) void confirmLate(retryOutput.item, ownerId())
  else reportShown(t('投影屏幕均已确认'))
}

/** Whether both match the same cues: only black has come or gone, or the text size has changed. */
const isSamePicture = (one: LiveState, other: LiveState): boolean =>
  state.items.every(cue => matches(cue, uncovered(one)) === matches(cue, uncovered(other)))

/** Of the picture that people see, or that black covers. */
function nameOf(frame: LiveState): string | undefined {
  const picture = uncovered(frame)
  return picture && given.describe(picture)
}

/** The page that is left from before is sent once more: the list begins there. */
const isBegunAt = (former: LiveState, sent: LiveState): boolean =>
  state.lastPlayed === undefined && former.kind === 'presentation' && sent.kind === 'presentation'

/** Something else was sent, and may stand in the list. */
function followFrame(sent: LiveState): void {
  const { observedFrame } = state
  if (sent.frameId === observedFrame?.frameId) return
  state.observedFrame = sent
  const { playing, returnState, retryOutput, queueLoaded, contextLoading, removed } = state
  if (playing || returnState || retryOutput || !queueLoaded || contextLoading) return
  if (observedFrame?.kind === 'black' && nameOf(observedFrame) === nameOf(sent)) noteAgain(observedFrame, sent)
  // The screens still show the removed cue. Where the list has the same content again, it is yet to come.
  if (removed?.wasPosition && matches(removed.item)) return
  // The same picture moves nothing: the list may have gone on from it to a sound.
  if (!observedFrame || !isSamePicture(observedFrame, sent) || isBegunAt(observedFrame, sent)) {
    void standAtShown(state.items)
  }
}

/** Every screen that counts shows the frame that this delivery has sent. */
export function isComplete({ confirmed, expected }: DeliveryResult): boolean {
  const sent = given.screens.sent()
  return confirmed > 0 && (confirmed === expected || (sent !== undefined && areWaived(given.missingScreens(sent))))
}

/** The screens that lack the frame don't count until they answer again. */
export function waiveMissing(): void {
  const sent = given.screens.sent()
  if (sent) state.waivedScreens = new Set([...state.waivedScreens, ...given.missingScreens(sent)])
}

/** The session on the screens has ended: nothing leads back to it. A list that has come to its end begins anew. */
export async function endService(): Promise<void> {
  const isOver = !flowTarget(1)
  change(state, { returnState: undefined, retryOutput: undefined })
  feedback()
  noteEnd()
  if (isOver) await forgetPosition()
}

function follow(now: ScreensNow): void {
  const { sent, shown, missing, isBusy } = now
  if (!state.playing) dropOvertaken(now)
  // A position that moved while the list is being changed would be lost to the change.
  if (!sent || state.saving) return
  updateWaived(now)
  // Some screen shows the frame, and every other one that counts.
  if (shown?.frameId !== sent.frameId || !areWaived(missing)) return
  if (!state.playing && !isBusy) settleRetry(sent)
  followFrame(sent)
}

/** When to follow: the screens have something else, or the list is free for what it had to put off. */
function occasion(): string {
  const { sent, shown, ...others } = readScreens()
  const { playing, saving, contextLoading, queueLoaded, returnState, retryOutput } = state
  const list = [playing, saving, contextLoading, queueLoaded, returnState?.interruption, retryOutput?.frameId]
  return JSON.stringify([sent?.frameId, shown?.frameId, others, ...list])
}

let countdownEnd: ReturnType<typeof setTimeout> | undefined

function watchCountdown(shown: LiveState | undefined): void {
  clearTimeout(countdownEnd)
  state.hasRunOut = hasRunOut(shown)
  if (shown?.kind !== 'countdown' || shown.pausedMs !== undefined || state.hasRunOut) return
  countdownEnd = setTimeout(watchCountdown, (shown.endAt ?? 0) - Date.now(), shown)
}

/** Other screens are there, or the same ones again with what they had: the list goes on from that. */
function forgetUnshown(): void {
  if (!state.retryOutput?.partial) state.retryOutput = undefined
}

export function setupFollow(): void {
  setInterval(followDay, 1000)
  whenChanged(occasion, () => follow(readScreens()))
  whenChanged(given.screens.shown, watchCountdown)
  // Once screens have come, gone or been chosen, everybody counts again.
  whenChanged(given.outputChecks.revision, () => {
    state.waivedScreens = new Set()
    forgetUnshown()
  })
  whenChanged(() => given.screens.shown() !== undefined, forgetUnshown)
}
