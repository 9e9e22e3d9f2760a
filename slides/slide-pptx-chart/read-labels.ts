// Reads the data labels of a series: settings of the chart, of the series and of single points.
import type { DataLabelStyle } from '../chart-types.ts'
import {
  allBelow,
  childOf,
  childrenOf,
  firstBelow,
  flagOf,
  numberOf,
  type ReadColor,
  settingOf,
  textBelow,
  withoutGaps,
} from './chart-xml.ts'
import { textLimit } from './record.ts'

const formatLimit = 80

function readOffset(labels: Element): [number, number] | undefined {
  const layout = childOf(labels, 'layout', 'manualLayout')
  const [x, y] = [numberOf(layout, 'x'), numberOf(layout, 'y')]
  if (x === undefined && y === undefined) return undefined
  const hold = (shift = 0) => Math.min(1, Math.max(-1, shift))
  return [hold(x), hold(y)]
}

/** What an element leaves open is inherited, but for a text and a shift of its own. */
function readStyle(labels: Element | undefined, inherited: DataLabelStyle, color: ReadColor): DataLabelStyle {
  if (!labels) return inherited
  const format = childOf(labels, 'numFmt')?.getAttribute('formatCode')?.slice(0, formatLimit)
  const fill = firstBelow(childOf(labels, 'txPr'), 'solidFill')
  return withoutGaps({
    value: flagOf(labels, 'showVal') ?? inherited.value,
    percent: flagOf(labels, 'showPercent') ?? inherited.percent,
    category: flagOf(labels, 'showCatName') ?? inherited.category,
    hidden: flagOf(labels, 'delete') ?? inherited.hidden,
    position: settingOf(labels, 'dLblPos') ?? inherited.position,
    format: format || inherited.format,
    color: fill ? color(fill, inherited.color) : inherited.color,
    offset: readOffset(labels),
    text: textBelow(childOf(labels, 'tx', 'rich')).slice(0, textLimit) || undefined,
  })
}

const isShown = ({ hidden, value, percent, category, text }: DataLabelStyle) =>
  !hidden && !!(value || percent || category || text)

/** One entry for each point, null where no label stands; nothing when the file says nothing about labels. */
export function readChartLabels(
  chartLabels: Element | undefined,
  series: Element,
  valueName: string,
  count: number,
  color: ReadColor,
): (DataLabelStyle | null)[] | undefined {
  const seriesLabels = childOf(series, 'dLbls')
  if (!seriesLabels && !chartLabels) return undefined
  const [format] = allBelow(childOf(series, valueName), 'formatCode')
  const cellStyle = withoutGaps({ format: format?.textContent.slice(0, formatLimit) || undefined })
  const style = readStyle(seriesLabels, readStyle(chartLabels, cellStyle, color), color)
  const ownLabels = new Map(
    [...childrenOf(chartLabels, 'dLbl'), ...childrenOf(seriesLabels, 'dLbl')].map(label => [
      numberOf(label, 'idx'),
      label,
    ]),
  )
  return Array.from({ length: count }, (_, index) => {
    const pointStyle = readStyle(ownLabels.get(index), style, color)
    return isShown(pointStyle) ? pointStyle : null
  })
}
