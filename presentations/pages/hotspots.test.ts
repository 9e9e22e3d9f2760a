import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import type { Slide, SlideObject } from '../../slides/types.ts'
import { makePages, storeDocument } from '../../testing/documents.ts'
import { openStage, type StageOptions, type TestStage } from '../../testing/presentation-stage.ts'

const shape = (id: string, more: Partial<SlideObject>): SlideObject => ({
  id,
  kind: 'shape',
  fill: '#335577',
  x: 160,
  y: 90,
  width: 320,
  height: 90,
  ...more,
})
const trigger = (target: string, triggerObject: string) => ({
  id: `${target}-${triggerObject}`,
  target,
  triggerObject,
  phase: 'enter' as const,
  effect: 'appear' as const,
  trigger: 'click' as const,
  direction: 'r' as const,
  duration: 0,
  delay: 0,
})

const links: Partial<Slide> = {
  overlays: [
    shape('next', { text: ' 下一站 ', slideLink: 'page-2' }),
    shape('plain', { slideLink: 'page-2' }),
    shape('hidden', { hidden: true, slideLink: 'page-2' }),
    shape('web', { webLink: 'https://example.org/path' }),
    shape('login', { webLink: 'https://user:secret@example.org/' }),
    shape('script', { webLink: 'javascript:alert(1)' }),
    shape('words', {
      text: '见附录',
      paragraphs: [{ runs: [{ text: '见' }, { text: '附录', style: { slideLink: 'page-3' } }] }],
    }),
  ],
}
const triggers: Partial<Slide> = {
  overlays: [
    shape('button', { name: '按钮' }),
    shape('answer', { text: '答案', slideLink: 'page-1' }),
    shape('later', {}),
  ],
  animations: [trigger('answer', 'button'), trigger('later', 'answer')],
}

let stage: TestStage
let state: PresentationFrame

beforeAll(async () => {
  stage = await openStage(library => {
    state = storeDocument(library, { slides: makePages(3, page => [{}, links, triggers][page] ?? {}) })
  })
})
afterAll(() => stage.close())

const hotspots = () =>
  stage.page.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>('#stage [data-slide-action]')].map(
      each => `${each.dataset.slideAction} ${each.ariaLabel}`,
    ),
  )

test.each<[string, StageOptions, string[]]>([
  ['a screen', { listens: true }, ['link 下一站', 'link 跳转到幻灯片', 'link 附录']],
  [
    'a preview',
    { listens: true, preview: true },
    ['link 下一站', 'link 跳转到幻灯片', 'link example.org', 'link 附录'],
  ],
  ['a view that nobody listens to', {}, []],
])('links on %s', async (_, options, expected) => {
  await stage.render({ ...state, page: 2 })
  await stage.render({ ...state, page: 1 }, options)
  expect(await hotspots()).toEqual(expected)
})

test('a link lies where its object is drawn, and tells its target', async () => {
  await stage.render({ ...state, page: 2 })
  await stage.render({ ...state, page: 1 }, { listens: true })
  const link = stage.page.getByRole('button', { name: '下一站' })
  expect(await link.boundingBox()).toEqual({ x: 80, y: 45, width: 160, height: 45 })
  await link.click({ force: true, position: { x: 2, y: 2 } })
  expect(await stage.calls()).toEqual([['navigate', 1, 1, 'page-2']])
})

test('an object that starts an animation does so once, and what it shows can be clicked then', async () => {
  const page = { ...state, page: 2 }
  await stage.render(page, { listens: true })
  expect(await hotspots()).toEqual(['trigger 按钮'])
  await stage.page.getByRole('button', { name: '按钮' }).click({ force: true })
  expect(await stage.calls()).toEqual([['activateTrigger', 2, 1, 'button']])
  await stage.render({ ...page, activeAnimationTriggers: ['button'] }, { listens: true })
  expect(await hotspots()).toEqual(['link 答案', 'trigger 答案'])
  // Nothing but triggers: a click elsewhere on the page must not leave it.
  expect(await stage.page.locator('#stage [data-slide-advance]').count()).toBe(0)
})
