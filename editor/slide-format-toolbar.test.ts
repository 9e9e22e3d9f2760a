/*
 * Runs the toolbar in a browser page and checks which changes it hands to `apply` and what it
 * shows for a given style. All tests share the page opened at the start, whose window holds `bar`,
 * `applied` and `colors`; functions passed to `evaluate` run there and can't see the variables of
 * the test process. A test usually calls `sync`, which empties `applied` and shows a style, then
 * clicks or types, and reads the result with `takeApplied`. Only the panels are closed between
 * tests, so listeners, colours and the tab used last carry over.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import { pageStyles } from '../testing/page-styles.ts'
import type * as toolbar from './slide-format-toolbar.ts'
import type { FormatToolbar, TextLook } from './types.ts'

/**
 * These four exist only inside the page; the declarations let the functions that run there be
 * type-checked. Used in the test process itself, the names would be undefined.
 */
declare const part: typeof toolbar
declare const bar: FormatToolbar
declare let applied: unknown[]
declare let colors: string[]

let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openPart('editor/slide-format-toolbar.ts', {
    css: pageStyles,
    html: `<form><textarea id="text">活水的江河</textarea>
      <div id="tools" class="command-popover slide-floating-tools" popover="manual"></div></form>`,
  })
  page = opened.page
  await page.evaluate(() => {
    // As properties of the window they can be read and assigned by their bare names in every later
    // `evaluate`.
    Object.assign(window, { applied: [], colors: [] })
    // A single value is logged as it is and several as an array, so the expectations can tell a
    // plain change from one with options. `getColors` looks up the variable at each call, so a
    // test can put in another array. A font that isn't listed gets an option whose label leaves
    // out the first seven characters.
    const made = part.createSlideFormatToolbar({
      apply: (...values) => void applied.push(values.length > 1 ? values : values[0]),
      populateFonts: select => select.append(new Option('跟随模板', 'auto'), new Option('楷体', 'kai')),
      includeFont(select, font) {
        if (![...select.options].some(({ value }) => value === font)) select.append(new Option(font.slice(7), font))
      },
      getColors: () => colors,
    })
    Object.assign(window, { bar: made })
    const tools = document.querySelector<HTMLElement>('#tools')
    tools?.append(made.bar)
    // A popover isn't rendered until it is shown, and Playwright clicks only what is visible.
    // Being manual, it isn't closed by a click outside or by Escape.
    tools?.showPopover()
    if (tools) Object.assign(tools.style, { left: '100px', top: '500px' })
  })
})
beforeEach(() => page.evaluate(() => bar.close()))
// Checked once after all tests, so an error in the page fails the run even if every expectation
// held.
afterAll(() => expect(opened.errors).toEqual([]))

/**
 * Emptying the log and showing the style happen in one call, so what `takeApplied` returns later
 * stems from the actions after it.
 */
const sync = (style: TextLook) =>
  page.evaluate(given => {
    applied = []
    bar.sync(given)
  }, style)
/**
 * Limits the match to buttons and selects, in case some other element carries the same label.
 */
const control = (name: string) => page.locator(`[aria-label="${name}"]:is(button, select)`)
const takeApplied = () => page.evaluate(() => applied)

/** What the size list offers, and how it shows the size. */
const sizeList = () =>
  control('字号（px）').evaluate((select: HTMLSelectElement) => ({
    first: select.options[0]?.label,
    chosen: select.value,
    hidden: [...select.options].filter(({ hidden, disabled }) => hidden && disabled).length,
  }))

test('each button sends exactly its own field, reckoned from the style that was shown last', async () => {
  // Sizes step by 1 and are rounded to one decimal: 37.25 becomes 38.3 or 36.3. A weight of 500
  // doesn't count as bold yet, so the button gives 700, and from 700 it goes back to 400.
  const cases: [TextLook, string, object][] = [
    [{ size: 37.25 }, '增大字号', { size: 38.3 }],
    [{ size: 37.25 }, '减小字号', { size: 36.3 }],
    [{ size: 17, isPageText: true }, '减小字号', { size: 16 }],
    [{ weight: '500' }, '加粗', { weight: '700' }],
    [{ weight: '700' }, '加粗', { weight: '400' }],
  ]
  for (const [style, name, changes] of cases) {
    await sync(style)
    await control(name).click()
    // The message names the button and the style, since the loop would otherwise not tell which
    // case failed.
    expect(await takeApplied(), `${name} at ${JSON.stringify(style)}`).toEqual([changes])
  }
})

test('sizes keep to the limits of the text, and one outside the list gets an entry', async () => {
  await sync({})
  // A style without a size shows as 40.
  expect(await sizeList()).toEqual({ first: '8', chosen: '40', hidden: 0 })
  await sync({ size: 37.25 })
  // The extra entry stands first, labelled with the rounded size but keeping the exact one as its
  // value. Otherwise merely showing the style could alter the size.
  expect(await sizeList()).toEqual({ first: '37.3', chosen: '37.25', hidden: 0 })
  await sync({ size: 160, isPageText: true })
  // The extra entry is gone again. For page text four of the sizes are hidden and disabled, and
  // 160 can't grow, whereas other text of the same size can.
  expect(await sizeList()).toEqual({ first: '8', chosen: '160', hidden: 4 })
  expect(await control('增大字号').isDisabled()).toBe(true)
  await sync({ size: 160 })
  expect(await control('增大字号').isDisabled()).toBe(false)
})

test('the preset of the text is named, and choosing one asks for the whole text', async () => {
  const trigger = control('文字样式')
  await sync({ size: 64, weight: '400' })
  // The size fits a preset but the weight doesn't, so the button keeps its general name.
  expect(await trigger.textContent()).toBe('文字样式')
  // The line height differs from the preset on purpose: size and weight are enough to recognise
  // it.
  await sync({ size: 64, weight: '700', lineHeight: 3 })
  expect(await trigger.textContent()).toBe('标题')
  await trigger.click()
  await page.getByRole('menuitemradio', { name: '标题', exact: true, checked: true }).waitFor()
  await page.getByRole('menuitemradio', { name: '副标题' }).click()
  // The inner array shows that `apply` got two arguments: the fields of the preset and the wish
  // for the whole text.
  expect(await takeApplied()).toEqual([[{ size: 46, weight: '500', lineHeight: 1.24 }, { whole: true }]])
  // Polled because the focus may return only after the click has been handled.
  await expect.poll(() => trigger.evaluate(each => each === document.activeElement)).toBe(true)
  expect(await page.locator('#slide-text-presets').isVisible()).toBe(false)
})

test('the indent moves by steps and stops at both ends', async () => {
  // Each case starts just short of an end, 240 or 0, and lands on it.
  for (const [paragraphIndent, name, next] of [
    [230, '增加缩进', 240],
    [10, '减少缩进', 0],
  ] as const) {
    await sync({ paragraphIndent })
    await control('对齐').click()
    await page.getByRole('menuitem', { name }).click()
    expect(await takeApplied()).toEqual([{ paragraphIndent: next }])
    await sync({ paragraphIndent: next })
    // The menu has to be opened again to see that the same command is disabled at the end.
    await control('对齐').click()
    expect(await page.getByRole('menuitem', { name }).isDisabled()).toBe(true)
    // The cleanup before each test doesn't run between the rounds of this loop, so the menu is
    // closed here.
    await page.keyboard.press('Escape')
  }
})

test('the colour panel shows the colours of today, and the tab that was used last', async () => {
  await page.evaluate(() => {
    // Set without telling the toolbar, which has to ask for the colours itself.
    colors = ['#123456']
  })
  await sync({ color: '#FFFFFF', highlight: 'none' })
  const trigger = control('文字颜色和高亮')
  const panel = page.locator('#slide-text-colors')
  const pressed = () =>
    panel.locator('.color-swatch[aria-pressed="true"]').evaluateAll(all => all.map(each => each.ariaLabel))
  await trigger.click()
  // The style has the colour in capitals, so this also shows that case doesn't matter for the
  // match.
  expect(await pressed()).toEqual(['#ffffff'])
  expect(await panel.locator('[aria-label="文稿颜色"] button').count()).toBe(1)
  await panel.getByRole('button', { name: '高亮', exact: true }).click()
  // No swatch stands for a highlight of 'none'. The colour input can't be empty, so it shows a
  // default.
  expect(await pressed()).toEqual([])
  expect(await panel.locator('[type="color"]').inputValue()).toBe('#1677ff')
  await panel.getByRole('button', { name: '#ffe7ba' }).click()
  expect(await takeApplied()).toEqual([{ highlight: '#ffe7ba' }])
  await panel.waitFor({ state: 'hidden' })

  await page.evaluate(() => {
    colors = []
  })
  // Opened without choosing a tab. The button for no highlight is there at once, which shows that
  // the highlight tab was remembered, and with no colours the group for them is left out
  // altogether.
  await trigger.click()
  await panel.getByRole('button', { name: '无高亮' }).waitFor()
  expect(await panel.locator('[aria-label="文稿颜色"]').count()).toBe(0)
})

test('typed numbers count when they are entered and lie within their limits', async () => {
  let submitted = false
  // The function is called in the page but runs in the test process, so it can set the local
  // variable.
  await page.exposeFunction('noteSubmit', () => {
    submitted = true
  })
  await page.evaluate(() => {
    document.querySelector('form')?.addEventListener('submit', event => {
      // Without this a submit would load the page anew and take the toolbar with it.
      event.preventDefault()
      Reflect.get(window, 'noteSubmit')()
    })
  })
  const size = page.getByLabel('自定义字号（px）')
  const spacing = page.getByLabel('行距')
  // A size of 4 is shown as valid, although the 3 typed below is refused.
  await sync({ size: 4, verticalAlign: 'top' })
  await control('更多文字格式').click()
  // The document may hold what nobody may type.
  expect(await size.evaluate((field: HTMLInputElement) => field.validity.valid)).toBe(true)
  expect(await page.getByLabel('垂直对齐').isVisible()).toBe(true)
  // Only the last two entries count: 600 and 3 lie outside the limits, and an empty field is no
  // number.
  for (const [field, typed] of [
    [size, '600'],
    [size, '3'],
    [size, ''],
    [size, '512'],
    [spacing, '1.5'],
  ] as const) {
    await field.fill(typed)
    await field.press('Enter')
  }
  expect(await takeApplied()).toEqual([{ size: 512 }, { lineHeight: 1.5 }])

  // Page text has a lower upper limit: 170 is refused here, though 512 was accepted above. The 2.5
  // is never confirmed with Enter and isn't applied either.
  await sync({ size: 32, isPageText: true })
  await spacing.fill('2.5')
  await size.fill('170')
  await size.press('Enter')
  expect(await takeApplied()).toEqual([])
  expect(await page.getByLabel('垂直对齐').isVisible()).toBe(false)
  // Enter in a field of a form normally submits it; the toolbar has to prevent that each time.
  expect(submitted).toBe(false)
})

test('formatting leaves caret and selection in the text, and Escape closes the open panel alone', async () => {
  await sync({})
  // Gives false when the focus is elsewhere, so the comparison checks focus and range together.
  const selection = () =>
    page.evaluate(() => {
      const text = document.querySelector<HTMLTextAreaElement>('#text')
      return document.activeElement === text && [text?.selectionStart, text?.selectionEnd]
    })
  await page.locator('#text').evaluate((text: HTMLTextAreaElement) => {
    text.focus()
    text.setSelectionRange(1, 3)
    // Keys that reach the text go into the same log as the changes. An Escape that got past the
    // panel would thus show up in the exact comparison below.
    text.addEventListener('keydown', ({ key }) => applied.push(key))
  })
  await control('加粗').click()
  await control('文字颜色和高亮').click()
  await page.locator('#slide-text-colors').waitFor()
  await page.keyboard.press('Escape')
  await page.locator('#slide-text-colors').waitFor({ state: 'hidden' })
  expect(await selection()).toEqual([1, 3])
  expect(await takeApplied()).toEqual([{ weight: '700' }])

  // Opened by keyboard, the panel takes the focus, and Escape gives it back.
  await control('列表').press('Enter')
  // The focus may move only after the key press has returned, so it is polled, here and after
  // Escape.
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('无列表')
  await page.keyboard.press('Escape')
  await expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel)).toBe('列表')
})
