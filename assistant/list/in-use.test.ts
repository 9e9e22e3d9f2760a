// The list that was left is the list that is found: what stands after a reload, a new start, another day, and where in it.
import { expect, test } from 'vitest'
import { defaultFlowKey, inUseKey } from '../../common/flow-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import type * as assistantPart from '../../testing/assistant-part.ts'
import { makePages, storeDocument } from '../../testing/documents.ts'
import { type AssistantPage, hymnCue, openLists, passDays, storeFlow } from '../../testing/flows.ts'

/**
 * This exists only inside the page, where `load` puts it on `window` again after each reload.
 * Functions given to `evaluate` run there too, so they can't see the test's variables and get them
 * as arguments.
 */
declare const part: typeof assistantPart

const sunday = 'hanxing-assistant-flow:00000000-0000-4000-8000-000000000001'

let opened: AssistantPage
let deck: DeckDetails
let youth: DeckDetails

/**
 * The two documents are read at the moment of the call, so an action after `correct the sermon`
 * gets the new revision.
 */
const run = (action: (decks: { deck: DeckDetails; youth: DeckDetails }) => unknown) =>
  opened.page.evaluate(action, { deck, youth })

/** How far the page's own clock is ahead. */
let ahead = 0
const setClock = () =>
  opened.page.evaluate(ahead => {
    // A second call may find the class of the first one here. Its inherited `now()` still gives
    // the real time, so the new shift replaces the old one instead of adding to it.
    const Today = Date
    window.Date = class extends Today {
      constructor(...time: []) {
        // Only `new Date()` without arguments is moved ahead. A date made from a given time stays
        // as it is.
        super(...((time.length ? time : [Today.now() + ahead]) as []))
      }
    } as DateConstructor
  }, ahead)

/** The console stays open until then. */
async function waitUntil(time: number): Promise<void> {
  // `tonightAt(3, 50)` sets hour 27, which rolls over to 3:50 on the next day. The difference is
  // kept in `ahead`, so that `load` can set the same clock after a reload.
  ahead = time - Date.now()
  await setClock()
  // Without a reload nothing else tells the part here that the time has jumped.
  await run(() => part.operations.followDay())
}

/** In the night after this day. */
const tonightAt = (hour: number, minute: number) => () => waitUntil(new Date().setHours(24 + hour, minute))

/** Only a reload leaves the window's own memory and its screens, which answer once the list is read. */
async function load(kind: 'reload' | 'start', isRunning: boolean, isToday = true): Promise<void> {
  // The reload destroys `part.scene`, so what was on the screens is taken out first and handed to
  // the new page.
  const screens = await opened.page.evaluate(kind => {
    // Session storage outlives a reload, so a new start has to clear it by hand.
    if (kind === 'start') sessionStorage.clear()
    const { live, lastPage } = part.scene
    return { live, lastPage }
  }, kind)
  await opened.page.reload()
  // The reload has brought back the real `Date`. The shifted one must be there before the part is
  // imported and reads the list.
  await setClock()
  await opened.page.evaluate("import('/part.js').then(part => { window.part = part })")
  await opened.page.evaluate(
    async ([screens, kind, isRunning, isToday]) => {
      const { lastPage } = screens
      const hasEnded = !isRunning
      // While the list is read, no screen counts as open. A service that ran on an earlier day
      // counts as ended during that time, even if it is still running.
      Object.assign(part.scene, screens, {
        isOpen: false,
        hasEnded: hasEnded || !isToday,
        lastPage: isRunning && lastPage,
      })
      await part.operations.initialize()
      // Now the screens answer. `reload` with a running service finds them open, `kill` finds them
      // closed though the service has not ended, and `start` finds them closed after its end.
      Object.assign(part.scene, { hasEnded, isOpen: kind === 'reload' && isRunning })
      // The host says that no window is there.
      if (!part.scene.isOpen) await part.operations.leaveEnd()
    },
    [screens, kind, isRunning, isToday] as const,
  )
}

/**
 * The days pass in the stored library, and the page's clock stays where it is. The start that
 * follows has no running service.
 */
const anotherStart = (days: number) => () => {
  passDays(opened.library, days)
  return load('start', false)
}

const endOutput = () =>
  run(() => {
    const { scene, operations } = part
    // The scene must already say that the output is over when `endService` runs.
    Object.assign(scene, { isOpen: false, hasEnded: true, lastPage: undefined })
    return operations.endService()
  })

const open = (document: DeckDetails, isAutomatic = false) =>
  opened.page.evaluate(
    async ([document, isAutomatic]) => {
      part.operations.documentContext(document, isAutomatic)
      // `documentContext` is not awaited, so one turn of the event loop lets its work begin before
      // `controlsFree` waits for it to finish.
      await new Promise(resolve => setTimeout(resolve))
      await part.operations.controlsFree()
    },
    [document, isAutomatic] as const,
  )

/**
 * Each way is one thing that happens between opening a list and looking where it stands. They
 * share `opened`, `deck` and `ahead`, so their order matters, and their names appear in the test
 * titles.
 */
const ways = {
  reload: () => load('reload', true),
  'reload without a service': () => load('reload', false),
  kill: () => load('start', true),
  end: endOutput,
  start: () => load('start', false),
  'start after an update': () => {
    // Rewrites the record in a shape with one flow and its day at the top level and no `lists`. It
    // needs a list that was noted before, so a case has to take a step first.
    const { lists, ...record } = JSON.parse(opened.library.get('preferences', inUseKey) as string)
    const value = JSON.stringify({ ...record, flow: lists[0].id, day: lists[0].day })
    opened.library.commit([{ space: 'preferences', key: inUseKey, type: 'put', value }])
    return load('start', false)
  },
  'kill with a damaged record': async () => {
    // An object in place of the array, an empty entry, and a number as `open`: the page has to
    // start after each of them in turn.
    for (const value of ['{"lists":{}}', '{"lists":[null]}', '{"lists":[],"open":1}']) {
      opened.library.commit([{ space: 'preferences', key: inUseKey, type: 'put', value }])
      await load('start', true)
    }
  },
  'another day': anotherStart(1),
  'six days': anotherStart(6),
  'eight days': anotherStart(8),
  'open over night': () => waitUntil(Date.now() + 86_400_000),
  'ten to four': tonightAt(3, 50),
  'ten past four': tonightAt(4, 10),
  step: () => run(() => part.operations.moveFlow(1)),
  'a step that is not stored': async () => {
    // The key and the record are taken before the step. Putting the old record back afterwards
    // leaves the step in the page's memory but not in the stored flow.
    const key = await opened.page.evaluate(() => part.state.owner.id)
    const value = opened.library.get('preferences', key)
    await ways.step()
    opened.library.commit([{ space: 'preferences', key, type: 'put', value }])
  },
  'to the end': () =>
    run(async () => {
      // Plays on until nothing comes next, however many items the list has.
      while (part.operations.flowTarget(1)) await part.operations.moveFlow(1)
    }),
  'open over night, then a reload': () => {
    // The last argument says that the service is not of today, so the scene counts as ended until
    // the list has been read.
    passDays(opened.library, 1)
    return load('reload', true, false)
  },
  'put the windows away': () => run(() => void Object.assign(part.scene, { isOpen: false })),
  'open the windows': () =>
    run(() => {
      // Only a document's page counts as the last page. With a song on the screens there is none.
      const { live } = part.scene
      const lastPage = live?.kind === 'presentation' ? live : undefined
      Object.assign(part.scene, { isOpen: true, hasEnded: false, lastPage })
    }),
  'test picture': () =>
    run(async () => {
      const { scene, show } = part
      // The scene is put back after the picture, so that nothing but what the part itself noted
      // about it can change the outcome.
      const { live, isOpen, hasEnded } = scene
      Object.assign(scene, { isOpen: true, hasEnded: false })
      show({ kind: 'quick-page', title: '投屏测试', text: '请确认大屏画面完整、文字清晰。', screenTest: true })
      await new Promise(resolve => setTimeout(resolve, 50))
      Object.assign(scene, { live, isOpen, hasEnded })
    }),
  'a song by hand': () => run(() => void part.show(part.frameOf(part.state.items[1]!))),
  verse: () => run(() => void part.show({ kind: 'quick-page', title: '经文', text: '神爱世人' } as never)),
  'for a moment something else': () =>
    run(async () => {
      // This goes through the part's own `start` and `goBack`, unlike the ways that only show a
      // frame.
      await part.operations.start({ kind: 'quick-page', title: '欢迎', state: {} } as never)
      await part.operations.goBack(true)
    }),
  'send the page again': () => run(() => void part.show(part.scene.live!)),
  black: () => run(() => void part.show({ kind: 'black', covered: part.scene.live! })),
  'black and back': () =>
    run(async () => {
      const { scene, show } = part
      // Kept before black is shown, because `live` is a different frame after that. The pauses let
      // the part notice the two frames one after the other.
      const covered = scene.live!
      for (const frame of [{ kind: 'black', covered } as const, covered]) {
        show(frame)
        await new Promise(resolve => setTimeout(resolve, 50))
      }
    }),
  'look at a document': () => open(youth),
  'open the sermon': () => open(deck),
  'the booth opens the sermon by itself': () => open(deck, true),
  'send a page of the sermon': () =>
    run(async ({ deck }) => {
      // The page is sent without choosing the document as a list first. The part has to find out
      // by itself which list is being played.
      await part.operations.prepareDocument(deck)
      part.show(deck)
    }),
  'choose another document': () => run(({ youth }) => part.operations.chooseDocument(youth)),
  'open the songs': () => lists.主日崇拜(),
  'delete a flow that was played': async () => {
    // A copy of the open list is played for one step, ended and then deleted while it is still
    // open, so `deleteFlow` has to open another flow in its place.
    const funeral = { id: 'hanxing-assistant-flow:funeral', name: '追思礼拜' }
    await opened.page.evaluate(async ({ id, name }) => {
      const { operations } = part
      await operations.chooseFlow(id, { name, copy: true, sourceId: operations.ownerId() })
      await operations.moveFlow(1)
    }, funeral)
    await endOutput()
    await opened.page.evaluate(flow => part.operations.deleteFlow(flow), funeral)
  },
  'choose the sermon': () => run(({ deck }) => part.operations.chooseDocument(deck)),
  'correct the sermon': async () => {
    // The new revision has three pages again. `deck` is replaced too, or later steps would go on
    // with the old revision.
    deck = storeDocument(opened.library, { revision: crypto.randomUUID(), slides: makePages(3) })
    await open(deck)
  },
}

/**
 * Taken from the keys of `ways`, so a misspelt step in the table is a type error.
 */
type Way = keyof typeof ways

/**
 * Three songs here and three pages in each document, so one expected number can serve for every
 * list of a case.
 */
const songs = ['甲', '乙', '丙'].map(id => hymnCue(id, id))
/**
 * How each list is opened at the beginning of a case. The keys are also the names that the open
 * list must show, and therefore the default for `found`.
 */
const lists = {
  本场流程: async () => {
    // The songs are handed over as an argument, since this function runs in the page.
    const change = (cues: typeof songs) => part.operations.mutate(() => cues)
    await opened.page.evaluate(change, songs)
  },
  主日崇拜: () => opened.page.evaluate(id => part.operations.chooseFlow(id), sunday),
  活水的江河: ways['choose the sermon'],
}

type List = keyof typeof lists
const flows: List[] = ['本场流程', '主日崇拜']
const sermon: List[] = ['活水的江河']
const all: List[] = [...flows, ...sermon]

/**
 * What is done first on another day, after two steps on the day before. Whatever it is, the list
 * must start again at item 1.
 */
const firstPresses: Way[][] = [
  [],
  ['look at a document'],
  ['open the windows'],
  ['verse'],
  ['reload'],
  ['test picture', 'open the windows'],
]

/** A sermon was rehearsed since, and is on the screens again. */
const oldSongs: Way[] = ['eight days', 'choose the sermon', 'step', 'another day', 'open the windows']

/** Only its first page was rehearsed, and is covered before the service. */
const coveredTitle: Way[] = ['step', 'another day', 'open the windows', 'open the sermon', 'black']

/**
 * One row of the table, which becomes one test for each of its lists.
 */
interface Case {
  lists: List[]
  /**
   * Carried out strictly in this order, after the list has been opened.
   */
  ways: Way[]
  /** The number of the item that comes next, 0 in an empty list. */
  next: number
  /** Another list that is open then. */
  found?: List | '青年团契'
}

/**
 * Two steps play items 1 and 2, so 3 comes next if the place is kept, and 1 if the list starts
 * over. The rows also fix the limits: after six days a list is still found, after six and one more
 * the opened document takes over, and a service running from ten to four until ten past keeps its
 * place.
 */
const cases: Case[] = [
  ...firstPresses.map((press): Case => ({ lists: flows, ways: ['step', 'step', 'another day', ...press], next: 1 })),
  { lists: flows, ways: ['to the end', 'another day', 'open the windows', 'black and back', 'reload'], next: 1 },
  { lists: flows, ways: ['step', 'choose the sermon', 'step', 'another day', 'look at a document'], next: 1 },
  {
    lists: sermon,
    ways: ['step', 'step', 'another day', 'open the windows', 'black and back', 'open the sermon'],
    next: 1,
  },
  {
    lists: sermon,
    ways: ['step', 'step', 'another day', 'open the windows', 'for a moment something else', 'open the sermon'],
    next: 1,
  },
  { lists: sermon, ways: ['step', 'another day', 'open the sermon', 'correct the sermon', 'reload'], next: 1 },
  {
    lists: sermon,
    ways: ['step', 'another day', 'open the windows', 'open the sermon', 'send the page again'],
    next: 2,
  },
  { lists: sermon, ways: ['step', 'another day', 'open the windows', 'open the sermon', 'black and back'], next: 1 },
  { lists: sermon, ways: [...coveredTitle, 'step', 'look at a document'], next: 2 },
  { lists: sermon, ways: [...coveredTitle, 'send a page of the sermon', 'look at a document', 'step'], next: 2 },
  { lists: all, ways: ['step', 'eight days', 'look at a document'], next: 1, found: '青年团契' },
  { lists: ['主日崇拜'], ways: ['step', 'six days', 'look at a document'], next: 1 },
  {
    lists: ['主日崇拜'],
    ways: ['step', 'six days', 'another day', 'look at a document'],
    next: 1,
    found: '青年团契',
  },
  { lists: flows, ways: ['another day'], next: 1 },
  { lists: ['主日崇拜'], ways: ['choose the sermon', 'look at a document'], next: 1, found: '青年团契' },
  {
    lists: ['本场流程'],
    ways: ['put the windows away', 'a song by hand', 'open the songs', 'open the windows'],
    next: 1,
    found: '主日崇拜',
  },
  { lists: ['本场流程'], ways: ['step', 'kill with a damaged record'], next: 2 },
  { lists: flows, ways: ['verse', 'reload'], next: 1 },
  { lists: flows, ways: ['verse', 'kill'], next: 1 },
  { lists: flows, ways: ['choose the sermon', 'reload without a service'], next: 1, found: '活水的江河' },
  ...(['reload', 'kill', 'end'] as const).map((way): Case => ({ lists: all, ways: ['step', 'step', way], next: 3 })),
  { lists: all, ways: ['step', 'a step that is not stored', 'reload'], next: 3 },
  { lists: flows, ways: ['step', 'step', 'end', 'start', 'look at a document'], next: 3 },
  { lists: sermon, ways: ['step', 'step', 'end', 'start', 'open the sermon'], next: 1 },
  { lists: sermon, ways: ['step', 'step', 'end', 'choose another document', 'open the sermon'], next: 1 },
  { lists: sermon, ways: ['step', 'step', 'open the songs', 'step', 'choose the sermon'], next: 1 },
  { lists: sermon, ways: ['step', 'step', 'verse', 'choose another document', 'choose the sermon'], next: 3 },
  {
    lists: ['主日崇拜'],
    ways: ['to the end', 'choose the sermon', 'step', 'step', 'open the songs', 'choose the sermon'],
    next: 3,
    found: '活水的江河',
  },
  {
    lists: ['主日崇拜'],
    ways: [
      ...(['to the end', 'choose the sermon', 'step', 'step', 'put the windows away'] as const),
      ...(['open the songs', 'choose the sermon', 'open the windows', 'look at a document'] as const),
    ],
    next: 3,
    found: '活水的江河',
  },
  { lists: sermon, ways: ['to the end', 'verse', 'choose another document', 'choose the sermon'], next: 1 },
  {
    lists: sermon,
    ways: ['step', 'another day', 'open the windows', 'look at a document', 'the booth opens the sermon by itself'],
    next: 1,
    found: '青年团契',
  },
  {
    lists: ['本场流程'],
    ways: [...oldSongs, 'the booth opens the sermon by itself', 'end', 'open the windows'],
    next: 1,
  },
  {
    lists: ['本场流程'],
    ways: ['step', 'eight days', 'open the windows', 'look at a document'],
    next: 1,
    found: '青年团契',
  },
  {
    lists: ['主日崇拜'],
    ways: ['step', 'eight days', 'open the windows', 'the booth opens the sermon by itself'],
    next: 0,
    found: '本场流程',
  },
  { lists: sermon, ways: ['step', 'another day', 'open the windows', 'the booth opens the sermon by itself'], next: 1 },
  {
    lists: sermon,
    ways: ['step', 'another day', 'open the windows', 'verse', 'the booth opens the sermon by itself'],
    next: 0,
    found: '本场流程',
  },
  { lists: sermon, ways: ['step', 'open over night', 'look at a document'], next: 1, found: '青年团契' },
  { lists: sermon, ways: ['step', 'look at a document', 'open over night'], next: 1 },
  { lists: ['本场流程'], ways: [...oldSongs, 'send a page of the sermon'], next: 2, found: '活水的江河' },
  { lists: flows, ways: ['delete a flow that was played', 'another day'], next: 1 },
  { lists: flows, ways: ['step', 'start after an update', 'look at a document'], next: 2 },
  { lists: all, ways: ['step', 'step', 'open over night, then a reload'], next: 1 },
  { lists: all, ways: ['ten to four', 'step', 'step', 'ten past four', 'reload'], next: 3 },
  { lists: all, ways: ['to the end', 'end', 'open the windows', 'reload'], next: 1 },
  { lists: flows, ways: ['to the end', 'start', 'open the windows'], next: 1 },
  { lists: sermon, ways: ['to the end', 'start', 'open the sermon', 'correct the sermon'], next: 1 },
  { lists: all, ways: ['step', 'step', 'open over night', 'verse'], next: 1 },
]

// `found` is the opened list itself unless the row names another, because `rest` is spread after
// it.
test.each(cases.flatMap(({ lists, ...rest }) => lists.map(list => ({ list, found: list, ...rest }))))(
  '$list: $ways leads to item $next',
  async ({ list, ways: steps, next, found }) => {
    // An earlier test may have moved the clock, and `load` would carry that into this one.
    ahead = 0
    // Runs on the library before the page opens, and also sets the two documents that `run` hands
    // to the actions.
    const store = (library: LibraryHandle) => {
      deck = storeDocument(library, { slides: makePages(3) })
      youth = storeDocument(library, { deckId: 'youth', title: '青年团契', slides: makePages(3) })
      storeFlow(library, songs, { id: sunday, name: '主日崇拜' })
    }
    // Nobody looks at the page, and styles would be a sixth of the work.
    opened = await openLists(store, undefined, '')
    await lists[list]()
    // One after the other, as each way starts from what the one before has left.
    for (const step of steps) await ways[step]()
    const standing = () =>
      run(() => {
        const { operations, state } = part
        // While the controls are busy there is no target, so the result is 0 and the poll below
        // keeps asking until the expected item appears.
        const target = operations.controlsBusy() ? undefined : operations.flowTarget(1)
        // Counts from 1. When nothing comes next, `findIndex` gives -1 and the number is 0, as the
        // table expects for an empty list.
        return [state.owner.name, state.items.findIndex(({ id }) => id === target?.id) + 1]
      })
    // Polled, because several ways show a frame without waiting for what the part does with it.
    await expect.poll(standing).toEqual([found, next])
  },
)

// While the service goes on, the label must name the flow, both after a reload and after a kill.
// After a start with the service ended, the operator is asked to choose a source.
test.each([
  ['reload', '流程 · 本场流程'],
  ['kill', '流程 · 本场流程'],
  ['start', '选择待播来源'],
] as const)('after a %s the list without a name, opened in the flow manager, is called "%s"', async (way, label) => {
  opened = await openLists(library => storeFlow(library, songs))
  // Opened by its key, as the manager does it, and not just left open from the beginning.
  await opened.page.evaluate(id => part.operations.chooseFlow(id), defaultFlowKey)
  await ways.step()
  await ways[way]()
  await expect.poll(() => opened.page.textContent('#assistant-source-label')).toBe(label)
})

test('what takes the place of a deleted flow is in use, and a full disk holds no step', async () => {
  opened = await openLists(library => {
    youth = storeDocument(library, { deckId: 'youth', title: '青年团契', slides: makePages(3) })
    storeFlow(library, songs)
    storeFlow(library, songs, { id: sunday, name: '主日崇拜' })
  })
  await lists.主日崇拜()
  // The name has to be the stored one, because `deleteFlow` compares it as well as the id.
  await opened.page.evaluate(id => part.operations.deleteFlow({ id, name: '主日崇拜' }), sunday)
  await ways['another day']()
  // If the flow that took the place were not noted as in use, this document could become the open
  // list. The name checked next shows that it didn't.
  await ways['look at a document']()
  expect(await run(() => part.state.owner.name)).toBe('本场流程')

  // With the record gone, the new start has no list in use to go by.
  opened.library.commit([{ space: 'preferences', key: inUseKey, type: 'delete' }])
  await ways.start()
  await run(() => {
    // Replaced only after the start, as a reload would bring the real `save` back. It reports the
    // failure in its result and does not throw.
    window.localPreferences.save = () => ({ ok: false, error: '磁盘已满。', name: 'StorageError' })
  })
  await ways.step()
  // The song counts as played although nothing could be saved.
  expect(await run(() => [part.state.lastPlayed, document.querySelector('#assistant-status')?.textContent])).toEqual([
    '甲',
    '2/2',
  ])
})
