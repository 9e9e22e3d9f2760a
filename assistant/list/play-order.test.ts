/*
 * Checks how a play order is built from a document and then cut into sections. Pages come from
 * slides or, without slides, from a page count; the cues of a former list are hung behind them
 * again by page key, and the position follows. The storage reader is a plain object whose `get`
 * ignores the collection name, so the document under `deck` and the stored orders share one set of
 * keys. The sections are compared as rows of positions, page counts and keys.
 */
import { expect, test } from 'vitest'
import { type Cue, type ListRecord, withCursor } from '../../common/flow-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { serviceDay } from '../../common/service-day.ts'
import type { Slide } from '../../slides/types.ts'
import { makePages } from '../../testing/documents.ts'
import { hymnCue, mediaCue, pageCue } from '../../testing/flows.ts'
import type { PageCue } from './cues.ts'
import { flowSections, pagesFromDocument, readDocumentOrder, reconcileDocumentQueue } from './play-order.ts'

/**
 * `page` lies beyond `pages` on purpose of no result: the booth's page is dropped, and each cue
 * takes its number from its place among the slides.
 */
const deck: DeckDetails = {
  kind: 'presentation',
  deckId: 'deck',
  revision: 'new',
  title: 'Sermon',
  page: 4,
  pages: 3,
}
/**
 * Must equal the prefix used by `readDocumentOrder` plus the deck id, since the fake reader finds
 * records by exact key and the new cue ids begin with it too.
 */
const orderKey = 'hanxing-assistant-document-v1:deck'

test('pages take what the document says, and nothing that the booth was doing', () => {
  // Hidden slides are dropped after numbering, so the third slide stays page 3 and does not become
  // 2. Its empty title falls back to the numbered one.
  const slides = makePages(3, page => ({ ...(page === 2 && { hiddenInShow: true }), ...(page === 3 && { title: '' }) }))
  const given = { ...deck, step: 4, showId: 'x', showPages: [3], mediaPlaying: true, mediaStartedAt: 1, frameId: 'x' }
  const pages = pagesFromDocument(given, { slides })
  expect(pages.map(({ pageKey, title }) => [pageKey, title])).toEqual([
    ['page-1', '第 1 页'],
    ['page-3', '第 3 页'],
  ])
  const { state } = pages[1]!
  // `step` is 1 although the deck was given with 4, and `hiddenPages` is worked out from the
  // slides.
  expect(JSON.parse(JSON.stringify(state))).toEqual({
    kind: 'presentation',
    deckId: 'deck',
    revision: 'new',
    title: 'Sermon',
    pages: 3,
    hiddenPages: [2],
    page: 3,
    step: 1,
  })
  // An imported page is called as in the booth.
  const heading = { kind: 'text', text: '活水的江河', y: 80, style: { size: 60 } }
  const imported = [{ ...slides[0]!, title: '', sourceMode: 'elements', elements: [heading] }] as Slide[]
  expect(pagesFromDocument(given, { slides: imported })[0]!.title).toBe('活水的江河')
  // Without slides, the count of 3 makes three empty pages, whose keys come from their numbers
  // alone.
  const pdf = pagesFromDocument({ ...deck, revision: undefined }, {})
  expect(pdf.map(({ pageKey }) => pageKey)).toEqual(['legacy:1', 'legacy:2', 'legacy:3'])
})

const key = ({ id, missingPageAnchor }: Cue) => (missingPageAnchor ? `${id}?${missingPageAnchor}` : id)

test('what stood behind a page stays with it, and comes to the end when the page is gone', () => {
  const songs = ['front', 'one', 'two', 'two-b'].map(id => hymnCue(id, id)) as [Cue, Cue, Cue, Cue]
  const old = [songs[0], pageCue(deck, 1), songs[1], pageCue(deck, 2), songs[2], songs[3], pageCue(deck, 3)]
  const only = (...pages: number[]) => pages.map(page => pageCue(deck, page)) as PageCue[]
  // Pages 3 and 1 remain, in that order. `one` follows page 1 to its new place; both cues behind
  // page 2 go to the end and remember it as their anchor.
  const without = reconcileDocumentQueue(old, only(3, 1), 'deck')
  expect(without.map(key)).toEqual(['front', 'deck-3', 'deck-1', 'one', 'two?page-2', 'two-b?page-2'])
  // The remembered anchor wins over the page that now precedes the cue, so `two` and `two-b`
  // return behind page 2 in their old order, and the anchor is removed.
  expect(reconcileDocumentQueue(without, only(2, 1), 'deck').map(key)).toEqual([
    'front',
    'deck-2',
    'two',
    'two-b',
    'deck-1',
    'one',
  ])
})

test('a new version keeps the position, and an unchanged one the whole record', async () => {
  const slides = makePages(3)
  const stored: ListRecord & { own: string } = {
    liveQueue: [pageCue(deck, 2, { id: 'old' }), hymnCue('a', 'Song')],
    liveQueueVersion: 7,
    cursor: 'old',
    cursorDay: serviceDay(),
    documentRevision: 'before',
    own: 'kept',
  }
  const read = (records: Record<string, unknown>, revision = 'new') =>
    readDocumentOrder({ get: async (_, key) => records[key] }, { ...deck, revision })
  const document = { revision: 'new', slides: slides.slice(1), groups: [{ id: 'g', name: 'Part' }] }
  // The other slide names no group and the document has no default one, so it gets the built-in
  // fallback.
  document.slides[0]!.groupId = 'g'

  const order = await read({ [orderKey]: stored, deck: document })
  // The cursor `old` is no longer an id in the list; it is found through the page key. The version
  // goes from 7 to 8.
  expect(order).toMatchObject({
    cursor: `${orderKey}:page-2`,
    liveQueueVersion: 8,
    documentRevision: 'new',
    own: 'kept',
  })
  expect(order.liveQueue.map(({ id }) => id)).toEqual([`${orderKey}:page-2`, 'a', `${orderKey}:page-3`])
  expect(order.liveQueue.map(cue => ('documentGroup' in cue ? cue.documentGroup : undefined))).toEqual([
    { id: 'g', name: 'Part' },
    undefined,
    { id: 'default', name: '默认分组' },
  ])
  // The same revision returns the stored order as it is: the version stays at 8.
  expect(await read({ [orderKey]: order, deck: document })).toEqual(order)
  await expect(read({ deck: document }, 'other')).rejects.toThrow('找不到这版幻灯片')
  await expect(read({})).rejects.toThrow('找不到这版幻灯片')
})

test('a service goes on behind the page before the one that was removed under it', async () => {
  const song = hymnCue('song', 'Song')
  const liveQueue = [pageCue(deck, 1), pageCue(deck, 2), song, pageCue(deck, 3)]
  const document = { revision: 'new', slides: makePages(3).filter((_, index) => index !== 1) }
  // With page 2 gone, `song` moves to the end as a lost cue. Staying at it would put the position
  // behind page 3, so lost cues don't count and the search goes back to page 1.
  const positions = ['deck-2', 'song', 'deck-3'].map(async cursor => {
    const stored = withCursor({ liveQueue, liveQueueVersion: 1, documentRevision: 'before' }, cursor)
    const records: Record<string, unknown> = { [orderKey]: stored, deck: document }
    return (await readDocumentOrder({ get: async (_, key) => records[key] }, { ...deck, revision: 'new' })).cursor
  })
  expect(await Promise.all(positions)).toEqual(['page-1', 'page-1', 'page-3'].map(key => `${orderKey}:${key}`))
})

test('the first play order begins as the list that an earlier version kept, also for a PDF file', async () => {
  const position = { cursor: 'a', cursorDay: serviceDay() }
  // The old page has no key, yet it must match page 1, or `Song` would not stand behind it.
  const liveQueue = [pageCue(deck, 1, { pageKey: undefined }), hymnCue('a', 'Song')]
  const old = { liveQueue, liveQueueVersion: 3, ...position }
  const records: Record<string, unknown> = {
    'hanxing-assistant-run-v2:deck': old,
    deck: { $asset: 'x', type: 'application/pdf' },
  }
  // Here the revision is undefined, just as in a missing record. Only the check that something is
  // stored keeps the empty record from being returned.
  const order = await readDocumentOrder({ get: async (_, key) => records[key] }, { ...deck, revision: undefined })
  expect(order.liveQueue.map(({ title }) => title)).toEqual(['第 1 页', 'Song', '第 2 页', '第 3 页'])
  // The version counts from the new record, not from the old list's 3.
  expect(order).toMatchObject({ liveQueueVersion: 1, ...position })
})

const sections = (list: Cue[], deckId?: string) =>
  flowSections(list, deckId).map(({ start, end, pages, title, key, documentGroup }) => [
    start,
    end,
    pages,
    title,
    key,
    documentGroup?.id,
  ])

test('the pages of the own document stand in their groups, with what was put between them', () => {
  const group = (id: string) => ({ documentGroup: { id, name: id.toUpperCase() } })
  const other = pageCue({ ...deck, deckId: 'other', title: 'Other' }, 1, group('stale'))
  const list = [
    pageCue(deck, 1, group('a')),
    other,
    pageCue(deck, 2, group('a')),
    hymnCue('s', 'Song'),
    pageCue(deck, 3, group('b')),
  ]
  // The foreign page at 1 lies inside group `a` without being counted or ending it, and its own
  // group is ignored. The song at 3 is left out, as no page of `a` follows it.
  expect(sections(list, 'deck')).toEqual([
    [0, 2, 2, 'A', 'a', 'a'],
    [3, 3, 0, 'Song', undefined, undefined],
    [4, 4, 1, 'B', 'b', 'b'],
  ])
})

test('runs of a document in a saved flow are sections of their own, each with its key', () => {
  const run = { flowDocument: { id: 'run', deckId: 'deck', title: 'Sermon' } }
  const loose = { ...deck, deckId: 'loose', title: 'Loose' }
  const list = [
    pageCue(deck, 1, run),
    mediaCue('m', 'video', 'Film', 'm', run),
    pageCue(deck, 2, run),
    pageCue(loose, 1),
    hymnCue('s', 'Song'),
    pageCue(loose, 2),
    pageCue(deck, 3, run),
    pageCue(loose, 3),
  ]
  // A copied run ends at the first cue with another run id, and has a key even with one page.
  // Loose pages reach across the song to 5 but stop at the copied page at 6; the single one at 7
  // gets no key.
  expect(sections(list)).toEqual([
    [0, 2, 2, 'Sermon', '["run",1]', undefined],
    [3, 5, 2, 'Loose', '["loose",1]', undefined],
    [6, 6, 1, 'Sermon', '["run",2]', undefined],
    [7, 7, 1, 'Loose', undefined, undefined],
  ])
})
