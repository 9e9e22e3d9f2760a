// Waits until the output windows report that they show a frame.

import { t } from '../common/i18n.ts'
import type { DeliveryResult } from '../common/screens.ts'
import { waitForAnswers } from './answers.ts'
import { replacedError } from './lock.ts'
import { frameReceiptCount, isConnected, screenHasFrame, stillIntended } from './receipts.ts'
import { screenName } from './screen-status.ts'
import { outputState } from './state.ts'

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
