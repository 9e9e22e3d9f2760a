// How soon the scripture panel paints what the operator asked for.
import type { Page } from 'playwright-core'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

/**
 * Drives the console of a running program: it clicks into one mode, times texts typed there, then
 * ticks each edition on offer and times once more. Inside the page, a round writes a text into the
 * search box, starts a search or submits the form, and stops the clock after the next frame. The
 * order counts, as the last measure needs the editions applied just before it.
 */
const rounds = 15

/** The search box waits for a pause in the typing first. */
const searchDelayMs = 100

/** Types each text in turn; times from there to the painted frame, in milliseconds. */
function timeTyping(page: Page, texts: string[], how: 'search' | 'enter'): Promise<number[]> {
  return page.evaluate(
    async ({ texts, how, rounds, searchDelayMs }) => {
      const search = document.querySelector<HTMLInputElement>('#search')!
      const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
      // The callback runs before its frame is painted, and the timer set inside it fires
      // afterwards; resolving in the callback itself would stop the clock too early.
      const paint = () => new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
      const times: number[] = []
      for (let round = 0; round < rounds; round++) {
        await pause(100)
        await paint()
        // Two texts take turns: round 0 types the first, round 1 the second, round 2 the first
        // again, so the panel has something new to paint.
        search.value = texts[round % texts.length]!
        search.dispatchEvent(new InputEvent('input'))
        // The clock starts after the delay, so a search is not charged for these 100 ms.
        if (how === 'search') await pause(searchDelayMs)
        const start = performance.now()
        if (how === 'enter') search.form!.requestSubmit()
        await paint()
        times.push(performance.now() - start)
      }
      return times
    },
    { texts, how, rounds, searchDelayMs },
  )
}

export async function measureScripturePanel(): Promise<Measure[]> {
  const program = await startProgram()
  const page = await program.console()
  await page.waitForSelector('#workbench-toggle:enabled')
  await page.click('#mode-bible')
  const measure = async (name: string, limit: number, texts: string[], how: 'search' | 'enter') => ({
    name,
    ms: median(await timeTyping(page, texts, how)),
    limit,
  })
  const measures = [
    await measure('Painting the results of a search', 30, ['耶和华', '人'], 'search'),
    await measure('Opening a chapter of 176 verses', 50, ['诗 119:1', '诗 23:1'], 'enter'),
  ]
  await page.click('#scripture-versions')
  for (const edition of await page.locator('#scripture-version-editions input').all()) await edition.check()
  await page.getByText('左右并排').click()
  await page.click('#scripture-version-apply')
  await page.getByText('译本（4 种）').waitFor()
  measures.push(await measure('Four editions side by side', 100, ['约 3:16-18', '罗 8:28-30'], 'enter'))
  await program.close()
  return measures
}
