/*
 * Checks the widgets of the kit from both sides: what the operator sees and operates, and what the
 * native input behind it holds and announces. The tests run on one shared page; `show` replaces
 * its body and empties `events`, but anything set on the root element or emulated by the browser
 * carries over to the next test. Page errors are gathered throughout and checked once at the end.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as widgets from './kit.ts'

declare const part: typeof widgets
declare const events: string[]

let page: Page
let errors: string[]

beforeAll(async () => {
  // Only a target with the id `native` is logged. The widgets' own text fields fire `input` and
  // `change` as well, and these would otherwise mix with the events under test.
  const opened = await openPart('common/widgets/kit.ts', {
    css: pageStyles,
    init: `window.events = []
      for (const type of ['input', 'change']) {
        addEventListener(type, ({ target }) => target.id === 'native' && events.push(type + ' ' + target.value))
      }`,
  })
  page = opened.page
  errors = opened.errors
})
afterAll(() => expect(errors).toEqual([]))

const show = (html: string) =>
  page.evaluate(markup => {
    document.body.innerHTML = markup
    events.length = 0
  }, html)

test('a console input is set without an event and holds what is typed', async () => {
  await show('<div id="host"></div>')
  await page.evaluate(() => {
    const host = document.querySelector<HTMLElement>('#host')!
    const { setValue } = part.renderConsoleInput(host, { id: 'native', maxLength: 4, required: true })
    setValue('活水')
  })
  const input = page.locator('#native')
  expect([await input.inputValue(), await page.evaluate(() => events.length)]).toEqual(['活水', 0])
  // The caret has to stand behind the two characters already set. With `maxLength` 4, two of the
  // three typed ones still fit and the last is dropped.
  await input.press('End')
  await page.keyboard.type('的江河')
  expect(await input.inputValue()).toBe('活水的江')
})

test('a time is written back with the pick, and only when it differs', async () => {
  await show('<label>首次<input type="time" id="native" value="09:05"></label>')
  await page.evaluate(() => part.enhanceTimeInput(document.querySelector('input')!, '首次提醒时刻'))
  const field = page.getByRole('textbox', { name: '首次提醒时刻' })
  expect(await field.inputValue()).toBe('09:05')
  // The field lies inside the label, so a click on the label's middle could hit the field itself.
  // Near the corner it meets the text, and the focus has to be passed on from there.
  await page.getByText('首次').click({ position: { x: 2, y: 2 } })
  expect(await field.evaluate(element => element === document.activeElement)).toBe(true)
  await field.click()
  const column = (index: number) => page.locator('.kit-time-popup ul').nth(index)
  // Picking the hour that is already set gives 09:05 again, so nothing may be announced. Picking
  // 18 afterwards keeps the minutes and gives 18:05.
  await column(0).getByText('09', { exact: true }).click()
  expect(await page.evaluate(() => events)).toEqual([])
  await column(0).getByText('18', { exact: true }).click()
  // The panel is still open.
  expect(await page.evaluate(() => events)).toEqual(['input 18:05', 'change 18:05'])
  // The panel previews the time below the pointer.
  await page.mouse.move(0, 0)
  // Setting `value` from code fires no event and leaves the attribute as it was, yet the visible
  // field has to follow.
  await page.evaluate(() => {
    document.querySelector('input')!.value = '07:30'
  })
  await expect.poll(() => field.inputValue()).toBe('07:30')
})

test('Enter takes a typed time and leaves the form where it is', async () => {
  await show('<form><input type="time" id="native" value="09:05"><button>保存</button></form>')
  await page.evaluate(() => {
    part.enhanceTimeInput(document.querySelector('input')!, '首次提醒时刻')
    // Enter in a text field normally submits a form that has a submit button. Such a submit would
    // add a third entry to the log, and `preventDefault` keeps it from navigating the shared page
    // away.
    document.querySelector('form')!.addEventListener('submit', event => {
      event.preventDefault()
      events.push('submit')
    })
  })
  const field = page.getByRole('textbox', { name: '首次提醒时刻' })
  await field.click()
  await field.fill('18:20')
  await field.press('Enter')
  await expect.poll(() => page.evaluate(() => events)).toEqual(['input 18:20', 'change 18:20'])
})

test('a colour is picked from the presets, unless the input is disabled', async () => {
  await show('<form><input type="color" id="native" value="#123456"></form>')
  await page.evaluate(() => part.enhanceTextColor(document.querySelector('input')!, '文字颜色'))
  await page.getByRole('button', { name: '文字颜色，当前 #123456' }).click()
  await page.getByText('常用颜色').waitFor()
  // Typed without the `#`, the colour still reaches the input as `#facc15`, and the button's
  // accessible name changes with it.
  await page.getByRole('textbox').fill('facc15')
  await page.getByRole('button', { name: '文字颜色，当前 #facc15' }).waitFor()
  expect(await page.evaluate(() => events)).toEqual(['input #facc15', 'change #facc15'])
  await page.keyboard.press('Escape')
  await expect.poll(() => page.evaluate(() => document.activeElement?.className)).toBe('text-color-trigger')
  await page.getByText('常用颜色').waitFor({ state: 'hidden' })
  // Checked again after the panel has gone, because hiding it must not take the focus from the
  // button.
  expect(await page.evaluate(() => document.activeElement?.className)).toBe('text-color-trigger')
  await page.evaluate(() => {
    document.querySelector('input')!.disabled = true
  })
  await expect.poll(() => page.getByRole('button', { name: '文字颜色' }).isDisabled()).toBe(true)
})

test('a success notice lets clicks through, and a new one takes its place', async () => {
  await show('<button style="position: fixed; inset: 0 0 auto; height: 200px">切换播放文档</button>')
  await page.evaluate(() => {
    document.querySelector('button')!.onclick = () => events.push('click')
  })
  await page.evaluate(() => {
    part.showConsoleSuccess('已导入 1 份文档。')
    part.showConsoleSuccess('已导入 2 份文档。')
  })
  await page.getByText('已导入 2 份文档。').waitFor()
  await expect.poll(() => page.getByText('已导入 1 份文档。').count()).toBe(0)
  const { x, y, width, height } = (await page.getByText('已导入 2 份文档。').boundingBox())!
  // Clicks by coordinates, since a locator's click would insist that the notice itself receives
  // the pointer. Here the button underneath has to get it.
  await page.mouse.click(x + width / 2, y + height / 2)
  expect(await page.evaluate(() => events)).toEqual(['click'])
  // The pointer rests on it.
  await expect.poll(() => page.getByText('已导入 2 份文档。').count(), { timeout: 30_000 }).toBe(0)
})

test('widgets follow appearance, contrast and pointer', async () => {
  await show('<div id="row"></div>')
  await page.evaluate(() => {
    const cues = { sections: [], initialSection: 0, songTitle: '', onCancel() {} }
    part.mountHymnCueFields(document.querySelector('#row')!, cues)
  })
  const button = page.getByRole('button', { name: '保存到预览' })
  const look = () =>
    button.evaluate(element => {
      const { backgroundColor, height } = getComputedStyle(element)
      // Turns `rgb(22, 109, 232)` into `#166de8`. A colour written in another form gives `#000000`
      // instead of throwing, so the polling goes on.
      const [, red = '', green = '', blue = ''] = /(\d+), (\d+), (\d+)/.exec(backgroundColor) ?? []
      const hex = [red, green, blue].map(channel => Number(channel).toString(16).padStart(2, '0')).join('')
      return `#${hex} ${height}`
    })
  await expect.poll(look).toBe('#166de8 34px')
  // The dark appearance and the raised contrast are not taken back, so a test added after this one
  // would start with both.
  await page.evaluate(() => {
    document.documentElement.dataset.appearance = 'dark'
  })
  await expect.poll(look).toBe('#1668dc 34px')
  await page.emulateMedia({ contrast: 'more' })
  await expect.poll(look).toBe('#216bdc 34px')
  // `emulateMedia` has no option for the pointer, so touch is switched over the DevTools protocol,
  // which needs Chromium. With touch the button grows from 34 to 44 pixels.
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  await expect.poll(look).toBe('#216bdc 44px')
  await session.send('Emulation.setTouchEmulationEnabled', { enabled: false })
  await expect.poll(look).toBe('#216bdc 34px')
})
