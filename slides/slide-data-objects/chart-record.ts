// The record of a bar chart: its limits and its check.
import type { ChartData } from '../chart-types.ts'

export const chartPointLimit = 20
const labelLimit = 80
const valueLimit = 999_999_999

/**
 * NaN and infinite values fail the `<=` test. The `?? {}` gives a null point no fields, so it
 * fails the string test instead of throwing when it is destructured.
 */
export function validChartData(data: unknown): data is ChartData {
  if (!Array.isArray(data) || data.length < 1 || data.length > chartPointLimit) return false
  return data.every((point: { label?: unknown; value?: unknown } | null | undefined) => {
    const { label, value } = point ?? {}
    return (
      typeof label === 'string' &&
      label.length <= labelLimit &&
      typeof value === 'number' &&
      Math.abs(value) <= valueLimit
    )
  })
}
