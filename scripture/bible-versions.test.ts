/*
 * Checks how verses are named, lined up and found again across editions that number them
 * differently, and how languages and saved records lead to an edition. The small cases use verses
 * made by `verse`, whose text is their own place. The comparison of whole editions parses sample
 * texts for the Chinese and Korean rows and the installed World English Bible for the English
 * ones, so it depends on the real row numbers.
 */
import { expect, test } from 'vitest'
import type { Verse } from '../common/frames/scripture.ts'
import { englishRows } from '../scripts/texts/english.ts'
import { sampleText } from '../scripts/texts/sample.ts'
import {
  alignScriptureVerses,
  bibleEditions,
  compareScriptureEditions,
  defaultBibleEdition,
  type EditionContext,
  sameScriptureEdition,
  scriptureEditionName,
  scriptureVersionOf,
} from './bible-versions.ts'
import { books, parseBible, reference } from './scripture.ts'

/**
 * Builds a verse from a place: 'JOH 3:16-17' gives chapter 3, number 16 and `endNumber` 17. The
 * place is also the text, so results can be read back as places. Without a range the `endNumber`
 * key is left out altogether.
 */
function verse(bibleVersion: string, place: string, bookName = ''): Verse {
  const [, id, chapter, number, endNumber] = /^(\w+) (\d+):(\d+)(?:-(\d+))?$/.exec(place)!
  const row = { id, chapter: Number(chapter), number: Number(number), text: place, bibleVersion, bookName }
  return (endNumber ? { ...row, endNumber: Number(endNumber) } : row) as Verse
}

test('a reference names the first and last verse, and the chapter where it changes', () => {
  const cases: [start: string, end: string | undefined, label: string][] = [
    ['JOH 3:16', undefined, '约翰福音 3:16'],
    ['JOH 3:16-17', undefined, '约翰福音 3:16–17'],
    ['JOH 3:16', 'JOH 3:18', '约翰福音 3:16–18'],
    ['JOH 3:36', 'JOH 4:2', '约翰福音 3:36–4:2'],
    ['JOH 3:16-17', 'JOH 3:18-19', '约翰福音 3:16–19'],
  ]
  for (const [start, end, label] of cases) {
    expect(reference(verse('cuvs', start), end === undefined ? undefined : verse('cuvs', end))).toBe(label)
  }
  expect(reference(verse('niv', 'JOH 3:16', 'John'))).toBe('John 3:16')
})

test('verses that cover each other share a row, whatever their edition calls them', () => {
  // Gives one list for each row, with a cell for each edition in the order they were passed; an
  // empty cell means that the edition has nothing there.
  const align = (...editions: [version: string, ...places: string[]][]) =>
    alignScriptureVerses(
      editions.map(([version, ...places]) => ({ version, verses: places.map(place => verse(version, place)) })),
    ).map(row => row.map(cell => cell.map(({ text }) => text)))

  // The joined row 3:16-17 draws both single verses into its row, while 3:18 stands beside an
  // empty cell.
  expect(align(['cuvs', 'JOH 3:16', 'JOH 3:17', 'JOH 3:18'], ['nkrv', 'JOH 3:16-17'])).toEqual([
    [['JOH 3:16', 'JOH 3:17'], ['JOH 3:16-17']],
    [['JOH 3:18'], []],
  ])
  // Rows can join over the end of a chapter: 12:18 of one edition belongs to what the other has as
  // 13:1.
  expect(align(['cuvs', 'REV 12:18', 'REV 13:1'], ['niv', 'REV 13:1'])).toEqual([
    [['REV 12:18', 'REV 13:1'], ['REV 13:1']],
  ])
  // John comes first although the first edition begins with Romans: the order is that of the
  // books, not of the editions passed.
  expect(align(['cuvs', 'ROM 1:1'], ['niv', 'JOH 1:1', 'ROM 1:1'])).toEqual([
    [[], ['JOH 1:1']],
    [['ROM 1:1'], ['ROM 1:1']],
  ])
})

test('the same passage is found in editions that count their verses differently', () => {
  const compared = ['MAT', 'JOH', '2CO', '3JO', 'JUD', 'REV']
  const rows = {
    cuvs: sampleText('cuvs').split('\n'),
    nkrv: sampleText('nkrv').split('\n'),
    niv: compared.flatMap(englishRows),
  }
  const contexts = Object.entries(rows).map(([id, rows]): EditionContext => {
    const edition = bibleEditions.find(edition => edition.id === id)!
    // One verse stands for each book that is not compared.
    const text = books.flatMap(({ id }) =>
      compared.includes(id) ? rows.filter(row => row.startsWith(`${id} `)) : `${id} 1:1 x`,
    )
    return { ...parseBible(text.join('\n'), edition), edition }
  })
  // Names a row by its first verse alone, so a joined row is looked up and reported without its
  // end number.
  const place = ({ id, chapter, number }: Verse) => `${id} ${chapter}:${number}`
  function compare(version: string, ...places: string[]) {
    const { verses } = contexts.find(({ edition }) => edition.id === version)!
    // A place that matches no row is dropped without an error, so a mistyped one shows up only in
    // the result.
    const group = verses.filter(verse => places.includes(place(verse)))
    const others = compareScriptureEditions([group], version, contexts)
    // One group goes in, so `groups[0]` is its counterpart in each other edition; an empty one
    // becomes ''.
    return Object.fromEntries(others.map(({ version, groups }) => [version, groups[0]!.map(place).join()]))
  }
  // One verse has three places: 12:18 here, part of 12:17 in the Korean rows and of 13:1 in the
  // English ones. Asked from the English side, 13:1 therefore needs two rows in each of the
  // others.
  expect(compare('cuvs', 'REV 12:18')).toEqual({ nkrv: 'REV 12:17', niv: 'REV 13:1' })
  expect(compare('niv', 'REV 13:1')).toEqual({ cuvs: 'REV 12:18,REV 13:1', nkrv: 'REV 12:17,REV 13:1' })
  expect(compare('cuvs', 'JOH 8:1')).toEqual({ nkrv: 'JOH 7:53,JOH 8:1', niv: 'JOH 7:53,JOH 8:1' })
  expect(compare('nkrv', '2CO 13:13')).toEqual({ cuvs: '2CO 13:14', niv: '2CO 13:14' })
  // Left out there, and a passage over the end of a book.
  expect(compare('cuvs', 'MAT 17:21')).toEqual({ nkrv: '', niv: 'MAT 17:21' })
  expect(compare('cuvs', '3JO 1:15', 'JUD 1:1')).toEqual({ nkrv: '3JO 1:15,JUD 1:1', niv: 'JUD 1:1' })
  expect(compareScriptureEditions([[]], 'cuvs', [])).toEqual([])
})

test('languages, records and names lead to their editions', () => {
  // Covers letter case, regions and scripts: Hong Kong and Macau lead to the traditional text, a
  // bare `zh` to the simplified one, and a language without an edition to the first row.
  const languages = {
    'zh-CN': 'cuvs',
    'zh-hk': 'cuvt',
    'zh-Hant-MO': 'cuvt',
    zh: 'cuvs',
    'EN-gb': 'niv',
    'ko-KR': 'nkrv',
    fr: 'cuvs',
  }
  for (const [language, id] of Object.entries(languages)) expect(defaultBibleEdition(language).id).toBe(id)

  // Taken by position, so this relies on `cuvt` being the second row of the table.
  const cuvt = bibleEditions[1]!
  // A record without a stamp counts as the first edition. That edition's stamp is 6, so 5 belongs
  // to none.
  expect(scriptureVersionOf({})).toBe('cuvs')
  expect(scriptureVersionOf({ scriptureRevision: 5 })).toBeUndefined()
  expect(scriptureVersionOf({ scriptureRevision: cuvt.revision })).toBe('cuvt')
  expect(sameScriptureEdition({ bibleVersion: 'cuvt', scriptureRevision: cuvt.revision }, cuvt)).toBe(true)
  // The version's name is not enough: without the matching stamp the record may come from another
  // text.
  expect(sameScriptureEdition({ bibleVersion: 'cuvt' }, cuvt)).toBe(false)

  expect(scriptureEditionName('niv')).toEqual(['英文', 'WEB'])
  // An id that is not in the table is shown as it is, so old or foreign records still have a name.
  expect(scriptureEditionName('kjv')).toEqual(['kjv'])
})
