/*
 * Plays one or more display layouts through `followDisplays` and `renumber` and checks under which
 * number each chosen display is found at the end. A case gives the saved selection, the roles by
 * display number, the layouts in order and the expected numbers. One updater serves all layouts of
 * a case, and each layout meets the choice as the earlier ones left it, so their order counts.
 */
import { expect, test } from 'vitest'
import { fakeDisplay } from '../testing/fake-shell.ts'
import type { DisplayChoice, DisplayRoles } from './displays.ts'
import { followDisplays, renumber } from './known-displays.ts'
import type { Display } from './shell/api.ts'

const booth = fakeDisplay(1, 'Booth', 0)
/**
 * Displays made here share a name, so number, position and `more` are what tells them apart.
 */
const tv = (id: number, x: number, more: Partial<Display> = {}) => fakeDisplay(id, 'TV', x, more)
const projector = (id: number) => fakeDisplay(id, 'Projector', 5760)
const saved = (id: number, name: string, place = '') => ({ id, name: `${name}（1920 × 1080）${place}` })
/**
 * Twins: the same name and size, with the saved position as the only difference in their names.
 */
const [first, second] = [saved(2, 'TV', ' · 位置 1920, 0'), saved(3, 'TV', ' · 位置 3840, 0')]

type Saved = typeof first

/** Where the chosen displays are found after the last of the steps; 0: nowhere. */
function follow(selection: Saved[], roles: DisplayRoles, steps: Display[][]): number[] {
  let choice: DisplayChoice = { selection, roles }
  const update = followDisplays(choice, source => source)
  for (const displays of steps) {
    // The changes go into the choice before the next layout is compared, as a later step has to
    // start from the new numbers.
    for (const change of update(displays, choice, id => id === booth.id)) choice = renumber(choice, change)
  }
  // In the order of the selection, not of the layout. A number that no display of the last layout
  // has becomes 0.
  return choice.selection!.map(({ id }) => (steps.at(-1)!.some(display => display.id === id) ? id : 0))
}

const [audience, stage] = ['audience', 'stage'] as const
/**
 * All three were saved as number 2 and without a position, so a case can set the name against the
 * number.
 */
const [hall, other, nameless] = [saved(2, 'Projector'), saved(2, 'TV'), saved(2, '外接屏幕')]

// For example "twins in another order": 2 was saved at 1920 and 3 at 3840. At the end 9 is at 1920
// and 8 at 3840, so the result is [9, 8]. Roles make it stricter: a single twin at 0 is taken for
// the first one when there are none, but with 3 on stage even one at the first one's place gives
// [0, 0].
test.each<[string, Saved[], DisplayRoles, Display[][], number[]]>([
  ['another number, after a new start too', [hall], {}, [[booth], [booth, projector(9)]], [9]],
  ['another size', [other], {}, [[booth, tv(9, 0, { scaleFactor: 0.5 })]], [0]],
  ['another size under its number', [other], {}, [[booth, tv(2, 0, { scaleFactor: 0.5 })]], [2]],
  [
    'twins in another order',
    [first, second],
    {},
    [
      [booth, tv(8, 3840)],
      [booth, tv(8, 3840), tv(9, 1920)],
    ],
    [9, 8],
  ],
  ['one of two twins, elsewhere', [first, second], {}, [[booth, tv(8, 0)]], [8, 0]],
  [
    'only one twin with its number',
    [first, second],
    {},
    [
      [booth, tv(8, 1920)],
      [booth, tv(8, 3840), tv(2, 1920)],
    ],
    [2, 8],
  ],
  [
    'its own number after a look-alike',
    [other],
    {},
    [
      [booth, tv(8, 0)],
      [booth, tv(8, 0), tv(2, 1920)],
    ],
    [2],
  ],
  ['one of two for different people', [first, second], { 3: stage }, [[booth, tv(8, 1920)]], [0, 0]],
  [
    'both of them',
    [first, second],
    { 3: stage },
    [
      [booth, tv(8, 3840)],
      [booth, tv(8, 3840), tv(9, 1920)],
    ],
    [9, 8],
  ],
  [
    'both of them, away one after the other',
    [first, second],
    { 3: stage },
    [
      [booth, tv(2, 1920), tv(3, 3840)],
      // The system moves the one that is left.
      [booth, tv(3, 1920)],
      [booth],
      [booth, tv(8, 1920)],
      [booth, tv(8, 3840), tv(9, 1920)],
    ],
    [9, 8],
  ],
  ['both of them elsewhere', [first, second], { 3: stage }, [[booth, tv(8, 0), tv(9, 1920)]], [0, 0]],
  [
    'one that may have left its number',
    [first, second],
    { 3: stage },
    [[tv(2, 3840)], [tv(2, 3840), tv(9, 1920)]],
    [2, 0],
  ],
  ['numbers that have moved on', [other, saved(3, 'Projector')], {}, [[booth, projector(2)]], [0, 2]],
  [
    'twins among moved numbers',
    [first, second, saved(4, 'Projector')],
    { 3: stage, 4: audience },
    [
      [booth, projector(3), tv(4, 3840)],
      [booth, projector(3), tv(4, 3840), tv(9, 1920)],
    ],
    [9, 4, 3],
  ],
  [
    'and back',
    [other, saved(3, 'Projector')],
    {},
    [
      [booth, projector(2)],
      [booth, tv(2, 0), projector(3)],
    ],
    [2, 3],
  ],
  ['a stranger under its number', [hall], {}, [[booth, tv(2, 1920)]], [0]],
  ['a display without a name', [nameless], {}, [[booth, fakeDisplay(9, '', 1920)]], [9]],
  ["the operator's own", [saved(2, 'Booth')], {}, [[booth]], [0]],
  [
    'beside its twin',
    [first],
    { 3: audience },
    [
      [booth, tv(3, 3840)],
      [booth, tv(3, 3840), tv(9, 1920)],
    ],
    [9],
  ],
  ['a twin that was not chosen', [first], { 3: audience }, [[booth, tv(9, 3840)]], [0]],
  ['either of two', [first], {}, [[booth, tv(2, 1920), tv(3, 3840)], [booth], [booth, tv(9, 1920)]], [0]],
  [
    'one that was there beside it',
    [other],
    {},
    [
      [booth, tv(2, 1920), tv(5, 3840)],
      [booth, tv(5, 1920)],
    ],
    [0],
  ],
])('a chosen display is known again: %s', (_case, selection, roles, steps, found) => {
  expect(follow(selection, roles, steps)).toEqual(found)
})
