// The check of an imported chart's record. It covers what drawing and editing rely on; other fields have
// defaults where they are used.
import { isRecord, type Unchecked } from '../../common/unchecked.ts'
import type { ChartSeries, DataLabelStyle, ImportedChart, ImportedChartKind } from '../chart-types.ts'

/** Categories of a chart. */
export const pptxChartPoints = 100
export const seriesLimit = 12
/**
 * The readers cut their texts to this same length, so a label of 250 characters is stored with 200
 * and passes `isText`. If the two differed, one long label would make the whole chart fail.
 */
export const textLimit = 200
/**
 * A single value beyond this, in either direction, rejects the chart.
 */
const valueLimit = 999_999_999

const kinds: ReadonlySet<unknown> = new Set<ImportedChartKind>([
  'column',
  'bar',
  'line',
  'pie',
  'doughnut',
  'combo',
  'scatter',
  'bubble',
  'radar',
])

/** Charts whose points have values on both axes. */
export const xyChart = (type: unknown): boolean => type === 'scatter' || type === 'bubble'

const isText = (value: unknown): value is string => typeof value === 'string' && value.length <= textLimit
const isOptionalText = (value: unknown) => value === undefined || isText(value)
/**
 * NaN and the infinities fail as well, since their comparison with the limit is false.
 */
const isNumberTo = (limit: number) => (value: unknown) => typeof value === 'number' && Math.abs(value) <= limit
/**
 * The length must match exactly, because drawing pairs the entries of different lists by index. A
 * missing list fails too.
 */
const isListOf = (value: unknown, length: number, isEntry: (entry: unknown) => boolean): boolean =>
  Array.isArray(value) && value.length === length && value.every(isEntry)

/**
 * Null marks a point without a value.
 */
const isPointValue = (value: unknown) => value === null || isNumberTo(valueLimit)(value)
/**
 * Takes six hex digits, or eight with alpha, in either case; null means that the point has no
 * colour of its own.
 */
const isPointColor = (value: unknown) =>
  value === null || (typeof value === 'string' && /^#(?:[\da-f]{6}|[\da-f]{8})$/i.test(value))

function isPointLabel(style: unknown): boolean {
  if (style === null) return true
  if (!isRecord(style)) return false
  const { format, position, color, text, offset }: Unchecked<DataLabelStyle> = style
  return (
    [format, position, color, text].every(isOptionalText) &&
    (offset === undefined || isListOf(offset, 2, isNumberTo(1)))
  )
}

function isSeries(series: unknown, type: unknown, points: number): boolean {
  if (!isRecord(series)) return false
  // Which lists are required depends on the chart's type: `xValues` for scatter and bubble,
  // `sizes` for bubble alone, `kind` for combo.
  const { name, color, kind, pointColors, dataLabels, values, xValues, sizes }: Unchecked<ChartSeries> = series
  return (
    typeof name === 'string' &&
    typeof color === 'string' &&
    (pointColors === undefined || isListOf(pointColors, points, isPointColor)) &&
    (dataLabels === undefined || isListOf(dataLabels, points, isPointLabel)) &&
    (type !== 'combo' || kind === 'column' || kind === 'line') &&
    isListOf(values, points, isPointValue) &&
    (!xyChart(type) || isListOf(xValues, points, isPointValue)) &&
    (type !== 'bubble' || isListOf(sizes, points, isPointValue))
  )
}

/**
 * The guard vouches for the fields tested here only. Others, such as `lineWidth` or `bubbleScale`,
 * can hold anything in a stored record, so drawing passes them through `storedNumber`.
 */
export function validPptxChart(chart: unknown): chart is ImportedChart {
  if (!isRecord(chart)) return false
  const { type, title, labels, plotBounds, categoryTitle, valueTitle, series }: Unchecked<ImportedChart> = chart
  if (!kinds.has(type) || typeof title !== 'string') return false
  // This comes before the series, whose lists are all measured against the number of labels.
  if (!Array.isArray(labels) || labels.length < 1 || labels.length > pptxChartPoints) return false
  return (
    labels.every(isText) &&
    (plotBounds === undefined ||
      isListOf(plotBounds, 4, value => typeof value === 'number' && value >= 0 && value <= 1)) &&
    isOptionalText(categoryTitle) &&
    isOptionalText(valueTitle) &&
    Array.isArray(series) &&
    series.length >= 1 &&
    series.length <= seriesLimit &&
    series.every(entry => isSeries(entry, type, labels.length))
  )
}
