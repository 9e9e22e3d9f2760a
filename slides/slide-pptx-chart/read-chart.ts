// Reads the chart part of an imported file into a record of its own, from the values that the part keeps.
import type { ImportedChart, ImportedChartKind } from '../chart-types.ts'
import {
  allBelow,
  cacheValues,
  childOf,
  childrenOf,
  firstBelow,
  flagOf,
  numberOf,
  parseNumber,
  type ReadColor,
  settingOf,
  textBelow,
  withoutGaps,
} from './chart-xml.ts'
import { seriesColor } from './frame.ts'
import { chartDate } from './label-text.ts'
import { findAxes, readAxes, readGrid, readXAxis } from './read-axes.ts'
import { type ChartContext, findName, readPointFills, readSeries, type SeriesElement } from './read-series.ts'
import { pptxChartPoints, seriesLimit, textLimit, validPptxChart, xyChart } from './record.ts'

const kindsByGroup: ReadonlyMap<string, ImportedChartKind> = new Map([
  ['barChart', 'column'],
  ['lineChart', 'line'],
  ['pieChart', 'pie'],
  ['doughnutChart', 'doughnut'],
  ['scatterChart', 'scatter'],
  ['bubbleChart', 'bubble'],
  ['radarChart', 'radar'],
])

const barGroupings = ['standard', 'clustered', 'stacked', 'percentStacked']
/** In hundredths of a point. */
const defaultTitleSize = 1600
const emuPerHundredthPoint = 127
const defaultTitleColor = '#20253b'

interface ChartGroups {
  type: ImportedChartKind
  main: Element
  /** The lines over the columns of a combined chart. */
  lines?: Element
}

/** One group of a known kind, or upright columns with lines; stacked columns can't be combined. */
function readGroups(plotArea: Element | undefined): ChartGroups | undefined {
  const groups = [...(plotArea?.children ?? [])].filter(({ localName }) => localName.endsWith('Chart'))
  const [main, second] = groups
  if (!main || groups.length > 2) return undefined
  if (second) {
    const bars = groups.find(({ localName }) => localName === 'barChart')
    const lines = groups.find(({ localName }) => localName === 'lineChart')
    if (!bars || !lines || settingOf(bars, 'barDir') !== 'col') return undefined
    if (!['clustered', 'standard'].includes(settingOf(bars, 'grouping') ?? 'clustered')) return undefined
    return (settingOf(lines, 'grouping') ?? 'standard') === 'standard'
      ? { type: 'combo', main: bars, lines }
      : undefined
  }
  const kind = kindsByGroup.get(main.localName)
  const grouping = settingOf(main, 'grouping') ?? 'standard'
  const isKnown = main.localName === 'barChart' ? barGroupings.includes(grouping) : grouping === 'standard'
  if (!kind || !isKnown) return undefined
  return { type: kind === 'column' && settingOf(main, 'barDir') === 'bar' ? 'bar' : kind, main }
}

/** Where the file puts the plot, when it does so in fractions of the whole chart. */
function readPlotBounds(plotArea: Element | undefined): ImportedChart['plotBounds'] {
  const layout = childOf(plotArea, 'layout', 'manualLayout')
  if (settingOf(layout, 'xMode') !== 'edge' || settingOf(layout, 'yMode') !== 'edge') return undefined
  const [x = -1, y = -1, width = 0, height = 0] = ['x', 'y', 'w', 'h'].map(name => numberOf(layout, name))
  const fits = (start: number, length: number) => start >= 0 && length > 0.05 && length <= 1 && start + length <= 1.001
  return fits(x, width) && fits(y, height) ? [x, y, width, height] : undefined
}

/** `onlyName` is that of the series, when there is one alone: programs write it where they write the title themselves. */
function readTitle(chart: Element | undefined, onlyName: string | undefined, color: ReadColor, scale: number) {
  const title = childOf(chart, 'title')
  const isAutomatic = title && !childOf(title, 'tx') && !flagOf(chart, 'autoTitleDeleted')
  // What the text itself doesn't set comes from its paragraph.
  const looks = ['rPr', 'defRPr'].map(name => firstBelow(title, name))
  const size = looks.map(look => parseNumber(look?.getAttribute('sz'))).find(Boolean) ?? defaultTitleSize
  const fill = looks.map(look => childOf(look, 'solidFill')).find(Boolean)
  return {
    title: isAutomatic ? onlyName || 'Chart Title' : textBelow(title).slice(0, textLimit),
    titleSize: size * emuPerHundredthPoint * scale,
    titleColor: color(fill, defaultTitleColor),
  }
}

function readCircular({ type, mainGroup, count, color }: ChartContext, series: Element) {
  const fills = readPointFills(series)
  const hole = (numberOf(mainGroup, 'holeSize') ?? 50) / 100
  return {
    pointColors: Array.from({ length: count }, (_, index) => color(fills.get(index), seriesColor(index))),
    hole: type === 'pie' ? 0 : Math.min(0.9, Math.max(0.1, hole)),
    firstAngle: numberOf(mainGroup, 'firstSliceAng') ?? 0,
  }
}

interface Points {
  labels: string[]
  /** Whether any series has a value. */
  hasValues: boolean
}

/** Files of old Macs count the days from 1904 on. */
const macDays = 1462

/** The names that a series gives to its points; days are kept as numbers. */
function readNames(series: Element): (string | undefined)[] {
  const source = childOf(series, 'cat')
  const format = firstBelow(source, 'formatCode')?.textContent ?? ''
  const skipped = flagOf(series.ownerDocument.documentElement, 'date1904') ? macDays : 0
  return cacheValues(source).map(text => {
    const number = parseNumber(text)
    return number === undefined ? text : (chartDate(number + skipped, format) ?? text)
  })
}

/** The names of the points; points of scatter and bubble charts have only numbers. */
function readPoints(series: readonly Element[], isXy: boolean): Points {
  const textsOf = (name: string) => series.map(element => cacheValues(childOf(element, name)))
  const names = isXy ? textsOf('xVal') : series.map(readNames)
  const values = textsOf(isXy ? 'yVal' : 'val')
  const count = Math.max(...[...names, ...values].map(({ length }) => length))
  const labels = Array.from({ length: count }, (_, index) => {
    const name = isXy ? undefined : names.map(texts => texts[index]).find(text => text !== undefined)
    return (name ?? `${index + 1}`).slice(0, textLimit)
  })
  return { labels, hasValues: values.flat().some(text => parseNumber(text) !== undefined) }
}

const hasTooManyPoints = (series: Element) =>
  allBelow(series, 'ptCount').some(count => (parseNumber(count.getAttribute('val')) ?? 0) > pptxChartPoints)

/** Nothing for charts of other kinds, and for those without a value or with too much of anything. */
export function readPptxChart(document: Document, color: ReadColor, scale: number): ImportedChart | undefined {
  const root = document.documentElement
  const chart = childOf(root, 'chart')
  const plotArea = childOf(chart, 'plotArea')
  const groups = readGroups(plotArea)
  if (!groups) return undefined
  const { type, main, lines } = groups
  const isCircular = type === 'pie' || type === 'doughnut'
  const isXy = xyChart(type)
  const seriesOf = (group: Element | undefined) =>
    childrenOf(group, 'ser').map((element): SeriesElement => ({ element, group: group! }))
  const series = [...seriesOf(main), ...seriesOf(lines)]
  const first = series[0]?.element
  if (!first || series.length > (isCircular ? 1 : seriesLimit)) return undefined
  if (series.some(({ element }) => hasTooManyPoints(element))) return undefined
  const { labels, hasValues } = readPoints(
    series.map(({ element }) => element),
    isXy,
  )
  if (!hasValues) return undefined

  const axes = findAxes(plotArea, main, lines, isXy)
  const secondaryAxisId = settingOf(axes.secondary, 'axId')
  const context = { type, isXy, mainGroup: main, count: labels.length, secondaryAxisId, color, scale }
  const chartLabels = childOf(main, 'dLbls') ?? childOf(first, 'dLbls')
  const legend = childOf(chart, 'legend')
  const record = withoutGaps<ImportedChart>({
    type,
    labels,
    series: series.map((element, index) => readSeries(element, index, context)),
    grouping: settingOf(main, 'grouping'),
    plotBounds: readPlotBounds(plotArea),
    ...(isCircular && readCircular(context, first)),
    ...readTitle(chart, series.length === 1 ? findName(first) : undefined, color, scale),
    legend: legend ? (settingOf(legend, 'legendPos') ?? 'b') : null,
    background: color(childOf(root, 'spPr', 'solidFill'), 'none'),
    ...readGrid(axes, color),
    gap: numberOf(main, 'gapWidth') ?? 150,
    labelsVisible: !!flagOf(chartLabels, 'showVal'),
    labelsPercent: !!flagOf(chartLabels, 'showPercent'),
    ...(isXy && {
      scatterStyle: settingOf(main, 'scatterStyle'),
      bubbleScale: numberOf(main, 'bubbleScale') ?? 100,
      xAxis: readXAxis(axes.x),
    }),
    radarStyle: type === 'radar' ? settingOf(main, 'radarStyle') : undefined,
    blanks: type === 'line' ? (settingOf(chart, 'dispBlanksAs') ?? 'gap') : undefined,
    ...readAxes(axes, color),
  })
  return validPptxChart(record) ? record : undefined
}
