// A service begins with a verse, and a document follows: the button that sends it says that its order takes the place.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { makePages, storeDocument, storeInProgram } from '../testing/documents.ts'
import type { Program } from '../testing/program.ts'
import { startOnThreeScreens } from '../testing/three-screens.ts'

let program: Program
let page: Page

beforeAll(async () => {
  ;({ program, page } = await startOnThreeScreens(folders =>
    storeInProgram(folders, library => {
      storeDocument(library, { slides: makePages(3) })
      // Its own `deckId` and title keep it apart from the first document; the tests pick the cards
      // by title.
      storeDocument(library, { deckId: 'youth', title: '青年团契', slides: makePages(3) })
    }),
  ))
  // The verse is on the three screens before a test starts, so the first document sent has
  // something else to replace.
  await page.click('#mode-bible')
  await page.fill('#search', '约 3:16')
  await page.press('#search', 'Enter')
  await page.click('#push')
  await page.getByText('已上屏 · 3 块屏幕').waitFor()
})
afterAll(() => program.close())

/**
 * The hall paints a page on a canvas, where its words can't be read. The label names document and
 * page instead.
 */
const shown = async () => {
  const [hall] = await program.outputs(3)
  return hall!.locator('#output canvas').first().getAttribute('aria-label')
}
const focused = () => page.evaluate(() => document.activeElement?.id)

test('in the booth one press switches and sends, also after paging on, and then the button reads as ever', async () => {
  await page.click('#mode-presentation')
  await page.click('#booth-exit')
  await page.click('.card:has-text("活水的江河") .card-cover')
  await page.waitForSelector('#booth-send:text("切换播放文档并上屏")')
  // Paging changes the page chosen in the booth, and the button still offers the switch: it then
  // sends page 2, not page 1.
  await page.click('#booth-next')
  await page.waitForSelector('#booth-selected-page:has-text("第 2 页")')
  await page.click('#booth-send:text("切换播放文档并上屏")')
  await expect.poll(shown).toBe('活水的江河 · 第 2 页')
  await page.waitForSelector('#booth-send:text("上屏第 2 页")')
  // The list is now that of the document: page 2 of 3 is on, so page 3 follows.
  expect(await page.textContent('#assistant-next-target')).toBe('第 3 页')
})

test('so it is from the document library, with the key', async () => {
  await page.click('#booth-exit')
  await page.click('.card:has-text("青年团契") .card-cover')
  // Leaving the booth keeps the document chosen, so `#push` offers it. The screens still show the
  // other document from the test before.
  await page.click('#booth-exit')
  await page.waitForSelector('#push:enabled:text("切换播放文档并上屏")')
  // Focus rests away from the send button, so the shortcut has to do the sending.
  await page.locator('#workbench-toggle').focus()
  await page.keyboard.press('Alt+Enter')
  await expect.poll(shown).toBe('青年团契 · 第 1 页')
  // The booth opens with a page of the document on the screens, and goes on with its work.
  await expect.poll(focused).toBe('booth-send')
})
