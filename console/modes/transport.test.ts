/*
 * Checks how video commands and a countdown's pause and resume compute the next state, inside a
 * browser page that is opened once and shared by the tests. Arguments and results cross into the
 * page as copies, and a fixed `now` keeps the expected times independent of the clock.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type { VideoFrame } from '../../common/frames/media.ts'
import { openPart } from '../../testing/browser.ts'
import { countdownTask } from '../../testing/media.ts'
import type * as Part from '../../testing/output-part.ts'
import type { VideoCommand } from './media.ts'

/**
 * Only a type here: the callbacks given to evaluate find the value in the page, so everything else
 * they need must be passed as an argument.
 */
declare const part: typeof Part

let page: Page
beforeAll(async () => {
  page = (await openPart('testing/output-part.ts')).page
})

const item: VideoFrame = { kind: 'video', mediaId: 'v', title: '见证' }
const now = 60_000
/** Plays since ten seconds. */
const running: VideoFrame = { ...item, playing: true, time: 0, startedAt: now - 10_000 }

test.each<[string, VideoFrame, VideoCommand, number | boolean | undefined, Partial<VideoFrame>]>([
  ['seeking past the end stops there', running, 'seek', 99, { time: 30, playing: true }],
  ['seeking before the start', running, 'seek', -5, { time: 0, playing: true }],
  ['a pause keeps the position', running, 'toggle', undefined, { time: 10, playing: false }],
  ['an ended video starts again', { ...running, startedAt: 1 }, 'toggle', undefined, { time: 0, playing: true }],
  ['looping plays on', running, 'loop', true, { time: 10, playing: true, loop: true }],
])('video: %s', async (_, ...command) => {
  const [reference, action, value, expected] = command
  // The 30 is the length in seconds, which is why seeking to 99 ends at 30.
  const next = await page.evaluate(
    ([reference, item, now, action, value]) => part.nextVideoState(reference, item, 30, now, action, value),
    [reference, item, now, action, value] as const,
  )
  expect(next).toMatchObject({ ...expected, startedAt: now })
})

test('a paused countdown goes on with what was left, as the same run', async () => {
  const live = { ...countdownTask, kind: 'countdown', frameId: 'f' } as const
  const [paused, resumed] = await page.evaluate(
    ([live, now]) => {
      const paused = part.pausedCountdown({ ...live, endAt: now + 90_000 }, now)
      // Resuming 10 seconds later with 90 seconds left ends at now + 100 seconds. The new frameId
      // must not replace the runId.
      return [paused, part.resumedCountdown({ ...paused, frameId: 'g' }, now + 10_000)] as const
    },
    [live, now] as const,
  )
  expect(paused).toMatchObject({ runId: 'f', pausedMs: 90_000 })
  expect(resumed).toMatchObject({ runId: 'f', endAt: now + 100_000 })
  // toMatchObject ignores extra properties, so a leftover pausedMs needs its own check.
  expect(resumed).not.toHaveProperty('pausedMs')
})
