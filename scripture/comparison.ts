// Compares editions: puts their verses on one numbering scale, finds the verses of other editions that
// belong to a passage, and sets the verses side by side.

import type { BibleEdition, Book, ScriptureTranslation, Verse } from '../common/frames/scripture.ts'
import { books } from './scripture.ts'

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

function comparisonSpan(verse: Verse, version: string): Span {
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

/** An edition with its text: its own copies of the books, and all its verses in order. */
export interface EditionContext {
  books: Book[]
  verses: Verse[]
  edition: BibleEdition
}

/** For each book of a passage the part of the numbering scale that it covers. */
function selectedSpans(group: readonly Verse[], primaryVersion: string): Map<string, Span> {
  const spans = new Map<string, Span>()
  for (const verse of group) {
    const [start, end] = comparisonSpan(verse, verse.bibleVersion || primaryVersion)
    const [first, last] = spans.get(verse.id) ?? [start, end]
    spans.set(verse.id, [Math.min(first, start), Math.max(last, end)])
  }
  return spans
}

function versesWithin({ books, edition }: EditionContext, spans: ReadonlyMap<string, Span>): Verse[] {
  return books.flatMap(book => {
    const selected = spans.get(book.id)
    if (!selected) return []
    const [first, last] = selected
    // Editions may count a verse to the chapter before or after.
    const firstChapter = Math.floor(first / 1000) - 1
    const lastChapter = Math.floor(last / 1000) + 1
    return [...book.chapters]
      .filter(([chapter]) => firstChapter <= chapter && chapter <= lastChapter)
      .flatMap(([, verses]) => verses)
      .filter(verse => {
        const [start, end] = comparisonSpan(verse, edition.id)
        return start <= last && first <= end
      })
  })
}

/** The same passages in other editions, for each edition one group beside each primary group. */
export function compareScriptureEditions(
  groups: readonly (readonly Verse[])[],
  primaryVersion: string,
  contexts: readonly EditionContext[],
): ScriptureTranslation[] {
  const selections = groups.map(group => selectedSpans(group, primaryVersion))
  return contexts
    .filter(({ edition }) => edition.id !== primaryVersion)
    .map(context => ({
      version: context.edition.id,
      language: context.edition.language,
      groups: selections.map(spans => versesWithin(context, spans)),
    }))
}
