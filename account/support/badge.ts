// The page's entry in the navigation rail, with the number of tickets that have new replies.
import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'

export interface SupportBadge {
  readonly count: number
  /** Takes whatever the service says. */
  show(unread: unknown): void
}

export function createSupportBadge(): SupportBadge {
  const entry = $('#support-open')
  const badge = $('#support-open-count')
  let count = 0
  return {
    get count() {
      return count
    },
    show(unread) {
      count = Number.isFinite(unread) ? Math.max(0, Number(unread)) : 0
      badge.textContent = count > 99 ? '99+' : String(count)
      badge.hidden = count < 1
      entry.ariaLabel = count < 1 ? t('帮助与反馈') : t('帮助与反馈，{0} 条反馈有新回复', [count])
    },
  }
}
