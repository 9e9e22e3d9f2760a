// Stands in for a scripture text that is not there: the same rows with the same numbers. Passages that many try first
// have words of their own, which were translated for this program; the other rows say that they are a sample.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { bookNames, books } from '../../scripture/scripture.ts'
import { sampleMarks } from '../text-state.mjs'
import { chineseRows, koreanRows } from './row-numbers.ts'

export type SampleId = keyof typeof sampleMarks

/** The mark stands in no Bible's first verse. */
export const isSample = (id: SampleId, text: string): boolean => text.split('\n', 1)[0]!.includes(sampleMarks[id])

const sampleRows: Record<SampleId, (place: string) => string> = {
  cuvs: place => `示例文字，并非圣经原文：${place}。`,
  cuvt: place => `範例文字，並非聖經原文：${place}。`,
  nkrv: place => `성경 본문이 아닌 예시 문장입니다: ${place}.`,
}

function rowsOfChapter(numbers: string): string[] {
  const last = Number.parseInt(numbers, 10)
  const missing = new Set([...numbers.matchAll(/!(\d+)/g)].map(([, verse]) => Number(verse)))
  const joined = new Map([...numbers.matchAll(/\/(\d+)-(\d+)/g)].map(([, first, end]) => [Number(first), Number(end)]))
  const rows: string[] = []
  for (let verse = 1; verse <= last; verse++) {
    if (missing.has(verse)) continue
    const end = joined.get(verse)
    rows.push(end ? `${verse}-${end}` : `${verse}`)
    verse = end ?? verse
  }
  return rows
}

/** Book, chapter and verse numbers of every row, as they stand at its beginning. */
export function rowKeys(edition: SampleId): string[] {
  return books.flatMap(({ id }) =>
    chineseRows[id]!.split(' ').flatMap((numbers, index) => {
      const chapter = `${id} ${index + 1}`
      const own = edition === 'nkrv' ? koreanRows[chapter] : undefined
      return rowsOfChapter(own ?? numbers).map(verses => `${chapter}:${verses}`)
    }),
  )
}

/** The scripture text file with these rows. */
export function numberRows(edition: SampleId, rows: readonly string[]): string {
  const keys = rowKeys(edition)
  if (rows.length !== keys.length) throw new Error(`${edition} has ${rows.length} rows instead of ${keys.length}`)
  return `${keys.map((key, index) => `${key} ${rows[index]}`).join('\n')}\n`
}

/** The translated verses by their keys. */
function readTranslated(edition: SampleId): Map<string, string> {
  const text = readFileSync(join(import.meta.dirname, 'samples', `${edition}.txt`), 'utf8')
  return new Map([...text.matchAll(/^(\w+ \S+) (.+)$/gm)].map(([, key = '', words = '']) => [key, words]))
}

export function sampleText(edition: SampleId): string {
  const translated = readTranslated(edition)
  const names = new Map(
    books.map(({ id, name }) => [id, { cuvs: name, cuvt: bookNames[id]![0], nkrv: bookNames[id]![4] }[edition]]),
  )
  const rows = rowKeys(edition).map(key => {
    const [id = '', place] = key.split(' ')
    return translated.get(key) ?? sampleRows[edition](`${names.get(id)} ${place}`)
  })
  return numberRows(edition, rows)
}
