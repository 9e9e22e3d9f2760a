/*
 * Checks which of several overlapping boxes a point meets, and that the last in the list comes
 * first.
 */
import { expect, test } from 'vitest'
import type { Slide, SlideObject } from '../../../slides/types.ts'
import { objectsAt } from './hit-test.ts'

const box = (id: string, fields: Partial<SlideObject>): SlideObject => ({
  id,
  x: 100,
  y: 100,
  width: 400,
  height: 100,
  ...fields,
})

test('a point meets what is drawn there, front to back', () => {
  const overlays = [
    box('below', {}),
    box('hidden', { hidden: true }),
    box('turned', { rotation: 90 }),
    box('line', { y: 400, height: 0 }),
  ]
  const hits = (x: number, y: number) => objectsAt({ overlays } as Slide, { x, y }).map(({ id }) => id)
  expect(hits(300, 150)).toEqual(['turned', 'below'])
  // Turned about its centre (300, 150), that box covers x 250 to 350 and y -50 to 350.
  expect(hits(120, 150), 'in the box that the turned one had before').toEqual(['below'])
  expect(hits(300, 330), 'only where it stands now').toEqual(['turned'])
  // The reach of 8 turns a height of 0 into y 392 to 408.
  expect(hits(300, 407)).toEqual(['line'])
  expect(hits(300, 409)).toEqual([])
  expect(hits(507, 400), 'a line is no longer than it looks').toEqual([])
})
