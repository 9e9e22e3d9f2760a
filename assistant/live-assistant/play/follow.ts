// Keeps the position in step with what the screens show, whoever has sent it. Runs twice a second and with every
// redraw of the console's status: so it never fails, never waits, and never starts that redraw.

import type { Cue } from '../../../common/flow-records.ts'
import type { LiveState } from '../../../common/frames/live-state.ts'
import { t } from '../../../common/i18n.ts'
import type { DeliveryResult } from '../../../common/screens.ts'
import { feedback, ownerId } from '../busy.ts'
import { given } from '../given.ts'
import { isBackground } from '../list/cues.ts'
import { activateRequested } from '../list/documents.ts'
import { saveCursor } from '../list/position.ts'
import { hasRunOut, matchesFrame, pickOnAir } from '../list/targets.ts'
import { state } from '../state.ts'

let seen = ''
/** The screens as they were set up when the operator went on without some of them. */
let setup = ''

/** Who answers again counts again, and so does everybody once other screens are chosen. */
function updateWaived(live: LiveState | undefined): void {
  const revision = given.outputChecks.revision()
  if (revision !== setup && state.waivedScreens.size) state.waivedScreens = new Set()
  setup = revision
  if (!state.waivedScreens.size || !live || given.screens.isBusy()) return
  const missing = given.missingScreens(live)
  state.waivedScreens = new Set([...state.waivedScreens].filter(id => missing.includes(id)))
}

/** Some screen shows the frame, and every other one that counts. */
function isConfirmed(frame: LiveState): boolean {
  return given.getOnAir()?.frameId === frame.frameId && isShownWhereItCounts(frame)
}

const isShownWhereItCounts = (frame: LiveState) => given.missingScreens(frame).every(id => state.waivedScreens.has(id))

/** The screens have something else by now. */
function dropOvertaken(live: LiveState | undefined): void {
  const { returnState, retryOutput } = state
  const isReplaced =
    returnState !== undefined &&
    live?.assistantInterruption !== returnState.interruption &&
    live?.frameId !== returnState.retryFrame
  if (isReplaced) state.returnState = undefined
  const isOver = retryOutput !== undefined && retryOutput.frameId !== live?.frameId
  if (isOver) state.retryOutput = undefined
}

async function confirmLate(item: Cue, owner: string): Promise<void> {
  state.playing = true
  const isSaved = await saveCursor(item, owner)
  state.playing = false
  if (isSaved) feedback(t('投影屏幕均已确认'))
}

/** A screen that was missing has answered after all. */
function settleRetry(live: LiveState): void {
  const { retryOutput } = state
  if (!retryOutput?.partial || retryOutput.frameId !== live.frameId || !isConfirmed(live)) return
  state.retryOutput = undefined
  if (retryOutput.queued) void confirmLate(retryOutput.item, ownerId())
  else feedback(t('投影屏幕均已确认'))
}

/** Something else was sent, and stands in the list. The position stays where it is while that fits. */
function followFrame(live: LiveState): void {
  if (live.frameId === state.observedFrame || !isConfirmed(live)) return
  state.observedFrame = live.frameId
  const { playing, returnState, retryOutput, queueLoaded, contextLoading } = state
  if (playing || returnState || retryOutput || !queueLoaded || contextLoading) return
  const shown = state.items.filter(cue => cue.kind !== 'audio' && !isBackground(cue) && matchesFrame(cue, live))
  if (shown.some(({ id }) => id === state.lastPlayed)) return
  const [cue] = pickOnAir(shown, state.playedCueIds)
  if (cue) void saveCursor(cue, ownerId())
}

/** Whatever the section shows of what lies outside. */
function lookOutside(live: LiveState | undefined): string {
  const isOnAir = given.getOnAir() !== undefined
  const { deckId, revision, page } = given.getPresentation() ?? {}
  const outputs = [live?.frameId, hasRunOut(live), isOnAir, given.screens.isBusy(), setup]
  return JSON.stringify([outputs, deckId, revision, page, given.audio.state()])
}

/** Every screen that counts shows the live frame, which this delivery has sent. */
export function isComplete({ confirmed, expected }: DeliveryResult): boolean {
  const live = given.screens.live()
  return confirmed > 0 && (confirmed === expected || (live !== undefined && isShownWhereItCounts(live)))
}

/** The screens that lack the live frame don't count until they answer again. */
export function waiveMissing(): void {
  const live = given.screens.live()
  if (live) state.waivedScreens = new Set([...state.waivedScreens, ...given.missingScreens(live)])
}

export function sync(): void {
  activateRequested()
  const live = given.screens.live()
  updateWaived(live)
  if (!state.playing) dropOvertaken(live)
  // A position that moved while the list is being changed would be lost to the change.
  if (live && !state.saving) {
    if (!state.playing && !given.screens.isBusy()) settleRetry(live)
    followFrame(live)
  }
  const current = lookOutside(live)
  if (current !== seen) state.outside += 1
  seen = current
}
