/*
 * Runs the shape picker in a real browser page and checks its search, its opening and closing, its
 * keyboard use and its handover between buttons. One page is opened for all tests, with two
 * buttons that open the same picker. Choices are collected in a list inside the page, and tests
 * read it with `splice(0)`, which also empties it for the next one. Only the search test calls its
 * function directly, without the page.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { iconGroups, shapeGroups } from '../slides/slide-shapes.ts'
import { openPart, type PartPage } from '../testing/browser.ts'
import { pageStyles } from '../testing/page-styles.ts'
import { findItems } from './slide-shape-library/search.ts'
import type * as library from './slide-shape-library.ts'

/**
 * These names are globals of the browser page. They may be used only inside callbacks that
 * `evaluate` runs there, not in the test process.
 */
declare const part: typeof library
declare const selected: string | undefined
declare const chosen: string[]

let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openPart('editor/slide-shape-library.ts', {
    css: pageStyles,
    html: '<main><button id="one">形状</button> <button id="other">更换形状</button></main>',
  })
  page = opened.page
  await page.evaluate(() => {
    Object.assign(window, { selected: undefined, chosen: [] })
    const { open } = part.createShapeLibrary(document.body)
    for (const button of document.querySelectorAll<HTMLButtonElement>('main > button')) {
      // `selected` is read at each click, so a test can change it beforehand. A choice is noted as
      // button, item and focused element, which also shows where the focus was when `choose` ran.
      button.addEventListener('click', () =>
        open(button, { selected, choose: ({ id }) => chosen.push(`${button.id} ${id} ${document.activeElement?.id}`) }),
      )
    }
  })
})
// Errors in the page count against the whole file, whichever test caused them.
afterAll(() => expect(opened.errors).toEqual([]))

/**
 * Functions and not constants, because `page` is assigned only in `beforeAll`.
 */
const panel = () => page.locator('#slide-shape-palette')
const items = () => panel().locator('.shape-grid > button')
const look = () =>
  panel().evaluate(element => ({
    pressed: [...element.querySelectorAll('[aria-pressed="true"]')].map(each => each.textContent),
    heading: element.querySelector('h3')?.textContent,
  }))

test('what people type is searched in names, ids and keywords, not in the names of groups', () => {
  const ids = (groups: typeof shapeGroups, query: string) => findItems(groups, query).map(({ id }) => id)
  // Capitals and surplus spaces don't matter. Both sides are sorted, so the order of results is
  // left open here, unlike in the next check.
  expect(ids(shapeGroups, ' Round  rect ').sort()).toEqual(
    ['round1Rect', 'round2DiagRect', 'roundRect', 'wedgeRoundRectCallout'].sort(),
  )
  // The query ends in a zero-width space, which must not spoil the match.
  expect(findItems(iconGroups, '数据\u200b').map(({ name }) => name)).toEqual(['柱状图', '折线图', '饼图', '表格'])
})

test('it opens where the item in use is, and closes at the second click on its button', async () => {
  // A known id presses its tab, its group and its item. An unknown id and none at all open the
  // first group with no item pressed.
  for (const [id, pressed, heading] of [
    ['icon-star', ['图标', '常用', '星标'], '常用'],
    ['heart', ['形状', '基础', '爱心'], '基础'],
    ['unknown', ['形状', '基础'], '基础'],
    [undefined, ['形状', '基础'], '基础'],
  ] as const) {
    await page.evaluate(value => Object.assign(window, { selected: value }), id)
    await page.click('#one')
    await panel().waitFor()
    expect(await look()).toEqual({ pressed, heading })
    // Once an id is given, even an unknown one, the items carry a pressed state; without one the
    // attribute is absent.
    expect(await items().first().getAttribute('aria-pressed')).toBe(id ? 'false' : null)
    expect(await page.getAttribute('#one', 'aria-expanded')).toBe('true')
    await page.click('#one')
    await panel().waitFor({ state: 'hidden' })
    expect(await page.getAttribute('#one', 'aria-expanded')).toBe('false')
  }
})

test('from the keyboard: search, move over the grid, choose', async () => {
  await page.focus('#one')
  await page.keyboard.press('Enter')
  const search = panel().getByRole('searchbox')
  // Polled, because the focus may reach the search field a moment after the panel shows.
  await expect.poll(() => search.evaluate(each => each === document.activeElement)).toBe(true)
  await search.fill('没有这个')
  await panel().getByText('没有找到匹配的图形').waitFor()
  expect((await look()).heading).toBe('搜索结果')
  await search.fill('')
  await page.keyboard.press('ArrowDown')
  // Gives -1 when the focus is outside the grid.
  const focused = () => items().evaluateAll(all => all.indexOf(document.activeElement as HTMLElement))
  // Starts at item 0, where ArrowDown led from the search field. Down from 1 to 6 shows rows of
  // five, End reaches the last item, 18, and up from there is 13. At both ends a further step
  // stays put.
  const walk: [string, number][] = [
    ['ArrowLeft', 0],
    ['ArrowRight', 1],
    ['ArrowDown', 6],
    ['End', 18],
    ['ArrowRight', 18],
    ['ArrowUp', 13],
  ]
  for (const [key, place] of walk) {
    await page.keyboard.press(key)
    expect(await focused(), key).toBe(place)
  }
  await page.keyboard.press('Enter')
  await panel().waitFor({ state: 'hidden' })
  // The button has its focus back before it hears of the choice.
  const [, id] = (await page.evaluate(() => chosen.splice(0)))[0]?.split(' ') ?? []
  // 13 is where the walk above ended.
  expect(id).toBe(shapeGroups[0]?.items[13]?.id)

  await page.keyboard.press('Enter')
  await panel().waitFor()
  await page.keyboard.press('Escape')
  await panel().waitFor({ state: 'hidden' })
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('one')
})

test('another button takes the open picker over, and a button that vanishes closes it', async () => {
  // A dispatched event reaches the button without real pointer input, even if the open panel lies
  // over it.
  await page.locator('#one').dispatchEvent('click')
  await page.locator('#other').dispatchEvent('click')
  expect(await page.getAttribute('#one', 'aria-expanded')).toBe('false')
  await items().first().click()
  // The single entry shows that the choice went to the second button alone, which also had the
  // focus.
  expect(await page.evaluate(() => chosen.splice(0))).toEqual(['other rect other'])

  await page.click('#other')
  await panel().waitFor()
  await page.locator('#other').evaluate((button: HTMLElement) => {
    button.hidden = true
    // Hiding an element fires no resize by itself, so the test sends one for the picker to respond
    // to.
    window.dispatchEvent(new Event('resize'))
  })
  await panel().waitFor({ state: 'hidden' })
})
