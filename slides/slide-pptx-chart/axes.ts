// The axes of charts with bars or lines over categories: scales, grid, tick labels and category labels.
import type { ImportedChart } from '../chart-types.ts'
import {
  type ChartBox,
  defaultGridColor,
  defaultTextColor,
  isPercentStacked,
  showsCategories,
  showsValues,
} from './frame.ts'
import type { PlottedSeries } from './plot-series.ts'
import { axisTicks, createValueScale, type ValueScale } from './scale.ts'
import { strokeLine } from './strokes.ts'

/**
 * Made once per chart and passed on, so that grid, series and data labels agree on every position.
 */
export interface ChartAxes {
  /** Bars lie along the x axis; everything else stands on it. */
  isBar: boolean
  /** Room of one category. */
  step: number
  primary: ValueScale
  secondary?: ValueScale
  /**
   * Gives the middle of the category, not its edge.
   */
  categoryPosition(index: number): number
}

/**
 * Turns the box of the plot into positions for values and categories. Values run along x for bars
 * and along y for everything else.
 */
export function createAxes(chart: ImportedChart, box: ChartBox, plotted: readonly PlottedSeries[]): ChartAxes {
  const { labels, secondaryAxis, reverseCategories } = chart
  const isBar = chart.type === 'bar'
  const isPercent = isPercentStacked(chart)
  // Columns run from the bottom to the top, so a greater value gets a smaller y.
  const [from, to] = isBar ? [box.left, box.right] : [box.bottom, box.top]
  // Collects the upper ends of the points for one axis and skips gaps. A series marked as
  // secondary counts for the primary axis when the chart has no secondary one, so its values still
  // widen a scale.
  const highs = (isSecondary: boolean) =>
    plotted
      .filter(({ series }) => !!(secondaryAxis && series.secondary) === isSecondary)
      .flatMap(({ points }) => points.flatMap(point => (point ? [point.high] : [])))
  const start = isBar ? box.top : box.left
  const step = ((isBar ? box.bottom : box.right) - start) / labels.length
  // Bar charts list their categories from the bottom up.
  const isFromEnd = isBar !== !!reverseCategories
  // Bars and reversal cancel each other out: a reversed bar chart lists its first category at the
  // top. With three categories of 100 pixels from 0, index 0 lies at 50, or at 250 when counted
  // from the end.
  return {
    isBar,
    step,
    primary: createValueScale(chart, highs(false), isPercent, from, to),
    secondary: secondaryAxis && createValueScale(secondaryAxis, highs(true), isPercent, from, to),
    categoryPosition: index => start + ((isFromEnd ? labels.length - 1 - index : index) + 0.5) * step,
  }
}

/**
 * Draws the grid line, the mark and the label of each tick in one pass. Each has its own
 * condition, so a chart may have labels without a grid or the reverse.
 */
function drawValueAxis(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  box: ChartBox,
  f: number,
  { isBar, primary }: ChartAxes,
): void {
  const { left, right, top, bottom } = box
  const { valueLine, valueTick } = chart
  const hasMarks = chart.valueAxis && valueLine && (valueTick === 'in' || valueTick === 'out' || valueTick === 'cross')
  // A mark that points outwards has no inner part and one that points inwards no outer part; a
  // crossing one has both.
  const inward = valueTick === 'out' ? 0 : 0.24 * f
  const outward = valueTick === 'in' ? 0 : 0.24 * f
  // This width also holds for drawAxisLines, which sets none of its own and therefore runs
  // afterwards.
  ctx.lineWidth = Math.max(1, f / 17)
  for (const tick of axisTicks(primary)) {
    const place = primary.position(tick)
    // Ticks within a ten-thousandth of a step count as zero, with a step of 2 anything below
    // 0.0002, so a rounding remainder doesn't matter. The line appears even without a grid, unless
    // the category axis has a colour and draws its own.
    const isZeroLine = Math.abs(tick) < 0.0001 * primary.unit && chart.categoryAxis && !chart.categoryLine
    if (chart.grid || isZeroLine) {
      ctx.strokeStyle = chart.gridColor || defaultGridColor
      if (isBar) strokeLine(ctx, place, top, place, bottom)
      else strokeLine(ctx, left, place, right, place)
    }
    if (hasMarks) {
      ctx.strokeStyle = valueLine
      if (isBar) strokeLine(ctx, place, bottom - inward, place, bottom + outward)
      else strokeLine(ctx, left - outward, place, left + inward, place)
    }
    if (!showsValues(chart)) continue
    ctx.fillStyle = chart.valueColor || defaultTextColor
    ctx.textAlign = isBar ? 'center' : 'right'
    // The last argument is the greatest width, into which longer texts are squeezed. Beside the
    // plot a text ends 0.35 f before it and may reach back to 0.3 f after labelStart.
    if (isBar) ctx.fillText(primary.text(tick), place, bottom + f, (right - left) / 3)
    else ctx.fillText(primary.text(tick), left - 0.35 * f, place, left - box.labelStart - 0.65 * f)
  }
}

function drawAxisLines(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  { left, right, top, bottom }: ChartBox,
  { isBar, primary }: ChartAxes,
): void {
  // Without zero on the axis the line moves to the nearest end: at 10 for an axis from 10 to 20,
  // at -2 for one from -8 to -2.
  const zero = primary.position(Math.min(primary.max, Math.max(primary.min, 0)))
  if (chart.categoryAxis && chart.categoryLine) {
    ctx.strokeStyle = chart.categoryLine
    if (isBar) strokeLine(ctx, zero, top, zero, bottom)
    else strokeLine(ctx, left, zero, right, zero)
  }
  if (chart.valueAxis && chart.valueLine) {
    ctx.strokeStyle = chart.valueLine
    if (isBar) strokeLine(ctx, left, bottom, right, bottom)
    else strokeLine(ctx, left, top, left, bottom)
  }
}

function drawCategoryLabels(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  { left, bottom, labelStart }: ChartBox,
  f: number,
  { isBar, step, categoryPosition }: ChartAxes,
): void {
  // Where labels would stand on each other, only every second, third and so on is drawn.
  const every = Math.max(1, Math.ceil((isBar ? 1.1 * f : 2 * f) / step))
  ctx.fillStyle = chart.categoryColor || defaultTextColor
  ctx.textAlign = isBar ? 'right' : 'center'
  for (const [index, label] of chart.labels.entries()) {
    // Counting starts at the first category, so it keeps its label. With f at 23 and 20 pixels per
    // category, columns show every third label (46 / 20, rounded up) and bars every second (25.3 /
    // 20).
    if (index % every > 0) continue
    const place = categoryPosition(index)
    // A margin narrower than the spacing gives no room instead of a negative width. Below columns
    // a label may also use the room of those left out: 0.94 × 3 × 20 = 56.4 pixels in the example
    // above.
    if (isBar) ctx.fillText(label, left - 0.45 * f, place, Math.max(0, left - labelStart - 0.7 * f))
    else ctx.fillText(label, place, bottom + f, 0.94 * every * step)
  }
}

/**
 * Runs before the series, so bars and lines cover the grid. The middle baseline set here also
 * serves the data labels and axis titles, which don't set one.
 */
export function drawAxes(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  box: ChartBox,
  f: number,
  axes: ChartAxes,
): void {
  ctx.textBaseline = 'middle'
  drawValueAxis(ctx, chart, box, f, axes)
  drawAxisLines(ctx, chart, box, axes)
  const { secondary } = axes
  // The secondary axis gets labels only, neither grid nor marks, to the right of the plot and
  // ending 0.25 f before the edge of the box.
  if (secondary && chart.secondaryAxis?.visible) {
    ctx.fillStyle = chart.secondaryAxis.color || defaultTextColor
    ctx.textAlign = 'left'
    for (const tick of axisTicks(secondary)) {
      ctx.fillText(
        secondary.text(tick),
        box.right + 0.35 * f,
        secondary.position(tick),
        box.width - box.right - 0.6 * f,
      )
    }
  }
  if (showsCategories(chart)) drawCategoryLabels(ctx, chart, box, f, axes)
}
