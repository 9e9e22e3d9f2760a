// What documents and their packages are called.

import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { cutText } from '../../../common/ui-actions.ts'

/** A package takes no longer title, so a longer document could not leave the library. */
const titleLimit = 80

/**
 * The pattern tells what stands beside the name; it is the name that gives way. A Mac has file names in split letters,
 * which look the same and are others.
 */
export function fitTitle(name: string, pattern = '{0}', nameLimit = titleLimit): string {
  const room = titleLimit - t(pattern, ['']).length
  return t(pattern, [cutText(name.normalize(), Math.min(nameLimit, room))])
}

/** Later ones are numbered, so that their name keeps its room. */
function markedTitle(name: string, count: number): string {
  return fitTitle(name, count > 1 ? t('{0}（新版导入）{1}', ['{0}', count]) : count ? '{0}（新版导入）' : '{0}')
}

/**
 * How many of its name had come before a document. Earlier versions of the program have repeated the mark, and people
 * write a date behind it.
 */
function readTitle(title: string): { name: string; count: number } {
  const mark = t('{0}（新版导入）', [''])
  const place = title.lastIndexOf(mark)
  const number = title.slice(place + mark.length)
  if (place < 1 || !/^( ?\d{1,3})?$/.test(number)) return { name: title, count: 0 }
  const { name, count } = readTitle(title.slice(0, place))
  return { name, count: count + Number(number || 1) }
}

/**
 * Two documents of one name can't be told apart, and last week's would go on the wall: the new one says that it is, also
 * when only a later one than the first of that name is left.
 */
export function newTitle(title: string, decks: readonly DeckDetails[]): string {
  const { name, count } = readTitle(title)
  const counts = decks.flatMap(deck => {
    const other = readTitle(deck.title)
    return markedTitle(other.name, other.count) === markedTitle(name, other.count) ? other.count : []
  })
  const newest = Math.max(-1, ...counts)
  return newest < count ? title : markedTitle(name, newest + 1)
}

/** A file name without what file systems refuse. */
export function packageName(title: string): string {
  const name = Array.from(title, character => (character < ' ' || '<>:"/\\|?*'.includes(character) ? '_' : character))
  return `${name.join('').replace(/[. ]+$/, '') || t('幻灯片')}.hxslides`
}
