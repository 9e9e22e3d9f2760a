// The words for a failure that names what it is about: a file, or an item of the list.

import { failureMessage, interfaceErrorMessage, t } from '../../common/i18n.ts'

/** The name in front of the colon stays as it is, in whatever language; the reason is an interface text. */
export function namedFailure(error: unknown): string {
  const text = failureMessage(error)
  const end = text.lastIndexOf('：')
  if (end < 0) return interfaceErrorMessage(text)
  return `${t(text.slice(0, end))}：${interfaceErrorMessage(text.slice(end + 1))}`
}
