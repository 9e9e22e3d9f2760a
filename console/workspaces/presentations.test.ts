// Quick use, from the button in the document library to the screens and into the service.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PresentationState } from '../../common/frames/presentation.ts'
import { type ConsoleParts, exposeConsole } from '../../testing/console-parts.ts'
import { type Program, startProgram } from '../../testing/program.ts'

/**
 * Lives in the browser page, not in this process, so it can be used only inside a function given
 * to `page.evaluate`.
 */
declare const parts: ConsoleParts

let program: Program
let page: Page

beforeAll(async () => {
  program = await startProgram()
  page = await program.console()
  await exposeConsole(page)
  await page.click('#mode-presentation')
  await page.click('#presentation-quick-use')
})
afterAll(() => program.close())

test('a page with lines is on the screens at once, and whole', async () => {
  await page.fill('#slide-title', '欢迎')
  await page.fill('#slide-body', '一\n二\n三')
  await page.dispatchEvent('#slide-reveal', 'click')
  await page.click('#slide-quick-project')
  await page.getByText('当前页已上屏。').waitFor()
  const live = await page.evaluate(() => parts.outputState.live as PresentationState)
  // Projecting a slide without animations sets the step to its first reveal count instead of
  // starting at the first line. Three body lines therefore give step 3.
  expect(live).toMatchObject({ quickUse: true, title: '欢迎', step: 3 })
})

test('a page is the next item of the service, and the way back leads to the workbench', async () => {
  // Goes on with the page and the slide that the test before has filled in, so the order of the
  // two tests matters.
  await page.click('#slide-quick-next')
  await page.getByText('当前页已设为下一项。').waitFor()
  await page.click('#slide-quick-return')
  const workbench = page.locator('#live-assistant')
  await workbench.getByText('欢迎').first().waitFor()
  // Focus has to land inside the workbench, or keyboard users would be left on a hidden editor.
  expect(await workbench.evaluate(assistant => assistant.contains(document.activeElement))).toBe(true)
})
