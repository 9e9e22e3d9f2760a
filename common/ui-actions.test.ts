/*
 * Runs the page helpers in a real browser and checks what a user meets: labels, popover positions,
 * keys, focus and frozen areas. One page serves the whole file, and each test that needs it first
 * writes its own body, so no markup carries over. Functions given to `evaluate` run inside that
 * page and hand back plain values, which are compared out here. The icon lookup and the text
 * colours need no page and are called directly.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import { iconSVG, icons } from './ui-actions/icons.ts'
import { contrastingTextColor } from './ui-actions/text-color.ts'
import type * as actions from './ui-actions.ts'

/**
 * Exists only inside the browser page, so it can be used only in functions given to `evaluate`.
 * The import above brings types alone.
 */
declare const part: typeof actions

let opened: PartPage
let page: Page

beforeAll(async () => {
  // The rules undo the browser's centring of popovers and fix the width at 200 pixels, borders
  // included, so that positions can be worked out. `--popover-space` is written by the helper
  // under test and caps the height.
  opened = await openPart('common/ui-actions.ts', {
    width: 800,
    height: 600,
    css: `.command-popover { margin: 0; inset: auto; border: 1px solid; padding: 0; width: 200px; max-height: var(--popover-space); overflow: auto; box-sizing: border-box }
      body { margin: 0 }`,
  })
  page = opened.page
})

test('the icon set is complete, and only its own names draw something', () => {
  expect(Object.keys(icons)).toHaveLength(100)
  // Plain objects inherit `constructor`, so a bare lookup in `icons` would find something.
  expect(iconSVG('constructor')).toBe('')
  expect(iconSVG('book')).toMatch(/^<svg xmlns="http:\/\/www.w3.org\/2000\/svg" viewBox="0 0 24 24"/)
})

test('icon buttons keep their label, once, for assistive technology', async () => {
  const result = await page.evaluate(() => {
    document.body.innerHTML =
      '<button id="a"> 删除 <i>全部</i></button><button id="b"></button><button id="c">保存</button><i id="d">旧</i>'
    const [a, b, c, d] = ['a', 'b', 'c', 'd'].map(id => document.getElementById(id)) as HTMLElement[]
    part.actionIcon(a, 'trash', { compact: true })
    // Marking the same button again must not wrap its label a second time.
    part.actionIcon(a, 'trash', { compact: true, adaptive: true })
    // Without words `b` does not count as icon only. The unknown names below are inherited ones
    // again, and must leave `c` unmarked and `d` with its text.
    part.actionIcon(b, 'plus', { compact: true })
    part.actionIcon(c, 'toString', { compact: true })
    part.renderIcon(d, 'valueOf')
    return {
      wrappers: a?.querySelectorAll('.action-label').length,
      name: a?.getAttribute('aria-label'),
      classes: [a?.className, b?.className, c?.className],
      text: d?.textContent,
    }
  })
  expect(result).toEqual({
    wrappers: 1,
    name: '删除 全部',
    classes: ['action-icon action-icon-only', 'action-icon', ''],
    text: '旧',
  })
})

// The window is 800 by 600; the panel 200 wide.
const places = [
  { name: 'below, left edges together', trigger: [100, 100], height: 100, left: 100, top: 136, space: 456 },
  { name: 'below, right edges together', trigger: [400, 100], height: 100, align: 'end', left: 260, top: 136 },
  { name: 'kept off the right edge', trigger: [780, 100], height: 100, left: 592, top: 136 },
  { name: 'above when there is more room', trigger: [100, 500], height: 300, left: 100, top: 194, space: 486 },
  {
    name: 'below although it does not fit, with less room above',
    trigger: [100, 200],
    height: 900,
    left: 100,
    top: 236,
    space: 356,
  },
  { name: 'above on request when it fits', trigger: [100, 300], height: 100, preferAbove: true, left: 100, top: 194 },
  {
    name: 'below when the request does not fit',
    trigger: [100, 50],
    height: 100,
    preferAbove: true,
    left: 100,
    top: 86,
  },
  {
    name: 'end in a right-to-left trigger',
    trigger: [400, 100],
    height: 100,
    align: 'end',
    rtl: true,
    left: 400,
    top: 136,
  },
] as const

// The trigger is 60 by 30; the expected numbers keep 6 pixels between it and the panel and 8 to
// the window's edge. At 100, 100 the panel starts at 100 + 30 + 6 = 136, with 600 - 136 - 8 = 456
// left. Above a trigger at 500, a panel 300 high starts at 500 - 6 - 300 = 194.
test.each(places)('a popover opens $name', async place => {
  const result = await page.evaluate(async place => {
    document.body.innerHTML =
      '<button id="t" style="position:fixed;width:60px;height:30px">菜单</button><div id="p"></div>'
    const [trigger, panel] = ['t', 'p'].map(id => document.getElementById(id)) as [HTMLButtonElement, HTMLElement]
    trigger.style.left = `${place.trigger[0]}px`
    trigger.style.top = `${place.trigger[1]}px`
    if ('rtl' in place) trigger.dir = 'rtl'
    // Two pixels less for the upper and lower border, so the panel itself has the height of the
    // row.
    panel.innerHTML = `<p style="margin:0;height:${place.height - 2}px"></p>`
    part.anchorCommandPopover(trigger, panel, {
      align: 'align' in place ? place.align : 'start',
      preferAbove: 'preferAbove' in place,
    })
    trigger.click()
    await new Promise(requestAnimationFrame)
    const box = panel.getBoundingClientRect()
    const result = {
      left: box.left,
      top: box.top,
      space: panel.style.getPropertyValue('--popover-space'),
      expanded: trigger.ariaExpanded,
    }
    panel.hidePopover()
    // The browser sends `toggle` in a later task, so the trigger must already be marked closed
    // when `hidePopover` returns.
    return { ...result, closed: trigger.ariaExpanded }
  }, place)
  expect(result).toMatchObject({ left: place.left, top: place.top, expanded: 'true', closed: 'false' })
  if ('space' in place) expect(result.space).toBe(`${place.space}px`)
})

test('menu keys move among the usable items and give the focus back', async () => {
  await page.evaluate(() => {
    document.body.innerHTML = `<button id="t">更多</button><div id="p"><button id="first">甲</button><button disabled>乙</button>
      <button hidden>丙</button><a role="menuitem" href="#went" id="last">丁</a></div>`
    part.anchorCommandPopover(part.$('#t'), part.$('#p'), { menu: true })
  })
  await page.click('#t')
  const focused = () => page.evaluate(() => document.activeElement?.id)
  // A fixed start, wherever opening the menu has put the focus.
  await page.focus('#first')
  const walked: (string | undefined)[] = []
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowUp', 'Home', 'End']) {
    await page.keyboard.press(key)
    walked.push(await focused())
  }
  // The disabled and the hidden button are passed over, and the arrows wrap at both ends.
  expect(walked).toEqual(['last', 'first', 'last', 'first', 'last'])
  // Browsers don't follow a link on Space by themselves; the menu has to do it.
  await page.keyboard.press('Space')
  await expect.poll(() => page.evaluate('location.hash')).toBe('#went')
  await page.keyboard.press('Escape')
  expect(await focused()).toBe('t')
  expect(await page.evaluate(() => document.querySelector(':popover-open'))).toBeNull()
})

test('a second trigger moves the open panel to itself and closes it when it opened it', async () => {
  await page.evaluate(() => {
    document.body.innerHTML = `<button id="t">甲</button><button id="s" style="position:fixed;left:400px;top:300px">乙</button><div id="p">丙</div>`
    part.anchorCommandPopover(part.$('#t'), part.$('#p'), { alternateTrigger: part.$('#s') })
  })
  const state = () =>
    page.evaluate(() => [...document.querySelectorAll('button')].map(each => each.ariaExpanded === 'true'))
  const seen: boolean[][] = []
  // The second trigger takes the panel over from the first, then closes and opens it by itself.
  // The first one closes it even though the second had opened it.
  for (const trigger of ['#t', '#s', '#s', '#s', '#t']) {
    await page.click(trigger)
    seen.push(await state())
  }
  expect(seen).toEqual([
    [true, false],
    [false, true],
    [false, false],
    [false, true],
    [false, false],
  ])
})

test('closing a console page frees only what it froze', async () => {
  const result = await page.evaluate(() => {
    // The `aside` is inert beforehand and must stay so after closing.
    document.body.innerHTML = `<main><button id="t">开</button></main><aside inert></aside><section id="page" hidden><h1 tabindex="-1">页</h1></section>`
    const close = part.openConsolePage(part.$('#page'), part.$('h1'), part.$('#t'))
    const during = [...document.body.children].map(each => (each as HTMLElement).inert)
    close()
    const after = [...document.body.children].map(each => (each as HTMLElement).inert)
    return { during, after, focus: document.activeElement?.id, open: document.body.className }
  })
  // The focus can return to `t` only once `main` is no longer inert.
  expect(result).toEqual({ during: [true, true, false], after: [false, true, false], focus: 't', open: '' })
})

// The first two greys are neighbours on either side of the switch: white reaches about 4.6 to 1 on
// `#757575`, but only 4.54 on `#767676`, where black has 4.62.
test.each([
  ['#757575', '#ffffff'],
  ['#767676', '#000000'],
  ['#152b36', '#ffffff'],
  ['#ffffff', '#000000'],
  ['#000000', '#ffffff'],
])('text on %s is %s', (background, text) => {
  expect(contrastingTextColor(background)).toBe(text)
})

test('a panel that a menu asks for opens at the button of the menu, which has its menu back afterwards', async () => {
  await page.evaluate(() => {
    document.body.innerHTML =
      '<button id="toggle">插入</button><div id="menu"><button>表格</button></div><div id="panel">尺寸</div>'
    const toggle = part.$<HTMLButtonElement>('#toggle')
    part.anchorCommandPopover(toggle, part.$('#menu'), { menu: true })
    const panel = part.createSharedPopover(part.$('#panel'))
    part.$('#menu button').addEventListener('click', () => panel.open(toggle))
  })
  const open = () => page.evaluate(() => [...document.querySelectorAll(':popover-open')].map(({ id }) => id).join())
  const expanded = () => page.getAttribute('#toggle', 'aria-expanded')
  await page.click('#toggle')
  await page.click('#menu button')
  // The joined ids also show that the menu has closed, else both would be listed.
  await expect.poll(open).toBe('panel')
  expect(await expanded()).toBe('true')
  // While the panel is open, the button closes it instead of opening its menu.
  await page.click('#toggle')
  await expect.poll(open).toBe('')
  expect(await expanded()).toBe('false')
  await page.click('#toggle')
  await expect.poll(open).toBe('menu')
})
