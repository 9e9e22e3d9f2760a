/*
 * Checks the pure functions of timing with a fixed present passed in, so no clock has to be
 * stopped. Frames are made from a task, and their end, wording, digits and activity are compared
 * at the limits where the answer changes, such as one second below an hour.
 */
import { expect, test } from 'vitest'
import type { CountdownTask } from '../../common/frames/media.ts'
import { countdownTask } from '../../testing/media.ts'
import { clockFace, countdownIsActive, countdownState, countdownTarget } from './timing.ts'

/**
 * Without an offset the text is read as local time, as the clock times and the words for today and
 * tomorrow need. The day must be a single digit.
 */
const at = (time: string, day = 5) => new Date(`2026-04-0${day}T${time}`).getTime()

test.each<[string, Partial<CountdownTask>, string, object]>([
  ['a second before its time', { clock: '10:10' }, '10:09:59', { endAt: at('10:10'), showHours: false }],
  ['at its very time', { clock: '10:10' }, '10:10:00', { endAt: at('10:10', 6), showHours: true }],
  ['a length', { timing: 'duration', seconds: 3599 }, '10:00', { endAt: at('10:59:59'), showHours: false }],
  ['a length of an hour', { timing: 'duration', seconds: 3600 }, '10:00', { endAt: at('11:00'), showHours: true }],
])('%s', (_, fields, now, expected) => {
  // The fields of a row come after the default timing and so replace it.
  const task = { ...countdownTask, timing: 'clock', ...fields, wallpaperName: '夜空.mp4' } as const
  const state = countdownState(task, { now: at(now) })
  expect(state).toMatchObject({ kind: 'countdown', id: 'c', revision: 'r', ...expected })
  // countdownState copies fields by name, so whatever else a task holds stays out of the frame.
  expect(Object.keys(state)).not.toContain('wallpaperName')
  expect(Object.keys(state)).not.toContain('updated')
})

test('the preview of a length stands still, that of a time of day runs to its next one', () => {
  const options = { preview: true, now: at('10:00') }
  expect(countdownState(countdownTask, options).endAt).toBeUndefined()
  expect(countdownState({ ...countdownTask, timing: 'clock' }, options).endAt).toBe(at('10:10'))
})

test.each([
  [{ timing: 'duration', seconds: 600 }, '10 分钟'],
  [{ timing: 'duration', seconds: 90 }, '1 分钟 30 秒'],
  [{ timing: 'duration', seconds: 45 }, '45 秒'],
  [{ timing: 'duration', seconds: 0 }, ''],
  [{ endAt: at('23:59') }, '今天 23:59 开始'],
  [{ endAt: at('23:59', 6) }, '明天 23:59 开始'],
  [{ endAt: at('23:30') }, '倒计时已结束'],
] as const)('%o reads “%s”', (frame, text) => {
  // The row's fields replace these defaults. An end equal to the present is already over, and
  // tomorrow is told by the date, not by the hours between.
  expect(countdownTarget({ timing: 'clock', clock: '23:59', seconds: 0, ...frame }, at('23:30'))).toBe(text)
})

test.each([
  [3909, true, '01:05:09'],
  [570, false, '09:30'],
  [400_000, true, '99:59:59'],
  [6001, false, '99:59'],
  [0, false, '00:00'],
] as const)('%i seconds, with hours: %s', (seconds, showHours, face) => {
  // 3909 is 1 × 3600 + 5 × 60 + 9. Larger amounts stop at the longest face: 400,000 at 359,999 and
  // 6001 at 5999.
  expect(clockFace(seconds, showHours)).toBe(face)
})

test('a paused countdown runs on whatever its old end says, a stopped one or a film does not', () => {
  const state = countdownState(countdownTask, { now: 0 })
  expect(countdownIsActive({ ...state, pausedMs: 5 }, 1e9)).toBe(true)
  // The end must lie after the present; an equal one is no longer active.
  expect(countdownIsActive({ ...state, endAt: 1e9 }, 1e9)).toBe(false)
  const film = { ...state, kind: 'video', mediaId: 'film', playing: true, time: 0, startedAt: 0 } as const
  expect([countdownIsActive(film, 1), countdownIsActive(undefined)]).toEqual([false, false])
})
