// The outcome of a delivery in one line.

import { joinList, t } from '../i18n.ts'
import type { DeliveryResult } from '../screens.ts'

/** With the names of the screens that have not confirmed it. */
export function deliveryMessage({ message, missing }: DeliveryResult): string {
  return missing.length ? `${message} · ${t('未确认屏幕：{0}', [joinList(missing)])}` : message
}
