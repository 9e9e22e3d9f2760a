// Ties the list to the document that is open in the booth, on a real library.
import { expect, test } from 'vitest'
import { defaultFlowKey, inUseKey, type ListRecord } from '../../common/flow-records.ts'
import type { DeckDetails, PresentationFrame } from '../../common/frames/presentation.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import { makePages, storeDocument } from '../../testing/documents.ts'
import { type AssistantPage, hymnCue, mediaCue, openLists, pageCue, storeFlow } from '../../testing/flows.ts'

declare const part: typeof assistantPart

/**
 * Set anew by `open`, as is `deck`, so a test has to await `open` before it uses either.
 */
let opened: AssistantPage

const sunday = 'hanxing-assistant-flow:00000000-0000-4000-8000-000000000001'
/**
 * The key under which the play order of the document 'deck' is stored: the prefix for documents
 * followed by the `deckId`.
 */
const orderKey = 'hanxing-assistant-document-v1:deck'

let deck: DeckDetails
/**
 * The document is stored first, because the `store` callbacks build their cues from `deck`, which
 * has its value only from then on.
 */
const open = async (store: (library: LibraryHandle) => void = () => {}) => {
  opened = await openLists(library => {
    deck = storeDocument(library, { slides: makePages(3) })
    store(library)
  })
}
const owner = () => opened.page.evaluate(() => part.state.owner.name)
/**
 * `position` is the id of the cue that was played last, or undefined when the list has not begun.
 */
const current = () =>
  opened.page.evaluate(() => ({ titles: part.state.items.map(({ title }) => title), position: part.state.lastPlayed }))

test('the document that the booth opens becomes the list, unless something is on the screens', async () => {
  await open()
  const prepared = await opened.page.evaluate(
    async ([deck, film]) => {
      const { operations, show, scene } = part
      // A rejection is turned into its message, so that both outcomes come back from the page as
      // plain strings.
      const prepare = (changes = {}) =>
        operations.prepareDocument({ ...(deck as PresentationFrame), ...changes }).then(
          () => 'ready',
          (error: Error) => error.message,
        )
      // The film holds the screens, so `becomesList` answers no, both for `documentContext` and
      // for the first `prepare`.
      show({ kind: 'video', mediaId: 'm', title: film as string })
      operations.documentContext(deck as PresentationFrame)
      const refused = await prepare()
      // With the screens free, the same page of the same document is let in.
      scene.live = undefined
      return [refused, await prepare()]
    },
    [deck, 'Film'] as const,
  )
  expect(prepared).toEqual(['请先切换播放文档。', 'ready'])
  expect(await owner()).toBe('活水的江河')
  expect(await current()).toEqual({ titles: ['第 1 页', '第 2 页', '第 3 页'], position: undefined })
  // The order is stored as well as shown: `openPlayOrder` writes it whenever its version or cursor
  // differs from the stored record.
  expect(opened.library.get('preferences', orderKey)).toMatchObject({ documentRevision: 'first', liveQueueVersion: 1 })
})

test('a list without a name that was used stays when a document is opened, until the operator chooses that', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A'), pageCue(deck, 2)]))
  const openDocument = () =>
    opened.page.evaluate(async deck => {
      const { operations, scene, state } = part
      scene.presentation = deck
      operations.documentContext(deck)
      // Page 2 stands in the list and passes by `holdsPage`. Page 3 does not, and is refused
      // although it belongs to the same document.
      const pages = [2, 3].map(page =>
        operations.prepareDocument({ ...deck, page }).then(
          () => 'ready',
          (error: Error) => error.message,
        ),
      )
      return [...(await Promise.all(pages)), state.owner.name]
    }, deck)
  const held = ['ready', '请先切换播放文档。', '本场流程']
  await opened.page.evaluate(async () => {
    const { operations, scene } = part
    // Playing 'a' is what makes this a list in use; without it the document could take its place.
    await operations.moveFlow(1)
    // The session ends in the middle.
    Object.assign(scene, { live: undefined, hasEnded: true })
    operations.endService()
  })
  // The end of the session frees the screens but does not end the use of the list, so the answers
  // are those of a list in use and the position is still 'a'.
  expect([await openDocument(), (await current()).position]).toEqual([held, 'a'])
  await opened.page.reload()
  // A reload drops the global `part`, so the module is imported and set again before the steps
  // that rely on it.
  await opened.page.evaluate("import('/part.js').then(part => { window.part = part })")
  await opened.page.evaluate(() => part.operations.initialize())
  expect(await openDocument()).toEqual(held)
  await opened.page.evaluate(() => {
    document.querySelector<HTMLElement>('#presentation-booth')!.hidden = false
  })
  // The button stands for the operator's own choice, which goes past `becomesList` and may
  // therefore replace a list in use.
  await opened.page.press('#booth-document-switch:enabled', 'Enter')
  await expect.poll(owner).toBe('活水的江河')
})

test('so does the one that a service goes on with after a crash of the program', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A'), hymnCue('b', 'B')]))
  await opened.page.evaluate(() => part.operations.moveFlow(1))
  const live = await opened.page.evaluate(() => {
    // The storage of the tab is lost in a crash, while the stored lists remain. What was on the
    // screens is carried over by the test.
    sessionStorage.clear()
    return part.scene.live
  })
  await opened.page.reload()
  await opened.page.evaluate("import('/part.js').then(part => { window.part = part })")
  const next = await opened.page.evaluate(
    async ([live, deck]) => {
      const { operations, scene } = part
      // The picture is there only while `initialize` runs. The list has to keep what it learns
      // from it, because the screens are empty again when the document is opened.
      scene.live = live
      await operations.initialize()
      // No window has brought the session back yet.
      scene.live = undefined
      operations.documentContext(deck)
      // A refusal is swallowed, since the list afterwards is what counts: had the document taken
      // over, the next title would be that of a page.
      await operations.prepareDocument(deck!).catch(() => {})
      return operations.flowTarget(1)?.title
    },
    [live, deck] as const,
  )
  expect(next).toBe('B')
})

test('after a reload the document on the screens goes on without a question', async () => {
  await open()
  const outcome = opened.page.evaluate(async deck => {
    part.show({ ...deck, page: 2 })
    // The list is empty and the last page shown is of this document, so it needs no choice by the
    // operator. `positionOf` finds page 2 in the order, which makes page 3 the next one.
    await part.operations.prepareDocument({ ...deck, page: 3 })
    return part.operations.flowTarget(1)?.title
  }, deck)
  expect(await outcome).toBe('第 3 页')
})

test('after a reload the list goes on behind the film that was put between the pages', async () => {
  await open(library => {
    const liveQueue = [pageCue(deck, 1), mediaCue('film', 'video', 'Film'), pageCue(deck, 2)]
    // The cursor names the film. `positionOf` prefers the shown cue with the id of the cursor, so
    // the film between the pages is found again and page 2 follows.
    storeFlow(library, liveQueue, { id: orderKey, cursor: 'film', documentRevision: 'first' })
  })
  await opened.page.evaluate(deck => {
    part.show({ kind: 'video', mediaId: 'film', title: 'Film' })
    return part.operations.chooseDocument(deck)
  }, deck)
  expect((await current()).position).toBe('film')
  expect(await opened.page.evaluate(() => part.operations.flowTarget(1)?.title)).toBe('第 2 页')
})

test('after a reload the list goes on behind the page that was played last, whatever the screens show by then', async () => {
  await open(library => void storeDocument(library, { deckId: 'youth', title: '青年团契', slides: makePages(2) }))
  await opened.page.evaluate(async deck => {
    await part.operations.chooseDocument(deck)
    // The first move plays page 1, the second page 2, so the list should go on with page 3.
    for (let count = 0; count < 2; count++) await part.operations.moveFlow(1)
  }, deck)
  await opened.page.reload()
  await opened.page.evaluate("import('/part.js').then(part => { window.part = part })")
  const outcome = await opened.page.evaluate(async deck => {
    const { operations, scene, state } = part
    const next = () => [state.owner.name, operations.flowTarget(1)?.title]
    // A picture that matches no cue of the document, so the place can't be read from the screens
    // and has to come from the stored cursor.
    scene.live = { kind: 'quick-page', title: '经文', text: '神爱世人', frameId: 'before' }
    await operations.initialize()
    const reloaded = next()
    // Nothing of this document was shown or played, so it has no position and begins at its first
    // page.
    await operations.chooseDocument({ ...deck, deckId: 'youth', title: '青年团契' })
    const other = next()
    // Opening the other document has played nothing, so 'deck' still counts as played last and
    // gets its cursor back.
    await operations.chooseDocument(deck)
    return [reloaded, other, next()]
  }, deck)
  expect(outcome).toEqual([
    ['活水的江河', '第 3 页'],
    ['青年团契', '第 1 页'],
    ['活水的江河', '第 3 页'],
  ])
})

test('a correction renews the list under the page on the screens, which goes on with its next line', async () => {
  // `more` puts pages in front of the three: with 1, the page that was number 2 becomes number 3.
  // That page is the one that reveals its two lines step by step.
  const lines = (revision: string, more = 0) => {
    const slides = [...makePages(more), ...makePages(3, page => ({ body: '一\n二', reveal: page === 2 }))]
    return storeDocument(opened.library, { revision, slides })
  }
  await open()
  const former = lines('lines')
  const played = { ...former, page: 2, step: 1 }
  await opened.page.evaluate(
    async ([former, played]) => {
      await part.operations.chooseDocument(former)
      part.show(played)
    },
    [former, played] as const,
  )
  // The position follows the picture with a delay, so it is awaited before the document is changed
  // under it.
  await expect.poll(async () => (await current()).position).toBe(`${orderKey}:page-2`)
  // Keeps a copy of the version on the screens before `lines('corrected', 1)` stores the next one
  // under the same `deckId`.
  opened.library.commit([
    { space: 'presentations', key: 'snapshot:deck', type: 'put', value: opened.library.get('presentations', 'deck') },
  ])
  const corrected = lines('corrected', 1)
  const outcome = await opened.page.evaluate(
    async ([corrected, played]) => {
      // The speaker's clicker and the next page come at the moment of the save.
      part.state.playing = true
      // The timer fires only after the calls below have begun, so the correction arrives during a
      // step. `prepareDocument` has to wait for the controls instead of refusing.
      setTimeout(() => {
        part.state.playing = false
      })
      part.operations.documentContext(corrected)
      await part.operations.prepareDocument(corrected)
      const state = () => (part.operations.flowTarget(1) as { state: PresentationFrame }).state
      const line = state()
      // Both lines are out now, so the next target must leave the former version.
      part.show({ ...played, step: 2 })
      return [line, state()].map(({ revision, page, step }) => [revision, page, step])
    },
    [corrected, played] as const,
  )
  // From page 2, step 1, the next line is still step 2 of the former version. After it the list
  // goes on behind the corrected page 3, which is page 4 with its first step.
  expect(outcome).toEqual([
    ['lines', 2, 2],
    ['corrected', 4, 1],
  ])
})

test('a play order that can not be stored leaves the former list open', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A'), hymnCue('b', 'B')], { cursor: 'b' }))
  // Requests that carry operations are the writes. They fail, while reads pass through, so the
  // failure comes after the new order is already on show.
  await opened.page.route('**/storage**', route =>
    route.request().postData()?.includes('"operations"')
      ? route.fulfill({ status: 507, json: { error: '磁盘已满。', name: 'QuotaExceededError' } })
      : route.fallback(),
  )
  const outcome = await opened.page.evaluate(async deck => {
    const failure = await part.operations.chooseDocument(deck).catch((error: Error) => error.message)
    return [failure, part.state.requestedDocument, part.operations.controlsBusy()]
  }, deck)
  // The request is dropped and the loading state is over. A request that stayed behind could be
  // taken up again as soon as the controls are free.
  expect(outcome).toEqual(['磁盘已满。', undefined, false])
  // `showPlayOrder` had already replaced the list, so owner, cues and cursor have to be put back
  // from what `openPlayOrder` noted before the write.
  expect([await owner(), await current()]).toEqual(['本场流程', { titles: ['A', 'B'], position: 'b' }])
})

test('pages can still be shown when the list could not be read', async () => {
  await open()
  // The keys of the lists contain 'assistant', so their reads fail while other requests pass
  // through.
  await opened.page.route('**/storage**', route =>
    route.request().postData()?.includes('assistant') ? route.fulfill({ status: 500, json: {} }) : route.fallback(),
  )
  await opened.page.reload()
  await opened.page.evaluate("import('/part.js').then(part => { window.part = part })")
  const outcome = await opened.page.evaluate(async deck => {
    await part.operations.initialize()
    await part.operations.prepareDocument(deck)
    // The change would empty the list. It must be refused, because nobody knows what the unread
    // list holds.
    const failure = await part.operations.mutate(() => []).catch((error: Error) => error.message)
    return [part.state.queueLoaded, failure]
  }, deck)
  // `prepareDocument` has not thrown: without a loaded list, `openDocument` lets each page pass.
  expect(outcome).toEqual([false, '清单正在读取，请稍候。'])
})

test('a document comes into a saved flow with what stands between its pages, and later only with what is missing', async () => {
  await open(library => {
    storeFlow(library, [hymnCue('a', 'A'), hymnCue('b', 'B')], { id: sunday, name: '主日崇拜' })
    const liveQueue = [pageCue(deck, 1), hymnCue('s', 'Song'), pageCue(deck, 2), pageCue(deck, 3)]
    storeFlow(library, liveQueue, { id: orderKey, documentRevision: 'first' })
  })
  // Reads `deck` when it is called, so a later call takes the new revision. The flow is chosen
  // only if it isn't open yet, and the cues go in behind 'a'.
  const add = () =>
    opened.page.evaluate(
      async ({ deck, sunday }) => {
        const { operations, state } = part
        if (state.owner.id !== sunday) await operations.chooseFlow(sunday)
        const added = operations.addDocumentToFlow(deck, sunday, 'a')
        return added.then(
          cues => operations.documentAddedMessage(deck, cues),
          (error: Error) => error.message,
        )
      },
      { deck, sunday },
    )
  expect(await add()).toBe('已将「活水的江河」的 3 页和 1 个插入项加入本场流程。')
  expect((await current()).titles).toEqual(['A', '第 1 页', 'Song', '第 2 页', '第 3 页', 'B'])
  // With pages of this version in the list, just the missing ones are added. There are none, which
  // is an error and not an empty success.
  expect(await add()).toBe('这份文档的页面已经在本场流程中。')
  // Takes out page 2 and the song, by their titles.
  await opened.page.evaluate(() => part.operations.mutate(list => list.filter(({ title }) => !/2|Song/.test(title))))
  expect(await add()).toBe('已将「活水的江河」的 1 页加入本场流程。')
  // Page 2 goes behind the anchor 'a' and so before page 1, not back to its former place. The song
  // stays out, because a later addition brings pages alone.
  expect((await current()).titles).toEqual(['A', '第 2 页', '第 1 页', '第 3 页', 'B'])
  storeDocument(opened.library, { revision: 'second', slides: makePages(3) })
  // The flow still holds pages of 'first', so adding 'second' is refused: the flow would otherwise
  // mix two versions of one document.
  deck = { ...deck, revision: 'second' }
  expect(await add()).toBe('这份文档有待更新的页面，请先更新待播页。')
  expect(await opened.page.evaluate(deck => part.operations.hasFlowUpdate(deck), deck)).toBe(true)
})

test('the booth offers to update the older pages of a list that no saved flow keeps', async () => {
  await open(library => storeFlow(library, [pageCue({ ...deck, revision: 'older' }, 1), hymnCue('a', 'A')]))
  await opened.page.evaluate(deck => {
    document.querySelector<HTMLElement>('#presentation-booth')!.hidden = false
    // The film keeps the document from becoming the list, so the older page stays there and can be
    // updated.
    part.show({ kind: 'video', mediaId: 'm', title: 'Film' })
    part.scene.presentation = deck
    part.operations.documentContext(deck)
  }, deck)
  await opened.page.waitForSelector('#booth-flow-update:enabled')
})

test('a saved flow takes its corrected pages, and its update leads back to sending', async () => {
  const outdated = pageCue({ ...deck, revision: 'older' }, 1)
  await open(library => storeFlow(library, [outdated], { id: sunday, name: '主日崇拜' }))
  const refusal = await opened.page.evaluate(
    async ({ deck, sunday }) => {
      const { operations, show, scene } = part
      await operations.chooseFlow(sunday)
      document.querySelector<HTMLElement>('#presentation-booth')!.hidden = false
      scene.presentation = deck
      show({ ...deck, revision: 'older' })
      operations.documentContext(deck)
      // Passes although the list holds this page only as 'older', because `holdsPage` goes by the
      // page and not by the revision. Page 3 below has no such cue and is refused.
      await operations.prepareDocument(deck)
      const { message } = await operations.prepareDocument({ ...deck, page: 3 }).then(
        () => ({ message: 'ready' }),
        (error: Error) => error,
      )
      // Set by hand, so that the last expectation proves that the update clears a message that was
      // really there.
      document.querySelector('#booth-feedback')!.textContent = message
      return message
    },
    { deck, sunday },
  )
  expect(refusal).toBe('请先切换播放文档。')
  await opened.page.press('#booth-flow-update', 'Enter')
  await opened.page.click('text=确认更新')
  // Whoever confirmed with the keyboard can send at once, as the focus has moved to the send
  // button.
  await opened.page.waitForSelector('#booth-send:focus')
  expect(await opened.page.textContent('#booth-feedback')).toBe('')
})

test('a list that was emptied by hand stays and can be taken back, until a page is sent', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A')]))
  const remove = () =>
    opened.page.evaluate(async deck => {
      const { operations, state } = part
      // The cue is played first, so the list counts as used and the document has to wait while the
      // list is emptied.
      await operations.moveFlow(1)
      part.scene.hasEnded = true
      operations.documentContext(deck)
      await operations.removeCue(state.items[0]!, 0)
    }, deck)
  await remove()
  await opened.page.click('#assistant-undo-remove:enabled')
  await expect.poll(async () => (await current()).titles).toEqual(['A'])
  await remove()
  // Sending a page gives up `state.removed`, the cue that could be taken back, before
  // `becomesList` is asked. The document then replaces the empty list.
  await opened.page.evaluate(deck => part.operations.prepareDocument(deck), deck)
  expect(await owner()).toBe('活水的江河')
})

test('the keys for pages leave a list that was put together by hand where it is', async () => {
  await open(library => storeFlow(library, [pageCue(deck, 3), hymnCue('a', 'A')]))
  const isTaken = await opened.page.evaluate(async deck => {
    // Plays page 3, so the next cue is the song. A page key must not go on to it.
    await part.operations.moveFlow(1)
    return part.operations.advanceDocument({ ...deck, page: 3 }, 1, { fromOutput: true })
  }, deck)
  expect(isTaken).toBe(false)
})

test('the keys for pages send none to screens that are black or away, also when these go during a step', async () => {
  await open()
  const outcome = await opened.page.evaluate(async deck => {
    const { operations, scene, show, state } = part
    await operations.chooseDocument(deck)
    await operations.moveFlow(1)
    const page = scene.live!
    // The page lies covered under the black picture, and the key must not bring the next one out
    // from under it.
    show({ kind: 'black', covered: page })
    const underBlack = operations.advanceDocument(deck, 1)
    show(page)
    state.playing = true
    // True says only that the key was taken. The step waits until `playing` is over, and by then
    // the window is gone.
    const duringStep = operations.advanceDocument(deck, 1, { fromOutput: true })
    Object.assign(scene, { isOpen: false })
    state.playing = false
    // Gives the waiting step time to run, so that a page sent by mistake would turn up in
    // `scene.played`.
    await new Promise(resolve => setTimeout(resolve, 50))
    await operations.controlsFree()
    return [underBlack, duringStep, operations.advanceDocument(deck, 1), scene.played]
  }, deck)
  // `scene.played` holds page 1 with its first step, from `moveFlow`, and nothing of the three key
  // presses.
  expect(outcome).toEqual([false, true, false, ['第 1 页/1']])
})

test('the empty list goes on with what was worked on last when that is long ago', async () => {
  await open(library => {
    storeFlow(library, [pageCue(deck, 1), hymnCue('s', 'Song')], { id: orderKey, documentRevision: 'first' })
    storeFlow(library, [hymnCue('a', 'A')], { id: sunday, name: '主日崇拜' })
    storeFlow(library, [])
  })
  await opened.page.evaluate(
    async ({ deck, sunday }) => {
      // Both are chosen once, so that each counts as worked on before the traces of current use
      // are removed.
      await part.operations.chooseFlow(sunday)
      await part.operations.chooseDocument(deck)
    },
    { deck, sunday },
  )
  await opened.page.evaluate(() => sessionStorage.clear())
  // Together with the cleared session this leaves no list in use, so after the reload the empty
  // default list opens.
  opened.library.commit([{ space: 'preferences', key: inUseKey, type: 'delete' }])
  // Holds back the read of the document's order until the test has looked at the unfinished state.
  const reading = Promise.withResolvers<void>()
  await opened.page.route('**/storage**', async route => {
    if (route.request().postData()?.includes(orderKey)) await reading.promise
    await route.fallback()
  })
  await opened.page.reload()
  await opened.page.evaluate("import('/part.js').then(part => { window.part = part })")
  await opened.page.evaluate(async () => {
    document.querySelector<HTMLElement>('#workbench-panels')!.hidden = false
    await part.operations.initialize()
    part.operations.drawNow()
  })
  // Nobody is to think the order lost before it is offered.
  const isEmpty = () => opened.page.isVisible('#assistant-queue-empty')
  // `initialize` is done while the order is still being read. Neither the notice of an empty list
  // nor the count may stand there yet.
  expect([await isEmpty(), await opened.page.isVisible('#assistant-queue-count')]).toEqual([false, false])
  reading.resolve()
  const offers = opened.page.locator('#assistant-former-lists button')
  // The empty default list is not offered. The number is that of the cues: 1 in the saved flow, a
  // page and a song in the play order.
  await expect.poll(() => offers.allTextContents()).toEqual(['继续「主日崇拜」 · 1 项', '继续「活水的江河」 · 2 项'])
  expect(await isEmpty()).toBe(true)
  await offers.last().click()
  await expect.poll(owner).toBe('活水的江河')
  await offers.last().waitFor({ state: 'hidden' })
})

test('the default list stays as it was when a document is opened', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A')], { cursor: 'a' }))
  await opened.page.evaluate(deck => part.operations.chooseDocument(deck), deck)
  // The play order goes under its own key, so the record of the default list keeps its version and
  // its cursor.
  expect(opened.library.get('preferences', defaultFlowKey) as ListRecord).toMatchObject({
    cursor: 'a',
    liveQueueVersion: 1,
  })
  expect(await opened.page.evaluate(() => part.recentDocumentIds())).toEqual(['deck'])
})

test('pages of an older version are replaced where they stand, and what is not known again is named', async () => {
  const flowDocument = { id: 'run', deckId: 'deck', title: '旧标题' }
  // Without a `key` the page is known by its number alone, which gives a legacy key that the
  // present pages don't have.
  const old = (page: number, key?: string) =>
    pageCue({ ...deck, revision: 'old', title: '旧标题' }, page, { pageKey: key, title: `旧 ${page}`, flowDocument })
  await open(library => {
    // 'page-2' is found again, now as page 2. 'gone' and the page without a key are not, so one
    // page can be updated and two are named.
    const liveQueue = [old(1, 'page-2'), hymnCue('s', 'Song', [], { flowDocument }), old(2, 'gone'), old(3)]
    storeFlow(library, liveQueue, { id: sunday, name: '主日崇拜' })
  })
  await opened.page.evaluate(async sunday => {
    await part.operations.chooseFlow(sunday)
    await part.operations.showFlowUpdates()
  }, sunday)
  const dialog = opened.page.locator('#assistant-dialog')
  expect(await dialog.locator('.dialog-body > p, footer > button').allTextContents()).toEqual([
    '可更新 1 个待播页，保留流程顺序和插播内容。',
    '原第 1 页「旧 1」→ 第 2 页「第 2 页」',
    '以下页面已删除或无法匹配，请在流程中手动替换：旧 2、旧 3',
    '确认更新',
  ])
  await opened.page.click('text=确认更新')
  // The dialog closes after the update, so its end is awaited before the stored record is read.
  await expect.poll(() => opened.page.isVisible('#assistant-dialog')).toBe(false)
  const { liveQueue } = opened.library.get('preferences', sunday) as ListRecord
  // The ids stay, also that of the replaced page, so a cursor that points to one remains valid.
  // Pages that were not matched keep their old content instead of being dropped.
  expect(liveQueue.map(({ id, title }) => [id, title])).toEqual([
    ['deck-1', '第 2 页'],
    ['s', 'Song'],
    ['deck-2', '旧 2'],
    ['deck-3', '旧 3'],
  ])
  expect(liveQueue[0]).toMatchObject({ state: { revision: 'first', page: 2 }, flowDocument: { title: '活水的江河' } })
})
