/*
 * Drives the console's monitor popover on a page with simulated displays, and checks its mirror
 * and its place. A picture goes out through the screens, the displays confirm it or stay silent,
 * and the mirror's text shows what came of it. Each test moves the page's time on before it reads
 * the result. The last one calls the placing function directly with plain numbers.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { eachOutput } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime } from '../testing/page-clock.ts'

declare const part: typeof Part

let page: Page
eachOutput(opened => {
  page = opened
})

/**
 * The delivery is not awaited, since with silent displays it would hold the test up before time
 * can pass; its failure is swallowed.
 */
const send = (title: string) =>
  page.evaluate(title => void part.screens.send({ kind: 'quick-page', title, text: '' }).catch(() => {}), title)
const mirror = () => page.locator('#monitor-preview-panel')

test('the mirror shows what a screen has confirmed, and nothing before', async () => {
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = true
  })
  await send('欢迎')
  await page.click('#show-live')
  await passTime(page, 1000)
  await expect.poll(() => page.locator('#output-monitor-state').innerText()).toBe('等待大屏确认')
  expect(await mirror().isVisible()).toBe(false)
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = false
    part.host.answer()
  })
  await passTime(page, 500)
  expect(await mirror().innerText()).toBe('欢迎')
  // The popover stays open from here, so the mirror has to follow the next frame by itself.
  await send('下一个')
  await passTime(page, 900)
  expect(await mirror().innerText()).toBe('下一个')
})

test('black hides the mirror, unless a notice runs over it', async () => {
  await send('欢迎')
  await passTime(page, 300)
  await page.click('#show-live')
  await passTime(page, 500)
  await page.evaluate(() => part.screens.publish({ kind: 'black' }))
  await passTime(page, 500)
  expect(await mirror().isVisible()).toBe(false)
  await page.evaluate(() => part.save(part.noticeKey, { text: '请移车', visible: true }))
  await passTime(page, 500)
  expect(await mirror().innerText()).toBe('请移车')
  expect(await page.locator('#monitor-preview').getAttribute('class')).toContain('is-black')
})

test('the popover is right-aligned to its trigger, or leaves the preview in sight, and stays in the window', async () => {
  // With a width of 320, right alignment gives 900 - 320 = 580. A pane at 800 allows 800 - 12 -
  // 320 = 468, which is further left and wins. A pane at 300 would give -32, so it is ignored. A
  // trigger at 200 gives -120, raised to the margin of 12.
  const places = await page.evaluate(() => [
    part.monitorLeft(900, 320, 1000, undefined),
    part.monitorLeft(900, 320, 1000, 800),
    part.monitorLeft(900, 320, 1000, 300),
    part.monitorLeft(200, 320, 1000, undefined),
  ])
  expect(places).toEqual([580, 468, 580, 12])
})
