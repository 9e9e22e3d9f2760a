// Where the values of bars and lines begin and end on the value axis.
import type { ChartSeries, ImportedChart } from '../chart-types.ts'
import { isPercentStacked, isStacked } from './frame.ts'

export interface PlottedPoint {
  low: number
  high: number
  /** The value, or its share on charts that fill up to 100 %. */
  amount: number
}

export interface PlottedSeries {
  series: ChartSeries
  /** Nothing where a value is missing. */
  points: (PlottedPoint | undefined)[]
}

export function plotSeries(chart: ImportedChart): PlottedSeries[] {
  const readsBlankAsZero = chart.type === 'line' && chart.blanks === 'zero'
  // Values above and below zero stack apart.
  const stacks = chart.labels.map((_, index) => ({
    total: chart.series.reduce((sum, { values }) => sum + Math.abs(values[index] ?? 0), 0),
    above: 0,
    below: 0,
  }))
  return chart.series.map(series => {
    const points = stacks.map((stack, index) => {
      const value = series.values[index] ?? (readsBlankAsZero ? 0 : undefined)
      if (value === undefined) return undefined
      const amount = isPercentStacked(chart) ? value / (stack.total || 1) : value
      if (!isStacked(chart)) return { low: 0, high: amount, amount }
      const side = value < 0 ? 'below' : 'above'
      const low = stack[side]
      stack[side] += amount
      return { low, high: stack[side], amount }
    })
    return { series, points }
  })
}
