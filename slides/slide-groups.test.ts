/*
 * Checks how groups decide the order of pages, and what copying or removing a group does to both.
 * Decks are written as strings of group letters, and page titles are the starting positions, so an
 * order reads as a string of digits. The functions change the deck in place, so refusals are
 * compared with a clone taken beforehand.
 */
import { afterEach, expect, test } from 'vitest'
import { speak } from '../testing/language.ts'
import { copySlideGroup, ensureSlideGroups, orderGroupedSlides, removeSlideGroup } from './slide-groups.ts'
import type { PresentationDocument, Slide } from './types.ts'

const page = (title: string, groupId?: string): Slide => ({
  title,
  body: '',
  theme: 'night',
  layout: 'center',
  groupId,
})
const deck = (pages: string, groups = 'ab'): PresentationDocument => ({
  title: '主日',
  // One letter for each page: its group, or "-" for none.
  slides: [...pages].map((group, index) => page(`${index}`, group === '-' ? undefined : group)),
  groups: [...groups].map(id => ({ id, name: id })),
})
const order = ({ slides }: PresentationDocument) => slides.map(({ title }) => title).join('')

afterEach(() => {
  // The locale is global; one left set would change the texts that later tests expect.
  globalThis.__languangLocale = undefined
})

test('every page gets an existing group', () => {
  const bare: PresentationDocument = { title: '', slides: [page('0')] }
  ensureSlideGroups(bare)
  expect(bare).toMatchObject({ groups: [{ id: 'default', name: '默认分组' }], slides: [{ groupId: 'default' }] })

  // The second page names a group that does not exist and the third names none; both go to the
  // default group, which is put in front.
  const loose = deck('ax-b')
  ensureSlideGroups(loose)
  expect(loose.groups?.map(({ id }) => id)).toEqual(['default', 'a', 'b'])
  expect(loose.slides.map(({ groupId }) => groupId)).toEqual(['a', 'default', 'default', 'b'])

  const whole = deck('ab')
  ensureSlideGroups(whole)
  expect(whole).toEqual(deck('ab'))
})

test('pages follow their groups, after those without one', () => {
  const grouped = deck('bxa-b')
  orderGroupedSlides(grouped)
  // Pages 1 and 3 have no valid group and come first, then page 2 of a, then 0 and 4 of b in their
  // old order.
  expect(order(grouped)).toBe('13204')
  expect(grouped.slides[0]).not.toHaveProperty('groupId')
})

test('a copied group stands behind its source with pages of their own', () => {
  const grouped = deck('aab')
  grouped.slides[0]!.flowPageId = 'first'
  const copy = copySlideGroup(grouped, 'a')!
  expect(grouped.groups?.map(({ name }) => name)).toEqual(['a', 'a（副本）', 'b'])
  expect(order(grouped)).toBe('01012')
  // The second source page has no id, and undefined counts as one value: with 'first' and two new
  // ids that makes four.
  expect(new Set(grouped.slides.slice(0, 4).map(slide => slide.flowPageId)).size).toBe(4)
  expect(grouped.slides[2]!.groupId).toBe(copy.id)
  expect(copySlideGroup(grouped, 'x')).toBeUndefined()
})

// The suffix takes 4 of the 50 places in Chinese and 7 in English. The emoji takes two, so after
// 45 characters it no longer fits into 46 and is dropped whole.
test.each([
  ['zh-CN', '福'.repeat(50), `${'福'.repeat(46)}（副本）`],
  ['zh-CN', `${'福'.repeat(45)}😀福音`, `${'福'.repeat(45)}（副本）`],
  ['en', 'a'.repeat(50), `${'a'.repeat(43)} (copy)`],
] as const)('the copy of a long name fits its limit (%s)', (language, name, expected) => {
  speak(language)
  const grouped = deck('a', 'a')
  grouped.groups![0]!.name = name
  expect(copySlideGroup(grouped, 'a')?.name).toBe(expected)
})

test('what cannot be done changes nothing', () => {
  // Copying 251 pages would make 502.
  const full = deck('a'.repeat(251))
  // No group here is called a, yet the copy throws, because the limit is checked before the group
  // is looked up.
  const crowded = { ...deck('a'), groups: Array.from({ length: 500 }, (_, index) => ({ id: `${index}`, name: '' })) }
  const single = deck('aa')
  const before = structuredClone([full, crowded, single])
  expect(() => copySlideGroup(full, 'a')).toThrow('文档最多保存 500 页。')
  expect(() => copySlideGroup(crowded, 'a')).toThrow('分组最多 500 个。')
  expect(() => removeSlideGroup(single, 'a', true)).toThrow('文档至少保留一页。')
  expect([full, crowded, single]).toEqual(before)
})

test('a removed group leaves its pages in front, or takes them along', () => {
  const kept = deck('aabb')
  removeSlideGroup(kept, 'b')
  // Pages 2 and 3 lose their group and so move ahead of group a.
  expect(order(kept)).toBe('2301')
  const removed = deck('aabb')
  removeSlideGroup(removed, 'b', true)
  expect(order(removed)).toBe('01')
  expect(removed.groups?.map(({ id }) => id)).toEqual(['a'])
})
