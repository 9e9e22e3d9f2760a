/*
 * Checks when a previewed song or slide counts as the one on the screens. The module is opened in
 * a page once for all tests, and each comparison runs there on frames handed over as plain data.
 * The rows take one live song and change a single aspect of its preview.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type { HymnFrame } from '../../common/frames/hymn.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import { openPart } from '../../testing/browser.ts'
import type * as Part from './matching.ts'

declare const part: typeof Part

let page: Page
beforeAll(async () => {
  page = (await openPart('console/modes/matching.ts')).page
})

const live = (frame: object) => ({ frameId: 'f', ...frame }) as LiveState

const song: HymnFrame = {
  kind: 'hymn',
  songId: 's:1',
  songRevision: 'r',
  title: '晨光颂',
  format: 'lyrics',
  sections: [{ lines: ['清晨的光'] }],
}

// Missing fields and their spelled-out defaults must be equal, but a lyricPage of 0 is not the
// same as none: hymnDetails turns a missing one into null and keeps the 0.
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
  // The live slide has no step, which counts as 1, so step 1 matches and step 2 does not.
  const slide = { kind: 'presentation', deckId: 'd', revision: 'r', title: '', page: 1, pages: 3 } as const
  const shown = (step: number) =>
    page.evaluate(([first, second]) => part.showsSlide(first, second), [live(slide), { ...slide, step }] as const)
  expect([await shown(1), await shown(2)]).toEqual([true, false])
})
