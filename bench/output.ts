// The road of a frame, from the operator's hand to the screens, against the same messages with nothing to draw.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import type { PresentationState } from '../common/frames/presentation.ts'
import type { Slide } from '../slides/types.ts'
import type { ConsoleParts } from '../testing/console-parts.ts'
import { makePages, storeDocument, storeFile } from '../testing/documents.ts'
import { type Measure, median, openHall, timeFrame } from './measure.ts'

declare const parts: ConsoleParts

const rounds = 20
/** Two frames of a screen. */
const twoFramesMs = 33

/** What the program needs on top of the bare messages. */
const extra = (name: string, times: number[], bareTimes: number[], limit: number): Measure => ({
  name: `${name}, beyond the bare messages`,
  ms: median(times) - median(bareTimes),
  limit,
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
const askBare = (page: Page, question: 'ask' | 'draw' = 'ask'): Promise<number> =>
  page.evaluate(
    question =>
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
        channel.postMessage(question)
      }),
    question,
  )

/** By then a delivery is put away. No hand presses faster. */
const restMs = 150

async function clickSending(page: Page, button: string): Promise<number> {
  await page.waitForTimeout(restMs)
  return timeFrame(page, `document.querySelector('${button}').click()`)
}

/** From the press until the frame is stored: all that time the console is busy with itself. */
async function timeStored(page: Page, button: string): Promise<number> {
  await page.waitForTimeout(restMs)
  return page.evaluate(
    button =>
      new Promise<number>(resolve => {
        const { setItem } = Storage.prototype
        Storage.prototype.setItem = function (key, value) {
          setItem.call(this, key, value)
          if (key !== 'hanxing-live-v1') return
          Storage.prototype.setItem = setItem
          resolve(performance.now() - start)
        }
        const start = performance.now()
        document.querySelector<HTMLElement>(button)!.click()
      }),
    button,
  )
}

const isDelivered = (page: Page) => page.waitForFunction(() => !parts.outputState.pendingDelivery)

async function timePushes(page: Page): Promise<Measure[]> {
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
    times.push(await clickSending(page, '#push'))
    await isDelivered(page)
    storeTimes.push(await timeStored(page, '#push'))
    await isDelivered(page)
  }
  return [
    extra('push until three screens have answered', times, bareTimes, 70),
    { name: 'the console’s own time from the press until the frame is stored', ms: median(storeTimes), limit: 5 },
    await timeLyricScreens(page, median(times)),
  ]
}

/** A song's screens in turn, against the push of a passage. */
async function timeLyricScreens(page: Page, passageMs: number): Promise<Measure> {
  await page.click('#mode-hymns')
  await page.fill('#search', '坚固堡垒')
  await page.click('.hymn-result > .row:has-text("坚固堡垒") >> nth=0')
  await page.click('.hymn-formats > :text("歌词")')
  await page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    await page.click('#hymn-section-pages > :first-child')
    await clickSending(page, '#hymn-section-send')
    await isDelivered(page)
    times.push(await clickSending(page, '#hymn-section-next'))
    await isDelivered(page)
  }
  const name = 'the next screen of a song until three screens have answered, against a push of four verses'
  return { name, ms: median(times), bareMs: passageMs, limit: 1.3 }
}

/** The next line of a page with a photo, against the same windows drawing that page when they are asked. */
async function timeSteps(page: Page, outputs: Page[], state: PresentationState): Promise<Measure> {
  await page.click('#mode-presentation')
  await page.evaluate(async state => {
    const { liveAssistant, presentation } = parts.shell
    presentation!.select(state)
    await presentation!.openBooth()
    // A document takes over the list only while nothing is on the screens.
    await parts.screens.send({ kind: 'black' })
    await liveAssistant!.prepareDocument(state)
  }, state)
  // The first one also brings the page.
  await clickSending(page, '#booth-send')
  await Promise.all(outputs.map(output => output.evaluate(answerWithPage, state)))
  const times: number[] = []
  const bareTimes: number[] = []
  for (let step = 2; step <= rounds; step++) {
    await isDelivered(page)
    times.push(await clickSending(page, '#booth-send'))
    bareTimes.push(await askBare(page, 'draw'))
  }
  return { name: 'the next line on three screens', ms: median(times), bareMs: median(bareTimes), limit: 1.5 }
}

async function answerWithPage({ deckId, revision, page }: PresentationState): Promise<void> {
  const load = (name: string) => new Function(`return import('/${name}.js')`)()
  const { storage }: typeof import('../common/storage.ts') = await load('storage')
  const { drawAuthoredSlide }: typeof import('../slides/slide-objects.ts') = await load('slide-objects')
  const slide = (await storage.presentationPage(deckId, revision!, page)) as Slide
  const canvas = document.createElement('canvas')
  new BroadcastChannel('bench').onmessage = async ({ data, target }) => {
    if (data !== 'draw') return
    await drawAuthoredSlide(canvas, slide)
    ;(target as BroadcastChannel).postMessage('drawn')
  }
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

/** Each output window gets a listener that answers and draws nothing. */
export async function measureOutput(): Promise<Measure[]> {
  const photo = readFileSync(resolve(import.meta.dirname, '../assets/backgrounds/alpine.jpg'))
  const body = Array.from({ length: rounds }, (_, line) => `第 ${line + 1} 行`).join('\n')
  let slides: PresentationState | undefined
  const { program, page, outputs } = await openHall(library => {
    const backgroundImage = storeFile(library, photo, 'image/jpeg')
    slides = storeDocument(library, { slides: makePages(1, () => ({ body, reveal: true, backgroundImage })) })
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
    return [...(await timePushes(page)), await timeScrolls(page, outputs), await timeSteps(page, outputs, slides!)]
  } finally {
    await program.close()
  }
}
