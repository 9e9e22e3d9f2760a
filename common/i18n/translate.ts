// Looks texts up in the message table. The chosen language lives on the page's global object, because
// a page can hold more than one copy of this module.
import type { MessageRows } from '../message-rows.ts'
import { type Language, languageById } from './languages.ts'
import { programFaults } from './program-faults.ts'

export type LanguageSave = () => void | Promise<void>

interface PageLocale {
  language: Language
  /** The message table, once a page speaks something else than the texts themselves. */
  messages?: MessageRows
  /** In the order of their registration. */
  beforeReload: Set<LanguageSave>
}

declare global {
  var __languangLocale: PageLocale | undefined
}

export function pageLocale(): PageLocale {
  globalThis.__languangLocale ??= { language: 'zh-CN', beforeReload: new Set() }
  return globalThis.__languangLocale
}

export const getLanguage = (): Language => pageLocale().language

/** What the page's language is like. */
export const languageTraits = (): ReturnType<typeof languageById> => languageById(getLanguage())

const rowOf = (key: string) => {
  const { messages = {} } = pageLocale()
  return Object.hasOwn(messages, key) ? messages[key] : undefined
}

/** Before the first text in this language is asked for. */
export async function loadMessages(language: Language): Promise<void> {
  if (languageById(language).column === undefined) return
  pageLocale().messages ??= (await import('../i18n-messages.ts')).messages
}

/** The text in the page's language, its placeholders still standing. */
export function translate(key: string): string {
  const { column } = languageTraits()
  if (column === undefined) return key
  const row = rowOf(key)
  if (row) return row[column]
  const trimmed = key.trim()
  const trimmedRow = rowOf(trimmed)
  // A replacer function, since a `$&` in the translation would be taken for a pattern.
  return trimmedRow ? key.replace(trimmed, () => trimmedRow[column]) : key
}

/** Translates an interface text and fills its placeholders `{0}`, `{1}` … with the values. */
export function t(key: unknown, values: readonly unknown[] = []): string {
  return translate(String(key ?? '')).replace(/\{(\d+)\}/g, (slot, position) => {
    const value = values[Number(position)]
    return value === undefined ? slot : String(value)
  })
}

// The failure's name is part of it, and the library's failures have names of their own.
const bridgePrefix = /^Error invoking remote method '[^']*':\s*(?:\w*(?:Error|Conflict):\s*)?/

/** What the engine throws where the program is wrong. Files, disks and connections fail with other errors. */
const engineFaults = [TypeError, RangeError, ReferenceError]

/** A failure's own words, without what the bridge puts before them. A fault of the program has none for its user. */
export function failureMessage(error: unknown): string {
  const given = typeof error === 'object' && error !== null && 'message' in error ? error.message : error
  const text = String(given ?? '')
    .replace(bridgePrefix, '')
    .trim()
  const isFault = programFaults.has(text)
  if (isFault || engineFaults.some(kind => error instanceof kind)) console.error(error)
  return isFault ? '' : text
}

/** The text to show for a failure. */
export function interfaceErrorMessage(error: unknown, fallback = '操作失败，请重试。'): string {
  const text = failureMessage(error)
  const translated = t(text)
  const unreadable = !languageTraits().readsChinese && translated === text && /\p{Script=Han}/u.test(translated)
  return translated && !unreadable ? translated : t(fallback)
}

/** The same for a failure that may name a file or a song: a name stays as it is, in whatever language. */
export const namedErrorMessage = (error: unknown): string => t(failureMessage(error)) || t('操作失败，请重试。')

/** Runs before the language changes and the page reloads; it may refuse by failing. Returns its removal. */
export function registerLanguageSave(handler: LanguageSave): () => void {
  const { beforeReload } = pageLocale()
  beforeReload.add(handler)
  return () => beforeReload.delete(handler)
}

/** The reload would end the work, and nobody would be told. */
export function holdLanguageWhile(isWorking: () => boolean): void {
  registerLanguageSave(() => {
    if (isWorking()) throw new Error(t('请等待当前操作完成后再切换语言。'))
  })
}
