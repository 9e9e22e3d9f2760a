/*
 * Checks how ranges are read from a record, compared, and turned into groups of verses.
 */
import { expect, test } from 'vitest'
import type { Verse } from '../common/frames/scripture.ts'
import { groupsFor, rangesOf, sameRanges } from './ranges.ts'

test('a record with one unusable range has no passages', () => {
  expect(rangesOf({ ranges: [{ from: 2, to: 4 }] })).toEqual([{ from: 2, to: 4 }])
  expect(rangesOf({ from: 7, to: 7 })).toEqual([{ from: 7, to: 7 }])
  // In turn: reversed, not a whole number, without an end, and no range at all. Each also drops
  // the good range beside it.
  for (const bad of [{ from: 3, to: 2 }, { from: 1.5, to: 2 }, { from: 1 }, null]) {
    expect(rangesOf({ ranges: [{ from: 2, to: 4 }, bad as never] })).toEqual([])
  }
  expect(rangesOf(undefined)).toEqual([])
})

test('ranges are equal only in the same order, and give one group of verses each', () => {
  const [first, second] = [
    { from: 0, to: 1 },
    { from: 2, to: 2 },
  ]
  expect(sameRanges([first, second], [{ ...first }, { ...second }])).toBe(true)
  expect(sameRanges([first, second], [second, first])).toBe(false)
  expect(sameRanges([first], [first, second])).toBe(false)
  const verses = ['a', 'b', 'c'].map(text => ({ text }) as Verse)
  // Groups follow the order of the ranges, not of the text: one verse for 2 to 2, then two for 0
  // to 1. Position 9 lies past the three verses, so its group is empty and left out.
  expect(groupsFor([second, first, { from: 9, to: 9 }], verses).map(group => group.length)).toEqual([1, 2])
})
