// `npm run bench [AREA…]`: runs what the files `bench/<area>.ts` export, one after another, and fails when a
// limit is missed. Each export is a function that measures and answers a list of measures.
import { readdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import { prepare } from '../scripts/prepare.mjs'
import { describeMeasure, isMissed, type Measure } from './measure.ts'

prepare()
const folder = import.meta.dirname
const areas = readdirSync(folder)
  .map(file => basename(file, '.ts'))
  .filter(area => area !== 'measure' && area !== 'run')
const asked = process.argv.slice(2)
const unknown = asked.find(area => !areas.includes(area))
if (unknown) throw new Error(`No area is called ${unknown}. There are: ${areas.join(', ')}`)

for (const area of asked.length > 0 ? asked : areas) {
  const functions: Record<string, () => Promise<Measure[]>> = await import(join(folder, `${area}.ts`))
  for (const run of Object.values(functions)) {
    for (const measure of await run()) {
      console.log(describeMeasure(measure))
      if (isMissed(measure)) process.exitCode = 1
    }
  }
}
