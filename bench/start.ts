// From `npm start` on a prepared clone to the painted console, against an empty page in the same browser.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import { connect } from '../desktop/shell/chromium/connection.ts'
import { startProgram } from '../testing/program.ts'
import type { Measure } from './measure.ts'

const rounds = 7
const settleMs = 4000

/** Moment of the first picture, by the clock that all processes share. */
const consolePainted = `new Promise(resolve => new PerformanceObserver(list => {
  resolve(performance.timeOrigin + list.getEntriesByName('first-contentful-paint')[0].startTime)
}).observe({ type: 'paint', buffered: true }))`
const emptyPainted = `new Promise(resolve => requestAnimationFrame(() => {
  requestAnimationFrame(() => resolve(performance.timeOrigin + performance.now()))
}))`

/** The browser as anybody starts it, with the least that lets its page be asked. */
async function emptyPage(): Promise<number> {
  const profile = mkdtempSync(join(tmpdir(), 'empty-page-'))
  const start = Date.now()
  const browser = spawn(
    'chromium',
    ['--headless=new', '--no-sandbox', '--remote-debugging-pipe', `--user-data-dir=${profile}`, 'about:blank'],
    { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] },
  )
  const { send, session } = connect(browser.stdio[4] as Readable, browser.stdio[3] as Writable)
  const page = (await send('Target.getTargets')).targetInfos.find(({ type }) => type === 'page')
  const { sessionId } = await send('Target.attachToTarget', { targetId: page?.targetId ?? '', flatten: true })
  const question = { expression: emptyPainted, awaitPromise: true, returnByValue: true }
  const { result } = await session(sessionId, () => {})('Runtime.evaluate', question)
  const ended = once(browser, 'exit')
  await send('Browser.close')
  await ended
  rmSync(profile, { recursive: true, force: true, maxRetries: 10 })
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
  for (let round = 0; round < rounds; round++) {
    bareTimes.push(await emptyPage())
    times.push(await consolePage())
  }
  // The best round of each: a busy machine then disturbs both alike.
  const name = 'from npm start to the painted console, against an empty page'
  return [{ name, ms: Math.min(...times), bareMs: Math.min(...bareTimes), limit: 1.5 }]
}
