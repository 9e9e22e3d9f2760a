/*
 * Runs addPages on plain documents, without a browser or a session. documentOf makes a document
 * with equal pages and place puts the insertion behind its first page, after which the tests look
 * at the slides of the model and at the pages that were handed in.
 */
import { expect, test } from 'vitest'
import { newSlide } from '../../slides/slide-geometry.ts'
import type { PresentationDocument, Slide, SlideObject, TextFields } from '../../slides/types.ts'
import { addPages } from './add-pages.ts'

const documentOf = (count: number, fields: Partial<Slide> = {}): PresentationDocument => ({
  title: '文档',
  slides: Array.from({ length: count }, () => ({ ...newSlide(), ...fields })),
})
const place = (model: PresentationDocument, selectedGroup = '') => ({ model, after: 0, selectedGroup })

test('pages join the group that is shown, wherever the current page is', () => {
  const model = documentOf(2, { groupId: 'a' })
  model.groups = [
    { id: 'a', name: '甲' },
    { id: 'b', name: '乙' },
  ]
  // The page goes in at position 1 and is then sorted behind both pages of a, so it is found at
  // position 2.
  addPages([newSlide('新')], place(model, 'b'))
  expect(model.slides[2]).toMatchObject({ title: '新', groupId: 'b' })
})

test('links among the pages lead to the new ones, and the given pages stay as they are', () => {
  const linked = (slideLink: string): TextFields & { slideLink: string } => ({
    slideLink,
    paragraphs: [{ runs: [{ text: '链接', style: { slideLink } }] }],
  })
  const box = { x: 0, y: 0, width: 1, height: 1 }
  const cell = { ...linked('one'), kind: 'text', text: '' } as const
  const table: SlideObject = { ...box, kind: 'table', tableData: { columns: [1], rows: [1], cells: [[cell]] } }
  const pages = [
    { ...newSlide(), flowPageId: 'one', elements: [{ ...box, ...linked('one') }] },
    { ...newSlide(), overlays: [{ ...box, ...linked('elsewhere') }, table] },
  ]
  // Copied beforehand, to compare with pages after the call.
  const given = structuredClone(pages)
  const model = documentOf(1)
  addPages(pages, place(model))

  const [, first, second] = model.slides
  // Collects the link targets in the order of the text: two each for the element, the overlay and
  // the table cell, one on the holder and one on its run.
  const targets = JSON.stringify([first, second]).match(/(?<="slideLink":")[^"]+/g)
  const target = first?.flowPageId
  expect(target).not.toBe('one')
  expect(targets).toEqual([target, target, 'elsewhere', 'elsewhere', target, target])
  expect(pages).toEqual(given)
})

test.each([
  ['nothing to insert', 0, '这项内容暂无可插入的页面。'],
  ['too many pages', 2, '文档最多保存 500 页，请减少插入数量。'],
])('%s changes nothing', (_, count, message) => {
  // With 499 pages, two more would make 501 and fail, while one more makes exactly 500 and fits.
  const model = documentOf(499)
  const incoming = Array.from({ length: count }, () => newSlide())
  expect(() => addPages(incoming, place(model))).toThrow(message)
  expect(model.slides).toHaveLength(499)
  addPages([newSlide()], place(model))
  expect(model.slides).toHaveLength(500)
})
