/*
 * Checks how songs and passages become text boxes on the canvas: how pages are merged, how the
 * size of the body is found and which colour it takes. Text is measured by a stand-alone context,
 * which is altered once and then shared by the tests.
 */
import { expect, test } from 'vitest'
import { newSlide } from '../../slides/slide-geometry.ts'
import type { TextRegion } from '../../slides/slide-objects.ts'
import { objectTextOverflow } from '../../slides/slide-text.ts'
import { createTextContext } from '../../testing/text-context.ts'
import { canvasTextColor, canvasTexts } from './text-boxes.ts'

const context = createTextContext()
/**
 * Taken before the method is replaced below, or the replacement would call itself without end.
 */
const { measureText } = context
/** Chinese characters are as wide as they are high. */
context.measureText = text => ({ width: 2 * measureText(text).width }) as TextMetrics

const passage = (verses: number, length: number) => ({
  title: '诗篇',
  body: Array(verses).fill('神'.repeat(length)).join('\n'),
})

test('all pages of a song become one title and one body', () => {
  const pages = [passage(1, 4), { title: '诗篇', body: '' }, { title: '诗篇', body: '阿们' }]
  expect(canvasTexts(pages, '#fff', context)).toMatchObject([
    { name: '内容标题', text: '诗篇', style: { color: '#fff', align: 'center' } },
    { name: '内容正文', text: '神神神神\n\n阿们', style: { size: 48, color: '#fff' } },
  ])
  expect(canvasTexts([{ title: '', body: '' }], '#fff', context)).toEqual([])
})

// The cases differ in what limits the size. For 8 verses of 50 the area decides, with a first
// estimate of about 35; for 25 verses of 40 the number of lines does, with about 16.6.
test.each([
  [8, 50],
  [8, 75],
  [13, 61],
  [25, 40],
])('%i verses of %i characters are made small enough for their box', (verses, length) => {
  const body = canvasTexts([passage(verses, length)], '#fff', context)[1]!
  expect(objectTextOverflow(context, body)?.overflow).toBe(false)
  expect(body.style?.size).toBeGreaterThan(14)
})

test('text that fits at no size keeps the smallest one that can be read', () => {
  // The estimate for 100 lines lies far below 14 and is raised to it, so the text may run over its
  // box.
  expect(canvasTexts([passage(100, 100)], '#fff', context)[1]?.style?.size).toBe(14)
})

test('on a darkened picture the text takes the colour of that which stands there', () => {
  const warm = { ...newSlide('', 'warm'), backgroundImage: new Blob() }
  const ownText = { field: 'body', color: '#fff' } as TextRegion
  expect(canvasTextColor(warm, [ownText])).toBe('#fff')
  expect(canvasTextColor(warm)).toBe('#382a22')
  // Without a picture the page's own text no longer counts, and the colour comes from the style of
  // the slide.
  expect(canvasTextColor({ ...warm, backgroundImage: null }, [ownText])).toBe('#382a22')
})

test.each([
  ['#101a33', '#fff'],
  ['#f5f5f5', '#20253b'],
])('on an imported page in %s the text is %s', (sourceBackground, color) => {
  expect(canvasTextColor({ ...newSlide('', 'light'), sourceMode: 'elements', sourceBackground })).toBe(color)
})
