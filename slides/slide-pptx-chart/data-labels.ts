// The data labels of bars, columns and lines.
import { contrastingTextColor } from '../../common/ui-actions.ts'
import type { DataLabelStyle, ImportedChart } from '../chart-types.ts'
import type { ChartAxes } from './axes.ts'
import { type ChartBox, defaultTextColor, isPercentStacked, isStacked, labelColorOn } from './frame.ts'
import { chartLabel } from './label-text.ts'
import type { PlottedPoint, PlottedSeries } from './plot-series.ts'
import type { ValueScale } from './scale.ts'

export interface SeriesPlot extends PlottedSeries {
  scale: ValueScale
  isLine: boolean
  /** From the middle of the category, for columns that stand side by side. */
  offset: number
  /** Of one bar. */
  thickness: number
}

interface Ends {
  low: number
  high: number
}

/** Where the label of a horizontal bar begins, ends or has its middle. */
function placeOnBar({ low, high }: Ends, amount: number, position: string | undefined, f: number) {
  const sign = amount < 0 ? -1 : 1
  const [outwardAlign, inwardAlign] = amount < 0 ? (['right', 'left'] as const) : (['left', 'right'] as const)
  if (position === 'outEnd') return { place: high + 0.25 * f * sign, align: outwardAlign }
  if (position === 'inEnd') return { place: high - 0.7 * f * sign, align: inwardAlign }
  if (position === 'inBase') return { place: low + 0.7 * f * sign, align: outwardAlign }
  return { place: (low + high) / 2, align: 'center' as const }
}

/** How high the label of a column stands: within it or clear of it, so that one colour is readable. */
function placeOnColumn(
  { low, high }: Ends,
  amount: number,
  position: string | undefined,
  isStackedColumn: boolean,
  f: number,
): number {
  const outward = amount < 0 ? f : -f
  if (position === 'inEnd') return high - 0.7 * outward
  if (position === 'inBase') return low + 0.7 * outward
  const isInside = position === 'ctr' || (isStackedColumn && position !== 'outEnd')
  return isInside ? (low + high) / 2 : high + 0.65 * outward
}

function labelText(
  chart: ImportedChart,
  { series, scale }: SeriesPlot,
  { amount }: PlottedPoint,
  index: number,
  style: DataLabelStyle | null | undefined,
): string {
  if (!style) return scale.text(amount)
  const share = isPercentStacked(chart) ? amount : undefined
  return chartLabel(style, series.values[index] ?? amount, chart.labels[index] ?? '', share)
}

type PlacedText = readonly [text: string, x: number, y: number, room: number]

/** A rim that keeps the label of a line readable on the columns behind it. */
function drawRim(ctx: CanvasRenderingContext2D, label: PlacedText, color: string, f: number): void {
  ctx.strokeStyle = contrastingTextColor(color.slice(0, 7))
  ctx.lineWidth = f / 5
  ctx.lineJoin = 'round'
  ctx.strokeText(...label)
}

export function drawDataLabels(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  box: ChartBox,
  f: number,
  { isBar, step, categoryPosition }: ChartAxes,
  plot: SeriesPlot,
): void {
  const { series, points, scale, isLine, offset, thickness } = plot
  for (const [index, point] of points.entries()) {
    const style = series.dataLabels?.[index]
    if (!point || (!style && (series.dataLabels || !chart.labelsVisible))) continue
    const text = labelText(chart, plot, point, index, style)
    // A bar that ends beyond the axis has its label at the edge of the plot.
    const placeOf = (value: number) => scale.position(Math.min(scale.max, Math.max(scale.min, value)))
    const ends = { low: placeOf(point.low), high: placeOf(point.high) }
    const length = Math.abs(ends.high - ends.low)
    const along = categoryPosition(index) + offset
    const position = style?.position
    let [x, y, room] = [along, ends.high - 0.65 * f, step]
    ctx.textAlign = 'center'
    if (isBar) {
      const { place, align } = placeOnBar(ends, point.amount, position, f)
      ctx.textAlign = align
      x = place
      y = along
      room = position === 'outEnd' ? box.width - place : length
    } else if (!isLine) {
      y = placeOnColumn(ends, point.amount, position, isStacked(chart), f)
      room = thickness
    }

    const [barWidth, barHeight] = isBar ? [length, thickness] : [thickness, length]
    const isOnBar = !isLine && (isBar ? position !== 'outEnd' : (y - ends.low) * (y - ends.high) < 0)
    const isWithin = isOnBar && !style?.offset && f <= barHeight && ctx.measureText(text).width <= barWidth
    const ownColor = isWithin ? labelColorOn(series.pointColors?.[index] || series.color) : defaultTextColor
    const [dx, dy] = style?.offset ?? [0, 0]
    const color = style?.color || ownColor
    const label: PlacedText = [text, x + dx * box.width, y + dy * box.height, Math.max(2 * f, room)]
    if (isLine && chart.type === 'combo') drawRim(ctx, label, color, f)
    ctx.fillStyle = color
    ctx.fillText(...label)
  }
}
