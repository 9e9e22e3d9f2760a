/*
 * Checks what counts as proof that a screen shows a frame, and which displays are meant to show
 * one. The first two tests hand in their own records; the last replaces the receipts in the shared
 * `outputState`. Ages count back from a fixed `now`, so the limit is tested to the millisecond.
 */
import { expect, test } from 'vitest'
import { dropExpiredReceipts, frameReceiptCount, intendedTargets, type ScreenRecords } from './receipts.ts'
import { outputState, type Receipt } from './state.ts'

const now = 100_000
const receipt = (frameId: string | null, age = 0): Receipt => ({
  frameId,
  seen: now - age,
  fullscreen: true,
  width: 1920,
  height: 1080,
  textHeight: 1,
})

test('only a fresh answer of the window that the host shows on a target counts', () => {
  const records: ScreenRecords = {
    desktopState: {
      selection: null,
      targetIds: [1, 2, 3, 4],
      visible: [
        { id: 1, receiptId: 'a' },
        { id: 2, receiptId: 'b' },
        { id: 3, receiptId: 'c' },
      ],
    },
    projectorReceipts: new Map([
      ['a', receipt('frame', 5999)],
      ['b', receipt('frame', 6000)],
      ['c', receipt('older')],
      ['closed window of display 4', receipt('frame')],
    ]),
  }
  // Only display 1 counts. The answer of 2 is exactly 6000 ms old and the comparison is strict, 3
  // reports another frame, and 4 has no visible window through which its receipt could be found.
  expect(frameReceiptCount('frame', [1, 2, 3, 4], records, now)).toBe(1)
  expect(frameReceiptCount(undefined, [1, 2, 3, 4], records, now)).toBe(0)
})

test('a selected display stays a target while it is unplugged', () => {
  const selection = [
    { id: 5, name: '会堂' },
    { id: 9, name: '讲台' },
  ]
  expect(intendedTargets({ desktopState: { selection, targetIds: [5], visible: [] } })).toEqual([5, 9])
  expect(intendedTargets({ desktopState: { selection: null, targetIds: [5], visible: [] } })).toEqual([5])
})

test('receipts expire after six seconds', () => {
  outputState.projectorReceipts = new Map([
    ['fresh', receipt('frame', 5999)],
    ['old', receipt('frame', 6000)],
  ])
  dropExpiredReceipts(now)
  expect([...outputState.projectorReceipts.keys()]).toEqual(['fresh'])
})
