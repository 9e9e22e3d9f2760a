// The canon of 66 books and the labels of verses.
import type { Verse } from './types.ts'

export interface Book {
  id: string
  name: string
}

/** In canonical order. */
export const books: readonly Book[] = (
  [
    ['GEN', '创世记'],
    ['EXO', '出埃及记'],
    ['LEV', '利未记'],
    ['NUM', '民数记'],
    ['DEU', '申命记'],
    ['JOS', '约书亚记'],
    ['JDG', '士师记'],
    ['RUT', '路得记'],
    ['1SA', '撒母耳记上'],
    ['2SA', '撒母耳记下'],
    ['1KI', '列王纪上'],
    ['2KI', '列王纪下'],
    ['1CH', '历代志上'],
    ['2CH', '历代志下'],
    ['EZR', '以斯拉记'],
    ['NEH', '尼希米记'],
    ['EST', '以斯帖记'],
    ['JOB', '约伯记'],
    ['PSA', '诗篇'],
    ['PRO', '箴言'],
    ['ECC', '传道书'],
    ['SOL', '雅歌'],
    ['ISA', '以赛亚书'],
    ['JER', '耶利米书'],
    ['LAM', '耶利米哀歌'],
    ['EZE', '以西结书'],
    ['DAN', '但以理书'],
    ['HOS', '何西阿书'],
    ['JOE', '约珥书'],
    ['AMO', '阿摩司书'],
    ['OBA', '俄巴底亚书'],
    ['JON', '约拿书'],
    ['MIC', '弥迦书'],
    ['NAH', '那鸿书'],
    ['HAB', '哈巴谷书'],
    ['ZEP', '西番雅书'],
    ['HAG', '哈该书'],
    ['ZEC', '撒迦利亚书'],
    ['MAL', '玛拉基书'],
    ['MAT', '马太福音'],
    ['MAR', '马可福音'],
    ['LUK', '路加福音'],
    ['JOH', '约翰福音'],
    ['ACT', '使徒行传'],
    ['ROM', '罗马书'],
    ['1CO', '哥林多前书'],
    ['2CO', '哥林多后书'],
    ['GAL', '加拉太书'],
    ['EPH', '以弗所书'],
    ['PHI', '腓立比书'],
    ['COL', '歌罗西书'],
    ['1TH', '帖撒罗尼迦前书'],
    ['2TH', '帖撒罗尼迦后书'],
    ['1TI', '提摩太前书'],
    ['2TI', '提摩太后书'],
    ['TIT', '提多书'],
    ['PHM', '腓利门书'],
    ['HEB', '希伯来书'],
    ['JAM', '雅各书'],
    ['1PE', '彼得前书'],
    ['2PE', '彼得后书'],
    ['1JO', '约翰一书'],
    ['2JO', '约翰二书'],
    ['3JO', '约翰三书'],
    ['JUD', '犹大书'],
    ['REV', '启示录'],
  ] as const
).map(([id, name]) => ({ id, name }))

export const bookById: ReadonlyMap<string, Book> = new Map(books.map(book => [book.id, book]))

/** The verse's number, or both numbers of a row that carries several verses. */
export function verseLabel(verse: Pick<Verse, 'number' | 'endNumber'>): string {
  return verse.endNumber ? `${verse.number}–${verse.endNumber}` : String(verse.number)
}

/** The label of a passage, from its first to its last verse. */
export function reference(start: Verse, end = start): string {
  const name = start.bookName || bookById.get(start.id)?.name || ''
  const isOneRow = start.id === end.id && start.chapter === end.chapter && start.number === end.number
  if (isOneRow) return `${name} ${start.chapter}:${verseLabel(start)}`
  const endChapter = end.chapter === start.chapter ? '' : `${end.chapter}:`
  return `${name} ${start.chapter}:${start.number}–${endChapter}${end.endNumber ?? end.number}`
}
