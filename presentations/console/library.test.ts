/*
 * Drives the console's document list in browser pages and checks both what they show and which
 * records end up in the library. One library and one main page serve the whole run, so each test
 * goes through `begin`, which empties the stores, puts in its own documents and resets the scene.
 * Callbacks given to `evaluate` run in the browser, where they reach the list through `part`;
 * everything else runs in the test process and reads the library directly. What the page writes
 * may therefore arrive a little later, which is why stored values are often polled.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { deckDetailsKey, deckSnapshotKey, deckSourceKey } from '../../common/deck-records.ts'
import type { DeckDetails, PresentationFrame } from '../../common/frames/presentation.ts'
import { languages, t } from '../../common/i18n.ts'
import type { PresentationDocument } from '../../slides/types.ts'
import { openDocumentLibrary } from '../../testing/document-library.ts'
import type * as Part from '../../testing/document-library-part.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import { speak, speakInPage } from '../../testing/language.ts'
import { createTestLibrary } from '../../testing/library.ts'

/**
 * Declared for the types alone. The name exists in the browser page, so it may be used only inside
 * callbacks that are evaluated there.
 */
declare const part: typeof Part

const { library, remove: removeLibrary } = createTestLibrary()
/**
 * Filled by `open`, so that pages opened in the middle of a test are closed at the end even if
 * that test fails.
 */
const closing: (() => Promise<void>)[] = []
let page: Page

async function open(): Promise<Page> {
  const { page, close } = await openDocumentLibrary(library)
  closing.push(close)
  return page
}

beforeAll(async () => {
  page = await open()
})
afterAll(async () => {
  // The pages go first, since they still work on the library that is removed after them.
  for (const close of closing) await close()
  removeLibrary()
})

/** The library holds what `store` puts there and nothing else, and the page begins with that. */
async function begin(store: () => void = () => {}): Promise<void> {
  // The preferences are emptied too: they hold the draft that names the last selected document,
  // and it would lead the next test to a document of the previous one.
  for (const space of ['presentations', 'preferences'] as const) {
    const keys = library.execute({ action: 'keys', space }) as string[]
    library.commit(keys.map(key => ({ space, key, type: 'delete' })))
  }
  store()
  await page.evaluate(() => {
    // `sessionActive` and `flows` are not among these, so a test that turns the session on has to
    // turn it off again itself.
    Object.assign(part.scene, {
      live: undefined,
      isOutputOpen: false,
      isActive: true,
      isBoothOpen: false,
      edited: undefined,
      removed: [],
    })
    part.library.forgetReturn()
    part.selection.select()
    // Returned so that `begin` ends only after the refresh has settled; the tests read the cards
    // right afterwards.
    return part.library.refresh()
  })
}

const record = (key: string) => library.get('presentations', key)
/**
 * The default is looked up at each call, so it finds the page although `page` is assigned only in
 * `beforeAll`.
 */
const cards = (shown = page) => shown.locator('#presentation-files .imported-file-name').allTextContents()
const selected = (shown = page) => shown.evaluate(() => part.selection.current()?.deckId)
const feedback = () => page.locator('#presentation-feedback')

function store(deckId: string, title: string, pages = 1, more: Partial<DeckDetails> = {}): DeckDetails {
  // The hash belongs in the document as well as in its details, which get it through `more`.
  const { sourceHash } = more
  return storeDocument(library, { deckId, title, slides: makePages(pages), sourceHash }, more)
}

/**
 * Ends with the press in the dialog and does not wait for the records to go, so callers poll for
 * the result.
 */
async function remove(title: string): Promise<void> {
  await page.getByRole('button', { name: `更多 · ${title}` }).click()
  await page.getByRole('button', { name: `删除 ${title}` }).click()
  await page.locator('#presentation-delete-dialog button[value="delete"]').click()
}

test('a new library gets its example once, whoever opens it first', async () => {
  const other = await open()
  // `begin` runs without a pause up to its `evaluate`, so the library is already empty when the
  // second page is told to read it. Both readings then overlap, and each could put in an example.
  await Promise.all([begin(), other.evaluate(() => part.library.refresh())])
  for (const shown of [page, other]) expect(await cards(shown)).toEqual(['会议议程（示例）'])
  // A document has one record of its own and one for its details, so two keys mean a single
  // example.
  expect(library.execute({ action: 'keys', space: 'presentations' })).toHaveLength(2)

  expect(await page.locator('#presentation-files small').textContent()).toBe('示例 · 5 页')
  expect(await selected()).toBeUndefined()
  // From then on its words are the operator's, in whichever language the program speaks.
  for (const language of ['en', 'zh-CN'] as const) {
    await page.evaluate(speakInPage(language))
    await page.evaluate(() => part.library.refresh())
    expect(await cards()).toEqual(['会议议程（示例）'])
  }
  await remove('会议议程（示例）')
  await expect
    .poll(() => page.locator('#presentation-list-empty').innerText())
    .toMatch(/^还没有演示文档\s+导入幻灯片…$/)
  // The library is as empty as at the start, yet this reading must not bring the example back,
  // even on the page that did not delete it.
  await other.evaluate(() => part.library.refresh())
  expect(await cards(other)).toEqual([])
})

test('the search finds part of a name, says how many there are, and never hides them for good', async () => {
  await begin(() => {
    store('a', '活水的江河')
    store('b', '主日报告')
    // The space is there on purpose: the search for the same two characters without it has to find
    // this title.
    store('c', '圣 餐')
  })
  const count = () => page.textContent('#presentation-file-count')
  expect(await count()).toBe('3 份')
  await page.fill('#presentation-search', '圣餐')
  expect([await cards(), await count()]).toEqual([['圣 餐'], '1 / 3 份'])
  await page.fill('#presentation-search', '没有')
  expect(await count()).toBe('0 / 3 份')
  expect(await page.locator('#presentation-list-empty').innerText()).toContain(
    '没有匹配的文件，请更换关键词或清除搜索。',
  )
  await page.click('#presentation-empty-clear')
  expect(await count()).toBe('3 份')
  await page.fill('#presentation-search', '报告')
  await page.press('#presentation-search', 'Escape')
  expect(await cards()).toHaveLength(3)
})

test('documents opened last stand first, the others by title with numbers as numbers, the example last', async () => {
  await begin(() => {
    store('x', '会议议程（示例）', 1, { example: true })
    for (const [index, title] of ['Youth 23', 'Prayer 22', 'Youth 3', 'Youth 11'].entries()) store(`d${index}`, title)
  })
  // Compared as text, 11 and 23 would come before 3.
  expect(await cards()).toEqual(['Prayer 22', 'Youth 3', 'Youth 11', 'Youth 23', '会议议程（示例）'])
  await page.evaluate(() => {
    // The last one opened comes first, so `d0` (Youth 23) leads, then `d2` (Youth 3). The example
    // `x` was opened between them and still stays last; the two others follow by title.
    for (const deckId of ['d2', 'x', 'd0']) part.library.opened(deckId)
  })
  expect(await cards()).toEqual(['Youth 23', 'Youth 3', 'Prayer 22', 'Youth 11', '会议议程（示例）'])
  // From the first list only `d3` counts, since `gone` is no document and 1 is no id. The second
  // is valid JSON but no list, and the third is no JSON at all; both leave the order by title,
  // which starts with Prayer 22.
  for (const [stored, first] of [
    ['["gone", 1, "d3"]', 'Youth 11'],
    ['{"0":"d0"}', 'Prayer 22'],
    ['[', 'Prayer 22'],
  ] as const) {
    await page.evaluate(text => {
      part.localState.setItem('hanxing-assistant-recent-documents-v1', text)
      return part.library.refresh()
    }, stored)
    expect((await cards())[0]).toBe(first)
  }
})

test('a document opens at the page that was chosen last, also after a restart', async () => {
  await begin(() => {
    store('a', '活水的江河', 9)
    store('b', '主日报告', 3)
  })
  expect(await selected()).toBe('a')
  await page.click('#presentation-next')
  await page.click('#presentation-jump')
  await page.fill('#presentation-jump-page', '5')
  await page.keyboard.press('Enter')
  expect(await page.textContent('#presentation-page-position')).toBe('5 / 9 页')
  await page.getByRole('button', { name: '打开 主日报告' }).click()
  // Both values have to be stored before the second page opens, or it would start from older ones.
  await expect.poll(() => (record(deckDetailsKey('a')) as DeckDetails).page).toBe(5)
  await expect.poll(() => String(library.get('preferences', 'hanxing-presentation-draft'))).toContain('"b"')

  // A fresh page stands for the restart. It shares no memory with the first, so the choice of `b`
  // and page 5 of `a` must come from what was stored.
  const next = await open()
  expect(await selected(next)).toBe('b')
  await next.getByRole('button', { name: '打开 活水的江河' }).click()
  expect(await next.textContent('#presentation-page-position')).toBe('5 / 9 页')
})

test('a page that is chosen while the list is being read is remembered too', async () => {
  await begin(() => void store('a', '活水的江河', 9))
  await page.evaluate(async () => {
    // Replaced for a single call. The real method is put back first, then the page is changed
    // after the records were read but before the list receives them. Those records still hold the
    // older page, which must not win over page 5.
    const { all } = part.storage
    part.storage.all = async (...given) => {
      part.storage.all = all
      const read = await all(...given)
      part.selection.move(5)
      return read
    }
    await part.library.refresh()
  })
  await expect.poll(() => (record(deckDetailsKey('a')) as DeckDetails).page).toBe(5)
})

test('the way back to the screens leads to their step and their show, but not to the clock of their film', async () => {
  // Page 2 has three steps, so step 2 is a place within the page that would be lost if only the
  // page number were followed.
  await begin(() => void store('a', '活水的江河', 9, { revealCounts: [1, 3, 1, 1, 1, 1, 1, 1, 1] }))
  const followed = await page.evaluate(async () => {
    const place = { ...part.selection.current()!, page: 2, step: 2, showId: 's', showPages: [2, 5] }
    part.scene.live = { ...place, mediaPlaying: true, mediaTime: 0, mediaStartedAt: 1 }
    part.scene.sessionActive = true
    // Leads the selection away from the live place, so that `enter` has something to bring back.
    part.selection.move(7, false)
    await part.library.enter()
    part.scene.sessionActive = false
    return part.selection.current()
  })
  expect(followed).toMatchObject({ page: 2, step: 2, showId: 's', showPages: [2, 5] })
  // The live frame carried a start time for its film; the selected place must not take it over.
  expect(followed).not.toHaveProperty('mediaStartedAt')
})

test('a service that goes on after a restart shows the saved page, not the revision on the screens', async () => {
  await begin(() => {
    store('a', '活水的江河', 3)
    // Keeps the first revision under the snapshot key before the next line replaces the document.
    // The saved revision lacks the first page, so the old page 2 is now page 1.
    library.commit([{ space: 'presentations', key: deckSnapshotKey('a'), type: 'put', value: record('a') }])
    storeDocument(library, { deckId: 'a', revision: 'saved', slides: makePages(3).slice(1) })
  })
  // The changes are handed over as an argument because a callback evaluated in the browser cannot
  // see variables of the test.
  const enter = (changes: Partial<PresentationFrame>) =>
    page.evaluate(async changes => {
      part.scene.live = { ...part.selection.current()!, pages: 3, step: 1, ...changes }
      part.scene.sessionActive = true
      part.selection.select(part.scene.live)
      await part.library.enter()
      part.scene.sessionActive = false
      return part.selection.current()
    }, changes)
  expect(await enter({ revision: 'first', page: 2 })).toMatchObject({ revision: 'saved', page: 1, pages: 2 })
  // Nobody knows its pages any more.
  expect(await enter({ revision: 'gone', page: 3 })).toMatchObject({ revision: 'saved', page: 2, pages: 2 })
})

test('a list that could not be read says so until it is read, also when a document is saved meanwhile', async () => {
  await begin(() => void store('a', '活水的江河'))
  await page.evaluate(async () => {
    const { keys } = part.storage
    part.storage.keys = async () => {
      throw new Error('资料库忙')
    }
    await part.library.refresh()
    // Put back before the save, so that only the reading of the list has failed. The save
    // succeeds, but one saved document does not make the list complete, and the message has to
    // stay.
    part.storage.keys = keys
    const slides = [{ title: '', body: '', theme: 'blue', layout: 'statement' }]
    await part.save({ title: '主日报告', aspectRatio: '16:9', slides }, 1)
  })
  expect(await page.locator('#presentation-list-empty').innerText()).toContain('无法读取演示文档列表，请重试。')
  await page.click('#presentation-list-retry')
  // Sorted here because the order of the cards is not what this test is about.
  await expect.poll(async () => (await cards()).toSorted()).toEqual(['主日报告', '活水的江河'])
  await expect.poll(() => page.isVisible('#presentation-list-empty')).toBe(false)
  // The first successful reading after a failure also clears the error under the list.
  expect(await feedback().textContent()).toBe('')
})

test('a page that was asked for in one document is not looked up in another', async () => {
  await begin(() => {
    // This document has nine pages as well, so page 5 would be valid here and a wrong jump would
    // show.
    store('a', '活水的江河', 9)
    store('b', '主日报告', 9)
  })
  await page.click('#presentation-jump')
  await page.fill('#presentation-jump-page', '5')
  // `previewDeck` reads `signal.aborted` once the list is open; this signal is never aborted, so
  // the switch goes through.
  await page.evaluate(() => part.library.previewDeck('b', 2, { signal: new AbortController().signal }))
  await page.keyboard.press('Enter')
  expect(await feedback().textContent()).toBe('当前文档已切换，请重新选择页码。')
  expect(await page.textContent('#presentation-page-position')).toBe('2 / 9 页')
})

test('what is on the screens is not deleted, and the pages of the last frame stay readable', async () => {
  await begin(() => {
    store('a', '活水的江河', 2, { sourceHash: 'one' })
    store('b', '主日报告', 2, { sourceHash: 'two' })
    for (const [hash, deckId] of Object.entries({ one: 'a', two: 'b' })) {
      library.commit([{ space: 'presentations', key: deckSourceKey(hash), type: 'put', value: deckId }])
    }
  })
  await page.evaluate(() => {
    // From here on `a` counts as shown. Closing the output later leaves `live` in place, so `a`
    // may be deleted then but is still the document of the last frame.
    part.scene.live = part.selection.current()
    part.scene.isOutputOpen = true
  })
  await page.getByRole('button', { name: '更多 · 活水的江河' }).click()
  expect(await page.getByRole('button', { name: '删除 活水的江河' }).isDisabled()).toBe(true)
  await page.keyboard.press('Escape')

  await page.evaluate(() => {
    part.scene.isOutputOpen = false
  })
  await remove('活水的江河')
  await expect.poll(() => cards()).toEqual(['主日报告'])
  // Only the details are replaced by a mark. The document record stays, as the last frame still
  // takes its pages from it.
  expect(record(deckDetailsKey('a'))).toEqual({ deleted: true })
  expect(record('a')).toMatchObject({ title: '活水的江河' })
  expect(await selected()).toBe('b')
  // The card that had the focus is gone, so the focus moves to the one that remains instead of
  // falling back to the body.
  expect(await page.evaluate(() => document.activeElement?.ariaLabel)).toBe('打开 主日报告')

  await remove('主日报告')
  await expect.poll(() => selected()).toBeUndefined()
  // No frame refers to `b`, so its records go entirely, and neither source hash leads to a
  // document any more.
  for (const key of ['b', deckDetailsKey('b'), deckSourceKey('one'), deckSourceKey('two')]) {
    expect(record(key)).toBeUndefined()
  }
  expect(await page.evaluate(() => part.scene.removed)).toEqual(['a', 'b'])
  // The marked document counts as gone for the next reading too.
  await page.evaluate(() => part.library.refresh())
  expect(await cards()).toEqual(['会议议程（示例）'])
})

test('the question before a deletion names the flow that plays the document, and no later one does', async () => {
  await begin(() => {
    store('a', '讲道')
    store('b', '讲道（新版导入）')
  })
  await page.evaluate(() => {
    // Left open until the test answers it, so that the answer for `a` can arrive while the dialog
    // already asks about `b`.
    const answer = Promise.withResolvers<string>()
    part.scene.flows = { a: answer.promise }
    // A function cannot be returned from the page to the test, so it waits on `window` for a later
    // call.
    Object.assign(window, { answerFlow: answer.resolve })
  })
  const dialog = page.locator('#presentation-delete-dialog')
  const ask = async (title: string) => {
    // `exact` is needed because one title is the beginning of the other.
    await page.getByRole('button', { name: `更多 · ${title}`, exact: true }).click()
    await page.getByRole('button', { name: `删除 ${title}`, exact: true }).click()
    await dialog.getByText(title, { exact: true }).waitFor()
  }
  const warning = dialog.getByText('流程「主日敬拜」会用到这份文档，删除后其中的页面无法上屏。')
  await ask('讲道')
  await dialog.getByText('取消').click()
  await ask('讲道（新版导入）')
  await page.evaluate(() => (window as unknown as { answerFlow(flow: string): void }).answerFlow('主日敬拜'))
  expect(await warning.count()).toBe(0)
  await dialog.getByText('取消').click()
  await ask('讲道')
  await warning.waitFor()
  await dialog.getByText('取消').click()
  await ask('讲道（新版导入）')
  // The warning was in the dialog just before, so this also shows that it is cleared for the next
  // document.
  expect(await warning.count()).toBe(0)
  await dialog.getByText('取消').click()
})

test('a save keeps the revision on air readable, and refuses what has changed elsewhere', async () => {
  const picture = storeFile(library, new Uint8Array(100), 'image/png')
  const slides = makePages(2, () => ({ image: picture }))
  await begin(() => void storeDocument(library, { deckId: 'a', slides, liveQueue: ['stored'], liveQueueVersion: 3 }))
  const edit = async () => {
    await page.evaluate(() => {
      // Emptied first, or the poll below would be satisfied by the document from the previous
      // opening.
      part.scene.edited = undefined
    })
    await page.getByRole('button', { name: /^编辑 / }).click()
    await expect.poll(() => page.evaluate(() => part.scene.edited?.document.title)).toBeTruthy()
  }
  const saveAs = (title: string) =>
    page.evaluate(async title => {
      const { document } = part.scene.edited!
      // The queue in the edited copy differs from the stored one on purpose: a save must keep the
      // stored queue and its version.
      const changed = { ...document, title, liveQueue: ['edited'] }
      return part.save(changed, 2).catch(error => error.message)
    }, title)
  const stored = (key: string) => record(key) as PresentationDocument

  await edit()
  await page.evaluate(() => {
    part.scene.live = part.selection.current()
  })
  // The new title does not match this search, so the saved document would be hidden unless the
  // save clears the filter.
  await page.fill('#presentation-search', '活水')
  await saveAs('第二稿')
  expect(stored('a')).toMatchObject({ title: '第二稿', slides, liveQueue: ['stored'], liveQueueVersion: 3 })
  // The live frame still names the first revision, so its pages move to the snapshot key before
  // the document is overwritten.
  expect(stored(deckSnapshotKey('a'))).toMatchObject({ title: '活水的江河', revision: 'first' })
  expect(await feedback().textContent()).toBe('幻灯片已保存到本机。已清除筛选，显示保存的文档。')
  expect(await page.textContent('#presentation-page-position')).toBe('2 / 2 页')

  // What the editor still holds is the first revision.
  expect(await saveAs('旧稿')).toBe('文档已经在别处更新，请关闭编辑器后重新打开。')
  await edit()
  await saveAs('第三稿')
  expect(stored('a').title).toBe('第三稿')
  // The screens have not moved on, so the snapshot stays with `first`; the second draft was never
  // shown and need not be kept.
  expect(stored(deckSnapshotKey('a')).revision).toBe('first')

  // The service has gone on to that one by the time the next is stored.
  await edit()
  await page.evaluate(async () => {
    const saving = part.save({ ...part.scene.edited!.document, title: '第四稿' } as PresentationDocument, 2)
    // The live frame changes to the third draft while the save is under way. A save that had noted
    // the live revision when it was called would leave `first` in the snapshot and lose the pages
    // now shown.
    part.scene.live = part.selection.current()
    await saving
  })
  expect(stored(deckSnapshotKey('a')).title).toBe('第三稿')

  // The booth waits for the editor to close.
  expect(await page.evaluate(() => part.scene.isBoothOpen)).toBe(false)
  await page.evaluate(() => {
    part.scene.edited = undefined
    part.closed()
  })
  await expect.poll(() => page.evaluate(() => part.scene.isBoothOpen)).toBe(true)
})

test('the document that was pressed opens in the editor, also when the service goes on just then', async () => {
  await begin(() => {
    store('a', '活水的江河')
    store('b', '主日报告')
  })
  await page.evaluate(async () => {
    part.scene.live = part.selection.current()
    part.scene.sessionActive = true
    // Pressed inside the page and not awaited, so that `enter` starts while the editor is still
    // being prepared. It then returns before it selects anything or opens the booth.
    document.querySelector<HTMLElement>('#presentation-edit-a')!.click()
    await part.library.enter()
    part.scene.sessionActive = false
  })
  await expect.poll(() => page.evaluate(() => part.scene.edited?.document.title)).toBe('活水的江河')
  expect(await page.evaluate(() => part.scene.isBoothOpen)).toBe(false)
})

test('who has pressed early and is in another room by now stays there', async () => {
  await begin(() => store('a', '活水的江河'))
  await page.evaluate(() => {
    document.querySelector<HTMLElement>('#presentation-edit')!.click()
    part.scene.isActive = false
  })
  // Being enabled is the sign that the preparation has ended. `attached` is enough, as the button
  // need not be visible in a room that was left.
  await page.waitForSelector('#presentation-edit:enabled', { state: 'attached' })
  expect(await page.evaluate(() => part.scene.edited)).toBeUndefined()
})

test('the focus stays on its card when the list is drawn anew, also between equal names', async () => {
  await begin(() => {
    // With three equal names the label cannot tell where the focus was; only the document id can.
    for (const deckId of ['a', 'b', 'c']) store(deckId, '主日敬拜')
  })
  // The handle holds this very element, so the last check fails if the refresh puts a new canvas
  // in its place.
  const cover = await page.locator('canvas.presentation-cover').nth(1).elementHandle()
  await page.getByRole('button', { name: '更多 · 主日敬拜' }).nth(1).focus()
  await page.evaluate(() => part.library.refresh())
  expect(await page.evaluate(() => document.activeElement?.closest('li')?.dataset.deck)).toBe('b')
  expect(await cover?.evaluate(canvas => canvas.isConnected)).toBe(true)
})

test('a first page that could not be read is drawn with the next change of the list', async () => {
  // Set up before `begin`, because the cover is painted as soon as its card comes into sight. The
  // replacement fails once and puts the real method back.
  await page.evaluate(() => {
    const { presentationPage } = part.storage
    part.storage.presentationPage = async () => {
      part.storage.presentationPage = presentationPage
      throw new Error('The library is busy')
    }
  })
  // No other test uses this id. Covers are kept by id and revision, so a familiar one could bring
  // a picture that is already painted.
  await begin(() => void store('unread', '活水的江河'))
  const isDrawn = () =>
    page
      .locator('canvas.presentation-cover')
      .evaluate((canvas: HTMLCanvasElement) => canvas.getContext('2d')!.getImageData(5, 5, 1, 1).data[3] === 255)
  // The replacement declares no parameters and the real method four, so the length tells when the
  // failing call has taken place.
  await expect.poll(() => page.evaluate(() => part.storage.presentationPage.length)).toBe(4)
  expect(await isDrawn()).toBe(false)
  // A refresh makes the covers watch the failed canvas again, which leads to a second attempt.
  await page.evaluate(() => part.library.refresh())
  await expect.poll(isDrawn).toBe(true)
})

test('a copy is a document of its own', async () => {
  // The 80 characters are cut to 75, so that the title with its mark of four characters has 79.
  await begin(() => void store('a', '长'.repeat(80), 2, { sourceHash: 'one' }))
  await page.click('#presentation-duplicate')
  await expect.poll(() => page.evaluate(() => part.scene.edited?.document.title)).toBe(`${'长'.repeat(75)}（副本）`)
  await page.evaluate(() => part.save(part.scene.edited!.document, 1))
  expect(await cards()).toHaveLength(2)
  const copy = record((await selected())!) as PresentationDocument
  // Without the source hash the copy is not taken for the import of that file.
  expect([copy.sourceHash, copy.slides.length]).toEqual([undefined, 2])
})

test('what tells a document from the older one stays in sight on its card, in every language', async () => {
  // `speak` changes the language for the whole test process, so it is set back even if the test
  // fails.
  onTestFinished(() => speak('zh-CN'))
  const titles = languages.flatMap(({ id }) => {
    speak(id)
    return ['{0}（新版导入）{1}', '{0}（副本）'].map(mark => t(mark, ['2026-01-04 主日讲道 神爱世人（王牧师）', 52]))
  })
  await begin(() => {
    for (const [index, title] of titles.entries()) store(`d${index}`, title)
  })
  const inSight = await page.locator('#presentation-files .imported-file-name').evaluateAll(names =>
    names.flatMap(name => {
      let end: Node = name
      // Goes down to the last text node, whatever elements the name is built from, to measure its
      // final character.
      while (end.lastChild) end = end.lastChild
      const bracket = document.createRange()
      bracket.selectNodeContents(end)
      bracket.setStart(end, end.textContent!.length - 1)
      // One pixel is allowed for rounding before the last character counts as cut off.
      const isCut = bracket.getBoundingClientRect().right > name.getBoundingClientRect().right + 1
      return isCut ? [] : name.textContent
    }),
  )
  expect(inSight).toEqual(expect.arrayContaining(titles))
})

test('an older document shows without its file ending, and keeps what is known of it', async () => {
  const pdf = storeFile(library, new TextEncoder().encode('%PDF-1.7'), 'application/pdf', '诗篇.pdf')
  const state = { kind: 'presentation' as const, deckId: 'old', title: '诗篇.PDF', page: 3, pages: 12 }
  // The record is the file itself and has no details beside it. Title, page and page count are
  // known only from the selection set below.
  await begin(() => library.commit([{ space: 'presentations', key: 'old', type: 'put', value: pdf }]))
  await page.evaluate(state => {
    part.selection.select(state)
    return part.library.refresh()
  }, state)
  expect(await cards()).toEqual(['诗篇', '会议议程（示例）'])
  expect(await page.locator('#presentation-files small').first().textContent()).toBe('PDF · 12 页')
  // The refresh has written down what the selection knew, so it no longer depends on the
  // selection.
  expect(record(deckDetailsKey('old'))).toEqual(state)
})
