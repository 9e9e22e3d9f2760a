// The outlines of objects: boxes, ellipses, arrows and braces from their own measures, all others from path data
// in a square of 24 units.
import type { SlideObject } from '../types.ts'
import type { DrawingContext } from './context.ts'

const symbolSize = 24
const maxCornerRadius = 50
const defaultRoundCorner = 16

/** Shapes with an outline of their own here; what the catalog says of them serves its symbols only. */
export const existingGeometry: ReadonlySet<string | undefined> = new Set([
  'rect',
  'ellipse',
  'roundRect',
  'line',
  'chevron',
  'rightArrow',
  'leftArrow',
  'upArrow',
  'downArrow',
  'triangle',
  'diamond',
  'leftBrace',
  'rightBrace',
])

/** Parsed once for as long as the page lives: reading path data takes longer than drawing it. */
const shapePaths = new Map<string, Path2D>()

export function fittedPath(data: string, transform: DOMMatrix2DInit): Path2D {
  let parsed = shapePaths.get(data)
  if (!parsed) {
    parsed = new Path2D(data)
    shapePaths.set(data, parsed)
  }
  const path = new Path2D()
  path.addPath(parsed, transform)
  return path
}

export const stretchedPath = (data: string, { width, height }: Pick<SlideObject, 'width' | 'height'>): Path2D =>
  fittedPath(data, { a: width / symbolSize, d: height / symbolSize })

/** Only such outlines take rounded corners. */
export function hasRectangularPath({ pptxPath, shape = 'rect' }: Pick<SlideObject, 'pptxPath' | 'shape'>): boolean {
  return !pptxPath && (shape === 'rect' || shape === 'roundRect')
}

export const clampedCorner = (percent: number): number => Math.min(Math.max(percent, 0), maxCornerRadius)

/** In percent of the shorter side. */
export function rectangleCornerRadius({ cornerRadius, shape }: Pick<SlideObject, 'cornerRadius' | 'shape'>): number {
  return clampedCorner(cornerRadius ?? (shape === 'roundRect' ? defaultRoundCorner : 0))
}

/** Whether the outline is the bare box, which a canvas draws faster without a path. */
export function isPlainBox(element: SlideObject): boolean {
  return hasRectangularPath(element) ? rectangleCornerRadius(element) === 0 : !existingGeometry.has(element.shape)
}

export type Point = readonly [x: number, y: number]

export function traceLine(ctx: CanvasPath, [first, ...others]: readonly Point[]): void {
  ctx.moveTo(...first!)
  for (const point of others) ctx.lineTo(...point)
}

function tracePolygon(ctx: CanvasPath, points: readonly Point[]): void {
  traceLine(ctx, points)
  ctx.closePath()
}

function traceBrace(ctx: CanvasPath, { width, height, shape }: SlideObject): void {
  const across = (fraction: number) => (shape === 'leftBrace' ? 1 - fraction : fraction) * width
  const bend = Math.min(width, height / 8)
  const middle = height / 2
  ctx.moveTo(across(0), 0)
  ctx.quadraticCurveTo(across(0.5), 0, across(0.5), bend)
  ctx.lineTo(across(0.5), middle - bend)
  ctx.quadraticCurveTo(across(0.5), middle, across(1), middle)
  ctx.quadraticCurveTo(across(0.5), middle, across(0.5), middle + bend)
  ctx.lineTo(across(0.5), height - bend)
  ctx.quadraticCurveTo(across(0.5), height, across(0), height)
}

function traceArrow(ctx: CanvasPath, element: SlideObject): void {
  const { width, height, shape, arrowDepth = 0.5, arrowShaft = 0.5 } = element
  const isUpright = shape === 'upArrow' || shape === 'downArrow'
  const isReversed = shape === 'leftArrow' || shape === 'upArrow'
  const [length, breadth] = isUpright ? [height, width] : [width, height]
  const depth = Math.min(length, Math.min(width, height) * arrowDepth)
  if (shape === 'chevron') {
    tracePolygon(ctx, [
      [0, 0],
      [width - depth, 0],
      [width, height / 2],
      [width - depth, height],
      [0, height],
      [depth, height / 2],
    ])
    return
  }
  const shoulder = (breadth * (1 - arrowShaft)) / 2
  const neck = length - depth
  const outline: Point[] = [
    [0, shoulder],
    [neck, shoulder],
    [neck, 0],
    [length, breadth / 2],
    [neck, breadth],
    [neck, breadth - shoulder],
    [0, breadth - shoulder],
  ]
  tracePolygon(
    ctx,
    outline.map(([distance, across]) => {
      const along = isReversed ? length - distance : distance
      return isUpright ? [across, along] : [along, across]
    }),
  )
}

/** Makes the object's outline the current path. */
export function path(ctx: DrawingContext, element: SlideObject): void {
  const { width, height, shape, lineHorizontal } = element
  ctx.beginPath()
  if (hasRectangularPath(element)) {
    const radius = (Math.min(width, height) * rectangleCornerRadius(element)) / 100
    if (radius > 0) ctx.roundRect(0, 0, width, height, radius)
    else ctx.rect(0, 0, width, height)
    return
  }
  switch (shape) {
    case 'ellipse':
      ctx.ellipse(width / 2, height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI)
      return
    case 'line':
      traceLine(ctx, lineEnds({ width, height, lineHorizontal }))
      return
    case 'leftBrace':
    case 'rightBrace':
      traceBrace(ctx, element)
      return
    case 'chevron':
    case 'rightArrow':
    case 'leftArrow':
    case 'upArrow':
    case 'downArrow':
      traceArrow(ctx, element)
      return
    case 'triangle':
      tracePolygon(ctx, [
        [width / 2, 0],
        [width, height],
        [0, height],
      ])
      return
    case 'diamond':
      tracePolygon(ctx, [
        [width / 2, 0],
        [width, height / 2],
        [width / 2, height],
        [0, height / 2],
      ])
      return
    default:
      ctx.rect(0, 0, width, height)
  }
}

/** The least that a box measures: a level or upright line has one too, and must not lean in it. */
const thinnestBox = 1

/** Where the line of a shape `line` starts and ends. */
export function lineEnds({
  width,
  height,
  lineHorizontal,
}: Pick<SlideObject, 'width' | 'height' | 'lineHorizontal'>): [start: Point, end: Point] {
  if (lineHorizontal || height <= thinnestBox) {
    return [
      [0, height / 2],
      [width, height / 2],
    ]
  }
  if (width <= thinnestBox) {
    return [
      [width / 2, 0],
      [width / 2, height],
    ]
  }
  return [
    [0, 0],
    [width, height],
  ]
}
