// What documents and their packages are called.

import { t } from '../../../common/i18n.ts'
import { cutText } from '../../../common/ui-actions.ts'

/** A package takes no longer title, so a longer document could not leave the library. */
const titleLimit = 80

/** The pattern tells what stands beside the name; it is the name that gives way. */
export function fitTitle(name: string, pattern = '{0}', nameLimit = titleLimit): string {
  const room = titleLimit - t(pattern, ['']).length
  return t(pattern, [cutText(name, Math.min(nameLimit, room))])
}

/** A file name without what file systems refuse. */
export function packageName(title: string): string {
  const name = Array.from(title, character => (character < ' ' || '<>:"/\\|?*'.includes(character) ? '_' : character))
  return `${name.join('').replace(/[. ]+$/, '') || t('幻灯片')}.hxslides`
}
