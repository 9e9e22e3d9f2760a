// What an import costs beyond the bare upload, and how soon an entry is chosen in a long list of music.
import type { Page } from 'playwright-core'
import { type Samples, samples } from '../testing/media.ts'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

declare const sample: Samples['sample']

const filmBytes = 100e6
const importRounds = 5
const choiceRounds = 20

/** Films of the same length whose bytes the library has not seen yet. */
let films = 0

const timeUpload = (page: Page): Promise<number> =>
  page.evaluate(
    async bytes => {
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

/** From the click on one entry after another to the painted choice. */
async function timeChoices(page: Page, count: number): Promise<number> {
  await page.evaluate(`import('/storage.js').then(({ storage }) => storage.write(access => {
    const items = Array.from({ length: ${count} }, (_, index) => ({ id: 'music-' + index, title: index + '.mp3', size: 1e6 }))
    for (const { id } of items) access.put('mediaFiles', id, sample('music.mp3'))
    access.put('mediaLists', 'default-audio', { id: 'default-audio', type: 'audio', items })
  }))`)
  await page.reload()
  await page.addScriptTag({ content: samples })
  await page.waitForSelector('#workbench-toggle:not([hidden])')
  await page.click('#mode-media')
  await page.click('#media-audio')
  await page.waitForFunction(
    count => document.querySelectorAll('#media-items .imported-file-pick').length === count,
    count,
  )
  const times = await page.evaluate(async rounds => {
    const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
    const times: number[] = []
    for (let round = 0; round < rounds; round += 1) {
      await new Promise(resolve => setTimeout(resolve, 100))
      await paint()
      const start = performance.now()
      document.querySelectorAll<HTMLElement>('#media-items .imported-file-pick')[round % 5]!.click()
      await paint()
      times.push(performance.now() - start)
    }
    return times
  }, choiceRounds)
  return median(times)
}

export async function measureMediaLists(): Promise<Measure[]> {
  const program = await startProgram()
  try {
    const page = await program.console()
    await page.waitForSelector('#workbench-toggle:not([hidden])')
    await page.addScriptTag({ content: samples })
    const imports = await measureImports(page)
    const bareMs = await timeChoices(page, 5)
    const name = 'choosing an entry among 200 sounds, against among 5'
    return [imports, { name, ms: await timeChoices(page, 200), bareMs, limit: 3 }]
  } finally {
    await program.close()
  }
}
