// Scatter and bubble charts: points with values on both axes.
import type { ChartSeries, ImportedChart } from '../chart-types.ts'
import { type ChartBox, defaultGridColor, defaultTextColor } from './frame.ts'
import { roundToDigits } from './label-text.ts'
import { type Axis, axisLimits, axisTicks, createAxis, storedNumber } from './scale.ts'
import { drawWithin, fillCircle, strokeLine } from './strokes.ts'

interface XyPoint {
  x: number
  y: number
  size: number
}

interface XyPlot {
  series: ChartSeries
  points: readonly XyPoint[]
}

interface XyAxes {
  x: Axis
  y: Axis
}

/**
 * A point needs both coordinates. Values 3, null, 5 with x values 1, 2, null leave only the point
 * at x 1 and y 3.
 */
function readPoints({ type }: ImportedChart, { values, xValues, sizes }: ChartSeries): XyPoint[] {
  return values.flatMap((y, index) => {
    const x = xValues?.[index] ?? null
    // Bubbles with a missing, zero or negative size are left out; the 1 lets scatter points pass
    // the same test.
    const size = type === 'bubble' ? (sizes?.[index] ?? 0) : 1
    return x !== null && y !== null && size > 0 ? [{ x, y, size }] : []
  })
}

function drawGrid(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  { left, right, top, bottom }: ChartBox,
  f: number,
  axes: XyAxes,
): void {
  // Rounding hides the noise of multiplied steps: 3 * 0.1 would otherwise be written as
  // 0.30000000000000004.
  const write = (tick: number) => `${roundToDigits(tick, 8)}`
  ctx.strokeStyle = chart.gridColor || defaultGridColor
  ctx.lineWidth = 1
  ctx.textBaseline = 'middle'
  ctx.fillStyle = chart.categoryColor || defaultTextColor
  ctx.textAlign = 'center'
  for (const tick of axisTicks(axes.x)) {
    const x = axes.x.position(tick)
    if (chart.xAxis?.grid) strokeLine(ctx, x, top, x, bottom)
    // Numbers appear unless the axis is switched off, so a chart without an `xAxis` still has
    // them, while grid lines must be asked for.
    if (chart.xAxis?.visible !== false) ctx.fillText(write(tick), x, bottom + f)
  }
  ctx.fillStyle = chart.valueColor || defaultTextColor
  ctx.textAlign = 'right'
  for (const tick of axisTicks(axes.y)) {
    const y = axes.y.position(tick)
    if (chart.grid) strokeLine(ctx, left, y, right, y)
    if (chart.valueAxis) ctx.fillText(write(tick), left - 0.34 * f, y)
  }
}

function drawPath(ctx: CanvasRenderingContext2D, { series, points }: XyPlot, axes: XyAxes): void {
  let previous: { x: number; y: number } | undefined
  ctx.beginPath()
  // Points are joined in the order of the file, not sorted by x, so a path may run backwards or
  // cross itself.
  for (const point of points) {
    const x = axes.x.position(point.x)
    const y = axes.y.position(point.y)
    if (previous && series.smooth) {
      // Both control points lie halfway across, each at the height of its own end, so the curve
      // leaves and reaches every point level. From (0, 10) to (40, 30) they are (20, 10) and (20,
      // 30).
      const middle = (previous.x + x) / 2
      ctx.bezierCurveTo(middle, previous.y, middle, y, x, y)
    } else {
      // On the empty path, the first `lineTo` only sets the starting point.
      ctx.lineTo(x, y)
    }
    previous = { x, y }
  }
  ctx.stroke()
}

const meanOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** How uncertain the mean of the values is. */
function standardError(values: readonly number[]): number {
  // One value would lead to a division by zero below.
  if (values.length < 2) return 0
  const mean = meanOf(values)
  const squares = values.reduce((sum, value) => sum + (value - mean) ** 2, 0)
  // For 2, 4 and 6 the mean is 4 and the squares add up to 8, which gives the root of 8 / 6, about
  // 1.15.
  return Math.sqrt(squares / (values.length * (values.length - 1)))
}

function drawErrorBars(ctx: CanvasRenderingContext2D, { series, points }: XyPlot, axes: XyAxes, f: number): void {
  if (!series.error) return
  const { type, direction, cap } = series.error
  const amount = storedNumber(series.error.amount) ?? 0
  const deviation = type === 'stdErr' ? standardError(points.map(({ y }) => y)) : amount
  for (const point of points) {
    // A percentage is taken of each point's own height, without its sign: 10 percent of -50
    // reaches 5 up and down. The other types use one extent for all points.
    const extent = type === 'percentage' ? (Math.abs(point.y) * amount) / 100 : deviation
    const x = axes.x.position(point.x)
    const top = axes.y.position(point.y + (direction === 'minus' ? 0 : extent))
    const bottom = axes.y.position(point.y - (direction === 'plus' ? 0 : extent))
    strokeLine(ctx, x, top, x, bottom)
    if (cap) for (const y of [top, bottom]) strokeLine(ctx, x - 0.16 * f, y, x + 0.16 * f, y)
  }
}

/** The line that fits the points best. */
function drawTrend(ctx: CanvasRenderingContext2D, { series, points }: XyPlot, axes: XyAxes): void {
  const xs = points.map(({ x }) => x)
  const first = Math.min(...xs)
  const last = Math.max(...xs)
  // With all points at one x, the slope's divisor would be zero.
  if (!series.trend || first === last) return
  const meanX = meanOf(xs)
  const meanY = meanOf(points.map(({ y }) => y))
  // Least squares: for (1, 2), (2, 4) and (3, 6) the sums are 4 and 2, so the slope is 2.
  const slope =
    points.reduce((sum, { x, y }) => sum + (x - meanX) * (y - meanY), 0) /
    points.reduce((sum, { x }) => sum + (x - meanX) ** 2, 0)
  const heightAt = (x: number) => axes.y.position(meanY + slope * (x - meanX))
  // This replaces the series' stroke colour, so the trend has to come after the path and the error
  // bars.
  ctx.strokeStyle = series.trend.color
  strokeLine(ctx, axes.x.position(first), heightAt(first), axes.x.position(last), heightAt(last))
}

/** Points at the edge of the plot are drawn whole, those beyond it not at all. */
function drawMarkers(
  ctx: CanvasRenderingContext2D,
  { series, points }: XyPlot,
  axes: XyAxes,
  radiusOf: (size: number) => number,
): void {
  const isWithin = (value: number, { min, max }: Axis) => value >= min && value <= max
  ctx.fillStyle = series.color
  for (const { x, y, size } of points) {
    if (!isWithin(x, axes.x) || !isWithin(y, axes.y)) continue
    fillCircle(ctx, axes.x.position(x), axes.y.position(y), radiusOf(size))
  }
}

export function drawXy(ctx: CanvasRenderingContext2D, chart: ImportedChart, box: ChartBox, f: number): void {
  const { left, right, top, bottom, width, height } = box
  const plots = chart.series.map((series): XyPlot => ({ series, points: readPoints(chart, series) }))
  const points = plots.flatMap(plot => plot.points)
  if (points.length === 0) return
  const valuesOf = (key: keyof XyPoint) => points.map(point => point[key])
  // The y axis runs from bottom to top because page coordinates grow downwards. The limits cover
  // the points of all series together.
  const axes = {
    x: createAxis(axisLimits(chart.xAxis, valuesOf('x')), left, right),
    y: createAxis(axisLimits(chart, valuesOf('y')), bottom, top),
  }
  drawGrid(ctx, chart, box, f, axes)

  const isBubble = chart.type === 'bubble'
  // `lineMarker` and `smoothMarker` match, `marker` doesn't.
  const hasLines = !isBubble && /line|smooth/i.test(chart.scatterStyle ?? '')
  drawWithin(ctx, box, () => {
    for (const plot of plots) {
      ctx.strokeStyle = plot.series.color
      ctx.lineWidth = Math.max(1, storedNumber(plot.series.lineWidth) ?? 1)
      if (hasLines && !plot.series.hideLine) drawPath(ctx, plot, axes)
      drawErrorBars(ctx, plot, axes, f)
      drawTrend(ctx, plot, axes)
    }
  })

  // Sizes are compared across all series. The floor of 1 means that if all sizes are smaller, none
  // reaches the full radius.
  const largestSize = Math.max(1, ...valuesOf('size'))
  const scale = Math.min(300, Math.max(0, storedNumber(chart.bubbleScale) ?? 100)) / 100
  const largestRadius = 0.17 * Math.min(right - left, bottom - top) * scale
  // The root makes a bubble's area, not its radius, follow its size: a quarter of the largest size
  // gives half the radius.
  const radiusOf = (size: number) =>
    isBubble ? Math.max(1, largestRadius * Math.sqrt(size / largestSize)) : Math.max(2, 0.22 * f)
  // Markers come last, over the lines of every series, and are clipped to the whole chart instead
  // of the plot, so those at its edge aren't cut in half.
  drawWithin(ctx, { left: 0, right: width, top: 0, bottom: height }, () => {
    for (const plot of plots) if (plot.series.marker || !hasLines) drawMarkers(ctx, plot, axes, radiusOf)
  })
}
