import { expect, test } from 'vitest'
import type { Slide, SlideObject } from '../../../slides/types.ts'
import { caretInRow, textRows } from './caret.ts'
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
  expect(hits(120, 150), 'in the box that the turned one had before').toEqual(['below'])
  expect(hits(300, 330), 'only where it stands now').toEqual(['turned'])
  expect(hits(300, 407)).toEqual(['line'])
  expect(hits(300, 409)).toEqual([])
  expect(hits(507, 400), 'a line is no longer than it looks').toEqual([])
})

test('the caret comes between the two letters that were hit', () => {
  const measure = (text: string) => [...text].length * 10
  const rows = textRows('abcde\n😀x\n', 30, measure)
  expect(rows).toEqual([
    { text: 'abc', start: 0 },
    { text: 'de', start: 3 },
    { text: '😀x', start: 6 },
    { text: '', start: 10 },
  ])
  const carets = (row: number) => [-5, 4, 6, 14, 16, 99].map(x => caretInRow(rows[row]!, x, measure))
  expect(carets(1)).toEqual([3, 3, 4, 4, 5, 5])
  expect(carets(2), 'a character of two units is not cut').toEqual([6, 6, 8, 8, 9, 9])
  expect(carets(3)).toEqual(Array(6).fill(10))
})
