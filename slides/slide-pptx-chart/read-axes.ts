// Finds and reads the axes of a chart part. A missing axis reads like one without settings.
import type { ChartAxis, ImportedChart } from '../chart-types.ts'
import {
  cacheValues,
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
import { defaultGridColor, defaultTextColor } from './frame.ts'
import { textLimit } from './record.ts'

/**
 * Turns the axis elements of a chart part into the axis fields of an `ImportedChart`. `findAxes`
 * comes first: it decides which elements serve as category, value, x and secondary axis, and the
 * readers work on its result. The small helpers between them accept a missing axis, so the readers
 * check only for the secondary one. Colours go through the caller's `color` function, which gets a
 * fill element and a fallback.
 */
type Axis = Element | undefined

export interface AxisElements {
  category: Axis
  value: Axis
  /** The horizontal one on charts with values on both axes. */
  x: Axis
  /** Of the lines of a combined chart. */
  secondary: Axis
}

/**
 * Groups name their axes by id, so category and value axes are matched by id; if none matches, the
 * first of its kind serves. With columns on axes 1 and 2 and lines on 1 and 4, value axis 2
 * becomes `value` and 4 `secondary`.
 */
export function findAxes(plotArea: Element | undefined, main: Element, lines: Element | undefined, isXy: boolean) {
  const idsOf = (group: Element | undefined) => childrenOf(group, 'axId').map(id => id.getAttribute('val'))
  const hasId = (ids: readonly (string | null)[]) => (axis: Element) => ids.includes(settingOf(axis, 'axId') ?? null)
  const isOwn = hasId(idsOf(main))
  const isUsed = hasId([...idsOf(main), ...idsOf(lines)])
  const valueAxes = childrenOf(plotArea, 'valAx')
  const categoryAxes = childrenOf(plotArea, 'catAx')
  const isHorizontal = (axis: Element) => ['b', 't'].includes(settingOf(axis, 'axPos') ?? '')
  // Both axes of an xy chart can be `valAx` elements of the same group, so the horizontal one is
  // set aside before the value axis is looked for.
  const x = isXy ? valueAxes.find(isHorizontal) : undefined
  const value = valueAxes.find(axis => axis !== x && isOwn(axis)) ?? valueAxes[0]
  const axes: AxisElements = {
    category: categoryAxes.find(isOwn) ?? categoryAxes[0],
    value,
    x,
    secondary: lines && valueAxes.find(axis => axis !== value && isUsed(axis)),
  }
  return axes
}

function readLimits(axis: Axis): Pick<ChartAxis, 'min' | 'max' | 'majorUnit'> {
  const scaling = childOf(axis, 'scaling')
  return { min: numberOf(scaling, 'min'), max: numberOf(scaling, 'max'), majorUnit: numberOf(axis, 'majorUnit') }
}

const isVisible = (axis: Axis) => !flagOf(axis, 'delete')
const hasHiddenLabels = (axis: Axis) => settingOf(axis, 'tickLblPos') === 'none'
const formatOf = (axis: Axis) => childOf(axis, 'numFmt')?.getAttribute('formatCode') ?? undefined
/**
 * Null says that the axis has no line colour of its own; the text colour below falls back to a
 * real colour instead.
 */
const lineColor = (axis: Axis, color: ReadColor) => color(childOf(axis, 'spPr', 'ln', 'solidFill'), null)
const textColor = (axis: Axis, color: ReadColor) =>
  color(firstBelow(childOf(axis, 'txPr'), 'solidFill'), defaultTextColor)

function readTitle(axis: Axis): string | undefined {
  const source = childOf(axis, 'title', 'tx')
  // The cached value serves a title without text of its own, such as one linked to a cell.
  const title = textBelow(source) || cacheValues(source)[0] || ''
  return title.trim().slice(0, textLimit) || undefined
}

export function readXAxis(axis: Axis): ImportedChart['xAxis'] {
  return withoutGaps({ ...readLimits(axis), visible: isVisible(axis), grid: !!childOf(axis, 'majorGridlines') })
}

export function readGrid({ value }: AxisElements, color: ReadColor) {
  const lines = childOf(value, 'majorGridlines')
  return { grid: !!lines, gridColor: color(firstBelow(lines, 'solidFill'), defaultGridColor) }
}

export function readAxes({ category, value, secondary }: AxisElements, color: ReadColor): Partial<ImportedChart> {
  // The main axis keeps its format only if it has a percent sign: `0%` stays, `0.0` is dropped.
  // The secondary axis keeps either.
  const format = formatOf(value)
  return {
    categoryAxis: isVisible(category),
    valueAxis: isVisible(value),
    categoryTitle: readTitle(category),
    valueTitle: readTitle(value),
    hideCategoryLabels: hasHiddenLabels(category),
    hideValueLabels: hasHiddenLabels(value),
    categoryLine: lineColor(category, color),
    valueLine: lineColor(value, color),
    valueTick: settingOf(value, 'majorTickMark'),
    ...readLimits(value),
    numberFormat: format?.includes('%') ? format : undefined,
    secondaryAxis:
      secondary &&
      withoutGaps({
        ...readLimits(secondary),
        numberFormat: formatOf(secondary),
        visible: isVisible(secondary),
        color: textColor(secondary, color),
      }),
    reverseCategories: settingOf(childOf(category, 'scaling'), 'orientation') === 'maxMin',
    categoryColor: textColor(category, color),
    valueColor: textColor(value, color),
  }
}
