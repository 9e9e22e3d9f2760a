// What a chart's numbers look like as a grid, and a chart with the numbers of the grid.
import { t } from '../../common/i18n.ts'
import type { ChartData, ChartSeries, ImportedChart } from '../../slides/chart-types.ts'
import { chartPointLimit, validChartData } from '../../slides/slide-data-objects.ts'
import { pptxChartPoints, validPptxChart } from '../../slides/slide-pptx-chart.ts'
import type { SlideObject } from '../../slides/types.ts'
import type { GridColumn, GridContent } from './data-grid.ts'

const ownLabelLimit = 80
const importedLabelLimit = 200

type ChartFields = Pick<SlideObject, 'chartData' | 'pptxChart'>

export interface ChartGrid {
  content: GridContent
  /** Nothing when the numbers make no chart. */
  toChart(values: readonly (readonly string[])[]): ChartFields | undefined
}

const rowWords = () => ({ add: t('添加数据项'), remove: t('删除末项') })
const labelColumn = (maxLength: number): GridColumn => ({ label: t('类别'), kind: 'label', maxLength })
const newLabel = (number: number) => t('类别 {0}', [number])

function ownChart(data: ChartData): ChartGrid {
  // Always two columns. The content names no limit for columns, so the grid offers no buttons for
  // them and a paste can't widen it.
  const columns: GridColumn[] = [labelColumn(ownLabelLimit), { label: t('数值'), kind: 'number', required: true }]
  return {
    content: {
      values: data.map(({ label, value }) => [label, String(value)]),
      column: index => columns[index]!,
      rows: { limit: chartPointLimit, ...rowWords() },
      // The value is required, so a new row starts with 0 and not with an empty field.
      newRow: number => [newLabel(number), '0'],
    },
    toChart(values) {
      // Number('') would be 0 and pass for a real value. An empty text becomes NaN instead: '12.5'
      // gives 12.5, '' gives NaN.
      const chartData = values.map(([label = '', value = '']) => ({ label, value: Number(value || Number.NaN) }))
      return validChartData(chartData) ? { chartData } : undefined
    },
  }
}

type ValueList = 'values' | 'xValues' | 'sizes'

/** The lists of each series that have a column of their own, in the order to show. */
function valueLists({ type }: ImportedChart): { list: ValueList; axis?: string }[] {
  // The single entry matters beyond this function: importedChart takes a list of length one as the
  // sign that the chart has a column of labels.
  if (type !== 'scatter' && type !== 'bubble') return [{ list: 'values' }]
  const axes: { list: ValueList; axis: string }[] = [
    { list: 'xValues', axis: 'X' },
    { list: 'values', axis: 'Y' },
  ]
  return type === 'scatter' ? axes : [...axes, { list: 'sizes', axis: t('气泡大小') }]
}

/**
 * Cuts the list or fills it with null: two entries resized to three gain a null at the end,
 * resized to one they lose the second.
 */
const resized = <T>(list: readonly (T | null)[], length: number): (T | null)[] =>
  Array.from({ length }, (_, index) => list[index] ?? null)

function importedChart(chart: ImportedChart): ChartGrid {
  const lists = valueLists(chart)
  const hasLabels = lists.length === 1
  // How many columns stand before the numbers. Reading a row back has to add the same offset.
  const first = hasLabels ? 1 : 0
  // One entry for each column of numbers, series by series. Two scatter series give X and Y of
  // series 0, then X and Y of series 1; position tells which series a column belongs to.
  const cells = chart.series.flatMap((series, position) => lists.map(each => ({ ...each, series, position })))
  const columns = cells.map(({ series, axis }, index): GridColumn => {
    // A series without a name is called by the number of its column in the grid, counted from 1:
    // after a label column the first one is number 2.
    const name = series.name || t('列 {0}', [first + index + 1])
    return { label: axis ? `${name} · ${axis}` : name, kind: 'number' }
  })
  // Added after the headings are made, so that the columns line up with the rows below, which also
  // begin with the label.
  if (hasLabels) columns.unshift(labelColumn(importedLabelLimit))

  return {
    content: {
      values: chart.labels.map((label, row) => [
        ...(hasLabels ? [label] : []),
        ...cells.map(({ series, list }) => String(series[list]?.[row] ?? '')),
      ]),
      column: index => columns[index]!,
      rows: { limit: pptxChartPoints, ...rowWords() },
      newRow: number => [...(hasLabels ? [newLabel(number)] : []), ...cells.map(() => '0')],
    },
    toChart(values) {
      const count = values.length
      const series = chart.series.map((old, position): ChartSeries => {
        // A shallow copy keeps what the grid doesn't show. The lists are replaced and not written
        // into, so the old chart stays as it was.
        const next = { ...old }
        for (const [index, cell] of cells.entries()) {
          // Columns of other series are skipped here, not filtered out before, because index has
          // to count across all series to find the column in the row.
          if (cell.position !== position) continue
          // An empty field becomes null, a gap, while the text '0' is not empty and stays a zero.
          // This reverses how the gaps were turned into empty texts for the grid.
          next[cell.list] = values.map(row => (row[first + index] ? Number(row[first + index]) : null))
        }
        // Rows come and go only at the end, so the remaining colours still belong to their points;
        // the same holds for the data labels.
        if (old.pointColors) next.pointColors = resized(old.pointColors, count)
        if (old.dataLabels) next.dataLabels = resized(old.dataLabels, count)
        return next
      })
      // Without a label column the labels are numbered afresh from 1, to match the count of rows.
      const labels = values.map(([label = ''], row) => (hasLabels ? label : String(row + 1)))
      const pptxChart = { ...chart, labels, series }
      return validPptxChart(pptxChart) ? { pptxChart } : undefined
    },
  }
}

/** Nothing for an object that is no chart. */
export function chartGrid({ pptxChart, chartData }: ChartFields): ChartGrid | undefined {
  // An imported chart goes first if both fields are set, and its toChart writes back to the same
  // field that was read.
  if (pptxChart) return importedChart(pptxChart)
  return chartData && ownChart(chartData)
}
