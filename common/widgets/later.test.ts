/*
 * Opens the widget entry in a browser page whose `requestIdleCallback` is replaced, so that each
 * test decides when, or whether, the kit loads. The first holds the idle calls in an array, uses
 * the native fields and then releases them. The second lets the first load fail and expects a
 * later widget to bring the kit for both.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import type * as widgets from './index.ts'

declare const part: typeof widgets
declare const idle: (() => void)[]
declare const chosen: (string | number)[]

test.each(['诗集', '角色', '底色', '时刻'])(
  'until the kit is there the page has native fields that answer, and the widget takes over their focus: %s',
  async name => {
    const { page, errors } = await openPart('common/widgets/index.ts', {
      html: `<div id="host"></div><select aria-label="角色"><option>主投影</option></select>
      <input id="color" aria-label="底色" type="color"><input id="clock" aria-label="时刻" value="20:50">`,
      init: 'window.idle = []; window.chosen = []; window.requestIdleCallback = call => idle.push(call)',
    })
    await page.evaluate(() => {
      const options = [[1, '甲'] as const, [2, '乙'] as const]
      const render = (value: string | number) => {
        const field = { id: 'book', label: '诗集', options, value, onChange: choose }
        part.renderRangeSelects(document.querySelector('#host')!, [field])
      }
      // Renders again after a choice, as a workspace would, so the native select is rebuilt while
      // the kit is still awaited. Index 1 gives `options[1][0]`, the number 2 and not the string
      // of the option.
      const choose = (value: string | number) => {
        chosen.push(value)
        render(value)
      }
      render(1)
      part.initializeSelects()
      part.enhanceTextColor(document.querySelector('#color')!, '底色')
      part.enhanceTimeInput(document.querySelector('#clock')!, '时刻')
    })
    await page.getByLabel(name).focus()
    await page.getByLabel('诗集').selectOption('乙')
    expect(await page.evaluate(() => chosen)).toEqual([2])

    // The import goes on after this call returns, hence the waiting below.
    await page.evaluate(() => {
      for (const call of idle) call()
    })
    await page.locator('#host [role="combobox"]').waitFor()
    expect(await page.locator('#host').innerText()).toContain('乙')
    const focused = page.locator('[class^="ant-"] :focus, .text-color-trigger:focus')
    // While no widget has the focus yet the list is empty and the label undefined, so the poll
    // asks again.
    await expect.poll(() => focused.evaluateAll(([widget]) => widget?.ariaLabel)).toContain(name)
    expect(errors).toEqual([])
  },
)

test('a kit that could not be loaded is tried again by the next widget, and serves the earlier ones too', async () => {
  const { page } = await openPart('common/widgets/index.ts', {
    html: '<div id="host"></div><input id="clock" aria-label="时刻" value="20:50">',
    init: `window.requestIdleCallback = call => {
      if (!document.querySelector('#host select')) throw new Error('The kit did not load.')
      setTimeout(call)
    }`,
  })
  // Nothing is in the host yet, so the idle call throws and the load is rejected. The next widget
  // comes in a separate `evaluate`, by which time `loading` is cleared; in the same turn it would
  // have joined the failing load.
  await page.evaluate(() => part.enhanceTimeInput(document.querySelector('#clock')!, '时刻'))
  await page.evaluate(() => {
    const field = { id: 'book', label: '诗集', options: [[1, '甲'] as const], value: 1, onChange() {} }
    part.renderRangeSelects(document.querySelector('#host')!, [field])
  })
  await page.locator('#host [role="combobox"]').waitFor()
  // The picker belongs to the request that failed, which stayed in the queue.
  await page.locator('.ant-picker').waitFor()
})
