// What documents and their packages are called.

import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { cutText } from '../../../common/ui-actions.ts'

/** A package takes no longer title, so a longer document could not leave the library. */
const titleLimit = 80

/** The pattern tells what stands beside the name; it is the name that gives way. */
export function fitTitle(name: string, pattern = '{0}', nameLimit = titleLimit): string {
  const room = titleLimit - t(pattern, ['']).length
  return t(pattern, [cutText(name, Math.min(nameLimit, room))])
}

/**
 * Two documents of one name can't be told apart, and last week's would go on the wall: the new one says that it is, also
 * when only a later one than the first of that name is left.
 */
export function newTitle(title: string, decks: readonly DeckDetails[]): string {
  const marked = fitTitle(title, '{0}（新版导入）')
  // Where nothing more fits in, it stays the same.
  if (marked === title) return title
  const later = newTitle(marked, decks)
  return later !== marked || decks.some(deck => deck.title === title) ? later : title
}

/** A file name without what file systems refuse. */
export function packageName(title: string): string {
  const name = Array.from(title, character => (character < ' ' || '<>:"/\\|?*'.includes(character) ? '_' : character))
  return `${name.join('').replace(/[. ]+$/, '') || t('幻灯片')}.hxslides`
}
