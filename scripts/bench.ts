// `npm run bench`: measures what people wait for, each figure with the limit that it has to keep.
// Names as arguments choose some of the measurements.
import type { Measurement } from './bench/measurement.ts'
import { measureStage } from './bench/stage.ts'

const measurements: Record<string, () => Promise<Measurement[]>> = {
  stage: measureStage,
}

const asked = process.argv.slice(2)
let isWithinLimits = true
for (const name of asked.length ? asked : Object.keys(measurements)) {
  const measure = measurements[name]
  if (!measure) throw new Error(`No measurement is called ${name}. There are: ${Object.keys(measurements).join(', ')}`)
  for (const { what, value, limit, unit } of await measure()) {
    const isWithin = limit === undefined || value <= limit
    isWithinLimits &&= isWithin
    const bound = limit === undefined ? '' : ` (at most ${limit} ${unit}${isWithin ? '' : ': TOO SLOW'})`
    console.log(`${what}: ${value.toFixed(1)} ${unit}${bound}`)
  }
}
process.exitCode = isWithinLimits ? 0 : 1
