// The books of the Bible, references to its passages and the labels of verses.

import type { Verse } from '../common/frames/scripture.ts'
import { bookById } from './book-table.ts'

export { bookById, bookName, books } from './book-table.ts'
export { bookNames } from './i18n-book-names.ts'
export {
  containsVerse,
  normalizeSpacedReference,
  normalizeText,
  type ParsedReference,
  parseReference,
  spokenReference,
} from './reference-parser.ts'
export { formatVerseText, parseBible } from './verse-file.ts'

/** The verse's number, or both numbers of a row that carries several verses. */
export function verseLabel(verse: Pick<Verse, 'number' | 'endNumber'>): string {
  return verse.endNumber ? `${verse.number}–${verse.endNumber}` : String(verse.number)
}

/** The label of a passage, from its first to its last verse. */
export function reference(start: Verse, end = start): string {
  const name = start.bookName || bookById.get(start.id)?.name || ''
  // Frames carry copies, so the same row is known by its place.
  const isOneRow = start.id === end.id && start.chapter === end.chapter && start.number === end.number
  if (isOneRow) return `${name} ${start.chapter}:${verseLabel(start)}`
  const endChapter = end.chapter === start.chapter ? '' : `${end.chapter}:`
  return `${name} ${start.chapter}:${start.number}–${endChapter}${end.endNumber ?? end.number}`
}

/** The labels of several passages; a group without verses has none. */
export const referenceList = (groups: readonly (readonly Verse[])[]): string[] =>
  groups.flatMap(group => (group.length ? reference(group[0]!, group.at(-1)) : []))

/** The same as a title. */
export const references = (groups: readonly (readonly Verse[])[]): string => referenceList(groups).join(' · ')
