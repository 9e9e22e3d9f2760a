/*
 * Checks in a browser page what renderCountdown puts on a stage and what it answers. The page is
 * opened anew before each test, and the teardown requires that it gathered no errors. Tests of the
 * digits stop the clock and move it by hand, so each reading follows from endAt minus the page's
 * time. A wallpaper comes from storage or from a task passed along, since the frame carries no
 * file.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import type { CountdownFrame } from '../../common/frames/media.ts'
import { openPart } from '../../testing/browser.ts'
import { countdownTask, type Samples, samples } from '../../testing/media.ts'
import type * as Part from '../../testing/media-part.ts'
import { passTime, setClock } from '../../testing/page-clock.ts'

/**
 * Lives in the page, not in the test's own process, so it can be used just inside functions handed
 * to page.evaluate.
 */
declare const part: typeof Part
declare const sample: Samples['sample']

let page: Page

beforeEach(async () => {
  const opened = await openPart('testing/media-part.ts', { html: '<div id="stage"></div>' })
  page = opened.page
  await page.evaluate(samples)
  return async () => {
    expect(opened.errors).toEqual([])
    await opened.close()
  }
})

/**
 * With the clock stopped at 60,000 this leaves 10,500 ms, which rounds up to 11 seconds.
 */
const run: CountdownFrame = { ...countdownTask, kind: 'countdown', runId: 'run', endAt: 70_500, showReminder: true }

/** From now on the clock moves only as the test says, beginning at a whole minute. */
const stopClock = () => setClock(page, 60_000)

/** Draws the frame and tells what the audience reads. */
async function render(frame: CountdownFrame | undefined, task?: object, options?: { draft?: boolean }) {
  return page.evaluate(
    async ([frame, task, options]) => {
      const stage = document.querySelector<HTMLElement>('#stage')!
      // Taken before the call: the same element afterwards means a kept scene. An empty stage
      // gives null, so a first render counts as not kept.
      const scene = stage.firstElementChild
      const isShown = await part.renderCountdown(stage, frame, task, options)
      return { isShown, isKept: stage.firstElementChild === scene }
    },
    [frame, task, options] as const,
  )
}
const digits = () => page.locator('.countdown-digits').getAttribute('aria-label')
const words = () => page.locator('#stage').innerText()

test('the digits change with the second, and at the end the message stands alone', async () => {
  await stopClock()
  expect(await render(run)).toEqual({ isShown: true, isKept: false })
  expect(await digits()).toBe('00:11')
  expect(await words()).toMatch(/^距离活动开始还剩[\d:\s]*请将手机关机或调至静音，谢谢配合。$/)
  // 10,001 ms are left, still 11 when rounded up; 20 ms more leave 9,981 and so 10.
  await passTime(page, 499)
  expect(await digits()).toBe('00:11')
  await passTime(page, 20)
  expect(await digits()).toBe('00:10')
  await passTime(page, 10_000)
  expect(await words()).toBe('活动开始')
})

test('pause, going on and stop keep the scene of a run, and another run gets its own', async () => {
  await stopClock()
  await render(run)
  // pausedMs outranks endAt, so the 3 seconds that pass next take nothing away.
  expect(await render({ ...run, pausedMs: 4000 })).toEqual({ isShown: true, isKept: true })
  await passTime(page, 3000)
  expect(await digits()).toBe('00:04')
  await render({ ...run, endAt: 67_000 })
  await passTime(page, 1000)
  expect(await digits()).toBe('00:03')
  // An end equal to the present leaves 0 seconds, which counts as over. The runId is unchanged, so
  // the scene stays.
  expect(await render({ ...run, endAt: 64_000 })).toEqual({ isShown: true, isKept: true })
  expect(await words()).toBe('活动开始')
  expect(await render({ ...run, runId: 'other' })).toEqual({ isShown: true, isKept: false })
  expect(await render(undefined)).toEqual({ isShown: false, isKept: false })
  expect(await words()).toBe('请选择倒计时任务')
})

test('a length of an hour keeps six digits to its end, and its preview stands still', async () => {
  await stopClock()
  const { endAt: _, runId: __, ...preview } = run
  await render({ ...preview, seconds: 3600 })
  await passTime(page, 2000)
  expect(await digits()).toBe('01:00:00')
  // 8,500 ms are left at 62,000, read as 9 seconds; the frame's own showHours outranks its length.
  await render({ ...run, showHours: true })
  expect(await digits()).toBe('00:00:09')
})

test('the screens read the wallpaper of their version, and none that is missing or broken holds them up', async () => {
  await page.evaluate(task => {
    const wallpaper = sample('film.mp4')
    return part.storage.write(access => {
      // The stored task has moved on to another revision, while the entry on air still has the one
      // that the frame names.
      access.put('countdowns', 'task:c', { ...task, revision: 'newer' })
      access.put('countdowns', 'on-air', { ...task, wallpaper })
    })
  }, countdownTask)
  const frame = { ...run, background: 'file' }
  const readFiles = ({ id, revision }: CountdownFrame) =>
    page.evaluate(async version => (await part.getVersion(version))?.wallpaper?.type, { id, revision })
  expect([await readFiles(frame), await readFiles({ ...frame, revision: 'gone' })]).toEqual(['video/mp4', undefined])
  const wallpaper = page.locator('.countdown-wallpaper')
  expect((await render(frame)).isShown).toBe(true)
  expect(await wallpaper.evaluate((film: HTMLVideoElement) => [film.muted, film.loop, film.autoplay])).toEqual([
    true,
    true,
    true,
  ])
  // Takes a new runId, as the same one would keep the scene together with its film.
  expect(await render({ ...frame, runId: 'b', revision: 'gone' })).toEqual({ isShown: true, isKept: false })
  expect(await wallpaper.count()).toBe(0)
  const broken = await page.evaluate(
    async frame => {
      const stage = document.querySelector<HTMLElement>('#stage')!
      // A task given here spares reading a version. Its bytes are no image, which shows in an
      // error event after the answer, hence the wait for the removal.
      return part.renderCountdown(stage, frame, { wallpaper: new Blob(['no picture'], { type: 'image/png' }) })
    },
    { ...frame, runId: 'c' },
  )
  expect(broken).toBe(true)
  await wallpaper.waitFor({ state: 'detached' })
})

test('a countdown that something else has replaced while its wallpaper was read does not count as shown', async () => {
  // Both calls start in one evaluate, so the second replaces the view while the first still awaits
  // its file.
  const answers = await page.evaluate(
    async frame => {
      const stage = document.querySelector<HTMLElement>('#stage')!
      return Promise.all([part.renderCountdown(stage, frame), part.renderCountdown(stage, { ...frame, runId: 'next' })])
    },
    { ...run, background: 'file' },
  )
  expect(answers).toEqual([false, true])
})
