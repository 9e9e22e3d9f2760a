// What it takes to add clips from the disk to a service, and to open the choice among many documents.
import type { Page } from 'playwright-core'
import type { StorageClient } from '../common/storage.ts'
import { makePages, storeDocument, storeInProgram } from '../testing/documents.ts'
import { type Samples, samples } from '../testing/media.ts'
import { startProgram } from '../testing/program.ts'
import { click, type Measure, median, openWorkbench } from './measure.ts'

declare const sample: Samples['sample']
declare const storage: StorageClient

const clips = 5
const clipBytes = 20e6
/** The time of sending varies by more than all the rest takes: the least of some rounds tells. */
const imports = 4
const documents = 500
const rounds = 10

async function timeImport(page: Page): Promise<Measure> {
  await page.evaluate(click('#assistant-add'))
  await page.waitForSelector('#assistant-media-files', { state: 'attached' })
  const [bareMs, ms] = await page.evaluate(
    async ({ clips, clipBytes, imports }) => {
      let made = 0
      // No two have the same content: what the library knows is not sent again.
      const makeClips = () => Array.from({ length: clips }, () => sample('film.mp4', clipBytes + made++))
      const input = document.querySelector<HTMLInputElement>('#assistant-media-files')!
      const status = document.querySelector('#assistant-status')!
      const bareTimes: number[] = []
      const times: number[] = []
      for (let round = 0; round < imports; round += 1) {
        const bareClips = makeClips()
        const start = performance.now()
        for (const clip of bareClips) await storage.assetHash(clip)
        bareTimes.push(performance.now() - start)

        const selection = new DataTransfer()
        for (const clip of makeClips()) selection.items.add(clip)
        const importStart = performance.now()
        input.files = selection.files
        input.dispatchEvent(new Event('change'))
        while (!status.textContent?.startsWith(`已加入 ${clips} 项`))
          await new Promise(resolve => setTimeout(resolve, 5))
        times.push(performance.now() - importStart)
      }
      return [Math.min(...bareTimes), Math.min(...times)] as const
    },
    { clips, clipBytes, imports },
  )
  // Each is also opened to learn its length, then stored and added to the list, and both wait for the disk. Nobody
  // notices so little beside the sending.
  const name = 'adding a clip of 20 MB from the disk, beyond sending its bytes to the library'
  return { name, ms: (ms - bareMs) / clips, limit: 150 }
}

async function timePicker(page: Page): Promise<Measure> {
  const times = await page.evaluate(async rounds => {
    const dialog = document.querySelector<HTMLDialogElement>('#assistant-dialog')!
    const times: number[] = []
    for (let round = 0; round < rounds; round += 1) {
      const bareStart = performance.now()
      await Promise.all([storage.all('presentations', 'details:', { files: false }), storage.keys('presentations')])
      const start = performance.now()
      document.querySelector<HTMLElement>('#assistant-choose-document-source')!.click()
      while (!dialog.querySelector('li .row')) await new Promise(resolve => setTimeout(resolve))
      await new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
      times.push(performance.now() - start - (start - bareStart))
      dialog.close()
      dialog.replaceChildren()
    }
    return times
  }, rounds)
  const name = `the choice among ${documents} documents, from the click until painted, beyond reading their records`
  return { name, ms: median(times), limit: 50 }
}

export async function measureLibrary(): Promise<Measure[]> {
  const program = await startProgram({
    prepare: folders =>
      storeInProgram(folders, library => {
        for (let index = 0; index < documents; index += 1) {
          storeDocument(library, { deckId: `deck-${index}`, title: `讲道 ${index}`, slides: makePages(1) })
        }
      }),
  })
  try {
    const page = await program.console()
    await page.evaluate(samples)
    await page.evaluate("import('/storage.js').then(({ storage }) => { window.storage = storage })")
    await openWorkbench(page)
    await page.waitForSelector('#assistant-add:enabled')
    const picker = await timePicker(page)
    return [picker, await timeImport(page)]
  } finally {
    await program.close()
  }
}
