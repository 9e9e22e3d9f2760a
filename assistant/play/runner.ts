// Plays cues, and steps through the list. A cue of the list moves the position; anything else only interrupts, and the
// frame before it can be brought back.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import type { DeliveryResult } from '../../common/screens.ts'
import { deliveryMessage, Overtaken, sayIfSlow } from '../../common/ui-actions.ts'
import { isSilent } from '../../media/clips.ts'
import { controlsBusy, feedback, ownerId, reportShown, reportSounding, reportWhile, whilePlaying } from '../busy.ts'
import { given } from '../given.ts'
import { isBackground } from '../list/cues.ts'
import { saveCursor } from '../list/position.ts'
import { failureReason } from '../named-failure.ts'
import type { CapturedFrame, Playable } from '../options.ts'
import { type OutputRetry, state } from '../state.ts'
import { isComplete, waiveMissing } from './follow.ts'

/** How a cue plays, from its start to its outcome. */
interface Attempt {
  item: Cue
  /** Stands in the list. */
  queued: boolean
  background: boolean
  /** The list at the start. */
  owner: string
  interruption?: string
  original?: CapturedFrame
  retry?: () => Promise<DeliveryResult>
}

async function prepare(cue: Playable, attempt: OutputRetry | undefined): Promise<Attempt> {
  const item = { ...cue, id: cue.id ?? crypto.randomUUID() } as Cue
  const queued = state.items.some(({ id }) => id === item.id)
  const background = isBackground(item)
  const prepared: Attempt = { item, queued, background, owner: ownerId(), retry: attempt?.retry }
  if (queued || background) return prepared
  prepared.interruption = attempt?.interruption ?? crypto.randomUUID()
  // Of several interruptions in a row the first one knows what to come back to.
  prepared.original = attempt?.original ?? state.returnState?.original ?? (await given.captureLive())
  return prepared
}

function offerRetry(attempt: Attempt, message: string, { confirmed = 0, retry = attempt.retry } = {}): void {
  const { item, queued, interruption, original } = attempt
  const frameId = given.screens.sent()?.frameId
  state.retryOutput = { item, queued, message, partial: confirmed > 0, frameId, retry, interruption, original }
}

/** The way back begins with an interruption that is shown, and ends with the next cue of the list. */
function followReturn({ item, queued, background, interruption, original }: Attempt): void {
  if (interruption !== undefined && original) {
    state.returnState = { original, interruption, itemId: item.id }
  } else if (queued && !background) state.returnState = undefined
}

/** Answers whether the cue is where it should be. */
async function settle(attempt: Attempt, result: DeliveryResult | undefined): Promise<boolean> {
  const { item, queued, owner } = attempt
  if (!result || result.confirmed > 0) followReturn(attempt)
  if (owner !== ownerId()) return false
  const isDone = !result || isComplete(result)
  // Black was asked for during the delivery and is being sent now: the cue under it needs no retry.
  if (!isDone && given.screens.isBusy()) {
    feedback()
    return false
  }
  let isSaved = true
  if (!isDone) {
    state.observedFrame = given.screens.sent()
    offerRetry(attempt, deliveryMessage(result), { confirmed: result.confirmed, retry: result.retry })
  } else if (queued) isSaved = await saveCursor(item, owner)

  if (state.retryOutput) feedback('', state.retryOutput.message)
  else if (isSaved && result) reportShown(deliveryMessage(result))
  else if (isSaved) {
    const isHeard = item.kind !== 'audio' || !isSilent(given.audio.state() ?? {})
    reportSounding(isHeard ? t('正在后台播放，大屏保持原画面。') : t('正在播放 · 已静音'))
  }
  return isDone
}

async function play(cue: Playable, former: OutputRetry | undefined): Promise<boolean> {
  let attempt: Attempt | undefined
  const owner = ownerId()
  try {
    attempt = await prepare(cue, former)
    const { item, background, interruption, original, retry } = attempt
    const playing = retry ? retry() : given.play(item, { interruption, original })
    const tellSlow = () => {
      if (!background) feedback(t('正在发送画面…'))
    }
    return await settle(attempt, await sayIfSlow(playing, tellSlow))
  } catch (error) {
    if (error instanceof Overtaken) {
      feedback()
      return false
    }
    const message = failureReason(error, '播放失败，请检查素材。')
    // A sound in the background that can't be played holds the list as well, unless something else does already.
    const isHeld = attempt && (!attempt.background || (attempt.queued && !state.retryOutput))
    if (isHeld && owner === ownerId()) offerRetry(attempt!, message)
    feedback(state.retryOutput ? '' : message, message)
    return false
  }
}

/** True when every screen shows it, or it plays in the background. */
export async function start(cue: Playable, attempt?: OutputRetry): Promise<boolean> {
  if (given.screens.isBusy()) {
    reportWhile(t('投影操作正在进行，请稍候。'), given.screens.isBusy)
    return false
  }
  if (controlsBusy()) return false
  // Refused any later, it would take the place of an offered retry and hold the list.
  const lost = isBackground(cue) ? '' : given.lostScreens()
  if (lost) {
    reportShown(lost)
    return false
  }
  const isDone = await whilePlaying(() => {
    if (!isBackground(cue) || state.retryOutput?.item.id === cue.id) state.retryOutput = undefined
    return play(cue, attempt)
  })
  // The list waits for the operator, who may work with the drawer closed and would not know why.
  if (state.retryOutput?.queued) given.openWorkbench()
  return isDone
}

/** The operator goes on without the screens that lack the cue, or without the cue when no screen could show it. */
export async function goOn(): Promise<void> {
  const { retryOutput } = state
  if (!retryOutput || controlsBusy()) return
  const isSaved = await whilePlaying(async () => {
    if (retryOutput.partial) waiveMissing()
    const isStored = await saveCursor(retryOutput.item, ownerId())
    state.retryOutput = undefined
    return isStored
  })
  if (isSaved) feedback(t('已继续，可播放下一项。'))
}
