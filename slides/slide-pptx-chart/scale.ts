// The scales of value axes: where they begin and end, their steps, and where a value lies.
import type { ChartAxis } from '../chart-types.ts'
import { chartNumber, roundToDigits } from './label-text.ts'

const maxTicks = 25

export interface AxisLimits {
  min: number
  max: number
  unit: number
}

export interface Axis extends AxisLimits {
  position(value: number): number
}

export interface ValueScale extends Axis {
  text(value: number): string
}

/** A number of a stored chart, or nothing: the record's check leaves most of them to the drawing. */
export const storedNumber = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined

function storedLimits(axis: ChartAxis | undefined) {
  const unit = storedNumber(axis?.majorUnit) ?? 0
  return { min: storedNumber(axis?.min), max: storedNumber(axis?.max), unit: unit > 0 ? unit : undefined }
}

/** A step that people count in, about a fifth of the span. */
function niceInterval(span: number): number {
  const base = 10 ** Math.floor(Math.log10(span / 5))
  return base * ([1, 2, 2.5, 5].find(step => step * base >= span / 6) ?? 10)
}

const stepsIn = (value: number, unit: number) => roundToDigits(value / unit, 12)

/** The ticks of an axis, however many its record asks for. */
export function axisTicks({ min, max, unit }: AxisLimits): number[] {
  const first = Math.ceil(stepsIn(min, unit))
  const ticks: number[] = []
  while (ticks.length < maxTicks) {
    const tick = (first + ticks.length) * unit
    if (!(tick <= max + 0.001 * unit)) break
    ticks.push(tick)
  }
  return ticks
}

/** An axis that runs from one place on the page to the other. */
export function createAxis(limits: AxisLimits, from: number, to: number): Axis {
  const { min, max } = limits
  return { ...limits, position: value => from + ((value - min) / (max - min)) * (to - from) }
}

/**
 * The scale of a chart with bars or lines over categories. It always holds zero, unless the file says otherwise.
 */
export function createValueScale(
  axis: ChartAxis & { numberFormat?: string },
  values: readonly number[],
  isPercent: boolean,
  from: number,
  to: number,
): ValueScale {
  const fixed = storedLimits(axis)
  const dataMin = Math.min(0, ...values)
  const dataMax = Math.max(0, ...values)
  const span = (fixed.max ?? dataMax) - (fixed.min ?? dataMin)
  const unit = fixed.unit ?? (isPercent ? 0.2 : niceInterval(span > 0 ? span : 1))

  const roundMin = isPercent ? (dataMin < 0 ? -1 : 0) : Math.floor(stepsIn(dataMin, unit)) * unit
  const min = fixed.min ?? roundMin
  const roundMax = isPercent ? 1 : Math.ceil(stepsIn(dataMax, unit)) * unit || (min < 0 ? 0 : unit)
  const asked = fixed.max ?? roundMax
  const max = asked > min ? asked : min + unit
  return {
    ...createAxis({ min, max, unit }, from, to),
    text: value => chartNumber(value, axis.numberFormat, isPercent),
  }
}

/** The limits of the axes of scatter, bubble and radar charts, at least one long. */
export function axisLimits(axis: ChartAxis | undefined, values: readonly number[]): AxisLimits {
  const fixed = storedLimits(axis)
  const min = fixed.min ?? Math.min(0, ...values)
  const peak = Math.max(min + 1, ...values)
  const max = fixed.max !== undefined && fixed.max > min ? fixed.max : undefined
  const unit = fixed.unit ?? niceInterval((max ?? peak) - min)
  return { min, max: max ?? Math.ceil(stepsIn(peak, unit)) * unit, unit }
}
