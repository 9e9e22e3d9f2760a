// Own hymnals, own hymns, and the local edits of words and score pages.
import type { Page } from 'playwright-core'
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import type { HymnFrame } from '../common/frames/hymn.ts'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { openConsole } from '../testing/console-page.ts'
import { answerHymns, leaveSong } from '../testing/hymns.ts'

/**
 * Lives in the browser page. Playwright sends the callbacks of `page.evaluate` there as source, so
 * they can use this global but no variable of the tests: such values go in as arguments.
 */
declare const part: typeof consoleEntry

/**
 * One page serves the whole run, so whatever a test leaves open or replaced in it is still there
 * for the next one.
 */
let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openConsole({ handle: answerHymns })
  page = opened.page
  await page.click('#mode-hymns')
})
beforeEach(async () => {
  await leaveSong(page)
  // Polled, because the list may still be filling when the former song has been left.
  await expect.poll(() => page.locator('.hymn-result').count()).toBe(9)
})
// An error that the page has collected fails the test even if all its own expectations held.
afterEach(() => expect(opened.errors).toEqual([]))

/**
 * Handed to `expect.poll` as a function, so that the text is read anew at each try.
 */
const feedback = () => page.locator('#search-feedback').innerText()
/**
 * What comes back is a serialized copy: it keeps the state of this moment, whatever the page does
 * later.
 */
const current = () => page.evaluate(() => part.consoleState.hymnWorkspace!.current())
const menu = async (entry: string) => {
  await page.click('#hymn-more-toggle')
  await page.click(entry)
}

/** Gives the file input pictures of these widths. */
const pick = (selector: string, ...widths: number[]) =>
  page.evaluate(
    async ([selector, widths]) => {
      // A script cannot build a FileList itself; filling a DataTransfer is the way to get one for
      // `input.files`.
      const files = new DataTransfer()
      for (const width of widths) {
        // The height is always 40 and the name repeats the width, so 999 gives `999.png` with 999
        // × 40, which the score editor shows later.
        const canvas = new OffscreenCanvas(width, 40)
        canvas.getContext('2d')!.fillRect(0, 0, width / 2, 20)
        files.items.add(new File([await canvas.convertToBlob()], `${width}.png`, { type: 'image/png' }))
      }
      const input = document.querySelector<HTMLInputElement>(selector)!
      input.files = files.files
      // Setting `files` from a script fires no event, so the page would not notice the pictures
      // without this one.
      input.dispatchEvent(new Event('change', { bubbles: true }))
    },
    [selector, widths] as const,
  )

test('an own hymnal takes hymns under numbers of its own', async () => {
  const create = async (title: string) => {
    await page.fill('#hymn-book-form [name="title"]', title)
    await page.click('text=创建诗集')
  }
  await page.click('#add-hymn-book')
  // Refused in spite of the blanks around the name. The form stays open, so the next call fills
  // the same field again.
  await create(' 赞美诗（新编） ')
  await expect.poll(() => page.locator('#hymn-book-status').innerText()).toBe('已有同名诗集，请使用其他名称。')
  await create('青年诗集')
  await expect.poll(feedback).toBe('已创建诗集「青年诗集」。')
  expect(await page.locator('#hymn-book-select').innerText()).toContain('青年诗集')

  await page.click('#add-custom-hymn')
  await page.fill('#custom-hymn-form [name="title"]', '新歌')
  // Makes three sections: the blanks around a line go, two empty lines in a row part only once,
  // and a line with nothing but a space and a zero-width space counts as empty.
  await page.fill('#custom-hymn-form [name="lyrics"]', '第一句\n 第二句 \n \n\n第三句\n \u200b\n第四句')
  await pick('#custom-hymn-form [name="score"]', 1200)
  await page.click('#custom-hymn-form .primary')
  await expect.poll(feedback).toBe('已添加到「青年诗集」。')
  expect(await current()).toMatchObject({ title: '第 1 首 新歌', format: 'numbered' })
  expect(await page.locator('.hymn-lyric-section').allInnerTexts()).toEqual([
    '第 1 节\n\n第一句\n第二句',
    '第 2 节\n\n第三句',
    '第 3 节\n\n第四句',
  ])

  await page.click('#add-custom-hymn')
  await page.fill('#custom-hymn-form [name="title"]', '只有歌词')
  // A title alone is not enough. The refused form keeps it, so adding words is all that the second
  // attempt needs.
  await page.click('#custom-hymn-form .primary')
  await expect.poll(() => page.locator('#custom-hymn-status').innerText()).toBe('请填写歌词，或选择一张歌谱图片。')
  await page.fill('#custom-hymn-form [name="lyrics"]', '第一句')
  await page.click('#custom-hymn-form .primary')
  await expect.poll(current).toMatchObject({ title: '第 2 首 只有歌词', format: 'lyrics' })
  expect(await page.locator('.hymn-formats').innerText()).toBe('歌词')

  await page.click('#add-custom-hymn')
  // The blank inside does not hide that 新歌 is there already. This is only a hint and saving stays
  // possible, hence the cancel.
  await page.fill('#custom-hymn-form [name="title"]', '新 歌')
  const note = page.locator('#custom-hymn-status')
  expect(await note.innerText()).toBe('此诗集已有同名曲目，可以继续保存。')
  expect(await note.getAttribute('data-feedback'), 'nothing is going on').toBe('')
  await page.click('#custom-hymn-cancel')

  await page.click('.hymn-result > .row:has-text("新歌")')
  await menu('#hymn-rename')
  await page.fill('#custom-hymn-form [name="title"]', '更新的歌')
  await page.click('#custom-hymn-form .primary')
  await expect.poll(feedback).toBe('歌名已更新。')
  await menu('#hymn-delete')
  await page.click('#delete-custom-hymn .danger')
  await expect.poll(feedback).toBe('已删除《更新的歌》。')
  expect(await page.locator('#hymn-reading-empty').isVisible()).toBe(true)

  await page.fill('#search', '晨光照亮')
  await page.press('#search', 'Enter')
  await menu('#hymn-lyrics-edit')
  // The new words still contain 晨光照亮, so the search that is standing goes on finding the song and
  // can show its corrected line.
  await page.fill('#hymn-lyrics-editor textarea', '晨光照亮大地')
  await page.click('dialog[open] .primary')
  await expect.poll(feedback).toBe('已保存本机歌词。')
  expect(await page.locator('.hymn-result').innerText()).toContain('歌词：晨光照亮大地')
  await page.click('.hymn-result > .row')
  expect(await feedback(), 'it lies over the hymnal').toBe('')
})

test('words from a slide come in lines, and Escape throws none away', async () => {
  const isOpen = () => page.locator('dialog[open]').count()
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  // Holds a vertical tab, a line separator and a paragraph separator. Each must arrive as an
  // ordinary line break, which makes four lines.
  await page.evaluate(() => navigator.clipboard.writeText('奇异恩典\v何等甘甜\u2028我罪已得赦免\u2029今被寻回'))
  const lines = '奇异恩典\n何等甘甜\n我罪已得赦免\n今被寻回'

  await page.click('#add-custom-hymn')
  const typed = page.locator('#custom-hymn-form [name="lyrics"]')
  await typed.pressSequentially('一')
  await typed.press('Control+v')
  await typed.pressSequentially('二')
  expect(await typed.inputValue()).toBe(`一${lines}二`)
  // The first undo takes away 二, the second the whole paste at once, and 一 is left.
  for (const former of [`一${lines}`, '一']) {
    await page.keyboard.press('Control+z')
    expect(await typed.inputValue(), 'only the last step goes').toBe(former)
  }
  // Several presses, because a browser may close a dialog at a repeated Escape even where the page
  // has prevented the first. The 一 still in the field is what must hold the dialog open.
  for (let press = 0; press < 3; press++) await page.keyboard.press('Escape')
  expect(await isOpen()).toBe(1)
  await page.keyboard.press('Control+z')
  expect(await typed.inputValue()).toBe('')
  // With the field empty again there is nothing to lose, so a single press closes it.
  await page.keyboard.press('Escape')
  await expect.poll(isOpen).toBe(0)

  await page.click('.hymn-result > .row:has-text("清晨颂赞")')
  await menu('#hymn-lyrics-edit')
  const edited = page.locator('#hymn-lyrics-editor textarea')
  await edited.press('Control+a')
  await edited.press('Control+v')
  for (let press = 0; press < 3; press++) await page.keyboard.press('Escape')
  expect(await edited.inputValue()).toBe(lines)
  // Unlike Escape, the cancel button drops the changed words.
  await page.click('#hymn-lyrics-editor >> text=取消')
  expect(await isOpen()).toBe(0)
  // What was left in a closed dialog holds nothing.
  await page.click('#hymn-more-toggle')
  await page.keyboard.press('Escape')
  expect(await page.locator('#hymn-more-menu').isVisible()).toBe(false)
})

test('an import is told of until it ends, whatever is chosen meanwhile', async () => {
  await page.evaluate(() => {
    const { text } = Blob.prototype
    // Holds up the next reading of a file: the first call puts the real method back and returns a
    // promise that stays open until `finish` is called in the page.
    Blob.prototype.text = () => {
      Blob.prototype.text = text
      return new Promise(resolve => Object.assign(window, { finish: () => resolve('{}') }))
    }
    const files = new DataTransfer()
    files.items.add(new File(['{}'], 'songs.json'))
    const input = document.querySelector<HTMLInputElement>('#hymn-files')!
    input.files = files.files
    input.dispatchEvent(new Event('change', { bubbles: true }))
  })
  // Choosing a song clears a finished message, as the first test shows, but must leave this one
  // while the import runs.
  await page.click('.hymn-result > .row')
  expect(await feedback()).toBe('正在导入诗歌资料…')
  // Now the reading yields `{}`, which is valid JSON but has neither version nor songs, so the
  // import ends with a failure.
  await page.evaluate('finish()')
  await expect.poll(feedback).toBe('导入失败。导入文件需要 version 为 1，且至少有一首诗歌。')

  await page.click('#hymn-library-more > button')
  await page.click('#hymn-library-more >> text="下载导入模板"')
  await expect.poll(feedback).toBe('「诗歌导入模板.xlsx」已保存到下载文件夹。')
})

test('an import of another song takes the local edits of the former one along, but nothing from a list', async () => {
  const importSong = async (title: string, ...lines: string[]) => {
    // Every import goes to number 10 of the same book and so meets the local edits kept for that
    // place. Each string becomes a section of one line.
    const songs = [{ book: 'new', number: 10, title, source: '手抄', lyrics: lines.map(line => ({ lines: [line] })) }]
    const buffer = Buffer.from(JSON.stringify({ version: 1, songs }))
    await page.setInputFiles('#hymn-files', { name: 'songs.json', mimeType: 'application/json', buffer })
    await expect.poll(feedback).toBe('已导入 1 首诗歌。')
    await page.click(`.hymn-result > .row:has-text("${title}")`)
  }
  const shown = () =>
    page.evaluate(() => part.consoleState.hymnLive!.decorate(part.consoleState.hymnWorkspace!.current()))
  const corrected = (song: HymnFrame) =>
    page.evaluate(song => part.consoleState.hymnWorkspace!.correctedSong(song), song)
  await page.click('.hymn-result > .row:has-text("旷野之路")')
  await menu('#hymn-lyrics-edit')
  await page.fill('#hymn-lyrics-editor textarea', '我的歌词\n\n二段')
  await page.click('dialog[open] .primary')
  await expect.poll(feedback).toBe('已保存本机歌词。')
  // Puts credits straight into the local state of number 10, so that the last import can show
  // whether they stay behind.
  await page.evaluate(() => part.localState.setItem('hanxing-hymn-credits-v1:new:10', '{"text":"词：甲"}'))
  await page.selectOption('#hymn-lyric-mode', 'sections', { force: true })
  // Goes to the second section, which is `lyricPage` 1 below, as pages count from 0.
  await page.keyboard.press('Alt+Digit2')
  // The song as a list would have kept it before the imports; it is compared with what stands at
  // its number later.
  const listed = (await current())!

  await importSong('旷野之路 A Way', '别的译词', '末段')
  expect(await shown()).toMatchObject({ sections: [{ lines: ['我的歌词'] }, {}], lyricPage: 1 })
  // The entry is still taken for the same song: it gets the longer title and keeps its own way of
  // writing the number.
  expect(await corrected({ ...listed, title: 'No. 10 旷野之路' })).toMatchObject({ title: 'No. 10 旷野之路 A Way' })

  // What the operator has written anew tells nothing of the song.
  await importSong('旷野的路', '别的译词', '末段')
  // The title has changed, but the imported words equal those of the import before, so the local
  // words stay.
  expect(await shown()).toMatchObject({ sections: [{ lines: ['我的歌词'] }, {}] })

  // Title and words both differ now, so this is another song: local words, credits and the chosen
  // section must not pass to it.
  await importSong('别组的歌', '别组的歌词', '别组的末段')
  const other = await shown()
  expect(other).toMatchObject({ sections: [{ lines: ['别组的歌词'] }, {}], lyricCredits: { text: '' } })
  expect(other?.lyricPage, 'it begins at its beginning').toBeUndefined()
  // The old entry comes back unchanged, since the song now at its number is not the one it was
  // made from.
  expect(await corrected(listed)).toEqual(listed)
})

test('words that another window has changed are not overwritten, and the next opening has them', async () => {
  await page.click('.hymn-result > .row:has-text("清晨颂赞")')
  await menu('#hymn-lyrics-edit')
  const text = page.locator('#hymn-lyrics-editor textarea')
  await text.fill('我的歌词')
  // Plays the other window: it stores new words for the same song after the editor has been
  // opened, so the editor's revision is out of date.
  await page.evaluate(() =>
    part.storage.write(library => {
      library.put('hymnOverrides', 'new:1:lyrics', {
        id: 'new:1:lyrics',
        revision: 'other',
        sections: [{ label: '第 1 节', lines: ['别的窗口'] }],
      })
    }),
  )
  await page.click('dialog[open] .primary')
  const status = page.locator('#hymn-lyrics-editor [role="status"]')
  await expect.poll(() => status.innerText()).toBe('本机修改已在另一个窗口更新，请重新打开编辑后再试。')
  // The refused save has left the stored words alone, and the workspace already shows the other
  // revision.
  expect(await current()).toMatchObject({ songRevision: 'other' })
  await page.click('#hymn-lyrics-editor >> text=取消')
  await menu('#hymn-lyrics-edit')
  expect(await text.inputValue()).toBe('别的窗口')
  // This only prepares the return to the hymnal's words; the save that follows carries it out.
  await page.click('text=恢复诗库原文')
  expect(await status.innerText()).toBe('保存后将使用诗库原文。')
  expect(await status.getAttribute('data-feedback'), 'nothing is saved yet').toBe('')
  await page.click('dialog[open] .primary')
  await expect.poll(feedback).toBe('已恢复诗库原文。')
  expect(await current()).toMatchObject({ sections: [{ lines: ['晨光照亮山岗', '万物向你歌唱'] }, {}] })
})

test('one page of a score is replaced and moved, and the hymnal keeps its own', async () => {
  await page.click('.hymn-result > .row:has-text("奉献所有")')
  await page.click('.hymn-formats > :text("歌谱")')
  await menu('#hymn-score-edit')
  const rows = page.locator('#hymn-score-editor ol').first().locator('li')
  // Silences clicks made by script on inputs, for as long as this page lives. Playwright's own
  // clicks are mouse events and still work.
  await page.evaluate(() => {
    // The chooser of the system would wait for a person.
    HTMLInputElement.prototype.click = () => {}
  })
  await page.click('[aria-label="第 2 页 · 换这一页"]')
  // The button pressed before decides which page this file replaces: the second, so `12-2.png`
  // gives way.
  await pick('#hymn-score-editor input[type="file"]', 999)
  await expect.poll(() => rows.last().innerText()).toContain('999.png · 999 × 40 · 请检查大屏清晰度')
  await page.click('[aria-label="第 2 页 · 上移"]')
  await page.click('dialog[open] .primary')
  await expect.poll(feedback).toBe('已保存本机谱页。')
  const pages = (await current())!.sections!
  // After moving up, the new picture stands first, named by 64 hex digits, and the hymnal's first
  // page has become the second.
  expect(pages).toEqual([
    { image: expect.stringMatching(/^[\da-f]{64}$/) },
    expect.objectContaining({ localScore: '12-1.png' }),
  ])
  await menu('#hymn-score-edit')
  await page.click('text=恢复原谱')
  await page.click('dialog[open] .primary')
  await expect.poll(feedback).toBe('已恢复原谱。')
  // Both pages are back in their order, so the local edit had not touched the hymnal's own.
  expect(await current()).toMatchObject({ sections: [{ localScore: '12-1.png' }, { localScore: '12-2.png' }] })
})

test('a message that something is done goes by itself, and takes with it neither a failure nor a newer message', async () => {
  // Puts the page's timers under the test's control. The clock stays installed, so a test added
  // after this one would run with it too.
  await page.clock.install()
  const loadTemplate = async () => {
    await page.click('#hymn-library-more > button')
    await page.click('#hymn-library-more >> text="下载导入模板"')
    await expect.poll(feedback).toBe('「诗歌导入模板.xlsx」已保存到下载文件夹。')
  }
  await loadTemplate()
  // Fails while the time of the former message is still running; when that runs out, it must not
  // clear the failure.
  await page.setInputFiles('#hymn-files', { name: 'songs.json', mimeType: '', buffer: Buffer.from('{}') })
  await expect.poll(feedback).toContain('导入失败。')
  await page.clock.runFor(60_000)
  expect(await feedback()).toContain('导入失败。')
  await loadTemplate()
  // Six seconds are enough for a message of success, while the failure above outlasted a full
  // minute.
  await page.clock.runFor(6000)
  expect(await feedback()).toBe('')
})
