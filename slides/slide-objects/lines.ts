// Lines: their dashes, the marks at their ends, and the rules of tables.
import type { CatalogItem } from '../slide-shapes.ts'
import type { ConnectorEnd, SlideObject } from '../types.ts'
import { type DrawingContext, drawApart } from './context.ts'
import { lineEnds, type Point, traceLine } from './outlines.ts'

/** The dashes of a stroke of that width. */
export function linePattern(
  { borderPattern, dashed }: Pick<SlideObject, 'borderPattern' | 'dashed'>,
  weight: number,
): number[] {
  if (borderPattern === 'dotted') return [weight, weight * 2]
  return dashed || borderPattern === 'dashed' ? [weight * 4, weight * 3] : []
}

interface LineOutline {
  /** To be stroked. */
  outline: Path2D
  /** To be filled with the colour of the line. */
  head?: Path2D
}

/** The outline of a catalog line that ends in a mark. */
export function lineWithEnds(
  { width, height, strokeWidth = 0 }: SlideObject,
  { end, double: isDouble }: Pick<CatalogItem, 'end' | 'double'>,
): LineOutline {
  const y = height / 2
  const size = Math.min(width / 3, Math.max(2.5 * strokeWidth, height / 4))
  const halfBreadth = size * 0.65
  const outline = new Path2D()
  const tip = (path: Path2D, at: number, back: number) =>
    traceLine(path, [
      [back, y - halfBreadth],
      [at, y],
      [back, y + halfBreadth],
    ])
  const lineTo = (x: number) =>
    traceLine(outline, [
      [0, y],
      [x, y],
    ])

  if (end === 'dot') {
    lineTo(width - size / 2)
    const head = new Path2D()
    head.arc(width - size / 2, y, size / 2, 0, 2 * Math.PI)
    return { outline, head }
  }
  let head: Path2D | undefined
  if (end === 'triangle') {
    lineTo(width - size)
    head = new Path2D()
    tip(head, width, width - size)
    head.closePath()
  } else {
    lineTo(width)
    tip(outline, width, width - size)
  }
  if (isDouble) tip(outline, 0, size)
  return { outline, head }
}

type ShownEnd = Exclude<ConnectorEnd, 'none'>
/** How far an end reaches back behind its two corners, as a multiple of its length. */
const endNotches: Partial<Record<ShownEnd, number>> = { stealth: 0.73, diamond: 1.6 }
const shownEnds: readonly unknown[] = ['triangle', 'arrow', 'stealth', 'diamond', 'oval'] satisfies ShownEnd[]
const isShownEnd = (end: unknown): end is ShownEnd => shownEnds.includes(end)

/** Draws one end at the origin, with the line lying on the negative x axis. */
function drawEnd(ctx: DrawingContext, end: ShownEnd, length: number): void {
  ctx.beginPath()
  if (end === 'oval') {
    ctx.ellipse(-length / 2, 0, length / 2, length * 0.35, 0, 0, 2 * Math.PI)
    ctx.fill()
    return
  }
  const halfBreadth = length * 0.38
  traceLine(ctx, [
    [-length, -halfBreadth],
    [0, 0],
    [-length, halfBreadth],
  ])
  if (end === 'arrow') {
    ctx.stroke()
    return
  }
  const notch = endNotches[end]
  if (notch) ctx.lineTo(-length * notch, 0)
  ctx.closePath()
  ctx.fill()
}

interface Connector {
  start: Point
  end: Point
  angle: number
  /** Of each of its ends, along the line. */
  endLength: number
}

function measureConnector(element: SlideObject): Connector {
  const [start, end] = lineEnds(element)
  const [dx, dy] = [end[0] - start[0], end[1] - start[1]]
  const endLength = Math.min(Math.hypot(dx, dy) / 3, Math.max(7, 4 * (element.strokeWidth ?? 0)))
  return { start, end, angle: Math.atan2(dy, dx), endLength }
}

/** Where the line stops inside a filled end, as a multiple of its length: further on it would blunt the tip. */
const lineStops: Partial<Record<ShownEnd, number>> = { triangle: 0.95, stealth: 0.73, diamond: 1.4, oval: 0.95 }

export function traceConnector(ctx: DrawingContext, element: SlideObject): void {
  const { start, end, angle, endLength } = measureConnector(element)
  const inset = (kind: unknown) => (isShownEnd(kind) ? (lineStops[kind] ?? 0) * endLength : 0)
  const along = ([x, y]: Point, distance: number): Point => [
    x + Math.cos(angle) * distance,
    y + Math.sin(angle) * distance,
  ]
  const [first, last] = element.connectorEnds ?? []
  ctx.beginPath()
  traceLine(ctx, [along(start, inset(first)), along(end, -inset(last))])
}

/** The ends of an imported connector, in the stroke that is set. */
export function drawConnectorEnds(ctx: DrawingContext, element: SlideObject): void {
  const { start, end, angle, endLength } = measureConnector(element)
  for (const [index, kind] of (element.connectorEnds ?? []).slice(0, 2).entries()) {
    if (!isShownEnd(kind)) continue
    drawApart(ctx, () => {
      ctx.translate(...(index === 0 ? start : end))
      ctx.rotate(index === 0 ? angle + Math.PI : angle)
      ctx.setLineDash([])
      ctx.fillStyle = ctx.strokeStyle
      drawEnd(ctx, kind, endLength)
    })
  }
}

const straight = 0.000001

/** A rule of a table on whole device pixels, so that all of them look alike; `path` has traced it. */
export function strokeTableEdge(ctx: DrawingContext, element: SlideObject): void {
  const { width, height, strokeWidth = 0 } = element
  const transform = ctx.getTransform()
  const { a, b, c, d, e, f } = transform
  const isHorizontal = Math.abs(b) < straight
  if (!isHorizontal && Math.abs(a) >= straight) {
    ctx.stroke()
    return
  }
  const weight = Math.max(1, Math.round(strokeWidth * Math.hypot(c, d)))
  const middle = height / 2
  // Turned by a quarter, a place halfway between two pixels comes out a little before or behind it.
  const snap = (place: number, end: number) => {
    const snapped = Math.round(place - weight / 2 + straight) + weight / 2
    // A table that fills the page keeps its last line on the canvas, like its first.
    return place > end + straight ? snapped : Math.min(snapped, end - (weight % 2) / 2)
  }
  const toDevice = (x: number): [x: number, y: number] => {
    const deviceX = a * x + c * middle + e
    const deviceY = b * x + d * middle + f
    return isHorizontal ? [deviceX, snap(deviceY, ctx.canvas.height)] : [snap(deviceX, ctx.canvas.width), deviceY]
  }
  ctx.resetTransform()
  ctx.lineWidth = weight
  ctx.setLineDash(linePattern(element, weight))
  ctx.beginPath()
  traceLine(ctx, [toDevice(0), toDevice(width)])
  ctx.stroke()
  ctx.setTransform(transform)
}
