// The scripture panel in the console: finding, reading and selecting passages, and what opens at the start.
import type { Page } from 'playwright-core'
import { afterEach, beforeAll, expect, test } from 'vitest'
import type { Verse } from '../common/frames/scripture.ts'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { type ConsoleOptions, openConsole } from '../testing/console-page.ts'
import { passageCue } from '../testing/flows.ts'
import { serveTexts } from '../testing/texts.ts'

/**
 * Exists only in the browser page, so it may be used only inside callbacks given to page.evaluate.
 */
declare const part: typeof consoleEntry

const texts = serveTexts()
/**
 * One console for each language, shared by the tests that call start. Tests that need other
 * preferences or a failing load open their own and close it.
 */
const opened = new Map<string, PartPage>()
/**
 * The console that the helpers below act on. Both open and start set it, so a test must call one
 * of them first.
 */
let page: Page

/**
 * Stored values are JSON, hence the quotes inside the string.
 */
const scriptureMode = { 'hanxing-console-mode-v1': '"bible"' }

async function open({ preferences, ...options }: ConsoleOptions = {}): Promise<PartPage> {
  // Preferences are merged key by key over the scripture mode, while the other options replace
  // their defaults: a test that gives its own handle no longer gets the texts served by default.
  const console = await openConsole({ preferences: { ...scriptureMode, ...preferences }, handle: texts, ...options })
  page = console.page
  return console
}

/** The console in a language, with John 3:16 to 18 chosen as after the first start. */
async function start(language: 'zh-CN' | 'en'): Promise<void> {
  // The page is not loaded again. Following a reference clears the search and replaces the
  // selection, which takes back what the previous test left there.
  page = opened.get(language)!.page
  await follow('John 3:16-18')
}

beforeAll(async () => {
  for (const language of ['zh-CN', 'en']) {
    // The consoles open one after the other because open also sets the shared page.
    opened.set(language, await open({ preferences: { 'hanxing-ui-language-v1': language } }))
  }
})

// Covers the two shared consoles only, not those that a test opens for itself.
afterEach(() => expect([...opened.values()].flatMap(({ errors }) => errors)).toEqual([]))

/**
 * Fills the box without Enter, so the results appear but nothing is followed.
 */
const type = (text: string) => page.fill('#search', text)

async function follow(text: string): Promise<void> {
  await page.fill('#search', text)
  await page.press('#search', 'Enter')
}

const caption = () => page.textContent('#preview-caption')
const count = () => page.textContent('#book-count')
const results = () => page.locator('.result-list strong').allTextContents()
/**
 * The exact match keeps verse 1 from also finding 10 or 21.
 */
const verse = (number: number) => page.locator('.verse', { has: page.getByText(String(number), { exact: true }) })
/**
 * An element without an id has an empty one, so its class is given instead; a verse row answers
 * 'verse'.
 */
const focused = () => page.evaluate(() => document.activeElement?.id || document.activeElement?.className)
/**
 * Waits at most a second for an open field, so a list that did not open fails soon.
 */
const openField = () => page.getAttribute('.pick[aria-expanded="true"]', 'id', { timeout: 1000 })

// The numerals take both ways through readPlace: 十六 has a ten and is summed to 16, while 一一九 and
// 一零五 have none and are read digit by digit as 119 and 105.
test.each([
  ['约 3 16 18', '约翰福音 3:16–18'],
  ['约翰福音三章十六节', '约翰福音 3:16'],
  ['요 3:16', '约翰福音 3:16'],
  ['诗篇一一九篇一零五节', '诗篇 119:105'],
])('Enter follows %s at once', async (text, passage) => {
  await start('zh-CN')
  await type(text)
  // Before Enter the passage is only offered: one row, counted as one.
  await expect.poll(async () => [await results(), await count()]).toEqual([[passage], '1 项'])
  await page.press('#search', 'Enter')
  // After Enter the search box is empty, so the pane is back at its books.
  await expect
    .poll(async () => [await caption(), await page.inputValue('#search'), await count()])
    .toEqual([passage, '', '66 卷'])
  expect(await page.getAttribute('.verse[aria-pressed="true"]', 'class')).toBe('verse')
})

test('a faulty reference is explained, and a book alone offers its chapters', async () => {
  await start('zh-CN')
  // Enter does not follow a faulty reference but searches it, which puts the explanation into the
  // list and leaves the selection alone.
  await follow('约三16')
  expect(await page.textContent('.result-list')).toBe('找不到这个经文范围，请检查章号和节号。')
  await expect.poll(caption).toBe('约翰福音 3:16–18')
  await type('约翰福音')
  await expect.poll(() => page.textContent('.result-list')).toBe('约翰福音浏览章节')
  await page.press('#search', 'Enter')
  // John is already open at chapter 3, so openingChapter keeps that chapter and its first verse is
  // chosen. Romans below is not the open book and starts at chapter 1.
  await expect.poll(caption, { message: 'the open book stays at its chapter' }).toBe('约翰福音 3:1')
  await follow('罗马书')
  await expect.poll(caption).toBe('罗马书 1:1')
})

test('a remembered phrase finds its verses; punctuation alone finds none', async () => {
  await start('en')
  await type('so loved the world')
  await expect.poll(async () => [await results(), await count()]).toEqual([['John 3:16'], '1'])
  // Punctuation leaves an empty key. Every verse would contain it, so findVerses has to answer
  // with none.
  await type('，。')
  await expect.poll(async () => [await results(), await count()]).toEqual([[], '0'])
  await type('the lord')
  // The rows stop at 80 while the count goes on to the full number of verses found.
  await expect.poll(async () => [(await results()).length, Number(await count()) > 80]).toEqual([80, true])
  expect(await page.textContent('.result-list > p')).toBe(
    'These are the first 80 verses. Add words to narrow the search.',
  )

  // By keys alone, from the box to the passage.
  await type('living water')
  // The previous search showed 80 rows, so a smaller number tells that the new list has been
  // drawn.
  await expect.poll(async () => (await results()).length).toBeLessThan(80)
  const [, second] = await results()
  // The first press leads from the box to the first row, the next one to the second, whose title
  // was read above.
  await page.press('#search', 'ArrowDown')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  // The followed row is gone after the redraw, so the focus must have moved to the chosen verse.
  await expect
    .poll(async () => [await caption(), await page.inputValue('#search'), await focused()])
    .toEqual([second, '', 'verse'])
})

test('Shift extends the selection from the verse that was clicked first', async () => {
  await start('zh-CN')
  await verse(10).click()
  await verse(12).click({ modifiers: ['Shift'] })
  await expect.poll(caption).toBe('约翰福音 3:10–12')
  // Verse 10 stays the fixed end although 12 was clicked last: going back to 7 gives 7 to 10,
  // which is four verses.
  await verse(7).click({ modifiers: ['Shift'] })
  await expect.poll(caption).toBe('约翰福音 3:7–10')
  await expect.poll(() => page.textContent('#selection-count')).toBe('已选 4 节')
})

test('a merged row counts with all its verses', async () => {
  await start('zh-CN')
  const merged = await page.evaluate(() => {
    // Looks up a merged row in the loaded text, so no particular place is assumed. A row for
    // verses 16 to 17 would count as 17 - 16 + 1 = 2.
    const verse = part.panelState.verses.find(({ endNumber }) => endNumber)!
    part.choose(verse, verse, { navigate: true })
    return verse.endNumber! - verse.number + 1
  })
  await expect.poll(() => page.textContent('#selection-count')).toBe(`已选 ${merged} 节`)
})

test('from the book grid to the last verse, one list of numbers leads to the next', async () => {
  await start('zh-CN')
  await page.click('[aria-label="旧约书卷"]')
  await page.click('[aria-label="诗篇"]')
  // Choosing a book opens the list of chapters, while the focus rests on the field and not on a
  // number.
  expect([await openField(), await focused()]).toEqual(['chapter-select', 'chapter-select'])
  await page.click('.number-picker [aria-label="23 章"]')
  await expect
    .poll(async () => [await openField(), await focused(), await caption()])
    .toEqual(['start-select', 'start-select', '诗篇 23:1'])
  // The first arrow leads from the field into the numbers, the second from 1 to 2.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  await expect.poll(async () => [await focused(), await caption()]).toEqual(['start-select', '诗篇 23:2'])
  await page.click('#end-select')
  // Limits the search to the list that is open, since other lists may hold a number with the same
  // label.
  await page.click('.number-picker:popover-open [aria-label="5 节"]')
  await expect.poll(caption).toBe('诗篇 23:2–5')

  await page.click('#start-select')
  await page.click('.number-picker:popover-open [aria-label="3 节"]')
  await expect.poll(caption, { message: 'a new start leaves the end' }).toBe('诗篇 23:3–5')
  await page.click('#end-select')
  // Verse 1 lies before the start at 3, so it becomes both start and end instead of a reversed
  // range.
  await page.click('.number-picker:popover-open [aria-label="1 节"]')
  await expect.poll(caption, { message: 'an end before the start is chosen alone' }).toBe('诗篇 23:1')
  await page.click('#start-select')
  await page.keyboard.press('Escape')
  expect([await page.locator('.number-picker:popover-open').count(), await focused()]).toEqual([0, 'start-select'])
})

test('the steps move the end, into the next chapter but never out of the book', async () => {
  await start('zh-CN')
  const step = (name: string) => page.getByRole('button', { name })
  // 3:36 is the last verse of its chapter, so one step on must give 4:1. As start and end are the
  // same verse, there is no step back yet.
  await follow('约 3:36')
  await expect.poll(() => step('结束节减一').isDisabled()).toBe(true)
  await step('结束节加一').click()
  await expect
    .poll(async () => [await caption(), await page.textContent('#end-select')])
    .toEqual(['约翰福音 3:36–4:1', '4:1'])
  await step('结束节减一').click()
  // The end has met the start again, which disables the button just used. The focus has to go to
  // the field, or the keyboard would lose its place.
  await expect
    .poll(async () => [await caption(), await focused()], { message: 'the focus leaves a step that ended' })
    .toEqual(['约翰福音 3:36', 'end-select'])
  // The last verse of John: a further step would lead into Acts.
  await follow('约 21:25')
  await expect.poll(() => step('结束节加一').isDisabled()).toBe(true)
})

test('the chapter keeps its place while the selection changes', async () => {
  await start('zh-CN')
  const place = () => page.locator('.verse-list').evaluate(list => list.scrollTop)
  // It opens at the passage of the start.
  await expect.poll(place).toBeGreaterThan(200)
  await page.locator('.verse-list').evaluate(list => list.scrollTo(0, 200))
  // Keeps hold of a row from before the click. If it is still connected afterwards, the chapter
  // was updated in place and not built anew.
  const list = await page.locator('.verse').first().elementHandle()
  await verse(10).click()
  expect(await place()).toBe(200)
  expect(await list!.evaluate(first => first.isConnected)).toBe(true)
})

test('a page key that is held scrolls to the end of the chapter', async () => {
  await start('zh-CN')
  await verse(1).click()
  const list = page.locator('.verse-list')
  await list.focus()
  const left = () =>
    list.evaluate(({ scrollHeight, clientHeight, scrollTop }) => scrollHeight - clientHeight - scrollTop)
  // More than a full page must be left, otherwise a single key press would reach the end and the
  // test would prove nothing about a held key.
  await expect.poll(left).toBeGreaterThan(await list.evaluate(({ clientHeight }) => clientHeight))
  // Pressing down again without a release makes Playwright send repeated key events, as a held key
  // does.
  for (let repeat = 0; repeat < 9; repeat++) await page.keyboard.down('PageDown')
  await page.keyboard.up('PageDown')
  // Scroll positions can be fractions of a pixel, so the rest need not be exactly 0.
  await expect.poll(left).toBeLessThan(1)
})

// Saved ranges are indexes that start at 0, so 10 to 12 in the first row are Genesis 1:11 to 13. A
// selection or draft counts only with the revision of the loaded text; here 6 fits and 5 is
// refused, which leads on to the next choice.
test.each([
  ['the selection of the last run', { from: 10, to: 12 }, {}, '创世记 1:11–13'],
  [
    'the draft, when the edition has changed since',
    { revision: 5, from: 10, to: 12 },
    { revision: 6 },
    '同屏预览 · 2 段经文',
  ],
  ['John 3:16, when the draft is of another text too', undefined, { revision: 5 }, '约翰福音 3:16–18'],
])('the console opens with %s', async (_, selection, draft, passage) => {
  const ranges = [
    { from: 0, to: 1 },
    { from: 40, to: 41 },
  ]
  const console = await open({
    preferences: {
      'hanxing-scripture-selection-v1': JSON.stringify(selection ? { revision: 6, ...selection } : null),
      'hanxing-same-screen-draft-v1': JSON.stringify({ ranges, ...draft }),
    },
  })
  await expect.poll(caption).toContain(passage)
  await console.close()
})

// The wrapped fetch enters the scripture mode at the very moment the translation is requested. The
// edition is installed by then but its translation is not, so the passage opens in between.
test('a passage that is opened while its translations still load shows them once they are there', async () => {
  const console = await open({
    preferences: {
      'hanxing-console-mode-v1': '"presentation"',
      'hanxing-scripture-comparison-v1': JSON.stringify({ ids: ['niv'], layout: 'stacked' }),
    },
    init: `const load = window.fetch
      window.fetch = (address, options) => {
        if (String(address).includes('niv')) document.querySelector('#mode-bible').click()
        return load(address, options)
      }`,
  })
  expect(await page.textContent('#preview')).toContain('For God so loved the world')
  await console.close()
})

test('a reading keeps the languages it was prepared in, until others are chosen in that of the console', async () => {
  const console = await open({
    preferences: {
      'hanxing-ui-language-v1': 'en',
      'hanxing-scripture-comparison-v1': JSON.stringify({ ids: ['nkrv', 'niv'], layout: 'columns' }),
      'hanxing-scripture-comparison-v1:cuvt': JSON.stringify({ ids: ['cuvs'], layout: 'stacked' }),
    },
  })
  // Puts a one-verse passage of the given edition into the preview and lists the translations
  // beside it, each with the number of verses in its first group.
  const besides = (bibleVersion = 'cuvs') =>
    page.evaluate(bibleVersion => {
      const { preview } = part.panelState
      const verse = { id: 'JOH', chapter: 3, number: 16, text: '神爱世人' } as Verse
      preview.snapshot = { bibleVersion, groups: [[verse]] }
      const { scriptureTranslations } = part.scripturePreviewState()!
      // Taken away again, so that the console goes on with its own selection.
      preview.snapshot = undefined
      return scriptureTranslations!.map(({ version, groups }) => [version, groups[0]!.length])
    }, bibleVersion)
  // Without a suffix the stored choice serves this edition; the one for 'cuvt' is stored under its
  // own key and is checked next.
  expect(await besides()).toEqual([
    ['nkrv', 1],
    ['niv', 1],
  ])
  expect(await besides('cuvt'), 'without the language of the console').toEqual([['cuvs', 1]])
  for (const isChosen of [true, false]) {
    await page.click('#scripture-versions')
    await page.getByLabel('Korean').setChecked(isChosen)
    await page.click('#scripture-version-apply')
    // The button's pressed state tells that the choice has been applied; only then is the list
    // read.
    await page.locator(`#scripture-versions[aria-pressed="${isChosen}"]`).waitFor()
    // Applying a choice replaces the prepared list: 'niv' is gone in both rounds, and without
    // Korean nothing is left.
    expect(await besides()).toEqual(isChosen ? [['nkrv', 1]] : [])
  }
  await console.close()
})

test.each([
  [true, ['经文原文尚未下载'], '经文原文尚未下载'],
  [false, [], '没有找到经文'],
])('the panel says why the text is missing while a sample (%s) stands in', async (sample, notices, answer) => {
  // Opens in another mode, so the sample mark can be set before the scripture panel is shown.
  const console = await open({ preferences: { 'hanxing-console-mode-v1': '"presentation"' } })
  await page.evaluate(sample => {
    part.panelState.bibleEdition!.sample = sample
  }, sample)
  await page.click('#mode-bible')
  const shown = await page.locator('#reading-content > [data-feedback]').allTextContents()
  // Only the first sentence is compared, up to the full stop.
  expect(shown.map(text => text.split('。')[0])).toEqual(notices)
  // A phrase without a match, so the list shows its note: the missing download for a sample, else
  // that nothing was found.
  await type('没有这句话')
  await expect.poll(() => page.textContent('.result-list')).toContain(answer)
  await console.close()
})

test('a reading has its second language also when no text could be read at the start', async () => {
  let broken = true
  const console = await open({
    preferences: { 'hanxing-scripture-comparison-v1': JSON.stringify({ ids: ['niv'], layout: 'stacked' }) },
    // The handler reads the variable at each request, so the texts can be had as soon as it is set
    // to false.
    handle: request => (broken ? undefined : texts(request)),
  })
  // The first load must have failed before the texts are mended, or the test would pass without a
  // second try.
  await page.getByText('经文数据读取失败').waitFor()
  broken = false
  await page.evaluate(
    reading => {
      part.openScreen()
      // Not awaited in the page; the poll below waits until the second language has been sent.
      void part.consoleState.liveAssistant!.projectScripture(reading)
    },
    passageCue('reading', 16, '神爱世人'),
  )
  await expect.poll(() => page.evaluate(() => JSON.stringify(part.screens.sent()))).toContain('so loved the world')
  await console.close()
})

test('a text that cannot be read is told in both panes, and a later call tries again', async () => {
  let broken = true
  const console = await open({ handle: request => (broken ? undefined : texts(request)) })
  const panes = () => page.locator('#library-content, #reading-content').allTextContents()
  // Both sides are sorted because the order of the panes in the document does not matter here. One
  // pane gives the advice, the other the reason.
  expect((await panes()).sort()).toEqual(['经文数据无法载入。请检查本地服务后刷新页面。', '经文数据读取失败'].sort())
  expect(await page.isDisabled('#search')).toBe(true)
  broken = false
  // The failed start left no verses and cleared its promise, so this call loads again instead of
  // returning the old failure.
  await page.evaluate(() => part.initializeScripture())
  await expect
    .poll(async () => [await caption(), await page.isDisabled('#search')])
    .toEqual(['约翰福音 3:16–18', false])
  await console.close()
})
