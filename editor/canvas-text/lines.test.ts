/*
 * Checks with made-up drawn lines, and without a browser, that each line is found at its place in
 * the text, and which of two lines a shared place belongs to.
 */
import { expect, test } from 'vitest'
import { lineOf, writtenLines } from './lines.ts'

/**
 * Ten units for each letter.
 */
const run = (text: string) => ({ text, width: text.length * 10, canvasFont: '', size: 10 })

test.each([
  [
    'a line that goes on, without the space between',
    'ab cd\nef',
    [['ab'], ['cd'], ['ef']],
    [
      [0, 3],
      [3, 5],
      [6, 8],
    ],
  ],
  [
    'numbers',
    'ab\n\ncd',
    [['1.', 'ab'], [], ['2.', 'c', 'd']],
    [
      [0, 2],
      [3, 3],
      [4, 6],
    ],
  ],
  [
    'empty lines at its end, which the page leaves out',
    ' ab \n\n',
    [['ab']],
    [
      [1, 4],
      [5, 5],
      [6, 6],
    ],
  ],
])('the drawn lines are found in a text with %s', (_, text, drawn, places) => {
  // In the last case 'ab' is found at 1 and ends at 3, and the undrawn space moves the end to 4.
  // The two breaks then leave empty lines at 5 and 6.
  const lines = writtenLines(text, {
    lines: drawn.map((texts, index) => ({ runs: texts.map(run), x: 5, middle: index * 20, isRightToLeft: false })),
    list: 'ordered',
    lineHeight: 20,
  })
  expect(lines.map(({ start, end }) => [start, end])).toEqual(places)
  expect(lines.map(({ middle }) => middle)).toEqual(places.map((_, index) => index * 20))
})

test('where a line goes on, the place between is the start of the next, unless the end was meant', () => {
  const lines = writtenLines('abcd', {
    lines: [0, 20].map((middle, index) => ({
      runs: [run(index ? 'cd' : 'ab')],
      x: 0,
      middle,
      isRightToLeft: false,
    })),
    lineHeight: 20,
  })
  // Place 2 ends the first line and starts the second, so both fit.
  expect(lineOf(lines, 2).middle).toBe(20)
  expect(lineOf(lines, 2, true).middle).toBe(0)
})
