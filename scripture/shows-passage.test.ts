/*
 * Checks when a live frame counts as the passage in the preview. The function runs in a browser
 * page that is opened once for all tests, so each call sends plain data there and brings back a
 * boolean. The table changes one base passage a little at a time, which shows which differences
 * matter.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type { LiveState } from '../common/frames/live-state.ts'
import type { ScripturePassage } from '../common/frames/scripture.ts'
import { openPart } from '../testing/browser.ts'
import type * as Part from './shows-passage.ts'

/**
 * Declared for the types only: the name is used inside the function that runs in the page.
 */
declare const part: typeof Part

let page: Page
beforeAll(async () => {
  page = (await openPart('scripture/shows-passage.ts')).page
})

/**
 * The frame's own fields come last, so a test can replace the kind.
 */
const live = (frame: object) => ({ frameId: 'f', kind: 'scripture', ...frame }) as LiveState

/**
 * A function can't be sent to the page, so the comparison travels as data and is wrapped in a
 * function there.
 */
const showsPassage = (
  frame: LiveState | undefined,
  previewed: ScripturePassage,
  comparison: object,
): Promise<boolean> =>
  page.evaluate(([first, second, other]) => part.showsPassage(first, second, () => other), [
    frame,
    previewed,
    comparison,
  ] as const)

const passage: ScripturePassage = {
  ranges: [{ from: 3, to: 5 }],
  bibleVersion: 'cuvs',
  scriptureRevision: 6,
  queue: false,
}
const english = [{ version: 'niv', language: 'en' as const, groups: [] }]

// Each row gives the live frame, the comparison set for the preview, and the answer. The previewed
// passage is always the base one, so an absent edition or revision and a different queue flag must
// not count as differences.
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
  // None of these frames has ranges, and neither has the preview; having none in common must not
  // pass for a match.
  for (const kind of ['quick-page', 'black', 'hymn']) {
    expect(await showsPassage(live({ kind }), { ...passage, ranges: [] }, {})).toBe(false)
  }
  expect(await showsPassage(undefined, passage, {})).toBe(false)
})
