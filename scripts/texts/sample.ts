// Stands in for a scripture text that is not there: the same rows with the same numbers, each of which says
// that it is a sample.
import { bookNames, books } from '../../scripture/scripture.ts'
import { chineseRows, koreanRows } from './row-numbers.ts'

/** The mark stands in the title and in every row. */
export const samples = {
  cuvs: { mark: '示例', row: (place: string) => `示例文字，并非圣经原文：${place}。` },
  cuvt: { mark: '範例', row: (place: string) => `範例文字，並非聖經原文：${place}。` },
  nkrv: { mark: '예시', row: (place: string) => `성경 본문이 아닌 예시 문장입니다: ${place}.` },
} as const

export type SampleId = keyof typeof samples

/** The word stands in no Bible's first verse. */
export const isSample = (id: SampleId, text: string): boolean => text.split('\n', 1)[0]!.includes(samples[id].mark)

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

export function sampleText(edition: SampleId): string {
  const names = new Map(
    books.map(({ id, name }) => [id, { cuvs: name, cuvt: bookNames[id]![0], nkrv: bookNames[id]![4] }[edition]]),
  )
  const rows = rowKeys(edition).map(key => {
    const [id = '', place] = key.split(' ')
    return `${key} ${samples[edition].row(`${names.get(id)} ${place}`)}`
  })
  return `${rows.join('\n')}\n`
}
