// How many reminders wait, on the button that leads to them.
import { t } from '../i18n.ts'
import { writeHidden, writeText, writeTitle } from '../ui-actions.ts'

export function renderReminderBadge(host: HTMLElement, count: number, active = false): void {
  const shown = Math.max(count, active ? 1 : 0)
  const label = active ? t('提醒中，{0} 项提醒', [shown]) : t('{0} 项待执行', [count])
  writeText(host, String(shown))
  writeTitle(host, label)
  writeHidden(host, shown === 0)
  if (host.ariaLabel !== label) host.ariaLabel = label
  host.toggleAttribute('data-active', active)
}
