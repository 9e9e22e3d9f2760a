/*
 * Checks how `completePages` fills gaps: a page's own theme wins, a missing one comes from the
 * current page, and the background colour is passed on in lower case.
 */
import { expect, test } from 'vitest'
import { newSlide } from '../../slides/slide-geometry.ts'
import { completePages } from './incoming-pages.ts'

test('pages take from the current one what they lack, but never its notes', () => {
  const current = { ...newSlide('', 'warm'), backgroundColor: '#ABCDEF', notes: '讲员稿' }
  const [first, second] = completePages(
    [
      { title: '甲', body: '' },
      { title: '乙', body: '', theme: 'light' },
    ],
    current,
  )
  // Full equality also proves that the notes stayed behind.
  expect(first).toEqual({ ...newSlide('甲', 'warm'), backgroundColor: '#abcdef' })
  expect(second).toMatchObject({ title: '乙', theme: 'light', backgroundColor: '#abcdef' })
})
