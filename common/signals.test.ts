/*
 * Each test reads fields of a `followed` record inside `drawn`, `computed` or `whenChanged`,
 * writes to them and compares the recorded values in order. A write marks a drawing as outdated at
 * once but draws later, so the tests wait with `nextTurn` or force it with `drawNow`. Followers of
 * `whenChanged` act within the write itself. The signals module keeps one queue for all tests
 * here, so a drawing that is not ended stays set up during the later ones.
 */
import { expect, test } from 'vitest'
import { change, computed, drawAfter, drawNow, drawn, followed, whenChanged } from './signals.ts'

/**
 * A timer like the one of `askToDraw`: a drawing that was asked for earlier has run when this
 * resolves.
 */
const nextTurn = () => new Promise(resolve => setTimeout(resolve))

test('a drawing follows what it has read last, once for all changes of a turn', async () => {
  const state = followed({ tab: 'queue', count: 1, other: 1 })
  const seen: string[] = []
  const end = drawn(() => void seen.push(state.tab === 'queue' ? `queue ${state.count}` : state.tab))
  state.count = 2
  state.count = 3
  state.other = 2
  expect(seen).toEqual(['queue 1'])
  await nextTurn()
  expect(seen).toEqual(['queue 1', 'queue 3'])

  state.tab = 'add'
  drawNow()
  // The drawing has just run with `add` and did not read `count`, so it no longer follows it.
  state.count = 4
  await nextTurn()
  expect(seen).toEqual(['queue 1', 'queue 3', 'add'])

  state.tab = 'queue'
  // The drawing is already marked and its timer set; `end` also takes it out of `outdated`.
  end()
  await nextTurn()
  expect(seen).toHaveLength(3)
})

test('drawings run in the order of their set-up, whatever changed first', async () => {
  const state = followed({ first: 0, second: 0 })
  const order: string[] = []
  drawn(() => void order.push(`a${state.first}`))
  drawn(() => void order.push(`b${state.second}`))
  state.second = 1
  state.first = 1
  await nextTurn()
  expect(order).toEqual(['a0', 'b0', 'a1', 'b1'])
})

test('drawings wait for what is more urgent, but not for what another has replaced', async () => {
  const state = followed({ count: 0 })
  const seen: number[] = []
  drawn(() => void seen.push(state.count))
  state.count = 1
  const first = Promise.withResolvers<void>()
  const second = Promise.withResolvers<void>()
  drawAfter(first.promise)
  drawAfter(second.promise)
  first.resolve()
  await nextTurn()
  await nextTurn()
  expect(seen).toEqual([0])
  second.resolve()
  // This timer is set before the promise's callback asks for a drawing, so the drawing comes in
  // the turn after it.
  await nextTurn()
  await nextTurn()
  expect(seen).toEqual([0, 1])
})

test('fields that change together are never seen apart, and what follows acts at once', () => {
  const state = followed<{ from: number; to: number; note?: string }>({ from: 1, to: 2, note: undefined })
  const lengths: number[] = []
  const end = whenChanged(
    () => state.to - state.from,
    length => {
      lengths.push(length)
      state.note = `${length}`
    },
  )
  // 6 - 5 is 1 as before. Written one by one, the fields would pass through 2 - 5 = -3.
  change(state, { from: 5, to: 6 })
  expect(lengths).toEqual([])
  change(state, { from: 1, to: 9 })
  expect(state.note).toBe('8')
  end()
  state.to = 20
  expect(lengths).toEqual([8])
})

test('who follows a change may draw at once, and sees the next change too', () => {
  const state = followed({ tab: 'queue', results: 0 })
  const seen: string[] = []
  whenChanged(
    () => state.tab,
    tab => {
      drawNow()
      seen.push(`shown ${tab}`)
      state.results = 3
    },
  )
  whenChanged(
    () => state.results,
    results => seen.push(`${results} found`),
  )
  drawn(() => void seen.push(`${state.tab} ${state.results}`))
  state.tab = 'add'
  drawNow()
  // The write to `results` happens while `act` is running, so its follower waits in `acts` until
  // `shown add` is noted.
  expect(seen).toEqual(['queue 0', 'add 0', 'shown add', '3 found', 'add 3'])
})

test('what several drawings ask for is worked out once', () => {
  const state = followed({ items: [1, 2] })
  let runs = 0
  const sum = computed(() => {
    runs += 1
    return state.items.reduce((one, other) => one + other, 0)
  })
  const seen: number[] = []
  drawn(() => void seen.push(sum()))
  drawn(() => void seen.push(sum()))
  // A new array, since a `push` into the old one would tell nobody.
  state.items = [...state.items, 3]
  drawNow()
  expect([seen, runs]).toEqual([[3, 3, 6, 6], 2])
})

test('a drawing that fails once draws again, and leaves the others alone', async () => {
  const errors: unknown[] = []
  const listeners = process.listeners('uncaughtException')
  // `apart` throws the error again outside of any caller. The listeners of the test runner would
  // count it as a failure, so they step aside until `finally`.
  process.removeAllListeners('uncaughtException')
  process.on('uncaughtException', error => errors.push(error))
  try {
    const state = followed({ count: 0 })
    const seen: number[] = []
    drawn(() => {
      if (state.count === 1) throw new Error('no picture')
      seen.push(state.count)
    })
    drawn(() => void seen.push(state.count))
    state.count = 1
    await nextTurn()
    state.count = 2
    await nextTurn()
    expect(seen).toEqual([0, 0, 1, 2, 2])
    expect(errors).toEqual([new Error('no picture')])
  } finally {
    process.removeAllListeners('uncaughtException')
    for (const listener of listeners) process.on('uncaughtException', listener)
  }
})
