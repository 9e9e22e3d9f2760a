/*
 * Checks the search from the typed request to the labels of the passages found. A sample edition
 * is installed once for all tests, with four verses reworded so that each fits the same query
 * differently. Most checks compare labels, while positions and highlights are compared directly
 * where they matter.
 */
import { beforeAll, expect, test } from 'vitest'
import type { Verse } from '../common/frames/scripture.ts'
import { sampleText } from '../scripts/texts/sample.ts'
import { installBibleEdition } from './bible-versions.ts'
import { findScriptureRanges } from './range-search.ts'
import { parseBible, reference } from './scripture.ts'

let verses: Verse[]

beforeAll(() => {
  // Some verses get words of their own to be found by.
  const words: Record<string, string> = {
    'GEN 1:3': '晨光 在山上。',
    'GEN 1:5': '看哪，晨光在山上，众人欢喜。',
    'GEN 1:4': '晨光在山上，就在那里。',
    'GEN 1:2': '山上有晨光。',
  }
  // Only Genesis 1:2 to 1:5 are reworded, before parsing, so that their search keys are made from
  // the new words.
  const text = sampleText('cuvs').replace(/^(GEN 1:[2-5]) .*$/gm, (_, place) => `${place} ${words[place]}`)
  verses = installBibleEdition(parseBible(text))
})

const labels = (query: string) =>
  findScriptureRanges(query, verses).map(({ from, to }) => reference(verses[from]!, verses[to]))

test('a place without its book is looked for in every book', () => {
  const found = labels('3:16')
  // Exactly the limit of the search: the places are cut off at 30 books, in the order of the book
  // table.
  expect(found).toHaveLength(30)
  expect(found.slice(0, 3)).toEqual(['创世记 3:16', '出埃及记 3:16', '利未记 3:16'])
  for (const query of ['119 105-106', '翻到 119:105 至 106。', '\u200e翻到 119\u200b 105-106\u200b'])
    expect(labels(query)).toEqual(['诗篇 119:105–106'])
})

test('a reference gives its passage, and says why when there is none', () => {
  expect(findScriptureRanges('请打开《约翰福音》3 16 18', verses)).toEqual([
    { from: expect.any(Number), to: expect.any(Number) },
  ])
  expect(labels('请打开《约翰福音》3 16 18')).toEqual(['约翰福音 3:16–18'])
  expect(() => labels('约 3:99')).toThrow('找不到这个经文范围，请检查章号和节号。')
})

test('words are found in the order of how well they fit', () => {
  // Without blanks and punctuation, 1:3 equals the query, 1:4 begins with it and 1:5 has it
  // inside. 1:2 has the words in another order and is left out.
  expect(labels('晨光在山上')).toEqual(['创世记 1:3', '创世记 1:4', '创世记 1:5'])
  // Joined, the two words appear in no verse, as 在 stands between them. All four verses therefore
  // match by separate words and stay in text order.
  expect(findScriptureRanges('晨光 山上', verses)).toEqual(
    [1, 2, 3, 4].map(index => ({ from: index, to: index, highlights: ['晨光', '山上'] })),
  )
  // The request keeps its spoken words: here they are part of the text.
  expect(labels('看哪，晨光')).toEqual(['创世记 1:5'])
  for (const query of ['，', '  ', '。！']) expect(labels(query)).toEqual([])
})
