/*
 * Checks in a real browser how the style sheets treat buttons, fields and rows. Looks are compared
 * between groups of the same controls, so a new colour or radius needs no change here. Row heights
 * are compared with fixed pixels.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { pageStyles } from '../../testing/page-styles.ts'

const controls = [
  '<button>上屏</button>',
  '<button disabled>上屏</button>',
  '<input>',
  '<input disabled>',
  '<input type="checkbox">',
  '<input type="radio">',
  '<select><option>上屏</option></select>',
  '<textarea></textarea>',
]

test('controls have the shared look whatever their class is, and those of the kit keep their own', async () => {
  // The class goes in before the first space or bracket: "<button disabled>" becomes "<button
  // class="plain" disabled>".
  const withClass = (name: string) =>
    `<div>${controls.map(control => control.replace(/[ >]/, ` class="${name}"$&`)).join('')}</div>`
  const { page } = await openPart('common/i18n.ts', {
    html: ['plain', 'assistant-search', 'wide ant-btn', 'ant-btn wide'].map(withClass).join(''),
    css: pageStyles,
  })
  const looks = await page.evaluate(() =>
    [...document.querySelectorAll('div')].map(group =>
      [...group.children].map(control => {
        const { height, paddingLeft, borderColor, borderRadius, backgroundColor, appearance } =
          getComputedStyle(control)
        return [height, paddingLeft, borderColor, borderRadius, backgroundColor, appearance].join(' ')
      }),
    ),
  )
  // The kit's class stands last in one group and first in the other, so a selector that looks only
  // at the start of the attribute would be noticed.
  const [plain, ownClass, ...kit] = looks
  expect(ownClass).toEqual(plain)
  // One differing value among the six is enough for a look to count as its own.
  for (const group of kit) for (const [position, look] of group.entries()) expect(look).not.toBe(plain![position])
})

test('a row with a second line is higher than one without', async () => {
  const row = (details: string) =>
    `<button class="row"><span class="row-text"><span>诗篇 23</span>${details}</span></button>`
  const { page } = await openPart('common/i18n.ts', {
    html: row('') + row('<small></small>') + row('<small>经文</small>'),
    css: pageStyles,
  })
  // clientHeight leaves out the borders; the 2 adds one pixel above and one below.
  const heights = await page.locator('.row').evaluateAll(rows => rows.map(({ clientHeight }) => clientHeight + 2))
  // An empty second line adds nothing; one with words adds 16.
  expect(heights).toEqual([36, 36, 52])
})
