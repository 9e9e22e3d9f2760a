import { languageTraits, t } from './translate.ts'

/** Puts translated pieces into one line, as the language parts its words. */
export function joinTexts(...parts: (string | false | 0 | undefined)[]): string {
  return parts.filter(Boolean).join(languageTraits().isSpaced ? ' ' : '')
}

interface ListOptions {
  /** The Chinese sign, for which other languages have their own: between names, or between whole phrases. */
  sign?: '、' | '；'
  /** The host's, which speaks the saved language. */
  text?(source: string): string
}

/** Puts the entries of a list into one line, with the language's own sign between them. */
export function joinList(entries: readonly string[], { sign = '、', text = t }: ListOptions = {}): string {
  return entries.join(text(`{0}${sign}{1}`).replace(/\{\d\}/g, ''))
}
