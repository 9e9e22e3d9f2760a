/*
 * Plays real audio in a browser page to check when the countdown's music starts, waits and ends. A
 * test first arms a run and then syncs frames as the screens would show them; arming alone stays
 * silent. State is read from the audio element that createCountdownSound adds to the page, and
 * failures arrive in the page's reports list. Playback and file reading take time, so many
 * expectations poll until they hold.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import type { CountdownFrame } from '../../common/frames/media.ts'
import { openPart } from '../../testing/browser.ts'
import { countdownTask, type Samples, samples } from '../../testing/media.ts'
import type * as Part from '../../testing/media-part.ts'

declare const part: typeof Part
declare const sample: Samples['sample']
declare const sound: Part.CountdownSound
declare const reports: string[]

let page: Page

beforeEach(async () => {
  const opened = await openPart('testing/media-part.ts')
  page = opened.page
  await page.evaluate(samples)
  await page.evaluate(() => {
    Object.assign(window, { reports: [] })
    Object.assign(window, { sound: part.createCountdownSound(message => void reports.push(message)) })
  })
  return async () => {
    expect(opened.errors).toEqual([])
    await opened.close()
  }
})

const task = { ...countdownTask, music: 'morning' }
/**
 * Made afresh at each call, as the end lies 60 seconds after the real present. Two calls still
 * mean the same run, because the runId decides and not the end.
 */
const run = (): CountdownFrame => ({ ...task, kind: 'countdown', runId: 'run', endAt: Date.now() + 60_000 })

const arm = (frame: CountdownFrame) => page.evaluate(frame => sound.arm(frame, {}), frame)
/**
 * The added frameId has no say here: a runId goes before it when runs are compared.
 */
const sync = (frame: CountdownFrame, connected = true) =>
  page.evaluate(([frame, connected]) => sound.sync({ ...frame, frameId: 'f' }, connected), [frame, connected] as const)
const player = () =>
  page.evaluate(() => {
    const { paused, currentTime, src } = document.querySelector('audio')!
    return { plays: !paused, time: currentTime, hasFile: src !== '', enabled: sound.enabled() }
  })
const plays = async () => (await player()).plays

test('the music plays while a screen shows the countdown, and goes on where it was after a pause', async () => {
  const frame = run()
  await arm(frame)
  expect(await plays()).toBe(false)
  await sync(frame)
  await expect.poll(async () => (await player()).time).toBeGreaterThan(0.2)
  // A pause suspends the player without dropping its source or position, so the next start goes on
  // from there.
  await sync({ ...frame, pausedMs: 50_000 })
  const { plays: isPlaying, time } = await player()
  expect([isPlaying, time > 0.2]).toEqual([false, true])
  await sync({ ...frame, endAt: Date.now() + 50_000 })
  await expect.poll(async () => (await player()).time).toBeGreaterThan(time)
  // Losing the screens suspends the music but leaves the run armed, hence enabled stays true.
  await sync(frame, false)
  expect(await player()).toMatchObject({ plays: false, enabled: true })
})

test('the music begins again until the time is over', async () => {
  await arm(run())
  await sync(run())
  await expect.poll(async () => (await player()).time).toBeGreaterThan(0)
  // The wait above matters: before the file's metadata is there, duration is NaN and cannot be set
  // as a time. From about 7.8 of 8 seconds, a time below 4 means that the loop came round.
  await page.evaluate(() => {
    const music = document.querySelector('audio')!
    music.currentTime = music.duration - 0.2
  })
  await expect.poll(async () => (await player()).time).toBeLessThan(4)
  expect(await plays()).toBe(true)
})

test('the music ends with its time, with its run, and by itself when nobody asks', async () => {
  // The first frame is over and the second belongs to another run; either one stops and disarms
  // the sound, so each round arms it again.
  for (const next of [
    { ...run(), endAt: 1 },
    { ...run(), runId: 'other' },
  ]) {
    await arm(run())
    await sync(run())
    await expect.poll(plays).toBe(true)
    await sync(next)
    expect(await player()).toMatchObject({ plays: false, hasFile: false, enabled: false })
  }
  // No further sync follows, so it is the timer set on starting that stops the music after 1.5
  // seconds.
  const short = { ...run(), endAt: Date.now() + 1500 }
  await arm(short)
  await sync(short)
  await expect.poll(player).toMatchObject({ plays: false, hasFile: false, enabled: false })
})

test('a file of the task’s own plays, and one that is missing is named', async () => {
  const frame = { ...run(), music: 'file' }
  await page.evaluate(frame => {
    sound.arm(frame, { soundtrack: sample('music.mp3') })
    // Comes while the file is still being read; the sound remembers this sync and repeats it once
    // the file is there.
    sound.sync({ ...frame, frameId: 'f' }, true)
  }, frame)
  await expect.poll(plays).toBe(true)
  await arm(frame)
  await sync(frame)
  await expect.poll(() => page.evaluate(() => reports)).toEqual(['找不到倒计时音乐。请重新编辑任务并导入音乐。'])
  expect(await player()).toMatchObject({ plays: false, enabled: false })
  // A volume of 0 returns before anything is armed.
  await arm({ ...run(), volume: 0 })
  expect(await player()).toMatchObject({ enabled: false })
})

test('a start that the browser refuses is reported, unless a newer one has followed', async () => {
  const result = await page.evaluate(async frame => {
    const refusals: (() => void)[] = []
    HTMLMediaElement.prototype.play = () => new Promise((_, refuse) => refusals.push(() => refuse(new Error(''))))
    const show = (pausedMs?: number) => sound.sync({ ...frame, pausedMs, frameId: 'f' }, true)
    sound.arm(frame, {})
    show()
    // The pause makes the first start outdated. Without it the third call would find a start under
    // way and not play again.
    show(1000)
    show()
    refusals[0]!()
    // Lets the handler of the first refusal run before its effect is read.
    await Promise.resolve()
    const afterFirst = [reports.length, sound.enabled()]
    refusals[1]!()
    await new Promise(resolve => setTimeout(resolve))
    return { afterFirst, reports, enabled: sound.enabled(), starts: refusals.length }
  }, run())
  expect(result).toEqual({
    afterFirst: [0, true],
    reports: ['音乐播放失败，点击「播放音乐」重试。'],
    enabled: false,
    starts: 2,
  })
})
