// What a church's library of five years costs in the console, against the same with five entries of each kind. The
// page's figures are the processor time of its thread, so that a busy machine disturbs them little.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import type { StorageClient } from '../common/storage.ts'
import type { ConsoleParts } from '../testing/console-parts.ts'
import { fiveYears, type LibrarySize, oneScreenful, storeChurch } from '../testing/large-library.ts'
import { type Samples, samples } from '../testing/media.ts'
import type { Program } from '../testing/program.ts'
import { click, type Measure, openHall, timePress } from './measure.ts'

declare const parts: ConsoleParts
declare const sample: Samples['sample']
declare const storage: StorageClient
declare const watched: { longestMs: number; requests: number }
declare const waits: { longestMs: number; isOver: boolean }

const rounds = 3
const pushes = 8
/** A page that needs no more than this in a pause has done its work. */
const restMs = 20
const pauseMs = 300
/** The start, too, must be over before anything is measured, however busy the machine is. */
const mostPauses = 60

interface Cost {
  /** Until what was asked for is painted. */
  shownMs: number
  /** With all that follows it. */
  pageMs: number
  longestMs: number
  requests: number
}

interface Church {
  program: Program
  page: Page
  /** A page beside the console. */
  screen: Page
  measure(act: () => Promise<unknown>): Promise<Cost>
}

/** Notes the page's longest task, and how often it asks the library. */
function watch(): void {
  const seen = { longestMs: 0, requests: 0 }
  Object.assign(window, { watched: seen })
  new PerformanceObserver(list => {
    for (const { duration } of list.getEntries()) seen.longestMs = Math.max(seen.longestMs, duration)
  }).observe({ type: 'longtask' })
  const { fetch } = window
  window.fetch = (address, options) => {
    if (String(address).includes('/storage')) seen.requests += 1
    return fetch(address, options)
  }
}

async function openChurch(size: LibrarySize): Promise<Church> {
  const { program, page, outputs } = await openHall(library => storeChurch(library, size))
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })

  async function pageMs(): Promise<number> {
    const { metrics } = await session.send('Performance.getMetrics')
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN)
  }

  async function settle(): Promise<void> {
    let last = await pageMs()
    for (let pauses = 0; pauses < mostPauses; pauses += 1) {
      await sleep(pauseMs)
      const now = await pageMs()
      if (now - last < restMs) return
      last = now
    }
  }

  async function measure(act: () => Promise<unknown>): Promise<Cost> {
    // Garbage of earlier steps would otherwise be collected during this one.
    await session.send('HeapProfiler.collectGarbage')
    await settle()
    await page.evaluate(() => Object.assign(watched, { longestMs: 0, requests: 0 }))
    const before = await pageMs()
    await act()
    const shownMs = (await pageMs()) - before
    await settle()
    const seen = await page.evaluate(() => ({ ...watched }))
    return { ...seen, shownMs, pageMs: (await pageMs()) - before }
  }
  return { program, page, screen: outputs[0]!, measure }
}

/** Without the test client's own search for the place, which costs the page more than many an action. */
const press = (page: Page, selector: string): Promise<void> =>
  page.evaluate(selector => document.querySelector<HTMLElement>(selector)!.click(), selector)

const isPainted = (page: Page, selector: string): Promise<void> =>
  page.evaluate(async selector => {
    while (!document.querySelector(selector)) await new Promise(resolve => setTimeout(resolve))
    await new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
  }, selector)

async function beginAgain(page: Page): Promise<void> {
  await press(page, '#mode-bible')
  // The mode is saved once it is painted.
  await sleep(200)
  await page.reload()
  await page.waitForFunction('window.parts')
  await page.evaluate(watch)
  await page.evaluate(samples)
  await page.evaluate("import('/storage.js').then(({ storage }) => { window.storage = storage })")
}

async function importFilm(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const chosen = new DataTransfer()
    chosen.items.add(sample('clip.mp4', 20_000 + Math.round(performance.now())))
    const input = document.querySelector<HTMLInputElement>('#media-files')!
    const status = document.querySelector<HTMLElement>('#media-status')!
    input.files = chosen.files
    input.dispatchEvent(new Event('change', { bubbles: true }))
    while (status.textContent !== '已导入 1 份文件。') await new Promise(resolve => setTimeout(resolve, 20))
  })
}

/** How long another page waits for the host at worst, from the first entry into the hymns until all are there. */
async function hymnsWaitMs({ page, screen }: Church): Promise<number> {
  await screen.evaluate(() => {
    const waits = { longestMs: 0, isOver: false }
    Object.assign(window, { waits })
    const ask = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: '{"action":"status"}' }
    void (async () => {
      while (!waits.isOver) {
        const start = performance.now()
        await fetch('/storage', ask)
        waits.longestMs = Math.max(waits.longestMs, performance.now() - start)
        await new Promise(resolve => setTimeout(resolve, 5))
      }
    })()
  })
  await press(page, '#mode-hymns')
  // It answers once it knows every song.
  await page.evaluate(async () => void (await parts.consoleState.hymnWorkspace?.assistantSearch('颂赞', 'lyrics', 1)))
  return screen.evaluate(() => {
    waits.isOver = true
    return waits.longestMs
  })
}

type Action = 'sounds' | 'search' | 'import'

async function measureActions({ page, measure }: Church): Promise<Record<Action, Cost>> {
  const sounds = await measure(async () => {
    await press(page, '#mode-media')
    await isPainted(page, '#media-items li')
  })
  await press(page, '#media-video')
  const film = await measure(() => importFilm(page))
  await press(page, '#media-audio')
  await press(page, '#mode-presentation')
  // With a session on, the booth opens over the documents a moment later.
  await page.click('#booth-exit')
  await page.waitForSelector('#presentation-files .card')
  await page.focus('#presentation-search')
  const search = await measure(async () => {
    for (const letter of '主日讲') await page.keyboard.insertText(letter)
    await isPainted(page, '#presentation-files .card')
  })
  return { sounds, import: film, search }
}

async function openAllLists(page: Page): Promise<void> {
  const lists = ['#mode-hymns', '#mode-media', '#media-video', '#media-audio', '#mode-presentation', '#mode-countdown']
  for (const list of [...lists, '#assistant-shortcuts-view', '#assistant-manage-flows', '#flow-manager-back']) {
    await press(page, list)
    await sleep(pauseMs)
  }
  await press(page, '#mode-bible')
}

async function push(page: Page, text: string): Promise<void> {
  await page.evaluate(text => {
    const verse = { id: 'JOH', bookName: '约翰福音', chapter: 3, number: 1, text, index: 26_000, language: 'zh-CN' }
    const passage = { groups: [[{ ...verse, bibleVersion: 'cuvs' }]], ranges: [{ from: 26_000, to: 26_000 }] }
    Object.assign(parts.panelState.preview, passage)
    parts.drawNow()
  }, text)
  await timePress(page, click('#push'))
}

/** With nothing on the screens: from the change until the button tells how things stand. */
async function checkAgain(page: Page, name: string): Promise<void> {
  await page.evaluate(async name => {
    const badge = document.querySelector<HTMLElement>('#assistant-readiness-badge')!
    const settled = async (isPending: boolean) => {
      while ((badge.dataset.state === 'pending') !== isPending) await new Promise(resolve => setTimeout(resolve, 20))
    }
    await settled(false)
    await storage.write(access => access.put('mediaFiles', 'audio-0', new File([sample('music.mp3'), name], name)))
    await settled(true)
    await settled(false)
  }, name)
}

const least = (costs: readonly Cost[], figure: keyof Cost): number => Math.min(...costs.map(cost => cost[figure]))

export async function measureLarge(): Promise<Measure[]> {
  const churches = [await openChurch(oneScreenful), await openChurch(fiveYears)] as const
  /** In the small library, and in the large one. */
  const costs: Record<Action | 'hymns' | 'push' | 'check', [Cost[], Cost[]]> = {
    hymns: [[], []],
    sounds: [[], []],
    search: [[], []],
    import: [[], []],
    push: [[], []],
    check: [[], []],
  }
  const waits: number[] = []
  try {
    for (let round = 0; round < rounds; round += 1) {
      for (const [place, church] of churches.entries()) {
        await beginAgain(church.page)
        let waitMs = 0
        const hymns = await church.measure(async () => {
          waitMs = await hymnsWaitMs(church)
        })
        if (place) waits.push(waitMs)
        const measured = { hymns, ...(await measureActions(church)) }
        for (const [action, cost] of Object.entries(measured)) costs[action as Action][place]!.push(cost)
      }
    }
    for (const { page } of churches) await openAllLists(page)
    for (let round = 0; round < pushes; round += 1) {
      for (const [place, { page, measure }] of churches.entries()) {
        costs.push[place]!.push(await measure(() => push(page, `神爱世人 ${round}`)))
      }
    }
    for (const { page } of churches) await page.evaluate(() => window.projectionWindowControl.close())
    for (let round = 0; round < rounds; round += 1) {
      for (const [place, { page, measure }] of churches.entries()) {
        costs.check[place]!.push(await measure(() => checkAgain(page, `${round}`)))
      }
    }
  } finally {
    for (const { program } of churches) await program.close()
  }

  const against = (name: string, [few, many]: [Cost[], Cost[]]): Measure => {
    return { name, ms: least(many, 'pageMs'), bareMs: least(few, 'pageMs'), limit: 2 }
  }
  // Nobody notices so little after a press. As a ratio it would tell how quick the small list is.
  const beyond = (name: string, [few, many]: [Cost[], Cost[]]): Measure => {
    return { name, ms: least(many, 'shownMs') - least(few, 'shownMs'), limit: 50 }
  }
  const [fewChecks, manyChecks] = costs.check
  const longest = Object.entries(costs).map(([work, [, many]]) => ({ work, ms: least(many, 'longestMs') }))
  const slowest = longest.reduce((one, other) => (other.ms > one.ms ? other : one))
  return [
    beyond('the first list of 900 sounds until painted, beyond that of 20', costs.sounds),
    beyond('three letters of a search among 2500 documents until painted, beyond one among 20', costs.search),
    against('the import of a small film, beside 600 against 20', costs.import),
    {
      name: 'how long other pages wait for the host while 20,000 songs are read, at worst',
      ms: Math.min(...waits),
      limit: 100,
    },
    {
      name: 'requests of the opening check after a change',
      count: least(manyChecks, 'requests'),
      limit: 2 * least(fewChecks, 'requests'),
    },
    {
      name: 'a push after all lists have been opened, large against small',
      ms: least(costs.push[1], 'pageMs'),
      bareMs: least(costs.push[0], 'pageMs'),
      limit: 1.2,
    },
    { name: `the longest task of the page in any of them (${slowest.work})`, ms: slowest.ms, limit: 200 },
  ]
}
