// Where an object stands on the page.
import type { Placement } from '../../slides/types.ts'
import { masterPlaceholder } from './placeholders.ts'
import { type ShapeLayer, type SlideReading, warn } from './reading.ts'
import { warnings } from './warnings.ts'
import { childOf, flagAttribute, numberAttribute } from './xml.ts'

export interface PptxPlacement extends Required<Omit<Placement, 'flipH'>> {
  pptxUnflipTextH?: true
  pptxUnflipTextV?: true
}

/** How far the axes may lean before it shows. */
const skewTolerance = 0.001

/** The frame of an `xfrm`, in EMU and degrees. */
export interface Frame {
  x: number
  y: number
  width: number
  height: number
  rotation: number
  flipH: boolean
  flipV: boolean
}

export function readFrame(transform: Element): Frame {
  const offset = childOf(transform, 'off')
  const extent = childOf(transform, 'ext')
  return {
    x: numberAttribute(offset, 'x'),
    y: numberAttribute(offset, 'y'),
    width: numberAttribute(extent, 'cx'),
    height: numberAttribute(extent, 'cy'),
    rotation: numberAttribute(transform, 'rot') / 60_000,
    flipH: flagAttribute(transform, 'flipH'),
    flipV: flagAttribute(transform, 'flipV'),
  }
}

/** Puts the origin into the middle of the frame, turned and mirrored like it. */
export const frameMatrix = (
  matrix: DOMMatrixReadOnly,
  { x, y, width, height, rotation, flipH, flipV }: Frame,
): DOMMatrix =>
  matrix
    .translate(x + width / 2, y + height / 2)
    .rotate(rotation)
    .scale(flipH ? -1 : 1, flipV ? -1 : 1)

/** A box of the given size around the matrix's origin. A mirrored one is half a turn and a flip from top to bottom. */
export function placementFromMatrix(
  reading: SlideReading,
  { a, b, c, d, e, f }: DOMMatrixReadOnly,
  boxWidth: number,
  boxHeight: number,
): PptxPlacement {
  const across = Math.hypot(a, b)
  const down = Math.hypot(c, d)
  if (Math.abs(a * c + b * d) / (across * down || 1) > skewTolerance) {
    warn(reading, warnings.skew)
  }
  const width = across * boxWidth
  const height = down * boxHeight
  return {
    x: e - width / 2,
    y: f - height / 2,
    width: Math.max(1, width),
    height: Math.max(1, height),
    // A mirrored zero would make it -180.
    rotation: (Math.atan2(b || 0, a) * 180) / Math.PI,
    flipV: a * d - b * c < 0,
  }
}

const ownTransform = (shape: Element | undefined) => childOf(shape, 'spPr', 'xfrm')

/** Nothing, with a warning, when neither the shape nor its placeholders say where it stands. */
export function pptxPlacement(
  reading: SlideReading,
  shape: Element,
  { matrix, isFlipped }: Pick<ShapeLayer, 'matrix' | 'isFlipped'>,
  placeholder?: Element,
): PptxPlacement | undefined {
  const transform =
    ownTransform(shape) ??
    childOf(shape, 'xfrm') ??
    ownTransform(placeholder) ??
    ownTransform(masterPlaceholder(placeholder ?? shape, reading.master?.root))
  if (!transform) {
    warn(reading, warnings.place)
    return undefined
  }
  const frame = readFrame(transform)
  if (frame.width < 0 || frame.height < 0) return undefined
  const placement = placementFromMatrix(reading, frameMatrix(matrix, frame), frame.width, frame.height)
  return childOf(shape, 'txBody') ? withReadableText(placement, isFlipped !== frame.flipH) : placement
}

/** Text is never shown mirrored, whatever its shape and the groups around do from left to right. */
export const withReadableText = (placement: PptxPlacement, isMirrored: boolean): PptxPlacement => ({
  ...placement,
  ...(isMirrored && { pptxUnflipTextH: true }),
  ...(isMirrored !== placement.flipV && { pptxUnflipTextV: true }),
})
