/*
 * Parses sources built in memory and checks the records, the display form of a verse and the
 * refusals. A parse passes only when no book of the canon is left without a verse, so the tests
 * write the Genesis rows they care about and let `bible` supply the rest. The edition's language
 * matters too: it decides the book names and how a text is tidied.
 */
import { expect, test } from 'vitest'
import { books, formatVerseText, parseBible, reference } from './scripture.ts'

/** One verse for each book, with these rows in place of the row of Genesis. */
const bible = (...rows: string[]) => [...rows, ...books.slice(1).map(({ id }) => `${id} 1:1 text`)]

test('a file is read whatever its line ends, into records of its own', () => {
  const rows = bible('GEN 1:1 In  the beginning ', 'GEN 1:16-17 light', 'GEN 1:18 good', 'GEN 2:1 done')
  const edition = { id: 'niv', language: 'en', revision: 'niv:1' } as const
  // The byte order mark, the CRLF ends and the empty lines at the end must leave no trace in the
  // verses.
  const { books: read, verses } = parseBible(`\ufeff${rows.join('\r\n')}\r\n\n`, edition)
  expect(verses).toEqual(parseBible(rows.join('\n'), edition).verses)
  // Frames are compared as JSON text, so the order of the fields counts.
  expect(JSON.stringify(verses.slice(0, 2))).toBe(
    JSON.stringify([
      {
        id: 'GEN',
        chapter: 1,
        number: 1,
        text: 'In  the beginning',
        index: 0,
        key: 'inthebeginning',
        bibleVersion: 'niv',
        scriptureRevision: 'niv:1',
        bookName: 'Genesis',
        language: 'en',
      },
      {
        id: 'GEN',
        chapter: 1,
        number: 16,
        text: 'light',
        index: 1,
        key: 'light',
        bibleVersion: 'niv',
        scriptureRevision: 'niv:1',
        bookName: 'Genesis',
        language: 'en',
        endNumber: 17,
      },
    ]),
  )
  expect([...read[0]!.chapters.keys()]).toEqual([1, 2])
  // Both lists hold the same object, not equal copies.
  expect(read[0]!.chapters.get(1)![0]).toBe(verses[0])
  // Chapters are filled in copies, so the shared table stays empty.
  expect(books[0]!.chapters.size).toBe(0)
  expect(reference(parseBible(rows.join('\n'), { language: 'zh-TW' }).verses[0]!)).toBe('創世記 1:1')
})

test('Chinese texts are shown without the spaces and brackets of their editors', () => {
  expect(formatVerseText(' 耶和華　[神]\t的［靈］ ', 'zh-TW')).toBe('耶和華神的靈')
  expect(formatVerseText(' God [the] Lord ', 'en')).toBe('God [the] Lord')
})

test('one bad row refuses the file', () => {
  // Most entries break the row form or the order. A range moves the last number to its end: after
  // 16-17, verse 17 goes back.
  const bad: string[][] = [
    ['GEN 1:1 a', '', 'GEN 1:2 b'],
    ['GEN  1:1 a'],
    ['gen 1:1 a'],
    ['ABC 1:1 a'],
    ['GEN 1:1'],
    ['GEN 0:1 a'],
    ['GEN 1:0 a'],
    ['GEN 1:5-4 a'],
    ['GEN 1:1 a', 'GEN 1:1 a'],
    ['GEN 1:2 a', 'GEN 1:1 b'],
    ['GEN 2:1 a', 'GEN 1:1 b'],
    ['GEN 1:16-17 a', 'GEN 1:17 b'],
    ['EXO 1:1 a', 'GEN 1:1 b'],
  ]
  for (const rows of bad) expect(() => parseBible(bible(...rows).join('\n')), String(rows)).toThrow('经文数据格式有误')
  // These rows are all well formed; only Genesis has none, which gives the other error.
  expect(() => parseBible(bible().join('\n'))).toThrow('经文数据不完整')
})
