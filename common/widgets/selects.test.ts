/*
 * Runs the select widgets in a real browser page that all tests share. Setup opens the page,
 * starts the watch for selects once and records input and change events. Each test then replaces
 * the body through `show`, which waits for the scan and empties the record, and drives the widgets
 * as a user or as page code would. Most checks poll, since widgets follow changes of their select
 * with a delay.
 */
import type { Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openPart, type PartPage } from '../../testing/browser.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as widgets from './kit.ts'

declare const part: typeof widgets
declare const events: string[]

let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openPart('common/widgets/kit.ts', {
    css: pageStyles,
    init: `window.events = []
      for (const type of ['input', 'change']) {
        addEventListener(type, ({ target }) => events.push(type + ' ' + target.value))
      }`,
  })
  page = opened.page
  await page.evaluate(() => part.initializeSelects())
})
// Errors of the page are gathered over all tests and fail the run here, not in the test that
// caused them.
afterAll(() => expect(opened.errors).toEqual([]))

/** The widgets come by themselves, since the page watches for selects. */
async function show(html: string): Promise<void> {
  // The timeout lets the mutation observer run first, so old widgets are gone and new ones stand
  // when this returns. The record is emptied in place, because the page's listeners hold the same
  // array.
  await page.evaluate(async markup => {
    document.body.innerHTML = markup
    await new Promise(done => setTimeout(done))
    events.length = 0
  }, html)
}

const options = (...names: string[]) => names.map(name => `<option>${name}</option>`).join('')

/** What the open list shows; the kit keeps a second list for assistive technology. */
const rows = () => page.locator('.kit-select-popup [title]')
/**
 * Exact, so that a name which is part of another finds only its own row.
 */
const choose = (name: string) => rows().getByText(name, { exact: true }).click()

/**
 * The combobox is the search field; the chosen label is drawn beside it, hence the parent element.
 */
const shown = (box: Locator) => box.locator('xpath=..')

test('a select keeps the truth: choices are written into it, and its changes move the widget', async () => {
  await show(`
    <form><label><span>字号</span><select id="size">${options('小', '中', '大')}</select></label><button type="reset">重置</button></form>`)
  const box = page.getByRole('combobox', { name: '字号', exact: true })

  await box.click()
  await choose('大')
  // One event of each kind, input first, and both already see the new value.
  expect(await page.evaluate(() => events)).toEqual(['input 大', 'change 大'])
  expect(await shown(box).innerText()).toBe('大')

  await page.evaluate(() => {
    // Assigning a value from code fires no event; the widget learns of it through the watched
    // property.
    document.querySelector('select')!.value = '中'
  })
  await expect.poll(() => shown(box).innerText()).toBe('中')

  // A choice that the page takes back at once leaves the widget as it was.
  await page.evaluate(() => {
    // The select goes from 中 to 小 and back to 中 within one choice, so its state ends equal to what
    // was last drawn.
    const select = document.querySelector('select')!
    select.addEventListener(
      'change',
      () => {
        select.value = '中'
      },
      { once: true },
    )
  })
  await box.click()
  await choose('小')
  expect(await shown(box).innerText()).toBe('中')
  await page.evaluate(() => {
    // No option is selected now, which the widget shows as empty and not as the first option.
    document.querySelector('select')!.selectedIndex = -1
  })
  await expect.poll(() => shown(box).innerText()).toBe('')
  // No option is marked as selected in the markup, so the reset goes to the first one, 小.
  await page.getByRole('button', { name: '重置' }).click()
  await expect.poll(() => shown(box).innerText()).toBe('小')

  await page.evaluate(() => {
    document.querySelector('select')!.disabled = true
  })
  await expect.poll(() => box.isDisabled()).toBe(true)
})

test('the list offers what the select offers, also after a change of the page', async () => {
  await show(`<select aria-label="项目">
    ${options('甲')}<option hidden>乙</option><option disabled>丙</option>
    <optgroup label="停用组" disabled>${options('丁')}</optgroup><optgroup label="隐藏组" hidden>${options('戊')}</optgroup></select>`)
  await page.getByRole('combobox').click()
  const read = () => rows().allInnerTexts()
  // The hidden option 乙 and the whole hidden group are missing. 丙 and 丁 are listed though they
  // can't be chosen, 丁 only because its group is disabled.
  await expect.poll(read).toEqual(['甲', '丙', '停用组', '丁'])
  await choose('丙')
  await choose('丁')
  // Clicking the two disabled rows must leave no trace in the select's events.
  expect(await page.evaluate(() => events)).toEqual([])
  // Added while the list is open, which has to take it in without being opened again.
  await page.evaluate(() => document.querySelector('select')!.append(new Option('己')))
  await expect.poll(read).toEqual(['甲', '丙', '停用组', '丁', '己'])
})

test('selects are found while they come, hide and go, and get everything back in the end', async () => {
  await show(`
    <label for="late">晚到</label><label id="second" for="late">的选择</label>
    <select id="late" hidden tabindex="3">${options('一')}</select>`)
  const facts = () =>
    page.evaluate(() => {
      // Everything the widget changes on the select and its first label. Watched properties and
      // replaced methods show up as the select's own, where normally they are inherited.
      const select = document.querySelector('select')!
      return {
        widgets: document.querySelectorAll('[data-select-for="late"]').length,
        attributes: select.getAttributeNames().sort().join(' '),
        tabindex: select.tabIndex,
        label: document.querySelector('label')!.htmlFor === 'late',
        own: ['value', 'selectedIndex', 'focus', 'click'].filter(name => Object.hasOwn(select, name)),
      }
    })
  const untouched = { widgets: 0, attributes: 'id tabindex', tabindex: 3, label: true, own: [] }
  // A hidden select is passed over by the scan, so it has neither widget nor changes yet.
  expect(await facts()).toEqual({ ...untouched, attributes: 'hidden id tabindex' })

  await page.evaluate(() => {
    document.querySelector('select')!.hidden = false
  })
  // Two labels name the select, and their texts are joined by a space.
  await page.getByRole('combobox', { name: '晚到 的选择' }).waitFor()
  // The second label has to lead to the widget too, not just the first.
  await page.locator('#second').click()
  expect(await page.getByRole('combobox').evaluate(box => box === document.activeElement)).toBe(true)

  const same = await page.evaluate(() => {
    const select = document.querySelector('select')!
    const adapter = part.enhanceSelect(select)
    const isSame = adapter === part.enhanceSelect(select)
    // Nothing that `dispose` changes counts for the scan, so the select stays without a widget and
    // can be examined.
    adapter.dispose()
    return isSame
  })
  expect(same).toBe(true)
  // Removing the last class leaves an empty `class` attribute behind, the one difference from the
  // start. `hidden` is gone because the test itself removed it.
  expect(await facts()).toEqual({ ...untouched, attributes: 'class id tabindex' })
})

test('a select in a dialog that is still being built takes the name of its label', async () => {
  await show('')
  await page.evaluate(() => {
    const label = document.createElement('label')
    label.innerHTML = '<span>应用范围</span><select><option>仅当前页</option></select>'
    // Outside the page `select.labels` is empty, so the name must come from the enclosing label.
    // The scan that follows the append finds the adapter and adds no second widget.
    part.enhanceSelect(label.querySelector('select')!)
    document.body.append(label)
  })
  const box = page.getByRole('combobox', { name: '应用范围', exact: true })
  // A click on the caption proves that the label's `for` works once the label is on the page.
  await page.getByText('应用范围').click()
  expect(await box.evaluate(element => element === document.activeElement)).toBe(true)
})

test('Escape closes the open list and not the dialog around it', async () => {
  await show(`<dialog><form method="dialog">
    <select aria-label="角色">${options('主投影', '舞台提示')}</select></form></dialog>`)
  await page.evaluate(() => {
    document.querySelector('dialog')!.showModal()
    // Other code opens the list this way.
    document.querySelector('select')!.click()
  })
  const box = page.getByRole('combobox')
  const isOpen = () => page.evaluate(() => document.querySelector('dialog')!.open)
  await expect.poll(() => box.getAttribute('aria-expanded')).toBe('true')
  // A modal dialog makes everything outside it inert, so the list has to lie within the dialog to
  // be usable.
  expect(
    await page
      .getByRole('option')
      .first()
      .evaluate(option => option.closest('dialog') !== null),
  ).toBe(true)

  // The first Escape belongs to the open list. Only the second, with the list closed, reaches the
  // dialog.
  await page.keyboard.press('Escape')
  await expect.poll(() => box.getAttribute('aria-expanded')).toBe('false')
  expect(await isOpen()).toBe(true)
  await page.keyboard.press('Escape')
  await expect.poll(isOpen).toBe(false)
})

test('ten assignments in a turn cost one render, and a widget never sets off its own scan', async () => {
  await show(`<select aria-label="数">${options('0', '1', '2')}</select>`)
  const renders = await page.evaluate(async () => {
    const select = document.querySelector('select')!
    let reads = 0
    // Every render asks whether the select is disabled.
    Object.defineProperty(select, 'matches', {
      // An own property on this one select, so calls for other elements aren't counted and other
      // selectors get their usual answer.
      value(selector: string) {
        if (selector === ':disabled') reads += 1
        return Element.prototype.matches.call(select, selector)
      },
    })
    const pause = () => new Promise(done => setTimeout(done, 100))
    // Lets work left over from the start finish, so it isn't counted with the assignments.
    await pause()
    reads = 0
    // The values run 0, 1, 2 and so on and end at 9 % 3 = 0, where they began. The count is of
    // readings of the state, which come before the comparison with what is drawn.
    for (let value = 0; value < 10; value++) select.value = String(value % 3)
    await pause()
    return reads
  })
  expect(renders).toBe(1)
})

test('a change of the page renders only the widgets whose select differs', async () => {
  await show(`<select aria-label="数">${options('0', '1')}</select><select aria-label="别的">${options('甲')}</select>`)
  const [first, again, nothing] = await page.evaluate(async () => {
    let reads = 0
    const { matchMedia } = window
    // Every render asks for the appearance.
    window.matchMedia = condition => {
      reads += 1
      return matchMedia(condition)
    }
    // Counts the calls during one change and the 100 ms after it, enough for the scan and the
    // delayed render.
    const count = async (change: () => void) => {
      reads = 0
      change()
      await new Promise(done => setTimeout(done, 100))
      return reads
    }
    const addOption = () => document.querySelector('select')!.append(new Option('2'))
    const first = await count(addOption)
    // The count is dropped here, since the new select needs a first render of its own.
    await count(() => document.body.append(document.createElement('select')))
    // The same change as before, now with three selects on the page: the other two must add
    // nothing.
    const again = await count(addOption)
    // The `value` attribute is watched, so this does start a scan and asks every widget, but a
    // select's state doesn't depend on it.
    const nothing = await count(() => document.querySelector('select')!.setAttribute('value', 'nothing'))
    window.matchMedia = matchMedia
    return [first, again, nothing]
  })
  expect(first).toBeGreaterThan(0)
  expect(again, 'no more with another widget on the page').toBe(first)
  expect(nothing).toBe(0)
})

test('selects in a workspace get their widgets when it first opens', async () => {
  await show(`<section class="slide-workspace" hidden><select aria-label="字体">${options('黑体')}</select></section>
    <select aria-label="角色">${options('主投影')}</select>`)
  // Only the select outside the hidden workspace has a widget so far.
  expect(await page.locator('[data-select-for]').count()).toBe(1)
  await page.evaluate(() => {
    // The change is on the section and not on a select; the watch accepts it because the workspace
    // is now shown.
    document.querySelector('section')!.hidden = false
  })
  await page.getByRole('combobox', { name: '字体' }).waitFor()
})

/**
 * At 900 px 60% is 540 px, room for 19 rows of 28 px, cut to the limit of 14. At 300 px it is 180
 * px, exactly 5 rows of 36 px.
 */
const rowHeights = [
  { height: 900, coarse: false, rows: 14, rowHeight: 28 },
  { height: 300, coarse: true, rows: 5, rowHeight: 36 },
]

test.each(rowHeights)('a compact range select lists $rows rows in a window of $height px', async example => {
  await page.setViewportSize({ width: 1440, height: example.height })
  const session = await page.context().newCDPSession(page)
  // Touch emulation makes the pointer coarse, which keeps the rows high although the caller asks
  // for compact ones.
  await session.send('Emulation.setTouchEmulationEnabled', { enabled: example.coarse })
  await show('<div id="host"></div>')
  await page.evaluate(() => {
    const host = document.querySelector<HTMLElement>('#host')!
    const render = (value: number) =>
      part.renderRangeSelects(
        host,
        [
          {
            id: 'book',
            label: '诗集',
            options: Array.from({ length: 40 }, (_, number) => [number, `第 ${number} 本`] as const),
            value,
            onChange(next) {
              events.push(`${typeof next} ${next}`)
            },
          },
        ],
        { compact: true },
      )
    // Two renders in a row on one host: the second must update the same tree, and its value 4 is
    // what shows.
    render(3)
    render(4)
  })
  const box = page.getByRole('combobox', { name: '诗集' })
  expect(await shown(box).innerText()).toBe('第 4 本')
  await box.click()
  const first = rows().first()
  await first.waitFor()
  const heightOf = (row: Locator) => row.evaluate(element => (element as HTMLElement).offsetHeight)
  expect(await heightOf(first)).toBe(example.rowHeight)
  // The list has 4 px of room around its rows.
  expect(await heightOf(page.locator('.kit-select-popup'))).toBe(example.rows * example.rowHeight + 8)
  // Starts from the chosen 4, so one step down is 5. It arrives as a number, not as text.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  expect(await page.evaluate(() => events)).toEqual(['number 5'])
  // Only the caller changes the value.
  expect(await shown(box).innerText()).toBe('第 4 本')
})

test('a list opens in front of a full-window page, and survives a page that replaces its content', async () => {
  await show(`<section><select aria-label="分组">${options('甲', '乙')}</select></section>`)
  const box = page.getByRole('combobox')
  await box.click()
  await choose('乙')
  // What lies beside such a page can't be reached while it is open.
  await page.evaluate(() => {
    // Only the section can still be used, so a list placed directly in the body would take no
    // clicks.
    for (const element of document.body.children) if (!element.matches('section')) (element as HTMLElement).inert = true
  })
  await box.click()
  await choose('甲')
  expect(await page.evaluate(() => document.querySelector('select')!.value)).toBe('甲')
  // Left open on purpose: its select and its list then vanish together, without the widget being
  // closed first.
  await box.click()
  await page.evaluate(() => document.body.replaceChildren())
  await show(`<select aria-label="新的">${options('丙')}</select>`)
  await page.getByRole('combobox', { name: '新的' }).click()
  // Just the new row: no rows of the vanished list may remain on the page.
  expect(await rows().allInnerTexts()).toEqual(['丙'])
})
