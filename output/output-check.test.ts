/*
 * Runs the output check against simulated displays and compares its answer with the stored frame,
 * the host's window status and the readiness summary. Without content the check puts up a test
 * picture, and a second run takes it down again. With real content it reports the screens and
 * leaves the frame alone.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { eachOutput, storedLive } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime } from '../testing/page-clock.ts'

declare const part: typeof Part

let page: Page
eachOutput(opened => {
  page = opened
})

/**
 * The promise is kept on the window instead of being returned, because evaluate would wait for it
 * before the page's time can pass. The last line then waits for its outcome; a failure comes back
 * as text with a prefix.
 */
async function runCheck(passingMs = 300): Promise<unknown> {
  await page.evaluate(() => {
    Object.assign(window, { answer: part.runOutputCheck().catch(error => `failed: ${error.message}`) })
  })
  await passTime(page, passingMs)
  return page.evaluate('answer')
}
const inspect = () => page.evaluate(() => part.inspectOutputReadiness())

test('a test picture opens the windows and leaves no trace when it ends', async () => {
  expect(await runCheck()).toBe('已上屏 · 2 块屏幕')
  // A test picture counts as testing, not as on air.
  expect(await inspect()).toEqual({ screens: '会堂、讲台', onAir: false, blocking: 0, testing: true, canTest: true })
  expect(await page.evaluate(() => part.outputState.sceneActive)).toBe(false)
  // The same call now ends the test: the stored frame is gone and the windows are closed.
  expect(await runCheck()).toBe('测试已结束。')
  expect(await storedLive(page)).toBeNull()
  expect([await page.evaluate(() => part.host.status), (await inspect()).testing]).toEqual(['closed', false])
})

test('ending a test that still waits for the screens closes the windows too', async () => {
  await page.evaluate(() => {
    // Silent displays keep the delivery unconfirmed, so the stop arrives while it is still
    // running, and the check ends with the message of a replaced delivery.
    for (const display of part.host.displays) display.silent = true
    Object.assign(window, { answer: part.runOutputCheck().catch(error => error.message) })
  })
  await passTime(page, 300)
  await page.evaluate(() => void part.stopOutputTest())
  await passTime(page, 300)
  expect(await page.evaluate('answer')).toBe('本次发送已被新的投屏操作替换。')
  expect([await storedLive(page), await page.evaluate(() => part.host.status)]).toEqual([null, 'closed'])
})

test('with real content the check only counts, and never while the output is minimised', async () => {
  await page.evaluate(() => void part.screens.send({ kind: 'quick-page', title: '欢迎', text: '' }))
  await passTime(page, 300)
  expect(await runCheck()).toBe('已上屏 · 2 块屏幕')
  await page.evaluate(() => {
    part.host.status = 'minimized'
    part.host.push()
  })
  expect(await runCheck()).toBe('failed: 请先恢复投影窗口。')
  // Neither the successful check nor the refused one has replaced the real frame.
  expect(await storedLive(page)).toMatchObject({ title: '欢迎' })
  expect(await inspect()).toMatchObject({ screens: '会堂、讲台 · 投影已收起', onAir: true, canTest: false })
})

test('an unplugged display of the selection blocks the service', async () => {
  await page.evaluate(() => {
    // Both displays are selected before one goes, so the missing one is still listed by name and
    // counts as the one blocking problem.
    part.host.selection = part.host.displays.map(({ id, name }) => ({ id, name }))
    part.host.displays[1]!.connected = false
    part.host.push()
  })
  expect(await inspect()).toMatchObject({ screens: '会堂、讲台（未连接）', blocking: 1, canTest: true })
})
