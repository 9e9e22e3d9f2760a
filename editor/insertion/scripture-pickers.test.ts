/*
 * Drives the scripture pickers in a real page, against a small made-up library and a stubbed
 * search. Before each test the page is opened anew and its options are replaced, so no test
 * depends on the passage another one chose. Two ways are covered: the four-column browser for a
 * passage that becomes a page, and the search with its directory for one that goes on the canvas.
 * Both use the same id for their search field. Results that arrive later are polled for, while
 * effects that must come at once are checked directly.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Verse } from '../../common/frames/scripture.ts'
import type { EditorParts } from '../../testing/editor-page.ts'
import { inputMethod } from '../../testing/input-method.ts'
import { openPages, page, shareEditor } from '../../testing/shared-editor.ts'
import type { Content } from '../surroundings.ts'

/**
 * Exists in the browser page only, so it can be used just inside callbacks handed to
 * `page.evaluate`.
 */
declare const part: EditorParts

shareEditor()

/** John 3 and 4 with 40 verses each, of which 4:2 and 4:3 are one row, and a psalm. */
beforeEach(async () => {
  await openPages([{}])
  await page.evaluate(() => {
    // With `isJoined` verse 3 is left out and verse 2 is labelled 2–3, which makes 39 rows and a
    // gap in the numbers. That tells numbers and labels apart from positions in the list.
    const chapter = (number: number, isJoined = false) => ({
      number,
      verses: Array.from({ length: 40 }, (_, index) => index + 1)
        .filter(verse => !isJoined || verse !== 3)
        .map(verse => ({
          number: verse,
          label: isJoined && verse === 2 ? '2–3' : String(verse),
          text: `这是${number}章${verse}节`,
        })),
    })
    const book = { bibleVersion: 'cuvs' }
    const library: Content['scripture']['library'] = {
      books: [
        { ...book, id: 'PSA', title: '诗篇', testament: 'old', chapters: [chapter(1)] },
        { ...book, id: 'JOH', title: '约翰福音', testament: 'new', chapters: [chapter(3), chapter(4, true)] },
      ],
    }
    Object.assign(part.options, {
      contentLibrary: async () => library,
      // Knows three queries: one that fails, one with a single match and one with three. Any other
      // finds nothing.
      async searchScripture(query: string) {
        if (query === '约 99') throw new Error('找不到这个经文范围，请检查章号和节号。')
        const verses = query === '约 3 16' ? [16] : query === '这是' ? [1, 2, 3] : []
        return verses.map(number => {
          const verse = { id: 'JOH', chapter: 3, number, text: `这是3章${number}节` } as Verse
          return { start: verse, end: verse, title: `约翰福音 3:${number}` }
        })
      },
    })
  })
})

const text = (selector: string) => page.locator(selector).textContent()
const pressed = (id: string) => page.getAttribute(`#slide-scripture-${id}`, 'aria-pressed')
const choose = (id: string) => page.click(`#slide-scripture-${id}`)
const chosen = () => text('#slide-insert-selection')

/**
 * Verse 16 of the start column serves as the sign that the browser is drawn. The tests that follow
 * rely on a passage in John being chosen at first.
 */
async function openBrowser(): Promise<void> {
  await page.evaluate(() => document.querySelector<HTMLElement>('[data-insert-kind="scripture"]')?.click())
  await page.waitForSelector('#slide-scripture-verse-16')
}

test('a passage for a page is chosen by book, chapter and verses, and its end never lies before its start', async () => {
  await openBrowser()
  await choose('end-verse-18')
  expect(await chosen()).toContain('约翰福音 3:16–18')
  await choose('verse-20')
  // The space after the number matters: it rules out a range such as 3:20–18, so the end must have
  // moved along with the start.
  expect(await chosen()).toContain('约翰福音 3:20 ')
  expect(await page.isDisabled('#slide-scripture-end-verse-19')).toBe(true)
  // The clicked button was replaced by the redraw, so this shows that the focus went to the new
  // one with the same id.
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('slide-scripture-verse-20')

  await choose('cross-chapter')
  await page.click('#slide-insert-endChapter')
  await page.click('.ant-select-item-option:has-text("第 4 章")')
  await choose('end-verse-2')
  // The second click closes the field. The end in chapter 4 has to survive that, as the next lines
  // check.
  await choose('cross-chapter')
  expect(await page.isVisible('#slide-insert-endChapter')).toBe(false)
  expect(await chosen()).toContain('约翰福音 3:20–4:2')
  expect(await text('#slide-scripture-end-verse-2')).toBe('2–3')

  await choose('old')
  // Switching the testament lists other books but must leave the passage alone.
  expect(await chosen()).toContain('约翰福音')
  await choose('book-PSA')
  await choose('whole-chapter')
  expect(await chosen()).toContain('诗篇 1:1–40')
})

test('the search of the browser finds books and words, and shows what was picked', async () => {
  // So low that the lists have to scroll.
  await page.setViewportSize({ width: 1440, height: 540 })
  await openBrowser()
  // Compares the button with the list around it, not with the window, since each list scrolls by
  // itself.
  const isInSight = (id: string) =>
    page.locator(`#slide-scripture-${id}`).evaluate(button => {
      const { top, bottom } = button.getBoundingClientRect()
      const list = button.parentElement!.getBoundingClientRect()
      return top >= list.top && bottom <= list.bottom
    })
  const search = page.locator('#slide-scripture-search')
  const results = page.locator('.scripture-search-results')
  await search.fill('诗')
  expect(await results.textContent()).toBe('浏览 诗篇')
  await search.press('Enter')
  expect(await pressed('book-PSA')).toBe('true')

  await search.fill('这是')
  // All 119 rows of the library contain these words (40 + 40 + 39), so the count shows the limit
  // on matches.
  expect(await results.locator('button').count()).toBe(30)
  await search.fill('没有这句')
  expect(await results.textContent()).toBe('没有找到经文，试试书卷名或其他关键词。')
  await search.press('Escape')
  expect(await results.isVisible()).toBe(false)
  // Only the text of John 3:38 contains this. Psalms is open at this point, so the pick has to
  // change the testament, the book and both verse lists.
  await search.fill('3章38节')
  await search.press('Enter')
  expect(await chosen()).toContain('约翰福音 3:38')
  expect(await pressed('new')).toBe('true')
  expect(await isInSight('verse-38')).toBe(true)
  expect(await isInSight('end-verse-38')).toBe(true)
  // Shows that the list really scrolled. If all verses fitted, the two checks above would prove
  // nothing.
  expect(await isInSight('verse-1')).toBe(false)
})

test('a passage for the canvas waits for a pick, which the next key drops', async () => {
  await page.evaluate(() => part.openResource('scripture'))
  const search = page.locator('#slide-scripture-search')
  const heading = page.locator('.slide-resource-passage > strong')
  const feedback = () => text('.slide-resource-feedback')
  const canInsert = () => page.isEnabled('#slide-insert-confirm')
  await search.waitFor()
  expect(await canInsert()).toBe(false)

  await search.fill('约 3 16')
  await expect.poll(canInsert).toBe(true)
  expect(await heading.textContent()).toBe('约翰福音 3:16 · 1 节')
  // A passage of one verse can't become shorter.
  expect(await page.isDisabled('.slide-resource-passage [title="结束节减一"]')).toBe(true)
  await search.fill('约 99')
  // Checked without polling: the earlier pick must be gone as soon as the text changes, before the
  // search answers.
  expect(await canInsert()).toBe(false)
  await expect.poll(feedback).toBe('找不到这个经文范围，请检查章号和节号。')

  await search.fill('这是')
  await expect.poll(feedback).toBe('显示 3 条经文。')
  // With several matches none is taken by itself.
  expect(await canInsert()).toBe(false)
  await search.press('ArrowUp')
  // With nothing picked yet, the arrow up starts from the last of the three, and the next press
  // goes one back.
  expect(await heading.textContent()).toContain('3:3')
  await search.press('ArrowUp')
  expect(await heading.textContent()).toContain('3:2')
})

test('both searches take a composed Korean syllable, and wait while it is a single letter', async () => {
  const { compose } = await inputMethod(page)
  await openBrowser()
  await page.click('#slide-scripture-search')
  await compose('ㅅ')
  // A lone consonant is a syllable still being typed, so it must not bring up results or a message
  // that nothing was found.
  expect(await page.isVisible('.scripture-search-results')).toBe(false)
  await compose('시')
  await page.click('.scripture-search-results > button')
  expect(await pressed('book-PSA')).toBe('true')

  await page.evaluate(() => {
    const find = part.options.searchScripture!
    // Lets the syllable find the three verses that the stub knows under another query.
    part.options.searchScripture = query => find(query === '시' ? '这是' : query)
    part.openResource('scripture')
  })
  const found = page.locator('.slide-resource-result')
  await page.click('#slide-scripture-search')
  await compose('시')
  await expect.poll(() => found.count()).toBe(3)
  await compose('ㅅ')
  // Going back to a single letter must clear the three old results at once, while the search
  // waits.
  expect([await found.count(), await text('.slide-resource-feedback')]).toEqual([0, '正在查找…'])
})

test('a verse for the canvas is found by its numbers, and its passage grows into the next chapter', async () => {
  await page.evaluate(() => part.openResource('scripture'))
  const directory = page.locator('.slide-resource-directory')
  await directory.locator('summary').click()
  await directory.getByRole('button', { name: '约翰福音' }).click()
  // Escape closes the directory alone, and the panel around it stays open.
  await page.keyboard.press('Escape')
  expect(await directory.getAttribute('open')).toBe(null)
  expect(await page.isVisible('#slide-insert-panel')).toBe(true)

  // Opens the directory again from its summary, which must have the focus. It still stands at the
  // chapters of John.
  await page.keyboard.press('Enter')
  await directory.getByRole('button', { name: '第 3 章' }).click()
  await directory.getByRole('button', { name: '第 40 节' }).click()
  expect(await page.inputValue('#slide-scripture-search')).toBe('约翰福音 3:40')
  const heading = page.locator('.slide-resource-passage > strong')
  const more = page.locator('.slide-resource-passage [title="结束节加一"]')
  await more.click()
  await more.click()
  // The first step goes from the last verse of chapter 3 to 4:1, the second to the joined row 4:2.
  // That row counts once, hence three.
  expect(await heading.textContent()).toBe('约翰福音 3:40–4:2 · 3 节')

  await directory.locator('summary').click()
  // The directory still shows the verses of chapter 3, so the way to chapter 4 leads back over the
  // chapters.
  await directory.getByRole('button', { name: '选择章号' }).click()
  await directory.getByRole('button', { name: '第 4 章' }).click()
  await directory.getByRole('button', { name: '第 40 节' }).click()
  expect(await heading.textContent()).toBe('约翰福音 4:40 · 1 节')
  // This is the last verse of the last chapter, so there is nothing to grow into.
  expect(await more.isDisabled()).toBe(true)
})
