// What the console says about the reminders: when the next one comes, what shows now.
import { getLanguage, t } from '../../common/i18n.ts'
import type { ActiveReminder, ReminderState, ReminderTask } from '../records.ts'

/** Month, day and time of day in the interface's language. */
export function formatMoment(time: number, { seconds = false } = {}): string {
  return new Intl.DateTimeFormat(getLanguage(), {
    month: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
    second: seconds ? '2-digit' : undefined,
  }).format(time)
}

/** Its time has come, but perhaps no screen is open. */
export const showingText = ({ number, text }: ActiveReminder, isSeen: boolean): string =>
  t(isSeen ? '大屏提醒中 · 第 {0} 次 · {1}' : '投影窗口未打开 · 第 {0} 次 · {1}', [number, text])

export function countdownText({ number, text, until }: ActiveReminder, isSeen: boolean): string {
  const seconds = Math.max(0, Math.ceil((until - Date.now()) / 1000))
  const words = isSeen ? '大屏提醒中 · 第 {0} 次 · 剩余 {1} 秒 · {2}' : '投影窗口未打开 · 第 {0} 次 · 剩余 {1} 秒 · {2}'
  return t(words, [number, seconds, text])
}

/** For the entry in the rail. */
export function outlookText({ tasks, active }: ReminderState): string {
  if (active) return t('正在显示：{0}', [active.text])
  const due = (task: ReminderTask) => task.dueAt ?? Number.POSITIVE_INFINITY
  const [next] = tasks.filter(task => task.enabled).sort((a, b) => due(a) - due(b))
  if (!next) return t('管理定时提醒')
  return t('下次提醒：{0} · {1}', [formatMoment(due(next)), next.title])
}

export function progressText(task: ReminderTask): string {
  const { completed, count, durationSeconds, intervalMinutes } = task
  return t('{0}/{1} 次 · 每次 {2} 秒 · 间隔 {3} 分钟', [completed, count, durationSeconds, intervalMinutes])
}
