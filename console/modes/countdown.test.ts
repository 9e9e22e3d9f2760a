import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { eachOutput, passTime, storedLive } from '../../testing/output-page.ts'
import type * as Part from '../../testing/output-part.ts'

declare const part: typeof Part

let page: Page
eachOutput(opened => {
  page = opened
})

async function push(): Promise<void> {
  await page.click('#push')
  await passTime(page, 300)
}

test('a countdown on air is paused, goes on and ends, always as the same run', async () => {
  await page.evaluate(() => {
    const task = { id: 'c', revision: 'r', title: '会前', timing: 'duration' } as const
    part.shell.mode = 'countdown'
    Object.assign(part.shell, { countdownWorkspace: { current: () => task, isEmpty: () => false } })
    part.renderPreview()
  })
  await push()
  const { runId } = await storedLive(page)
  await page.evaluate(() => {
    const { live } = part.outputState
    if (live?.kind === 'countdown') part.screens.publish({ ...live, endAt: Date.now() + 90_000 })
  })
  await page.click('#countdown-pause')
  expect((await storedLive(page)).pausedMs).toBeGreaterThan(89_000)
  expect(await page.locator('#preview-page').innerText()).toBe('倒计时已暂停')
  await push()
  expect(await storedLive(page)).toMatchObject({ runId, pausedMs: expect.any(Number) })
  await page.click('#countdown-pause')
  await page.click('#countdown-stop')
  const ended = await storedLive(page)
  expect([ended.runId, ended.pausedMs]).toEqual([runId, undefined])
  expect(await page.locator('#countdown-controls').isVisible()).toBe(false)
  await push()
  expect((await storedLive(page)).runId).not.toBe(runId)
})
