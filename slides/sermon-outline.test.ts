/*
 * Checks how a presentation is stepped through and how an outline becomes pages, with plain calls
 * and no browser. Step counts of slides become `revealCounts`, a state uses them to find its next
 * step or page, and the step then decides how much of a slide's body is visible. Whole records are
 * compared strictly where a leftover field would matter. Error texts are given in part, since
 * `toThrow` with a string looks for it inside the message.
 */
import { expect, test } from 'vitest'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import type { ElementAnimation } from './animation-types.ts'
import {
  bodyRevealCount,
  createSermonPages,
  nextPresentationStep,
  parseSermonPoints,
  presentationStep,
  revealMetadata,
  slideAtStep,
  slideRevealCount,
} from './sermon-outline.ts'
import { newSlide } from './slide-geometry.ts'
import type { Slide } from './types.ts'

const click = (id: string, fields: Partial<ElementAnimation> = {}): ElementAnimation => ({
  id,
  target: 'base:title',
  phase: 'enter',
  effect: 'fade',
  trigger: 'click',
  direction: 'l',
  duration: 500,
  delay: 0,
  ...fields,
})
/**
 * Three lines have text; the empty one and the one with a single space make no step. The line ends
 * are mixed on purpose, since both kinds must split.
 */
const revealed: Slide = { ...newSlide('标题', 'night', 'center', '一\r\n\r\n二\n \n三'), reveal: true }
const state = (fields: Partial<PresentationFrame>): PresentationFrame => ({
  kind: 'presentation',
  deckId: 'deck',
  revision: 'r',
  title: '',
  page: 1,
  pages: 3,
  ...fields,
})

test('counts the steps of a page', () => {
  const media = { type: 'audio' as const, blob: new Blob([]), name: '' }
  // Three lines and two clicks make five steps, as the clicks come after the last line. An entry
  // that starts `with` the page adds none.
  expect([
    bodyRevealCount(revealed),
    bodyRevealCount({ ...revealed, sourceMode: 'original' }),
    bodyRevealCount({ ...revealed, media }),
    bodyRevealCount({ ...revealed, body: '' }),
    slideRevealCount({ ...revealed, animations: [click('1'), click('2')] }),
    slideRevealCount({ ...newSlide('标题'), animations: [click('1', { trigger: 'with' })] }),
  ]).toEqual([3, 1, 1, 1, 5, 1])
})

test('tells only what differs from plain pages', () => {
  const hidden = { ...newSlide(), hiddenInShow: true }
  // One page with several steps is enough to list the counts of all pages, because the list is
  // read by page number. Hidden pages are numbered from 1.
  expect(revealMetadata({ slides: [newSlide(), revealed, hidden] })).toEqual({
    revealCounts: [1, 3, 1],
    hiddenPages: [3],
  })
  // The strict comparison also refuses keys that are there but undefined.
  expect(revealMetadata({ slides: [newSlide()] })).toStrictEqual({})
})

test('keeps a step within its page', () => {
  expect(presentationStep(state({ page: 2, step: 7, revealCounts: [1, 3] }))).toEqual({ step: 3, count: 3 })
  // 501 is above the highest count that is accepted, so the page falls back to one step instead of
  // being cut to 500.
  expect(presentationStep(state({ step: 2, revealCounts: [501] }))).toEqual({ step: 1, count: 1 })
  expect(presentationStep(state({ step: Number.NaN, revealCounts: [4] }))).toEqual({ step: 1, count: 4 })
})

/**
 * Page 2 stands at positions 1 and 3 of this show, so the page number alone can't tell where the
 * show is.
 */
const show = { pages: 9, showPages: [5, 2, 9, 2], page: 2, showPosition: 1 }
test.each<[string, Partial<PresentationFrame>, 1 | -1, Partial<PresentationFrame> | undefined]>([
  ['within the page', { step: 2, revealCounts: [3] }, 1, { page: 1, step: 3 }],
  ['back within the page', { step: 2, revealCounts: [3] }, -1, { page: 1, step: 1 }],
  ['back to the last step of the page before', { page: 3, revealCounts: [1, 4, 1] }, -1, { page: 2, step: 4 }],
  ['over hidden pages', { hiddenPages: [2] }, 1, { page: 3, step: 1 }],
  ['no page left but hidden ones', { page: 2, hiddenPages: [3] }, 1, undefined],
  ['before the first page', {}, -1, undefined],
  ['in a show', show, 1, { page: 9, showPosition: 2 }],
  ['in a show that shows the page twice', { ...show, showPosition: 3 }, -1, { page: 9, showPosition: 2 }],
  ['in a show with a stale position', { ...show, showPosition: 0 }, -1, { page: 5, showPosition: 0 }],
  ['at the end of a show', { ...show, showPosition: 3 }, 1, undefined],
  ['in a show over a hidden page', { ...show, hiddenPages: [9] }, 1, { page: 2, showPosition: 3 }],
  ['from a page outside the show', { ...show, page: 7 }, 1, { page: 8, showPosition: 1 }],
])('steps %s', (_name, fields, direction, expected) => {
  // Only the fields named in a row are compared; the rest of the state is left to the next test.
  const next = nextPresentationStep(state(fields), direction)
  if (expected) expect(next).toMatchObject(expected)
  else expect(next).toBeUndefined()
})

test('media and clicked triggers stay within the page and end with it', () => {
  const playing = { mediaIndex: 1, mediaPlaying: true, mediaTime: 4, mediaStartedAt: 9, mediaTriggered: true }
  const current = state({ ...playing, activeAnimationTriggers: ['a'], quickUse: true, revealCounts: [2, 1] })
  const second = nextPresentationStep(current, 1)!
  // A step within the page keeps the running media and the clicked triggers.
  expect(second).toStrictEqual({ ...current, step: 2 })
  // On the next page the media fields and triggers must be gone as keys, while `quickUse` and the
  // counts stay.
  expect(nextPresentationStep(second, 1)).toStrictEqual(
    state({ quickUse: true, revealCounts: [2, 1], page: 2, step: 1 }),
  )
})

test('shows the body up to the line of the step', () => {
  const slide: Slide = {
    ...newSlide('', 'night', 'center', '一\n\n二\n三'),
    reveal: true,
    bodyRuns: [{ text: '一\n' }, { text: '\n二\n三', bold: true }],
  }
  // Step 2 ends at the second line with text, and the empty line before it is kept. That makes
  // four characters, so the second run is cut after its first two.
  expect(slideAtStep(slide, 2)).toMatchObject({
    visibleBody: '一\n\n二',
    visibleBodyRuns: [{ text: '一\n' }, { text: '\n二', bold: true }],
  })
  expect(slideAtStep(slide, 1).visibleBodyRuns).toEqual([{ text: '一' }])
  // Step 9 is held at the last of three lines, which gives the whole body.
  expect(slideAtStep(slide, 9).visibleBody).toBe(slide.body)
  // Runs of a stored page that no longer spell its body, or never did, don't stop the show.
  for (const bodyRuns of [[{ text: '二' }], [null], 'runs'] as unknown as Slide['bodyRuns'][])
    expect(slideAtStep({ ...slide, bodyRuns }, 1)).toEqual({ ...slide, bodyRuns, visibleBody: '一' })
  expect(slideAtStep(newSlide(), 3)).toStrictEqual(newSlide())
  const animated = { ...newSlide('标题'), animations: [click('1')] }
  // Step 0 is raised to 1. The body isn't revealed line by line, so no `visibleBody` is added.
  expect(slideAtStep(animated, 0, ['a'])).toEqual({ ...animated, animationStep: 1, activeAnimationTriggers: ['a'] })
})

test('reads the points of an outline', () => {
  // Each key is a line as typed, each value the point that is read from it. Thirteen lines would
  // break the limit of twelve points, so they are read in two parts, which also tries both line
  // ends. `4．` is only a mark, leaves nothing and is dropped. The full-width digit in `（２）` isn't
  // matched by `\d`, so that mark stays.
  const marked: Record<string, string> = {
    '1、起初': '起初',
    '（２）': '（２）',
    '(3） 有光': '有光',
    '三. 看为好': '看为好',
    '- 各从其类': '各从其类',
    '-5 度': '-5 度',
    '12) 安息': '安息',
    '4．': '',
    '3.16 神爱世人': '3.16 神爱世人',
    '7．30 聚会': '7．30 聚会',
    '5、2030 年计划': '2030 年计划',
    '6... 其余': '其余',
    '2030. 展望': '2030. 展望',
  }
  expect(parseSermonPoints(Object.keys(marked).slice(0, 8).join('\r\n'))).toEqual(
    Object.values(marked).slice(0, 8).filter(Boolean),
  )
  expect(parseSermonPoints(Object.keys(marked).slice(8).join('\n'))).toEqual(Object.values(marked).slice(8))
  expect(() => parseSermonPoints(' \n1.\n')).toThrow('请每行输入一个演示要点。')
  expect(() => parseSermonPoints('点\n'.repeat(13))).toThrow('每份提纲最多 12 个要点')
  expect(() => parseSermonPoints('点'.repeat(101))).toThrow('每个要点请控制在 100 字以内')
})

test('makes the pages of an outline', () => {
  const look = { theme: 'warm', titleStyle: { size: 80, align: 'center' as const } }
  const request = { title: ' 恩典 ', text: '1. 看见\n2. 领受', ...look }
  // The asked size survives, but the centred title is set to the left.
  const base = {
    ...newSlide('恩典', 'warm', 'notice'),
    titleStyle: { size: 80, align: 'left' },
    bodyStyle: { align: 'left' },
  }
  const body = '1. 看见\n2. 领受'
  // The typed numbers are taken off and written anew, so they always run from 1.
  expect(createSermonPages(request)).toStrictEqual([{ ...base, body, reveal: true }])
  expect(createSermonPages({ ...request, mode: 'detail' })).toStrictEqual([
    { ...base, body },
    { ...base, title: '1. 看见' },
    { ...base, title: '2. 领受' },
  ])
  expect(createSermonPages({ ...request, mode: 'detail', overview: false })).toHaveLength(2)
  expect(createSermonPages({ text: '看见' })[0]?.title).toBe('演示提纲')
  for (const title of [' ', '恩'.repeat(81)]) {
    expect(() => createSermonPages({ ...request, title })).toThrow('请输入 80 字以内的提纲标题。')
  }
  expect(() => createSermonPages({ ...request, mode: 'other' as 'detail' })).toThrow('请选择提纲展示方式。')
})
