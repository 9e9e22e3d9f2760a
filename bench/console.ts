// How soon the console paints what the operator asked for, against the bare work of laying its columns out
// anew in the same page.
import type { Page } from 'playwright-core'
import { startProgram } from '../testing/program.ts'

const rounds = 30
/** Three frames, 50 ms, still feel immediate. */
const limit = 3

/** Median time from the click to the painted frame, in milliseconds. */
function timeClicks(page: Page, selectors: string[]): Promise<number> {
  return page.evaluate(
    async ({ selectors, rounds }) => {
      const buttons = selectors.map(selector => document.querySelector<HTMLElement>(selector)!)
      const times: number[] = []
      const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
      for (let round = 0; round < rounds; round++) {
        await new Promise(resolve => setTimeout(resolve, 50))
        // From just after a frame, so that each time holds the whole wait for the next one.
        await paint()
        const start = performance.now()
        buttons[round % buttons.length]!.click()
        await paint()
        times.push(performance.now() - start)
      }
      return times.sort((a, b) => a - b)[rounds / 2]!
    },
    { selectors, rounds },
  )
}

async function compare(...selectors: string[]) {
  const program = await startProgram()
  const page = await program.console()
  await page.waitForSelector('#workbench-toggle:not([hidden])')
  await page.evaluate(() => {
    const bare = document.createElement('button')
    bare.id = 'bare'
    bare.addEventListener('click', () => {
      const { style } = document.querySelector<HTMLElement>('#console-content')!
      style.marginRight = style.marginRight ? '' : '400px'
    })
    document.querySelector('#console-footer')?.append(bare)
  })
  const bareMs = await timeClicks(page, ['#bare'])
  const measuredMs = await timeClicks(page, selectors)
  await program.close()
  return { measuredMs, bareMs, limit }
}

export const switchMode = () => compare('#mode-hymns', '#mode-media', '#mode-countdown', '#mode-bible')
export const openDrawer = () => compare('#workbench-toggle')
export const openPopover = () => compare('#show-live')
