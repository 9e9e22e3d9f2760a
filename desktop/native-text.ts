// Translates the host's own window titles, dialogs and errors with the message table of the pages.
import { languageById, readLanguage } from '../common/i18n/languages.ts'
import type { MessageRows } from '../common/message-rows.ts'

/** The language is asked for at every call, so a change reaches the next dialog without a restart. */
export function createNativeText(messages: MessageRows, savedLanguage: () => unknown): (source: string) => string {
  function column(): 0 | 1 | 2 | undefined {
    try {
      return languageById(readLanguage(savedLanguage())).column
    } catch {
      // The text may be about the very library that can't be read.
      return undefined
    }
  }
  return source => {
    const chosen = column()
    return (chosen !== undefined && Object.hasOwn(messages, source) && messages[source]?.[chosen]) || source
  }
}
