/*
 * Plays a countdown through the console's own buttons and compares the live state that storedLive
 * reads back with what went before. Each test gets a page in countdown mode with a stub workspace
 * that only knows its current task; replacing that stub stands for a saved correction. Runs are
 * told apart by runId and their timing by endAt and pausedMs. The page's clock is moved by hand,
 * so minutes of a countdown or a midnight pass without waiting for them.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { CountdownTask } from '../../common/frames/media.ts'
import { countdownTask } from '../../testing/media.ts'
import { eachOutput, storedLive } from '../../testing/output-page.ts'
import type * as Part from '../../testing/output-part.ts'
import { passTime, setTime } from '../../testing/page-clock.ts'

declare const part: typeof Part

let page: Page
eachOutput(async opened => {
  page = opened
  await page.evaluate(task => {
    part.consoleState.mode = 'countdown'
    // Object.assign takes a workspace with nothing but current(), which a typed assignment would
    // refuse.
    Object.assign(part.consoleState, { countdownWorkspace: { current: () => task } })
    part.drawNow()
  }, countdownTask)
})

async function push(): Promise<void> {
  await page.click('#push')
  await passTime(page, 300)
}

test('a countdown on air is paused, goes on and ends, always as the same run', async () => {
  await push()
  const { runId } = await storedLive(page)
  await page.evaluate(() => {
    const { sent } = part.outputState
    // Gives the run a known end: paused a moment later, it has just under 90 000 ms left, hence
    // the bound of 89 000 below.
    if (sent?.kind === 'countdown') part.screens.publish({ ...sent, endAt: Date.now() + 90_000 })
  })
  await page.click('#countdown-pause')
  expect((await storedLive(page)).pausedMs).toBeGreaterThan(89_000)
  await expect.poll(() => page.locator('#preview-page').innerText()).toBe('倒计时已暂停')
  // The task is unchanged, so nextFrame hands back the live run itself, and the push keeps both
  // its id and its pause.
  await push()
  expect(await storedLive(page)).toMatchObject({ runId, pausedMs: expect.any(Number) })
  // Goes on again first, so that the stop meets a running countdown; both steps keep the id and
  // drop pausedMs.
  await page.click('#countdown-pause')
  await page.click('#countdown-stop')
  const ended = await storedLive(page)
  expect([ended.runId, ended.pausedMs]).toEqual([runId, undefined])
  await expect.poll(() => page.locator('#countdown-controls').isVisible()).toBe(false)
  // The run is over by now, so the same task begins anew and gets another id.
  await push()
  expect((await storedLive(page)).runId).not.toBe(runId)
})

/** The operator has saved the task again. */
const correct = (changes: Partial<CountdownTask>) =>
  page.evaluate(task => Object.assign(part.consoleState, { countdownWorkspace: { current: () => task } }), {
    ...countdownTask,
    revision: 'corrected',
    volume: 20,
    ...changes,
  } as CountdownTask<never>)

const toBlack = () => page.click('#blackout')
const toPause = () => page.click('#countdown-pause')
// Each row has a name, the correction, the digits expected before the second push, and what is
// done to the run first. Of 600 seconds 30 have gone, so a run that goes on shows nine minutes and
// some seconds, while a new length of 300 shows its full 05:00.
test.each<[string, Partial<CountdownTask>, RegExp, (() => Promise<void>)?]>([
  ['that runs goes on', {}, /^09:/],
  ['that is paused stays where it is', {}, /^09:/, toPause],
  ['under black goes on', {}, /^09:/, toBlack],
  ['of another length begins anew', { seconds: 300 }, /^05:00$/],
])('a corrected countdown %s, and the preview says so before', async (_, changes, left, act) => {
  await push()
  await passTime(page, 30_000)
  await act?.()
  const before = await storedLive(page)
  // Under black the countdown lies in covered; otherwise the live state is the countdown itself.
  const { endAt, pausedMs, runId } = before.covered ?? before
  await correct(changes)
  const digits = () => page.locator('#preview .countdown-digits').getAttribute('aria-label')
  await expect.poll(digits).toMatch(left)
  await push()
  const { endAt: newEnd, ...live } = await storedLive(page)
  expect(live).toMatchObject({ kind: 'countdown', revision: 'corrected', volume: 20 })
  // A corrected version gets a new id even where its time goes on, so only the end can show that
  // the run was continued.
  expect(live.runId).not.toBe(runId)
  // Without a new length the end must be the very same number, also for the paused run, whose
  // frame keeps its old endAt beside pausedMs.
  expect([newEnd === endAt, live.pausedMs]).toEqual([!changes.seconds, pausedMs])
})

test('after the end of a session its countdown begins anew', async () => {
  await push()
  await passTime(page, 25_000)
  await page.click('#end-scene')
  await page.click('#end-scene-dialog button[value="end"]')
  await passTime(page, 1500)
  const digits = () => page.locator('#preview .countdown-digits').getAttribute('aria-label')
  // More than 26 seconds have passed since the push, so a preview that still followed the old run
  // could not show the full length.
  await expect.poll(digits).toBe('10:00')
  const pushedAt = await page.evaluate(() => Date.now())
  await push()
  expect((await storedLive(page)).endAt).toBeGreaterThanOrEqual(pushedAt + 600_000)
})

test('a length is counted from the push that reaches the screens, however often it was tried before', async () => {
  const setSilent = (silent: boolean) =>
    page.evaluate(silent => {
      // Displays that stay silent leave the push unconfirmed, which brings up the retry button.
      for (const display of part.host.displays) display.silent = silent
    }, silent)
  await setSilent(true)
  await push()
  await passTime(page, 60_000)
  await page.locator('#push-retry').waitFor()
  await setSilent(false)
  const pushedAt = await page.evaluate(() => Date.now())
  await page.click('#push-retry')
  await passTime(page, 300)
  const { endAt } = await storedLive(page)
  // Counted from the first push, a minute earlier, the end would lie only about 540 000 ms ahead.
  expect(endAt - pushedAt).toBeGreaterThanOrEqual(600_000)
  // A push of the version already on the screens must not start its length over.
  await push()
  expect((await storedLive(page)).endAt).toBe(endAt)
})

test('at midnight the preview of a time of day says “today”', async () => {
  // Hour 47 of today is 23:59:30 tomorrow, so the clock is set forward whatever the time of the
  // test; 31 seconds later it is one second past midnight.
  await setTime(page, new Date().setHours(47, 59, 30, 0))
  await page.evaluate(
    task => {
      Object.assign(part.consoleState, { countdownWorkspace: { current: () => task } })
      part.drawNow()
    },
    { ...countdownTask, timing: 'clock', clock: '00:30' } as const,
  )
  expect(await page.locator('#preview-page').innerText()).toBe('明天 00:30 开始')
  await passTime(page, 31_000)
  await expect.poll(() => page.locator('#preview-page').innerText()).toBe('今天 00:30 开始')
})
