// The rows of the lists, and how cues are moved, renamed and removed in them.
import { expect, test } from 'vitest'
import { type Cue, defaultFlowKey, readListRecord, type Shortcut, shortcutKey } from '../../common/flow-records.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import {
  type AssistantPage,
  deckState,
  hymnCue,
  mediaCue,
  openAssistant,
  openLists,
  pageCue,
  storeFlow,
  storeShortcuts,
} from '../../testing/flows.ts'

/**
 * Drives the assistant in a real page and checks its rows against the stored list. Each test opens
 * a page through open or openAssistant, which fill the library first, then clicks, drags or types,
 * and reads the outcome from the page or from the records. The variable opened holds the current
 * page and library for the helpers, so these work after opening. Inside evaluate, part reaches the
 * state, the operations and the scene of the page itself. Actions that save are followed by
 * polling or waiting, because the record is written later.
 */
declare const part: typeof assistantPart

let opened: AssistantPage

const deck = deckState(3)
const run = { id: 'run', deckId: 'deck', title: '活水的江河' }
/**
 * These pages carry the same document, which makes neighbours among them one section.
 */
const pages = (...numbers: number[]) => numbers.map(page => pageCue(deck, page, { flowDocument: run }))

async function open(cues: Cue[], cursor?: string, shortcuts: Shortcut[] = []) {
  opened = await openLists(library => {
    storeFlow(library, cues, { cursor })
    storeShortcuts(library, shortcuts)
  })
  const { page } = opened
  await page.locator('#assistant-viewport').evaluate(({ style }: HTMLElement) => {
    style.height = '600px'
  })
  return page
}

const row = (id: string) => `[data-item-id="${id}"]`
const stored = () => readListRecord(opened.library.get('preferences', defaultFlowKey)).liveQueue
const storedShortcuts = () => opened.library.get('preferences', shortcutKey)
const titles = () =>
  stored()
    .map(({ title }) => title)
    .join(' ')
/**
 * Compares the labels that assistive technology reads, which also hold an item's position.
 */
const names = (selector: string) =>
  opened.page.locator(selector).evaluateAll(found => found.map(({ ariaLabel }) => ariaLabel))
/**
 * Falls back to the id for controls without a label, such as the undo button.
 */
const focused = () => opened.page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.id)

test('a section tells where the service is in it, and opens alone', async () => {
  const film = mediaCue('film', 'video', '短片', 'film', { flowDocument: run })
  const again = [1, 2].map(page => pageCue(deck, page, { id: `again-${page}` }))
  const page = await open(
    [hymnCue('a', '晨光颂'), pages(1)[0]!, film, ...pages(2, 3), hymnCue('b', '三一颂'), ...again],
    'deck-2',
  )
  // The film lies inside the first section but isn't counted: four items, 3 页. The cursor deck-2
  // gives the place, and the second run of pages is a section of its own without one.
  expect(await page.locator('.section-toggle').allTextContents()).toEqual([
    '活水的江河3 页播放位置 · 第 2 页',
    '活水的江河2 页',
  ])
  await page.evaluate(() => {
    part.state.lastPlayed = 'deck-1'
    part.operations.drawNow()
  })
  await page.click(row('deck:deck-1'))
  // The second section stays closed. Songs and films are numbered by their place in the whole
  // list, so the film after 晨光颂 and page 1 is item 3, and 三一颂 is item 6; pages go by their page
  // number.
  expect(await names('.cue-select')).toEqual([
    '第 1 项 · 预览 晨光颂',
    '第 1 页 · 预览 第 1 页',
    '第 3 项 · 预览 短片',
    '第 2 页 · 预览 第 2 页',
    '第 3 页 · 预览 第 3 页',
    '第 6 项 · 预览 三一颂',
  ])
  // With deck-1 as the last one played, the item after it is next, although it is no page.
  expect(await page.locator(`${row('film')} .tag`).textContent()).toBe('下一项')
  expect(await focused()).toBe('活水的江河 · 3 页')
})

test('a step makes each row that it concerns anew only once', async () => {
  const page = await open(
    ['甲', '乙', '丙', '丁'].map(name => hymnCue(name, name)),
    '甲',
  )
  await page.evaluate(() => part.operations.start(part.state.items[0]!))
  await page.waitForSelector(`${row('甲')}[data-state="live"]`)
  const made = await page.evaluate(async () => {
    const made: (string | undefined)[] = []
    // Watches the direct children of the list, so an entry in made stands for a row that was put
    // in anew.
    new MutationObserver(records => {
      for (const { addedNodes } of records)
        for (const node of addedNodes) made.push((node as HTMLElement).dataset.itemId)
    }).observe(document.querySelector('#assistant-list')!, { childList: true })
    // Holds back the answer to the step, so that a draw can be forced between the change on the
    // screens and the end of the step.
    const answer = Promise.withResolvers<void>()
    part.scene.lastAnswer = answer.promise
    const before = part.scene.live
    const step = part.operations.start(part.state.items[1]!)
    while (part.scene.live === before) await new Promise(resolve => setTimeout(resolve))
    part.operations.drawNow()
    answer.resolve()
    await step
    part.operations.drawNow()
    // Lets the observer deliver the records of the last draw before they are returned.
    await new Promise(resolve => setTimeout(resolve))
    return made
  })
  // 甲 stops being live, 乙 becomes live and 丙 becomes the next one. 丁 isn't concerned and keeps its
  // row.
  expect(made).toEqual(['甲', '乙', '丙'])
})

test('cues and whole sections are dragged past others, and join a document only inside it', async () => {
  const songs = ['甲', '乙', '丙'].map(name => hymnCue(name, name))
  opened = await openAssistant(library => storeFlow(library, [...songs, ...pages(1, 2, 3), hymnCue('丁', '丁')]), {
    height: 1300,
  })
  const { page } = opened
  const section = `${row('deck:deck-1')} > .deck-line`
  // The drags build on each other. A cue that is dragged down lands behind its target, one that is
  // dragged up lands before it: 甲 on 丙 gives 乙 丙 甲, and 甲 on 乙 then gives 甲 乙 丙. A drop on the
  // section's head from outside passes the whole section, and one from inside it changes nothing.
  const drags: [from: string, to: string, order: string][] = [
    [row('甲'), row('丙'), '乙 丙 甲 第 1 页 第 2 页 第 3 页 丁'],
    [row('甲'), row('乙'), '甲 乙 丙 第 1 页 第 2 页 第 3 页 丁'],
    [section, row('乙'), '甲 第 1 页 第 2 页 第 3 页 乙 丙 丁'],
    [row('丙'), row('deck-2'), '甲 第 1 页 丙 第 2 页 第 3 页 乙 丁'],
    [row('丙'), section, '甲 第 1 页 丙 第 2 页 第 3 页 乙 丁'],
    [section, row('丁'), '甲 乙 丁 第 1 页 丙 第 2 页 第 3 页'],
    [row('甲'), row('deck-2'), '乙 丁 第 1 页 丙 第 2 页 甲 第 3 页'],
    [row('丙'), section, '乙 丁 第 1 页 丙 第 2 页 甲 第 3 页'],
    [row('乙'), section, '丁 第 1 页 丙 第 2 页 甲 第 3 页 乙'],
  ]
  for (const [index, [from, to, order]] of drags.entries()) {
    // From here on single pages are targets, and their rows exist once the section is open.
    if (index === 3) await page.click(section)
    const isMoved = titles() !== order
    // Waits until the row may be dragged, then marks the element. A row made anew lacks the class,
    // which shows below that the move has been drawn.
    await page.locator(`${from}[draggable="true"]`).evaluate(dragged => dragged.classList.add('former'))
    await page.dragAndDrop(from, to)
    if (isMoved) await page.waitForSelector(`${from}:not(.former)`)
    expect(titles()).toBe(order)
  }
  // 丙 and 甲 were dropped between pages and belong to the document now. 乙 passed over it and
  // doesn't.
  const inDocument = stored().filter(cue => cue.flowDocument)
  expect(inDocument.map(({ title }) => title)).toEqual(['第 1 页', '丙', '第 2 页', '甲', '第 3 页'])
})

test('the menu moves a song by one place, also into a section', async () => {
  const page = await open([hymnCue('a', '甲'), ...pages(1, 2, 3), hymnCue('b', '乙')])
  const move = async (id: string, entry: string, order: string) => {
    await page.click(row(id), { button: 'right' })
    await page.click(`[role="menuitem"]:text("${entry}")`)
    await expect.poll(titles).toBe(order)
  }
  // One place down is past page 1 and thus into the closed section, not past the section as a
  // whole.
  await move('a', '下移', '第 1 页 甲 第 2 页 第 3 页 乙')
  await page.click('.section-toggle')
  await move('b', '上移', '第 1 页 甲 第 2 页 乙 第 3 页')
  // Both songs have taken on the document of the pages around them, so all five cues carry it.
  expect(stored().map(({ flowDocument }) => flowDocument?.id)).toEqual(Array(5).fill('run'))
  await move('a', '上移', '甲 第 1 页 第 2 页 乙 第 3 页')
  // Moved out before page 1, the song loses the property altogether.
  expect(stored()[0]).not.toHaveProperty('flowDocument')
})

test('the menu moves, renames and removes, and the focus stays with the row', async () => {
  const page = await open([hymnCue('a', '晨光颂'), hymnCue('b', '三一颂'), mediaCue('m', 'audio', '安静等候')])
  const choose = async (id: string, entry: string) => {
    await page.click(row(id), { button: 'right' })
    await page.click(`[role^="menuitem"]:has-text("${entry}")`)
  }
  await page.focus(`${row('a')} [aria-haspopup]`)
  await page.keyboard.press('Enter')
  // On the first row 上移 is disabled, so the focus begins at 下移.
  await page.waitForSelector('[role="menuitem"]:text("下移"):focus')
  await page.keyboard.press('Enter')
  await expect.poll(titles).toBe('三一颂 晨光颂 安静等候')
  // The row has moved, and the focus is on its menu button again.
  await expect.poll(focused).toBe('更多操作 · 晨光颂')

  await choose('a', '重命名')
  // A name of blanks is refused and the dialog stays open. The next one is stored without the
  // blank at its end.
  await page.keyboard.type('  ')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.textContent('.assistant-dialog-feedback')).toBe('请输入项目名称。')
  await page.keyboard.type('主祷文 ')
  await page.keyboard.press('Enter')
  await expect.poll(titles).toBe('三一颂 主祷文 安静等候')
  await expect.poll(focused).toBe('第 2 项 · 预览 主祷文')

  await page.click(row('m'))
  await choose('m', '投屏播放')
  // The preview that is already open takes over the new run mode.
  await expect.poll(() => page.textContent('#assistant-execute')).toBe('投屏播放此项')

  // Makes the first song the one last played, so that the removal hits the very place where the
  // service is.
  await page.evaluate(() => part.operations.start(part.state.items[0]!))
  await choose('b', '移除')
  await expect.poll(titles).toBe('主祷文 安静等候')
  await expect.poll(focused).toBe('assistant-undo-remove')
  await page.keyboard.press('Enter')
  await expect.poll(titles).toBe('三一颂 主祷文 安静等候')
  await expect.poll(focused).toBe('第 1 项 · 预览 三一颂')
  // The place in the service has come back with the cue: what follows it is next.
  expect(await page.textContent('#assistant-next-target')).toBe('主祷文')
})

test("a document's own pages keep their places, and other cues go between them", async () => {
  const page = await open([])
  await page.evaluate(
    ([pages, song]) => {
      // Gives the list to the document itself, so that its pages count as its own and not as an
      // inserted section.
      Object.assign(part.state, { items: [...pages!, song], owner: { ...part.state.owner, deckId: 'deck' } })
      part.operations.drawNow()
    },
    [[1, 2].map(number => pageCue(deck, number)), hymnCue('a', '晨光颂')] as const,
  )
  // Of the three rows just the song can be dragged.
  expect(await names('[draggable="true"]')).toHaveLength(1)
  await page.locator(`${row('deck-1')} [aria-haspopup]`).dispatchEvent('click')
  // The menu of an own page ends before moving, renaming and removing.
  expect(await page.locator('[role^="menuitem"]:visible').allInnerTexts()).toEqual(['在此页后添加…'])
})

test('a pinned item says that it is on the screens and not covered, and all of them are cleared after a question', async () => {
  const page = await open([hymnCue('a', '晨光颂')], undefined, [
    hymnCue('t', '荣耀颂') as Shortcut,
    hymnCue('s', '主祷文') as Shortcut,
  ])
  await page.click('#assistant-next')
  await page.click('#assistant-shortcuts-view')
  await page.click(`${row('s')} button:text("临时上屏")`)
  await page.waitForSelector(`${row('s')}[data-state="live"] > .tag:text("正在上屏")`)
  await page.evaluate(() => {
    const { live } = part.scene
    // Black now covers what was shown, so the pinned item is no longer marked as live and can be
    // put up again.
    part.show({ kind: 'black', covered: live, assistantInterruption: live?.assistantInterruption })
  })
  await page.waitForSelector(`${row('s')}:not([data-state="live"]) button:text("临时上屏"):enabled`)
  await page.click('#assistant-manage-shortcuts')
  await page.click('[aria-label="移除 荣耀颂"]')
  await page.locator(row('t')).waitFor({ state: 'detached' })
  await page.evaluate(() => part.operations.controlsFree())
  // The second half of a double click finds the next item in its place.
  await page.dispatchEvent('[aria-label="移除 主祷文"]', 'click', { detail: 2 })
  await page.evaluate(() => part.operations.controlsFree())
  // The click with detail 2 has removed nothing: of two items one is left.
  expect(storedShortcuts()).toHaveLength(1)
  await page.click('#assistant-clear-shortcuts')
  await page.click('button:text("确认清空")')
  await page.waitForSelector('#assistant-shortcuts-empty')
  expect(storedShortcuts()).toEqual([])
  // Clearing the pinned items leaves the list of the service as it was.
  expect(await titles()).toBe('晨光颂')
})
