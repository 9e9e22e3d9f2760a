// A service begins with a verse, and a document follows: what is refused then is one press away.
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
      storeDocument(library, { deckId: 'youth', title: '青年团契', slides: makePages(3) })
    }),
  ))
  await page.click('#mode-bible')
  await page.fill('#search', '约 3:16')
  await page.press('#search', 'Enter')
  await page.click('#push')
  await page.getByText('已上屏 · 3 块屏幕').waitFor()
})
afterAll(() => program.close())

const shown = async () => {
  const [hall] = await program.outputs(3)
  return hall!.locator('#output canvas').first().getAttribute('aria-label')
}
const focused = () => page.evaluate(() => document.activeElement?.id)

test('the page is on the screens with the button below the message, and the focus is where pages are sent', async () => {
  await page.click('#mode-presentation')
  await page.click('#booth-exit')
  await page.click('.card:has-text("活水的江河") .card-cover')
  await page.click('#booth-send')
  await page.getByText('请先切换播放文档。').waitFor()
  // It holds for the other pages as well, and the one that is seen is sent.
  await page.click('#booth-next')
  await page.locator('#booth-selected-page', { hasText: '第 2 页' }).waitFor()
  await page.press('#booth-send-retry:text("切换播放文档并上屏")', 'Enter')
  await expect.poll(shown).toBe('活水的江河 · 第 2 页')
  await expect.poll(focused).toBe('booth-send')
  expect(await page.textContent('#assistant-next-target')).toBe('第 3 页')
})

test('so it is from the document library, where an open drawer gives way to the message', async () => {
  await page.click('#booth-exit')
  await page.click('.card:has-text("青年团契") .card-cover')
  await page.click('#booth-exit')
  // Too narrow a window for both: the drawer lies over the content.
  await page.setViewportSize({ width: 1300, height: 950 })
  await page.waitForSelector('body.workbench-overlay')
  await page.locator('#workbench-toggle').focus()
  await page.keyboard.press('Alt+Enter')
  await page.waitForSelector('#push-retry')
  // Beside another page the button would bring one that nobody sees any more.
  await page.click('#presentation-next')
  await page.waitForSelector('#push-retry', { state: 'hidden' })
  const isOffered = async () => {
    await page.keyboard.press('Alt+Enter')
    return page.isVisible('#push-retry')
  }
  // The page is sent once the preview has drawn it.
  await expect.poll(isOffered, { timeout: 10_000 }).toBe(true)
  await page.press('#push-retry:text("切换播放文档并上屏")', 'Enter')
  await expect.poll(shown).toBe('青年团契 · 第 2 页')
  // The booth opens with a page of the document on the screens, and covers the button that was pressed.
  await expect.poll(focused).toBe('booth-send')
})
