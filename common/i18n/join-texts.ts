import { languageTraits } from './translate.ts'

/** Puts translated pieces into one line, as the language parts its words. */
export function joinTexts(...parts: (string | false | 0 | undefined)[]): string {
  return parts.filter(Boolean).join(languageTraits().isSpaced ? ' ' : '')
}
