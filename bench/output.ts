// The latency of a frame, from the operator's press to the screens, against the same messages with nothing to draw.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import type { DeckDetails } from '../common/frames/presentation.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import type { ConsoleParts } from '../testing/console-parts.ts'
import { makePages, storeDocument, storeFile } from '../testing/documents.ts'
import { click, isDelivered, type Measure, median, openHall, restMs, timePress } from './measure.ts'

declare const parts: ConsoleParts

const rounds = 20
/** A frame of a screen, and two. */
const frameMs = 16.7
const twoFramesMs = 33

/** What the program needs on top of the bare messages. */
const extra = (name: string, times: number[], bareTimes: number[], limit: number): Measure => ({
  name: `${name}, beyond the bare messages`,
  ms: median(times) - median(bareTimes),
  limit,
})

/** Until three screens have answered. */
const againstPush = (name: string, times: number[], pushMs: number, limit: number): Measure => ({
  name: `${name}, against a push of four verses`,
  ms: median(times),
  bareMs: pushMs,
  limit,
})

/** Nobody sees less than a frame. As a ratio it would tell how quick the push is. */
const beyondPush = (name: string, times: number[], pushMs: number): Measure => ({
  name: `${name}, beyond a push of four verses`,
  ms: median(times) - pushMs,
  limit: frameMs,
})

/** The console's own part of the way. */
const stored = (name: string, times: number[]): Measure => ({
  name: `${name}, until its frame is stored`,
  ms: median(times),
  limit: 5,
})

const passage = (first: number, count: number) =>
  Array.from({ length: count }, (_, index) => ({
    id: 'JOH',
    bookName: '约翰福音',
    chapter: 3,
    number: first + index + 1,
    text: '神爱世人，甚至将他的独生子赐给他们，叫一切信他的，不至灭亡，反得永生。',
    index: first + index,
    language: 'zh-CN',
    bibleVersion: 'cuvs',
  }))

/** Stores a text of a frame's length, asks all output windows and waits for their answers. */
const askBare = (page: Page): Promise<number> =>
  page.evaluate(
    () =>
      new Promise<number>(resolve => {
        const channel = new BroadcastChannel('bench')
        let answers = 0
        channel.onmessage = () => {
          if (++answers < 3) return
          channel.close()
          resolve(performance.now() - start)
        }
        const start = performance.now()
        localStorage.setItem('bench', String(start).padEnd(1500))
        channel.postMessage('ask')
      }),
  )

const nextKey = "document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }))"

/** Nobody has read a page sooner, and the console reads the next one meanwhile. */
const pageRestMs = 1000

/** From the press until the frame is stored. */
async function timeStored(page: Page, press: string): Promise<number> {
  await page.waitForTimeout(restMs)
  const ms = await page.evaluate(
    press =>
      new Promise<number>(resolve => {
        const { setItem } = Storage.prototype
        Storage.prototype.setItem = function (key, value) {
          setItem.call(this, key, value)
          if (key !== 'hanxing-live-v1') return
          Storage.prototype.setItem = setItem
          resolve(performance.now() - start)
        }
        const run = new Function(press)
        const start = performance.now()
        run()
      }),
    press,
  )
  await isDelivered(page)
  return ms
}

async function timePushes(page: Page): Promise<{ pushMs: number; measures: Measure[] }> {
  const times: number[] = []
  const bareTimes: number[] = []
  const storeTimes: number[] = []
  await page.click('#mode-bible')
  for (let round = 0; round < rounds; round++) {
    await page.evaluate(
      ([verses, from]) => {
        Object.assign(parts.panelState.preview, { groups: [verses], ranges: [{ from, to: from + 3 }] })
        parts.drawNow()
      },
      [passage(round, 4), round] as const,
    )
    bareTimes.push(await askBare(page))
    times.push(await timePress(page, click('#push')))
    storeTimes.push(await timeStored(page, click('#push')))
  }
  const measures = [extra('push until three screens have answered', times, bareTimes, 17), stored('a push', storeTimes)]
  return { pushMs: median(times), measures }
}

/** A song's screens in turn, against the push of a passage. */
async function timeLyricScreens(page: Page, pushMs: number): Promise<Measure> {
  await page.click('#mode-hymns')
  await page.fill('#search', '坚固堡垒')
  await page.click('.hymn-result > .row:has-text("坚固堡垒") >> nth=0')
  await page.click('.hymn-formats > :text("歌词")')
  await page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    await page.click('#hymn-section-pages > :first-child')
    await timePress(page, click('#hymn-section-send'))
    times.push(await timePress(page, click('#hymn-section-next')))
  }
  return againstPush('the next screen of a song', times, pushMs, 1.3)
}

/** The next line and the next page of a document with photos, by the booth's button and by key. */
async function timeSlides(page: Page, deck: DeckDetails, pushMs: number): Promise<Measure[]> {
  await page.click('#mode-presentation')
  await page.evaluate(async deck => {
    await parts.screens.send({ kind: 'black' })
    parts.consoleState.presentation!.select(deck)
    await parts.consoleState.presentation!.openBooth()
  }, deck)
  await page.waitForFunction(id => parts.consoleState.liveAssistant!.next()?.id.includes(id), deck.deckId)
  // The grid draws its pages meanwhile.
  await page.click('#booth-send')
  await page.waitForFunction(() => parts.screens.shown()?.kind === 'presentation')
  await isDelivered(page)
  const ways = { button: click('#booth-send'), key: nextKey }
  const measures: Measure[] = []
  for (const what of ['line', 'page'] as const) {
    const times = { button: [] as number[], key: [] as number[] }
    const storeTimes = { button: [] as number[], key: [] as number[] }
    for (let turn = 0; turn < rounds * 2; turn++) {
      const way = turn % 2 ? 'key' : 'button'
      // The button shows the next line of the page on the screens by itself.
      if (what === 'page' && way === 'button') await page.click('#booth-next')
      if (what === 'page') await page.waitForTimeout(pageRestMs)
      if (turn % 4 < 2) times[way].push(await timePress(page, ways[way]))
      else storeTimes[way].push(await timeStored(page, ways[way]))
    }
    for (const way of ['button', 'key'] as const) {
      const name = `the next ${what} by ${way}`
      const shown = what === 'line' ? beyondPush(name, times[way], pushMs) : againstPush(name, times[way], pushMs, 3)
      measures.push(shown, stored(name, storeTimes[way]))
    }
  }
  return measures
}

interface Seen {
  scroll: number
  bare: number
}

/** The windows count their time from the same moment, so their clocks agree. */
async function timeScrolls(page: Page, [hall, side]: Page[]): Promise<Measure> {
  await page.evaluate(verses => parts.screens.send({ groups: [verses] } as never), passage(0, 60))
  await side!.evaluate(() => {
    const now = () => performance.timeOrigin + performance.now()
    const seen: Seen = { scroll: 0, bare: 0 }
    const painted = () => setTimeout(() => Object.assign(seen, { scroll: now() }))
    document.addEventListener('scroll', () => requestAnimationFrame(painted), true)
    window.addEventListener('storage', ({ key }) => {
      if (key === 'bench') seen.bare = now()
    })
    Object.assign(window, { seen })
  })
  const times: number[] = []
  const bareTimes: number[] = []
  for (let round = 0; round < rounds; round++) {
    const started = await hall!.evaluate(
      async offset => {
        const now = () => performance.timeOrigin + performance.now()
        const bare = now()
        localStorage.setItem('bench', String(bare))
        await new Promise(resolve => setTimeout(resolve, 100))
        const stored = new Promise<number>(resolve => {
          const { setItem } = Storage.prototype
          Storage.prototype.setItem = function (key, value) {
            resolve(now())
            Storage.prototype.setItem = setItem
            setItem.call(this, key, value)
          }
        })
        document.querySelector('.stage-scroll-viewport')!.scrollTo(0, offset)
        return { bare, scroll: await stored }
      },
      40 + ((round * 53) % 400),
    )
    await new Promise(resolve => setTimeout(resolve, 150))
    const seen = await side!.evaluate<Seen>('({ ...seen })')
    bareTimes.push(seen.bare - started.bare)
    times.push(seen.scroll - started.scroll)
  }
  return extra('scroll until another screen shows it', times, bareTimes, twoFramesMs)
}

/** A page with as many lines as there are turns, then pages with a photo each. */
function storeSlides(library: LibraryHandle): DeckDetails {
  const photo = readFileSync(resolve(import.meta.dirname, '../assets/backgrounds/alpine.jpg'))
  const body = Array.from({ length: rounds * 2 + 1 }, (_, line) => `第 ${line + 1} 行`).join('\n')
  const slides = makePages(rounds * 2 + 1, page => ({
    ...(page === 1 && { body, reveal: true }),
    // Another number behind the picture makes it another file.
    backgroundImage: storeFile(library, Buffer.concat([photo, Buffer.from(String(page))]), 'image/jpeg'),
  }))
  return storeDocument(library, { slides })
}

/** Each output window gets a listener that answers and draws nothing. */
export async function measureOutput(): Promise<Measure[]> {
  let deck: DeckDetails | undefined
  const { program, page, outputs } = await openHall(library => {
    deck = storeSlides(library)
  })
  try {
    for (const output of outputs) {
      await output.evaluate(() => {
        const channel = new BroadcastChannel('bench')
        channel.onmessage = ({ data }) => {
          if (data === 'ask') channel.postMessage(localStorage.getItem('bench')?.length)
        }
      })
    }
    const { pushMs, measures } = await timePushes(page)
    return [
      ...measures,
      await timeLyricScreens(page, pushMs),
      ...(await timeSlides(page, deck!, pushMs)),
      await timeScrolls(page, outputs),
    ]
  } finally {
    await program.close()
  }
}
