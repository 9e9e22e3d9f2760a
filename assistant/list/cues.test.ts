/*
 * Checks how one cue is judged and placed, mostly by calling the pure functions of `cues.ts` on
 * cues made by hand. Sources are compared both as keys and as songs, since two songs can share a
 * key. Places are tested on short lists, where the two neighbours of a position decide which
 * document's run it lies in. One test needs a real page, because pinning goes through the
 * operations and the shared state of the list.
 */
import { expect, test } from 'vitest'
import type { Cue } from '../../common/flow-records.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import { countdownCue, hymnCue, mediaCue, openLists, pageCue } from '../../testing/flows.ts'
import {
  copyDocumentOrder,
  documentPage,
  durationText,
  flowDocumentAt,
  isBackground,
  isTemporary,
  lengthText,
  moveCue,
  normalize,
  pageKey,
  sameSource,
  shortcutSource,
} from './cues.ts'
import { matchesFrame } from './targets.ts'

declare const part: typeof assistantPart

const deck = { kind: 'presentation', deckId: 'deck', revision: 'first', title: 'Sermon', page: 1, pages: 9 } as const
/**
 * Two runs can come from the same document: `flowDocumentAt` compares this id and not `deckId`, so
 * 'x' and 'y' stay apart.
 */
const run = (id: string) => ({ flowDocument: { id, deckId: 'deck', title: 'Sermon' } })

test('sound plays in the background and film on the screens, unless the cue says otherwise', () => {
  // An explicit undefined makes `runMode` fall back to the kind: audio gives 'background', video
  // gives 'screen'.
  const modes = { runMode: undefined }
  expect(isBackground(mediaCue('a', 'audio', 'Prelude', 'a', modes))).toBe(true)
  expect(isBackground(mediaCue('a', 'video', 'Film', 'a', modes))).toBe(false)
  expect(isBackground(mediaCue('a', 'video', 'Film', 'a', { runMode: 'background' }))).toBe(true)
  expect(isBackground(hymnCue('a', 'Song'))).toBe(false)
})

test('cues and pages of earlier versions are known by their ids and numbers', () => {
  expect(isTemporary({ id: 'slide:deck:first:1' })).toBe(false)
  expect(isTemporary({ id: 'other' })).toBe(true)
  // A stored `false` wins over the id, because `??` falls back only on null and undefined.
  expect(isTemporary({ id: 'other', temporary: false })).toBe(false)
  expect(pageKey(pageCue(deck, 3, { pageKey: undefined }))).toBe('legacy:3')
  expect(documentPage(pageCue({ ...deck, quickUse: true }, 1))).toBe(false)
})

test('the same song in another format is another source', () => {
  const song = hymnCue('a', 'Song')
  const score = { ...song, state: { ...song.state, format: 'staff' as const } }
  // `song` and `score` share their `songId`, so the format alone keeps their keys apart.
  expect(
    new Set([song, score, mediaCue('b', 'audio', 'x'), mediaCue('b', 'video', 'x')].map(shortcutSource)).size,
  ).toBe(4)
  // The title is no part of the key, so a renamed song keeps its source.
  expect(shortcutSource(hymnCue('a', 'Another title'))).toBe(shortcutSource(song))
})

test('another song with the same number is a source of its own, and moves no place', () => {
  const song = hymnCue('a', '奇异恩典')
  // Number and format stay the same, so both have one shortcut key. `sameSource` has to compare
  // the songs themselves to tell them apart.
  const other = { ...song.state, songRevision: 'imported', title: '晨光颂', sections: [{ lines: ['清晨的光'] }] }
  expect(sameSource(song, { ...song, state: other })).toBe(false)
  expect(matchesFrame(song, other, new Map())).toBe(false)
  // Words and revision still differ here. The title that cue and frame now share is what makes the
  // frame count as this song after a correction.
  const renamed = { ...song, title: '开场诗歌' }
  expect(matchesFrame(renamed, { ...other, title: '开场诗歌' }, new Map()), 'corrected since').toBe(true)
})

test('a countdown that was changed since is pinned anew, in place of the former one', async () => {
  const { page } = await openLists()
  const countdown = countdownCue('c', '会前', 600)
  // `task.id` is unchanged and is the whole key of a countdown, so the second pin meets the first
  // one as its own source.
  const changed = { ...countdown, duration: 300, task: { ...countdown.task, revision: 'changed', seconds: 300 } }
  const pinned = await page.evaluate(
    async cues => {
      for (const cue of cues) await part.operations.addShortcut(cue)
      return part.state.shortcuts.map(({ duration }) => duration)
    },
    [countdown, changed],
  )
  expect(pinned).toEqual([300])
})

test('what is put between two cues of a document belongs to it, at its edges it does not', () => {
  const list: Cue[] = [
    pageCue(deck, 1, run('x')),
    pageCue(deck, 2, run('x')),
    pageCue(deck, 1, run('y')),
    hymnCue('a', 'Song'),
  ]
  // Index 1 lies between two cues of 'x'. Index 0 has nothing before it, 2 lies between 'x' and
  // 'y', 3 has a song behind it, and 4 is the end of the list.
  expect([0, 1, 2, 3, 4].map(index => flowDocumentAt(list, index)?.id)).toEqual([
    undefined,
    'x',
    undefined,
    undefined,
    undefined,
  ])
})

test('a document is copied as one run of new cues', () => {
  const order = [pageCue(deck, 1), hymnCue('a', 'Song', [], { temporary: true })]
  const copy = copyDocumentOrder(deck, order)
  expect(copy.map(({ temporary, flowDocument }) => [temporary, flowDocument])).toEqual([
    [false, { id: expect.any(String), deckId: 'deck', title: 'Sermon' }],
    [false, copy[0]?.flowDocument],
  ])
  // Two former ids and two new ones: a copy that kept an id would bring the size below 4.
  expect(new Set([...order, ...copy].map(({ id }) => id)).size).toBe(4)
})

test('lengths and search keys', () => {
  // 125.7 seconds are 2 minutes and 5.7 seconds, and both parts are rounded down. Minutes run on
  // past 59, so an hour is '60:00'.
  expect([125.7, 3600, Number.NaN, undefined].map(durationText)).toEqual(['2:05', '60:00', '', ''])
  const countdown = countdownCue('c', '会前', 600)
  // The cue still carries its duration of 600, which must not be shown once the timing is 'clock'.
  const untilNoon = { ...countdown, task: { ...countdown.task, timing: 'clock' as const, clock: '12:00' } }
  expect([countdown, untilNoon].map(lengthText)).toEqual(['10:00', '到 12:00'])
  // NFKC turns the full-width letter and the ideographic space into plain ones. The zero-width
  // space and the soft hyphen are format characters, which `\s` alone would leave in.
  expect(normalize(' Ａmazing  Grace, \u200b奇异\u3000恩\u00ad典 ')).toBe('amazinggrace,奇异恩典')
})

test('a moved cue has found its place, and belongs to the document that it then stands in', () => {
  const lost = hymnCue('a', 'Song', [], { missingPageAnchor: 'page-9' })
  const list: Cue[] = [
    lost,
    pageCue(deck, 1, run('x')),
    pageCue(deck, 2, run('x')),
    pageCue({ ...deck, deckId: 'other' }, 1),
  ]
  // `to` counts in the list without the moved cue. From 0 to 1 the song lands between the two
  // pages of 'x', from 0 to 2 behind the second one, at the edge of the run.
  const moved = (from: number, to: number) =>
    moveCue(list, from, to).map(({ id, flowDocument, missingPageAnchor }) => [id, flowDocument?.id, missingPageAnchor])
  expect(moved(0, 1)[1]).toEqual(['a', 'x', undefined])
  expect(moved(0, 2)[2]).toEqual(['a', undefined, undefined])
  // A document's page keeps its run wherever it goes, even to the front, where `flowDocumentAt`
  // would answer undefined.
  expect(moved(2, 0)[0]).toEqual(['deck-2', 'x', undefined])
})
