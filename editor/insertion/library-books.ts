// The books of the installed edition where one is chosen, and how they are named there.

import { t } from '../../common/i18n.ts'
import type { VerseDirectory } from '../../common/ui-actions.ts'
import { bookById, bookName } from '../../scripture/scripture.ts'
import type { BookContent, InsertState } from '../types.ts'

/** None while they load, or while songs are chosen. */
export const scriptureBooks = ({ insertLibrary }: InsertState): readonly BookContent[] =>
  insertLibrary?.kind === 'scripture' ? insertLibrary.books : []

/** In the interface language, like the full name. */
export function shortBookName({ id, title }: BookContent): string {
  const book = bookById.get(id)
  return book ? bookName(book, true) : title
}

export const verseDirectory =
  (state: InsertState): VerseDirectory =>
  (id, chapter) => {
    const books = scriptureBooks(state)
    const book = books.find(each => each.id === id)
    if (!book) {
      const choices = books.map(each => ({
        value: each.id,
        label: shortBookName(each),
        name: each.title,
        testament: each.testament,
      }))
      return { choices }
    }
    const verses = book.chapters.find(({ number }) => number === chapter)?.verses
    const choices = verses
      ? verses.map(({ number, label }) => ({ value: number, label, name: t('第 {0} 节', [label]) }))
      : book.chapters.map(({ number }) => ({ value: number, label: String(number), name: t('第 {0} 章', [number]) }))
    return { book: book.title, choices }
  }
