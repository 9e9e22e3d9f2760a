// What an import costs beyond the bare upload, and how soon a long list of music answers.
import type { Page } from 'playwright-core'
import { type Samples, samples } from '../testing/media.ts'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

/**
 * Drives the console's media page in a running program and times it from inside the page. Imports
 * of new films alternate with plain uploads of the same kind of film, and four actions on a list
 * of sounds are timed with 5 entries and again with 200. Medians go into the measures, with the
 * upload or the short list as the bare figure. The page needs the sample function before any of
 * this, and again after each reload.
 */
declare const sample: Samples['sample']

const filmBytes = 100e6
const importRounds = 5
const workRounds = 10

/** Films of the same length whose bytes the library has not seen yet. */
let films = 0

/**
 * The counter is shared with timeImport, so no two films of a run have the same size: the first
 * upload has 100,000,000 bytes, the first import 100,000,008, the next upload 100,000,016.
 */
const timeUpload = (page: Page): Promise<number> =>
  page.evaluate(
    async bytes => {
      // Made before the clock starts, so that building the film does not count.
      const body = sample('film.mp4', bytes)
      const headers = { 'Content-Type': 'application/octet-stream' }
      const start = performance.now()
      const answer = await fetch('/storage/asset', { method: 'POST', headers, body })
      if (!answer.ok) throw new Error(await answer.text())
      return performance.now() - start
    },
    filmBytes + films++ * 8,
  )

const timeImport = (page: Page): Promise<number> =>
  page.evaluate(
    async bytes => {
      const chosen = new DataTransfer()
      chosen.items.add(sample('film.mp4', bytes))
      const input = document.querySelector<HTMLInputElement>('#media-files')!
      const status = document.querySelector<HTMLElement>('#media-status')!
      const start = performance.now()
      input.files = chosen.files
      // Setting files from a script fires no change event. Listeners run before dispatchEvent
      // returns, and the loop below relies on that: the message of the previous round must be gone
      // by its first check.
      input.dispatchEvent(new Event('change', { bubbles: true }))
      while (status.textContent !== '已导入 1 份文件。') await new Promise(resolve => setTimeout(resolve, 5))
      return performance.now() - start
    },
    filmBytes + films++ * 8,
  )

async function measureImports(page: Page): Promise<Measure> {
  await page.click('#mode-media')
  await page.click('#media-video')
  const times: number[] = []
  const bareTimes: number[] = []
  for (let round = 0; round < importRounds; round += 1) {
    bareTimes.push(await timeUpload(page))
    times.push(await timeImport(page))
  }
  const name = 'import of a film of 100 MB, against the bare upload of as many new bytes'
  return { name, ms: median(times), bareMs: median(bareTimes), limit: 1.3 }
}

type Work = 'choosing an entry' | 'coming back from the films' | 'moving an entry' | 'setting a purpose'

/** From each click to the painted list that has been saved. */
async function timeWork(page: Page, count: number): Promise<Record<Work, number>> {
  // Uses the page's sample function. The second call still finds it because the first one puts it
  // back after its reload. The list keeps its id, so 200 entries replace the 5.
  await page.evaluate(`import('/storage.js').then(({ storage }) => storage.write(access => {
    const items = Array.from({ length: ${count} }, (_, index) => ({ id: 'music-' + index, title: index + '.mp3', size: 1e6 }))
    for (const { id } of items) access.put('mediaFiles', id, sample('music.mp3'))
    access.put('mediaLists', 'default-audio', { id: 'default-audio', type: 'audio', items })
  }))`)
  await page.reload()
  // The reload has dropped the page's globals, sample among them.
  await page.evaluate(samples)
  await page.waitForSelector('#workbench-toggle:enabled')
  await page.click('#mode-media')
  await page.click('#media-audio')
  await page.waitForFunction(
    count => document.querySelectorAll('#media-items .imported-file-pick').length === count,
    count,
  )
  const times = await page.evaluate(async rounds => {
    // An animation frame callback runs before its frame is painted; the timeout set in it lets the
    // painting go first.
    const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
    const list = document.querySelector('#media-items')!
    const press = (selector: string, place = 0) => document.querySelectorAll<HTMLElement>(selector)[place]!.click()
    const works: Record<Work, (round: number) => unknown> = {
      'choosing an entry': round => press('#media-items .imported-file-pick', round % 5),
      'coming back from the films': () => press('#media-audio'),
      'moving an entry': () => press('#media-items [data-media-action="下移"]'),
      'setting a purpose'() {
        press('#media-items .media-purpose')
        // The menu must be there as soon as the first press returns. Taking an unchecked choice
        // makes every round a real change.
        press('[role="menuitemradio"][aria-checked="false"]')
      },
    }
    const times: Partial<Record<Work, number[]>> = {}
    for (const [work, act] of Object.entries(works) as [Work, (round: number) => unknown][]) {
      for (let round = 0; round < rounds; round += 1) {
        // Leaves the list before the clock starts, so that only the way back counts.
        if (work === 'coming back from the films') press('#media-video')
        await new Promise(resolve => setTimeout(resolve, 100))
        await paint()
        const start = performance.now()
        act(round)
        // Waits for at least one paint, then for more as long as the list says it is busy.
        do await paint()
        while (list.ariaBusy === 'true')
        times[work] = [...(times[work] ?? []), performance.now() - start]
      }
    }
    return times as Record<Work, number[]>
  }, workRounds)
  // With ten rounds, the median is the mean of the fifth and sixth sorted times.
  return Object.fromEntries(Object.entries(times).map(([work, all]) => [work, median(all)])) as Record<Work, number>
}

export async function measureMediaLists(): Promise<Measure[]> {
  const program = await startProgram()
  try {
    const page = await program.console()
    await page.waitForSelector('#workbench-toggle:enabled')
    await page.evaluate(samples)
    const imports = await measureImports(page)
    const few = await timeWork(page, 5)
    const many = await timeWork(page, 200)
    const works = (Object.keys(few) as Work[]).map(work => {
      const name = `${work} among 200 sounds, against among 5`
      // The short list serves as the bare figure: if 5 entries take 20 ms, 200 may take up to 60
      // ms.
      return { name, ms: many[work], bareMs: few[work], limit: 3 }
    })
    return [imports, ...works]
  } finally {
    await program.close()
  }
}
