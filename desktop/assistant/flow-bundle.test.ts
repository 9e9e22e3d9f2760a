/*
 * Takes service flows out of one test library and into another, or back into the same one, and
 * checks what arrives. Most tests store a flow, let inspectFlow make its manifest and hand that to
 * importFlow. Those about the file itself also go through writeBundle and readBundle, with a path
 * that is new for each test. Some imports start from a manifest written by hand, to show what
 * happens to fields that are not there. The stored records are then read back from the library,
 * since importFlow itself returns little more than the new flow's id and name.
 */
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type Cue, type CueOf, defaultFlowKey, flowIndexKey, savedFlowPrefix } from '../../common/flow-records.ts'
import { messages } from '../../common/i18n-messages.ts'
import type { AssetReference, LibraryHandle } from '../../common/storage-types.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { countdownCue, hymnCue, mediaCue, pageCue, storeFlow } from '../../testing/flows.ts'
import { createTestLibrary } from '../../testing/library.ts'
import { createNativeText } from '../native-text.ts'
import { importFlow, inspectFlow, readBundle, writeBundle } from './flow-bundle.ts'

type Page = CueOf<'presentation'>
type Film = CueOf<'audio' | 'video'>
type Timer = CueOf<'countdown'>

/**
 * Given as the last argument, this gives English names. Without it the tests expect Chinese ones.
 */
const english = createNativeText(messages, () => 'en')
const filmBytes = Buffer.alloc(3_000_000, 'film')

let path = ''
beforeEach(() => {
  path = join(temporaryFolder(), '主日.lgflow')
})

/**
 * Must be called while a test runs, as the library is removed when that test finishes. A test may
 * open two, which then stand for two computers.
 */
function openLibrary(): LibraryHandle {
  const { library, remove } = createTestLibrary()
  onTestFinished(remove)
  return library
}

const put = (library: LibraryHandle, space: 'mediaFiles' | 'presentations', key: string, value: unknown) =>
  library.commit([{ space, key, type: 'put', value }])

/**
 * The text is both the content and the stem of the file name, so different texts make different
 * attachments.
 */
const store = (library: LibraryHandle, text: string, type: string) =>
  storeFile(library, Buffer.from(text), type, `${text}.bin`) as unknown as AssetReference

/** Two pages of a document with an inserted film between them, a film once more, a quick page and two countdowns. */
function storeService(library: LibraryHandle): Cue[] {
  const backgroundImage = store(library, 'photo', 'image/jpeg') as unknown as Blob
  // Three pages are stored although the flow shows just the third and the first: the document must
  // travel with all of them.
  const deck = storeDocument(library, { slides: makePages(3, () => ({ backgroundImage })) })
  put(library, 'mediaFiles', 'film', storeFile(library, filmBytes, 'video/mp4', 'film.mp4'))
  put(library, 'mediaFiles', 'picture', store(library, 'picture', 'image/png'))
  const flowDocument = { id: 'group', deckId: deck.deckId, title: deck.title }
  const picture = { kind: 'quick-page', title: '欢迎', state: { title: '欢迎', text: '', imageId: 'picture' } } as const
  const timer = countdownCue('timer', '会前', 300)
  const wallpaper = store(library, 'wallpaper', 'image/png')
  // endAt and runId are the marks of a countdown that has been started. The import must not bring
  // the end time along.
  const task = { ...timer.task, background: 'file', wallpaper, endAt: 5, runId: 'run' }
  // The order is mixed on purpose of the checks below: page 3 comes before page 1, the first film
  // stands inside the document's group, and both films use one file under two titles. The two
  // countdowns share one task, but have ids of their own.
  const cues: Cue[] = [
    pageCue(deck, 3, { flowDocument }),
    mediaCue('first', 'video', '见证', 'film', { flowDocument, temporary: true }),
    pageCue(deck, 1, { flowDocument }),
    mediaCue('second', 'video', '见证（重播）', 'film'),
    { ...picture, id: 'picture' },
    { ...timer, task },
    { ...timer, id: 'again', task },
  ]
  storeFlow(library, cues, { id: `${savedFlowPrefix}sunday`, name: '主日' })
  return cues
}

/**
 * Leaves a complete bundle at the path and returns the library it came from. The flow must have no
 * issues, or the tests that build on it would say little.
 */
async function exportService(): Promise<LibraryHandle> {
  const library = openLibrary()
  storeService(library)
  const { issues, manifest } = inspectFlow(library, `${savedFlowPrefix}sunday`)
  expect(issues).toEqual([])
  await writeBundle(path, library, manifest)
  return library
}

const listOf = (library: LibraryHandle, id: string) =>
  (library.get('preferences', id) as { liveQueue: Cue[] }).liveQueue

test('a service travels whole, and becomes a new flow on the other computer', async () => {
  await exportService()
  // An empty library, so whatever is found in it below came out of the file.
  const other = openLibrary()
  // Reading puts the attachments into the library, and the import then makes the records that
  // refer to them. Hence both get the same library.
  const { id, name, count } = importFlow(other, await readBundle(path, other))
  expect([name, count]).toEqual(['主日', 7])
  // The new flow is added to the list, but the default flow stays the active one.
  expect(other.get('preferences', flowIndexKey)).toEqual({
    flows: [
      { id: defaultFlowKey, name: '本场流程' },
      { id, name },
    ],
    activeId: defaultFlowKey,
  })

  const cues = listOf(other, id)
  // The names follow the order of the cues in storeService.
  const [last, film, first, again, page, timer, timerAgain] = cues as [
    Page,
    Film,
    Page,
    Film,
    CueOf<'quick-page'>,
    Timer,
    Timer,
  ]
  expect(cues.map(cue => cue.title)).toEqual(['第 3 页', '见证', '第 1 页', '见证（重播）', '欢迎', '会前', '会前'])
  expect(new Set(cues.map(cue => cue.id)).size).toBe(7)
  expect([film.temporary, again.temporary]).toEqual([true, false])

  const { deckId, revision } = last.state
  // Page keys and numbers survive the journey, while the document gets a new id. The cues must
  // carry that id and the revision of the stored document, or they would point to nothing here.
  expect([last.pageKey, last.state.page, first.pageKey, first.state.page]).toEqual(['page-3', 3, 'page-1', 1])
  expect(first.state).toMatchObject({ deckId, revision })
  expect(deckId).not.toBe('deck')
  expect(other.get('presentations', deckId)).toMatchObject({ deckId, revision, slides: [{}, {}, {}] })
  expect(other.get('presentations', `details:${deckId}`)).toMatchObject({ deckId, revision, page: 1, pages: 3 })
  expect(last.flowDocument).toMatchObject({ deckId, title: '活水的江河' })
  // The two pages and the film between them still form one group, under a new id.
  expect([film.flowDocument, first.flowDocument]).toEqual([last.flowDocument, last.flowDocument])
  expect(last.flowDocument?.id).not.toBe('group')

  // Two cues of one film lead to one media file.
  expect(again.mediaId).toBe(film.mediaId)
  const { $asset } = other.get('mediaFiles', film.mediaId) as AssetReference
  expect(Buffer.compare(other.readAsset($asset)!, filmBytes)).toBe(0)
  // The list gets one item for the two cues. It bears the title of the second, as the first is
  // temporary.
  expect(other.get('mediaLists', 'default-video')).toMatchObject({
    items: [{ id: film.mediaId, title: '见证（重播）' }],
  })
  expect(other.get('mediaFiles', page.state.imageId!)).toMatchObject({ type: 'image/png' })

  // Both cues still share one task, which is also stored as a countdown under its new id.
  expect(timerAgain.task).toEqual(timer.task)
  expect(other.get('countdowns', `task:${timer.task.id}`)).toEqual(timer.task)
  expect(timer.task).not.toHaveProperty('endAt')
  expect(timer.duration).toBe(300)
})

test('a second import makes a second flow, and no second film', async () => {
  const library = await exportService()
  const storeAsset = vi.spyOn(library, 'storeAsset')
  const manifest = await readBundle(path, library)
  // The library already holds every attachment of its own bundle, so reading it back stores none
  // again.
  expect(storeAsset).not.toHaveBeenCalled()
  expect([importFlow(library, manifest).name, importFlow(library, manifest).name]).toEqual([
    '主日（导入 1）',
    '主日（导入 2）',
  ])
  // The number starts again at 1, because no flow has the English form of the name yet.
  expect(importFlow(library, manifest, english).name).toBe('主日 (imported 1)')
  // The pattern demands exactly one item, so three imports have still listed the film once.
  expect(library.get('mediaLists', 'default-video')).toMatchObject({ items: [{}] })
})

test('all films that come with a service stand in the media room, none of them under the name of another', () => {
  const library = openLibrary()
  const films = ['见证', '宣教', '家事报告']
  // The title is also the key and the content, which makes three different films.
  for (const title of films) put(library, 'mediaFiles', title, store(library, title, 'video/mp4'))
  storeFlow(
    library,
    films.map(title => mediaCue(title, 'video', title)),
  )
  const { manifest } = inspectFlow(library, defaultFlowKey)
  // Replaces the media list by the given items, imports the same manifest once more, and returns
  // the media id of the first cue followed by all titles in the list.
  const listed = (...items: object[]) => {
    library.commit([{ space: 'mediaLists', key: 'default-video', type: 'put', value: { type: 'video', items } }])
    const [first] = listOf(library, importFlow(library, manifest).id) as [Film]
    const list = library.get('mediaLists', 'default-video') as { items: { title: string }[] }
    return [first.mediaId, ...list.items.map(({ title }) => title)]
  }
  expect(listed()).toEqual([expect.stringMatching(/^flow-video:/), ...films])
  // At home they are there already, and another film is called like one of them.
  const home = [
    { id: '见证', title: '见证' },
    { id: 'other', title: '宣教', contentHash: 'other' },
  ]
  // The film at home called 见证 has the same content, so the import keeps that name. The 宣教 at home
  // has another content hash, so the imported one becomes 宣教（2）. The third name is free.
  const imported = ['见证', '宣教（2）', '家事报告']
  expect(listed(...home)).toEqual([expect.stringMatching(/^flow-video:/), '见证', '宣教', ...imported])
})

test('a long name is cut, but not through a character', () => {
  const library = openLibrary()
  const cues = [
    { kind: 'countdown', title: 'a', temporary: false, task: { title: 'a', timing: 'duration', seconds: 1 } },
  ]
  const create = (title: string) => ({ format: 'languang-flow-v1', title, cues, decks: [], media: [], assets: [] })
  // The limit is 72 UTF-16 units. The emoji takes units 72 and 73, so a plain cut would keep half
  // of it; the name ends after 71 letters instead. The 80 letters below are cut to the full 72.
  expect(importFlow(library, create(`${'a'.repeat(71)}😀!`)).name).toBe('a'.repeat(71))
  expect(importFlow(library, create('b'.repeat(80))).name).toBe('b'.repeat(72))
})

test('a document that is kept as PDF travels as its file', async () => {
  const library = openLibrary()
  const deck = storeDocument(library, { slides: makePages(1) }, { revision: undefined, pages: 4 })
  // Takes the place of the pages stored above, so that the document is now a file. Its details say
  // 4 pages, which makes page 4 a valid cue.
  put(library, 'presentations', 'deck', store(library, 'pdf', 'application/pdf'))
  storeFlow(library, [pageCue(deck, 4)])
  const { issues, manifest } = inspectFlow(library, defaultFlowKey)
  expect([issues, manifest.decks[0]?.key]).toEqual([[], 'deck:pdf'])
  const [cue] = listOf(library, importFlow(library, manifest).id) as [Page]
  // A PDF has neither page keys nor a revision, so the page number alone must lead to the page.
  expect([cue.pageKey, cue.state.revision, cue.state.page]).toEqual([undefined, undefined, 4])
  expect(library.get('presentations', cue.state.deckId)).toMatchObject({ type: 'application/pdf' })
})

test('a document that comes with its pages alone has the name of its details, and whatever comes without a text an empty one', () => {
  const library = openLibrary()
  const cues = [
    { kind: 'presentation', title: '第二页', temporary: false, deck: 'own', page: 2 },
    { kind: 'countdown', title: '散会', temporary: false, task: { title: '散会', timing: 'duration', seconds: 90 } },
  ]
  // The document has no title, and its pages lack most of their texts. The title must come from
  // the details, and the missing texts must become empty strings.
  const decks = [{ key: 'own', details: { title: '讲道', pages: 2 }, document: { slides: [{}, { body: '正文' }] } }]
  const manifest = { format: 'languang-flow-v1', title: '主日', cues, decks, media: [], assets: [] }
  const [{ state }, { task }] = listOf(library, importFlow(library, manifest).id) as [Page, Timer]
  expect(task).toMatchObject({ title: '散会', text: '', finish: '' })
  expect(state).toMatchObject({ title: '讲道', page: 2, pages: 2 })
  const empty = { title: '', body: '', theme: '', layout: '' }
  const document = { title: '讲道', slides: [empty, { ...empty, body: '正文' }] }
  expect(library.get('presentations', state.deckId)).toMatchObject(document)
})

test('a page that went to the screens without a document becomes none of the library', () => {
  const library = openLibrary()
  storeFlow(library, [pageCue(storeDocument(library, { slides: makePages(1) }, { quickUse: true }), 1)])
  const [cue] = listOf(library, importFlow(library, inspectFlow(library, defaultFlowKey).manifest).id) as [Page]
  // The mark must survive on both the cue and the details of the stored document.
  expect(cue.state.quickUse).toBe(true)
  expect(library.get('presentations', `details:${cue.state.deckId}`)).toMatchObject({ quickUse: true })
})

test('every problem of a flow is named by its item', () => {
  const library = openLibrary()
  const deck = storeDocument(library, { slides: makePages(2) })
  const wallpaper = store(library, 'wallpaper', 'image/png')
  const timer = countdownCue('timer', '会前', 300)
  // Seven items, of which the first is sound. The others have an outdated revision, a page 3 in a
  // document of two, a document that is not there, a hymn, a film without a file or title, and a
  // wallpaper that the library below denies having.
  storeFlow(library, [
    pageCue(deck, 1),
    pageCue({ ...deck, revision: 'older' }, 1, { title: '旧页', id: 'old' }),
    pageCue(deck, 3),
    pageCue({ ...deck, deckId: 'gone' }, 1, { title: '丢失' }),
    hymnCue('song', '晨光颂'),
    mediaCue('film', 'video', ''),
    { ...timer, task: { ...timer.task, background: 'file', wallpaper } },
  ])
  // The library itself never lets go of a file that is referred to.
  const { issues, issueItems, count } = inspectFlow({ ...library, assetSize: () => undefined }, defaultFlowKey)
  expect(count).toBe(7)
  expect(issues).toEqual([
    '旧页：文档版本已更新。',
    '第 3 页：文档页面已移除。',
    '丢失：找不到流程引用的文档。',
    '晨光颂：此项目不能在当前版本离线备播。',
    '未命名项目：找不到本机素材。',
    '会前：找不到本机文件。',
  ])
  // The ids stand in the order of the issues, so each message can be led back to its item.
  expect(issueItems).toEqual(['old', 'deck-3', 'gone-1', 'song', 'film', 'timer'])

  // An empty flow is an issue in itself, though no item can be named for it. A key that belongs to
  // no flow throws instead.
  storeFlow(library, [])
  const unnamed = { title: 'This service', issues: ['本场还没有待播项目。'], count: 0 }
  expect(inspectFlow(library, defaultFlowKey, english)).toMatchObject(unnamed)
  expect(() => inspectFlow(library, 'hanxing-assistant-flows-v1')).toThrow('无效的本场流程。')
})

test('a failed export leaves the former bundle, and nothing beside it', async () => {
  const library = await exportService()
  const before = readFileSync(path)
  const { manifest } = inspectFlow(library, `${savedFlowPrefix}sunday`)
  // The last attachment cannot be read, so the export fails after the others have had their turn.
  const read = async (id: string) => (id === manifest.assets.at(-1)!.hash ? undefined : library.assets.read(id))
  const failing = { ...library, assets: { ...library.assets, read } }
  await expect(writeBundle(path, failing, manifest)).rejects.toThrow('本机素材已更改，请重新检查。')
  expect(readFileSync(path).equals(before)).toBe(true)
  // The folder holds the former bundle alone: no half-written file remains.
  expect(readdirSync(join(path, '..'))).toEqual(['主日.lgflow'])
})

// Each case changes a sound bundle and names the message it must meet. The manifest begins at byte
// 12, so the second case keeps just what stands before it, and the fifth overwrites its first 8
// bytes without changing the length. The last case alters a single byte at the very end, which the
// check of the attachments must notice.
test.each([
  ['another file', () => Buffer.alloc(100), '请选择岚光投影的整场备播包。'],
  ['12 bytes', (whole: Buffer) => whole.subarray(0, 12), '备播包超过本机导入限制。'],
  ['a byte less', (whole: Buffer) => whole.subarray(0, -1), '备播包不完整。'],
  ['a byte more', (whole: Buffer) => Buffer.concat([whole, Buffer.alloc(1)]), '备播包不完整。'],
  ['a broken manifest', (whole: Buffer) => whole.fill('{', 12, 20), '整场备播包的清单无效。'],
  ['a changed film', (whole: Buffer) => whole.fill('x', whole.length - 1), '备播包中有文件损坏。'],
])('%s is refused, and no record comes of it', async (_, change, message) => {
  await exportService()
  writeFileSync(path, change(readFileSync(path)))
  const other = openLibrary()
  await expect(readBundle(path, other)).rejects.toThrow(message)
  // Without a flow index, no flow has been added to the other library. The refused file itself is
  // left where it lies.
  expect(other.get('preferences', flowIndexKey)).toBeUndefined()
  expect(existsSync(path)).toBe(true)
})
