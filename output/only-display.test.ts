// A laptop alone, where the congregation's picture covers the console.
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Program, startProgram } from '../testing/program.ts'

let program: Program

// The program starts with a single display, 1440 pixels wide, so the picture has to open over the
// console itself.
beforeAll(async () => {
  program = await startProgram({ screens: '{0,0 1440x900 label=Laptop}' })
})
afterAll(() => program.close())

test('the picture tells the way back to the console for a moment, but never in a hall', async () => {
  const page = await program.console()
  await page.evaluate(() => window.projectionWindowControl.show())
  const [screen] = await program.outputs(1)
  const wayBack = screen!.getByText('按 Esc 返回操作台')
  await wayBack.waitFor()
  await wayBack.waitFor({ state: 'hidden' })

  const browser = await page.context().browser()!.newBrowserCDPSession()
  // Its left edge is 1440, where the laptop's width ends, so the two displays stand side by side
  // without overlapping.
  const projector = { left: 1440, top: 0, width: 1920, height: 1080 }
  await browser.send('Emulation.addScreen' as never, projector as never)
  await expect.poll(async () => (await program.windows()).at(-1)?.bounds.x, { timeout: 15_000 }).toBe(1440)
  const [wall] = await program.outputs(1)
  // The clock has to be visible first: on a page that has not drawn yet, the hint would be absent
  // too and the check would prove nothing.
  await wall!.locator('#projection-clock').waitFor()
  expect(await wall!.getByText('按 Esc 返回操作台').isVisible()).toBe(false)
})
