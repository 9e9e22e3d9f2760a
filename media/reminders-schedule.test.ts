/*
 * Checks the reminder schedule without screens, storage or timers. Each call is given its moment,
 * so results are exact to the millisecond. Tasks come from one template with a few fields changed,
 * and a small runner feeds the state from each step into the next, as repeated steps would in use.
 * The rest covers the time of day, across a clock change as well, and the reading of sizes.
 */
import { expect, test } from 'vitest'
import type { ReminderState, ReminderTask } from './records.ts'
import { advanceReminders, nextReminderTime, scaleValue } from './reminders-schedule.ts'

const createTask = (fields: Partial<ReminderTask>): ReminderTask => ({
  id: 'a',
  revision: 'r',
  title: '公交',
  text: '可以提前离开。',
  clock: '20:50',
  count: 1,
  durationSeconds: 30,
  intervalMinutes: 0,
  background: '#152b36',
  titleScale: 100,
  textScale: 100,
  enabled: true,
  completed: 0,
  dueAt: 1000,
  ...fields,
})

/**
 * Months count from 0, so 9 is October. The date is in local time, as is the schedule's own
 * reckoning.
 */
const at = (hours: number, minutes: number, seconds = 0, day = 4) => new Date(2026, 9, day, hours, minutes, seconds)

test.each([
  ['a second before', at(20, 49, 59), at(20, 50)],
  ['at that very moment', at(20, 50), at(20, 50, 0, 5)],
  ['later that day', at(23, 59), at(20, 50, 0, 5)],
])('the next time of day, asked %s', (_, now, expected) => {
  expect(new Date(nextReminderTime('20:50', now.getTime()))).toEqual(expected)
})

test('the next day has the same time of day when the clocks change', () => {
  const zone = process.env.TZ
  // Berlin goes back an hour that night, so 20:50 comes 24 hours and 50 minutes after 21:00, not
  // 23 hours and 50 minutes.
  process.env.TZ = 'Europe/Berlin'
  const next = nextReminderTime('20:50', Date.parse('2026-10-24T21:00+02:00'))
  expect(next).toBe(Date.parse('2026-10-25T20:50+01:00'))
  // Assigning undefined to an environment variable would store the text "undefined", so an unset
  // zone is deleted instead.
  if (zone === undefined) delete process.env.TZ
  else process.env.TZ = zone
})

/** Takes a step at each moment and notes what is shown from then on. */
function run(state: ReminderState, moments: number[]) {
  const shown = moments.map(now => {
    state = advanceReminders(state, now)
    const { active } = state
    return active && `${active.taskId}${active.number} until ${active.until}`
  })
  return { shown, tasks: state.tasks }
}

test('showings follow each other by their due time, each for its full length, the pause from when one ends', () => {
  const tasks = [
    createTask({ id: 'b', dueAt: 900, count: 2, intervalMinutes: 1 }),
    createTask({ id: 'c', dueAt: 900 }),
    createTask({ id: 'a', dueAt: 950, enabled: false }),
    createTask({ id: 'd', dueAt: 2000 }),
  ]
  // At 1000, b and c are both due since 900, and the smaller id goes first. The step at 31 500
  // ends b late, so its minute runs from there to 91 500, just when d ends.
  const { shown, tasks: after } = run({ tasks, active: null }, [500, 1000, 30_999, 31_500, 61_500, 91_500, 121_500])
  expect(shown).toEqual([
    null,
    'b1 until 31000',
    'b1 until 31000',
    'c1 until 61500',
    'd1 until 91500',
    'b2 until 121500',
    null,
  ])
  expect(after.map(({ enabled, completed, dueAt, revision }) => [enabled, completed, dueAt, revision])).toEqual([
    [false, 2, null, 'r'],
    [false, 1, null, 'r'],
    [false, 0, 950, 'r'],
    [false, 1, null, 'r'],
  ])
})

// With an interval of 0 the next due time equals the present moment, which already counts as due.
test('without a pause the next showing begins in the step that ends the last one', () => {
  const state = { tasks: [createTask({ count: 3 })], active: null }
  expect(run(state, [1000, 31_000, 61_000, 91_000]).shown).toEqual([
    'a1 until 31000',
    'a2 until 61000',
    'a3 until 91000',
    null,
  ])
})

test('a showing whose task was disabled or deleted ends uncounted, one that goes on leaves the state as it was', () => {
  const running = advanceReminders({ tasks: [createTask({})], active: null }, 1000)
  expect(JSON.stringify(advanceReminders(running, 2000))).toBe(JSON.stringify(running))
  const disabled = { ...running, tasks: [createTask({ enabled: false })] }
  // By 40 000 the showing is past its end at 31 000, yet `completed` stays 0 because a disabled
  // task is not counted.
  expect(advanceReminders(disabled, 40_000)).toEqual({ ...disabled, active: null })
  expect(advanceReminders({ ...running, tasks: [] }, 2000)).toEqual({ tasks: [], active: null })
})

test('sizes are read from anything', () => {
  // Zero counts as missing and gives 100, not the minimum of 50; 30 and 250 are brought to the
  // nearest limit.
  expect(['', 0, 'abc', undefined, 30, 250, '120'].map(scaleValue)).toEqual([100, 100, 100, 100, 50, 200, 120])
})
