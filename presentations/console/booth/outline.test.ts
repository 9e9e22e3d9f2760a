/*
 * Checks how an outline is read into groups and custom shows, and how a query finds a page, with
 * damaged entries among the good ones.
 */
import { expect, test } from 'vitest'
import type { PresentationOutline } from '../../../common/storage-types.ts'
import { customShows, findPage, pageGroups } from './outline.ts'

/**
 * The bare 7, the show without `pageIds` and the ids that lead nowhere break the declared type on
 * purpose, hence the cast.
 */
const outline = {
  groups: [{ id: 'a', name: '序言' }, { id: 'empty', name: '空' }, 7],
  customShows: [
    { id: 's', name: '短版', pageIds: ['p2', 'gone', 'p3'] },
    { id: 'hidden', name: '隐藏', pageIds: ['p2'] },
    { id: 'damaged', name: '坏' },
  ],
  slides: [
    { title: '一', groupId: 'a', flowPageId: 'p1' },
    { title: '二', groupId: 'gone', flowPageId: 'p2' },
    { title: '三', flowPageId: 'p3' },
  ],
} as unknown as PresentationOutline

test('pages without a known group stand in the default one, and groups without pages are left out', () => {
  expect(pageGroups(outline, 3).map(({ id, pages }) => [id, pages])).toEqual([
    ['default', [2, 3]],
    ['a', [1]],
  ])
  expect(pageGroups(undefined, 2)).toMatchObject([{ id: 'default', pages: [1, 2] }])
})

test('a custom show begins at its first page that is not hidden; without one it is not offered', () => {
  // The unknown id drops out and leaves pages 2 and 3. Page 2 is hidden, so the position, counted
  // from 0, is 1; the show with only page 2 disappears.
  expect(customShows(outline, [2])).toEqual([{ id: 's', name: '短版', pages: [2, 3], position: 1 }])
})

test('a page is found by its number in words, else by its title', () => {
  const titles = ['活水的江河', 'Page 12', 'ＡＢＣ']
  const cases: [query: string, page: number][] = [
    ['3', 3],
    [' 第 2 页', 2],
    ['1頁', 1],
    ['江河', 1],
    ['abc', 3],
    ['\u200e2\u200b', 2],
    ['活水\u200b', 1],
    ['\u200b', 0],
    ['0', 0],
    ['4', 0],
    ['不在', 0],
  ]
  // With three pages, 0 and 4 are out of range and give 0.
  for (const [query, page] of cases) expect(findPage(query, titles, 3), query).toBe(page)
})
