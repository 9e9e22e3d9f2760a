// The morph between two imported pages: objects that both pages name alike move from one place to the other while
// the rest cross-fades.
import type { PictureDecoder } from '../slide-animation.ts'
import { activeObjects, carriesText, slidePageSize } from '../slide-geometry.ts'
import type { SlideObject, SteppedSlide, TextStyle } from '../types.ts'
import { resizeCanvas } from './context.ts'
import { drawAuthoredSlide } from './page.ts'
import { drawObjects } from './painter.ts'

/**
 * Pairs the marked objects of two pages once, then paints any moment between them. Three still
 * pages are drawn beforehand: the earlier and the later one without their moving objects, and the
 * later one whole. Each frame lays the second still over the first, draws the pairs at their
 * places in between on top, and ends with the whole page. The returned painter keeps the stills
 * and the pairs, so a frame redraws only what moves.
 */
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

/**
 * Text, fill, stroke and shape come from the later object at once, so a difference in them would
 * jump in the first frame instead of blending.
 */
function looksAlike(one: SlideObject, other: SlideObject): boolean {
  return (
    one.kind === other.kind &&
    carriesText(one) &&
    one.shape === other.shape &&
    (one.text ?? '') === (other.text ?? '') &&
    one.fill === other.fill &&
    one.stroke === other.stroke
  )
}

/** An object moves when it alone has its name, and on the earlier page one of its kind has that name. */
function pairObjects(before: SteppedSlide, after: SteppedSlide): ObjectPair[] {
  const candidates = (slide: SteppedSlide) =>
    activeObjects(slide).filter(({ hidden, name }) => !hidden && name?.startsWith(morphMark))
  const earlier = candidates(before)
  const later = Map.groupBy(candidates(after), object => object.name)
  // A group has at least one object, so `last` exists. Namesakes of any kind on the later page
  // prevent a pair, but on the earlier page only those of the same kind do.
  return [...later].flatMap(([name, [last, ...namesakes]]) => {
    const [first, ...others] = earlier.filter(object => object.name === name && object.kind === last!.kind)
    const isOnePair = first && namesakes.length === 0 && others.length === 0
    return isOnePair && looksAlike(first, last!) ? [[first, last!] as const] : []
  })
}

/**
 * Compares by identity, so `objects` must be the very ones in the lists of the slide. The slide
 * itself stays as it is.
 */
function without(slide: SteppedSlide, objects: readonly SlideObject[]): SteppedSlide {
  const keep = (list: SlideObject[] | null | undefined) => list?.filter(object => !objects.includes(object))
  return { ...slide, elements: keep(slide.elements), overlays: keep(slide.overlays) }
}

/**
 * From 100 to 300 at a share of 0.25 this gives 150. Without a usable start the later value holds
 * from the beginning.
 */
const between = (from: unknown, to: number | undefined, share: number): number | undefined =>
  typeof from === 'number' && Number.isFinite(from) && to !== undefined && Number.isFinite(to)
    ? from + (to - from) * share
    : to

/** A style without a size stays so: an empty one would hide that of its object. */
function styleBetween(from: TextStyle | undefined, to: TextStyle | undefined, share: number): TextStyle | undefined {
  const size = between(from?.size, to?.size, share)
  return size === undefined ? to : { ...to, size }
}

/** What objects have that don't say it. */
const defaults: Partial<SlideObject> = { rotation: 0, opacity: 1 }

function objectBetween([from, to]: ObjectPair, share: number): SlideObject {
  // A copy, because the later object serves again for the next frame and for its own page.
  const moved = { ...to, style: styleBetween(from.style, to.style, share) }
  for (const field of movingFields) {
    // An opacity of 0.4 that becomes a missing one counts as going to 1, and is 0.7 halfway.
    const value = between(from[field] ?? defaults[field], to[field] ?? defaults[field], share)
    if (value !== undefined) moved[field] = value
  }
  // Paragraphs and runs are matched by their place; one without a counterpart has its later size
  // throughout.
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

/**
 * Slow at both ends: 0.25 becomes about 0.16, while 0.5 stays 0.5.
 */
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
    // This also catches a duration of 0, which would otherwise divide by zero below.
    if (elapsed >= duration) {
      context.drawImage(finished, 0, 0)
      return
    }
    const share = smoothStep(elapsed / duration)
    // The earlier page stays opaque beneath the later one; if both were faint, the empty buffer
    // would show through halfway.
    context.drawImage(start, 0, 0)
    context.globalAlpha = share
    context.drawImage(end, 0, 0)
    // Otherwise the moving objects would fade in with the later page.
    context.globalAlpha = 1
    const { animationBitmap } = context
    context.animationBitmap = bitmap
    context.save()
    // The stills are already in canvas pixels, but objects measure in page units, so the scale is
    // set only now.
    context.scale(scale, scale)
    try {
      await drawObjects(
        context,
        pairs.map(pair => objectBetween(pair, share)),
      )
    } finally {
      // Even when drawing fails, the context gets back its transform and its former decoder.
      context.restore()
      context.animationBitmap = animationBitmap
    }
  }
}
