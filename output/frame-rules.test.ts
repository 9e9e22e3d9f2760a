/*
 * Feeds both frame rules one live slide, whose media started at 500, and a delivery time of 900. A
 * start of 500 in the result therefore means that the media plays on, and 900 that it starts anew.
 * The time is passed in as a number, so no result depends on the real clock.
 */
import { expect, test } from 'vitest'
import type { LiveState } from '../common/frames/live-state.ts'
import type { PresentationState } from '../common/frames/presentation.ts'
import { startingNow, withSlideMedia } from './frame-rules.ts'

/**
 * No step is given, which counts as step 1. So `step: 1` below is the same step again, and `step:
 * 2` another one of the page.
 */
const slide: PresentationState = { kind: 'presentation', deckId: 'd', revision: 'r', title: '', page: 2, pages: 9 }
const playing = { mediaIndex: 0, mediaTriggered: true, mediaPlaying: true, mediaTime: 12, mediaStartedAt: 500 }
const live: LiveState = { ...slide, ...playing, frameId: 'f' }

test.each<[string, Partial<PresentationState>, object]>([
  ['another step of the page keeps the position', { step: 2 }, playing],
  ['another page starts anew', { page: 3 }, { mediaPlaying: true, mediaTime: 0, mediaStartedAt: 900 }],
  ['the same step again starts anew', { step: 1 }, { mediaPlaying: true, mediaTime: 0, mediaStartedAt: 900 }],
  ['another medium starts anew', { step: 2, mediaIndex: 1 }, { mediaIndex: 1, mediaTime: 0, mediaStartedAt: 900 }],
  [
    'a state with its own clock stays',
    { step: 2, mediaStartedAt: 7, mediaTime: 3 },
    { mediaStartedAt: 7, mediaTime: 3 },
  ],
])('slide media: %s', (_, change, expected) => {
  expect(withSlideMedia({ ...slide, ...change }, live, 900)).toMatchObject(expected)
})

test('slide media start when they are delivered, unless the page only moves on; a film waits for its screens', () => {
  const startedAt = (frame: ReturnType<typeof startingNow>) =>
    frame.kind === 'video' ? frame.startedAt : frame.kind === 'presentation' ? frame.mediaStartedAt : undefined
  const video = { kind: 'video', mediaId: 'v', title: '', startedAt: 1 } as const
  // The old start time 1 is dropped for a playing film and kept for a paused one.
  expect(startedAt(startingNow({ ...video, playing: true }, live, 900))).toBeUndefined()
  expect(startedAt(startingNow({ ...video, playing: false }, live, 900))).toBe(1)
  expect(startedAt(startingNow({ ...slide, ...playing, page: 3 }, live, 900))).toBe(900)
  expect(startedAt(startingNow({ ...slide, ...playing, step: 2 }, live, 900))).toBe(500)
})
