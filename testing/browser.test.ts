import { afterAll, expect, test } from 'vitest'
import { closeBrowser, openPart } from './browser.ts'

afterAll(closeBrowser)

test('a part runs in the real browser with its exports at hand', async () => {
  const { page, errors, close } = await openPart('common/ui-actions.ts', {
    html: '<p id="search-feedback" hidden></p>',
  })
  await page.evaluate('part.setFeedback("没有找到")')
  expect(await page.locator('#search-feedback').innerText()).toBe('没有找到')
  expect(errors).toEqual([])
  await close()
})
