/*
 * Checks both ways a load can be given up, by the time limit and by the caller, on a fake clock
 * that spares the real wait.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { loadInTime } from './timed-load.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Hangs until it is given up, as a request does. */
const hang = (signal: AbortSignal) =>
  new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))

test('a load that hangs ends after 8 seconds in a message of its own', async () => {
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it comes.
  const load = expect(loadInTime(hang)).rejects.toThrow('经文载入超时。请刷新重试。')
  await vi.advanceTimersByTimeAsync(8000)
  await load
})

test('a load that its caller gives up fails with the reason of the caller', async () => {
  const caller = new AbortController()
  const load = expect(loadInTime(hang, caller.signal)).rejects.toThrow('Closed')
  caller.abort(new Error('Closed'))
  await load
  // No timer may outlive the load, even one ended early.
  expect(vi.getTimerCount()).toBe(0)
})
