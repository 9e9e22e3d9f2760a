// The morph between two imported pages: objects that both pages name alike move from one place to the other while
// the rest cross-fades.
import type { PictureDecoder } from '../slide-animation.ts'
import { activeObjects, slidePageSize } from '../slide-geometry.ts'
import type { SlideObject, SteppedSlide, TextStyle } from '../types.ts'
import { resizeCanvas } from './context.ts'
import { drawAuthoredSlide } from './page.ts'
import { drawObjects } from './painter.ts'

const morphMark = '!!'
const movingFields = ['x', 'y', 'width', 'height', 'rotation', 'cornerRadius', 'opacity', 'strokeWidth'] as const

type ObjectPair = readonly [before: SlideObject, after: SlideObject]

/** Draws a moment of the morph; the decoder spares reading the pictures of moving objects for every frame. */
export type MorphPainter = (
  buffer: HTMLCanvasElement,
  elapsed: number,
  duration: number,
  bitmap?: PictureDecoder,
) => Promise<void>

function looksAlike(one: SlideObject, other: SlideObject): boolean {
  return (
    one.kind === other.kind &&
    (one.kind === 'shape' || one.kind === 'text') &&
    one.shape === other.shape &&
    (one.text ?? '') === (other.text ?? '') &&
    one.fill === other.fill &&
    one.stroke === other.stroke
  )
}

/** An object moves when exactly one of each page has its name. */
function pairObjects(before: SteppedSlide, after: SteppedSlide): ObjectPair[] {
  const candidates = (slide: SteppedSlide) =>
    Map.groupBy(
      activeObjects(slide).filter(({ hidden, name }) => !hidden && name?.startsWith(morphMark)),
      object => object.name,
    )
  const earlier = candidates(before)
  return [...candidates(after)].flatMap(([name, [last, ...otherLast]]) => {
    const [first, ...otherFirst] = earlier.get(name) ?? []
    const isOnePair = first && last && otherFirst.length === 0 && otherLast.length === 0
    return isOnePair && looksAlike(first, last) ? [[first, last] as const] : []
  })
}

function without(slide: SteppedSlide, objects: readonly SlideObject[]): SteppedSlide {
  const keep = (list: SlideObject[] | null | undefined) => list?.filter(object => !objects.includes(object))
  return { ...slide, elements: keep(slide.elements), overlays: keep(slide.overlays) }
}

const between = (from: unknown, to: number | undefined, share: number): number | undefined =>
  typeof from === 'number' && Number.isFinite(from) && to !== undefined && Number.isFinite(to)
    ? from + (to - from) * share
    : to

function styleBetween(from: TextStyle | undefined, to: TextStyle | undefined, share: number): TextStyle | undefined {
  return to && { ...to, size: between(from?.size, to.size, share) }
}

function objectBetween([from, to]: ObjectPair, share: number): SlideObject {
  const moved = { ...to, style: styleBetween(from.style, to.style, share) }
  for (const field of movingFields) {
    const value = between(from[field], to[field], share)
    if (value !== undefined) moved[field] = value
  }
  moved.paragraphs = to.paragraphs?.map((paragraph, index) => {
    const other = from.paragraphs?.[index]
    return {
      ...paragraph,
      style: styleBetween(other?.style, paragraph.style, share),
      runs: paragraph.runs.map((run, place) => ({
        ...run,
        style: styleBetween(other?.runs[place]?.style, run.style, share),
      })),
    }
  })
  return moved
}

const smoothStep = (progress: number): number => progress * progress * (3 - 2 * progress)

/** Nothing when the two pages can't morph. */
export async function prepareSlideMorph(
  before: SteppedSlide,
  after: SteppedSlide,
  canvas: HTMLCanvasElement,
  scale: number,
): Promise<MorphPainter | undefined> {
  const canMorph =
    [before, after].every(({ sourceMode, media }) => sourceMode === 'elements' && !media) &&
    slidePageSize(before).height === slidePageSize(after).height
  const pairs = canMorph ? pairObjects(before, after) : []
  if (pairs.length === 0) return undefined

  async function draw(slide: SteppedSlide): Promise<HTMLCanvasElement> {
    const page = document.createElement('canvas')
    await drawAuthoredSlide(page, slide, scale)
    return page
  }
  const [start, end, finished] = await Promise.all([
    draw(
      without(
        before,
        pairs.map(([first]) => first),
      ),
    ),
    draw(
      without(
        after,
        pairs.map(([, last]) => last),
      ),
    ),
    draw(after),
  ])

  return async (buffer, elapsed, duration, bitmap) => {
    const context = resizeCanvas(buffer, canvas.width, canvas.height)
    if (elapsed >= duration) {
      context.drawImage(finished, 0, 0)
      return
    }
    const share = smoothStep(elapsed / duration)
    context.drawImage(start, 0, 0)
    context.globalAlpha = share
    context.drawImage(end, 0, 0)
    context.globalAlpha = 1
    context.scale(scale, scale)
    context.animationBitmap = bitmap
    await drawObjects(
      context,
      pairs.map(pair => objectBetween(pair, share)),
    )
  }
}
