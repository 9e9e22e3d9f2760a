// Films, reminders and countdowns on the screens of the whole program.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type ConsoleParts, openExposed } from '../testing/console-parts.ts'
import { countdownTask, type Samples, samples } from '../testing/media.ts'
import { type Program, startProgram } from '../testing/program.ts'

/**
 * Exists in the console page, not in the test process. Callbacks given to `page.evaluate` run over
 * there, so they can use this name but no variable of the test; such values must be passed as
 * arguments.
 */
declare const parts: ConsoleParts
declare const sample: Samples['sample']

/**
 * One program and one console page serve all tests, and what they store stays: the film that the
 * first test writes is sent again by the second and third.
 */
let program: Program
let page: Page

/** The booth's own display, two for the hall, and one for whoever speaks. */
beforeAll(async () => {
  program = await startProgram({
    screens:
      '{0,0 1440x950 label=Booth}{1440,0 1280x720 label=Hall}{2720,0 1280x720 label=Side}{4000,0 1280x720 label=Stage}',
    outputs: { Hall: 'audience', Side: 'audience', Stage: 'stage' },
    exposed: true,
  })
  page = await openExposed(program)
  await page.evaluate(samples)
})
afterAll(() => program.close())

/** Other work on the machine may slow the windows down. */
const soon = { timeout: 15_000 }

/**
 * `value` is pasted in as source and evaluated in the page, so it may be JSON or an expression
 * such as `sample('film.mp4')`. `space` and `key` stand between single quotes and must not contain
 * one.
 */
const storeValue = (space: string, key: string, value: string) =>
  page.evaluate(`import('/storage.js').then(({ storage }) =>
    storage.write(access => access.put('${space}', '${key}', ${value})))`)

/**
 * Loops the film so that it is still playing when later checks look at it. The answer of the
 * console comes back to the test.
 */
const send = (mediaId: string) =>
  page.evaluate(
    mediaId => parts.screens.send({ kind: 'video', mediaId, title: '见证', playing: true, loop: true, time: 0 }),
    mediaId,
  )

test('a film starts with its first word on every screen, in step, and one without a picture is refused', async () => {
  await storeValue('mediaFiles', 'film', "sample('film.mp4')")
  await storeValue('mediaFiles', 'phone', "sample('phone.mp4')")
  await page.evaluate(() => window.projectionWindowControl.show())
  const [hall, side] = await program.outputs(3)
  for (const output of [hall!, side!]) {
    await output.evaluate(() => {
      const starts: number[] = []
      const note = ({ target }: Event) => starts.push((target as HTMLVideoElement).currentTime)
      // `play` does not bubble, so only the capture phase lets the document see it. Listening
      // begins before the film is sent, or its first start could be missed.
      document.addEventListener('play', note, { capture: true })
      Object.assign(window, { starts })
    })
  }
  // The first film of all waits for the players themselves.
  await send('film')
  // `starts[0]` is undefined until a film plays, which keeps the poll waiting. Later starts are
  // appended and cannot hide a late first one.
  for (const output of [hall!, side!]) await expect.poll(() => output.evaluate('starts[0]'), soon).toBeLessThan(0.1)
  expect(await send('film')).toMatchObject({ confirmed: 3, expected: 3 })
  const positions = () =>
    Promise.all([hall!, side!].map(output => output.evaluate(() => document.querySelector('video')!.currentTime)))
  const distance = async () => {
    const [first = 0, second = 0] = await positions()
    const apart = Math.abs(first - second)
    // The film loops, so the distance is measured around a loop of 4 seconds: 3.9 and 0.1 are 3.8
    // apart on the line, but 0.2 around the end.
    return Math.min(apart, 4 - apart)
  }
  await expect.poll(distance, soon).toBeLessThan(0.3)
  expect(await send('phone')).toMatchObject({ missing: expect.arrayContaining([expect.stringContaining('Hall')]) })
})

test('the console previews the film on the screens in silence', async () => {
  await send('film')
  await page.evaluate(() => {
    const workspace = parts.consoleState.mediaWorkspace!
    // Replaces the workspace's own answers, so the film counts as current and selected without a
    // click in the library. The page is not reloaded, so this holds for the later tests too.
    workspace.current = () => ({ kind: 'video', mediaId: 'film', title: '见证' })
    workspace.selection = () => ({ type: 'video', item: { id: 'film', title: '见证' } })
  })
  await page.click('#mode-media')
  const preview = () =>
    page.evaluate(() => {
      const video = document.querySelector<HTMLVideoElement>('#preview video')
      // Without a video both values are undefined, so the poll goes on until one exists that is
      // playing and muted.
      return [video?.paused, video?.muted]
    })
  await expect.poll(preview, soon).toEqual([false, true])
})

test('a reminder covers the audience screens alone, once for all, and lets the film beneath play on', async () => {
  await send('film')
  const task = { id: 'a', title: '公交', text: '可以提前离开。', clock: '20:50', count: 1, durationSeconds: 4 }
  // The schedule starts a task by `dueAt`, not by `clock`: with the present moment there, the
  // reminder is due at once whatever the time of day.
  const state = {
    tasks: [{ ...task, intervalMinutes: 0, enabled: true, completed: 0, dueAt: Date.now() }],
    active: null,
  }
  await storeValue('reminders', 'state', JSON.stringify(state))
  const [hall, side, stage] = await program.outputs(3)
  const overlay = '.reminder-overlay'
  for (const output of [hall!, side!]) await output.getByText('可以提前离开。').waitFor(soon)
  // Checked only after both audience screens show the text, so that a reminder still on its way
  // does not pass for one that stays off the stage.
  expect(await stage!.locator(overlay).count()).toBe(0)
  // The point is the middle of a 1280x720 screen. Finding the video's surroundings there, while
  // the reminder is up, shows that the overlay does not catch the pointer.
  const beneath = await hall!.evaluate(() => {
    const video = document.querySelector('video')!
    return { paused: video.paused, isReached: video.parentElement?.contains(document.elementFromPoint(640, 360)) }
  })
  expect(beneath).toEqual({ paused: false, isReached: true })
  for (const output of [hall!, side!]) await output.locator(overlay).waitFor({ ...soon, state: 'hidden' })
  const stored = () => page.evaluate("import('/storage.js').then(({ storage }) => storage.get('reminders', 'state'))")
  // A count of 1 across several windows shows that the showing was counted once; reaching `count`
  // also disables the task.
  await expect.poll(stored, soon).toMatchObject({ tasks: [{ completed: 1, enabled: false }], active: null })
})

test('a countdown changes its digits on every screen at once, and keeps its picture when its task is deleted', async () => {
  const task = JSON.stringify({ ...countdownTask, background: 'file' })
  // Spreads the JSON into an object literal, because the wallpaper is made in the page and cannot
  // be written as JSON.
  await storeValue('countdowns', 'task:c', `{ ...${task}, wallpaper: sample('film.mp4') }`)
  await page.click('#mode-countdown')
  await page.click('#push')
  const [hall, side] = await program.outputs(3)
  const digits = (output: Page) => output.locator('.countdown-digits').getAttribute('aria-label')
  await expect.poll(() => digits(hall!), soon).toMatch(/^09:/)
  // The two screens are read one after the other, and a second may pass in between, so a single
  // mismatch is retried.
  await expect.poll(async () => (await digits(hall!)) === (await digits(side!)), soon).toBe(true)
  // A second click, such as a double one's, must not reach the button that ends it.
  await page.locator('#countdown-stop').waitFor()
  await page.mouse.down()
  await page.mouse.up()

  await page.click('#countdown-delete')
  await page.locator('#countdown-delete-dialog').getByRole('button', { name: '删除' }).click()
  await page.getByText('还没有倒计时任务').waitFor(soon)
  // A fresh page has nothing left over from before the deletion, so the picture it shows must
  // still be available without the task.
  await side!.reload()
  await side!.locator('.countdown-wallpaper').waitFor(soon)
  expect(await digits(side!)).toMatch(/^09:/)
})

test('the page that the host lays over a slide show brings the reminder too', async () => {
  const [, , stage] = await program.outputs(3)
  const task = { id: 'b', title: '停车场', text: '请及时取车。', clock: '20:50', count: 1, durationSeconds: 60 }
  const state = {
    tasks: [{ ...task, intervalMinutes: 0, enabled: true, completed: 0, dueAt: Date.now() }],
    active: null,
  }
  await storeValue('reminders', 'state', JSON.stringify(state))
  // Leads the stage's window away from its usual page, which suits the last test only. The showing
  // lasts 60 seconds, leaving time for the new page to load.
  await stage!.goto(new URL('/reminder.html', stage!.url()).href)
  await stage!.getByText('请及时取车。').waitFor(soon)
})
