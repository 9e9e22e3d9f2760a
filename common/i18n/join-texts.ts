import { getLanguage } from './translate.ts'

/** Puts translated pieces into one line; English and Korean part them with a blank, Chinese doesn't. */
export function joinTexts(...parts: (string | false | 0 | undefined)[]): string {
  const isSpaced = getLanguage() === 'en' || getLanguage() === 'ko'
  return parts.filter(Boolean).join(isSpaced ? ' ' : '')
}
