// Turns typed and spoken references into passages of the installed edition.

import type { Book, Verse } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { books, everydayNames } from './book-table.ts'
import { bookNames } from './i18n-book-names.ts'
import {
  beginsWithTens,
  endsInNumeral,
  placeStart,
  readPlace,
  withEverydaySigns,
  withoutSpokenWords,
} from './notation.ts'

/** A whole book, a passage, or the message that says why there is none. */
export type ParsedReference =
  | { book: Book; start?: undefined; end?: undefined; error?: undefined }
  | { book: Book; start: Verse; end: Verse; error?: undefined }
  | { book?: undefined; start?: undefined; end?: undefined; error: string }

/** The key by which texts are searched: small letters without white space and punctuation. */
export const normalizeText = (text: string): string =>
  text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[\p{P}\p{Z}\s]+/gu, '')

const compactReference = (text: string): string => text.normalize('NFKC').toLowerCase().replace(/\s+/g, '')

interface Alias {
  text: string
  book: Book
}

interface Names {
  texts: ReadonlySet<string>
  /** Longest first, so that a name comes before those that it begins with. */
  byInitial: ReadonlyMap<string | undefined, readonly Alias[]>
}

function indexNames(namesOf: (book: Book) => readonly string[]): Names {
  const aliases = books
    .flatMap(book => [...new Set(namesOf(book))].map(name => ({ text: compactReference(name), book })))
    .sort((a, b) => b.text.length - a.text.length)
  return { texts: new Set(aliases.map(({ text }) => text)), byInitial: Map.groupBy(aliases, ({ text }) => text[0]) }
}

const properNames = indexNames(({ id, aliases }) => [
  ...aliases,
  ...(bookNames[id] ?? []),
  ...(id === 'SOL' ? ['Song of Solomon'] : []),
])

const otherNames = indexNames(({ id }) => everydayNames[id]?.split(' ') ?? [])

const spacedReference = /^(.*?)\s*([0-9]+)\s+([0-9]+)(?:(?:\s+|\s*[-–—~至到]\s*)([0-9]+))?$/s

function withColon(text: string, names: Names): string {
  const [, book = '', chapter, first, last] = spacedReference.exec(text) ?? []
  if (!names.texts.has(compactReference(book))) return text
  return `${book} ${chapter}:${first}${last ? `-${last}` : ''}`
}

/** Book, chapter and verses with blanks between them get their colon: 约 3 16 18 becomes 约 3:16-18. */
const normalizeSpacedReference = (text: string): string => withColon(text, properNames)

/** A spoken request, ready for `parseReference`. */
export const spokenReference = (input: string): string => normalizeSpacedReference(withoutSpokenWords(input))

/** The verse's number lies in its row, which may carry several. */
const containsVerse = (verse: Pick<Verse, 'number' | 'endNumber'>, number: number): boolean =>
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

function readReference(input: string, names: Names): ParsedReference | undefined {
  const query = compactReference(withColon(input.normalize('NFKC').trim(), names))
  for (const { text, book } of names.byInitial.get(query[0]) ?? []) {
    if (!query.startsWith(text)) continue
    const place = query.slice(text.length)
    if (!place) return { book }
    if (!placeStart.test(place) || (beginsWithTens(place) && endsInNumeral(text))) continue
    return findPassage(book, readPlace(place))
  }
  return undefined
}

/** Nothing when the input is no reference. */
export const parseReference = (input: string): ParsedReference | undefined => readReference(input, properNames)

/** Alone, two letters are rather a word than a book. */
const shortWord = /^[a-z]{2}$/i

function readEverydayReference(input: string): ParsedReference | undefined {
  const text = withEverydaySigns(input.normalize('NFKC')).trim()
  if (shortWord.test(text)) return undefined
  return [properNames, otherNames].map(names => readReference(text, names)).find(found => found?.book)
}

/**
 * What the text of a search box leads to: a place, or the verses that hold its words. Where there would be neither,
 * the text is read once more with the names and signs of everyday life.
 */
export function followSearch<T>(text: string, findWords: () => T[]): ParsedReference | T[] {
  const found = parseReference(text)
  if (found?.book) return found
  const verses = found ? [] : findWords()
  return verses.length ? verses : (readEverydayReference(text) ?? found ?? verses)
}
