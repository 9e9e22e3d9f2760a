/*
 * Tests storing and loading of hymns in a browser page, with a fresh page and library for each
 * test. Requests go to `answerHymns` first and to the test library if that has no answer, and
 * `held` can delay chosen answers so that loads and writes overlap in a known order. The page
 * keeps one catalog and its state in `shown`, whose drawing functions do nothing, so the tests
 * read the state itself.
 */
import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import type * as hymnLibrary from '../testing/hymn-library.ts'
import { answerHymns } from '../testing/hymns.ts'
import { createTestLibrary, type TestLibrary } from '../testing/library.ts'
import type { HymnCalls } from './library/area.ts'
import type { HymnState } from './library/state.ts'

declare const part: typeof hymnLibrary
/** What the area's panes would draw. */
declare const shown: { state: HymnState; load: HymnCalls['load']; titles(): string[] }

let testLibrary: TestLibrary
let opened: PartPage
let page: Page
/** Requests wait as long as one of these fits their path or body. */
let held: RegExp[]
let release: () => void

beforeEach(async () => {
  testLibrary = createTestLibrary()
  held = []
  let released = Promise.withResolvers<void>()
  // Frees the requests that wait now and prepares a new promise for later ones. Emptying `held`
  // alone stops further requests from waiting but frees none.
  release = () => {
    held = []
    released.resolve()
    released = Promise.withResolvers()
  }
  opened = await openPart('testing/hymn-library.ts', {
    async handle(request) {
      // A body can be read once, so a clone is read here and the handlers get the request
      // untouched.
      const asked = new URL(request.url).pathname + (await request.clone().text())
      const answer = answerHymns(request) ?? (await testLibrary.library.handle(request))
      // The answer is made before the wait, so a held request brings what was true when it was
      // asked, not when it is released.
      if (held.some(each => each.test(asked))) await released.promise
      return answer
    },
  })
  page = opened.page
  await page.evaluate(() => {
    const state = part.createHymnState()
    const { load } = part.createCatalog({ state, render() {}, replaceSelected() {} })
    Object.assign(window, { shown: { state, load, titles: () => state.songs.map(({ title }) => title) } })
  })
})
afterEach(async () => {
  await opened.close()
  testLibrary.remove()
})

const content = (title: string) => ({ title, source: '', lyrics: [], scores: { numbered: ['page'], staff: [] } })
const addHymn = (title: string, book?: string) =>
  page.evaluate(([content, book]) => part.writeCustomHymn(undefined, content, new File(['scan'], 'a.png'), book), [
    content(title),
    book,
  ] as const)
const keys = (space: string) => testLibrary.library.execute({ action: 'keys', space })

// Deleting `custom:1` also removes its edit, but its number is not given out again: the next hymn
// is `custom:2`. Another hymnal counts for itself and starts at 1.
test('numbers are handed out once, and a deleted hymn leaves its pictures', async () => {
  const first = await addHymn('一')
  await page.evaluate(
    song =>
      part.writeOverride(`${song.id}:lyrics`, undefined, { id: `${song.id}:lyrics`, revision: 'r', sections: [] }),
    first,
  )
  // Without new content the call deletes the hymn.
  await page.evaluate(song => part.writeCustomHymn(song), first)
  expect([keys('hymnSongs'), keys('hymnOverrides')]).toEqual([[], []])
  expect(keys('hymnScores')).toContain('page')
  const [second, other] = [await addHymn('二'), await addHymn('三', 'user-hymnal-1')]
  expect([first.id, second.id, other.id]).toEqual(['custom:1', 'custom:2', 'user-hymnal-1:1'])

  const renamed = await page.evaluate(song => part.writeCustomHymn(song, { title: '新名' }), second)
  expect(renamed).toMatchObject({ ...second, title: '新名', revision: expect.not.stringMatching(second.revision) })
  // `second` still carries the revision from before the renaming, so this write is too late and
  // must be refused.
  const late = page.evaluate(song => part.writeCustomHymn(song, { title: '旧名' }), second)
  await expect(late).rejects.toThrow('这首诗歌已在其他窗口修改或删除，请刷新后再试。')
})

/** Saves words for a song; gives the name and message of a refusal. */
const saveWords = (songId: string, expected?: string, revision?: string) =>
  page.evaluate(
    async ([songId, expected, revision]) => {
      const id = `${songId}:lyrics`
      // Without a revision there is no override, which takes the stored edit back.
      const override = revision ? { id, revision, sections: [{ lines: [revision] }] } : undefined
      const scan = new File([revision ?? ''], 'b.png')
      // Only the first page brings a file to store; the second names a page by `localScore`.
      return part.writeOverride(id, expected, override, [[{ image: 'scan' }, scan], [{ localScore: '1-1.png' }]]).then(
        () => 'saved',
        error => `${error.name}: ${error.message}`,
      )
    },
    [songId, expected, revision] as const,
  )

// `expected` is the revision that the editor started from, and undefined means that there was no
// edit. After `first` is saved, a second save that expects none is a conflict, while one that
// expects `first` goes through.
test('a local edit is saved over the one that was opened, and over no other', async () => {
  expect(await saveWords('new:1', undefined, 'first')).toBe('saved')
  const conflict = 'OverrideConflict: 本机修改已在另一个窗口更新，请重新打开编辑后再试。'
  expect(await saveWords('new:1', undefined, 'second')).toBe(conflict)
  expect(await saveWords('new:1', 'first', 'second')).toBe('saved')
  expect(keys('hymnScores')).toEqual(['scan'])
  expect(await saveWords('new:1', 'second')).toBe('saved')
  expect(await saveWords('new:1'), 'nothing to take back').toBe('saved')
  expect(keys('hymnOverrides')).toEqual([])
  const gone = 'OverrideConflict: 自建诗歌已在另一个窗口删除，请刷新后再试。'
  // No personal hymn was added in this test, so there is nothing that the edit could belong to.
  expect(await saveWords('custom:1', undefined, 'first')).toBe(gone)
})

const load = () => page.evaluate(() => shown.load())
const titles = () => page.evaluate(() => shown.titles())

test('a load that is overtaken shows nothing, and ends with the newer one', async () => {
  held = [/yage\.json/]
  const hanging = load()
  await page.waitForRequest(/yage\.json/)
  // The first load goes on waiting for `release`; only the second one may now pass without a stop.
  held = []
  await addHymn('新歌')
  await load()
  const before = await titles()
  expect(before).toContain('新歌')
  release()
  // The overtaken load has to finish as well, or this line would wait for ever, and its older
  // songs must not replace the list.
  await hanging
  expect(await titles()).toEqual(before)
})

test('what is saved while a load runs stays', async () => {
  const song = await addHymn('旧名')
  held = [/yage\.json/]
  const loading = load()
  await page.waitForRequest(/yage\.json/)
  // The load may have read the old name by now, so its end must not undo the renaming.
  await page.evaluate(song => part.writeCustomHymn(song, { title: '新名' }), song)
  release()
  await loading
  expect(await titles()).toContain('新名')
})

test('a reload that fails keeps the songs that were there', async () => {
  await addHymn('自己的歌')
  await load()
  const before = await titles()
  const { library } = testLibrary
  // The handler looks up `library` at each request, so this swap makes the next load fail and the
  // one after line-up is restored succeed.
  testLibrary.library = { ...library, handle: async () => new Response('{"error":"资料库正忙"}', { status: 500 }) }
  await load()
  expect(await titles()).toEqual(before)
  expect(await page.evaluate(() => shown.state.libraryMessage)).toBe('资料库正忙')
  testLibrary.library = library
  await load()
  expect(await page.evaluate(() => shown.state.libraryMessage)).toBe('')
})
