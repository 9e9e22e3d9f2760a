/*
 * Drives the display settings dialog in a real page and checks what an unsaved choice survives,
 * what a save sends to the host and when the dialog may close. Each test begins with the dialog
 * just opened. It changes fields through locators that find a row by the display's name, and
 * changes the host through `part.host` inside the page. Host data is altered first and
 * `part.host.push()` called afterwards, so the dialog meets the new status while the operator's
 * choice is still unsaved.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { eachOutput } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime } from '../testing/page-clock.ts'

/**
 * Exists only in the browser page, so use it only inside functions handed to `page.evaluate`. The
 * declaration gives those functions types and adds nothing at run time.
 */
declare const part: typeof Part

let page: Page

eachOutput(async opened => {
  page = opened
  await page.click('#projection-settings-button')
})

/**
 * A function rather than a stored locator, because `page` is assigned anew whenever a page is
 * opened.
 */
const box = (name: string) => page.locator('.display-row', { hasText: name }).locator('input')
const role = (name: string) => page.locator('.display-row', { hasText: name }).locator('select')
const save = () => page.locator('#projection-settings-save')

test('an unsaved choice survives a display that is plugged in, and is saved as it stands', async () => {
  expect(await save().isDisabled()).toBe(true)
  await page.check('#projection-displays-manual')
  await box('讲台').check()
  await box('会堂').uncheck()
  await role('讲台').selectOption('stage')
  await page.evaluate(() => {
    part.host.displays.push({ id: 3, name: '阳台', connected: true })
    part.host.push()
  })
  // The push has redrawn the rows. Displays 1 and 2 keep the unsaved marks, and display 3, which
  // had no row before, starts unchecked.
  expect(await Promise.all(['会堂', '讲台', '阳台'].map(name => box(name).isChecked()))).toEqual([false, true, false])
  expect(await role('讲台').inputValue()).toBe('stage')
  await save().click()
  await page.locator('#projection-displays').waitFor({ state: 'hidden' })
  // Roles are saved for unchecked rows too, so 1 and 3 appear with their default although only
  // display 2 is selected.
  expect(
    await page.evaluate(() => [part.outputState.desktopState.selection, part.outputState.desktopState.roles]),
  ).toEqual([[{ id: 2, name: '讲台' }], { 1: 'audience', 2: 'stage', 3: 'audience' }])
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('projection-settings-button')
})

test('an unsaved choice stays with a display that comes back under another number', async () => {
  await page.evaluate(() => {
    // Both selections list the displays in the same order. The dialog can therefore follow
    // position 1 from id 2 to id 9.
    part.host.selection = part.host.displays.map(({ id, name }) => ({ id, name }))
    part.host.displays[1]!.connected = false
    part.host.push()
  })
  await role('讲台').selectOption('stage')
  await page.evaluate(() => {
    Object.assign(part.host.displays[1]!, { id: 9, connected: true })
    part.host.selection = part.host.displays.map(({ id, name }) => ({ id, name }))
    part.host.push()
  })
  await expect.poll(() => page.locator('.display-row[data-display="9"] select').inputValue()).toBe('stage')
  expect(await box('讲台').isChecked()).toBe(true)
})

test('a manual choice needs a display, and a refused one leaves the dialog open as it was', async () => {
  await page.check('#projection-displays-manual')
  await box('会堂').uncheck()
  await box('讲台').uncheck()
  expect(await save().isDisabled()).toBe(true)
  await box('讲台').check()
  await page.evaluate(() => part.host.failures.set('save', 'refused'))
  await save().click()
  await expect
    .poll(() => page.locator('#projection-settings-feedback').innerText())
    .toBe('未能保存屏幕选择，请检查连接后重试。')
  expect([await box('讲台').isChecked(), await save().isEnabled()]).toEqual([true, true])
  await page.keyboard.press('Escape')
  await page.click('#projection-settings-button')
  // Closing threw the manual choice away, and the refused save changed nothing at the host, so the
  // saved mode is back.
  expect(await page.locator('#projection-displays-automatic').isChecked()).toBe(true)
})

test('the dialog waits for its save, however often Escape is pressed', async () => {
  await page.check('#projection-displays-manual')
  await page.evaluate(() => {
    const { saveSelection } = window.projectionWindowControl
    // Holds the save open for a second, so that the key presses fall in the middle of it.
    window.projectionWindowControl.saveSelection = async (...choice) => {
      await new Promise(resolve => setTimeout(resolve, 1000))
      return saveSelection(...choice)
    }
  })
  await save().click()
  // Browsers may let a second Escape close a dialog even when the first was cancelled, so one
  // press would prove too little.
  for (let press = 0; press < 2; press++) await page.keyboard.press('Escape')
  expect(await page.locator('#projection-displays').isVisible()).toBe(true)
  await passTime(page, 1500)
  await page.locator('#projection-displays').waitFor({ state: 'hidden' })
})

test('the clock is saved by itself', async () => {
  await page.uncheck('#projection-clock-visible')
  expect(await page.locator('#projection-clock-size').isDisabled()).toBe(true)
  await save().click()
  await page.locator('#projection-displays').waitFor({ state: 'hidden' })
  // Only a change in the display part sends the selection to the host.
  expect(await page.evaluate(() => part.host.asked)).not.toContain('save')
  await page.click('#projection-settings-button')
  expect(await page.locator('#projection-clock-visible').isChecked()).toBe(false)
})
