import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import { closeBrowser, type PartPage } from '../testing/browser.ts'
import { openOutput, passTime } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'

declare const part: typeof Part

let opened: PartPage
let page: Page

beforeEach(async () => {
  opened = await openOutput()
  page = opened.page
})
afterEach(async () => {
  expect(opened.errors).toEqual([])
  await opened.close()
})
afterAll(closeBrowser)

const send = (title: string) =>
  page.evaluate(title => void part.operations.sendFrame({ kind: 'quick-page', title, text: '' }).catch(() => {}), title)
const mirror = () => page.locator('#monitor-preview-panel')

test('the mirror shows what a screen has confirmed, and nothing before', async () => {
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = true
  })
  await send('欢迎')
  await page.click('#show-live')
  await passTime(page, 1000)
  expect(await mirror().isVisible()).toBe(false)
  expect(await page.locator('#output-monitor-state').innerText()).toBe('等待大屏确认')
  await page.evaluate(() => {
    for (const display of part.host.displays) display.silent = false
    part.host.answer()
  })
  await passTime(page, 500)
  expect(await mirror().innerText()).toBe('欢迎')
  await send('下一个')
  await passTime(page, 900)
  expect(await mirror().innerText()).toBe('下一个')
})

test('black hides the mirror, unless a notice runs over it', async () => {
  await send('欢迎')
  await passTime(page, 300)
  await page.click('#show-live')
  await passTime(page, 500)
  await page.evaluate(() => part.operations.publish({ kind: 'black' }))
  await passTime(page, 500)
  expect(await mirror().isVisible()).toBe(false)
  await page.evaluate(() => part.save(part.noticeKey, { text: '请移车', visible: true }))
  await passTime(page, 500)
  expect(await mirror().innerText()).toBe('请移车')
  expect(await page.locator('#monitor-preview').getAttribute('class')).toContain('is-black')
})

test.each([
  ['right-aligned to its trigger', 900, undefined, 580],
  ['beside the preview pane', 900, 800, 468],
  ['right-aligned where it has no room beside the pane', 900, 300, 580],
  ['inside the window', 200, undefined, 12],
])('the popover stands %s', async (_, triggerRight, paneLeft, expected) => {
  const left = await page.evaluate(
    ([triggerRight, paneLeft]) => part.monitorLeft(triggerRight, 320, 1000, paneLeft ?? undefined),
    [triggerRight, paneLeft] as const,
  )
  expect(left).toBe(expected)
})
