// Reads one series of a chart part.
import type { ChartSeries, ImportedChartKind } from '../chart-types.ts'
import {
  cacheValues,
  childOf,
  childrenOf,
  firstBelow,
  flagOf,
  numberOf,
  parseNumber,
  type ReadColor,
  settingOf,
  withoutGaps,
} from './chart-xml.ts'
import { seriesColor } from './frame.ts'
import { readChartLabels } from './read-labels.ts'
import { textLimit } from './record.ts'

/** 1.5 pt. */
const defaultLineWidthEmu = 19_050
const defaultTrendColor = '#c0822b'
/**
 * Eight hex digits, the last two being an alpha of zero, so the bar is there but nothing of it
 * shows.
 */
const transparent = '#ffffff00'
const shownMarkers: ReadonlySet<string | undefined> = new Set(['circle', 'diamond', 'square', 'triangle'])

/** What all series of a chart have in common. */
export interface ChartContext {
  type: ImportedChartKind
  /** Points have values on both axes. */
  isXy: boolean
  /**
   * In a combo chart this is the group of the bars, also while a line series is read; the series'
   * own group comes with its `SeriesElement`.
   */
  mainGroup: Element
  /** Points of every series. */
  count: number
  /** Id of the second value axis. */
  secondaryAxisId?: string
  color: ReadColor
  /** Page units in an EMU. */
  scale: number
}

export interface SeriesElement {
  element: Element
  /** The chart group that it stands in. */
  group: Element
}

/** The texts as a list of numbers, null where there is none. */
const toNumbers = (texts: readonly (string | undefined)[], count: number) =>
  Array.from({ length: count }, (_, index) => parseNumber(texts[index]) ?? null)

/** Nothing for a series without a name. */
export function findName(series: Element): string | undefined {
  // The cached value goes first, and `||` lets an empty one fall through to the first `v` below.
  // The result can still be undefined or empty, so `readSeries` puts "Series 1" and so on in its
  // place.
  const source = childOf(series, 'tx')
  return (cacheValues(source)[0] || firstBelow(source, 'v')?.textContent)?.slice(0, textLimit)
}

/** The fills of single points, by index. */
export function readPointFills(series: Element | undefined): Map<number | undefined, Element> {
  // A point without an `idx` lands under the key undefined, which lookups by a point's index don't
  // reach.
  const fills = new Map<number | undefined, Element>()
  for (const point of childrenOf(series, 'dPt')) {
    const fill = childOf(point, 'spPr', 'solidFill')
    // Points without a solid fill get no entry, so each caller chooses its own fallback: a palette
    // colour for slices, null for bars.
    if (fill) fills.set(numberOf(point, 'idx'), fill)
  }
  return fills
}

function readPointColors(series: Element, { count, color }: ChartContext): ChartSeries['pointColors'] {
  const fills = readPointFills(series)
  // The list has one entry per point, as the record's check demands. With four points and a fill
  // on index 2 alone, it is null, null, the colour, null; with no fill at all the whole list is
  // dropped.
  const colors = Array.from({ length: count }, (_, index) => color(fills.get(index), null))
  return colors.some(Boolean) ? colors : undefined
}

function readTrend(series: Element, color: ReadColor): ChartSeries['trend'] {
  const line = childOf(series, 'trendline')
  // A series without a trend line also ends here, because its type is then undefined.
  if (settingOf(line, 'trendlineType') !== 'linear') return undefined
  return {
    name: childOf(line, 'name')?.textContent ?? '',
    color: color(firstBelow(line, 'solidFill'), defaultTrendColor),
  }
}

function readError(series: Element): ChartSeries['error'] {
  const bars = childOf(series, 'errBars')
  const type = settingOf(bars, 'errValType')
  // Only vertical bars are kept, as the drawing has no horizontal ones.
  if (settingOf(bars, 'errDir') !== 'y') return undefined
  // For `stdErr` the amount plays no part later: the drawing works out the deviation from the
  // points themselves.
  if (type !== 'stdErr' && type !== 'fixedVal' && type !== 'percentage') return undefined
  return withoutGaps({
    type,
    direction: settingOf(bars, 'errBarType'),
    amount: numberOf(bars, 'val') ?? 0,
    cap: !flagOf(bars, 'noEndCap'),
  })
}

function readSmooth(series: Element, group: Element, mainGroup: Element): boolean | undefined {
  const scatterStyle = settingOf(mainGroup, 'scatterStyle')
  // With `??` instead of `||`, a false on the series still overrules a true on its group.
  const isSmooth = flagOf(series, 'smooth') ?? flagOf(group, 'smooth')
  return isSmooth || scatterStyle?.startsWith('smooth')
}

/** Bars without a fill carry those above them, so they stay invisible. */
function readBarColor(shape: Element | undefined, fill: Element | undefined, index: number, color: ReadColor): string {
  const outlineFill = childOf(shape, 'ln', 'solidFill')
  // This must come before the normal fill: a bar with `noFill` would otherwise get the palette
  // colour and cover what is meant to look empty.
  if (childOf(shape, 'noFill')) return outlineFill ? color(outlineFill, seriesColor(index)) : transparent
  return color(fill, seriesColor(index))
}

export function readSeries({ element, group }: SeriesElement, index: number, context: ChartContext): ChartSeries {
  const { type, isXy, mainGroup, count, secondaryAxisId, color, scale } = context
  const valueName = isXy ? 'yVal' : 'val'
  const shape = childOf(element, 'spPr')
  const outline = childOf(shape, 'ln')
  const markerElement = childOf(element, 'marker')
  const fill = childOf(shape, 'solidFill') ?? childOf(markerElement, 'spPr', 'solidFill')
  // The series' own group decides here, not just the chart's type, so in a combo chart the lines
  // take the outline's colour and the columns their fill.
  const isDrawnAsLine = group.localName === 'lineChart' || type === 'radar' || type === 'scatter'
  // Charts of single points are written as lines without a colour.
  const hideLine = isDrawnAsLine && !!childOf(outline, 'noFill')
  // A listed symbol shows markers. Any other, or none given, shows them only when the line is
  // hidden, so that the series doesn't vanish; `none` keeps them off even then.
  const symbol = settingOf(markerElement, 'symbol')
  // A width of 0 counts as missing here and gets the default too.
  const lineWidthEmu = parseNumber(outline?.getAttribute('w')) || defaultLineWidthEmu
  // Lists are padded with null or cut to the common count, so values, x values and sizes stay
  // aligned by index.
  const numbersOf = (name: string) => toNumbers(cacheValues(childOf(element, name)), count)
  return withoutGaps<ChartSeries>({
    name: findName(element) || `Series ${index + 1}`,
    values: numbersOf(valueName),
    color: isDrawnAsLine
      ? color(childOf(outline, 'solidFill') ?? fill, seriesColor(index))
      : readBarColor(shape, fill, index, color),
    pointColors: group.localName === 'barChart' ? readPointColors(element, context) : undefined,
    dataLabels: readChartLabels(childOf(group, 'dLbls'), element, valueName, count, color),
    lineWidth: lineWidthEmu * scale,
    hideLine: hideLine || undefined,
    marker: shownMarkers.has(symbol) || (hideLine && symbol !== 'none'),
    smooth: readSmooth(element, group, mainGroup),
    ...(isXy && { xValues: numbersOf('xVal'), trend: readTrend(element, color), error: readError(element) }),
    ...(type === 'bubble' && { sizes: numbersOf('bubbleSize') }),
    ...(type === 'combo' && {
      kind: group.localName === 'lineChart' ? 'line' : 'column',
      secondary:
        secondaryAxisId !== undefined &&
        childrenOf(group, 'axId').some(id => id.getAttribute('val') === secondaryAxisId),
    }),
  })
}
