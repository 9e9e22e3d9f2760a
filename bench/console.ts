// How soon the console paints what the operator asked for.
import type { Page } from 'playwright-core'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

const rounds = 30
/** Three frames still feel immediate. */
const limit = 50

const asked = {
  'another mode': ['#mode-hymns', '#mode-media', '#mode-countdown', '#mode-bible'],
  'the workbench drawer': ['#workbench-toggle'],
  'the popover of the output': ['#show-live'],
}

/** Times from the click to the painted frame, in milliseconds. */
function timeClicks(page: Page, selectors: string[]): Promise<number[]> {
  return page.evaluate(
    async ({ selectors, rounds }) => {
      const buttons = selectors.map(selector => document.querySelector<HTMLElement>(selector)!)
      const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
      const times: number[] = []
      for (let round = 0; round < rounds; round++) {
        await new Promise(resolve => setTimeout(resolve, 50))
        // From just after a frame, so that each time holds the whole wait for the next one.
        await paint()
        const start = performance.now()
        buttons[round % buttons.length]!.click()
        await paint()
        times.push(performance.now() - start)
      }
      return times
    },
    { selectors, rounds },
  )
}

export async function measureConsole(): Promise<Measure[]> {
  const program = await startProgram()
  const page = await program.console()
  await page.waitForSelector('#workbench-toggle:enabled')
  const measures: Measure[] = []
  for (const [name, selectors] of Object.entries(asked)) {
    measures.push({ name: `Painting ${name}`, ms: median(await timeClicks(page, selectors)), limit })
  }
  await program.close()
  return measures
}
