// What a film on its way to or from the library costs the rest: a push while it is stored, and a setting that
// a page saves while another one reads it.
import type { Page } from 'playwright-core'
import { type ConsoleParts, openExposed } from '../testing/console-parts.ts'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

declare const parts: ConsoleParts

const rounds = 5
/** As long as the film's own road takes at the most. */
const quietMs = 1500
const storedMib = 100
const readMib = 110

/** Starts to store a film that the library does not have yet, and answers its id when it is stored. */
const storeFilm = (page: Page, mebibytes: number): Promise<string> =>
  page.evaluate(async mebibytes => {
    const part = crypto.getRandomValues(new Uint8Array(65_536))
    const film = new Blob(Array(mebibytes * 16).fill(part))
    const headers = { 'Content-Type': 'application/octet-stream' }
    const answer = await fetch('/storage/asset', { method: 'POST', headers, body: film })
    return (await answer.json()).id
  }, mebibytes)

const readFilm = (page: Page, id: string): Promise<number> =>
  page.evaluate(async id => (await (await fetch(`/storage/asset?id=${id}`)).blob()).size, id)

/** The longest of the times that the work took, again and again until the film has arrived and some while after. */
async function longestDuring(film: Promise<unknown>, work: () => Promise<number>): Promise<number> {
  let end = Infinity
  film.then(() => {
    end = performance.now() + quietMs
  })
  let longest = 0
  while (performance.now() < end) longest = Math.max(longest, await work())
  return longest
}

async function compare(
  name: string,
  limit: number,
  film: () => Promise<unknown>,
  work: () => Promise<number>,
): Promise<Measure> {
  const without: number[] = []
  const during: number[] = []
  for (let round = 0; round < rounds; round += 1) {
    without.push(await longestDuring(Promise.resolve(), work))
    during.push(await longestDuring(film(), work))
  }
  return { name: `${name}, beyond the same without`, ms: median(during) - median(without), limit }
}

let pushed = 0

/** Puts other verses on the screens than before, as the operator does. */
const push = (page: Page): Promise<number> =>
  page.evaluate(async index => {
    const verse = { id: 'JOH', bookName: '约翰福音', chapter: 3, number: index + 1, text: '神爱世人', index }
    const groups = [[{ ...verse, language: 'zh-CN', bibleVersion: 'cuvs' }]]
    Object.assign(parts.panelState.preview, { groups, ranges: [{ from: index, to: index }] })
    parts.drawNow()
    const start = performance.now()
    document.querySelector<HTMLButtonElement>('#push')!.click()
    do await new Promise(resolve => setTimeout(resolve, 5))
    while (parts.outputState.pendingDelivery)
    const taken = performance.now() - start
    // As fast as a person pushes.
    await new Promise(resolve => setTimeout(resolve, 700))
    return taken
  }, pushed++ % 30)

const savePreference = (page: Page): Promise<number> =>
  page.evaluate(() => {
    const start = performance.now()
    window.localPreferences.save('hanxing-bench', String(start))
    return performance.now() - start
  })

export async function measureAttachments(): Promise<Measure[]> {
  const program = await startProgram({ exposed: true })
  try {
    const page = await openExposed(program)
    await page.click('#mode-bible')
    await page.evaluate(async () => {
      parts.outputState.desktopState = await window.projectionWindowControl.show()
    })
    const [output] = await program.outputs(1)
    const id = await storeFilm(page, readMib)
    return [
      await compare(
        `the slowest push while ${storedMib} MiB are stored`,
        500,
        () => storeFilm(page, storedMib),
        () => push(page),
      ),
      await compare(
        `the longest wait of a saved preference while a page reads ${readMib} MiB`,
        100,
        () => readFilm(output!, id),
        () => savePreference(page),
      ),
    ]
  } finally {
    await program.close()
  }
}
