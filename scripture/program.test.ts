// The whole road of a passage: typed, seen, pushed, and shown by every screen.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Program, startProgram } from '../testing/program.ts'

/**
 * Starts the program with three screens, two of them audience outputs, and follows typed
 * references from the search field to the titles on both outputs. The tests share `program` and
 * `page`; the second one restarts the program, so it has to replace `page` with the new console.
 */
let program: Program
let page: Page

/** Other work on the machine may slow the windows down. */
const soon = { timeout: 15_000 }

beforeAll(async () => {
  program = await startProgram({
    screens: '{0,0 1440x950 label=Booth}{1440,0 1280x720 label=Hall}{2720,0 1280x720 label=Side}',
    outputs: { Hall: 'audience', Side: 'audience' },
  })
  page = await program.console()
  await page.waitForSelector('#workbench-toggle:enabled')
  await page.click('#mode-bible')
})
afterAll(() => program.close())

async function follow(text: string): Promise<void> {
  await page.fill('#search', text)
  await page.press('#search', 'Enter')
}

const onScreens = async () => {
  // The outputs are fetched again on every poll.
  const titles = (await program.outputs(2)).map(output => output.locator('.stage-ref'))
  return Promise.all(titles.map(title => title.textContent()))
}
const shows = (passage: string) => expect.poll(onScreens, soon).toEqual([passage, passage])
/** Until then the next push is refused. */
const pushEnded = () => page.locator('#projection-display-feedback[data-feedback="success"]').waitFor()

test('a passage reaches every screen, the theme passage returns by its key, and a reload finds both', async () => {
  await follow('约 3 16 18')
  await page.getByText('设为主题经文').click()
  await page.keyboard.press('Alt+Enter')
  await shows('约翰福音 3:16–18')
  // Without this wait the following Alt+Enter could come too early and be refused.
  await pushEnded()

  await follow('诗篇二十三篇')
  await page.keyboard.press('Alt+Enter')
  await shows('诗篇 23:1–6')
  await pushEnded()
  await page.focus('.verse')
  // Psalm 23 is live by now, so this shows that the key brings back the passage set as theme
  // earlier.
  await page.keyboard.press('Alt+t')
  await shows('约翰福音 3:16–18')

  // A choice made just before the page goes is kept too.
  await follow('诗 1 1 3')
  await page.reload()
  // The preview returns to the choice that was never pushed, while the theme button still reports
  // its passage as live.
  await expect.poll(() => page.textContent('#preview-caption'), soon).toBe('诗篇 1:1–3')
  await expect.poll(() => page.textContent('#sermon-topic-action'), soon).toBe('正在上屏')
})

test('a choice made just before the window closes is there at the next start', async () => {
  await follow('诗 1 1 2')
  await program.act('close', 'hanxing://app/')
  // The old run must have ended before the next one starts.
  await program.ended()
  program.start()
  page = await program.console()
  await expect.poll(() => page.textContent('#preview-caption'), soon).toBe('诗篇 1:1–2')
})
