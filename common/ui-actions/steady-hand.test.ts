/*
 * Checks in a browser page that a press meant for one thing is not taken by a sending button that
 * appears in its place. The first test asks what lies under the pointer right after a menu closes,
 * and again after the rest. The second swaps two buttons of equal size and place and counts in the
 * page title the clicks that reach the sending one, so its steps build on each other.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { passTime, setClock } from '../../testing/page-clock.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as actions from '../ui-actions.ts'

declare const part: typeof actions

test.each(['<div popover id="menu">', '<dialog id="menu">'])('what %s has covered sends nothing at once', async tag => {
  const { page, close } = await openPart('common/ui-actions.ts', {
    css: pageStyles,
    html: `<button id="send" data-sends style="position: fixed; inset: 0; width: 100vw; height: 100vh">上屏下一项</button>
      ${tag}<button style="width: 300px; height: 200px">打开已有流程…</button>`,
  })
  await setClock(page, 0)
  await page.evaluate(() => part.setupSteadyHand())
  const open = () =>
    page.evaluate(() => {
      const menu = part.$('#menu')
      if (menu instanceof HTMLDialogElement) menu.showModal()
      else menu.showPopover()
    })
  /** Whether a press would hit the button that sends, just when the menu has closed. */
  const hits = (x: number, y: number) =>
    page.evaluate(
      ([x, y]) => {
        // On the second call the menu is closed already, so no new rest starts.
        const menu = part.$('#menu')
        if (menu instanceof HTMLDialogElement) menu.close()
        else if (menu.matches(':popover-open')) menu.hidePopover()
        return document.elementFromPoint(x, y)?.id === 'send'
      },
      [x, y] as const,
    )
  await open()
  const { x, y } = (await page.locator('#menu button').boundingBox())!
  // The pointer must be over the menu before it closes: the rest starts only if the closing
  // element matches `:hover`.
  await page.mouse.move(x + 20, y + 20)
  expect(await hits(x + 20, y + 20)).toBe(false)
  // Outlasts the 350 of `restMs`.
  await passTime(page, 600)
  expect(await hits(x + 20, y + 20)).toBe(true)
  await close()
})

test('what has come under a hand that lies still is not sent by the next press, however late', async () => {
  const { page, close } = await openPart('common/ui-actions.ts', {
    css: pageStyles,
    html: `<button id="add" style="position: fixed; top: 0; width: 200px; height: 40px">加入整份文档</button>
      <button id="send" data-sends hidden style="position: fixed; top: 0; width: 200px; height: 40px">上屏</button>`,
  })
  const shown = (id: 'add' | 'send') =>
    page.evaluate(id => {
      for (const name of ['add', 'send']) part.$(`#${name}`).hidden = name !== id
    }, id)
  await page.evaluate(() => {
    part.setupSteadyHand()
    part.$('#send').addEventListener('click', () => {
      document.title += '!'
    })
  })
  const press = async (x: number, y: number) => {
    await page.mouse.move(x, y)
    await page.mouse.click(x, y)
    return page.title()
  }
  // Leaves (100, 20) as the harmless point. The next press is about 2.2 pixels away, within the 8
  // allowed, and is refused.
  await press(100, 20)
  await shown('send')
  // The hand trembles.
  expect(await press(102, 21)).toBe('')
  // The refusal cleared the harmless point, so the same press now counts.
  expect(await press(102, 21)).toBe('!')
  await shown('add')
  await press(100, 20)
  await shown('send')
  // 50 pixels away, the move alone forgets the point.
  expect(await press(150, 20)).toBe('!!')
  await page.focus('#send')
  // A click by key has a `detail` of 0, which is never refused.
  await page.keyboard.press('Enter')
  expect(await page.title()).toBe('!!!')

  // Whoever has moved since, or has used the keys, or taps, means what is there now.
  const comeUnder = async () => {
    await shown('add')
    await press(100, 20)
    await shown('send')
  }
  await comeUnder()
  await page.mouse.move(150, 20)
  expect(await press(100, 20)).toBe('!!!!')
  await comeUnder()
  await page.keyboard.press('ArrowDown')
  expect(await press(100, 20)).toBe('!!!!!')
  await comeUnder()
  const hand = await page.context().newCDPSession(page)
  await hand.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  // The tap hits the harmless point itself, yet passes: it is no mouse, and its `detail` is 1.
  await hand.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 100, y: 20 }] })
  await hand.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  // The click may arrive after the touch command has returned.
  await expect.poll(() => page.title()).toBe('!!!!!!')
  await close()
})
