// Chooses the document that the list is played from, among many and while it changes.
import { expect, test } from 'vitest'
import { deckDetailsKey } from '../../common/deck-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import { makePages, storeDocument } from '../../testing/documents.ts'
import { openLists } from '../../testing/flows.ts'
import { createCatalog, findDocuments } from './document-catalog.ts'

/**
 * Only a type here: the value exists in the page, where the callbacks given to `evaluate` run.
 */
declare const part: typeof assistantPart

const deck = (deckId: string, title = deckId): DeckDetails => ({
  kind: 'presentation',
  deckId,
  title,
  page: 1,
  pages: 1,
})
const ids = (entries: readonly { deck: DeckDetails }[]) => entries.map(({ deck }) => deck.deckId)

test('titles are sorted with their numbers, and each document is offered once', () => {
  // `map(deck)` would not do, since `map` passes the index as the second argument and it would
  // become the title.
  const documents = ['Psalm 10', 'psalm 2', 'Élan', 'echo', 'Zion', 'Advent'].map(title => deck(title))
  // An unknown id, the current document and a repetition are passed over. Zion, Advent, Élan and
  // psalm 2 remain, of which the first three count as recent and the last falls to the others.
  const history = ['gone', 'Zion', 'echo', 'Zion', 'Advent', 'Élan', 'psalm 2']
  const catalog = createCatalog(documents, { language: 'en', currentId: 'echo', history })
  // 2 stands before 10 because numbers are compared as such, and neither case nor accent moves a
  // title away from its letter.
  expect(ids(catalog.entries)).toEqual(['Advent', 'echo', 'Élan', 'psalm 2', 'Psalm 10', 'Zion'])
  expect(catalog.current?.deck.deckId).toBe('echo')
  expect(ids(catalog.recent)).toEqual(['Zion', 'Advent', 'Élan'])
  expect(ids(catalog.others)).toEqual(['psalm 2', 'Psalm 10'])
})

test('titles that begin with what was typed come first', () => {
  const documents = ['A river', 'Living water', 'River'].map(title => deck(title))
  const { entries } = createCatalog(documents, { language: 'en', history: [] })
  // By title alone "A river" would lead. "Living water" doesn't contain the text and drops out.
  expect(ids(findDocuments(entries, 'river'))).toEqual(['River', 'A river'])
})

/**
 * Matches documents only: headings hold no button, and the button for more has another class.
 */
const rows = '#assistant-dialog li > .row'

async function openPicker(count: number) {
  const opened = await openLists(library => {
    for (let number = 1; number <= count; number++) {
      storeDocument(library, { deckId: `d${number}`, title: `讲道 ${number}`, slides: makePages(2) })
    }
  })
  // The promise is handed back to `evaluate`, so the picker has finished its first reading when
  // this returns.
  await opened.page.evaluate(() => part.operations.showDocumentSources())
  return opened
}

test('more documents follow when they are wanted, and the keys lead through them', async () => {
  const { page } = await openPicker(45)
  await page.waitForSelector('#assistant-dialog input:focus')
  // Nothing is current or recent here, so the first view is exactly one batch. The press below
  // adds the remaining 15.
  expect(await page.locator(rows).count()).toBe(30)
  await page.click('#assistant-dialog button:has-text("显示更多")')
  await page.waitForSelector(`${rows}:focus:has-text("讲道 31")`)
  expect(await page.locator(rows).count()).toBe(45)
  await page.waitForSelector('#assistant-dialog button:has-text("显示更多")', { state: 'hidden' })
  for (const [key, title] of [
    ['End', '讲道 45'],
    ['ArrowUp', '讲道 44'],
    ['Home', '讲道 1'],
  ]) {
    await page.keyboard.press(key!)
    await page.waitForSelector(`${rows}:focus:has-text("${title}")`)
  }
  // From the first row the way up leads back to the search field, so the typing that follows lands
  // there.
  await page.keyboard.press('ArrowUp')
  await page.waitForSelector('#assistant-dialog input:focus')
  await page.keyboard.type('没有')
  await page.getByText('没有匹配的文档。').waitFor()
  // The text goes first, then the dialog.
  await page.keyboard.press('Escape')
  // Clearing the search draws the list from its first batch again: 30 rows, not the 45 that had
  // been opened before.
  await expect.poll(() => page.locator(rows).count()).toBe(30)
  await page.keyboard.press('Escape')
  await page.waitForSelector('#assistant-dialog', { state: 'hidden' })
})

test('the only match is chosen with Enter, and Escape waits for the choice', async () => {
  const { page } = await openPicker(3)
  // Holds back every storage request until it is resolved, which keeps the switch under way long
  // enough to press Escape in the middle of it.
  const reading = Promise.withResolvers<void>()
  await page.route('**/storage**', async route => {
    await reading.promise
    await route.fallback()
  })
  // One of the three titles matches, so Enter chooses it at once. With several matches it would
  // only move the focus to the first.
  await page.keyboard.type('讲道 2')
  await page.keyboard.press('Enter')
  await page.getByText('正在切换…').waitFor()
  await page.keyboard.press('Escape')
  expect(await page.isVisible('#assistant-dialog')).toBe(true)
  reading.resolve()
  await page.waitForSelector('#assistant-dialog', { state: 'hidden' })
  await page.waitForSelector('#assistant-playback-source:focus:has-text("讲道 2")')
  expect(await page.locator('#assistant-list [data-item-id]').count()).toBeGreaterThan(0)
})

test('a document that was deleted meanwhile leaves the dialog open', async () => {
  const { page, library } = await openPicker(2)
  // Written after the rows were drawn: the row can still be pressed, and only the second reading
  // in `choose` finds the document gone.
  library.commit([{ space: 'presentations', key: deckDetailsKey('d1'), type: 'put', value: { deleted: true } }])
  await page.click(rows)
  await page.locator('#assistant-dialog').getByText('找不到这版幻灯片，请重新选择文档。').waitFor()
  await page.waitForSelector(`${rows}:focus:has-text("讲道 1")`)
  // The attribute has to leave all rows, or nothing else could be chosen after the failure.
  await page.waitForSelector(`${rows}[aria-disabled]`, { state: 'detached' })
})

test('the dialog closes with the new list also when the workspace can not follow', async () => {
  const { page } = await openPicker(2)
  // Fails only after `chooseDocument` has succeeded. The dialog must therefore close as after a
  // success, while the message appears in the status of the panel.
  await page.evaluate(() => {
    part.scene.select = async () => {
      throw new Error('无法预览这项内容。')
    }
  })
  await page.click(rows)
  await page.waitForSelector('#assistant-dialog', { state: 'hidden' })
  await page.waitForSelector('#assistant-playback-source:focus:has-text("讲道 1")')
  expect(await page.textContent('#assistant-status')).toBe('无法预览这项内容。')
})

test('without documents there is nothing to search', async () => {
  const { page } = await openPicker(0)
  await page.locator('#assistant-dialog').getByText('还没有演示文档').waitFor()
  // With no entries the whole search field stays hidden, and the focus that `show` gives it has no
  // effect.
  expect(await page.isVisible('#assistant-dialog input')).toBe(false)
})
