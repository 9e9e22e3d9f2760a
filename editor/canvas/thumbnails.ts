// The small pictures of pages: one for each page object, drawn when it can be seen. The rows of groups show them too.

import { $, atFirstSight, copyDrawing, element } from '../../common/ui-actions.ts'
import { drawAuthoredSlide } from '../../slides/slide-objects.ts'
import type { Slide } from '../../slides/types.ts'
import { displayScale } from '../display-scale.ts'
import type { PageThumbnail } from '../types.ts'

/** For those that are drawn before they are shown. */
const hiddenScale = 0.3

const pixelsOf = (canvas: HTMLCanvasElement) => Math.round(1600 * displayScale(canvas, hiddenScale))

function paintGroupPreview(preview: HTMLCanvasElement, drawing: HTMLCanvasElement): void {
  copyDrawing(drawing, preview, pixelsOf(preview))
  preview.parentElement?.setAttribute('data-ready', '')
}

const thumbnails = new WeakMap<Slide, PageThumbnail>()
/** By what is watched for them: their own canvas, and the cover of a group. */
const byPlace = new WeakMap<Element, PageThumbnail>()
const groupPreviews = new Map<Slide, HTMLCanvasElement>()
let observer: IntersectionObserver | undefined

function drawSeen(place: Element): void {
  const thumbnail = byPlace.get(place)
  if (!thumbnail) return
  const { canvas } = thumbnail
  if (place === canvas && canvas.width !== pixelsOf(canvas)) thumbnail.ready = false
  if (!thumbnail.ready && !thumbnail.loading) void draw(thumbnail)
}

export function pageThumbnail(slide: Slide): PageThumbnail {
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
  observer ??= atFirstSight(drawSeen, { root: $('#slide-editor') })
  for (const place of places) {
    // Observed anew, since the observer reports an element that stays in view only once.
    observer.unobserve(place)
    observer.observe(place)
  }
}

/** What has left the editor is watched when it comes back. */
const watchAgain = (thumbnail: PageThumbnail) => watch(placesOf(thumbnail).filter(({ isConnected }) => isConnected))

/** Shows a finished drawing of the page in its thumbnail. */
export function paintThumbnail(thumbnail: PageThumbnail, drawing: HTMLCanvasElement): void {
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
    if (isCurrent()) paintThumbnail(thumbnail, drawing)
  } catch {
    // A page that can't be drawn keeps the picture that it has.
  } finally {
    thumbnail.loading = false
  }
  if (!thumbnail.ready && thumbnail.version !== version && !$('#slide-editor').hidden) watchAgain(thumbnail)
}

/** Draws the page's thumbnail once it can be seen, if it is out of date. */
export function watchThumbnail(slide: Slide): void {
  watch(placesOf(pageThumbnail(slide)))
}

/** The small picture of a group shows this page, its first. The element around it is marked `data-ready`. */
export function showGroupPreview(slide: Slide, canvas: HTMLCanvasElement): void {
  const thumbnail = pageThumbnail(slide)
  groupPreviews.set(slide, canvas)
  const cover = canvas.parentElement
  if (cover) byPlace.set(cover, thumbnail)
  if (thumbnail.ready) paintGroupPreview(canvas, thumbnail.canvas)
  else watch(placesOf(thumbnail))
}

/** The cards and group rows are about to be made anew. */
export function forgetThumbnails(): void {
  observer?.disconnect()
  groupPreviews.clear()
}

/** The page looks different now: its thumbnail is drawn again. For other pages than the current one. */
export function invalidateStyleThumbnail(slide: Slide): void {
  const thumbnail = thumbnails.get(slide)
  if (!thumbnail) return
  thumbnail.ready = false
  thumbnail.version += 1
  watchAgain(thumbnail)
}
