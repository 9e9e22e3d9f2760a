// The passages on one screen and the recent list, over the real publishing of frames.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { openConsole } from '../testing/console-page.ts'

/**
 * Drives the console page through its own buttons and through `part`, then compares the drawn
 * rows, the stored live frame and the saved preferences. A single page serves all the tests, and
 * what one leaves on the screens or in the recent list is where the next begins, so their order
 * matters. The helpers that read the page's lists and the hint draw first; `live` and `preference`
 * read the storage directly.
 */
declare const part: typeof consoleEntry

let opened: PartPage
let page: Page

/** Ten verses of one chapter; the first three stand on the screens. */
beforeAll(async () => {
  opened = await openConsole({ width: 1600, preferences: { 'hanxing-console-mode-v1': '"bible"' } })
  page = opened.page
  await page.evaluate(() => {
    part.openScreen()
    const { panelState } = part
    panelState.bibleEdition = { id: 'niv', title: 'English', language: 'en', file: '', sha256: '', revision: 'niv:1' }
    // The index is the position in this list and the verse number is one higher: position 4 is
    // John 3:5, and the range 0 to 2 is John 3:1–3.
    panelState.verses = Array.from({ length: 10 }, (_, index) => ({
      id: 'JOH',
      chapter: 3,
      number: index + 1,
      text: `Verse ${index + 1}`,
      index,
      key: '',
      bibleVersion: 'niv',
      scriptureRevision: 'niv:1',
      bookName: 'John',
      language: 'en' as const,
    }))
  })
})
// Page errors are collected over the whole run and checked once at the end.
afterAll(() => expect(opened.errors).toEqual([]))

/**
 * Takes positions, not verse numbers; with one argument the selection is a single verse.
 */
const select = (from: number, to = from) =>
  page.evaluate(([from, to]) => part.choose(part.panelState.verses[from!]!, part.panelState.verses[to!]!), [from, to])
/** What has changed is drawn a moment later, on a busy machine after the next look at the page. */
const draw = () => page.evaluate(() => part.drawNow())
const rows = () => draw().then(() => page.locator('#queue-list .row-text').allInnerTexts())
const live = () => page.evaluate(() => JSON.parse(part.localState.getItem('hanxing-live-v1') ?? 'null'))
const preference = (key: string) => page.evaluate(key => JSON.parse(part.localState.getItem(key) ?? 'null'), key)
const state = () => draw().then(() => page.getAttribute('#queue-hint', 'data-state'))
const recent = () => draw().then(() => page.locator('#recent-list .row-text').allInnerTexts())

test('new passages wait in a draft; the screens change only by a push', async () => {
  await page.evaluate(() => {
    const { verses } = part.panelState
    // The text and the translated verse differ from what the verse list would give for this range,
    // so later checks can tell whether they were carried along or looked up anew.
    part.screens.publish({
      kind: 'scripture',
      ranges: [{ from: 0, to: 2 }],
      groups: [verses.slice(0, 3).map(verse => ({ ...verse, text: 'Edited' }))],
      scriptureTranslations: [{ version: 'cuvs', language: 'zh-CN', groups: [[verses[9]!]] }],
      bibleVersion: 'niv',
      scriptureRevision: 'niv:1',
      scroll: 0.5,
      textZoom: 120,
    })
  })
  await select(4)
  // Selecting John 3:5 alone adds nothing: without a draft the rows come from the live frame.
  expect([await rows(), await state()]).toEqual([['John 3:1–3'], 'live'])
  await page.click('#add-to-queue')
  // By now the button may be marked as disabled through ARIA, and Playwright would wait for it to
  // be enabled; `force` skips that wait. The handler finds the range in the draft and returns, so
  // there are still two rows.
  await page.click('#add-to-queue', { force: true })
  expect([await rows(), await state()]).toEqual([['John 3:1–3', 'John 3:5'], 'ready'])
  expect((await live()).ranges).toEqual([{ from: 0, to: 2 }])
  // The key ends in the edition's id because the edition isn't `cuvs`. The revision is saved with
  // the ranges, so that a draft made for a replaced text can be dropped when it is read.
  expect(await preference('hanxing-same-screen-draft-v1:niv')).toEqual({
    revision: 'niv:1',
    ranges: [
      { from: 0, to: 2 },
      { from: 4, to: 4 },
    ],
  })
  expect(await page.textContent('#clear-queue')).toBe('取消')
  // With a draft present this button gives the live ranges back to the editing code, which sees no
  // difference and drops the draft along with its saved record.
  await page.click('#clear-queue')
  // The second half of a double click doesn't take away what is on the screens.
  await page.dispatchEvent('#clear-queue', 'click', { detail: 2 })
  expect([await rows(), await state()]).toEqual([['John 3:1–3'], 'live'])
  expect(await preference('hanxing-same-screen-draft-v1:niv')).toBeNull()
})

test('a queue on the screens is reordered in place, with its own text and translations', async () => {
  await page.evaluate(() => {
    const frame = JSON.parse(part.localState.getItem('hanxing-live-v1')!)
    // Ranges, groups and each translation's groups are matched by position, so all three grow
    // together. The empty translation group stands for a passage that has no translated verses.
    frame.ranges.push({ from: 5, to: 5 })
    frame.groups.push([part.panelState.verses[5]])
    frame.scriptureTranslations[0].groups.push([])
    part.screens.publish({ ...frame, kind: 'scripture', manualEditId: 'edit' })
  })
  await select(5)
  expect(await rows()).toEqual(['John 3:1–3', 'John 3:6'])
  // There is no draft here, so the move is published at once.
  await page.click('[aria-label="下移 John 3:1–3"]')
  expect(await rows()).toEqual(['John 3:6', 'John 3:1–3'])
  // The button that moved it is now off, so the other one of the same passage takes the focus.
  const focusedAction = () => page.evaluate(() => document.activeElement?.ariaLabel)
  expect(await focusedAction()).toBe('上移 John 3:1–3')
  // Whatever else draws the list anew, the keyboard stays where it was.
  await page.evaluate(() => part.drawNow())
  expect(await focusedAction()).toBe('上移 John 3:1–3')
  const frame = await live()
  // The edited passage went from position 0 to 1 and took its wording with it; a fresh lookup
  // would give "Verse 1".
  expect(frame.groups[1][0].text).toBe('Edited')
  // The lengths were 1 and 0 before the move, so the translation's groups have changed places too.
  expect(frame.scriptureTranslations[0].groups.map((group: unknown[]) => group.length)).toEqual([0, 1])
  // Scrolling starts again at 0, while the zoom and the edit id are taken over from the live
  // frame. `queue` is true because there are two ranges.
  expect([frame.scroll, frame.textZoom, frame.queue, frame.manualEditId]).toEqual([0, 120, true, 'edit'])
  expect(await preference('hanxing-draft-queue-v1:niv')).toHaveLength(2)

  await page.evaluate(() => {
    // While a scene is ending the removal must be refused, and both rows stay; the same click
    // works once the flag is off.
    part.outputState.endingScene = true
  })
  await page.click('[aria-label="移除 John 3:6"]')
  expect(await rows()).toHaveLength(2)
  await page.evaluate(() => {
    part.outputState.endingScene = false
  })
  await page.click('[aria-label="移除 John 3:6"]')
  expect([await rows(), (await live()).ranges]).toEqual([['John 3:1–3'], [{ from: 0, to: 2 }]])
})

test('clearing remembers the queue first; reopening it changes no screen', async () => {
  await page.click('#workbench-toggle[aria-expanded="false"], #recent-panel > summary')
  await page.click('#clear-queue')
  expect([await rows(), await state()]).toEqual([[], 'empty'])
  // Clearing publishes a scripture frame with no ranges.
  expect((await live()).ranges).toEqual([])
  // The row has two lines of text: the passage, then a note with the number of passages cleared.
  expect((await recent()).map(text => text.split('\n'))).toEqual([['John 3:1–3', '已清空同屏经文 · 1 段']])

  // Puts position 8, John 3:9, on the screens directly, so that the recent entry and the live
  // passage differ.
  await page.evaluate(() =>
    part.screens.publish({
      kind: 'scripture',
      ranges: [{ from: 8, to: 8 }],
      bibleVersion: 'niv',
      scriptureRevision: 'niv:1',
    }),
  )
  const before = await live()
  await page.click('#recent-list .row')
  // What stood on the screens joins the list before its place is taken.
  expect((await recent()).map(text => text.split('\n')[0])).toEqual(['John 3:9', 'John 3:1–3'])
  // Reopening fills the preview and leaves the live frame exactly as it was.
  expect(await live()).toEqual(before)
  expect(await page.evaluate(() => part.panelState.preview.ranges)).toEqual([{ from: 0, to: 2 }])
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('recent-list')
})

test('the list keeps the newest ten, each once, and hides passages of other editions', async () => {
  const result = await page.evaluate(() => {
    const passage = (from: number, bibleVersion: string) =>
      part.rememberRecent({
        kind: 'scripture',
        ranges: [{ from, to: from }],
        bibleVersion,
        scriptureRevision: `${bibleVersion}:1`,
      })
    // Ten different passages fill the list to its limit.
    for (let from = 0; from < 10; from++) passage(from, 'niv')
    // Position 3 is in the list already. Remembering it again moves it forward instead of adding a
    // second entry, which is why the first row below reads John 3:4.
    passage(3, 'niv')
    // This one takes up one of the ten stored places but isn't drawn while the `niv` edition is
    // chosen, which leaves nine rows.
    passage(0, 'cuvs')
    return {
      black: part.rememberRecent({ kind: 'black' }),
      video: part.rememberRecent({ kind: 'video', mediaId: 'a', title: '' }),
      stored: part.recentEntries().length,
    }
  })
  expect(result).toEqual({ black: false, video: true, stored: 10 })
  expect(await recent()).toHaveLength(9)
  expect((await recent())[0]).toContain('John 3:4')
  expect(await page.textContent('#recent-count')).toBe('9 条')
})

test('a queue that cannot be remembered stays on the screens', async () => {
  const ranges = await page.evaluate(() => {
    // Replacing the save function, clicking and restoring it happen in one synchronous script, so
    // nothing else on the page meets the failing save.
    const { save } = window.localPreferences
    window.localPreferences.save = () => ({ ok: false, error: 'full', name: 'StorageError' })
    document.querySelector<HTMLElement>('#clear-queue')?.click()
    window.localPreferences.save = save
    // Read straight after the click: the passage from the earlier test must still be the one sent,
    // since clearing stops when remembering fails.
    return part.outputState.sent && 'ranges' in part.outputState.sent && part.outputState.sent.ranges
  })
  expect(ranges).toEqual([{ from: 8, to: 8 }])
  expect(await page.textContent('#search-feedback')).toBe('无法保存最近投影记录，请检查浏览器的本地存储。')
})

test('what is gone from the library says so when it is reopened', async () => {
  await page.evaluate(() => {
    // Neither the deck nor the song was ever stored on this page, so both entries point at
    // documents that can't be found.
    part.rememberRecent({
      kind: 'presentation',
      deckId: 'd',
      revision: 'r',
      title: 'Deck',
      page: 2,
      pages: 3,
    })
    part.rememberRecent({ kind: 'hymn', songId: 's', songRevision: 'r', title: 'Song', format: 'lyrics' })
  })
  await page.click('[aria-label="恢复 Song"]')
  // Polled because the message may come some time after the click.
  await expect.poll(() => page.textContent('#search-feedback')).toBe('这首诗歌已不在本机诗库中。')
  await page.click('[aria-label="恢复 Deck"]')
  await expect.poll(() => page.textContent('#search-feedback')).toBe('这份幻灯片已不在本机。')
  // The console changes to the presentation mode even though the deck is gone.
  expect(await page.evaluate(() => part.consoleState.mode)).toBe('presentation')
  await page.evaluate(() => part.forgetRecentDocument('d'))
  expect((await recent())[0]).toContain('Song')
})
