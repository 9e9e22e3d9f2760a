// The small pictures of pages: one for each page object, drawn when it can be seen. The rows of groups show them too.

import { $, copyDrawing, element } from '../../common/ui-actions.ts'
import { drawAuthoredSlide } from '../../slides/slide-objects.ts'
import type { Slide } from '../../slides/types.ts'
import { displayScale } from '../display-scale.ts'
import type { CanvasOperations, PageThumbnail } from '../types.ts'

/** For those that are drawn before they are shown. */
const hiddenScale = 0.3

const pixelsOf = (canvas: HTMLCanvasElement) => Math.round(1600 * displayScale(canvas, hiddenScale))

type ThumbnailOperations = Pick<
  CanvasOperations,
  'pageThumbnail' | 'watchThumbnail' | 'showGroupPreview' | 'forgetThumbnails' | 'invalidateStyleThumbnail'
>

export interface Thumbnails {
  operations: ThumbnailOperations
  /** Shows a finished drawing of the page in its thumbnail. */
  paint(thumbnail: PageThumbnail, drawing: HTMLCanvasElement): void
}

function paintGroupPreview(preview: HTMLCanvasElement, drawing: HTMLCanvasElement): void {
  copyDrawing(drawing, preview, pixelsOf(preview))
  preview.parentElement?.setAttribute('data-ready', '')
}

export function createThumbnails(): Thumbnails {
  const panel = $('#slide-editor')
  const thumbnails = new WeakMap<Slide, PageThumbnail>()
  /** By what is watched for them: their own canvas, and the cover of a group. */
  const byPlace = new WeakMap<Element, PageThumbnail>()
  const groupPreviews = new Map<Slide, HTMLCanvasElement>()

  const observer = new IntersectionObserver(
    entries => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue
        observer.unobserve(target)
        const thumbnail = byPlace.get(target)
        if (!thumbnail) continue
        const { canvas } = thumbnail
        if (target === canvas && canvas.width !== pixelsOf(canvas)) thumbnail.ready = false
        if (!thumbnail.ready && !thumbnail.loading) void draw(thumbnail)
      }
    },
    { root: panel },
  )

  function pageThumbnail(slide: Slide): PageThumbnail {
    let thumbnail = thumbnails.get(slide)
    if (!thumbnail) {
      const canvas = element('canvas', 'slide-page-thumbnail')
      Object.assign(canvas, { width: 240, height: 135, ariaHidden: 'true' })
      thumbnail = { slide, canvas, ready: false, loading: false, version: 0 }
      thumbnails.set(slide, thumbnail)
      byPlace.set(canvas, thumbnail)
    }
    thumbnail.canvas.style.aspectRatio = slide.aspectRatio === '4:3' ? '4 / 3' : '16 / 9'
    return thumbnail
  }

  /** The picture of a group may be hidden until it is ready, so the cover around it is watched. */
  const placesOf = ({ slide, canvas }: PageThumbnail) =>
    [canvas, groupPreviews.get(slide)?.parentElement].filter(place => !!place)

  function watch(places: readonly Element[]): void {
    for (const place of places) {
      // The observer tells of what it watches already only when that comes into view anew.
      observer.unobserve(place)
      observer.observe(place)
    }
  }

  /** What has left the editor is watched when it comes back. */
  const watchAgain = (thumbnail: PageThumbnail) => watch(placesOf(thumbnail).filter(({ isConnected }) => isConnected))

  function paint(thumbnail: PageThumbnail, drawing: HTMLCanvasElement): void {
    const { slide, canvas } = thumbnail
    copyDrawing(drawing, canvas, pixelsOf(canvas))
    thumbnail.ready = true
    const preview = groupPreviews.get(slide)
    if (preview) paintGroupPreview(preview, drawing)
  }

  async function draw(thumbnail: PageThumbnail): Promise<void> {
    const { slide, canvas, version } = thumbnail
    const isCurrent = () => !thumbnail.ready && thumbnail.version === version
    thumbnail.loading = true
    try {
      const drawing = element('canvas')
      await drawAuthoredSlide(drawing, { ...slide }, displayScale(canvas, hiddenScale))
      if (isCurrent()) paint(thumbnail, drawing)
    } catch {
      // A page that can't be drawn keeps the picture that it has.
    } finally {
      thumbnail.loading = false
    }
    if (!thumbnail.ready && thumbnail.version !== version && !panel.hidden) watchAgain(thumbnail)
  }

  return {
    paint,
    operations: {
      pageThumbnail,
      watchThumbnail(slide) {
        watch(placesOf(pageThumbnail(slide)))
      },
      showGroupPreview(slide, canvas) {
        const thumbnail = pageThumbnail(slide)
        groupPreviews.set(slide, canvas)
        const cover = canvas.parentElement
        if (cover) byPlace.set(cover, thumbnail)
        if (thumbnail.ready) paintGroupPreview(canvas, thumbnail.canvas)
        else watch(placesOf(thumbnail))
      },
      forgetThumbnails() {
        observer.disconnect()
        groupPreviews.clear()
      },
      invalidateStyleThumbnail(slide) {
        const thumbnail = thumbnails.get(slide)
        if (!thumbnail) return
        thumbnail.ready = false
        thumbnail.version += 1
        watchAgain(thumbnail)
      },
    },
  }
}
