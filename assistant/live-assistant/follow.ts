// Keeps the position in step with what the screens show, whoever has sent it. Runs twice a second and with every
// redraw of the console's status: so it never fails, never waits, and never starts that redraw.

import type { Cue } from '../../common/flow-records.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import type { Assistant } from './assistant.ts'
import { isBackground } from './cues.ts'
import type { FollowOperations } from './operations.ts'
import { hasRunOut, matches, pickOnAir } from './targets.ts'

export function createFollower({ options, state, operations }: Assistant): FollowOperations {
  const { screens } = options
  let drawn = ''
  /** The screens as they were set up when the operator went on without some of them. */
  let setup = ''

  /** Who answers again counts again, and so does everybody once other screens are chosen. */
  function updateWaived(live: LiveState | undefined): void {
    const revision = options.outputChecks.revision()
    if (revision !== setup) state.waivedScreens = new Set()
    setup = revision
    if (!state.waivedScreens.size || !live || screens.isBusy()) return
    const missing = options.missingScreens(live)
    state.waivedScreens = new Set([...state.waivedScreens].filter(id => missing.includes(id)))
  }

  /** Some screen shows the frame, and every other one that counts. */
  function isConfirmed(frame: LiveState): boolean {
    return options.getOnAir()?.frameId === frame.frameId && isShownWhereItCounts(frame)
  }

  const isShownWhereItCounts = (frame: LiveState) =>
    options.missingScreens(frame).every(id => state.waivedScreens.has(id))

  /** The screens have something else by now. Answers whether anything has ended. */
  function dropOvertaken(live: LiveState | undefined): boolean {
    const { returnState, retryOutput } = state
    const isReplaced =
      returnState !== undefined &&
      live?.assistantInterruption !== returnState.interruption &&
      live?.frameId !== returnState.retryFrame
    if (isReplaced) state.returnState = undefined
    const isOver = retryOutput !== undefined && retryOutput.frameId !== live?.frameId
    if (isOver) state.retryOutput = undefined
    return isReplaced || isOver
  }

  async function confirmLate(item: Cue, owner: string): Promise<void> {
    state.playing = true
    const isSaved = await operations.saveCursor(item, owner)
    state.playing = false
    if (isSaved) operations.feedback(t('投影屏幕均已确认'))
    operations.render()
  }

  /** A screen that was missing has answered after all. */
  function settleRetry(live: LiveState): boolean {
    const { retryOutput } = state
    if (!retryOutput?.partial || retryOutput.frameId !== live.frameId || !isConfirmed(live)) return false
    state.retryOutput = undefined
    if (retryOutput.queued) void confirmLate(retryOutput.item, operations.ownerId())
    else operations.feedback(t('投影屏幕均已确认'))
    return true
  }

  /** Something else was sent, and stands in the list. The position stays where it is while that fits. */
  function followFrame(live: LiveState): void {
    if (live.frameId === state.observedFrame || !isConfirmed(live)) return
    state.observedFrame = live.frameId
    const { playing, returnState, retryOutput, queueLoaded, contextLoading } = state
    if (playing || returnState || retryOutput || !queueLoaded || contextLoading) return
    const shown = state.items.filter(cue => cue.kind !== 'audio' && !isBackground(cue) && matches(cue, live))
    if (shown.some(({ id }) => id === state.lastPlayed)) return
    const [cue] = pickOnAir(shown, state.playedCueIds)
    if (cue) void operations.saveCursor(cue, operations.ownerId()).then(operations.render)
  }

  /** Whatever the section shows of the screens and of the sound. */
  function signature(live: LiveState | undefined): string {
    const { id, paused, ended } = options.audio.state() ?? {}
    const isOnAir = options.getOnAir() !== undefined
    const { interruption } = state.returnState ?? {}
    return JSON.stringify([live?.frameId, id, paused, ended, hasRunOut(live), interruption, isOnAir])
  }

  return {
    isComplete({ confirmed, expected }) {
      const live = screens.live()
      return confirmed > 0 && (confirmed === expected || (live !== undefined && isShownWhereItCounts(live)))
    },
    waiveMissing() {
      const live = screens.live()
      if (live) state.waivedScreens = new Set([...state.waivedScreens, ...options.missingScreens(live)])
    },
    sync(force = false) {
      operations.activateRequested()
      const live = screens.live()
      updateWaived(live)
      let hasChanged = force
      if (!state.playing && dropOvertaken(live)) hasChanged = true
      // A position that moved while the list is being changed would be lost to the change.
      if (live && !state.saving) {
        if (!state.playing && !screens.isBusy() && settleRetry(live)) hasChanged = true
        followFrame(live)
      }
      const current = signature(live)
      if (hasChanged || current !== drawn) operations.render()
      else {
        operations.scheduleReadiness()
        operations.renderAudio()
      }
      drawn = current
    },
  }
}
