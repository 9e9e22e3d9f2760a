// The books of the installed edition where one is chosen, and how they are named there.

import { t } from '../../common/i18n.ts'
import { bookById, bookName } from '../../scripture/scripture.ts'
import type { BookContent, InsertState } from '../types.ts'

/** None while they load, or while songs are chosen. */
export const scriptureBooks = ({ insertLibrary }: InsertState): readonly BookContent[] =>
  insertLibrary?.kind === 'scripture' ? insertLibrary.books : []

export type Testament = BookContent['testament']

export const testaments = (): readonly (readonly [id: Testament, name: string])[] => [
  ['old', t('旧约')],
  ['new', t('新约')],
]

/** In the interface language, like the full name. */
export function shortBookName({ id, title }: BookContent): string {
  const book = bookById.get(id)
  return book ? bookName(book, true) : title
}
