// The cable of the only projector comes out in the middle of a long reading.
import { expect, onTestFinished, test } from 'vitest'
import { startProgram } from '../testing/program.ts'

test('the list waits for the unplugged projector, and the reading goes on where it was', async () => {
  // The projector begins at 1600, where the laptop's screen ends. The display plugged in again
  // later repeats this place, size and label, so that it can be known as the same one.
  const program = await startProgram({ screens: '{0,0 1600x1000 label=Laptop}{1600,0 1920x1080 label=Projector}' })
  onTestFinished(() => program.close())
  const page = await program.console()
  await page.waitForSelector('#workbench-toggle:enabled')
  // The button toggles, so it is clicked only when the drawer is closed.
  if (!(await page.isVisible('#assistant-find-scripture'))) await page.click('#workbench-toggle')
  for (const [index, passage] of ['约 3:16', '诗 119:1-24'].entries()) {
    await page.click('#assistant-find-scripture')
    await page.fill('#assistant-search', passage)
    await page.click('#assistant-scripture-next')
    await page.click('#assistant-flow-view')
    // Waiting for the count keeps the second passage from being searched before the first is in
    // the list.
    await expect.poll(() => page.locator('#assistant-list > li').count()).toBe(index + 1)
  }
  /** The first verse that begins in sight. */
  const firstVerse = async () => {
    const [hall] = await program.outputs(1)
    return hall!.evaluate(() => {
      const top = document.querySelector('.stage-scroll-viewport')?.getBoundingClientRect().top ?? 0
      const numbers = [...document.querySelectorAll('.stage-scroll-viewport .stage-number')]
      // A number up to 5 px above the edge still counts: with the edge at 0, one at -3 is in sight
      // and one at -6 is not.
      return numbers.find(number => number.getBoundingClientRect().top > top - 5)?.textContent
    })
  }
  const next = page.locator('#assistant-next')
  const target = page.locator('#assistant-next-target')
  await next.click()
  await target.getByText('下方还有内容 ↓').waitFor()
  await next.click()
  await expect.poll(firstVerse).toBe('7')

  const browser = await page.context().browser()!.newBrowserCDPSession()
  const { screenInfos } = (await browser.send('Emulation.getScreenInfos' as never)) as { screenInfos: { id: string }[] }
  await browser.send('Emulation.removeScreen' as never, { screenId: screenInfos.at(-1)!.id } as never)
  await target.getByText('已断开：Projector').waitFor()
  // Both keys would move the reading on. They are pressed while the projector is gone, and verse 7
  // must still be first when it returns.
  await page.keyboard.press('Space')
  await page.keyboard.press('Alt+Shift+ArrowRight')
  await page.locator('#assistant-status', { hasText: '已断开：Projector' }).waitFor()
  const display = { left: 1600, top: 0, width: 1920, height: 1080, label: 'Projector' }
  await browser.send('Emulation.addScreen' as never, display as never)
  await target.getByText('下方还有内容 ↓').waitFor()
  expect([await firstVerse(), await page.isVisible('#assistant-recovery')]).toEqual(['7', false])
  // Whoever leads with the space bar finds the button under it again.
  await page.keyboard.press('Space')
  // One step leads from 7 to 13, so the keys pressed during the break were dropped and not saved
  // up.
  await expect.poll(firstVerse).toBe('13')
}, 120_000)
