// The lock on the screens: one delivery at a time holds it, from the moment at which it is asked for until their
// answers say what has come of it.

import { t } from '../common/i18n.ts'
import type { DeliveryResult } from '../common/screens.ts'
import { postponeSaves } from '../common/storage.ts'
import { Overtaken } from '../common/ui-actions.ts'
import { refuseWithoutScreens } from './lost-screens.ts'
import { frameReceiptCount, isConnected, isShownEverywhere, screenHasFrame, stillIntended } from './receipts.ts'
import { screenName } from './screen-status.ts'
import { outputBusy, outputState } from './state.ts'

export const busyError = (): Error => new Error(t('投影操作正在进行，请稍候。'))
export const replacedError = (): Overtaken => new Overtaken(t('本次发送已被新的投屏操作替换。'))

/** Takes the lock at once, so that a second call in the same turn is refused, and works before the page draws again. */
export async function holdOutput(work: () => Promise<DeliveryResult>): Promise<DeliveryResult> {
  // When the host is asked for windows, the new frame is stored already.
  refuseWithoutScreens()
  if (outputBusy()) throw busyError()
  const delivery = Promise.resolve()
    .then(work)
    .finally(() => {
      outputState.pendingDelivery = undefined
    })
  outputState.pendingDelivery = delivery
  postponeSaves()
  return delivery
}

/** Settles with the running delivery, whatever comes of it. */
export async function deliveryEnd(): Promise<void> {
  await outputState.pendingDelivery?.catch(() => {})
}

/** What ends a wait, and the frame that it is for. */
const waits = new Map<() => void, string>()

/** Settles when all screens have answered with the frame, or it is no longer live, at the latest after so long. */
export function waitForAnswers(frameId: string, ms: number): Promise<void> {
  return new Promise(resolve => {
    const end = () => {
      waits.delete(end)
      clearTimeout(timer)
      resolve()
    }
    const timer = setTimeout(end, ms)
    waits.set(end, frameId)
  })
}

/** A screen has answered. */
export function countAnswers(): void {
  const isShown = isShownEverywhere()
  for (const [end, frameId] of waits) if (isShown || frameId !== outputState.sent?.frameId) end()
}

const confirmTimeoutMs = 4000
const countPauseMs = 60

export function outcomeText(confirmed: number, expected: number): string {
  if (confirmed === expected) return t('已上屏 · {0} 块屏幕', [expected])
  if (confirmed) return t('部分屏幕未确认 · {0}/{1} 块', [confirmed, expected])
  return t('大屏未确认画面，请检查屏幕或素材后重试。')
}

/** `onFirstReceipt` runs once, when the first of the targets shows the frame. */
export async function confirmFrame(
  frameId: string,
  firstTargets: readonly number[],
  onFirstReceipt?: () => void,
): Promise<DeliveryResult> {
  let targets = firstTargets
  if (!targets.length) throw new Error(t('请先选择投影屏幕。'))
  const { displays } = outputState.desktopState
  const deadline = performance.now() + confirmTimeoutMs
  // An unplugged screen stays a target, but there is no answer to wait for.
  const hasEveryAnswer = () => targets.every(id => screenHasFrame(id, frameId) || !isConnected(id))
  const isLive = () => outputState.sent?.frameId === frameId && !outputState.endingScene
  let pendingEffects = onFirstReceipt
  let confirmed = 0
  for (;;) {
    targets = stillIntended(targets)
    confirmed = frameReceiptCount(frameId, targets)
    if (confirmed && pendingEffects && isLive()) {
      const effects = pendingEffects
      pendingEffects = undefined
      effects()
    }
    if (hasEveryAnswer() || !isLive() || performance.now() >= deadline) break
    await waitForAnswers(frameId, countPauseMs)
  }
  if (!isLive()) throw replacedError()
  const expected = targets.length
  // One that was unplugged meanwhile is still called by its name.
  const named = { ...outputState.desktopState, displays: [...outputState.desktopState.displays, ...displays] }
  return {
    confirmed,
    expected,
    message: outcomeText(confirmed, expected),
    missing: targets.filter(id => !screenHasFrame(id, frameId)).map(id => screenName(id, named)),
    frameId,
  }
}
