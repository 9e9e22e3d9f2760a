// From `npm start` on a prepared clone to the painted console, against an empty page in the same browser.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { type Browser, startBrowser } from '../desktop/shell/chromium/browser.ts'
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

async function paintOf({ connection: { send, session } }: Browser): Promise<number> {
  const page = (await send('Target.getTargets')).targetInfos.find(({ type }) => type === 'page')
  const { sessionId } = await send('Target.attachToTarget', { targetId: page?.targetId ?? '', flatten: true })
  const ask = session(sessionId, () => {})
  for (;;) {
    const options = { expression: emptyPainted, awaitPromise: true, returnByValue: true }
    // Fails while the browser still replaces the document that it starts with.
    const answer = await ask('Runtime.evaluate', options).catch(() => undefined)
    if (answer) return answer.result.value
  }
}

async function emptyPage(): Promise<number> {
  const profile = mkdtempSync(join(tmpdir(), 'empty-page-'))
  const start = Date.now()
  const browser = await startBrowser({ profile, headless: true, arguments: [] })
  const painted = await paintOf(browser)
  await browser.close()
  rmSync(profile, { recursive: true, force: true, maxRetries: 10 })
  return painted - start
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
