/*
 * Tries `openPart` in the real browser: a module's exports can be called from the page, and each
 * page starts with empty storage and a running clock. Each test closes its page itself.
 */
import { expect, test } from 'vitest'
import { openPart } from './browser.ts'

test('a part runs in the real browser with its exports at hand', async () => {
  const { page, errors, close } = await openPart('common/ui-actions.ts', {
    html: '<p id="search-feedback" hidden></p>',
  })
  await page.evaluate('part.setFeedback("没有找到")')
  expect(await page.locator('#search-feedback').innerText()).toBe('没有找到')
  expect(errors).toEqual([])
  await close()
})

test('a page finds neither what the one before has stored nor its clock', async () => {
  const leave = async (isClockStopped: boolean) => {
    const { page, close } = await openPart('common/ui-actions.ts')
    const found = await page.evaluate(async () => {
      const { length } = localStorage
      localStorage.setItem('left', 'behind')
      const begin = Date.now()
      await new Promise(resolve => setTimeout(resolve, 5))
      return { length, isTimePassing: Date.now() > begin }
    })
    if (isClockStopped) {
      // Stops the page's time at one second; a page that inherited this would see no time pass.
      await page.clock.install({ time: 0 })
      await page.clock.pauseAt(1000)
    }
    await close()
    return found
  }
  const untouched = { length: 0, isTimePassing: true }
  // The pages open one after another, so the third follows the stopped clock.
  expect([await leave(false), await leave(true), await leave(false)]).toEqual([untouched, untouched, untouched])
})
