/*
 * Checks that groups keep their own order, not that of the slides, and that pages count from 1:
 * `c` is first found at index 1, hence page 2.
 */
import { expect, test } from 'vitest'
import { groupNavigation } from './deck-records.ts'

test('each group leads to its first page, and one without pages is left out', () => {
  const groups = ['a', 'b', 'c'].map(id => ({ id, name: `Group ${id}` }))
  const slides = [{}, { groupId: 'c' }, { groupId: 'a' }, { groupId: 'c' }]
  expect(groupNavigation({ groups, slides })).toEqual([
    { id: 'a', name: 'Group a', page: 3 },
    { id: 'c', name: 'Group c', page: 2 },
  ])
  expect(groupNavigation({ slides })).toEqual([])
})
