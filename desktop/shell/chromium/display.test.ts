import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { type AccountService, startAccountService } from '../../../testing/account-service.ts'
import { hasVirtualDisplay, openDisplay, type Point, type VirtualDisplay } from '../../../testing/display.ts'
import { type Program, startProgram } from '../../../testing/program.ts'

describe.skipIf(!hasVirtualDisplay)('on a real display', () => {
  let display: VirtualDisplay
  let program: Program
  let service: AccountService
  let page: Page
  const corners: Point[] = [
    [5, 5],
    [1595, 5],
    [5, 895],
    [1595, 895],
  ]

  beforeAll(async () => {
    display = await openDisplay()
    service = await startAccountService()
    // As GNOME and KDE start it by default: the browser alone would choose Wayland.
    const session = { DISPLAY: display.name, XDG_SESSION_TYPE: 'wayland', WAYLAND_DISPLAY: 'wayland-none' }
    program = await startProgram({ env: { ...session, HANXING_SERVICE_ORIGIN: service.origin } })
    await openConsole()
  })
  afterAll(async () => {
    await program?.close()
    await service?.close()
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
    // A display that is still black says nothing: the light page may yet come.
    await expect.poll(countCovered).toBeLessThan(10)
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

  /** At how many points of a grid somebody in front of the display sees something else than the page has drawn. */
  async function countCovered(): Promise<number> {
    const picture = (await page.screenshot()).toString('base64')
    const { colors, left, top } = await page.evaluate(async picture => {
      const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${picture}`)).blob())
      const context = new OffscreenCanvas(image.width, image.height).getContext('2d')!
      context.drawImage(image, 0, 0)
      const colors: { x: number; y: number; color: string }[] = []
      for (let y = 20; y < image.height; y += 20) {
        for (let x = 20; x < image.width; x += 20) {
          const [red = 0, green = 0, blue = 0] = context.getImageData(x, y, 1, 1).data
          colors.push({ x, y, color: ((red << 16) | (green << 8) | blue).toString(16).padStart(6, '0') })
        }
      }
      return { colors, left: screenX, top: screenY }
    }, picture)
    return colors.filter(({ x, y, color }) => display.colorAt([left + x, top + y]) !== color).length
  }

  test('after a sign-in nothing of the browser covers the console, and nothing that was typed stays', async () => {
    await page.click('#subscription-open')
    await page.click('#my-account-sign-in')
    await page.getByRole('button', { name: '注册新账号' }).click()
    await page.fill('#username', 'choir')
    await page.fill('#email', 'choir@example.org')
    await page.fill('#account-sign-in #password', 'Sunday-morning')
    await page.keyboard.press('Enter')
    await page.waitForSelector('#auth-recipient')
    await page.fill('#code', service.mails[0]?.code ?? '')
    await page.keyboard.press('Enter')
    await page.waitForSelector('#account-dialog', { state: 'hidden' })
    // Where it rests now it would bring up the name of a button.
    await page.mouse.move(700, 700)
    // Its question comes a moment later; on a slow machine this notices less, and never fails for it.
    await sleep(2000)
    // The pointer and a text cursor are no cover.
    await expect.poll(countCovered).toBeLessThan(10)
    const profile = join(program.user, 'chromium/Default')
    const files = globSync('{Login Data,Web Data}*', { cwd: profile })
    const isKnown = (file: string) => readFileSync(join(profile, file)).includes('choir@example.org')
    expect(files.filter(isKnown)).toEqual([])
  })

  test('the console keeps its least size', async () => {
    display.act('windowsize', windows()[0] as string, '300', '200')
    await expect.poll(size).toEqual([720, 600])
  })

  // The page that it leaves behind is no console any more.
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
  })
})
