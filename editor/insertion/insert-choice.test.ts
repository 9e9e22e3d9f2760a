/*
 * Checks how a partial or outdated selection is resolved into a passage or a song, using two small
 * libraries built here. The cases go through choose, which lays some overrides over the starting
 * selection, John 3:16, and hands back the resolved choice together with the selection object that
 * insertChoice has filled in place. The later tests change that filled object with changeSelection
 * and resolve it again, as the picker does when a field changes.
 */
import { expect, test } from 'vitest'
import type { ContentLibrary, InsertSelection, InsertState } from '../types.ts'
import {
  changeSelection,
  insertChoice,
  type PickerField,
  type SelectionKey,
  startingSelection,
} from './insert-choice.ts'

const verses = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ number: index + 1, label: `${index + 1}`, text: `经文${index + 1}` }))
const book = { bibleVersion: 'cuv', testament: 'new' } as const
/**
 * John 3 has 1 to 15, a merged verse 16 labelled 16-17, then 18 to 20. There is no verse 17, so
 * 3:15–18 counts three verses.
 */
const scripture: ContentLibrary = {
  kind: 'scripture',
  books: [
    { ...book, id: 'LUK', title: '路加福音', chapters: [{ number: 1, verses: verses(5) }] },
    {
      ...book,
      id: 'JOH',
      title: '约翰福音',
      chapters: [
        {
          number: 3,
          verses: [...verses(15), { number: 16, label: '16-17', text: '神爱世人' }, ...verses(20).slice(17)],
        },
        { number: 4, verses: verses(8) },
      ],
    },
  ],
}
const songs: ContentLibrary = {
  kind: 'lyrics',
  books: [
    { id: 'old', title: '旧诗集' },
    { id: 'new', title: '新诗集' },
  ],
  songs: [
    { id: 'a', bookId: 'old', title: '晨光', pages: 1 },
    { id: 'b', bookId: 'new', title: '活水', pages: 3 },
  ],
}

const pickerField: PickerField = (key, label, options) => ({ id: key, label, options, value: '', onChange() {} })

function choose(insertLibrary: ContentLibrary, selection: Partial<InsertSelection>) {
  const insertSelection = { ...startingSelection(), ...selection }
  const state: InsertState = { insertLibrary, insertSelection, insertToCanvas: false }
  return { choice: insertChoice(state, pickerField), selection: insertSelection }
}

// What can't be found falls back step by step: GEN gives way to the first book, Luke, whose only
// chapter is 1, and there verse 16 becomes 1. An end before the start collapses to the start.
test.each<[string, Partial<InsertSelection>, string, number]>([
  ['one verse', {}, 'JOH 3:16', 1],
  ['a passage in one chapter', { verse: 15, endVerse: 18 }, 'JOH 3:15–18', 3],
  ['a passage over two chapters', { verse: 18, endChapter: 4, endVerse: 2 }, 'JOH 3:18–4:2', 5],
  ['an end before the start', { verse: 18, endVerse: 16 }, 'JOH 3:18', 1],
  ['an end chapter before the start', { chapter: 4, verse: 2, endChapter: 3 }, 'JOH 4:2', 1],
  ['a book that is not installed', { book: 'GEN' }, 'LUK 1:1', 1],
])('%s', (_, selected, query, verseCount) => {
  expect(choose(scripture, selected).choice).toMatchObject({ query, verseCount, pages: 1 })
})

// 3:16 to 3:20 is exactly four verses because 17 is missing, so no ellipsis follows; starting at
// 15 makes five.
test('a long passage is read from its first four verses, by their labels', () => {
  const { choice } = choose(scripture, { endVerse: 20 })
  expect(choice).toMatchObject({
    title: '约翰福音 3:16–20',
    excerpt: '3:16-17  神爱世人\n3:18  经文18\n3:19  经文19\n3:20  经文20',
  })
  expect(choose(scripture, { verse: 15, endVerse: 20 }).choice).toMatchObject({
    excerpt: expect.stringMatching(/\n…$/),
  })
})

test.each<[SelectionKey, string | number, string]>([
  ['book', 'LUK', 'LUK 1:1'],
  ['chapter', 4, 'JOH 4:1'],
  ['endChapter', 4, 'JOH 3:16–4:1'],
])('another %s is read from its beginning', (key, value, query) => {
  const { selection } = choose(scripture, {})
  changeSelection(selection, key, value)
  expect(choose(scripture, selection).choice?.query).toBe(query)
})

test('a song that is gone gives way to the first one of its hymnal', () => {
  const { choice, selection } = choose(songs, { song: 'gone' })
  expect(choice).toMatchObject({ query: { songId: 'b' }, title: '新诗集 · 活水', pages: 3 })
  changeSelection(selection, 'hymnBook', 'old')
  expect(choose(songs, selection).choice?.query).toEqual({ songId: 'a' })
  expect(choose({ ...songs, songs: [] }, {}).choice).toBeUndefined()
})
