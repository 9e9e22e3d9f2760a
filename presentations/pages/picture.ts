// The picture of a page at one step, and the animation that leads to it.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { bodyRevealCount, slideAtStep } from '../../slides/sermon-outline.ts'
import {
  animationDuration,
  animationTimeline,
  type CanvasPainter,
  elementAnimationFrame,
  type PictureDecoder,
} from '../../slides/slide-animation.ts'
import { drawAuthoredSlide, prepareSlideMorph, type SlideCanvas } from '../../slides/slide-objects.ts'
import type { Slide, SteppedSlide } from '../../slides/types.ts'

export interface Picture {
  canvas: SlideCanvas
  scale: number
  /** The page's moving background shows through. */
  isMoving: boolean
  /** Nothing for a page of a PDF file. */
  slide?: SteppedSlide
  /** The animation is the page's transition. */
  isMorph?: true
  /** Begins with what stands on the canvas. */
  animation?: { duration: number; paint: CanvasPainter }
}

export interface PictureOptions {
  scale: number
  /** The page's moving background plays behind the canvas; it may come while an animation runs. */
  isMoving(): boolean
  /** When the page went on the screens, in milliseconds since the epoch. */
  startedAt: number
  bitmap?: PictureDecoder
  playsElements: boolean
}

export async function drawPicture(
  canvas: SlideCanvas,
  page: Slide,
  { step = 1, activeAnimationTriggers }: PresentationFrame,
  { scale, isMoving, startedAt, bitmap, playsElements }: PictureOptions,
): Promise<Picture> {
  const slide = { ...slideAtStep(page, step, activeAnimationTriggers), widgetStartedAt: startedAt }
  const timeline = animationTimeline(page, bodyRevealCount(page))
  const duration = playsElements ? animationDuration(timeline, step) : 0
  const statesAt = (elapsed: number) => elementAnimationFrame(timeline, step, elapsed, activeAnimationTriggers)
  const drawnMoving = isMoving()
  await drawAuthoredSlide(canvas, slide, scale, {
    motion: drawnMoving,
    bitmap,
    animations: duration ? statesAt(0) : undefined,
  })
  // A page whose only animations wait for their object is left by other means.
  const advances = page.advanceOnClick !== false && (!timeline.triggered || timeline.steps > 1)
  canvas.toggleAttribute('data-slide-advance', advances)
  const picture: Picture = { canvas, scale, isMoving: drawnMoving, slide }
  if (!duration) return picture

  async function paint(buffer: SlideCanvas, elapsed: number, ownBitmap: PictureDecoder): Promise<void> {
    const options = { motion: isMoving(), bitmap: bitmap ?? ownBitmap, animations: statesAt(elapsed) }
    await drawAuthoredSlide(buffer, slide, scale, options)
    canvas.slideLinkRegions = buffer.slideLinkRegions
  }
  return { ...picture, animation: { duration, paint } }
}

/** Lets the picture begin as the page before and change into its own, where its transition says so and both can. */
export async function beginAsMorph(picture: Picture, before: SteppedSlide): Promise<void> {
  const { canvas, slide, scale, animation } = picture
  const transition = slide?.transition
  if (!slide || transition?.type !== 'morph' || animation) return
  const morph = await prepareSlideMorph(before, slide, canvas, scale).catch(() => undefined)
  if (!morph) return
  const { milliseconds } = transition
  await morph(canvas, 0, milliseconds)
  picture.isMorph = true
  picture.animation = {
    duration: milliseconds,
    paint: (buffer, elapsed, bitmap) => morph(buffer, elapsed, milliseconds, bitmap),
  }
}
