// The live controls of a song, with screens that confirm what is sent.
import type { Page } from 'playwright-core'
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import type { LiveState } from '../common/frames/live-state.ts'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { type ConsoleOptions, openConsole } from '../testing/console-page.ts'
import { answerHymns, leaveSong } from '../testing/hymns.ts'

/**
 * A type alone stands here. Callbacks given to `page.evaluate` run in the browser, where the
 * console's entry has to supply this name; outside such a callback it has no value.
 */
declare const part: typeof consoleEntry

/**
 * One console serves the tests that bring no page of their own, so what a test changes by hand in
 * it has to be put back.
 */
let shared: PartPage
/**
 * The console of the running test, set by `openSong`. `afterEach` reads its errors, so a test that
 * opens its own console is judged by that one.
 */
let opened: PartPage
let page: Page

async function openHymns(options: ConsoleOptions = {}): Promise<PartPage> {
  const preferences = { 'hanxing:hymn-format-preference-v1': 'lyrics' }
  // The options come last, so a caller's `handle` or `preferences` replaces the default whole:
  // other preferences would have to repeat the lyrics format.
  const opened = await openConsole({ handle: answerHymns, preferences, ...options })
  await opened.page.click('#mode-hymns')
  return opened
}

/** Opens the song in its words. */
async function openSong(title: string, own?: PartPage): Promise<void> {
  // Set before the click, so that errors raised while the song opens count for the right console.
  opened = own ?? shared
  page = opened.page
  // `:has-text` is content with a part of the text, so a title contained in another could match
  // more than one row.
  await page.click(`.hymn-result > .row:has-text("${title}")`)
}
beforeAll(async () => {
  shared = await openHymns()
})
beforeEach(() => leaveSong(shared.page))
// An error in the page fails a test even when its own expectations held.
afterEach(() => expect(opened.errors).toEqual([]))

/**
 * The song as it would be sent: `decorate` adds the sections, look, screen and credits of the
 * draft to what the workspace holds.
 */
const current = () =>
  page.evaluate(() => part.consoleState.hymnLive!.decorate(part.consoleState.hymnWorkspace!.current()))
/**
 * Gives null for a key that was never stored, so the callers that parse the result count on a save
 * before.
 */
const preference = (key: string) => page.evaluate(key => part.localState.getItem(key), key)
/**
 * `force` passes over Playwright's check that the select can be seen and used.
 */
const split = () => page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
const menu = async (entry: string) => {
  await page.click('#hymn-more-toggle')
  await page.click(entry)
}

/** Puts the song's first screen on the air, and reads the controls before the next tick of the console. */
const confirm = () =>
  page.evaluate(() => {
    const song = part.consoleState.hymnLive!.decorate(part.consoleState.hymnWorkspace!.current())
    // Nothing is really sent. The live state is written by hand, at screen 0 whatever the preview
    // shows, so a test can part the two.
    part.outputState.shown = { ...song, lyricPage: 0, frameId: 'one', timestamp: 1 } as unknown as LiveState
    part.drawNow()
    // Gives undefined for an element that is not there, which `toEqual` treats like a missing key.
    const text = (selector: string) => document.querySelector(selector)?.textContent
    return {
      next: text('#hymn-section-next'),
      status: text('#hymn-section-on-air'),
      previewed: text('.hymn-lyric-section[data-preview] > h4'),
      live: text('.hymn-lyric-section[aria-current] > h4'),
      button: text('#hymn-section-pages > [aria-current]'),
    }
  })

test('screens are chosen by button, step and key, and marked where they are shown', async () => {
  await openSong('清晨颂赞')
  // The keys below need a second screen. `attached` asks only that its button exists, not that it
  // can be seen.
  await page.waitForSelector('#hymn-section-pages > button:nth-child(2)', { state: 'attached' })
  // Keys count from one and `lyricPage` from zero, so Digit2 leads to 1.
  await page.keyboard.press('Alt+Digit2')
  expect(await current()).toMatchObject({ lyricPage: 1 })
  await page.keyboard.press('Alt+Digit3')
  expect(await current(), 'there is no third screen').toMatchObject({ lyricPage: 1 })
  // Back from 1 to 0, the screen that `confirm` puts on the air, so preview and live screen are
  // the same.
  await page.click('#hymn-section-prev')
  const live = { status: '正在上屏 · 第 1 节', live: '第 1 节', button: '第 1 节' }
  // `previewed` is left out because no section carries that mark while the preview is the live
  // screen.
  expect(await confirm()).toEqual({ ...live, next: '下一屏' })
  // The last button is the second screen. The live marks stay with the first, and only the preview
  // and the label of the next step change.
  await page.click('#hymn-section-pages > button:last-child')
  expect(await confirm()).toEqual({ ...live, next: '预览下一屏', previewed: '第 2 节' })
})

test('the button of the chosen screen stays in sight, however many there are', async () => {
  // Sixty sections of one line give sixty buttons, meant to be more than the list can show at
  // once.
  const sections = Array.from({ length: 60 }, (_, index) => ({ label: `第 ${index + 1} 节`, lines: ['一句'] }))
  const lyrics = { songs: { 'new:1': sections } }
  // Only the lyrics are replaced; other requests still get the usual answers.
  const handle = (request: Request) =>
    request.url.endsWith('/hymn-lyrics.json') ? Response.json(lyrics) : answerHymns(request)
  await openSong('清晨颂赞', await openHymns({ handle }))
  await split()
  await page.click('#hymn-section-pages > button:last-child')
  // Choosing the last button may have left the list at its end, where the button before it is in
  // sight anyway. From the top, the list has to scroll for the check to hold.
  await page.locator('#hymn-section-pages').evaluate(list => list.scrollTo(0, 0))
  await page.click('#hymn-section-prev')
  const hidden = () =>
    page.locator('#hymn-section-pages').evaluate(list => {
      // How far the chosen button reaches below the list, in pixels: 12 means that 12 are cut off,
      // zero or less that its lower edge is in sight.
      const chosen = list.querySelector('[aria-pressed="true"]')!
      return chosen.getBoundingClientRect().bottom - list.getBoundingClientRect().bottom
    })
  // Polled, since the list may still be scrolling.
  await expect.poll(hidden).toBeLessThanOrEqual(0)
})

test('credits have a screen of their own, from which the song goes on', async () => {
  await openSong('奉献所有')
  await menu('#hymn-credits-edit')
  expect(await page.inputValue('[name="credits"]'), 'found in the words').toBe('词：佚名')
  const known = page.locator('.projection-settings.hymn-live-dialog')
  // `and` counts elements that match both: the dialog has the common look of settings, but not the
  // class that the appearance dialog asks for.
  expect([await known.count(), await known.and(page.locator('.projection-text-dialog')).count()]).toEqual([1, 0])
  await page.check('[name="hideCreditLines"]')
  // A lone space counts as no credits. Saving is refused, for the credit lines would be hidden
  // with nothing in their place.
  await page.fill('[name="credits"]', ' ')
  await page.click('#hymn-live-dialog .primary')
  expect(await page.locator('#hymn-live-dialog [role="status"]').innerText()).toBe('请先填写署名，或取消隐藏署名行。')
  await page.fill('[name="credits"]', '词曲：佚名')
  await page.click('#hymn-live-dialog .primary')
  const credits = { text: '词曲：佚名', hideCreditLines: true }
  // Saving leads to the title screen, where the credits can be seen at once.
  expect(await current()).toMatchObject({ lyricTitlePage: true, lyricCredits: credits })
  expect(JSON.parse((await preference('hanxing-hymn-credits-v1:new:12'))!)).toEqual(credits)
  const title = page.locator('.stage-frame > .stage-ref')
  expect(await title.evaluate(each => getComputedStyle(each).whiteSpace), 'it wraps as on the screens').toBe('normal')
  expect(await page.locator('#hymn-section-send').innerText()).toBe('上屏歌名与署名')
  // The title stands before the first lyric screen, so there is no step back from it.
  expect(await page.getAttribute('#hymn-section-prev', 'aria-disabled')).toBe('true')
  await page.click('#hymn-section-next')
  // The step from the title leads to screen 0, not past it to 1.
  expect(await current()).toMatchObject({ lyricTitlePage: false, lyricPage: 0 })
})

test.each([
  ['#hymn-credits-edit', '#hymn-live-dialog', '[name="credits"]'],
  ['#hymn-cue-edit', '#hymn-cue-editor', '[name="note-0"]'],
])('Escape leaves %s, unless words were typed there', async (entry, editor, field) => {
  await openSong('奉献所有')
  await menu(entry)
  // Nothing was typed yet, so one Escape is enough to close the editor.
  await page.press(field, 'Escape')
  await expect.poll(() => page.isVisible(editor)).toBe(false)
  await menu(entry)
  await page.fill(field, '渐慢')
  // Three times, because a browser may let a repeated Escape close a dialog that refused the first
  // one.
  for (let press = 0; press < 3; press++) await page.keyboard.press('Escape')
  expect(await page.inputValue(field)).toBe('渐慢')
  // The label may be written with or without a space between its two characters. Cancelling closes
  // the editor though words were typed.
  await page.click(`${editor} >> text=/^取\\s?消$/`)
  await expect.poll(() => page.isVisible(editor)).toBe(false)
})

test('names of sections hold for their very words, in the pane and on every screen', async () => {
  const lines = [
    ['你我同来', '合意祷告'],
    ['【副歌】', '哈利路亚', '赞美不停'],
  ]
  await openSong('同心合意')
  await menu('#hymn-cue-edit')
  await page.fill('[name="label-0"]', '主歌')
  await page.click('nav button:has-text("第 2 段")')
  await page.fill('[name="note-1"]', '渐慢')
  await page.click('#hymn-cue-editor [type="submit"]')
  // The second section was given only a note; its name comes from the bracketed first line of its
  // words.
  expect(await current()).toMatchObject({
    sections: [{ cueLabel: '主歌' }, { cueLabel: '副歌', stageNote: '渐慢' }],
  })
  expect(await page.locator('.hymn-lyric-section h4').allInnerTexts()).toEqual(['主歌', '副歌'])
  const record = JSON.parse((await preference('hanxing-lyric-cues-v1:new:5'))!)
  // The record keeps the words it was made for, bracketed line included, so that it can be told
  // whether they are still the same.
  expect(record.source).toBe(JSON.stringify(lines))

  await menu('#hymn-lyrics-edit')
  // One section with a changed word takes the place of two, so the given name no longer holds and
  // the numbered label returns.
  await page.fill('#hymn-lyrics-editor textarea', '你我同行\n合意祷告')
  await page.click('dialog[open] .primary')
  await expect.poll(() => page.locator('.hymn-lyric-section h4').allInnerTexts()).toEqual(['第 1 节'])
  expect(await current()).toMatchObject({ sections: [{ lines: ['你我同行', '合意祷告'] }] })
})

test('a corrected word keeps the screen, and the names and notes of the band', async () => {
  await openSong('清晨颂赞')
  await menu('#hymn-cue-edit')
  await page.click('nav button:has-text("第 2 段")')
  await page.fill('[name="note-1"]', '渐慢')
  await page.click('#hymn-cue-editor [type="submit"]')
  await page.keyboard.press('Alt+Digit2')
  await menu('#hymn-lyrics-edit')
  // One line of the first section changes and the number of sections does not, so the screen and
  // the note of the second have to stay.
  await page.fill('#hymn-lyrics-editor textarea', '晨光照亮高山\n万物向你歌唱\n\n风雨中你是磐石\n长夜里你仍同在')
  await page.click('dialog[open] .primary')
  // `toMatchObject` wants arrays of equal length but lets their objects be partial, so this also
  // checks that there are two sections.
  const notes = [{ lines: ['晨光照亮高山', '万物向你歌唱'] }, { stageNote: '渐慢' }]
  await expect.poll(current).toMatchObject({ lyricPage: 1, sections: notes })
  await menu('#hymn-lyrics-edit')
  await page.click('text=恢复诗库原文')
  await page.click('dialog[open] .primary')
  const former = [{ lines: ['晨光照亮山岗', '万物向你歌唱'] }, { stageNote: '渐慢' }]
  await expect.poll(current).toMatchObject({ lyricPage: 1, sections: former })
  const [first, second] = ['晨光照亮山岗\n万物向你歌唱', '风雨中你是磐石\n长夜里你仍同在']
  // An empty line parts sections, and a single line break only parts lines within one.
  const edit = async (...sections: string[]) => {
    await menu('#hymn-lyrics-edit')
    await page.fill('#hymn-lyrics-editor textarea', sections.join('\n\n'))
    await page.click('dialog[open] .primary')
  }
  // A new section in front moves the noted words from index 1 to 2. Both the note and the chosen
  // screen have to follow the words, not the number.
  await edit('前奏', first, second)
  const longer = { lyricPage: 2, sections: [{}, {}, { stageNote: '渐慢' }] }
  await expect.poll(current, { message: 'the same words' }).toMatchObject(longer)
  // The noted words are now the end of a longer section, which must not take over their note.
  await edit('前奏', `${first}\n${second}`)
  await expect.poll(current, { message: 'joined by mistake' }).toMatchObject({ sections: [{}, { stageNote: '' }] })
  // The note comes back with its words, although the section in front is another than before.
  await edit('尾声', first, second)
  await expect.poll(current, { message: 'parted again' }).toMatchObject({ sections: longer.sections })
})

test('a song begins whole, in the look that the operator has saved for all', async () => {
  await openSong('清晨颂赞')
  // The first song is left in sections, so that the next one can show that it does not inherit
  // this.
  await split()
  const savedLook = 'hanxing-lyric-default-style-v1'
  // Only the size is stored; the other parts of the look have to be filled in on reading.
  await page.evaluate(key => part.localState.setItem(key, '{"size":120}'), savedLook)
  await page.evaluate(() => part.consoleState.hymnWorkspace!.restore({ bookId: 'yage' }))
  await openSong('更深经历')
  expect(await current()).toMatchObject({ songId: 'yage:12', lyricStyle: { size: 120, bilingual: false } })
  await expect.poll(() => page.inputValue('#hymn-lyric-mode')).toBe('continuous')
  // The console is shared, and the saved look would reach the songs of later tests.
  await page.evaluate(key => part.localState.removeItem(key), savedLook)
  await openSong('牧者的声音')
})

test('the look is judged on the previewed screen, and kept for the song', async () => {
  await shared.page.evaluate(() => part.consoleState.hymnWorkspace!.restore({ bookId: 'yage' }))
  await openSong('更深经历')
  await split()
  await menu('#hymn-style-edit')
  const sample = () => page.locator('.text-appearance-sample-body > *').allInnerTexts()
  expect(await page.locator('.projection-settings.hymn-live-dialog.projection-text-dialog').count()).toBe(1)
  // No look is stored for this song or for all, so the tick has to come from its words.
  expect(await page.isChecked('[name="bilingual"]'), 'its lines alternate').toBe(true)
  await page.fill('[name="lines"]', '1')
  // One line per screen means one pair here. The first text is the previewed screen, the second
  // the cue of the next.
  expect(await sample()).toEqual(['更深经历你\nDeeper and deeper', '更像你样式\nMore like you'])

  await page.click('#hymn-preset-new')
  // The space in front does not make it a new name, as names are compared without blanks at their
  // ends.
  await page.fill('#hymn-preset-name', ' 清晰白字')
  await page.keyboard.press('Enter')
  expect(await page.locator('#hymn-preset-feedback').innerText()).toBe('此名称已存在，请使用其他名称。')
  await page.fill('#hymn-preset-name', '双语')
  await page.keyboard.press('Enter')
  expect(await page.locator('#hymn-preset-feedback').innerText()).toBe('已保存预设「双语」。')
  // Above the limit of 160. The field is then hidden behind the colours tab, so the refused save
  // has to bring its tab back.
  await page.fill('[name="primarySize"]', '170')
  await page.click('#hymn-colors-tab')
  await page.click('#hymn-live-dialog .primary')
  expect(await page.isVisible('[name="primarySize"]'), 'the faulty field is in sight').toBe(true)
  await page.fill('[name="primarySize"]', '120')
  expect(await page.isVisible('#hymn-preset-changed')).toBe(true)
  await page.click('#hymn-live-dialog .primary')
  // `size` belongs to the fields that are disabled in bilingual layout, and is saved all the same.
  const style = { bilingual: true, lines: 1, primarySize: 120, size: 100 }
  expect(await current()).toMatchObject({ lyricPage: 0, lyricStyle: style })
  expect(JSON.parse((await preference('hanxing-lyric-style-v1:yage:12'))!)).toMatchObject(style)
  // The preset was stored before the size became 120, so it still has 100: saving a song's look
  // does not touch the preset.
  expect(JSON.parse((await preference('hanxing-lyric-presets-v1'))!)).toMatchObject([
    { name: '双语', primarySize: 100 },
  ])

  await page.keyboard.press('Alt+Digit2')
  await menu('#hymn-style-edit')
  await page.selectOption('#hymn-style-preset', { label: '双语' }, { force: true })
  // The second pair is the last screen, so no cue follows it.
  expect(await sample()).toEqual(['更像你样式\nMore like you'])
  await page.click('#hymn-live-dialog .primary')
  expect(await current()).toMatchObject({ lyricPage: 1, lyricStyle: { primarySize: 100 } })
})

test('a song in Korean and English is written and spoken of as such', async () => {
  await openSong('清晨颂赞')
  await page.evaluate(() => {
    const sections = [{ lines: ['우리가 처음 믿은 그 시간', 'The hour I first believed'] }]
    const song = { songId: 'gone:305', songRevision: 'r', title: '305번 은혜', format: 'lyrics' as const, sections }
    return part.consoleState.hymnWorkspace!.restore(song, '', { liveSnapshot: true })
  })
  await menu('#hymn-style-edit')
  const languages = page.locator('.text-appearance-sample .hymn-line')
  expect(await languages.evaluateAll(lines => lines.map(line => (line as HTMLElement).lang))).toEqual(['ko', 'en'])
  // From the Korean font label to the end no 中 may occur, which rules out the labels for Chinese
  // text.
  expect(await page.locator('#hymn-bilingual-fields').innerText()).toMatch(/^韩文字体[^中]+$/)
})

test('another look that was only tried leaves the song at the screen that people read', async () => {
  await shared.page.evaluate(() => part.consoleState.hymnWorkspace!.restore({ bookId: 'yage' }))
  await openSong('更深经历')
  const show = async (lines: string) => {
    await menu('#hymn-style-edit')
    await page.fill('[name="lines"]', lines)
    await page.click('#hymn-live-dialog .primary')
  }
  // With one pair on each screen, the second pair is screen 1.
  await show('1')
  await page.keyboard.press('Alt+Digit2')
  const read = (await current()) as LiveState
  // Makes the screens report the frame just read as live. A function cannot be sent out of the
  // page, so a handle keeps the one that undoes this.
  const leave = await page.evaluateHandle(read => {
    const { live } = part.screens
    part.screens.live = () => read
    return () => {
      part.screens.live = live
    }
  }, read)
  // Both pairs now fit on one screen, which alone would lose the place of the second.
  await show('2')
  expect(await current()).toMatchObject({ lyricPage: 0 })
  // Parted again, the song returns to the live screen 1, not to the first half of the joined one.
  await show('1')
  expect(await current()).toMatchObject({ lyricPage: 1 })
  await leave.evaluate(leave => leave())
})
