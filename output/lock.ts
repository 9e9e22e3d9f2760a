// The delivery lock: one delivery at a time holds the screens, from the moment at which it is asked for.

import { t } from '../common/i18n.ts'
import type { DeliveryResult } from '../common/screens.ts'
import { postponeSaves } from '../common/storage.ts'
import { Overtaken } from '../common/ui-actions.ts'
import { outputBusy, outputState } from './state.ts'

export const busyError = (): Error => new Error(t('投影操作正在进行，请稍候。'))
export const replacedError = (): Overtaken => new Overtaken(t('本次发送已被新的投屏操作替换。'))

/** Takes the lock at once, so that a second call in the same turn is refused, and works before the page draws again. */
export function holdOutput(work: () => Promise<DeliveryResult>): Promise<DeliveryResult> {
  if (outputBusy()) return Promise.reject(busyError())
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
