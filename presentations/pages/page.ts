// One page of a document in its frame, from the first picture through all its steps: a step exchanges canvas and
// hotspots, while film, moving background and timers go on.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { element, reducedMotion } from '../../common/ui-actions.ts'
import { slideRevealCount } from '../../slides/sermon-outline.ts'
import {
  type CanvasAnimation,
  createPictureCache,
  type PictureCache,
  playCanvasAnimation,
} from '../../slides/slide-animation.ts'
import { activeObjects, slidePageSize } from '../../slides/slide-geometry.ts'
import { hasSlideMotion, releaseSlideMotion, syncSlideMotion } from '../../slides/slide-motion.ts'
import { drawAuthoredSlide, resizeCanvas, type SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide, SteppedSlide } from '../../slides/types.ts'
import { takeAhead } from './ahead.ts'
import { renderSlideLinks } from './hotspots.ts'
import { createMediaPlace } from './media-place.ts'
import type { PresentationRenderOptions } from './options.ts'
import { drawPdfPage, getPdf } from './pdf.ts'
import { beginAsMorph, drawPicture, type Picture } from './picture.ts'
import { mediaAt } from './records.ts'
import { readPageMedia, readStoredPage } from './stored-page.ts'

const pdfSides = { preview: 960, screen: 1920 }
const widgetRefreshMs = 1000

export interface StagePage {
  readonly frame: HTMLElement
  state(): PresentationFrame
  /** What stands in the frame. */
  slide(): SteppedSlide | undefined
  /** Draws the state beside what stands. Nothing when a newer one was asked for meanwhile. */
  draw(
    state: PresentationFrame,
    options: PresentationRenderOptions,
    pageBefore?: SteppedSlide,
  ): Promise<Picture | undefined>
  /** Shows the picture in place of what stands. The frame must be in the document. */
  show(picture: Picture): void
  showMessage(text: string): void
  /** The picture stays; film and callbacks follow the newer state. */
  follow(state: PresentationFrame, options: PresentationRenderOptions): void
  /** Ends when nothing is missing in the picture any more, or after a moment. */
  complete(): Promise<void>
  /** Another page comes in its place: no clicks any more, and no sound. */
  retire(): void
  /** With `soundsOn` what sounds for the screens goes on out of sight. */
  release(soundsOn?: boolean): void
  /** Draws on what the page before has no more use for. */
  inherit(before: StagePage): void
  /** A canvas that nobody sees any more. */
  leaveCanvas(): SlideCanvas | undefined
}

const hasWidget = (slide: Slide): boolean => activeObjects(slide).some(({ widget }) => widget)

const copyPicture = (from: HTMLCanvasElement, to: HTMLCanvasElement): void => {
  resizeCanvas(to, from.width, from.height).drawImage(from, 0, 0)
}

/**
 * With a pixel of the canvas for each of the screen's, where the page fills the stage: small letters lose their strokes
 * when the browser makes a canvas smaller.
 */
function screenScale(stage: HTMLElement, slide: Slide): number {
  const page = slidePageSize(slide)
  // The stage of a preview is laid out as large as a screen, and shown smaller.
  const { width, height } = stage.getBoundingClientRect()
  return Math.min(width / page.width, height / page.height) * devicePixelRatio || 1
}

export function createStagePage(first: PresentationFrame, stage: HTMLElement): StagePage {
  const frame = element('div', 'presentation-frame')
  const media = createMediaPlace(frame)
  const createdAt = Date.now()
  let state = first
  let options: PresentationRenderOptions = {}
  let page: Slide | undefined
  let drawing: AbortController | undefined
  let shown: Picture | undefined
  /** The canvas before the one that stands, or of the page before: a new one takes longer than drawing a page. */
  let spare: SlideCanvas | undefined
  let playback: CanvasAnimation | undefined
  let refresh: ReturnType<typeof setInterval> | undefined
  /** Of a page that is drawn more than once, since decoding takes longer than all the rest. */
  let pictures: PictureCache | undefined
  let isMoving = false
  let isReleased = false
  const fitsStage = ({ slide, scale }: Picture) => !slide || scale === screenScale(stage, slide)
  /** A window often comes to its full size after its first page. */
  const resizes = new ResizeObserver(() => {
    if (shown && !fitsStage(shown)) void repaint()
  })

  /** When the page went on the screens: every window has it from the state, until somebody seeks in a film. */
  const startedAt = (): number => (mediaAt(page) ? undefined : state.mediaStartedAt) ?? createdAt

  async function drawSlide(canvas: SlideCanvas, next: PresentationFrame, playsElements: boolean): Promise<Picture> {
    const ahead = page || options.preview ? undefined : takeAhead(next)
    page ??= options.draftSlide ?? (await (ahead?.slide ?? readStoredPage(next)))
    if (!page) throw new Error(t('找不到这版幻灯片，请重新选择文档。'))
    if (hasWidget(page) || slideRevealCount(page) > 1) pictures ??= ahead?.pictures ?? createPictureCache()
    const picture = await drawPicture(canvas, page, next, {
      scale: screenScale(stage, page),
      isMoving: () => isMoving,
      startedAt: startedAt(),
      bitmap: (pictures ?? ahead?.pictures)?.bitmap,
      playsElements,
    })
    if (picture.animation) pictures ??= ahead?.pictures
    else if (!pictures) void ahead?.pictures.release()
    return picture
  }

  async function drawPdf(canvas: SlideCanvas, { deckId, page }: PresentationFrame, signal: AbortSignal) {
    canvas.toggleAttribute('data-slide-advance', true)
    const { width, height } = stage.getBoundingClientRect()
    // A large window shows a preview in more pixels than the least.
    const previewSide = Math.max(pdfSides.preview, Math.ceil(Math.max(width, height) * devicePixelRatio))
    const side = options.preview ? previewSide : pdfSides.screen
    await drawPdfPage(canvas, await getPdf(deckId), page, side, signal)
    return { canvas, scale: 1, isMoving: false }
  }

  async function draw(
    next: PresentationFrame,
    given: PresentationRenderOptions,
    pageBefore?: SteppedSlide,
  ): Promise<Picture | undefined> {
    const { preview, onAir, draftSlide, localPlayback } = given
    const isForward = !shown || (next.step ?? 1) > (state.step ?? 1)
    const isAlive = !preview || onAir === true || draftSlide !== undefined
    const playsElements = isForward && isAlive && !localPlayback && !reducedMotion().matches
    drawing?.abort()
    const own = new AbortController()
    drawing = own
    state = next
    options = { ...options, ...given }
    const isSlide = Boolean(next.revision || draftSlide)
    // What a PDF was drawn on lets no moving background through.
    const canvas = (isSlide && spare) || document.createElement('canvas')
    if (isSlide) spare = undefined
    try {
      const picture = isSlide ? await drawSlide(canvas, next, playsElements) : await drawPdf(canvas, next, own.signal)
      if (pageBefore) await beginAsMorph(picture, pageBefore)
      canvas.role = 'img'
      canvas.ariaLabel = `${next.title} · ${t('第 {0} 页', [next.page])}`
      if (!own.signal.aborted) return picture
      if (isSlide) spare ??= canvas
      return undefined
    } catch (error) {
      if (own.signal.aborted) return undefined
      throw error
    } finally {
      if (drawing === own) drawing = undefined
    }
  }

  function layHotspots({ canvas, slide }: Picture): void {
    const { navigate, activateTrigger, activateMedia, localPlayback, preview } = options
    const item = mediaAt(slide, state.mediaIndex)
    const waits = activateMedia && !localPlayback && item?.type === 'video' && item.clickToPlay
    renderSlideLinks(
      frame,
      canvas,
      slide,
      navigate && (target => options.navigate?.(state, target)),
      waits ? { media: item, play: () => options.activateMedia?.(state) } : undefined,
      activateTrigger && (id => options.activateTrigger?.(state, id)),
      preview,
    )
  }

  /** Until the film of a moving background has come, its picture stands on the canvas. */
  async function startMotion(): Promise<void> {
    if (!page || !hasSlideMotion(page)) return
    const { backgroundVideo } = await readPageMedia({ backgroundVideo: page.backgroundVideo })
    if (isReleased) return
    page = { ...page, backgroundVideo }
    syncSlideMotion(frame, page)
    const video = frame.querySelector('.slide-motion-video')
    await new Promise(resolve => video?.addEventListener('playing', resolve, { once: true }))
    if (isReleased) return
    isMoving = true
    await repaint()
  }

  /** Draws what stands once more, unless something newer is on its way. */
  async function repaint(): Promise<void> {
    const picture = shown
    if (!frame.isConnected) clearInterval(refresh)
    else if (picture?.slide && !drawing && !playback) await redraw(picture, picture.slide)
  }

  async function redraw(picture: Picture, drawn: SteppedSlide): Promise<void> {
    const buffer = spare ?? document.createElement('canvas')
    spare = undefined
    const slide = { ...drawn, widgetStartedAt: startedAt() }
    picture.scale = screenScale(stage, drawn)
    try {
      await drawAuthoredSlide(buffer, slide, picture.scale, { motion: isMoving, bitmap: pictures?.bitmap })
      if (shown === picture && !playback) copyPicture(buffer, picture.canvas)
    } finally {
      spare ??= buffer
    }
  }

  function play(picture: Picture): void {
    const { canvas, animation } = picture
    if (!animation) return
    const own = playCanvasAnimation(canvas, animation)
    playback = own
    const end = (isWhole: boolean) => {
      if (playback !== own) return
      playback = undefined
      // Links may have come with the objects.
      layHotspots(picture)
      media.follow(state, options)
      if (!isWhole || !fitsStage(picture)) void repaint()
    }
    own.completion.then(
      () => end(true),
      () => end(false),
    )
  }

  return {
    frame,
    state: () => state,
    slide: () => shown?.slide,
    draw,
    show(picture) {
      playback?.cancel()
      playback = undefined
      clearInterval(refresh)
      const before = shown
      shown = picture
      if (before) {
        before.canvas.replaceWith(picture.canvas)
        spare ??= before.canvas
      } else {
        frame.replaceChildren(picture.canvas)
        // The stage of a preview keeps its own size.
        for (const place of [frame, stage.parentElement]) if (place) resizes.observe(place)
      }
      if (!picture.slide) return
      media.show(picture, state, options)
      layHotspots(picture)
      media.follow(state, options)
      play(picture)
      if (!before) startMotion().catch(() => {})
      else if (picture.isMoving !== isMoving || !fitsStage(picture)) void repaint()
      if (media.isEmpty() && hasWidget(picture.slide)) refresh = setInterval(repaint, widgetRefreshMs)
    },
    showMessage(text) {
      media.release()
      releaseSlideMotion(frame)
      shown = undefined
      frame.textContent = text
    },
    follow(next, given) {
      state = next
      options = { ...options, ...given }
      media.follow(state, options)
    },
    complete: () => media.ready(options),
    retire() {
      frame.classList.add('presentation-transition-out')
      shown?.canvas.removeAttribute('data-slide-advance')
      if (options.preview) media.rest()
    },
    release(soundsOn) {
      isReleased = true
      resizes.disconnect()
      drawing?.abort()
      playback?.cancel()
      clearInterval(refresh)
      releaseSlideMotion(frame)
      media.release(soundsOn)
      void pictures?.release()
    },
    inherit(before) {
      spare ??= before.leaveCanvas()
    },
    leaveCanvas() {
      if (isReleased && shown?.slide) {
        spare ??= shown.canvas
        shown = undefined
      }
      const canvas = spare
      spare = undefined
      return canvas
    },
  }
}
