// What a bench reports: what the program takes, where it can be beside what the same work takes done bare in the
// same run, so that the figure means the same on every machine.
import { readdirSync, readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import type { LibraryHandle } from '../common/storage-types.ts'
import { type ServiceOptions, startAccountService } from '../testing/account-service.ts'
import { type ConsoleParts, openExposed } from '../testing/console-parts.ts'
import { storeInProgram } from '../testing/documents.ts'
import { type Program, startProgram } from '../testing/program.ts'

declare const parts: ConsoleParts

interface Time {
  ms: number
  bareMs?: number
}

interface Memory {
  mb: number
  bareMb?: number
}

interface Count {
  count: number
}

export type Measure = (Time | Memory | Count) & {
  name: string
  /** The highest ratio to the bare figure that is still good, or without one the highest figure. */
  limit?: number
}

function read(measure: Measure): { taken: number; bare?: number; unit: string } {
  if ('count' in measure) return { taken: measure.count, unit: '' }
  return 'ms' in measure
    ? { taken: measure.ms, bare: measure.bareMs, unit: 'ms' }
    : { taken: measure.mb, bare: measure.bareMb, unit: 'MB' }
}

function figure(measure: Measure): number {
  const { taken, bare } = read(measure)
  return bare === undefined ? taken : taken / bare
}

export function isMissed(measure: Measure): boolean {
  return measure.limit !== undefined && figure(measure) > measure.limit
}

export function describeMeasure(measure: Measure): string {
  const { name, limit } = measure
  const { taken, bare, unit } = read(measure)
  const verdict = limit === undefined ? '' : ` (at most ${limit}${isMissed(measure) ? ': MISSED' : ''})`
  if (!unit) return `${name}: ${taken}${verdict}`
  if (bare === undefined) return `${name}: ${taken.toFixed(1)} ${unit}${verdict}`
  const figures = `${Math.round(taken)} ${unit} against ${Math.round(bare)} ${unit}`
  return `${name}: ${figure(measure).toFixed(2)} times bare${verdict}, ${figures}`
}

export function median(values: readonly number[]): number {
  const sorted = values.toSorted((a, b) => a - b)
  const middle = sorted.length / 2
  return ((sorted[Math.ceil(middle) - 1] ?? Number.NaN) + (sorted[Math.floor(middle)] ?? Number.NaN)) / 2
}

/** A file of a process, empty once the process has ended. */
function readProcess(id: number, file: string): string {
  try {
    return readFileSync(`/proc/${id}/${file}`, 'utf8')
  } catch {
    return ''
  }
}

/** What host, browser and pages hold together, in MB; what they share counts once. Linux only. */
export function readMemoryMb(program: Pick<Program, 'pid'>): number {
  const parents = new Map<number, number>()
  for (const id of readdirSync('/proc').map(Number).filter(Boolean)) {
    parents.set(id, Number(/\) \S (\d+)/.exec(readProcess(id, 'stat'))?.[1]))
  }
  const isOurs = (id: number | undefined): boolean => id === program.pid() || (!!id && isOurs(parents.get(id)))
  const kibibytes = [...parents.keys()]
    .filter(isOurs)
    .map(id => Number(/^Pss:\s+(\d+)/m.exec(readProcess(id, 'smaps_rollup'))?.[1] ?? 0))
  return (kibibytes.reduce((sum, size) => sum + size, 0) * 1024) / 1e6
}

interface Hall {
  program: Program
  /** The console, with its parts exposed. */
  page: Page
  outputs: Page[]
}

/** The console's display, and those of three output windows. */
export const hallDisplays = (width = 1920) => [
  { label: 'Booth', x: 0, width: 1440, height: 950 },
  ...['Hall', 'Side', 'Gallery'].map((label, index) => ({
    label,
    x: 1440 + index * width,
    width,
    height: (width * 9) / 16,
  })),
]

/** As the browser takes them. */
export const describeDisplays = (displays: ReturnType<typeof hallDisplays>): string =>
  displays.map(({ label, x, width, height }) => `{${x},0 ${width}x${height} label=${label}}`).join('')

/** A program with the records, whose console stands beside three displays with output windows. */
export async function openHall(store: (library: LibraryHandle) => void = () => {}, width = 1920): Promise<Hall> {
  const program = await startProgram({
    screens: describeDisplays(hallDisplays(width)),
    outputs: { Hall: 'audience', Side: 'audience', Gallery: 'audience' },
    exposed: true,
    prepare: folders => storeInProgram(folders, store),
  })
  const page = await openExposed(program)
  await page.evaluate(() => parts.screens.send({ kind: 'quick-page', title: '', text: '' }))
  return { program, page, outputs: await program.outputs(3) }
}

/** The console folds and opens the workbench by itself while it starts. */
export async function openWorkbench(page: Page): Promise<void> {
  await page.waitForSelector('#workbench-toggle:enabled')
  if (!(await page.isVisible('#live-assistant'))) await page.click('#workbench-toggle')
  await page.waitForSelector('#live-assistant')
}

export const account = { identifier: 'media', password: 'Sunday-morning' }

/** A program with the records, which has signed in with the account at a service of its own. */
export async function openSignedIn(store: (library: LibraryHandle) => void = () => {}, options?: ServiceOptions) {
  const service = await startAccountService(options)
  const program = await startProgram({
    env: { HANXING_SERVICE_ORIGIN: service.origin },
    prepare: folders => storeInProgram(folders, store),
  })
  const page = await program.console()
  await page.evaluate(account => window.subscriptionControl.login(account), account)
  async function close(): Promise<void> {
    await program.close()
    await service.close()
  }
  return { service, program, page, close }
}

/** By then a delivery is put away. No hand presses faster. */
export const restMs = 150
const answerLimitMs = 10_000

export const click = (button: string): string => `document.querySelector('${button}').click()`

export const isDelivered = (page: Page) => page.waitForFunction(() => !parts.outputState.pendingDelivery)

/** Presses in a console with its parts exposed, and waits until the three windows have answered with the new frame. */
export async function timePress(page: Page, press: string): Promise<number> {
  await page.waitForTimeout(restMs)
  const ms = await page.evaluate(
    ([press, answerLimitMs]) =>
      new Promise<number>((resolve, reject) => {
        setTimeout(() => reject(new Error(`Three screens have not answered: ${press}`)), answerLimitMs)
        const before = parts.outputState.sent?.frameId
        const channel = new BroadcastChannel('hanxing-projection-v1')
        const answered = new Set<string>()
        channel.onmessage = ({ data }) => {
          if (data.type === 'applied' && data.frameId !== before) answered.add(data.windowId)
          if (answered.size < 3) return
          channel.close()
          resolve(performance.now() - start)
        }
        const run = new Function(press)
        const start = performance.now()
        run()
      }),
    [press, answerLimitMs] as const,
  )
  await isDelivered(page)
  return ms
}
