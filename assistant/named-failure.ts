// The words for failures of what is played: of reading that took too long, and of those that name a file or an item.

import { failureMessage, interfaceErrorMessage, t } from '../common/i18n.ts'

/** The browser says of a deadline that has passed only that, and only in English. */
export function failureReason(error: unknown, fallback?: string): string {
  const isLate = error instanceof Error && error.name === 'TimeoutError'
  return isLate ? t('读取媒体超时，请检查文件。') : interfaceErrorMessage(error, fallback)
}

/** The name in front of the colon stays as it is, in whatever language; the reason is an interface text. */
export function namedFailure(error: unknown): string {
  const text = failureMessage(error)
  const end = text.lastIndexOf('：')
  if (end < 0) return interfaceErrorMessage(text)
  return t('{0}：{1}', [t(text.slice(0, end)), interfaceErrorMessage(text.slice(end + 1))])
}
