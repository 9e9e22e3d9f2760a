// `npm run bench [AREA…]`: runs what the files `bench/<area>.ts` export, one after another, and fails when a
// limit is missed. Each export is a function that measures and answers a list of measures.
import { spawnSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import { prepare } from '../scripts/prepare.mjs'
import { describeMeasure, isMissed, type Measure } from './measure.ts'

/** The longest area takes a quarter of it. */
const longestMs = 15 * 60_000

const folder = import.meta.dirname
const areas = readdirSync(folder)
  .map(file => basename(file, '.ts'))
  .filter(area => area !== 'measure' && area !== 'run')
const asked = process.argv.slice(2)
const unknown = asked.find(area => !areas.includes(area))
if (unknown) throw new Error(`No area is called ${unknown}. There are: ${areas.join(', ')}`)

async function measureArea(area: string): Promise<void> {
  const functions: Record<string, () => Promise<Measure[]>> = await import(join(folder, `${area}.ts`))
  for (const run of Object.values(functions)) {
    for (const measure of await run()) {
      console.log(describeMeasure(measure))
      if (isMissed(measure)) process.exitCode = 1
    }
  }
}

/** In a process of its own: an area that breaks or hangs keeps nobody from the next one. */
function startArea(area: string): void {
  const { status, error } = spawnSync(process.execPath, [import.meta.filename, area], {
    stdio: 'inherit',
    timeout: longestMs,
  })
  if (error) console.error(`${area}: ${error.message}`)
  if (status !== 0) process.exitCode = 1
}

prepare()
if (asked.length === 1) await measureArea(asked[0]!)
else for (const area of asked.length ? asked : areas) startArea(area)
