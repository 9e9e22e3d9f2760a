// The small pictures of pages: one for each page object.

import { element } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { type CanvasOperations, later, type PageThumbnail } from '../types.ts'

type ThumbnailOperations = Pick<
  CanvasOperations,
  'pageThumbnail' | 'watchThumbnail' | 'showGroupPreview' | 'forgetThumbnails' | 'invalidateStyleThumbnail'
>

export function createThumbnails(): ThumbnailOperations {
  const thumbnails = new WeakMap<Slide, PageThumbnail>()

  function pageThumbnail(slide: Slide): PageThumbnail {
    let thumbnail = thumbnails.get(slide)
    if (!thumbnail) {
      const canvas = element('canvas', 'slide-page-thumbnail')
      Object.assign(canvas, { width: 240, height: 135, ariaHidden: 'true' })
      canvas.style.aspectRatio = slide.aspectRatio === '4:3' ? '4 / 3' : '16 / 9'
      thumbnail = { slide, canvas, ready: false, loading: false, version: 0 }
      thumbnails.set(slide, thumbnail)
    }
    return thumbnail
  }

  return {
    pageThumbnail,
    watchThumbnail: later,
    showGroupPreview: later,
    forgetThumbnails: later,
    invalidateStyleThumbnail: later,
  }
}
