// Scatter and bubble charts: points with values on both axes.
import type { ChartSeries, ImportedChart } from '../chart-types.ts'
import { strokeLine } from './axes.ts'
import { type ChartBox, defaultGridColor, defaultTextColor } from './frame.ts'
import { roundToDigits } from './label-text.ts'
import { axisLimits, axisTicks, storedNumber } from './scale.ts'

interface Place {
  x: number
  y: number
}

interface XyPoint extends Place {
  size: number
}

type Position = (value: number) => number

function readPoints({ type }: ImportedChart, { values, xValues, sizes }: ChartSeries): XyPoint[] {
  return values.flatMap((y, index) => {
    const x = xValues?.[index] ?? null
    const size = type === 'bubble' ? (sizes?.[index] ?? 0) : 1
    return x !== null && y !== null && size > 0 ? [{ x, y, size }] : []
  })
}

function drawGrid(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  { left, right, top, bottom }: ChartBox,
  f: number,
  xAxis: { ticks: readonly number[]; position: Position },
  yAxis: { ticks: readonly number[]; position: Position },
): void {
  ctx.strokeStyle = chart.gridColor || defaultGridColor
  ctx.lineWidth = 1
  const write = (tick: number) => `${roundToDigits(tick, 8)}`
  ctx.fillStyle = chart.categoryColor || defaultTextColor
  ctx.textAlign = 'center'
  for (const tick of xAxis.ticks) {
    const x = xAxis.position(tick)
    if (chart.xAxis?.grid) strokeLine(ctx, x, top, x, bottom)
    if (chart.xAxis?.visible !== false) ctx.fillText(write(tick), x, bottom + f)
  }
  ctx.fillStyle = chart.valueColor || defaultTextColor
  ctx.textAlign = 'right'
  for (const tick of yAxis.ticks) {
    const y = yAxis.position(tick)
    if (chart.grid) strokeLine(ctx, left, y, right, y)
    if (chart.valueAxis) ctx.fillText(write(tick), left - 0.34 * f, y)
  }
}

/** How uncertain the mean of the values is. */
function standardError(values: readonly number[]): number {
  if (values.length < 2) return 0
  const mean = values.reduce((sum, value) => sum + value, 0) / values.length
  const squares = values.reduce((sum, value) => sum + (value - mean) ** 2, 0)
  return Math.sqrt(squares / (values.length * (values.length - 1)))
}

function drawErrorBars(
  ctx: CanvasRenderingContext2D,
  error: NonNullable<ChartSeries['error']>,
  points: readonly XyPoint[],
  f: number,
  xPosition: Position,
  yPosition: Position,
): void {
  const amount = storedNumber(error.amount) ?? 0
  const deviation = error.type === 'stdErr' ? standardError(points.map(({ y }) => y)) : amount
  for (const point of points) {
    const extent = error.type === 'percentage' ? (Math.abs(point.y) * amount) / 100 : deviation
    const x = xPosition(point.x)
    const top = yPosition(point.y + (error.direction === 'minus' ? 0 : extent))
    const bottom = yPosition(point.y - (error.direction === 'plus' ? 0 : extent))
    strokeLine(ctx, x, top, x, bottom)
    if (error.cap) for (const y of [top, bottom]) strokeLine(ctx, x - 0.16 * f, y, x + 0.16 * f, y)
  }
}

function drawTrend(
  ctx: CanvasRenderingContext2D,
  color: string,
  points: readonly XyPoint[],
  xPosition: Position,
  yPosition: Position,
): void {
  const meanOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
  const xs = points.map(({ x }) => x)
  const [first, last] = [Math.min(...xs), Math.max(...xs)]
  if (first === last) return
  const meanX = meanOf(xs)
  const meanY = meanOf(points.map(({ y }) => y))
  const slope =
    points.reduce((sum, { x, y }) => sum + (x - meanX) * (y - meanY), 0) /
    points.reduce((sum, { x }) => sum + (x - meanX) ** 2, 0)
  const trendAt = (x: number) => yPosition(meanY + slope * (x - meanX))
  ctx.strokeStyle = color
  strokeLine(ctx, xPosition(first), trendAt(first), xPosition(last), trendAt(last))
}

function drawPath(ctx: CanvasRenderingContext2D, places: readonly Place[], isSmooth: boolean): void {
  ctx.beginPath()
  let previous: Place | undefined
  for (const place of places) {
    const { x, y } = place
    if (!previous) ctx.moveTo(x, y)
    else if (isSmooth) {
      const middle = (previous.x + x) / 2
      ctx.bezierCurveTo(middle, previous.y, middle, y, x, y)
    } else ctx.lineTo(x, y)
    previous = place
  }
  ctx.stroke()
}

export function drawXy(ctx: CanvasRenderingContext2D, chart: ImportedChart, box: ChartBox, f: number): void {
  const { left, right, top, bottom } = box
  const plots = chart.series.map(series => ({ series, points: readPoints(chart, series) }))
  const points = plots.flatMap(plot => plot.points)
  if (points.length === 0) return
  const xLimits = axisLimits(
    chart.xAxis,
    points.map(({ x }) => x),
  )
  const yLimits = axisLimits(
    chart,
    points.map(({ y }) => y),
  )
  const xPosition = (x: number) => left + ((x - xLimits.min) / (xLimits.max - xLimits.min)) * (right - left)
  const yPosition = (y: number) => bottom - ((y - yLimits.min) / (yLimits.max - yLimits.min)) * (bottom - top)
  ctx.textBaseline = 'middle'
  drawGrid(
    ctx,
    chart,
    box,
    f,
    { ticks: axisTicks(xLimits), position: xPosition },
    { ticks: axisTicks(yLimits), position: yPosition },
  )

  const isBubble = chart.type === 'bubble'
  const hasLines = /line|smooth/i.test(chart.scatterStyle ?? '')
  const largestSize = Math.max(1, ...points.map(({ size }) => size))
  const bubbleScale = Math.min(300, Math.max(0, storedNumber(chart.bubbleScale) ?? 100)) / 100
  const largestRadius = 0.17 * Math.min(right - left, bottom - top) * bubbleScale
  ctx.save()
  ctx.beginPath()
  ctx.rect(left, top, right - left, bottom - top)
  ctx.clip()
  for (const { series, points } of plots) {
    if (points.length === 0) continue
    ctx.strokeStyle = series.color
    ctx.fillStyle = series.color
    ctx.lineWidth = Math.max(1, storedNumber(series.lineWidth) ?? 1)
    const places = points.map(({ x, y, size }) => ({ x: xPosition(x), y: yPosition(y), size }))
    if (!isBubble && hasLines) drawPath(ctx, places, !!series.smooth)
    if (series.error) drawErrorBars(ctx, series.error, points, f, xPosition, yPosition)
    if (isBubble || series.marker || !hasLines) {
      for (const { x, y, size } of places) {
        const bubble = Math.max(1, largestRadius * Math.sqrt(size / largestSize))
        ctx.beginPath()
        ctx.arc(x, y, isBubble ? bubble : Math.max(2, 0.22 * f), 0, 2 * Math.PI)
        ctx.fill()
      }
    }
    if (series.trend) drawTrend(ctx, series.trend.color, points, xPosition, yPosition)
  }
  ctx.restore()
}
