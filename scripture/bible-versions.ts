// Compares editions: puts the verses of several editions on one numbering scale and side by side.
import { books } from './scripture.ts'
import type { Verse } from './types.ts'

export { bibleEditions } from './bible-editions.ts'

/** First and last position of a verse on the Chinese editions' numbering, as chapter * 1000 + verse. */
type Span = readonly [start: number, end: number]

/** Verses that other editions count differently. */
const renumbered: Readonly<Record<string, Readonly<Record<string, Span>>>> = {
  niv: { 'JOH 7:53': [8001, 8001], 'REV 13:1': [12018, 13001] },
  nkrv: {
    'JOH 7:53': [8001, 8001],
    'REV 12:17': [12017, 12018],
    '2CO 13:11': [13011, 13012],
    '2CO 13:12': [13013, 13013],
    '2CO 13:13': [13014, 13014],
  },
}

export function comparisonSpan(verse: Verse, version: string): Span {
  const known = renumbered[version]?.[`${verse.id} ${verse.chapter}:${verse.number}`]
  if (known) return known
  const chapterStart = verse.chapter * 1000
  return [chapterStart + verse.number, chapterStart + (verse.endNumber ?? verse.number)]
}

export interface ComparedEdition {
  version: string
  verses: readonly Verse[]
}

const bookOrder = new Map(books.map((book, position) => [book.id, position]))

/** Rows for a display side by side; each has one cell for every edition, which may be empty. */
export function alignScriptureVerses(editions: readonly ComparedEdition[]): Verse[][][] {
  const entries = editions
    .flatMap(({ version, verses }, column) =>
      verses.map(verse => {
        const [start, end] = comparisonSpan(verse, verse.bibleVersion || version)
        return { verse, column, start, end, book: bookOrder.get(verse.id) ?? books.length }
      }),
    )
    .sort((a, b) => a.book - b.book || a.start - b.start)
  const rows: Verse[][][] = []
  let row: Verse[][] = []
  let rowBook = -1
  let rowEnd = 0
  for (const { verse, column, start, end, book } of entries) {
    if (book !== rowBook || start > rowEnd) {
      row = editions.map(() => [])
      rows.push(row)
      rowEnd = end
    }
    row[column]!.push(verse)
    rowBook = book
    rowEnd = Math.max(rowEnd, end)
  }
  return rows
}
