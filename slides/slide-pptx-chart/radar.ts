// Radar charts: one spoke for each category, the values of a series joined to a ring.
import type { ImportedChart } from '../chart-types.ts'
import { type ChartBox, defaultGridColor, defaultTextColor } from './frame.ts'
import { axisLimits, storedNumber } from './scale.ts'
import { fillCircle, strokeLine } from './strokes.ts'

/**
 * Draws the grid rings of a radar chart, then the spokes with their labels, then each series as a
 * closed ring. One scale, shared by the series, turns values into distances from the centre, and
 * `placeAt` turns a spoke and a distance into a point, so grid, labels and markers line up.
 * `traceRing` only builds a path; its caller strokes or fills it before the next one begins.
 */
const maxRings = 20

export function drawRadar(ctx: CanvasRenderingContext2D, chart: ImportedChart, box: ChartBox, f: number): void {
  const { labels, series } = chart
  if (labels.length < 3) return
  const { left, right, top, bottom } = box
  const { min, max, unit } = axisLimits(
    chart,
    series.flatMap(({ values }) => values.filter(value => value !== null)),
  )
  const centerX = (left + right) / 2
  const centerY = (top + bottom) / 2
  const radius = Math.max(1, Math.min(0.35 * (right - left), 0.43 * (bottom - top)))
  const placeAt = (spoke: number, distance: number) => {
    // A quarter turn back puts spoke 0 at the top; the rest follow clockwise because y grows
    // downwards. With 4 labels, spoke 1 has angle 0 and points right.
    const angle = (spoke / labels.length - 0.25) * 2 * Math.PI
    return { x: centerX + distance * Math.cos(angle), y: centerY + distance * Math.sin(angle) }
  }
  const distanceOf = (value: number) => (radius * (value - min)) / (max - min)

  function traceRing(distances: readonly number[]): void {
    ctx.beginPath()
    for (const [spoke, distance] of distances.entries()) {
      const { x, y } = placeAt(spoke, distance)
      ctx.lineTo(x, y)
    }
    ctx.closePath()
  }

  ctx.strokeStyle = chart.gridColor || defaultGridColor
  ctx.lineWidth = 1
  // Ring 0 would be the centre itself. The small tolerance keeps the outermost ring when rounding
  // puts it just above `max`.
  for (let ring = 1; ring <= maxRings && min + ring * unit <= max + 0.001 * unit; ring++) {
    traceRing(labels.map(() => distanceOf(min + ring * unit)))
    ctx.stroke()
  }
  ctx.textBaseline = 'middle'
  ctx.fillStyle = chart.categoryColor || defaultTextColor
  for (const [spoke, label] of labels.entries()) {
    const end = placeAt(spoke, radius)
    strokeLine(ctx, centerX, centerY, end.x, end.y)
    const { x, y } = placeAt(spoke, radius + 0.72 * f)
    const isCentered = Math.abs(x - centerX) < f
    const isLeft = x < centerX
    ctx.textAlign = isCentered ? 'center' : isLeft ? 'right' : 'left'
    const room = isCentered ? right - left : isLeft ? x - left : right - x
    ctx.fillText(label, x, y, Math.max(f, room))
  }

  for (const { values, color, lineWidth, marker } of series) {
    // A missing value is drawn at the centre, so the ring stays closed, but it gets no marker
    // below.
    const distances = values.map(value => distanceOf(value ?? min))
    ctx.strokeStyle = color
    ctx.fillStyle = color
    ctx.lineWidth = Math.max(1, storedNumber(lineWidth) ?? 1)
    traceRing(distances)
    if (chart.radarStyle === 'filled') {
      const alpha = ctx.globalAlpha
      // Fill and outline share one path; the alpha must be restored before the outline and markers
      // are drawn.
      ctx.globalAlpha = alpha / 4
      ctx.fill()
      ctx.globalAlpha = alpha
    }
    ctx.stroke()
    if (!marker && chart.radarStyle !== 'marker') continue
    for (const [spoke, distance] of distances.entries()) {
      if (values[spoke] === null) continue
      const { x, y } = placeAt(spoke, distance)
      fillCircle(ctx, x, y, 0.17 * f)
    }
  }
}
