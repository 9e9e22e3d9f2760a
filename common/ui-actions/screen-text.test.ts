import { expect, test } from 'vitest'
import { screenText } from './screen-text.ts'

test('an apostrophe is one only between Latin letters', () => {
  expect(screenText('We’re starting')).toBe('Weʼre starting')
  for (const text of ['他说：‘来吧。’', '那歌叫‘Come’吧', 'the saints’ rest', "It's"])
    expect(screenText(text)).toBe(text)
})
