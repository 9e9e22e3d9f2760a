// From `npm start` on a prepared clone to the painted console, and the memory of a running program, both against empty
// pages in the same browser.
import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import { type Connection, connect } from '../desktop/shell/chromium/connection.ts'
import { startProgram } from '../testing/program.ts'
import { describeDisplays, hallDisplays, type Measure, openHall, readMemoryMb } from './measure.ts'

const rounds = 7
const settleMs = 4000
/** After a push, until what it needed for a moment has been given back. */
const restMs = 30_000

/** Moment of the first picture, by the clock that all processes share. */
const consolePainted = `new Promise(resolve => new PerformanceObserver(list => {
  resolve(performance.timeOrigin + list.getEntriesByName('first-contentful-paint')[0].startTime)
}).observe({ type: 'paint', buffered: true }))`
const emptyPainted = `new Promise(resolve => requestAnimationFrame(() => {
  requestAnimationFrame(() => resolve(performance.timeOrigin + performance.now()))
}))`

interface Bare extends Pick<Connection, 'send' | 'session'> {
  pid(): number
  close(): Promise<void>
}

/** The browser as anybody starts it, with an empty page and the least that lets it be asked. */
function startBare(...args: string[]): Bare {
  const profile = mkdtempSync(join(tmpdir(), 'empty-page-'))
  const browser = spawn(
    'chromium',
    ['--headless=new', '--no-sandbox', '--remote-debugging-pipe', `--user-data-dir=${profile}`, ...args, 'about:blank'],
    { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] },
  )
  const { send, session } = connect(browser.stdio[4] as Readable, browser.stdio[3] as Writable)
  return {
    pid: () => browser.pid ?? 0,
    send,
    session,
    async close() {
      const ended = once(browser, 'exit')
      await send('Browser.close')
      await ended
      rmSync(profile, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}

/** A folder whose start does nothing: what is left is npm's own time. */
function emptyPackage(): string {
  const folder = mkdtempSync(join(tmpdir(), 'empty-package-'))
  writeFileSync(join(folder, 'package.json'), '{ "scripts": { "start": "true" } }')
  return folder
}

/** Opened as the program is: through npm. */
async function emptyPage(folder: string): Promise<number> {
  const start = Date.now()
  spawnSync('npm', ['start', '--silent'], { cwd: folder })
  const { send, session, close } = startBare()
  const page = (await send('Target.getTargets')).targetInfos.find(({ type }) => type === 'page')
  const { sessionId } = await send('Target.attachToTarget', { targetId: page?.targetId ?? '', flatten: true })
  const question = { expression: emptyPainted, awaitPromise: true, returnByValue: true }
  const { result } = await session(sessionId, () => {})('Runtime.evaluate', question)
  await close()
  return result.value - start
}

async function consolePage(): Promise<number> {
  const start = Date.now()
  const program = await startProgram({ command: ['npm', 'start', '--silent', '--'] })
  // Looking on earlier would slow the start.
  await sleep(settleMs)
  const painted = await (await program.console()).evaluate<number>(consolePainted)
  await program.act('close', 'hanxing://app/')
  await program.ended()
  await program.close()
  return painted - start
}

export async function measureStart(): Promise<Measure[]> {
  const times: number[] = []
  const bareTimes: number[] = []
  const folder = emptyPackage()
  for (let round = 0; round < rounds; round++) {
    bareTimes.push(await emptyPage(folder))
    times.push(await consolePage())
  }
  rmSync(folder, { recursive: true })
  // The best round of each: a busy machine then disturbs both alike.
  const name = 'from npm start to the painted console, against an empty page opened through npm'
  return [{ name, ms: Math.min(...times), bareMs: Math.min(...bareTimes), limit: 1.3 }]
}

/** Four empty pages, one on each of the displays that the program has there. */
async function emptyPagesMb(): Promise<number> {
  const displays = hallDisplays()
  const browser = startBare(`--screen-info=${describeDisplays(displays)}`, '--start-fullscreen')
  for (const { x: left, width, height } of displays.slice(1)) {
    const place = { left, top: 0, width, height, windowState: 'fullscreen' } as const
    await browser.send('Target.createTarget', { url: 'about:blank', newWindow: true, ...place })
  }
  await sleep(restMs)
  const taken = readMemoryMb(browser)
  await browser.close()
  return taken
}

export async function measureMemory(): Promise<Measure[]> {
  const bareMb = await emptyPagesMb()
  const { program } = await openHall()
  await sleep(restMs)
  const mb = readMemoryMb(program)
  await program.close()
  const name = 'memory of the console and three screens, 30 s after a push, against four empty pages'
  return [{ name, mb, bareMb, limit: 1.5 }]
}
