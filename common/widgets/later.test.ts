import { afterAll, expect, test } from 'vitest'
import { closeBrowser, openPart } from '../../testing/browser.ts'
import type * as widgets from './index.ts'

declare const part: typeof widgets
declare const idle: (() => void)[]
declare const chosen: (string | number)[]

afterAll(closeBrowser)

test('until the kit is there the page has native selects that answer, and the widget takes over their focus', async () => {
  const { page, errors } = await openPart('common/widgets/index.ts', {
    html: '<div id="host"></div><select aria-label="角色"><option>主投影</option></select>',
    init: 'window.idle = []; window.chosen = []; window.requestIdleCallback = call => idle.push(call)',
  })
  await page.evaluate(() => {
    const options = [[1, '甲'] as const, [2, '乙'] as const]
    const render = (value: string | number) => {
      const field = { id: 'book', label: '诗集', options, value, onChange: choose }
      part.renderRangeSelects(document.querySelector('#host')!, [field])
    }
    const choose = (value: string | number) => {
      chosen.push(value)
      render(value)
    }
    render(1)
    part.initializeSelects()
  })
  await page.getByLabel('诗集').selectOption('乙')
  expect(await page.evaluate(() => chosen)).toEqual([2])
  await page.getByLabel('角色').focus()

  await page.evaluate(() => {
    for (const call of idle) call()
  })
  await page.locator('#host [role="combobox"]').waitFor()
  expect(await page.locator('#host').innerText()).toContain('乙')
  const focused = page.getByRole('combobox', { name: '角色' })
  await expect.poll(() => focused.evaluate(box => box === document.activeElement && box.matches('input'))).toBe(true)
  expect(errors).toEqual([])
})
