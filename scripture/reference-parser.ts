// Turns typed and spoken references into passages of the installed edition.

import type { Book, Verse } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { books } from './book-table.ts'
import { bookNames } from './i18n-book-names.ts'
import { beginsWithTens, endsInNumeral, inOneForm, placeStart, readPlace, withoutSpokenWords } from './notation.ts'

/** A whole book, a passage, or the message that says why there is none. */
export type ParsedReference =
  | { book: Book; start?: undefined; end?: undefined; error?: undefined }
  | { book: Book; start: Verse; end: Verse; error?: undefined }
  | { book?: undefined; start?: undefined; end?: undefined; error: string }

/**
 * The key by which texts are searched: small letters and one form of characters, no white space and punctuation. Nor signs
 * that nobody sees: messages and web pages put them around words.
 */
export const normalizeText = (text: string): string =>
  inOneForm(
    text
      .normalize('NFKC')
      .toLowerCase()
      .replace(/[\p{P}\p{Z}\p{Cf}\s]+/gu, ''),
  )

const compactReference = (text: string): string => text.normalize('NFKC').toLowerCase().replace(/\s+/g, '')

interface Alias {
  text: string
  book: Book
}

/** Longest first, so that an alias comes before those that it begins with. */
const aliases: readonly Alias[] = books
  .flatMap(book => {
    const names = [...book.aliases, ...(bookNames[book.id] ?? []), ...(book.id === 'SOL' ? ['Song of Solomon'] : [])]
    return [...new Set(names)].map(name => ({ text: compactReference(name), book }))
  })
  .sort((a, b) => b.text.length - a.text.length)

const aliasesByInitial = Map.groupBy(aliases, ({ text }) => text[0])

const aliasTexts = new Set(aliases.map(({ text }) => text))

const spacedReference = /^(.*?)\s*([0-9]+)\s+([0-9]+)(?:(?:\s+|\s*[-–—~至到]\s*)([0-9]+))?$/s

/** Book, chapter and verses with blanks between them get their colon: 约 3 16 18 becomes 约 3:16-18. */
export function normalizeSpacedReference(text: string): string {
  const [, book = '', chapter, first, last] = spacedReference.exec(text) ?? []
  if (!aliasTexts.has(compactReference(book))) return text
  return `${book} ${chapter}:${first}${last ? `-${last}` : ''}`
}

/** A spoken request, ready for `parseReference`. */
export const spokenReference = (input: string): string => normalizeSpacedReference(withoutSpokenWords(input))

/** The verse's number lies in its row, which may carry several. */
export const containsVerse = (verse: Pick<Verse, 'number' | 'endNumber'>, number: number): boolean =>
  verse.number <= number && number <= (verse.endNumber ?? verse.number)

function findPassage(book: Book, place: string): ParsedReference {
  const parts = /^([0-9]+)(?::([0-9]+)(?:-(?:([0-9]+):)?([0-9]+))?)?$/.exec(place)
  if (!parts) return { error: t('试试「约 3:16」或「约 3 16 18」。') }
  const chapter = Number(parts[1])
  const [first, endChapter = chapter, last] = parts.slice(2).map(part => (part ? Number(part) : undefined))
  const verseAt = (chapter: number, number: number) =>
    book.chapters.get(chapter)?.find(verse => containsVerse(verse, number))

  const verses = book.chapters.get(chapter)
  const start = first === undefined ? verses?.[0] : verseAt(chapter, first)
  const onlyEnd = first === undefined ? verses?.at(-1) : start
  const end = last === undefined ? onlyEnd : verseAt(endChapter, last)
  // Within one row only the numbers tell that the range is turned round.
  const isReversed = chapter === endChapter && first !== undefined && last !== undefined && first > last
  if (!start || !end || end.index < start.index || isReversed) {
    return { error: t('找不到这个经文范围，请检查章号和节号。') }
  }
  return { book, start, end }
}

/** Nothing when the input is no reference. */
export function parseReference(input: string): ParsedReference | undefined {
  const visible = input.replace(/\p{Cf}/gu, '')
  const query = compactReference(normalizeSpacedReference(visible.normalize('NFKC').trim()))
  for (const { text, book } of aliasesByInitial.get(query[0]) ?? []) {
    if (!query.startsWith(text)) continue
    const place = query.slice(text.length)
    if (!place) return { book }
    if (!placeStart.test(place) || (beginsWithTens(place) && endsInNumeral(text))) continue
    return findPassage(book, readPlace(place))
  }
  return undefined
}
