// Column, bar, line and combined charts: their series and data labels over the axes.
import type { ImportedChart } from '../chart-types.ts'
import { type ChartAxes, createAxes, drawAxes } from './axes.ts'
import { drawDataLabels, type SeriesPlot } from './data-labels.ts'
import { axisTitles, type ChartBox, defaultTextColor, isStacked } from './frame.ts'
import { type PlottedSeries, plotSeries } from './plot-series.ts'
import { storedNumber } from './scale.ts'
import { drawWithin, fillCircle } from './strokes.ts'

/**
 * The last point that was passed, with the slope at which the curve arrived. The next piece leaves
 * at the same slope, which keeps the curve free of kinks.
 */
interface LinePoint {
  x: number
  y: number
  slope: number
}

/**
 * Settles scale, place and thickness of each series before anything is drawn, so that the series
 * and their labels use the same numbers.
 */
function planSeries(chart: ImportedChart, axes: ChartAxes, plotted: readonly PlottedSeries[]): SeriesPlot[] {
  const columns = chart.series.filter(({ kind }) => kind !== 'line')
  const sideBySide = isStacked(chart) ? 1 : columns.length
  // The gap is a percentage of one bar: two columns in a step of 100 with a gap of 150 are 100 /
  // 3.5 ≈ 28.6 thick. A missing gap counts as 150 and a negative one as 0.
  const thickness = axes.step / (sideBySide + Math.max(0, storedNumber(chart.gap) ?? 150) / 100)
  // Columns spread evenly around the middle of the category: two are shifted by -0.5 and 0.5 of
  // their thickness, three by -1, 0 and 1. The place is looked up by identity, so the plotted
  // series have to be the very objects of the chart.
  return plotted.map(({ series, points }) => {
    const isLine = chart.type === 'line' || series.kind === 'line'
    return {
      series,
      points,
      scale: (series.secondary && axes.secondary) || axes.primary,
      isLine,
      offset: isLine || isStacked(chart) ? 0 : (columns.indexOf(series) - (columns.length - 1) / 2) * thickness,
      thickness,
    }
  })
}

/** Steep enough to meet both neighbours, flat at a peak, so that the curve never swings past a value. */
function curveSlope(incoming: number | undefined, outgoing: number | undefined): number {
  // At an end of the line the one neighbour decides; a point on its own is flat.
  if (incoming === undefined || outgoing === undefined) return incoming ?? outgoing ?? 0
  // Slopes of 1 and 3 give 6 / 4 = 1.5, nearer to the flatter one. Opposite slopes, or one of
  // zero, give 0, which also avoids dividing by zero.
  return incoming * outgoing > 0 ? (2 * incoming * outgoing) / (incoming + outgoing) : 0
}

/**
 * Draws each piece as a path of its own, from the last point with a value to the current one.
 */
function drawLineSeries(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  f: number,
  { categoryPosition }: ChartAxes,
  { series, points, scale }: SeriesPlot,
): void {
  const slopeBetween = (from: { x: number; y: number }, to: { x: number; y: number }) =>
    (to.y - from.y) / (to.x - from.x)
  const placeOf = (index: number) => {
    const point = points[index]
    return point && { x: categoryPosition(index), y: scale.position(point.high) }
  }
  ctx.strokeStyle = series.color
  // A width of 0 falls back to f / 8 just like a missing one.
  ctx.lineWidth = Math.max(1, storedNumber(series.lineWidth) || f / 8)
  // The pieces of a line meet without notches.
  ctx.lineCap = 'round'
  let previous: LinePoint | undefined
  for (const index of points.keys()) {
    const place = placeOf(index)
    if (!place) {
      // Forgetting the last point breaks the line here; when blanks are spanned it is kept, and
      // the next value joins up with it.
      if (chart.blanks !== 'span') previous = undefined
      continue
    }
    const { x, y } = place
    const next = placeOf(index + 1)
    const slope = series.smooth
      ? curveSlope(previous && slopeBetween(previous, place), next && slopeBetween(place, next))
      : 0
    if (previous && !series.hideLine) {
      ctx.beginPath()
      ctx.moveTo(previous.x, previous.y)
      // Control points a third of the way along, raised by slope times that distance, make the
      // curve leave and arrive at exactly these slopes.
      const third = (x - previous.x) / 3
      if (series.smooth) {
        ctx.bezierCurveTo(previous.x + third, previous.y + previous.slope * third, x - third, y - slope * third, x, y)
      } else {
        ctx.lineTo(x, y)
      }
      ctx.stroke()
    }
    if (series.marker) {
      ctx.fillStyle = series.pointColors?.[index] || series.color
      fillCircle(ctx, x, y, 0.22 * f)
    }
    // Kept even when the line is hidden or this is its first point, since the next piece starts
    // from here.
    previous = { x, y, slope }
  }
}

function drawBarSeries(
  ctx: CanvasRenderingContext2D,
  { isBar, categoryPosition }: ChartAxes,
  { series, points, scale, offset, thickness }: SeriesPlot,
): void {
  for (const [index, point] of points.entries()) {
    if (!point) continue
    // The offset leads to the middle of the bar, so half its thickness leads back to its edge.
    const side = categoryPosition(index) + offset - thickness / 2
    const low = scale.position(point.low)
    const high = scale.position(point.high)
    // Which end has the smaller coordinate depends on the sign and the direction of the chart. A
    // column from 300 up to 100 starts at 100 and is 200 long.
    const start = Math.min(low, high)
    const length = Math.abs(high - low)
    ctx.fillStyle = series.pointColors?.[index] || series.color
    if (isBar) ctx.fillRect(start, side, length, thickness)
    else ctx.fillRect(side, start, thickness, length)
  }
}

function drawAxisTitles(ctx: CanvasRenderingContext2D, chart: ImportedChart, box: ChartBox, f: number): void {
  const { horizontal, vertical } = axisTitles(chart)
  const { left, right, top, bottom } = box
  ctx.fillStyle = defaultTextColor
  if (horizontal) {
    const isBar = chart.type === 'bar'
    ctx.textAlign = isBar ? 'right' : 'center'
    ctx.fillText(horizontal, isBar ? right : (left + right) / 2, bottom + 2.2 * f, right - left)
  }
  if (vertical) {
    // The turned title needs its own coordinates: the origin moves to the middle of the plot's
    // height and the text reads upwards, limited by that height. Without restoring, whatever is
    // drawn next would be turned as well.
    ctx.save()
    ctx.translate(box.labelStart - f / 4, (top + bottom) / 2)
    ctx.rotate(-Math.PI / 2)
    ctx.textAlign = 'center'
    ctx.fillText(vertical, 0, 0, bottom - top)
    ctx.restore()
  }
}

/** Draws nothing and answers false when no series has a value. */
export function drawAxisChart(ctx: CanvasRenderingContext2D, chart: ImportedChart, box: ChartBox, f: number): boolean {
  const plotted = plotSeries(chart)
  if (!plotted.some(({ points }) => points.some(Boolean))) return false
  // The scales depend on the plotted points, and the plans of the series depend on the scales,
  // hence this order.
  const axes = createAxes(chart, box, plotted)
  drawAxes(ctx, chart, box, f, axes)

  const plots = planSeries(chart, axes, plotted)
  // Markers of the highest and lowest values reach over the edge of the plot.
  const lineArea = { ...box, top: box.top - f, bottom: box.bottom + f / 4 }
  for (const plot of plots) {
    drawWithin(ctx, plot.isLine ? lineArea : box, () => {
      if (plot.isLine) drawLineSeries(ctx, chart, f, axes, plot)
      else drawBarSeries(ctx, axes, plot)
    })
  }
  // Labels wait for all series, or a later column or line would cover the labels of an earlier
  // one.
  for (const plot of plots) drawDataLabels(ctx, chart, box, f, axes, plot)
  drawAxisTitles(ctx, chart, box, f)
  return true
}
