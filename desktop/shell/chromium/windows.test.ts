// Two windows on a real display, and a person who types and clicks there.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { hasVirtualDisplay, openDisplay, type VirtualDisplay } from '../../../testing/display.ts'
import { type Program, startProgram } from '../../../testing/program.ts'

interface HostBridge {
  ask(channel: string, ...args: unknown[]): Promise<unknown>
  wait(channel: string): unknown[]
}
/**
 * Lives in the page, not in this test process, so only functions handed to `page.evaluate` can
 * reach it.
 */
declare const host: HostBridge

describe.skipIf(!hasVirtualDisplay)('the second window', () => {
  let display: VirtualDisplay
  let program: Program
  let page: Page

  beforeAll(async () => {
    display = await openDisplay()
    program = await startProgram({ entry: 'testing/shell-host.ts', env: { DISPLAY: display.name } })
    page = await program.console()
  })
  afterAll(async () => {
    // Either may still be unset when `beforeAll` failed halfway. The program goes first, since it
    // draws on the display.
    await program?.close()
    display?.close()
  })

  // The arguments travel as a value of their own, because the inner function runs in the page and
  // sees nothing of this scope.
  const ask = (...args: [string, ...unknown[]]) => page.evaluate(args => host.ask(...args), args)

  function find(width: number): string | undefined {
    const windows = display.act('search', '--onlyvisible', '--class', 'chromium-browser').split('\n')
    // The space and the `x` pin the whole width: 400 matches neither `1400x300` nor a height of
    // 400.
    return windows.find(window => display.act('getwindowgeometry', window).includes(` ${width}x`))
  }
  /** The window as a taskbar finds it, once it is as wide as this. */
  async function findWindow(width: number): Promise<string> {
    await expect.poll(() => find(width)).toBeDefined()
    return find(width)!
  }

  test('leaves the keyboard to the first', async () => {
    await page.evaluate(() => {
      addEventListener('keydown', ({ key }) => {
        document.title = key
      })
    })
    await ask('open', { width: 400, height: 300 }, 'hanxing://app/second')
    await findWindow(400)
    // Types anew at every poll, so a key pressed before the keyboard has settled costs nothing.
    // The title turns to `x` only if the first page got the key.
    const type = () => {
      display.act('key', 'x')
      return page.title()
    }
    await expect.poll(type).toBe('x')
  })

  test('counts as minimised when the taskbar hides it in full screen, and comes back', async () => {
    await ask('window', 1, 'setFullScreen', true)
    const window = await findWindow(1600)
    const hide = () => {
      // In its first moment there it is still being placed, and comes back.
      if (find(1600)) display.act('windowactivate', '--sync', window, 'windowminimize', window)
      return page.evaluate(() => host.wait('log'))
    }
    await expect.poll(hide, { interval: 500 }).toContainEqual([1, 'minimize'])
    await ask('window', 1, 'restore')
    // The same window has to return at its full width, not a new one in its place.
    expect(await findWindow(1600)).toBe(window)
  })
})
