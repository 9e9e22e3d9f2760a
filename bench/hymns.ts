// How soon the hymn library paints what it finds, with hymnals as large as printed ones.
import type { Page } from 'playwright-core'
import { startProgram } from '../testing/program.ts'
import type { Measure } from './measure.ts'

const rounds = 15
const entryRounds = 7
/** The search box waits for a pause in the typing first. */
const searchDelayMs = 100

interface Hymnals {
  /** The seven files by their paths. */
  files: Map<string, string>
  /** The words of each song in a row. */
  texts: string[]
}

declare const hymnals: Hymnals
declare const paint: () => Promise<void>
declare const listPlainly: (titles: string[]) => void

/** Runs in the page before its own scripts: 5,000 songs of 20 lines stand in place of the shipped ones. */
function preparePage(): void {
  const syllables = '恩典平安喜乐光明道路真理生命盼望慈爱信实公义圣洁荣耀赞美敬拜感谢祷告医治安慰坚固'
  const lineOf = (seed: number) =>
    Array.from({ length: 8 }, (_, place) => syllables[(seed * 31 + place * (7 + (seed % 13))) % syllables.length]).join(
      '',
    )
  const books = ['new', 'supplement', 'choruses', 'praise1218', 'canaan', 'yage']
  const entries: object[][] = books.map(() => [])
  const songs: Record<string, object[]> = {}
  const texts: string[] = []
  for (let song = 0; song < 5000; song++) {
    const [book, number] = [song % books.length, String(Math.floor(song / books.length) + 1)]
    const lines = Array.from({ length: 20 }, (_, line) => lineOf(song * 20 + line))
    entries[book]!.push({ number, title: lines[0]!.slice(0, 5), pages: [`${number}-1.webp`] })
    songs[`${books[book]}:${number}`] = [0, 5, 10, 15].map(from => ({ label: '', lines: lines.slice(from, from + 5) }))
    texts.push(lines.join(''))
  }
  const files = new Map([['/data/hymn-lyrics.json', JSON.stringify({ songs })]])
  for (const [index, book] of books.entries()) {
    files.set(`/local-hymns/${book}.json`, JSON.stringify({ entries: entries[index] }))
  }
  const { fetch } = window
  Object.assign(window, {
    hymnals: { files, texts },
    // Answered here, since big answers of a test client take seconds.
    async fetch(address: RequestInfo | URL, options?: RequestInit) {
      const file = files.get(new URL(String(address), location.href).pathname)
      return file === undefined ? fetch(address, options) : new Response(file)
    },
    paint: () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted))),
    listPlainly(titles: string[]) {
      const list = document.createElement('div')
      list.id = 'plain-list'
      list.style = 'position: fixed; inset: 100px auto 100px 0; width: 280px; overflow: auto; z-index: 99'
      for (const title of titles.slice(0, 100)) {
        const button = document.createElement('button')
        button.textContent = title
        list.append(button)
      }
      document.body.append(list)
    },
  })
}

async function loadPage(page: Page): Promise<void> {
  await page.reload()
  await page.waitForSelector('#workbench-toggle:enabled')
  await page.waitForTimeout(500)
}

const readPlainly = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    await paint()
    const start = performance.now()
    const read = await Promise.all([...hymnals.files.keys()].map(async file => (await fetch(file)).json()))
    listPlainly(read.flatMap(({ entries = [] }) => entries).map(({ title }) => title))
    await paint()
    return performance.now() - start
  })

const enterMode = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    await paint()
    const start = performance.now()
    document.querySelector<HTMLElement>('#mode-hymns')!.click()
    while (document.querySelectorAll('.hymn-result').length < 100) await new Promise(next => setTimeout(next))
    await paint()
    return performance.now() - start
  })

async function leaveMode(page: Page): Promise<void> {
  await page.click('#mode-bible')
  // The mode is saved once it is painted; the next round must not start in the hymns.
  await page.waitForTimeout(200)
}

async function measureEntry(page: Page): Promise<Measure> {
  const times: number[] = []
  const bareTimes: number[] = []
  const laterTimes: number[] = []
  for (let round = 0; round < entryRounds; round++) {
    await loadPage(page)
    bareTimes.push(await readPlainly(page))
    await loadPage(page)
    times.push(await enterMode(page))
    await leaveMode(page)
    laterTimes.push(await enterMode(page))
    await leaveMode(page)
  }
  // The room takes its time also when its songs have been read.
  const bareMs = Math.min(...bareTimes) + Math.min(...laterTimes)
  const name = 'first entry into 5,000 hymns, against reading them plainly and a later entry'
  return { name, ms: Math.min(...times), bareMs, limit: 2 }
}

/** From the end of the pause to the painted list. */
const search = (page: Page, text: string): Promise<number> =>
  page.evaluate(
    async ([text, searchDelayMs]) => {
      const box = document.querySelector<HTMLInputElement>('#search')!
      const drawn = new Promise(drawn => {
        new MutationObserver(drawn).observe(document.querySelector('#hymn-results')!, { childList: true })
      })
      await paint()
      const start = performance.now() + searchDelayMs
      box.value = text
      box.dispatchEvent(new InputEvent('input'))
      await drawn
      await paint()
      return performance.now() - start
    },
    [text, searchDelayMs] as const,
  )

const searchPlainly = (page: Page, text: string): Promise<number> =>
  page.evaluate(
    async ([text, searchDelayMs]) => {
      document.querySelector('#plain-list')?.remove()
      await paint()
      const start = performance.now() + searchDelayMs
      await new Promise(over => setTimeout(over, searchDelayMs))
      listPlainly(hymnals.texts.filter(song => song.includes(text)).map(song => song.slice(0, 5)))
      await paint()
      return performance.now() - start
    },
    [text, searchDelayMs] as const,
  )

async function measureSearch(page: Page): Promise<Measure> {
  await page.click('#mode-hymns')
  const times: number[] = []
  const bareTimes: number[] = []
  for (let round = 0; round < rounds; round++) {
    const text = '恩典平安喜乐光明道路真理生命盼'[round]!
    bareTimes.push(await searchPlainly(page, text))
    times.push(await search(page, text))
  }
  // Nobody notices so little after a pause in the typing. As a ratio it would tell how quick the plain list is.
  const ms = Math.min(...times) - Math.min(...bareTimes)
  return { name: 'search in 5,000 hymns, beyond searching and listing them plainly', ms, limit: 50 }
}

export async function measureHymns(): Promise<Measure[]> {
  const program = await startProgram()
  const page = await program.console()
  await page.addInitScript(preparePage)
  const measures = [await measureEntry(page), await measureSearch(page)]
  await program.close()
  return measures
}
