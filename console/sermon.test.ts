// A sermon on three screens: its document follows a verse, a word is corrected in the middle, and it goes on with it.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { flowIndexKey } from '../common/flow-records.ts'
import { makePages, storeDocument, storeInProgram } from '../testing/documents.ts'
import { pageCue, storeFlow } from '../testing/flows.ts'
import type { Program } from '../testing/program.ts'
import { startOnThreeScreens } from '../testing/three-screens.ts'

const sunday = 'hanxing-assistant-flow:00000000-0000-4000-8000-000000000001'

let program: Program
let page: Page
let hall: Page
let stream: Page

beforeAll(async () => {
  ;({ program, page } = await startOnThreeScreens(folders =>
    storeInProgram(folders, library => {
      // Page 2 has two lines that are revealed one by one, so it takes two steps: first 山成, then
      // 永在 as well. The tests tell from these lines how far a page has come.
      const slides = makePages(4, page => (page === 2 ? { body: '山成\n永在', reveal: true } : {}))
      const sermon = storeDocument(library, { slides })
      storeDocument(library, { deckId: 'youth', title: '青年团契', slides: makePages(3) })
      // One cue for each page, in order. The saved flow is played in the later tests, after its
      // page 2 has been corrected several times.
      const liveQueue = [1, 2, 3, 4].map(page => pageCue(sermon, page))
      storeFlow(library, liveQueue, { id: sunday, name: '主日崇拜' })
      const value = { flows: [{ id: sunday, name: '主日崇拜' }], activeId: sunday }
      library.commit([{ space: 'preferences', key: flowIndexKey, type: 'put', value }])
    }),
  ))
  await sendVerse()
  // Asked for after the verse is confirmed on three screens. The first output is the hall, the
  // second the stream; the third isn't needed here.
  const outputs = await program.outputs(3)
  hall = outputs[0]!
  stream = outputs[1]!
})
afterAll(() => program.close())

/**
 * Returns only when the console reports three screens, so whatever follows starts with the verse
 * really on them.
 */
async function sendVerse(): Promise<void> {
  await page.click('#mode-bible')
  await page.fill('#search', '约 3:16')
  await page.press('#search', 'Enter')
  await page.click('#push')
  await page.getByText('已上屏 · 3 块屏幕').waitFor()
}
const shown = () => hall.locator('#output canvas').first().getAttribute('aria-label')
const focused = () => page.evaluate(() => document.activeElement?.id)

test('in the booth one press switches and sends, also after paging on, and then the button reads as ever', async () => {
  await page.click('#mode-presentation')
  await page.click('#booth-exit')
  // The other document goes first, so that the sermon in the next test has to replace a document
  // and not a verse.
  await page.click('.card:has-text("青年团契") .card-cover')
  await page.waitForSelector('#booth-send:text("切换播放文档并上屏")')
  await page.click('#booth-next')
  await page.waitForSelector('#booth-selected-page:has-text("第 2 页")')
  // The button's text is part of the selector: with any other label the click would wait and then
  // fail.
  await page.click('#booth-send:text("切换播放文档并上屏")')
  await expect.poll(shown).toBe('青年团契 · 第 2 页')
  await page.waitForSelector('#booth-send:text("上屏第 2 页")')
  expect(await page.textContent('#assistant-next-target')).toBe('第 3 页')
})

test('so it is from the document library, with the key', async () => {
  await page.click('#booth-exit')
  await page.click('.card:has-text("活水的江河") .card-cover')
  await page.click('#booth-exit')
  await page.waitForSelector('#push:enabled:text("切换播放文档并上屏")')
  await page.locator('#workbench-toggle').focus()
  await page.keyboard.press('Alt+Enter')
  await expect.poll(shown).toBe('活水的江河 · 第 1 页')
  // The booth opens with a page of the document on the screens, and goes on with its work.
  await expect.poll(focused).toBe('booth-send')
})

/** The stream has the words of the page, which the hall paints as a picture. */
const words = async () => (await stream.locator('body').innerText()).split(/\s*\n\s*/).filter(Boolean)

/**
 * Leaves the new title in the editor, unsaved. `toggleAttribute` with `true` keeps the text part
 * open if it is open already, where a click would close it.
 */
async function write(title: string): Promise<void> {
  await page.click('#booth-edit-page')
  await page.waitForSelector('#slide-editor-save:visible')
  await page.evaluate(() => document.querySelector('.slide-page-text-fallback')!.toggleAttribute('open', true))
  await page.fill('#slide-title', title)
}

/**
 * Comes back once the booth shows the new title, so the next step in a test can't overtake the
 * correction.
 */
async function correct(title: string): Promise<void> {
  await write(title)
  await page.click('#slide-editor-save')
  await page.locator('#booth-selected-page', { hasText: title }).waitFor()
}

/**
 * Does nothing when page 1 is already on the stream, as after the test before. Otherwise it sends
 * the page, so the sermon doesn't depend on that test.
 */
async function openSermon(): Promise<void> {
  if ((await words())[0] === '第 1 页') return
  await page.click('#mode-presentation')
  await page.click('#booth-exit')
  await page.click('.card:has-text("活水的江河") .card-cover')
  await page.click('#booth-send:enabled')
  await expect.poll(words).toEqual(['第 1 页'])
}

test('after a correction the sermon goes on with the corrected words, by clicker, key and button', async () => {
  await openSermon()
  await hall.keyboard.press('ArrowRight')
  await expect.poll(words).toEqual(['第 2 页', '山成'])
  // Corrected between the two lines of page 2: the next step must add the second line under the
  // old title.
  await correct('改正')
  // Nobody sees a line twice: the page on the screens stays as it is.
  await hall.keyboard.press('ArrowRight')
  await expect.poll(words).toEqual(['第 2 页', '山成', '永在'])
  await hall.keyboard.press('ArrowRight')
  await expect.poll(words).toEqual(['第 3 页'])
  // The booth follows the screens a little later; the key is pressed once it shows page 3 too.
  await page.locator('#booth-selected-page', { hasText: '第 3 页' }).waitFor()
  await page.locator('#booth-title').focus()
  await page.keyboard.press('ArrowLeft')
  // Going back enters a page with its lines all revealed, and now with the new title. Going
  // forward enters it with the first line alone.
  await expect.poll(words).toEqual(['改正', '山成', '永在'])
  await page.click('#booth-play-next:enabled')
  await expect.poll(words).toEqual(['第 3 页'])
})

test('a page that was corrected under a verse comes back as corrected', async () => {
  // Page 3 is on the screens from the test before, so one step back leads to page 2.
  await page.keyboard.press('Alt+Shift+ArrowLeft')
  await expect.poll(words).toEqual(['改正', '山成', '永在'])
  await page.click('#workbench-toggle')
  await page.click('#assistant-find-scripture')
  await page.fill('#assistant-search', '约 3:16')
  await page.click('#assistant-execute:enabled')
  await expect.poll(async () => (await words())[0]).toBe('约翰福音 3:16')
  await page.click('#workbench-toggle')
  // The page is corrected while the verse covers it. The return must bring the new title and both
  // lines, as far as the page had come.
  await correct('山城')
  await page.click('#workbench-toggle')
  await page.click('#assistant-return:enabled')
  await expect.poll(words).toEqual(['山城', '山成', '永在'])
})

test('the buttons of the document library lead on as well', async () => {
  await page.click('#workbench-toggle')
  await correct('石城')
  await page.click('#booth-exit')
  await page.click('#presentation-prev')
  await expect.poll(words).toEqual(['第 1 页'])
  await page.click('#presentation-next')
  // Coming from page 1, page 2 starts over with its first line; its title is the one just written.
  await expect.poll(words).toEqual(['石城', '山成'])
})

test('a saved flow plays pages as they have been corrected since', async () => {
  // With a verse on the screens, page 1 can only come from the flow and not be left over from the
  // sermon.
  await sendVerse()
  // The button toggles, so it is pressed only if the workbench is hidden; a blind click could
  // close it.
  if (!(await page.isVisible('#assistant-playback-source'))) await page.click('#workbench-toggle')
  await page.click('#assistant-playback-source:enabled')
  await page.click('#assistant-manage-flows')
  await page.click('#flow-manager-list >> text=主日崇拜')
  await page.click('#flow-manager-detail >> text=打开流程')
  const next = () => page.click('#assistant-next:enabled')
  await next()
  await expect.poll(words).toEqual(['第 1 页'])
  await next()
  await expect.poll(words).toEqual(['石城', '山成'])

  // So does one that is corrected while the flow is played.
  await page.click('#workbench-toggle')
  await page.click('#mode-presentation')
  await correct('坚城')
  await hall.keyboard.press('ArrowRight')
  // Page 2 stood at its first line when it was corrected. It keeps 石城 until it is left, and 坚城
  // shows on the way back.
  await expect.poll(words).toEqual(['石城', '山成', '永在'])
  await hall.keyboard.press('ArrowRight')
  await expect.poll(words).toEqual(['第 3 页'])
  await page.keyboard.press('Alt+Shift+ArrowLeft')
  await expect.poll(words).toEqual(['坚城', '山成', '永在'])
})

test('a step that is taken just when a correction is stored is not refused', async () => {
  // Page 2 is on with both lines. Right leads to page 3, so page 4 is next; right again leads to
  // page 4, and the flow has ended; left leads back to page 3, with page 4 next.
  for (const [index, [key, next]] of [
    ['ArrowRight', '第 4 页'],
    ['ArrowRight', '流程已结束'],
    ['ArrowLeft', '第 4 页'],
  ].entries()) {
    await write(`第 ${index} 稿`)
    // The click is made inside the page, without Playwright's checks and waits, so that saving and
    // the step fall as close together as possible.
    await Promise.all([
      page.evaluate(() => document.querySelector<HTMLElement>('#slide-editor-save')!.click()),
      hall.keyboard.press(key!),
    ])
    await expect.poll(() => page.textContent('#assistant-next-target')).toBe(next)
    // The edit button is back when the editor has closed; the next round begins with a click on
    // it.
    await page.waitForSelector('#booth-edit-page:visible')
  }
})
