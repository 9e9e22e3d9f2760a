// Another language for parts that are tested without the start of a page, which would load the message table.
import type { Language } from '../common/i18n.ts'
import { messages } from '../common/i18n-messages.ts'

/** For functions that run here. */
export function speak(language: Language): void {
  globalThis.__languangLocale = { language, messages, beforeReload: new Set() }
}

/** The same as a script for a page. */
export const speakInPage = (language: string): string =>
  `globalThis.__languangLocale = {
    language: ${JSON.stringify(language)}, messages: ${JSON.stringify(messages)}, beforeReload: new Set(),
  }`
