// What a page is called in lists, and which group it counts to.

import { t } from '../../common/i18n.ts'
import type { Slide } from '../../slides/types.ts'

/** Empty for a page without a group. */
export const groupOf = ({ groupId = '' }: Slide): string => groupId

export function pageLabel({ title, sourcePage }: Slide, position: number): string {
  const name = title.trim() || (sourcePage ? t('原稿第 {0} 页', [sourcePage]) : t('未命名页'))
  return `${position + 1} · ${name}`
}
