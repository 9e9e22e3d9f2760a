// Ranges of verses: inclusive positions in the flat verse list of one edition.
import type { Verse, VerseRange } from '../common/frames/scripture.ts'

const isRange = (range: Partial<VerseRange> | null | undefined): range is VerseRange =>
  Number.isInteger(range?.from) && Number.isInteger(range?.to) && range!.from! <= range!.to!

/** The passages of a record, which may itself be a single range; none when one of them is unusable. */
export function rangesOf(entry: ({ ranges?: VerseRange[] } & Partial<VerseRange>) | undefined): VerseRange[] {
  if (!entry) return []
  const ranges = entry.ranges ?? [{ from: entry.from!, to: entry.to! }]
  return Array.isArray(ranges) && ranges.every(isRange) ? ranges : []
}

export const sameRanges = (first: readonly VerseRange[], second: readonly VerseRange[]): boolean =>
  first.length === second.length &&
  first.every((range, position) => range.from === second[position]!.from && range.to === second[position]!.to)

/** The verses of each range; ranges without verses are left out. */
export const groupsFor = (ranges: readonly VerseRange[], verses: readonly Verse[]): Verse[][] =>
  ranges.map(({ from, to }) => verses.slice(from, to + 1)).filter(group => group.length > 0)
