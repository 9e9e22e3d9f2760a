/*
 * Opens a console page in a browser with a remembered width and works the drawer's head by
 * keyboard and mouse. Tab must lead from the summary to the two buttons beside it, and a press on
 * one must leave the panels in view.
 */
import { expect, test } from 'vitest'
import type * as consoleEntry from '../../testing/console-entry.ts'
import { openConsole } from '../../testing/console-page.ts'

declare const part: typeof consoleEntry

test("the buttons of the drawer's head stand beside its summary, and pressing them folds nothing", async () => {
  // A stored width is what shows the reset button: applyMonitorLayout hides it while the density
  // has none.
  const layout = { collapsed: false, mode: 'comfortable', layouts: { comfortable: { width: 300 } } }
  const { page } = await openConsole({
    width: 1600,
    preferences: { 'hanxing-workbench-layout-v1': JSON.stringify(layout) },
  })
  await page.evaluate(() => part.setMonitorCollapsed(false))
  expect(await page.locator('#operator-monitor > summary :is(button, a, input)').count()).toBe(0)
  await page.focus('#operator-monitor > summary')
  for (const id of ['monitor-reset-width', 'monitor-close']) {
    await page.keyboard.press('Tab')
    expect(await page.evaluate(() => document.activeElement?.id)).toBe(id)
  }
  await page.click('#monitor-reset-width')
  await page.waitForSelector('#monitor-reset-width', { state: 'hidden' })
  expect(await page.isVisible('#live-assistant')).toBe(true)
})
