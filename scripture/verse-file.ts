// Reads a scripture text file: one row for each verse, in the order of the canon.

import type { BibleEdition, Book, Verse } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { bookNameIn, books } from './book-table.ts'
import { normalizeText } from './reference-parser.ts'

export interface ParsedBible {
  /** Copies of the canon's books, each with this edition's verses. */
  books: Book[]
  /** All verses in file order; a verse's `index` is its position here. */
  verses: Verse[]
}

/** The verse as it is shown. Chinese texts carry spaces and brackets that only their editors need. */
export function formatVerseText(text: string, language = 'zh-CN'): string {
  return language.startsWith('zh') ? text.replace(/[\s[\]［］]+/g, '') : text.trim()
}

const rowForm = /^([A-Z0-9]+) ([0-9]+):([0-9]+)(?:-([0-9]+))? (.+)$/

const formatError = () => new Error(t('经文数据格式有误'))

type EditionMarks = Partial<Pick<BibleEdition, 'id' | 'language' | 'revision'>>

export function parseBible(source: string, options: EditionMarks = {}): ParsedBible {
  const { id: bibleVersion = 'cuvs', language = 'zh-CN', revision: scriptureRevision = 6 } = options
  const parsed = books.map((book, position) => ({
    book: { ...book, chapters: new Map<number, Verse[]>() },
    bookName: bookNameIn(language, book),
    position,
  }))
  const byId = new Map(parsed.map(entry => [entry.book.id, entry]))
  const verses: Verse[] = []
  let lastPosition = 0
  let lastChapter = 0
  let lastNumber = 0

  for (const line of source
    .replace(/^\ufeff/, '')
    .trim()
    .split(/\r?\n/)) {
    const [, id = '', chapterText, numberText, endText, text = ''] = rowForm.exec(line) ?? []
    const entry = byId.get(id)
    if (!entry) throw formatError()
    const { book, bookName, position } = entry
    const chapter = Number(chapterText)
    const number = Number(numberText)
    const endNumber = endText === undefined ? number : Number(endText)
    const isSameBook = position === lastPosition
    const isSameChapter = isSameBook && chapter === lastChapter
    const goesBack =
      position < lastPosition || (isSameBook && chapter < lastChapter) || (isSameChapter && number <= lastNumber)
    if (chapter < 1 || number < 1 || endNumber < number || goesBack) throw formatError()
    lastPosition = position
    lastChapter = chapter
    lastNumber = endNumber

    const shown = formatVerseText(text, language)
    const verse: Verse = {
      id,
      chapter,
      number,
      text: shown,
      index: verses.length,
      key: normalizeText(shown),
      bibleVersion,
      scriptureRevision,
      bookName,
      language,
    }
    if (endText !== undefined) verse.endNumber = endNumber
    const chapterVerses = book.chapters.get(chapter)
    if (chapterVerses) chapterVerses.push(verse)
    else book.chapters.set(chapter, [verse])
    verses.push(verse)
  }
  if (parsed.some(({ book }) => book.chapters.size === 0)) throw new Error(t('经文数据不完整'))
  return { books: parsed.map(({ book }) => book), verses }
}
