/*
 * Checks how lists, pinned items and the index are read from damaged or outdated values, and where
 * one service day ends and the next begins. The two belong together because a dated position
 * counts only on its own service day. Tests about days set the clock themselves; the real one is
 * restored after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readFlowIndex, readListRecord, readShortcuts } from './flow-records.ts'
import { keepDay, lengthenDay, serviceDay } from './service-day.ts'

const song = { id: 'a', kind: 'hymn', title: 'Song', state: { songId: 'songs:1' } }

test('a stored list is read with everything that it holds but an old position, and a missing one is empty', () => {
  const list = { liveQueue: [song], liveQueueVersion: 3, documentRevision: 'first', later: true }
  const stored = { ...list, cursor: 'a', cursorDay: serviceDay() }
  expect(readListRecord(stored)).toEqual(stored)
  // Only the position goes with its day; cues, version and unknown members stay.
  expect(readListRecord({ ...stored, cursorDay: serviceDay() - 1 })).toEqual(list)
  // Written elsewhere.
  expect(readListRecord({ ...list, cursor: 'a' })).toEqual({ ...list, cursor: 'a' })
  for (const missing of [undefined, null, 'x', { liveQueue: 'x', liveQueueVersion: 'x', cursor: 1 }]) {
    expect(readListRecord(missing)).toEqual({ liveQueue: [], liveQueueVersion: 0 })
  }
})

afterEach(() => void vi.useRealTimers())

test('a service that goes on after midnight stays on its day', () => {
  // The day changes at four in the morning: 3:59 on 1 January still belongs to 31 December.
  const days = [new Date(2026, 11, 31, 19), new Date(2027, 0, 1, 3, 59), new Date(2027, 0, 1, 4)].map(time => {
    vi.setSystemTime(time)
    return serviceDay()
  })
  expect(days.map(day => day - days[0]!)).toEqual([0, 0, 1])
})

test('a service that is led at the end of its day stays on it until two hours after its last step', () => {
  const days = (
    [
      [3, 30, 'step'],
      [5, 20, 'step'],
      [6, 0, 'end'],
      [7, 10],
      [7, 30],
      [27, 50, 'step'],
      [27, 55, 'end'],
      [28, 0],
    ] as const
  ).map(([hour, minute, event]) => {
    vi.setSystemTime(new Date(2027, 0, 1, hour, minute))
    // The console is started anew each time.
    if (event) keepDay(JSON.parse(JSON.stringify(lengthenDay(event === 'step') ?? null)))
    return serviceDay()
  })
  // The step at 5:20 carries the day to 7:20, so 7:10 still belongs to it and 7:30 does not. Hours
  // 27 and 28 are 3 and 4 o'clock of the next date: there the end at 3:55 comes before the regular
  // change of day, so 4:00 begins a new one despite the step at 3:50.
  expect(days.map(day => day - days[0]!)).toEqual([0, 0, 0, 0, 1, 1, 1, 2])
})

test('a passage that an older version put into a list keeps its verses', () => {
  const cue = { id: 'a', kind: 'scripture', title: '约翰福音 3:16' }
  const verses = [{ number: 16, text: '神爱世人' }]
  const { liveQueue } = readListRecord({ liveQueue: [{ ...cue, state: { verses } }] })
  expect(liveQueue).toEqual([{ ...cue, state: { groups: [verses] } }])
})

test('what nobody could play is no cue', () => {
  const broken = [
    null,
    'a',
    { ...song, id: 1 },
    { ...song, title: undefined },
    { ...song, kind: 'toString' },
    { ...song, state: null },
    { ...song, kind: 'video' },
    { ...song, kind: 'countdown', task: {} },
  ]
  // `toString` is a name that plain objects inherit, so kinds have to be looked up among own
  // members only.
  expect(readListRecord({ liveQueue: [...broken, song] }).liveQueue).toEqual([song])
  // A passage is a valid cue, but its kind cannot be pinned.
  expect(readShortcuts([...broken, song, { ...song, kind: 'scripture' }])).toEqual([song])
  expect(readShortcuts({ 0: song, length: 1 })).toEqual([])
})

test('an index keeps the flows that can be found', () => {
  const flow = { id: 'key', name: 'Sunday' }
  expect(readFlowIndex({ flows: [flow, null, { id: 'x' }], activeId: 'key' })).toEqual({
    flows: [flow],
    activeId: 'key',
  })
  expect(readFlowIndex({ flows: [flow] })).toEqual({ flows: [flow], activeId: '' })
  expect(readFlowIndex(undefined)).toBeUndefined()
})
