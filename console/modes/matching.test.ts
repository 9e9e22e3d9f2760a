import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { HymnFrame } from '../../common/frames/hymn.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import type { ScriptureFrame } from '../../common/frames/scripture.ts'
import { closeBrowser, openPart } from '../../testing/browser.ts'
import type * as Part from './matching.ts'

declare const part: typeof Part

let page: Page
beforeAll(async () => {
  page = (await openPart('console/modes/matching.ts')).page
})
afterAll(closeBrowser)

const live = (frame: object) => ({ frameId: 'f', ...frame }) as LiveState

const showsPassage = (frame: LiveState | undefined, previewed: ScriptureFrame, comparison: object): Promise<boolean> =>
  page.evaluate(([first, second, other]) => part.showsPassage(first, second, () => other), [
    frame,
    previewed,
    comparison,
  ] as const)

const passage: ScriptureFrame = {
  ranges: [{ from: 3, to: 5 }],
  bibleVersion: 'cuvs',
  scriptureRevision: 6,
  queue: false,
}
const english = [{ version: 'niv', language: 'en' as const, groups: [] }]

test.each<[string, object, object, boolean]>([
  ['the same passage', passage, {}, true],
  ['an older frame without edition, revision and queue flag', { ranges: passage.ranges }, {}, true],
  ['the last passage of a queue', { ...passage, queue: true }, {}, true],
  ['another range', { ...passage, ranges: [{ from: 3, to: 6 }] }, {}, false],
  ['another edition', { ...passage, bibleVersion: 'cuvt' }, {}, false],
  ['an edited copy', { ...passage, manualEditId: 'e' }, {}, false],
  ['another layout', { ...passage, scriptureVerseLayout: 'continuous' }, {}, false],
  ['a comparison that the preview lacks', { ...passage, scriptureTranslations: english }, {}, false],
  ['the same comparison', { ...passage, scriptureTranslations: english }, { scriptureTranslations: english }, true],
  [
    'the same comparison side by side',
    { ...passage, scriptureTranslations: english, scriptureComparisonLayout: 'columns' },
    { scriptureTranslations: english },
    false,
  ],
])('a live passage is previewed: %s', async (_, frame, comparison, expected) => {
  expect(await showsPassage(live(frame), passage, comparison)).toBe(expected)
})

test('an empty scripture preview shows neither a quick page nor black', async () => {
  for (const kind of ['quick-page', 'black', 'hymn']) {
    expect(await showsPassage(live({ kind }), { ...passage, ranges: [] }, {})).toBe(false)
  }
  expect(await showsPassage(undefined, passage, {})).toBe(false)
})

const song: HymnFrame = {
  kind: 'hymn',
  songId: 's:1',
  songRevision: 'r',
  title: '晨光颂',
  format: 'lyrics',
  sections: [{ lines: ['清晨的光'] }],
}

test.each<[string, Partial<HymnFrame>, boolean]>([
  [
    'defaults spelled out',
    { lyricTitlePage: false, lyricCredits: { text: '', hideCreditLines: false }, lyricStyle: {} },
    true,
  ],
  ['another screen', { lyricPage: 0 }, false],
  ['an edited style', { lyricStyle: { size: 120 } }, false],
  ['another note for the stage', { sections: [{ lines: ['清晨的光'], stageNote: '合唱' }] }, false],
  ['another revision', { songRevision: 'r2' }, false],
])('a live song is previewed: %s', async (_, change, expected) => {
  const frames = [live(song), { ...song, ...change }] as const
  expect(await page.evaluate(([first, second]) => part.showsHymn(first, second), frames)).toBe(expected)
})

test('a slide without a step stands at its first', async () => {
  const slide = { kind: 'presentation', deckId: 'd', revision: 'r', title: '', page: 1, pages: 3 } as const
  const shown = (step: number) =>
    page.evaluate(([first, second]) => part.showsSlide(first, second), [live(slide), { ...slide, step }] as const)
  expect([await shown(1), await shown(2)]).toEqual([true, false])
})
