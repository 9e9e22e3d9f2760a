// The parts of an imported chart's box: title, legend, axis labels and the plot between them.
import { contrastingTextColor } from '../../common/ui-actions.ts'
import type { ChartSeries, ImportedChart } from '../chart-types.ts'
import { storedNumber } from './scale.ts'

/** The colours of a series, or of a point of a pie, that has none of its own. */
const seriesColors = ['#4472c4', '#ed7d31', '#a5a5a5', '#ffc000', '#5b9bd5', '#70ad47']
export const defaultTextColor = '#555555'
export const defaultGridColor = '#d8e2e7'
const darkLabelColor = '#152b3b'

export interface LegendEntry {
  name: string
  color: string
  kind?: 'column' | 'line'
}

export interface ChartBox {
  /** Of the whole chart. */
  width: number
  height: number
  /** Of the plot. */
  left: number
  right: number
  top: number
  bottom: number
  legendWidth: number
  /** Where the axis labels beside the plot may begin. */
  labelStart: number
}

export type LegendSide = 'l' | 'r' | 't' | 'b'

export const seriesColor = (index: number): string => seriesColors[index % seriesColors.length]!

/** The colour of a label that lies on a bar or slice; grey on blue can't be read from the last row. */
export function labelColorOn(area: string): string {
  const isOpaque = /^#[\da-f]{6}(?:ff)?$/i.test(area)
  return isOpaque && contrastingTextColor(area.slice(0, 7)) === '#ffffff' ? '#ffffff' : darkLabelColor
}

export const isCircular = ({ type }: ImportedChart): boolean => type === 'pie' || type === 'doughnut'
export const isStacked = ({ grouping }: ImportedChart): boolean =>
  grouping === 'stacked' || grouping === 'percentStacked'
export const isPercentStacked = ({ grouping }: ImportedChart): boolean => grouping === 'percentStacked'
export const showsCategories = (chart: ImportedChart): boolean => !!chart.categoryAxis && !chart.hideCategoryLabels
export const showsValues = (chart: ImportedChart): boolean => !!chart.valueAxis && !chart.hideValueLabels

/** A legend in the top right corner stands at the right, one of an unknown place below. */
export function legendSide({ legend }: ImportedChart): LegendSide | undefined {
  if (legend === undefined || legend === null) return undefined
  if (legend === 'tr') return 'r'
  return legend === 'l' || legend === 'r' || legend === 't' ? legend : 'b'
}

export function chartFont(width: number, height: number): number {
  return Math.min(width / 21, height / 18, 23)
}

export function setChartFont(ctx: CanvasRenderingContext2D, size: number, weight = 400): void {
  ctx.font = `${weight} ${size}px system-ui, sans-serif`
}

export function titleFont({ titleSize }: ImportedChart, height: number, font: number): number {
  return Math.max(font, Math.min(0.14 * height, storedNumber(titleSize) || 1.4 * font))
}

function seriesEntries({ name, color, kind, trend }: ChartSeries): LegendEntry[] {
  const entry = { name, color, kind }
  return trend?.name ? [entry, { name: trend.name, color: trend.color, kind: 'line' }] : [entry]
}

export function legendEntries(chart: ImportedChart): LegendEntry[] {
  if (isCircular(chart)) {
    return chart.labels.map((name, index) => ({ name, color: chart.pointColors?.[index] || seriesColor(index) }))
  }
  const entries = chart.series.flatMap(seriesEntries)
  // Beside stacked columns the legend lists them as they stand: the last one on top.
  const side = legendSide(chart)
  const isBeside = side === 'l' || side === 'r'
  return chart.type === 'column' && isStacked(chart) && isBeside ? entries.reverse() : entries
}

export interface AxisTitles {
  horizontal?: string
  vertical?: string
}

export function axisTitles({ type, categoryTitle, valueTitle }: ImportedChart): AxisTitles {
  if (type === 'bar') return { horizontal: valueTitle, vertical: categoryTitle }
  if (type !== 'column' && type !== 'line' && type !== 'combo') return {}
  return { horizontal: categoryTitle, vertical: valueTitle }
}

/** Where the plot lies; the context's font must be that of the chart. */
export function layOutChart(
  ctx: CanvasRenderingContext2D,
  chart: ImportedChart,
  entries: readonly LegendEntry[],
  width: number,
  height: number,
): ChartBox {
  const font = chartFont(width, height)
  const widest = (texts: readonly string[]) => Math.max(...texts.map(text => ctx.measureText(text).width))
  const legendWidth = Math.min(0.33 * width, widest(entries.map(({ name }) => name)) + 3 * font)
  const side = legendSide(chart)
  const isBar = chart.type === 'bar'
  const hasAxes = !isCircular(chart)

  const { horizontal, vertical } = axisTitles(chart)
  let left = (hasAxes && showsValues(chart) ? 4 : 1.2) * font
  if (isBar && showsCategories(chart)) left = Math.min(0.28 * width, widest(chart.labels) + 1.4 * font)
  let labelStart = side === 'l' && !chart.plotBounds ? legendWidth : 0
  left += labelStart
  let right = width - (chart.secondaryAxis?.visible ? 3.6 : 1) * font
  if (side === 'r') right -= legendWidth
  let top = chart.title ? 1.9 * titleFont(chart, height, font) : 1.25 * font
  if (side === 't') top += 1.9 * font
  const hasLabelsBelow = hasAxes && (isBar ? showsValues(chart) : showsCategories(chart))
  let bottom = height - (hasLabelsBelow ? 2.4 : 1) * font
  if (side === 'b') bottom -= 1.75 * font

  if (chart.plotBounds) {
    const [x, y, plotWidth, plotHeight] = chart.plotBounds
    left = x * width
    top = y * height
    right = Math.min(1, x + plotWidth) * width
    bottom = Math.min(1, y + plotHeight) * height
  }
  if (horizontal) bottom = Math.min(bottom, height - (side === 'b' ? 5 : 3.1) * font)
  if (vertical) {
    left += 1.25 * font
    labelStart += 1.25 * font
  }
  return { width, height, left, right, top, bottom, legendWidth, labelStart }
}
