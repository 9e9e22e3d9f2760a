// How soon the saved flows are there: the manager with a long flow, and another long one chosen in its list.
import type { Page } from 'playwright-core'
import { flowIndexKey, lastRunKey, savedFlowPrefix } from '../common/flow-records.ts'
import { makePages, storeDocument, storeInProgram } from '../testing/documents.ts'
import { hymnCue, pageCue, storeFlow } from '../testing/flows.ts'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

const flows = 60
const items = 500
const rounds = 15

/** From each click until the cues are painted, and what reading the records takes by itself. The buttons take turns. */
function timeClicks(page: Page, buttons: string[], keys: string[]): Promise<{ times: number[]; readTimes: number[] }> {
  // The callback runs in the page and cannot see this module's constants, so `rounds` travels with
  // the arguments.
  return page.evaluate(
    async ({ buttons, keys, rounds }) => {
      // The page resolves this import when it runs. Written directly, `/storage.js` would be
      // looked up as a module of this project.
      const { storage }: typeof import('../common/storage.ts') = await new Function("return import('/storage.js')")()
      // An animation frame callback runs before its frame is painted; the timeout set inside it
      // fires afterwards.
      const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
      const [times, readTimes]: [number[], number[]] = [[], []]
      for (let round = 0; round < rounds; round++) {
        const readStart = performance.now()
        await Promise.all(keys.map(key => storage.get('preferences', key, { files: false })))
        readTimes.push(performance.now() - readStart)
        // Old cues would end the wait below at once. They are removed and that change is painted
        // before the clock starts.
        document.querySelector('.flow-cues')?.remove()
        await paint()
        const start = performance.now()
        // With two buttons the rounds alternate 0, 1, 0, 1, so each click asks for a different
        // flow than the one before.
        document.querySelector<HTMLElement>(buttons[round % buttons.length]!)!.click()
        while (!document.querySelector('.flow-cues')) await new Promise(resolve => setTimeout(resolve))
        await paint()
        times.push(performance.now() - start)
        // A single button opens the manager, so it must be left again before the next round can
        // open it. With several, the manager stays open.
        if (buttons.length === 1) document.querySelector<HTMLElement>('#flow-manager-back')!.click()
        await new Promise(resolve => setTimeout(resolve, 100))
      }
      return { times, readTimes }
    },
    { buttons, keys, rounds },
  )
}

export async function measureFlowManager(): Promise<Measure[]> {
  const program = await startProgram({
    prepare: folders =>
      storeInProgram(folders, library => {
        // 250 pages: the even places 0 to 498 in the list below become pages 1 to 250, and the odd
        // ones become songs.
        const deck = storeDocument(library, { slides: makePages(items / 2) })
        // Songs between the pages, so that nothing folds away.
        const list = Array.from({ length: items }, (_, index) =>
          index % 2
            ? hymnCue(`song-${index}`, `晨光颂 ${index}`)
            : pageCue({ ...deck, deckId: `${index}` }, index / 2 + 1),
        )
        storeFlow(library, list)
        // Only flows 1 and 2 get the 500 items. Flows 3 to 59 are empty and just lengthen the
        // list.
        for (let flow = 1; flow < flows; flow++) {
          storeFlow(library, flow < 3 ? list : [], { id: savedFlowPrefix + flow, name: `第 ${flow} 周` })
        }
      }),
  })
  try {
    const page = await program.console()
    // Being in the document is enough, as the clicks are made by script and need no visible
    // button.
    await page.waitForSelector('#assistant-manage-flows', { state: 'attached' })
    const measure = async (name: string, buttons: string[], keys: string[]): Promise<Measure> => {
      const { times, readTimes } = await timeClicks(page, buttons, keys)
      // A difference in milliseconds, not a ratio: medians of 90 and 25 give 65.
      return { name: `${name}, beyond reading the records`, ms: median(times) - median(readTimes), limit: 100 }
    }
    const opening = await measure(
      `opening the flow manager with ${items} items`,
      ['#assistant-manage-flows'],
      [flowIndexKey, lastRunKey],
    )
    // The rounds before ended by leaving the manager, so it is opened once more to have its list
    // at hand.
    await page.evaluate(() => document.querySelector<HTMLElement>('#assistant-manage-flows')!.click())
    await page.waitForSelector('.flow-cues')
    const others = [2, 3].map(place => `#flow-manager-list li:nth-child(${place}) button`)
    // Each click shows one flow, so one record is the fair basis. Flows 1 and 2 hold the same
    // list, and reading either stands for both.
    return [opening, await measure(`choosing another flow of ${items} items`, others, [`${savedFlowPrefix}1`])]
  } finally {
    await program.close()
  }
}
