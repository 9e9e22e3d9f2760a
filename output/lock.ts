// The delivery lock: one delivery at a time holds the screens, from the moment at which it is asked for.

import { t } from '../common/i18n.ts'
import { operations } from '../console/operations.ts'
import { type DeliveryResult, outputBusy, shell } from '../console/shell-state.ts'

export const busyError = (): Error => new Error(t('投影操作正在进行，请稍候。'))
export const replacedError = (): Error => new Error(t('本次发送已被新的投屏操作替换。'))

/** Runs what other parts of the console do at this moment. A fault of theirs must not turn a delivery into a failed one. */
export function aside(work: () => void): void {
  try {
    work()
  } catch (error) {
    console.error(error)
  }
}

/** Refreshes what may only be used while the lock is free. */
export function syncOutputControls(): void {
  aside(() => {
    operations.updatePushAvailability()
    shell.hymnLive?.sync()
    shell.hymnLive?.syncProjection()
    shell.liveAssistant?.sync(true)
  })
}

/** Takes the lock at once, so that a second call in the same turn is refused, and works from the next turn on. */
export function holdOutput(work: () => Promise<DeliveryResult>): Promise<DeliveryResult> {
  if (outputBusy()) return Promise.reject(busyError())
  const delivery = new Promise(resolve => setTimeout(resolve)).then(work).finally(() => {
    shell.pendingDelivery = undefined
    syncOutputControls()
    aside(operations.renderLiveStatus)
  })
  shell.pendingDelivery = delivery
  syncOutputControls()
  return delivery
}

/** Settles with the running delivery, whatever comes of it. */
export async function deliveryEnd(): Promise<void> {
  await shell.pendingDelivery?.catch(() => {})
}
