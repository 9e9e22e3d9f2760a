/*
 * Curly apostrophes in Latin words become a letter; closing quotation marks and straight
 * apostrophes stay.
 */
import { expect, test } from 'vitest'
import { screenText } from './screen-text.ts'

test('an apostrophe is one in Latin words, and the end of a quotation is none', () => {
  expect(screenText('’Tis we’re the saints’ rest')).toBe('ʼTis weʼre the saintsʼ rest')
  for (const text of ['他说：‘来吧。’', '那歌叫‘Come’吧', '平安。’', "It's"]) expect(screenText(text)).toBe(text)
})
