// The hymn library as the operator meets it in the console.
import type { Page } from 'playwright-core'
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import type { HymnFrame } from '../common/frames/hymn.ts'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { type ConsoleOptions, openConsole } from '../testing/console-page.ts'
import { answerHymns, leaveSong } from '../testing/hymns.ts'

declare const part: typeof consoleEntry

/**
 * The page that tests without special needs have in common. `opened` and `page` point to it until
 * a test calls openHymns, which turns them to a page of its own.
 */
let shared: PartPage
let opened: PartPage
let page: Page

/** For one test alone, which closes it. */
async function openHymns(options: ConsoleOptions = {}): Promise<void> {
  // The options come last, so a handler among them replaces answerHymns altogether.
  opened = await openConsole({ handle: answerHymns, ...options })
  page = opened.page
  await page.click('#mode-hymns')
}
beforeAll(async () => {
  await openHymns()
  shared = opened
})
// Turns back to the shared page after a test that had its own, and leaves the song that the test
// before may have opened.
beforeEach(async () => {
  opened = shared
  page = opened.page
  await leaveSong(page)
})
// `opened` is still the page that the test worked with, shared or its own, so an error in either
// fails that test.
afterEach(() => expect(opened.errors).toEqual([]))

/**
 * The text of a row has its label, its hymnal and, where words matched, the line, parted by line
 * breaks; `titles` keeps the first of them.
 */
const rows = () => page.locator('.hymn-result > .row').allInnerTexts()
const titles = async () => (await rows()).map(text => text.split('\n')[0])
const open = (title: string) => page.click(`.hymn-result > .row:has-text("${title}")`)
const heading = () => page.locator('#hymn-title').innerText()
/**
 * The label goes first because a star button is known by it; a row without one is told by its
 * text.
 */
const focused = () => page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent)
const current = () => page.evaluate(() => part.consoleState.hymnWorkspace!.current())
const preference = (key: string) => page.evaluate(key => part.localState.getItem(key), key)

test('a text finds songs with the line that holds it, and Enter opens the only one or leads to the first', async () => {
  // Waits until the hymnal is listed, since the page opens before its songs have come.
  await expect.poll(titles).toHaveLength(9)
  await page.fill('#search', '江河')
  await expect
    .poll(rows)
    .toEqual([
      '第 2 首 活水涌流\n赞美诗（新编）\n歌词：活水的江河',
      '第 3 首 平安如江河\n赞美诗（新编）\n歌词：平安如江河',
      '第 10 首 旷野之路\n赞美诗（新编）\n歌词：沙漠有江河',
    ])
  // Three songs match, so Enter just moves the focus to the first. Further down one song alone
  // matches and Enter opens it.
  await page.press('#search', 'Enter')
  expect(await focused(), 'of several the operator chooses').toContain('活水涌流')
  await page.press('#search', 'ArrowDown')
  await page.keyboard.press('End')
  expect(await focused()).toContain('旷野之路')
  await open('平安如江河')
  expect(await heading()).toBe('平安如江河')
  await page.fill('#search', '更像你样式')
  await page.press('#search', 'Enter')
  expect(await heading()).toBe('更深经历')
  expect(await page.locator('#hymn-book-select').innerText(), 'the picker follows').toContain('雅歌（700首）')
  await page.fill('#search', '谷中')
  // The key follows the typing at once, without a wait for the list, so the search has to catch up
  // before the focus moves into it.
  await page.press('#search', 'ArrowDown')
  expect(await focused(), 'the list is that of the typed text').toContain('谷中百合')
  await page.click('#hymn-clear-search')
  // The picker moved to the other hymnal with the song opened by Enter, so the cleared search
  // lists the three songs of that one.
  expect(await titles()).toHaveLength(3)
  expect(await focused()).toBe('查找诗歌')
  await expect.poll(() => preference('hanxing:hymn-selection-v1')).toBe('{"id":"yage:12","format":"lyrics"}')
})

/**
 * Replaces the index of one hymnal by 250 songs without pages and leaves the other requests to
 * answerHymns.
 */
const manySongs: ConsoleOptions['handle'] = request => {
  if (!request.url.endsWith('/local-hymns/new.json')) return answerHymns(request)
  const entries = Array.from({ length: 250 }, (_, index) => ({
    number: `${index + 1}`,
    title: `歌 ${index + 1}`,
    pages: [],
  }))
  return Response.json({ entries })
}

test('a long list grows as it is read, and stays in place while stars are set', async () => {
  await openHymns({ handle: manySongs })
  const progress = () => page.locator('#hymn-results > .empty-text').innerText()
  await expect.poll(progress).toBe('已显示 100 首，继续下滑加载')
  // Row 99, counted from 0, is the last of the first hundred, so the arrow key can reach song 101
  // only if the list grows for it.
  await page.locator('.hymn-result > .row').nth(99).focus()
  await page.keyboard.press('ArrowDown')
  expect(await focused()).toBe('第 101 首 歌 101')
  await page.locator('#hymn-results').evaluate(list => list.scrollTo(0, list.scrollHeight))
  await expect.poll(progress).toBe('已显示全部 250 首')
  const scrollTop = () => page.locator('#hymn-results').evaluate(list => list.scrollTop)
  // Hovering scrolls the star into view first. Otherwise the click would do so after the position
  // was read, and the comparison would fail for that reason.
  await page.hover('[aria-label="收藏：第 248 首 歌 248"]')
  const before = await scrollTop()
  await page.click('[aria-label="收藏：第 248 首 歌 248"]')
  // The focus has to stay on the same star, whose label now offers the opposite.
  expect(await focused()).toBe('取消收藏：第 248 首 歌 248')
  expect(await scrollTop()).toBe(before)
})

test('favourites of all hymnals stand together, and one that cannot be saved changes nothing', async () => {
  // Of the stored entries just `yage:7` is a song: `gone:1` has no hymnal here and 5 is no id.
  // With the star set next that makes two.
  await openHymns({ preferences: { 'hanxing:hymn-favorites-v1': '["yage:7","gone:1",5]' } })
  await page.click('[aria-label="收藏：第 3 首 平安如江河"]')
  await page.click('#hymn-view-favorites')
  // The songs stand in the order of the hymnals, not in that of starring: `yage:7` was a favourite
  // first.
  expect(await rows()).toEqual(['第 3 首 平安如江河\n赞美诗（新编）', '第 7 首 牧者的声音\n雅歌（700首）'])
  expect(await page.getAttribute('#hymn-view-favorites', 'aria-label')).toBe('收藏曲目 · 2 首')
  await page.evaluate(() => {
    // The failure is a returned value, not a thrown error, so the page has to look at `ok` before
    // it drops the star.
    window.localPreferences.save = () => ({ ok: false, name: 'StorageError', error: '磁盘已满' })
  })
  await page.click('[aria-label="取消收藏：第 3 首 平安如江河"]')
  expect(await rows()).toHaveLength(2)
  expect(await page.locator('#search-feedback').innerText()).toBe('收藏曲目保存失败，请稍后重试。')
})

test('a song shows the preferred format, or says which one it has instead', async () => {
  await openHymns({ preferences: { 'hanxing:hymn-format-preference-v1': 'lyrics' } })
  await open('谷中百合')
  // Lyrics are preferred, but this song has none: the score appears with a hint, and its button is
  // the one left visible.
  expect(await page.locator('#hymn-format-hint').innerText()).toBe('本首暂无歌词，已显示歌谱。')
  expect(await page.locator('.hymn-formats > :visible').allInnerTexts()).toEqual(['歌谱'])
  expect(await page.locator('#hymn-lyrics-note').innerText()).toBe('这首暂无歌词，可手动补录。')
  await open('同心合意')
  expect(await page.locator('.hymn-lyrics').innerText()).toContain('副歌')
  await page.click('.hymn-formats > :text("歌谱")')
  expect(await focused()).toBe('歌谱')
  expect(await current()).toMatchObject({
    songId: 'new:5',
    title: '第 5 首 同心合意',
    format: 'numbered',
    sections: [{ localScore: '5-1.png' }],
  })
  // Waits for the stored preference, because a reload that came earlier could find the former one.
  await expect.poll(() => preference('hanxing:hymn-format-preference-v1')).toBe('numbered')
  await page.reload()
  // A reload empties the window, so the module is imported again by hand before `current` can use
  // `part`.
  await page.evaluate("import('/part.js').then(part => { window.part = part })")
  await expect.poll(current).toMatchObject({ songId: 'new:5', format: 'numbered' })
})

test('a song is added by keyboard, and the focus goes on into the workbench that opens over it', async () => {
  await openHymns({ width: 1300 })
  await open('清晨颂赞')
  await page.focus('#hymn-add-destination')
  await page.keyboard.press('Enter')
  // The first Enter opens the menu and the focus lands on its entry; the second chooses it.
  await expect.poll(focused).toBe('加入本场流程')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.locator('#live-assistant').innerText()).toContain('第 1 首 清晨颂赞')
  // The focus must not stay behind on the page that the workbench now covers.
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('monitor-close')
})

test('the menus are worked by keyboard, and their buttons close them again', async () => {
  await open('清晨颂赞')
  for (const [toggle, first, second] of [
    ['#hymn-more-toggle', '歌词外观…', '段名与舞台提示…'],
    ['#hymn-library-more > button', '导入 Excel 诗歌资料', '下载导入模板'],
  ] as const) {
    await page.focus(toggle)
    await page.keyboard.press('Enter')
    await expect.poll(focused).toBe(first)
    await page.keyboard.press('ArrowDown')
    expect(await focused()).toBe(second)
    // A press outside an open popover can close it before the click arrives, and a plain toggle
    // would then open it again. The count after it proves that the menu stays closed.
    await page.click(toggle)
    expect(await page.locator('[role="menu"]:popover-open').count()).toBe(0)
  }
})

test('the words can be copied, by hand where the clipboard refuses them', async () => {
  await page.evaluate(`navigator.clipboard.writeText = async text => {
    window.copied = text
    if (window.refuses) throw new Error()
  }`)
  await open('清晨颂赞')
  const copy = async () => {
    await page.click('#hymn-more-toggle')
    await page.click('#hymn-lyrics-copy')
    return page.locator('#hymn-copy-status').innerText()
  }
  expect(await copy()).toBe('已复制歌词。')
  // Sections are parted by an empty line and lines by a single break. The same text must stand in
  // the field for copying by hand.
  const text = '晨光照亮山岗\n万物向你歌唱\n\n风雨中你是磐石\n长夜里你仍同在'
  expect(await page.evaluate('window.copied')).toBe(text)
  expect(await focused()).toBe('更多操作')
  await page.evaluate('window.refuses = true')
  expect(await copy()).toBe('请手动复制以下歌词。')
  expect(await page.locator('#hymn-copy-status textarea').inputValue()).toBe(text)
})

test('an unreadable library is told above the songs that ship, and can be read again', async () => {
  let fails = true
  await openHymns({
    async handle(request) {
      // The body is read from a clone, since answerHymns gets the same request afterwards and a
      // body can be read just once.
      const isRead = /"hymnSongs"/.test(await request.clone().text())
      if (isRead && fails) return Response.json({ error: '资料库正忙' }, { status: 500 })
      return answerHymns(request)
    },
  })
  await expect.poll(() => page.locator('.hymn-notice > p').allInnerTexts()).toEqual(['资料库正忙'])
  // The songs that ship come from another request, so the failed read takes none of them away.
  expect(await titles()).toHaveLength(9)
  fails = false
  await page.click('text=重新加载目录')
  await expect.poll(() => page.locator('.hymn-notice').count()).toBe(0)
  expect(await titles()).toHaveLength(9)
  // The button that was clicked goes away with the notice, so the focus needs a new place: the
  // first song.
  expect(await focused()).toContain('清晨颂赞')
})

/**
 * The revision is the one that builtInSong gives to an entry of `new` without its own, so the
 * saved copy counts as current although its words differ.
 */
const saved: Partial<HymnFrame> = {
  songId: 'new:12',
  songRevision: 'new-local-score-1',
  title: '第 12 首 奉献所有',
  format: 'lyrics',
  sections: [{ lines: ['从前的歌词'] }],
}

test('a saved song shows what it is now, what it was, or nothing', async () => {
  // Fields of `state` go over those of `saved`. Both values travel in one array because evaluate
  // passes a single argument.
  const restore = (state: object, liveSnapshot = false) =>
    page.evaluate(([state, liveSnapshot]) => part.consoleState.hymnWorkspace!.restore(state, '', { liveSnapshot }), [
      { ...saved, ...state },
      liveSnapshot,
    ] as const)
  expect(await restore({})).toBe(true)
  // The revision is equal, so the words of the library appear and not those that were saved.
  expect(await current()).toMatchObject({ sections: [{ lines: ['一切所有', '都献给你'] }, {}] })
  // With another revision the saved words stay. `sections` is empty here, so they have to come
  // from `slides`.
  expect(await restore({ songRevision: 'older', sections: [], slides: saved.sections })).toBe(true)
  expect(await current()).toMatchObject({ songRevision: 'older', sections: saved.sections })
  expect(await heading()).toBe('奉献所有')
  await page.fill('#search', '江河')
  await expect.poll(titles).toHaveLength(3)
  // The hymnal has no such song and no snapshot is allowed, so nothing is restored, yet the search
  // is cleared.
  expect(await restore({ songId: 'new:99' })).toBe(false)
  expect(await titles(), 'the search has ended all the same').toHaveLength(9)

  // As a live snapshot the frame itself becomes the song. Its number is read from the id, its one
  // format can't be switched, and it can't be made a favourite.
  expect(await restore({ songId: 'gone:99', title: '旧歌', book: '旧诗集' }, true)).toBe(true)
  expect(await current()).toMatchObject({ songId: 'gone:99', title: '旧歌', sections: saved.sections })
  expect(await page.locator('#hymn-origin').innerText()).toBe('旧诗集 · 第 99 首')
  expect(await page.locator('.hymn-formats > :visible').isDisabled()).toBe(true)
  expect(await page.isVisible('#hymn-favorite')).toBe(false)
})

test('the song that was sent last or chosen after it comes back with the page, also where the library lacks it', async () => {
  await openHymns()
  const send = (songId: string) =>
    page.evaluate(song => part.consoleState.hymnWorkspace!.restore(song, '', { liveSnapshot: true }), {
      ...saved,
      songId,
    })
  async function reload(songId: string): Promise<void> {
    // The choice is stored some time after the click, so the reload waits until the id is there.
    await expect.poll(() => preference('hanxing:hymn-selection-v1')).toContain(songId)
    await page.reload()
    await page.evaluate("import('/part.js').then(part => { window.part = part })")
  }
  await open('活水涌流')
  // Sent after another song was opened, so this one has to win after the reload.
  await send('new:12')
  await reload('new:12')
  await expect.poll(current).toMatchObject({ songId: 'new:12', sections: [{ lines: ['一切所有', '都献给你'] }, {}] })
  await send('gone:99')
  await reload('gone:99')
  // The library has no such song, so title and words must have been stored along with the
  // selection.
  await expect.poll(current).toMatchObject({ songId: 'gone:99', title: saved.title, sections: saved.sections })
  // A song that is opened after the last sending takes its place again.
  await open('活水涌流')
  await reload('new:2')
  await expect.poll(current).toMatchObject({ songId: 'new:2' })
})

test('a saved song that comes late leaves the one that was chosen meanwhile', async () => {
  const reading = Promise.withResolvers<void>()
  // Holds back the answer of the stored library until the test lets it go; the hymnals that ship
  // are listed meanwhile.
  await openHymns({
    async handle(request) {
      if (/"hymnSongs"/.test(await request.clone().text())) await reading.promise
      return answerHymns(request)
    },
  })
  await page.evaluate(saved => {
    // The promise is put on the window instead of being returned, because evaluate would wait for
    // it and the click below could not come first.
    Object.assign(window, { restored: part.consoleState.hymnWorkspace!.restore(saved) })
  }, saved)
  await open('活水涌流')
  reading.resolve()
  // The restore still reports success, but the song that the operator opened meanwhile stays.
  expect(await page.evaluate('window.restored')).toBe(true)
  expect(await heading()).toBe('活水涌流')
})

test('the assistant finds songs by number and title, and slides are counted by sections and pages', async () => {
  // Turns the console to the other hymnal, so the results below prove that the assistant searches
  // both and keeps `new` first.
  await page.evaluate(() => part.consoleState.hymnWorkspace!.restore({ bookId: 'yage' }))
  const found = await page.evaluate(async () => {
    const hymns = part.consoleState.hymnWorkspace!
    const cues = await hymns.assistantSearch('12', 'lyrics', 61)
    const [lyrics, score] = [await hymns.slideCatalog('lyrics'), await hymns.slideCatalog('score')]
    // Reduced in the page to the few values that are compared. An empty text matches songs freely,
    // so the length of that result shows that the limit of 2 holds.
    return {
      cues: cues.map(({ title, state }) => [title, state.book]),
      limited: (await hymns.assistantSearch('', 'numbered', 2)).length,
      lyrics: lyrics.songs.length,
      pages: score.songs.find(({ id }) => id === 'new:12')?.pages,
      books: score.books.map(({ id }) => id),
      match: await hymns.slideMatches({ songId: 'new:4' }, 'score'),
      none: await hymns.slideMatches({ songId: 'new:4' }, 'lyrics'),
    }
  })
  // Song 4 has a score but no words: the same id gives a match among the scores and an empty list
  // among the lyrics.
  expect(found).toMatchObject({
    cues: [
      ['第 12 首 奉献所有', '赞美诗（新编）'],
      ['第 12 首 更深经历', '雅歌（700首）'],
    ],
    limited: 2,
    lyrics: 11,
    pages: 2,
    books: ['new', 'yage'],
    match: [{ title: '第 4 首 谷中百合', book: '赞美诗（新编）', format: 'numbered' }],
    none: [],
  })
})
