import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { hasVirtualDisplay, openDisplay, type Point, type VirtualDisplay } from '../../../testing/display.ts'
import { type Program, startProgram } from '../../../testing/program.ts'

describe.skipIf(!hasVirtualDisplay)('on a real display', () => {
  let display: VirtualDisplay
  let program: Program
  let page: Page
  const corners: Point[] = [
    [5, 5],
    [1595, 5],
    [5, 895],
    [1595, 895],
  ]

  beforeAll(async () => {
    display = await openDisplay()
    program = await startProgram({ env: { DISPLAY: display.name } })
    await openConsole()
  })
  afterAll(async () => {
    await program?.close()
    display?.close()
  })

  const windows = () => display.act('search', '--onlyvisible', '--class', 'chromium-browser').split('\n')
  const size = () => page.evaluate(() => [innerWidth, innerHeight])

  /** Until the operator could work with it. */
  async function openConsole(): Promise<void> {
    page = await program.console()
    await page.locator('#push').waitFor()
    await page.waitForFunction(() => innerWidth > 1000)
  }

  test("the browser's own keys and clicks open no window, change no size and end nothing", async () => {
    await page.evaluate(() => {
      document.body.innerHTML = '<a href="/" style="display: block; height: 200px">a</a>'
      addEventListener('keydown', event => {
        document.title = event.key
      })
    })
    const before = await size()
    const [console = ''] = windows()
    display.act('windowactivate', '--sync', console, 'mousemove', '--window', console, '100', '100', 'click', '2')
    for (const [modifier, button] of ['ctrl 1', 'shift 1', 'ctrl 4'].map(click => click.split(' '))) {
      display.act('keydown', modifier as string, 'click', button as string, 'keyup', modifier as string)
    }
    const keys = 'ctrl+n ctrl+t ctrl+h F1 F12 ctrl+shift+Delete ctrl+w alt+Left ctrl+0 ctrl+plus'
    display.act('key', ...keys.split(' '))
    // What the page itself does with a key goes on.
    await expect.poll(() => page.title()).toBe('+')
    expect(windows()).toEqual([console])
    expect(await size()).toEqual(before)
    await page.reload()
    await openConsole()
  })

  test('a screen that is opened, rebuilt or put away is never lit up', async () => {
    const stop = display.watch(...corners)
    await page.evaluate(async () => {
      const { show, recoverScreen, minimize } = window.projectionWindowControl
      const { targetIds } = await show()
      await recoverScreen(targetIds[0] as number)
      await minimize()
    })
    await expect.poll(() => windows().length).toBe(1)
    expect(stop()).toEqual(['000000'])
  })

  test('a dark console is dark from its start', async () => {
    await page.evaluate(() => {
      document.querySelector<HTMLElement>('input[name="console-appearance"][value="dark"]')?.click()
    })
    const isLight = (color: string) => Number.parseInt(color.slice(0, 2), 16) > 0x80
    const middle: Point = [700, 400]
    await expect.poll(() => isLight(display.colorAt(middle))).toBe(false)
    const stop = display.watch(middle, ...corners)
    await program.restart()
    await openConsole()
    expect(stop().filter(isLight)).toEqual([])
  })

  test('the console has a zoom of its own', async () => {
    // The starting page sets the saved one, maybe after ours.
    const zoomedWidth = () =>
      page.evaluate(() => {
        window.consoleWindowControl.setZoom(150)
        return innerWidth
      })
    await expect.poll(zoomedWidth).toBe(960)
    await page.evaluate(() => window.consoleWindowControl.setZoom(100))
    await expect.poll(async () => (await size())[0]).toBe(1440)
  })

  test('the console keeps its least size', async () => {
    display.act('windowsize', windows()[0] as string, '300', '200')
    await expect.poll(size).toEqual([720, 600])
  })
})
