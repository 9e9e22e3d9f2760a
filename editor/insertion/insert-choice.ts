// What the selection stands for: the passage or song that would be inserted, and the fields to choose another one with.

import { t } from '../../common/i18n.ts'
import type { RangeSelectField } from '../../common/widgets/range-selects.tsx'
import type { BookContent, InsertChoice, InsertSelection, InsertState, ScriptureChoice, SongChoice } from '../types.ts'

export type SelectionKey = keyof InsertSelection
/**
 * The caller makes the field, so this module needs neither the DOM nor the session; the tests pass
 * a plain stub.
 */
export type PickerField = (key: SelectionKey, label: string, options: RangeSelectField['options']) => RangeSelectField

const excerptVerses = 4

export const startingSelection = (): InsertSelection => ({
  book: 'JOH',
  chapter: 3,
  verse: 16,
  endChapter: 3,
  endVerse: 16,
  hymnBook: 'new',
  song: '',
})

/** What a new value leaves without meaning: the first valid one is taken instead. */
export function changeSelection(selection: InsertSelection, key: SelectionKey, value: string | number): void {
  // The value is taken as it comes; insertChoice later checks it against the library.
  Object.assign(selection, { [key]: value })
  // Must come before the next step, which copies the chapter into endChapter. For a new book both
  // end up undefined; for chapter 4 both become 4.
  if (key === 'book') selection.chapter = undefined
  if (key === 'book' || key === 'chapter') {
    Object.assign(selection, { verse: undefined, endChapter: selection.chapter, endVerse: undefined })
  }
  if (key === 'endChapter') selection.endVerse = undefined
  if (key === 'hymnBook') selection.song = undefined
}

/**
 * An undefined or unknown number gives the first entry, an empty list gives undefined.
 */
const numbered = <T extends { number: number }>(list: readonly T[], number: number | undefined): T | undefined =>
  list.find(each => each.number === number) ?? list[0]

const known = <T extends { id: string }>(list: readonly T[], id: string | undefined): T | undefined =>
  list.find(each => each.id === id) ?? list[0]

/**
 * Resolves the start from book down to verse, then the end among what lies at or after that start,
 * and writes the result back into the selection.
 */
function scriptureChoice(
  books: readonly BookContent[],
  selection: InsertSelection,
  pickerField: PickerField,
): ScriptureChoice | undefined {
  const book = known(books, selection.book)
  const chapter = book && numbered(book.chapters, selection.chapter)
  const verse = chapter && numbered(chapter.verses, selection.verse)
  // Without books, chapters or verses there is no passage, and the selection stays as it was.
  if (!verse) return undefined
  // Cutting off the earlier chapters keeps the end from lying before the start: with start chapter
  // 4 and end chapter 3, the lookup finds no 3 and takes the first left, 4.
  const endChapters = book.chapters.slice(book.chapters.indexOf(chapter))
  const endChapter = numbered(endChapters, selection.endChapter) ?? chapter
  const isOneChapter = endChapter === chapter
  // In the start chapter the end can be the start verse or a later one; in a later chapter it can
  // be any verse.
  const endVerses = isOneChapter ? chapter.verses.slice(chapter.verses.indexOf(verse)) : endChapter.verses
  const endVerse = numbered(endVerses, selection.endVerse) ?? verse
  // Has to happen before the fields are made, since the picker's fields read their values from
  // this same selection.
  Object.assign(selection, {
    book: book.id,
    chapter: chapter.number,
    verse: verse.number,
    endChapter: endChapter.number,
    endVerse: endVerse.number,
  })

  // Runs from the start of the first chapter to the end of the last; the slice below trims both
  // sides.
  const passage = endChapters
    .slice(0, endChapters.indexOf(endChapter) + 1)
    .flatMap(({ number, verses }) =>
      verses.map(each => ({ verse: each, line: `${number}:${each.label}  ${each.text}` })),
    )
  // Verses are compared as objects, not by number, because 3:2 and 4:2 share a number. The end
  // index is one past the last verse, so 3:18–4:2 gives 3:18, 3:19, 3:20, 4:1 and 4:2.
  const lines = passage
    .slice(
      passage.findIndex(each => each.verse === verse),
      passage.findIndex(each => each.verse === endVerse) + 1,
    )
    .map(({ line }) => line)
  const end = `${isOneChapter ? '' : `${endChapter.number}:`}${endVerse.number}`
  // One verse reads 3:16, a passage in one chapter 3:15–18, one over two chapters 3:18–4:2.
  const range = `${chapter.number}:${verse.number}${isOneChapter && endVerse === verse ? '' : `–${end}`}`
  const chapterOptions = (chapters: BookContent['chapters']) =>
    chapters.map(({ number }) => [number, t('第 {0} 章', [number])] as const)
  // The label is shown but the number is the value, so a merged verse appears as 16-17 and is
  // stored as 16.
  const verseOptions = (verses: typeof endVerses) =>
    verses.map(({ number, label }) => [number, t('第 {0} 节', [label])] as const)
  return {
    kind: 'scripture',
    query: `${book.id} ${range}`,
    title: `${book.title} ${range}`,
    pages: 1,
    verseCount: lines.length,
    excerpt: [...lines.slice(0, excerptVerses), ...(lines.length > excerptVerses ? ['…'] : [])].join('\n'),
    fields: [
      pickerField(
        'book',
        t('书卷'),
        books.map(({ id, title }) => [id, title]),
      ),
      pickerField('chapter', t('开始章'), chapterOptions(book.chapters)),
      pickerField('verse', t('开始节'), verseOptions(chapter.verses)),
      pickerField('endChapter', t('结束章'), chapterOptions(endChapters)),
      pickerField('endVerse', t('结束节'), verseOptions(endVerses)),
    ],
  }
}

function songLabel(kind: SongChoice['kind'], insertToCanvas: boolean): string {
  if (kind === 'score') return t('选择歌谱')
  return insertToCanvas ? t('诗歌') : t('选择诗歌歌词')
}

/** Nothing while there is nothing to choose from. Fills the gaps of the selection. */
export function insertChoice(state: InsertState, pickerField: PickerField): InsertChoice | undefined {
  const { insertLibrary, insertSelection, insertToCanvas } = state
  if (!insertLibrary) return undefined
  if (insertLibrary.kind === 'scripture') return scriptureChoice(insertLibrary.books, insertSelection, pickerField)
  const { kind, books } = insertLibrary
  const hymnal = known(books, insertSelection.hymnBook)
  // Songs are narrowed to the hymnal first, so a song id from another hymnal counts as unknown and
  // the first song here is taken.
  const songs = insertLibrary.songs.filter(({ bookId }) => bookId === hymnal?.id)
  const song = known(songs, insertSelection.song)
  // A hymnal without songs ends here too, before anything is written to the selection.
  if (!hymnal || !song) return undefined
  Object.assign(insertSelection, { hymnBook: hymnal.id, song: song.id })
  return {
    kind,
    query: { songId: song.id },
    title: `${hymnal.title} · ${song.title}`,
    pages: song.pages,
    fields: [
      pickerField(
        'hymnBook',
        t('诗集'),
        books.map(({ id, title }) => [id, title]),
      ),
      pickerField(
        'song',
        songLabel(kind, insertToCanvas),
        songs.map(({ id, title }) => [id, title]),
      ),
    ],
  }
}
