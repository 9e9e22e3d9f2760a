// Changes lists, flows and pinned items on a real library, also from two windows at once.
import { expect, test } from 'vitest'
import {
  type Cue,
  defaultFlowKey,
  type FlowIndex,
  flowIndexKey,
  type ListRecord,
  lastRunKey,
} from '../../common/flow-records.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import { makePages, storeDocument } from '../../testing/documents.ts'
import {
  type AssistantPage,
  countdownCue,
  deckState,
  hymnCue,
  mediaCue,
  openLists,
  pageCue,
  passageCue,
  storeFlow,
} from '../../testing/flows.ts'

/**
 * Exists in the browser only: the callbacks given to `evaluate` run there and find it as a global
 * of the page. Here it has nothing but its type, so code of the test itself must not touch it.
 */
declare const part: typeof assistantPart

/**
 * Every test replaces it through `open`, and `record` and `index` read from whichever one is
 * current. A test that reads before it opens would see the library of the test before it.
 */
let opened: AssistantPage

const open = async (store: (library: LibraryHandle) => void) => {
  opened = await openLists(store)
}
/**
 * Reads what has reached the library, not what the page holds in `state`. An assertion on it
 * therefore also covers the writing.
 */
const record = (id = defaultFlowKey) => opened.library.get('preferences', id) as ListRecord
const index = () => opened.library.get('preferences', flowIndexKey) as FlowIndex
const titles = ({ liveQueue }: ListRecord) => liveQueue.map(({ title }) => title)

const sunday = 'hanxing-assistant-flow:00000000-0000-4000-8000-000000000001'
const deck = deckState(3)

// The list begins as A, B with the position at A. The passage goes behind A, the audio behind the
// selected B, and C to the end, which gives A, passage, B, Prelude, C. D names a selected cue that
// is not there and must leave no entry.
test('new cues go behind the position, the chosen one or the last one', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A'), hymnCue('b', 'B')], { cursor: 'a' }))
  const added = await opened.page.evaluate(
    async ([next, selected, end, missing]) => {
      const { operations } = part
      await operations.add(next!, undefined, { position: 'next' })
      await operations.add(selected!, undefined, { position: 'selected', selectedId: 'b' })
      const song = await operations.add(end!, undefined, { position: 'end', temporary: false })
      const refusal = await operations
        .add(missing!, undefined, { position: 'selected', selectedId: 'gone' })
        .catch((error: Error) => error.message)
      return { song, refusal }
    },
    [
      passageCue('p', 1, 'x'),
      mediaCue('m', 'audio', 'Prelude', 'm', { runMode: undefined }),
      hymnCue('c', 'C'),
      hymnCue('d', 'D'),
    ],
  )
  expect(titles(record())).toEqual(['A', '约翰福音 3:1', 'B', 'Prelude', 'C'])
  expect(record()).toMatchObject({ liveQueueVersion: 4, cursor: 'a' })
  // An inserted cue counts as temporary unless the caller says otherwise. So the passage and the
  // audio are marked, while C was added with `temporary: false` and A and B were in the flow
  // before.
  expect(record().liveQueue.map(({ temporary }) => temporary)).toEqual([false, true, false, true, false])
  // The cue was handed over with its `runMode` undefined; for this audio the insertion fills in
  // the value.
  expect(record().liveQueue[3]).toMatchObject({ runMode: 'background' })
  expect(added).toMatchObject({ song: { title: 'C' }, refusal: '请先在本场流程中选中插入位置。' })
  expect(new Set(record().liveQueue.map(({ id }) => id)).size).toBe(5)
})

// The countdown is shown first and added afterwards, so the position leaves B for the new cue.
// Moved to the front it gives countdown, A, B, and the position follows the cue, not its index:
// the next one is A. Adding the countdown again must leave the position at the first entry, since
// by then the list itself is what the screens show.
test('what is on the screens when it comes into the list is its position, unless the list is on them as well', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A'), hymnCue('b', 'B')], { cursor: 'b' }))
  const positions = await opened.page.evaluate(
    async countdown => {
      const { operations, show, state } = part
      show({ ...countdown.task, kind: 'countdown' } as never)
      const added = await operations.add(countdown)
      const isPosition = state.lastPlayed === added?.id
      await operations.mutate(list => [list.at(-1)!, ...list.slice(0, -1)])
      const next = operations.flowTarget(1)?.title
      await operations.add(countdown)
      return [isPosition, next, state.lastPlayed === added?.id]
    },
    countdownCue('c', '会前', 600),
  )
  expect(positions).toEqual([true, 'A', true])
})

// C waits behind the position, so `next` turns A, B, C into A, C, B and answers the entry that is
// there. The second call names no position and must find that same entry without moving it.
test('a song that waits already is moved to the front, not added again', async () => {
  const songs = ['a', 'b', 'c'].map(id => hymnCue(id, id))
  await open(library => storeFlow(library, songs, { cursor: 'a' }))
  const ids = await opened.page.evaluate(
    async song => {
      const next = await part.operations.add(song, undefined, { position: 'next' })
      const again = await part.operations.add(song)
      return [next?.id, again?.id]
    },
    hymnCue('c', 'c'),
  )
  expect(ids).toEqual(['c', 'c'])
  expect(titles(record())).toEqual(['a', 'c', 'b'])
})

// Each key is the status message that its action must bring up. The actions are sent to the page
// as source text, so they can use `part` and their argument but no variable of the test.
test('an insertion can be taken back until a message tells of another item', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'a'), hymnCue('b', 'b')]))
  const ways: Record<string, (song: ReturnType<typeof hymnCue>) => Promise<unknown>> = {
    '该曲目已在本场流程中。': song => part.operations.add(song),
    '已将「b」设为下一项。': song => part.operations.add(song, undefined, { position: 'next' }),
    '已固定到常用。': song => part.operations.addShortcut(song),
  }
  for (const [message, act] of Object.entries(ways)) {
    // The message serves as the id as well, so each round inserts a song that the list does not
    // have yet. Only a real insertion offers the undo button that the next line waits for.
    await opened.page.evaluate(song => part.operations.add(song), hymnCue(message, 'new'))
    await opened.page.waitForSelector('#assistant-undo-insert')
    await opened.page.evaluate(act, hymnCue('b', 'b'))
    await expect.poll(() => opened.page.textContent('#assistant-status')).toBe(message)
    await opened.page.waitForSelector('#assistant-undo-insert', { state: 'hidden' })
  }
})

// B stands directly behind the position already, so the order cannot tell whether the call did
// anything. What counts is that `flowTarget` offers B although it was stored with a missing page
// anchor.
test('a song that has lost its place is played next once it is wanted there', async () => {
  const lost = hymnCue('b', 'b', ['b'], { missingPageAnchor: 'page-9' })
  await open(library => storeFlow(library, [hymnCue('a', 'a'), lost], { cursor: 'a' }))
  const next = await opened.page.evaluate(
    async song => {
      await part.operations.add(song, undefined, { position: 'next' })
      return part.operations.flowTarget(1)?.id
    },
    hymnCue('b', 'b'),
  )
  expect(next).toBe('b')
})

test('a song that was played is added again only when the operator wants it', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A'), hymnCue('b', 'B')], { cursor: 'b' }))
  const ask = async (answer: string) => {
    // Not awaited yet: `add` ends only when the dialog is answered, and waiting for it here would
    // keep the click below from ever happening.
    const added = opened.page.evaluate(
      async song => (await part.operations.add(song, undefined, { position: 'next' }))?.title,
      hymnCue('a', 'A'),
    )
    const dialog = opened.page.locator('#assistant-dialog')
    const question = await dialog.locator('.dialog-body').textContent()
    await dialog.getByRole('button', { name: answer }).click()
    return [question, await added]
  }
  const question = '「A」已播过。要将它加入下一项再播一次吗？'
  expect(await ask('取消')).toEqual([question, undefined])
  expect(await ask('再播一次')).toEqual([question, 'A'])
  // With the position at B, the song A before it counts as played. Cancelling adds nothing, and
  // the confirmed call puts one more A behind B.
  expect(titles(record())).toEqual(['A', 'B', 'A'])
})

// From A, B, C, D with the position at C, removing D changes nothing. Removing B and C together
// leaves A as the nearest cue before the old place, and removing A leaves none at all.
test('the position stays at its cue, or goes to the nearest one before it', async () => {
  const songs = ['a', 'b', 'c', 'd'].map(id => hymnCue(id, id))
  await open(library => storeFlow(library, songs, { cursor: 'c' }))
  const remove = (...ids: string[]) =>
    opened.page.evaluate(async ids => {
      await part.operations.mutate(list => list.filter(({ id }) => !ids.includes(id)))
      return part.state.lastPlayed
    }, ids)
  expect(await remove('d')).toBe('c')
  expect(await remove('b', 'c')).toBe('a')
  expect(await remove('a')).toBeUndefined()
  // Without a position the record has no such field at all; a cursor naming a removed cue must not
  // stay behind.
  expect('cursor' in record()).toBe(false)
})

test('a slow disk gets places and changes of the list one after another', async () => {
  const songs = ['A', 'B', 'C', 'D'].map(id => hymnCue(id, id))
  await open(library => storeFlow(library, songs))
  const { page } = opened
  // Holds back every batch write until it is resolved, so that several changes pile up while the
  // first is still under way.
  const disk = Promise.withResolvers<void>()
  let isFull = false
  await page.route('**/storage', async route => {
    // Reads and other requests pass at once; only the writes are slowed down.
    if (!route.request().postData()?.includes('"batch"')) return route.fallback()
    await disk.promise
    if (!isFull) return route.fallback()
    // Reset before the answer, so exactly one write is refused and those behind it reach the
    // library.
    isFull = false
    return route.fulfill({ status: 507, json: { error: '磁盘已满。', name: 'QuotaExceededError' } })
  })
  await page.evaluate(() => {
    const { frameOf, show, state } = part
    // Three places are noted in one go while the disk still waits. They must be stored in this
    // order: were A or B written last, the cursor would not end at C.
    for (const cue of state.items.slice(0, 3)) show(frameOf(cue))
  })
  disk.resolve()
  await expect.poll(() => record().cursor).toBe('C')
  // An empty status shows that the page did not take its own waiting writes for changes of another
  // window.
  expect(await page.textContent('#assistant-status')).toBe('')

  // One that fails holds up none behind it.
  isFull = true
  await page.evaluate(async () => {
    const { frameOf, operations, show, state } = part
    show(frameOf(state.items[3]!))
    await operations.mutate(list => list.slice(1))
  })
  // The write for D was the one refused, yet D is the stored cursor: the change of the list that
  // came after it brought the current position along.
  expect([titles(record()), record().cursor]).toEqual([['B', 'C', 'D'], 'D'])
})

test('of two windows the later one gets the list of the other, and is asked to try again', async () => {
  await open(library => storeFlow(library, [hymnCue('a', 'A')]))
  // Plays the other window: the library gets another list and version while the page still holds
  // the one it read.
  storeFlow(opened.library, [hymnCue('b', 'B')], { liveQueueVersion: 2 })
  const change = () =>
    opened.page.evaluate(async () => {
      // `failure` holds the error message, or the `true` of a change that went through. The first
      // call fails but loads B into the page, so the same call then succeeds and empties the list.
      const failure = await part.operations.mutate(list => list.slice(0, 0)).catch((error: Error) => error.message)
      return { failure, titles: part.state.items.map(({ title }) => title) }
    })
  expect(await change()).toEqual({ failure: '清单已同步其他窗口的更改，请重试。', titles: ['B'] })
  expect(await change()).toEqual({ failure: true, titles: [] })
})

// The owner is noted before the switch and handed in afterwards, as by an action begun on the old
// list. Its callback would empty a list, so A and B both still standing shows that neither the old
// nor the new one was written.
test('a list that has been left is not changed, and what is thrown writes nothing', async () => {
  await open(library => {
    storeFlow(library, [hymnCue('a', 'A')])
    storeFlow(library, [hymnCue('b', 'B')], { id: sunday, name: '主日崇拜' })
  })
  const failures = await opened.page.evaluate(async sunday => {
    const { operations } = part
    const before = operations.ownerId()
    const message = (change: Promise<unknown>) => change.catch((error: Error) => error.message)
    const thrown = await message(
      operations.mutate(() => {
        throw new Error('refused')
      }),
    )
    await operations.chooseFlow(sunday)
    return [thrown, await message(operations.mutate(() => [], before)), part.state.owner.name]
  }, sunday)
  expect(failures).toEqual(['refused', '文档已切换，请重新操作。', '主日崇拜'])
  expect([titles(record()), titles(record(sunday))]).toEqual([['A'], ['B']])
  expect(index().activeId).toBe(sunday)
})

test('a list that could not be read is read again when it is needed, and gives way to the flow that is opened', async () => {
  await open(library => {
    storeFlow(library, [hymnCue('a', 'A')])
    storeFlow(library, [hymnCue('b', 'B')], { id: sunday, name: '主日崇拜' })
  })
  const { page } = opened
  let isDamaged = true
  await page.route('**/storage**', route => {
    const request = route.request().postData() ?? ''
    // Writes carry `operations` and pass, and so do requests that do not name the default list.
    // Only reading that one list fails, which leaves the other flow readable.
    const isReading = request.includes(defaultFlowKey) && !request.includes('"operations"')
    return isDamaged && isReading ? route.fulfill({ status: 500, json: {} }) : route.fallback()
  })
  const load = async () => {
    await page.reload()
    // A reload throws away the page's globals, so `part` has to be set again before anything uses
    // it. Given as a string, the import is resolved by the page.
    await page.evaluate("import('/part.js').then(part => { window.part = part })")
    await page.evaluate(() => part.operations.initialize())
    await page.waitForSelector('#assistant-playback-source:enabled', { state: 'attached' })
  }
  const listed = () => page.evaluate(() => part.state.items.map(({ title }) => title))
  await load()
  expect(await listed()).toEqual([])
  isDamaged = false
  // Opening the room initializes the list first, and that is what reads it again now that the disk
  // answers.
  await page.evaluate(() => part.operations.showFlows())
  expect(await listed()).toEqual(['A'])

  isDamaged = true
  await load()
  await page.evaluate(id => part.operations.chooseFlow(id), sunday)
  // The default list is unreadable again, but the chosen flow must open regardless and must not
  // leave the controls locked.
  expect([await listed(), await page.evaluate(() => part.operations.controlsBusy())]).toEqual([['B'], false])
})

test('a service is copied without what was put in on the spot, and starts from its beginning', async () => {
  const cues = [hymnCue('a', 'A'), passageCue('p', 1, 'x', { temporary: true })]
  await open(library => storeFlow(library, cues, { id: sunday, name: '主日崇拜', cursor: 'a' }))
  const copy = 'hanxing-assistant-flow:copy'
  // Answers the message of a refusal, so the taken name can be compared directly. The id ends in
  // the flag, which keeps the two copies apart.
  const create = (name: string, includeTemporary: boolean) =>
    opened.page.evaluate(
      ({ id, sourceId, ...creation }) =>
        part.operations.chooseFlow(id, { copy: true, sourceId, ...creation }).catch((error: Error) => error.message),
      { id: copy + includeTemporary, sourceId: sunday, name, includeTemporary },
    )
  expect(await create('主日崇拜', false)).toBe('已有同名流程，请换一个名称。')
  await create('下周', false)
  await create('再下周', true)
  expect([titles(record(`${copy}false`)), titles(record(`${copy}true`))]).toEqual([['A'], ['A', '约翰福音 3:1']])
  expect(record(`${copy}false`).cursor).toBeUndefined()
  // The cues of a copy get ids of their own, even where their content is the same.
  expect(record(`${copy}true`).liveQueue[0]?.id).not.toBe('a')
  expect(index().flows.map(({ name }) => name)).toEqual(['本场流程', '主日崇拜', '下周', '再下周'])
})

// `sermon` is first found in the unnamed list alone, then in two named flows as well, of which the
// one stored last wins. `old` remains in the unnamed list only. `quick` is in that list too but is
// not named, as it is marked for quick use.
test('of the flows that play a document the newest is named, and the list without a name when no other does', async () => {
  const page = (deckId: string) => pageCue(deckState(2, { deckId }), 1)
  const quick = pageCue(deckState(1, { deckId: 'quick', quickUse: true }), 1)
  const nameOf = (deckId: string) => opened.page.evaluate(id => part.operations.flowWith(id), deckId)
  await open(library => storeFlow(library, [page('old'), page('sermon'), quick]))
  expect(await nameOf('sermon')).toBe('本场流程')
  storeFlow(opened.library, [hymnCue('a', 'A'), page('sermon')], { id: sunday, name: '上周' })
  storeFlow(opened.library, [page('sermon')], { id: `${sunday}1`, name: '主日敬拜' })
  storeFlow(opened.library, [hymnCue('a', 'A')], { id: `${sunday}2`, name: '下周' })
  expect(await Promise.all(['sermon', 'old', 'quick', 'none'].map(nameOf))).toEqual([
    '主日敬拜',
    '本场流程',
    undefined,
    undefined,
  ])
})

test('a flow is deleted as it was confirmed, and the last one leaves an empty list', async () => {
  await open(library => {
    storeFlow(library, [hymnCue('a', 'A')], { id: sunday, name: '主日崇拜' })
    // The last run points to the flow that is about to be deleted, so that record has to go with
    // it.
    library.commit([{ space: 'preferences', key: lastRunKey, type: 'put', value: { id: sunday } }])
  })
  const remove = (id: string, name: string) =>
    opened.page.evaluate(entry => part.operations.deleteFlow(entry).catch((error: Error) => error.message), {
      id,
      name,
    })
  // Id and name must both match what the operator confirmed; a flow renamed in the meantime is
  // kept.
  expect(await remove(sunday, '已改名')).toBe('流程已更改，请重新打开流程管理。')
  await remove(sunday, '主日崇拜')
  await remove(defaultFlowKey, '本场流程')
  expect(index().flows).toEqual([{ id: expect.stringContaining('hanxing-assistant-flow:'), name: '本场流程' }])
  expect([sunday, lastRunKey].map(key => opened.library.get('preferences', key))).toEqual([undefined, undefined])
  expect(await opened.page.evaluate(() => [part.state.owner.id, part.state.version])).toEqual([index().activeId, 1])
})

// The stored position is the last of three cues, so choosing the flow starts at A again. Two steps
// play A and B, and after the reload C must still be next.
test('a service that was ended or played to its end begins anew, and a reload in its middle goes on', async () => {
  const cues = ['a', 'b', 'c'].map(id => hymnCue(id, id))
  await open(library => storeFlow(library, cues, { id: sunday, name: '主日崇拜', cursor: 'c' }))
  const next = () => opened.page.evaluate(() => part.operations.flowTarget(1)?.id)
  await opened.page.evaluate(id => part.operations.chooseFlow(id), sunday)
  expect(await next()).toBe('a')
  await opened.page.evaluate(async () => {
    for (let count = 0; count < 2; count++) await part.operations.moveFlow(1)
  })

  await opened.page.reload()
  await opened.page.evaluate("import('/part.js').then(part => { window.part = part })")
  await opened.page.evaluate(() => {
    // Something stands on the screens before the list is initialized, as it would in the middle of
    // a service, even if it is only black.
    part.scene.live = { kind: 'black', frameId: 'before' }
    return part.operations.initialize()
  })
  expect(await next()).toBe('c')
  expect(await opened.page.evaluate(() => [part.state.owner.name, part.state.usingSavedFlow])).toEqual([
    '主日崇拜',
    true,
  ])
  await opened.page.evaluate(() => part.operations.forgetPosition())
  expect([await next(), record(sunday).cursor]).toEqual(['a', undefined])
})

// A star marks a cue that belongs to the run. Pages 1 and 2 go behind B together; A dropped
// between them gets the star, and loses it once it is moved out to the front. A section whose
// target lies within itself stays where it is.
test('a run of pages is moved as one, and a cue between two pages joins them', async () => {
  const flowDocument = { id: 'run', deckId: 'deck', title: '活水的江河' }
  const pages = [1, 2].map(page => pageCue(deck, page, { flowDocument }))
  await open(library =>
    storeFlow(library, [hymnCue('a', 'A'), ...pages, hymnCue('b', 'B')], { id: sunday, name: '主日' }),
  )
  const move = (from: number, to: number, target: number, after: boolean) =>
    opened.page.evaluate(
      async ([from, to, target, after]) => {
        const span = { start: target as number, end: target as number }
        await part.operations.reorderFlowSection({ start: from as number, end: to as number }, span, after as boolean)
        return part.state.items.map(({ id, flowDocument }) => id + (flowDocument ? '*' : ''))
      },
      [from, to, target, after],
    )
  await opened.page.evaluate(id => part.operations.chooseFlow(id), sunday)
  expect(await move(1, 2, 3, true)).toEqual(['a', 'b', 'deck-1*', 'deck-2*'])
  expect(await move(0, 0, 2, true)).toEqual(['b', 'deck-1*', 'a*', 'deck-2*'])
  expect(await move(1, 3, 2, true)).toEqual(['b', 'deck-1*', 'a*', 'deck-2*'])
  expect(await move(2, 2, 0, false)).toEqual(['a', 'b', 'deck-1*', 'deck-2*'])
})

// The second key has no document in the library any more. It is kept all the same, with its
// document id in place of the title.
test('what earlier versions kept for documents comes into the first index', async () => {
  await open(library => {
    storeDocument(library, { slides: makePages(1) })
    for (const id of ['deck', 'gone']) storeFlow(library, [], { id: `hanxing-assistant-run-v2:${id}` })
  })
  expect(index()).toEqual({
    flows: [
      { id: defaultFlowKey, name: '本场流程' },
      { id: 'hanxing-assistant-run-v2:deck', name: '文档 · 活水的江河' },
      { id: 'hanxing-assistant-run-v2:gone', name: '文档 · gone' },
    ],
    activeId: defaultFlowKey,
  })
})

test('pinned items are there once, the newest first', async () => {
  await open(() => {})
  // The third cue has the id of the first. It must neither add an entry nor replace the title, so
  // the order before the moves is T, A.
  const cues: Cue[] = [hymnCue('a', 'A'), countdownCue('t', 'T', 60), hymnCue('a', 'Again')]
  const pinned = await opened.page.evaluate(async cues => {
    const { operations, state } = part
    for (const cue of cues) await operations.addShortcut(cue as Extract<Cue, { kind: 'hymn' }>)
    await operations.moveShortcut(state.shortcuts[0]!, 1)
    // The first move makes it A, T. This one pushes the last item past the end, which must change
    // nothing.
    await operations.moveShortcut(state.shortcuts[1]!, 1)
    state.playing = true
    // While something is playing the shortcuts are not written: the answer is false, and the
    // emptying callback has no effect.
    const refused = await operations.writeShortcuts(() => [])
    state.playing = false
    return { refused, items: state.shortcuts.map(({ id, title }) => [id.slice(0, 9), title]) }
  }, cues)
  expect(pinned).toEqual({
    refused: false,
    items: [
      ['shortcut:', 'A'],
      ['shortcut:', 'T'],
    ],
  })
})

test('a refused name leaves the focus in its field', async () => {
  await open(library => storeFlow(library, [], { id: sunday, name: '主日崇拜' }))
  const { page } = opened
  const reading = Promise.withResolvers<void>()
  await page.route('**/storage**', async route => {
    await reading.promise
    await route.fallback()
  })
  await page.evaluate(() => {
    const manager = document.querySelector<HTMLElement>('#flow-manager-screen')!
    // An element in a hidden parent cannot take the focus.
    manager.hidden = false
    const field = document.createElement('input')
    manager.append(field)
    field.focus()
    const refusal = part.operations.chooseFlow('new', { name: '主日崇拜' }).catch((error: Error) => error.message)
    // The promise is parked on the window instead of returned: `evaluate` would wait for it, and
    // it cannot settle while the storage requests are held back.
    Object.assign(window, { refusal })
  })
  // Makes sure that the focus was really lost meanwhile; otherwise the last check would pass
  // without anything having restored it.
  await page.waitForFunction(() => document.activeElement === document.body)
  reading.resolve()
  expect(await page.evaluate('refusal')).toBe('已有同名流程，请换一个名称。')
  await page.waitForSelector('#flow-manager-screen input:focus')
})
