/*
 * Follows a page's look from reading it to applying, comparing and continuing it, and checks the
 * tone chosen when there is no picture. The tests share one styled page, so none may change it.
 */
import { expect, test } from 'vitest'
import { newSlide } from './slide-geometry.ts'
import {
  applySlideStyle,
  blankSlideAfter,
  readSlideStyle,
  sameSlideStyle,
  solidSlideTone,
  themes,
} from './slide-style.ts'
import type { Slide } from './types.ts'

const picture = new Blob(['picture'], { type: 'image/png' })
/**
 * The group is no part of the look and must not travel with it.
 */
const styled: Slide = {
  ...newSlide('标题', 'green', 'cover', '正文'),
  backgroundImage: picture,
  titleStyle: { size: 92, color: '#ffffff' },
  groupId: 'a',
}

test('a background colour brings its own text colour, an unknown theme the dark one', () => {
  expect(solidSlideTone({ backgroundColor: '#FFEEDD', theme: 'night' })).toEqual({
    background: '#ffeedd',
    text: '#000000',
    accent: '#000000',
  })
  // A short colour isn't accepted, so the theme decides.
  expect(solidSlideTone({ backgroundColor: '#fff', theme: 'warm' })).toBe(themes.warm)
  // 'constructor' is inherited by plain objects; only the table's own keys count as themes.
  for (const theme of ['constructor', 'old', undefined]) expect(solidSlideTone({ theme })).toBe(themes.night)
  expect(solidSlideTone()).toBe(themes.night)
})

test('a style replaces the whole look of another page and stays apart from it', () => {
  // The colour and body style are missing from the other look, so applying it must remove them.
  const slide: Slide = {
    ...newSlide('甲', 'light', 'quote', '乙'),
    backgroundColor: '#123456',
    bodyStyle: { size: 20 },
  }
  const style = readSlideStyle(styled)
  applySlideStyle(slide, style)
  expect(slide).toEqual({
    ...newSlide('甲', 'green', 'cover', '乙'),
    backgroundImage: picture,
    titleStyle: { size: 92, color: '#ffffff' },
  })
  expect(slide.backgroundImage).toBe(picture)
  // Changing the page's copy must reach neither the style nor the page it was read from.
  slide.titleStyle!.size = 40
  expect([style.titleStyle?.size, styled.titleStyle?.size]).toEqual([92, 92])
})

test('styles are the same with the same file, not with the same bytes', () => {
  const style = readSlideStyle(styled)
  expect(sameSlideStyle(style, readSlideStyle({ ...styled, title: '另一页' }))).toBe(true)
  expect(sameSlideStyle(style, { ...style, titleStyle: { size: 91, color: '#ffffff' } })).toBe(false)
  const copy = new Blob([picture], { type: 'image/png' })
  expect(sameSlideStyle(style, { ...style, backgroundImage: copy })).toBe(false)
})

test('a blank page continues the look', () => {
  // A cover is followed by a centred page, without the group.
  expect(blankSlideAfter(styled)).toEqual({
    ...newSlide('', 'green', 'center'),
    backgroundImage: picture,
    titleStyle: { size: 92, color: '#ffffff' },
  })
  // An imported page passes on only its theme, and an empty one becomes 'light'.
  const imported: Slide = { ...styled, theme: '', sourceMode: 'original' }
  expect(blankSlideAfter(imported)).toEqual(newSlide('', 'light'))
})
