// The line that names and shows the background of the page.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { backgroundUrl } from '../../slides/slide-background-catalog.ts'
import { readSlideBackgroundColor, solidSlideTone, themeNames } from '../../slides/slide-style.ts'
import type { Slide } from '../../slides/types.ts'
import { galleryPicture } from './gallery.ts'
import { motionTitle } from './motion.ts'

/**
 * These two belong together: the address is that of this very Blob, and at most one is held at a
 * time.
 */
let backgroundPreviewBlob: Blob | undefined
let backgroundPreviewUrl: string | undefined

/** The temporary address of the picture in the summary; without a picture the last one is released. */
export function backgroundPreviewSource(blob?: Blob): string | undefined {
  // Compared by identity, so repeated syncs of the same picture keep one address and the image
  // does not load again.
  if (blob === backgroundPreviewBlob) return backgroundPreviewUrl
  // An address answered earlier stops working here, so callers should ask anew instead of keeping
  // it.
  if (backgroundPreviewUrl) URL.revokeObjectURL(backgroundPreviewUrl)
  backgroundPreviewBlob = blob
  backgroundPreviewUrl = blob && URL.createObjectURL(blob)
  return backgroundPreviewUrl
}

/**
 * For a picture the gallery title comes first, then the catalogue title of a moving background,
 * then the stored name, then the word for a custom one. Without a picture a colour of the page's
 * own goes before its theme.
 */
function nameOf(slide: Slide): string {
  const { backgroundImage, backgroundMotionId, backgroundName, theme } = slide
  if (backgroundImage) {
    const title = galleryPicture(slide)?.title ?? motionTitle(backgroundMotionId)
    return title ? t(title) : backgroundName || t('自定义')
  }
  const backgroundColor = readSlideBackgroundColor(slide.backgroundColor)
  if (backgroundColor) return `${t('自定义颜色')} · ${backgroundColor.toUpperCase()}`
  return t(themeNames[theme] ?? '内置背景')
}

export function syncSummary(slide: Slide): void {
  const picture = $<HTMLImageElement>('#slide-background-current-image')
  const color = $('#slide-background-current-color')
  const name = $('#slide-background-file-name')
  const shipped = galleryPicture(slide)
  const { backgroundImage } = slide
  // A gallery picture has an address already. Passing undefined for it releases the address of an
  // own picture shown before.
  const own = backgroundPreviewSource(!shipped && backgroundImage instanceof Blob ? backgroundImage : undefined)
  const source = shipped ? backgroundUrl(shipped) : own
  // Without a source the old address stays on the image, which is hidden below.
  if (source && picture.src !== source) picture.src = source
  // The ready-made shadings show over it.
  $('#slide-background-gradient').style.setProperty('--slide-picture', source ? `url("${source}")` : 'none')
  picture.hidden = !source
  // The colour field takes the place of the picture, so one of the two shows.
  color.hidden = source !== undefined
  color.style.backgroundColor = solidSlideTone(slide).background
  name.textContent = name.title = nameOf(slide)
}
