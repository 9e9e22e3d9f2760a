// What a bench reports: the program's time beside the time of the same work done bare, in one run.

export interface Measure {
  name: string
  ms: number
  bareMs: number
  /** The highest ratio that is still good; without one the ratio is only told. */
  limit?: number
}

export function describeMeasure({ name, ms, bareMs, limit }: Measure): string {
  const ratio = ms / bareMs
  const verdict = limit === undefined ? '' : ` (at most ${limit}${ratio > limit ? ': MISSED' : ''})`
  return `${name}: ${ratio.toFixed(2)} times bare${verdict}, ${Math.round(ms)} ms against ${Math.round(bareMs)} ms`
}
