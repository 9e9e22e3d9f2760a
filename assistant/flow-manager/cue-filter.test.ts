/*
 * Checks which positions in a list of four cues `filterCues` answers for a typed text and a kind.
 */
import { expect, test } from 'vitest'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { hymnCue, mediaCue, pageCue } from '../../testing/flows.ts'
import { filterCues } from './cue-filter.ts'

const deck: DeckDetails = { kind: 'presentation', deckId: 'deck', title: 'Living Water 7', page: 1, pages: 9 }
/**
 * Digits also stand in the titles 诗篇 3 and 第 13 首, so '3' finding just index 2 proves that a
 * number means a position.
 */
const cues = [
  hymnCue('a', '诗篇 3'),
  mediaCue('b', 'video', 'Ｒｉｖｅｒ film'),
  pageCue(deck, 3, { title: '人若渴了' }),
  hymnCue('d', '第 13 首'),
]

test.each([
  ['3', '', [2]],
  ['#3', '', [2]],
  ['第 3 项', '', [2]],
  ['３', '', [2]],
  ['03項', '', [2]],
  ['5', '', []],
  ['RIVER', '', [1]],
  ['living water', '', [2]],
  ['诗篇3', '', [0]],
  ['', 'hymn', [0, 3]],
  ['3', 'hymn', []],
  [' ', '', [0, 1, 2, 3]],
])('%s among %s', (search, kind, found) => {
  expect(filterCues(cues, { search, kind })).toEqual(found)
})
