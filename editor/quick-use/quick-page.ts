// What the one page of quick use is called, and whether there is anything on it.

import { t } from '../../common/i18n.ts'
import { cutText } from '../../common/ui-actions.ts'
import { readSlideBackgroundColor } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'

const nameLimit = 120

/** Nothing was written, placed or chosen on it. */
export function isEmptyPage(slide: Slide): boolean {
  const { title, body, image, media, elements, overlays, backgroundImage, backgroundVideo, theme } = slide
  return (
    !title.trim() &&
    !body.trim() &&
    !image &&
    !media &&
    !elements?.length &&
    !overlays?.length &&
    !backgroundImage &&
    !backgroundVideo &&
    !readSlideBackgroundColor(slide.backgroundColor) &&
    theme === 'night'
  )
}

export function quickPageName({ title, body }: Slide, deckTitle: string): string {
  const [firstLine = ''] = body.trim().split(/\r?\n/)
  return cutText(title.trim() || firstLine.trim() || deckTitle.trim() || t('临时页'), nameLimit)
}
