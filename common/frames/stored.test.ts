/*
 * Checks that a scripture frame loses its kind when written and gets it back when read, alone or
 * under a black frame.
 */
import { expect, test } from 'vitest'
import { makeVerses } from '../../testing/stage.ts'
import type { LiveState } from './live-state.ts'
import { readFrame, writtenFrame } from './stored.ts'

const verses = makeVerses(1, 2)
const passage: LiveState = { kind: 'scripture', frameId: 'a', groups: [verses] }

test('a stored frame gets its kind when it is read, also under a black one', () => {
  // The single `verses` list of the older form comes back as the one entry of `groups`.
  expect(readFrame({ frameId: 'a', verses })).toEqual(passage)
  expect(readFrame({ frameId: 'a', kind: 'hymn' })).toEqual({ frameId: 'a', kind: 'hymn' })
  const black: LiveState = { kind: 'black', frameId: 'b', covered: passage }
  const written = JSON.parse(JSON.stringify(writtenFrame(black)))
  expect(written).toEqual({ kind: 'black', frameId: 'b', covered: { frameId: 'a', groups: [verses] } })
  expect(readFrame(written)).toEqual(black)
})
