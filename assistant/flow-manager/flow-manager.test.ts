/*
 * Drives the room of saved flows in a real page through Playwright, against a library that each
 * test fills first. A test opens the assistant, enters the room as a user would, and then reads
 * focus, headings and status lines, and sometimes the stored records. Drawing and saving take
 * time, so most expectations are polled until they hold. The last tests replace the host's backup
 * control with one that stays unfinished, to look at what happens while an import or export is
 * still running.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { flowIndexKey, lastRunKey, savedFlowPrefix } from '../../common/flow-records.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import { makePages, storeDocument } from '../../testing/documents.ts'
import { type AssistantPage, hymnCue, mediaCue, openAssistant, pageCue, storeFlow } from '../../testing/flows.ts'

const sunday = `${savedFlowPrefix}sunday`
const youth = `${savedFlowPrefix}youth`

/**
 * Set anew whenever a test opens the assistant, so that the test can reach the library behind the
 * page that openManager returns.
 */
let opened: AssistantPage

/**
 * Three flows: the one that is opened as 本场流程, 主日 with five cues (a hymn, three pages of one
 * document, a film) and 青年 with none. Later counts such as 3 rows, 1 / 5 and 4 项 rest on these.
 */
function storeServices(library: LibraryHandle): void {
  const deck = storeDocument(library, { slides: makePages(3) })
  const flowDocument = { id: 'group', deckId: deck.deckId, title: deck.title }
  // The shared flowDocument is what makes the three pages one foldable section of the list.
  const pages = [1, 2, 3].map(page => pageCue(deck, page, { flowDocument }))
  const film = mediaCue('film', 'video', '见证', undefined, { temporary: true })
  storeFlow(library, [hymnCue('open', '开场')])
  storeFlow(library, [hymnCue('song', '晨光颂'), ...pages, film], { id: sunday, name: '主日', cursor: 'song' })
  storeFlow(library, [], { id: youth, name: '青年' })
}

async function showManager(page: Page): Promise<void> {
  await page.click('#assistant-playback-source:enabled')
  await page.click('#assistant-manage-flows')
  // Arriving ends with the focus on the title. Keys pressed before that could go to the wrong
  // control.
  await isOn(page, 'flow-manager-title')
}

async function openManager(store = storeServices): Promise<Page> {
  opened = await openAssistant(store)
  await showManager(opened.page)
  return opened.page
}

const focused = (page: Page) =>
  page.evaluate(() => {
    const { activeElement } = document
    // Uses || and not ??, because an element without an id reports an empty string. Fields and
    // titles thus answer with their id, cue rows with their label, flow rows with their text.
    return activeElement?.id || activeElement?.ariaLabel || activeElement?.textContent
  })
/**
 * A part of the answer is enough, so a row can be named without its tag or kind.
 */
const isOn = (page: Page, control: string) => expect.poll(() => focused(page)).toContain(control)
const status = (page: Page) => expect.poll(() => page.textContent('#flow-manager-status'))
const heading = (page: Page) => expect.poll(() => page.textContent('#flow-manager-detail h3'))
const chooseMore = async (page: Page, entry: string) => {
  await page.click('#flow-manager-more-button')
  // The quotes make Playwright match the whole text, so an entry that merely contains these words
  // is not taken.
  await page.click(`#flow-manager-more-menu >> text="${entry}"`)
}

test('flows are found and read with the keyboard, and Escape leaves one thing at a time', async () => {
  const page = await openManager()
  await heading(page).toBe('本场流程')
  await page.focus('#flow-manager-search')
  await page.keyboard.type('日')
  // From the search the arrow only moves the focus to the first match. The heading below still
  // names the old flow, since nothing has been chosen yet.
  await page.keyboard.press('ArrowDown')
  await isOn(page, '主日')
  await heading(page).toBe('本场流程')
  await page.keyboard.press('Shift+Tab')
  // With text in the field, Escape empties it and the room stays open.
  await page.keyboard.press('Escape')
  expect(await page.inputValue('#flow-manager-search')).toBe('')

  // The first press goes from the field to the first row, the second to 主日, and moving between
  // rows chooses as well: the heading follows.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await isOn(page, '主日')
  await heading(page).toBe('主日')
  await page.waitForSelector('.flow-cue')

  await page.focus('#flow-manager-more-button')
  await page.keyboard.press('Enter')
  await isOn(page, '重命名')
  await page.keyboard.press('Enter')
  await heading(page).toBe('重命名流程')
  // A press beside the controls takes the focus away.
  await page.click('#flow-manager-detail h3')
  // The focus is now on the body, where the room still has to hear the key. This Escape leaves the
  // form, and the next one closes the room.
  await page.keyboard.press('Escape')
  await heading(page).toBe('主日')
  await page.keyboard.press('Escape')
  await page.waitForSelector('#flow-manager-screen', { state: 'hidden' })
  // Closing hands the focus back to the button from which the room was reached.
  await isOn(page, 'assistant-playback-source')
})

test('the way back from the update of a flow leaves the search as it was', async () => {
  const page = await openManager()
  await page.fill('#flow-manager-search', '本场')
  await chooseMore(page, '更新本场流程')
  // This way in counts as a return, for which the room skips emptying the search.
  await page.click('#assistant-dialog >> text=返回流程管理')
  await isOn(page, 'flow-manager-title')
  expect(await page.inputValue('#flow-manager-search')).toBe('本场')
})

test('among many flows with long names the current one is in sight, with its tag', async () => {
  const page = await openManager(library => {
    for (let week = 1; week <= 40; week++) {
      const name = `第 ${week} 周的主日崇拜，会后有圣餐和全体会员大会`
      storeFlow(library, [], { id: savedFlowPrefix + week, name })
    }
  })
  // Reaching the last row scrolls the list to its end, so the reopened room has to scroll to the
  // current flow by itself.
  await page.click('#flow-manager-list li:last-child')
  await page.keyboard.press('Escape')
  await showManager(page)
  const isInSight = await page.evaluate(() => {
    const [list, tag] = ['#flow-manager-list', '#flow-manager-list .tag'].map(part =>
      document.querySelector(part)!.getBoundingClientRect(),
    )
    // The top edge shows that the row is not scrolled away above, the right edge that the long
    // name does not push the tag out of the list.
    return tag!.top >= list!.top && tag!.right <= list!.right
  })
  expect(isInSight).toBe(true)
})

test('the folded document at which the list stands is a row like the others, and keeps its name', async () => {
  const page = await openManager(library => {
    const deck = storeDocument(library, { slides: makePages(2) })
    const flowDocument = { id: 'group', deckId: deck.deckId, title: deck.title }
    // Eighty characters, far more than a row can hold, in a cue that belongs to the same document
    // as the pages around it.
    const film = mediaCue('film', 'video', '见证短片'.repeat(20), undefined, { flowDocument })
    const pages = [1, 2].map(page => pageCue(deck, page, { flowDocument }))
    // The cursor is on the film inside the section, so the folded row has to carry the position as
    // well as its own title.
    storeFlow(library, [hymnCue('song', '晨光颂'), pages[0]!, film, pages[1]!], { cursor: 'film' })
  })
  // Above the 680 pixels at which the list of flows folds, but still tight for the details.
  await page.setViewportSize({ width: 900, height: 950 })
  const size = async (part: string) => (await page.locator(`.flow-cues ${part}`).first().boundingBox())!
  // The position must not make the row higher than a plain cue, nor squeeze its title to nothing.
  expect((await size('.deck-line')).height).toBe((await size('.flow-cue')).height)
  expect((await size('.deck-line .row-title')).width).toBeGreaterThan(100)
})

test('a cue of another flow is found, chosen and shown in the service', async () => {
  const page = await openManager()
  await page.click('#flow-manager-list >> text=主日')
  const rows = () => page.locator('.flow-cues button').allInnerTexts()
  // Hymn, folded document and film: the three pages count as one row.
  await expect.poll(rows).toHaveLength(3)
  await page.focus('#flow-manager-cue-search')
  await page.keyboard.press('ArrowDown')
  await isOn(page, '第 1 项 · 晨光颂')
  // One Tab stop for the whole list, however many rows it has.
  expect(await page.locator('.flow-cue[tabindex="0"]').count()).toBe(1)
  await page.keyboard.press('ArrowDown')
  await isOn(page, '活水的江河 · 3 页')
  // Focus on the folded document chooses no cue, so the button still offers the hymn.
  expect(await page.getAttribute('#flow-manager-view-cue', 'title')).toContain('晨光颂')
  await page.keyboard.press('ArrowRight')
  // Unfolding adds the three pages below their heading: 3 + 3 = 6.
  await expect.poll(rows).toHaveLength(6)
  // On an open section the same key steps in to its first page, item 2, and the arrow down then
  // reaches item 3.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('ArrowDown')
  await isOn(page, '第 3 项 · 第 2 页')

  await page.selectOption('#flow-manager-cue-kind', 'video', { force: true })
  await expect.poll(() => page.textContent('.flow-toolbar .pill')).toBe('显示 1 / 5 项')
  await page.selectOption('#flow-manager-cue-kind', '', { force: true })
  // The filter had taken page 2 out of sight and the film stood in for it. With all kinds back,
  // the earlier choice holds again.
  expect(await page.getAttribute('#flow-manager-view-cue', 'title')).toBe('打开流程并查看 · 第 2 页')
  await page.click('#flow-manager-view-cue')
  await isOn(page, '第 2 页 · 预览 第 2 页')
  expect(await page.isHidden('#flow-manager-screen')).toBe(true)
  // Looking at a cue of another flow makes that flow the active one, also in the stored index.
  expect(opened.library.get('preferences', flowIndexKey)).toMatchObject({ activeId: sunday })
})

test('a refused name stays in its field, and a deleted flow leaves the others', async () => {
  const page = await openManager()
  await page.click('#flow-manager-list >> text=青年')
  await heading(page).toBe('青年')
  await chooseMore(page, '重命名')
  await page.fill('[name=name]', '主日')
  await page.keyboard.press('Enter')
  await status(page).toBe('已有同名流程，请换一个名称。')
  // The refused name keeps the focus, so the text typed next is added to it: 主日 becomes 主日 晚,
  // which is free.
  await expect.poll(() => page.evaluate(() => document.activeElement?.getAttribute('name'))).toBe('name')
  await page.keyboard.type(' 晚')
  await page.keyboard.press('Enter')
  await heading(page).toBe('主日 晚')
  await isOn(page, '主日 晚')

  await chooseMore(page, '删除流程')
  // The dialog starts on the button that changes nothing, so a hasty Enter deletes nothing.
  await isOn(page, '取消')
  await page.click('#assistant-dialog >> text=删除流程')
  await status(page).toBe('已删除「主日 晚」。')
  await heading(page).toBe('主日')
  expect(opened.library.get('preferences', youth)).toBeUndefined()
})

test('last week is copied without what was put in, and a document becomes a flow with its name', async () => {
  opened = await openAssistant(library => {
    storeServices(library)
    // Names 主日 as the last run, which is what the copy entry starts from.
    library.commit([{ space: 'preferences', key: lastRunKey, type: 'put', value: { id: sunday } }])
  })
  const { page, library } = opened
  await page.click('#assistant-playback-source:enabled')
  await page.click('#assistant-manage-flows')
  await heading(page).toBe('本场流程')
  await chooseMore(page, '从上次复制')
  expect(await page.inputValue('[name=name]')).toBe('主日 副本')
  await page.uncheck('[name=includeTemporary]')
  await page.click('text=复制并打开')
  await expect.poll(() => page.textContent('#assistant-status')).toBe('已复制流程，播放进度从头开始。')
  // Five cues less the temporary film.
  await expect.poll(() => page.textContent('#assistant-queue-count')).toBe('4 项')
  // Whatever was copied has to be checked on this machine.
  await page.waitForSelector('#assistant-dialog[open][aria-label="开场检查"]')
  await page.keyboard.press('Escape')

  await page.click('#assistant-playback-source:enabled')
  await page.click('#assistant-create-flow-from-library')
  await heading(page).toBe('从已有文档新建流程')
  // Without a document there is nothing to build the flow from, and choosing one also fills in the
  // name.
  expect(await page.isDisabled('text=新建并打开')).toBe(true)
  await page.selectOption('#flow-manager-document', 'deck', { force: true })
  expect(await page.inputValue('[name=name]')).toBe('活水的江河')
  await page.click('text=新建并打开')
  await expect.poll(() => page.textContent('#assistant-status')).toBe('已打开「活水的江河」。')
  // Three stored flows, the copy and the one made from the document.
  expect(library.get('preferences', flowIndexKey)).toMatchObject({ flows: { length: 5 } })

  await showManager(page)
  await page.click('#flow-manager-new')
  await page.fill('[name=name]', '青年崇拜')
  await page.click('text=新建并打开')
  await expect.poll(() => page.textContent('#assistant-status')).toBe('已打开「青年崇拜」。')
  await expect.poll(() => page.textContent('#assistant-queue-count')).toBe('0 项')
})

/** The host writes or reads a service until the test ends it with `carried`. */
const slowHost = `
  window.carried = Promise.withResolvers()
  const carry = () => carried.promise
  window.flowBackupControl = { inspect: async () => ({ issues: [] }), export: carry, import: carry }`

test.each([
  ['in their room', '', '#flow-manager-status'],
  ['over a dialog that covers it', '#update-check-dialog', '.assistant-dialog-feedback'],
])('a window that is closed while a service is written stays once, and says why %s', async (_, covering, line) => {
  opened = await openAssistant(storeServices, { init: slowHost })
  const { page } = opened
  const clickClose = (times: number) =>
    page.evaluate(
      times =>
        Array.from({ length: times }, () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))),
      times,
    )
  await showManager(page)
  await chooseMore(page, '导出整场')
  await page.click('#flow-manager-back')
  if (covering) await page.evaluate(id => document.querySelector<HTMLDialogElement>(id)!.showModal(), covering)
  // dispatchEvent returns false when a listener has prevented the event. Both events come in one
  // go, before the reason can be seen, so both are held back.
  expect(await clickClose(2)).toEqual([false, false])
  await expect.poll(() => page.locator(line).innerText()).toBe('正在导出整场…')
  // A trial runs Playwright's checks without clicking. It fails when something lies over the line,
  // which a check of the text alone would miss.
  await page.locator(line).click({ trial: true })
  // Once the reason has been shown, the next attempt to close goes through.
  await expect.poll(() => clickClose(1)).toEqual([true])
})

test('a service that arrives while another is led again opens no room over it, and counts also when no list can be read', async () => {
  opened = await openAssistant(storeServices, { init: slowHost })
  const { page } = opened
  const line = () => expect.poll(() => page.textContent('#assistant-status'))
  await showManager(page)
  await chooseMore(page, '导入整场')
  await page.click('#flow-manager-back')
  await line().toBe('正在导入整场…')
  // From here on the storage answers with an error, so the list cannot be read again after the
  // import, and the success has to be told all the same.
  await page.route('**/storage', route => route.fulfill({ status: 500, json: { error: '磁盘已满。' } }))
  // The import ends only now, with the room already left. Object() gives a loosely typed window,
  // on which carried needs no declaration.
  await page.evaluate(id => Object(window).carried.resolve({ id, name: '主日', count: 5 }), sunday)
  await line().toContain('已导入「主日」。')
  expect(await page.isHidden('#flow-manager-screen')).toBe(true)
})

test('another language waits for whatever is being imported or exported', async () => {
  opened = await openAssistant(storeServices, { init: slowHost })
  const { page } = opened
  const refusals = () =>
    page.evaluate(async () => {
      const handlers = [...globalThis.__languangLocale!.beforeReload]
      // The async wrapper turns a handler that throws at once into a rejection too, so one refusal
      // does not hide the others.
      const answers = await Promise.allSettled(handlers.map(async save => save()))
      return answers.flatMap(answer => (answer.status === 'rejected' ? answer.reason.message : []))
    })
  await showManager(page)
  await chooseMore(page, '导出整场')
  await page.click('#flow-manager-back')
  await page.click('#mode-media')
  await page.click('#assistant-add')
  await page.waitForSelector('#media-add:enabled', { state: 'attached' })
  // The export alone refuses, although its room has been left.
  expect(await refusals()).toHaveLength(1)
  // The library answers nobody any more.
  await page.evaluate(() => {
    // A promise that never settles keeps each import started below under way until the refusals
    // are counted.
    window.fetch = () => new Promise(() => {})
  })
  const music = readFileSync(resolve(import.meta.dirname, '../../testing/media/music.mp3'))
  const songs = [{ book: 'new', number: 1, title: '晨光颂', source: '手抄', lyrics: [{ lines: ['晨光'] }] }]
  const files = {
    'assistant-media-files': '序乐.mp3',
    'media-files': '序乐.mp3',
    'presentation-file': '讲道.pptx',
    'hymn-files': '诗歌.json',
  }
  for (const [input, name] of Object.entries(files)) {
    const buffer = name === '序乐.mp3' ? music : Buffer.from(JSON.stringify({ version: 1, songs }))
    await page.setInputFiles(`#${input}`, { name, mimeType: '', buffer })
  }
  // One refusal for the export and one for each of the four file fields.
  expect(await refusals()).toEqual(Array(5).fill('请等待当前操作完成后再切换语言。'))
})
