/*
 * Checks how text is cut into rows and which caret offset a position in a row gives, with every
 * character measured as 10 wide.
 */
import { expect, test } from 'vitest'
import { caretInRow, textRows } from './caret.ts'

test('the caret comes between the two letters that were hit', () => {
  const measure = (text: string) => [...text].length * 10
  const rows = textRows('abcde\n😀x\n', 30, measure)
  expect(rows).toEqual([
    { text: 'abc', start: 0 },
    { text: 'de', start: 3 },
    { text: '😀x', start: 6 },
    { text: '', start: 10 },
  ])
  // Without its last space 'ab cd ' measures 50 and just fits; 'ef' would make it 80.
  expect(textRows('ab cd ef', 50, measure).map(row => row.text)).toEqual(['ab cd ', 'ef'])
  const carets = (row: number) => [-5, 4, 6, 14, 16, 99].map(x => caretInRow(rows[row]!, x, measure))
  expect(carets(1)).toEqual([3, 3, 4, 4, 5, 5])
  expect(carets(2), 'a character of two units is not cut').toEqual([6, 6, 8, 8, 9, 9])
  expect(carets(3)).toEqual(Array(6).fill(10))
})
