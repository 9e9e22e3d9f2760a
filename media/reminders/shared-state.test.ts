/*
 * Runs update and poll in a browser page against a library whose batch writes are counted and, on
 * demand, refused with a conflict. The first test drives update through a number of refusals. The
 * second holds back the page's requests to see whether ticks pile up, and the third stores
 * hours-old reminders and reads the first state that poll hands over.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import type { ReminderState } from '../records.ts'
import type * as sharedState from './shared-state.ts'

declare const part: typeof sharedState

/** A library in which other windows are sooner with the first so many writes. */
async function openLibrary(conflicts: number) {
  let writes = 0
  const opened = await openPart('media/reminders/shared-state.ts', {
    async handle(request) {
      // Only a JSON request with the action batch counts as a write. Reads pass uncounted, so the
      // totals in the tests are attempts to store.
      if (request.headers.get('content-type') !== 'application/json') return undefined
      const { action } = await request.json()
      if (action !== 'batch') return undefined
      writes += 1
      const refusal = { error: '资料已在另一个窗口更新，请重新打开后再试。', name: 'StorageConflict' }
      return writes <= conflicts ? Response.json(refusal, { status: 409 }) : undefined
    },
  })
  const change = () =>
    opened.page.evaluate(() => {
      const active = { taskId: 'a', text: '', background: '', titleScale: 100, textScale: 100, number: 1, until: 5 }
      // Success and failure both end in a string, so one column of the table can hold either a
      // task id or an error message.
      return part
        .update(state => ({ ...state, active }))
        .then(
          state => state.active?.taskId,
          (error: Error) => error.message,
        )
    })
  return { ...opened, change, writes: () => writes }
}

// update makes four attempts. After 3 refusals the fourth is stored; after 4 the last conflict is
// thrown to the caller. Either way 4 writes are sent.
test.each([
  { conflicts: 3, answer: 'a', writes: 4 },
  { conflicts: 4, answer: '资料已在另一个窗口更新，请重新打开后再试。', writes: 4 },
])('a change is tried again after $conflicts conflicts', async ({ conflicts, answer, writes }) => {
  const library = await openLibrary(conflicts)
  expect([await library.change(), library.writes()]).toEqual([answer, writes])
  await library.close()
})

test('what changes nothing writes nothing, and a slow tick is not joined by others', async () => {
  const library = await openLibrary(0)
  const seen = await library.page.evaluate(async () => {
    let requests = 0
    const send = window.fetch
    let release = () => {}
    const held = new Promise<void>(resolve => {
      release = resolve
    })
    window.fetch = async (...request) => {
      requests += 1
      await held
      return send(...request)
    }
    const states: unknown[] = []
    part.poll(
      state => states.push(state),
      () => {},
    )
    // The first tick starts inside poll and hangs on the held request. These five events and the
    // interval's turns at 500 and 1000 ms find isRunning set and return, so one request is all
    // that goes out.
    for (let count = 0; count < 5; count += 1) window.dispatchEvent(new Event('focus'))
    await new Promise(resolve => setTimeout(resolve, 1200))
    const waiting = requests
    release()
    while (!states.length) await new Promise(resolve => setTimeout(resolve, 20))
    return { waiting, first: states[0] }
  })
  expect(seen).toEqual({ waiting: 1, first: { tasks: [], active: null } })
  // An empty record comes out of the tick as it went in, so update puts nothing.
  expect(library.writes()).toBe(0)
  await library.close()
})

test('a reminder of a former service stays off, one that a short break has held up comes', async () => {
  const { page, close } = await openLibrary(0)
  const seen = await page.evaluate(async () => {
    const hoursAgo = (hours: number) => Date.now() - hours * 3_600_000
    const look = { title: '', text: '', clock: '20:50', background: '', titleScale: 100, textScale: 100 }
    const times = { count: 2, durationSeconds: 30, intervalMinutes: 60 }
    const usual = { ...look, ...times, revision: 'r', enabled: true, completed: 0 }
    // The limit is 6 hours. The interrupted task is measured from the end of its showing, 5 hours
    // ago, not from its due time 7 hours ago, so it stays enabled with one of two showings
    // completed. At 6.1 hours a task is switched off, at 5.9 it still shows.
    const tasks = [
      { ...usual, id: 'interrupted', dueAt: hoursAgo(7) },
      { ...usual, id: 'missed', dueAt: hoursAgo(6.1) },
      { ...usual, id: 'late', dueAt: hoursAgo(5.9) },
    ]
    const active = { ...look, taskId: 'interrupted', number: 1, until: hoursAgo(5) }
    await part.update(() => ({ tasks, active }))
    // Only the first state counts: a settled promise ignores what later ticks bring. A first tick
    // that fails rejects it and so fails the test.
    const first = Promise.withResolvers<ReminderState>()
    part.poll(first.resolve, first.reject)
    const next = await first.promise
    return [next.active?.taskId, ...next.tasks.map(({ enabled, completed }) => [enabled, completed])]
  })
  expect(seen).toEqual(['late', [true, 1], [false, 0], [true, 0]])
  await close()
})
