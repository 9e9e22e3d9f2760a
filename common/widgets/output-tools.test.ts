/*
 * Drives the output tools page in one console page that all tests share, so they run in order and
 * a later one starts from what the earlier ones stored. They act through the visible controls and
 * compare the stored values, the status line, the save button and the preview's frame. `stored`
 * reads the storage inside the page, and `announce` speaks as another window would. The errors of
 * the whole run are compared once, at the end.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type * as consoleEntry from '../../testing/console-entry.ts'
import { openConsole } from '../../testing/console-page.ts'

let page: Page
let errors: string[]

beforeAll(async () => {
  const opened = await openConsole()
  page = opened.page
  errors = opened.errors
})
afterAll(() => expect(errors).toEqual([]))

/**
 * A key that was never written gives null, so a null result below proves that nothing has been
 * saved so far. The key is passed as an argument because the function runs in the page and can't
 * see this scope.
 */
const stored = (key: string) =>
  page.evaluate(key => {
    const { localState } = (window as never as { part: { localState: Storage } }).part
    return JSON.parse(localState.getItem(key) ?? 'null')
  }, key)
const notice = () => stored('hanxing-output-notice-v1')
const announce = (value: object) =>
  page.evaluate(value => {
    // A channel doesn't hear its own messages, but other channels of that name in the same page
    // do, so a new one can play the other window. Only the message goes out; the storage isn't
    // written here.
    new BroadcastChannel('hanxing-output-extras-v1').postMessage({ key: 'hanxing-output-notice-v1', value })
  }, value)

test('the operator shows a notice, hides it by key and clears it', async () => {
  const entry = page.locator('#output-tools-button')
  const text = page.getByLabel('通知内容')
  const save = page.locator('#output-tools-save')
  await entry.click()
  // Neither the draft nor the stored notice has a text, so there is nothing to show or to clear.
  expect(await save.isDisabled()).toBe(true)

  // A pasted break becomes a space at the caret.
  await text.fill('请移车')
  await text.press('Home')
  // A paste event made by script inserts nothing by itself: the text that appears comes from the
  // page's own handler.
  await text.evaluate(input => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', '粤A\r\n3581')
    input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  // The caret is set in an animation frame after the paste, hence the poll. The break `\r\n`
  // becomes one space, so the inserted `粤A 3581` has 7 characters, and from position 0 the caret
  // ends at 7.
  await expect.poll(() => text.evaluate((input: HTMLInputElement) => input.selectionStart)).toBe(7)
  expect(await text.inputValue()).toBe('粤A 3581请移车')
  // Enter in the text field must not save, so the storage is still empty.
  await text.press('Enter')
  expect(await notice()).toBe(null)

  // What another window says leaves the draft alone.
  await announce({ text: '别的', visible: true })
  await page.getByText('通知显示中').waitFor()
  expect([await text.inputValue(), await save.innerText()]).toEqual(['粤A 3581请移车', '更新通知'])
  await save.click()
  expect(await notice()).toMatchObject({ text: '粤A 3581请移车', visible: true })
  // Saving a notice leaves the page and gives the focus back to the button that opened it, which
  // is why the button is clicked again further down.
  expect(await entry.evaluate((element: HTMLElement) => [element === document.activeElement, element.title])).toEqual([
    true,
    '通知 · 已开启',
  ])

  // The shortcut works with the page closed too, and changes `visible` while the text stays.
  await page.keyboard.press('Shift+F8')
  expect(await notice()).toMatchObject({ text: '粤A 3581请移车', visible: false })
  await entry.click()
  await text.fill('')
  // The notice is hidden already and the draft is empty: the key must not bring the stored text
  // back. The save button then offers to clear that text.
  await text.press('Shift+F8')
  expect((await notice()).visible).toBe(false)
  expect(await save.innerText()).toBe('清空通知')
  await save.click()
  expect(await notice()).toMatchObject({ text: '', visible: false })
})

// The notice is empty at the start, as the test before cleared it. A screen is opened and given a
// page, so that the preview has something to lie over.
test('the notice is tried over what is on the screens, and its frame is solid only while they show just that', async () => {
  await page.evaluate(() => {
    const { part } = window as never as { part: typeof consoleEntry }
    part.openScreen()
    part.screens.publish({ kind: 'quick-page', title: '欢迎', text: '' })
  })
  await page.locator('#output-tools-button').click()
  const frame = page.locator('#output-tools .frame')
  const text = page.getByLabel('通知内容')
  await text.fill('请移车')
  await expect.poll(() => frame.innerText()).toBe('欢迎\n请移车')
  await page.locator('#output-tools-save').click()
  await page.locator('#output-tools-button').click()
  expect(await frame.getAttribute('data-state')).toBe('live')
  await text.fill('请尽快移车')
  expect(await frame.getAttribute('data-state')).toBe('ready')

  // Nothing is green that nobody sees.
  const marks = () =>
    page.evaluate(() => {
      const point = getComputedStyle(document.querySelector('#output-tools-button > [data-icon]')!, '::after')
      const tag = getComputedStyle(document.querySelector('#output-tools .tag')!)
      return [point.backgroundColor, tag.backgroundColor]
    })
  expect(await marks()).toEqual(['rgb(82, 196, 26)', 'rgb(35, 120, 4)'])
  // The output window is minimized and shows nothing, though the notice remains switched on. Both
  // marks lose their green, while the words of the tag stay.
  await page.evaluate(() => {
    const { outputState } = (window as never as { part: typeof consoleEntry }).part
    outputState.desktopState = { ...outputState.desktopState, status: 'minimized', visible: [] }
  })
  await expect.poll(marks).toEqual(['rgb(130, 138, 152)', 'rgba(0, 0, 0, 0)'])
  expect(await page.getByText('通知显示中').isVisible()).toBe(true)

  // Its second half meets the button that would bring the notice back.
  await page.locator('#output-notice-hide').dblclick()
  // The first click hid the notice; the second must not have saved it as visible again.
  expect((await notice()).visible).toBe(false)
  await page.keyboard.press('Escape')
})

// No background is stored before this test. Saving one leaves the page open, unlike a notice, so
// the steps follow each other without another click on the entry button.
test('a wrong colour is refused, and Escape leaves one step at a time', async () => {
  const background = () => stored('hanxing-broadcast-background-v1')
  const status = page.locator('#output-tools-feedback')
  const save = page.locator('#output-tools-save')
  await page.locator('#output-tools-button').click()
  await page.getByRole('tab', { name: '字幕背景' }).click()
  await page.getByText('自定义底色').click()
  const color = page.locator('#output-broadcast-color')
  // Five digits instead of six: the save is refused and the storage stays null. The next change of
  // the field takes the message away.
  await color.fill('#12345')
  await save.click()
  expect([await status.innerText(), await background()]).toEqual(['请输入六位十六进制颜色，例如 #123456。', null])
  await color.fill('#ABCDEF')
  expect(await status.innerText()).toBe('')
  await save.click()
  await page.locator('#output-broadcast-mode').getByText('绿幕').click()
  await save.click()
  // The colour is stored along with a mode that doesn't use it, so it is there when the custom
  // mode is chosen again.
  expect(await background()).toEqual({ mode: 'green', color: '#ABCDEF' })

  await page.getByText('自定义底色').click()
  const picker = page.getByRole('button', { name: '选择颜色' })
  await picker.click()
  // The second textbox belongs to the picker's popup; once it is there, Escape has a popup to
  // close.
  await page.getByRole('textbox').nth(1).waitFor()
  await page.keyboard.press('Escape')
  expect(await page.locator('#output-tools').isVisible()).toBe(true)
  expect(await picker.evaluate(element => element === document.activeElement)).toBe(true)
  // A click on an empty spot takes the focus from the controls, and Escape must still close the
  // page.
  await page.locator('#output-tools').click({ position: { x: 30, y: 600 } })
  await page.keyboard.press('Escape')
  expect(await page.locator('#output-tools').isVisible()).toBe(false)
})

// Replaces the page's `save` for good. The page is shared, so a test placed after this one could
// not save through it either.
test('a failed save keeps the draft and says why', async () => {
  await page.locator('#output-tools-button').click()
  await page.getByRole('tab', { name: '舞台提示' }).click()
  await page.getByLabel('提示内容').fill('再唱一遍')
  await page.evaluate(() => {
    window.localPreferences.save = () => ({ ok: false, error: '磁盘已满。', name: 'StorageError' })
  })
  await page.locator('#output-tools-save').click()
  expect(await page.locator('#output-tools-feedback[data-error]').innerText()).toBe('磁盘已满。')
  expect(await page.getByLabel('提示内容').inputValue()).toBe('再唱一遍')
})
