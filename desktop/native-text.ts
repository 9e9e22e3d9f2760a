// Translates the host's own window titles, dialogs and errors with the message table of the pages.
import type { MessageRows } from '../common/message-rows.ts'

const columns = { 'zh-TW': 0, en: 1, ko: 2 } as const

/** The language is asked for at every call, so a change reaches the next dialog without a restart. */
export function createNativeText(messages: MessageRows, readLanguage: () => unknown): (source: string) => string {
  function column(): 0 | 1 | 2 | undefined {
    try {
      const language = readLanguage()
      return language === 'zh-TW' || language === 'en' || language === 'ko' ? columns[language] : undefined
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
