// What a bench reports: the program's time, where it can be beside the time of the same work done bare in the
// same run, so that the figure means the same on every machine.

export interface Measure {
  name: string
  ms: number
  bareMs?: number
  /** The highest ratio to the bare time that is still good, or without one the longest time in ms. */
  limit?: number
}

const figure = ({ ms, bareMs }: Measure) => (bareMs === undefined ? ms : ms / bareMs)

export function isMissed(measure: Measure): boolean {
  return measure.limit !== undefined && figure(measure) > measure.limit
}

export function describeMeasure(measure: Measure): string {
  const { name, ms, bareMs, limit } = measure
  const verdict = limit === undefined ? '' : ` (at most ${limit}${isMissed(measure) ? ': MISSED' : ''})`
  if (bareMs === undefined) return `${name}: ${ms.toFixed(1)} ms${verdict}`
  const times = `${Math.round(ms)} ms against ${Math.round(bareMs)} ms`
  return `${name}: ${figure(measure).toFixed(2)} times bare${verdict}, ${times}`
}

export function median(values: readonly number[]): number {
  const sorted = values.toSorted((a, b) => a - b)
  const middle = sorted.length / 2
  return ((sorted[Math.ceil(middle) - 1] ?? Number.NaN) + (sorted[Math.floor(middle)] ?? Number.NaN)) / 2
}
