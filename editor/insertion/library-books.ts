// How the books of the installed edition are named where one is chosen.

import { t } from '../../common/i18n.ts'
import { bookById, bookName } from '../../scripture/scripture.ts'
import type { BookContent } from '../types.ts'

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
