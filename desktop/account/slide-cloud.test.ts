/*
 * Plays whole journeys of documents through the cloud with two libraries, each behind its own
 * signed-in client of one account and one test service. A test acts through call on either side,
 * then compares the link states, the reported progress, the requests that the service has seen and
 * the records in the library. Disturbances are set with hold or misbehave before the request they
 * should meet. Since one computer handles a single action at a time, states can't be asked for
 * while its own transfer is running.
 */
import { randomBytes } from 'node:crypto'
import { expect, onTestFinished, test } from 'vitest'
import type { SlideCloudActions, SlideCloudInspection, SlideCloudLink } from '../../common/account-records.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import { media, openSignedIn, youth } from '../../testing/account-client.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { createTestLibrary } from '../../testing/library.ts'
import { createHostRequest } from '../host-request.ts'
import { createDesktopAccount } from './account-client.ts'
import { createDesktopSlideCloud } from './slide-cloud.ts'

/**
 * Other documents get their id by replacing the first 6, which leaves the form of the id valid.
 */
const deckId = '6c84fb90-12c4-41e1-840d-7b25c5ee775a'
const finish = 'POST slide-cloud/finish'
const chunk = 'PUT slide-cloud/:/:'
/**
 * Attachments travel in pieces of this size, on which the expected numbers of requests and steps
 * below depend.
 */
const chunkSize = 8 * 1024 * 1024

/** Two computers of one account; the first has a document with pictures. */
async function open() {
  const opened = await openSignedIn()
  const { service, fake, client } = opened

  // Each computer has its own library and progress list, so whatever one knows of the other has
  // come through the service.
  function createComputer(account: typeof client) {
    const { library, remove } = createTestLibrary()
    onTestFinished(remove)
    const progress: string[] = []
    const control = createDesktopSlideCloud(library, account, text => progress.push(text))
    // The control answers with unknown; the cast gives each action the type of its own result.
    const call = <Action extends keyof SlideCloudActions>(action: Action, data?: object) =>
      control(action, data) as Promise<SlideCloudActions[Action]>
    // Goes through the list action, so the states reflect what the service holds at that moment.
    const states = async () => (await call('list')).links.map(({ state }) => state)
    return { library, progress, control, call, states }
  }

  // A folder of its own keeps this sign-in apart from the first, so a test can switch the account
  // on one side alone.
  const other = createDesktopAccount(temporaryFolder(), service, fake.shell.safeStorage, createHostRequest(fake.shell))
  await other.login(media)
  return { ...opened, other, here: createComputer(client), there: createComputer(other) }
}

/**
 * Writes past the normal saving: the revision stays as it was unless the changes name one. A new
 * state therefore has to come from the content.
 */
const change = (library: LibraryHandle, id: string, changes: object) => {
  const value = { ...(library.get('presentations', id) as object), ...changes }
  library.commit([{ space: 'presentations', key: id, type: 'put', value }])
}
/**
 * The stored rows of all accounts, where the list action shows only those of the account signed
 * in.
 */
const links = (library: LibraryHandle) =>
  (library.execute({ action: 'list', space: 'slideCloudLinks' }) as { rows: { key: string; value: SlideCloudLink }[] })
    .rows

test('a document goes up with its pictures and arrives whole on the other computer', async () => {
  const { here, there, asked } = await open()
  // One byte more than a piece holds, so this picture needs two requests and the small one a
  // third.
  const long = randomBytes(chunkSize + 1)
  const pictures = [
    storeFile(here.library, long, 'image/png', 'a.png'),
    storeFile(here.library, randomBytes(9), 'image/png'),
  ]
  const slides = makePages(3, page => ({
    image: pictures[page % 2],
    groupId: 'songs',
    hiddenInShow: page === 2 || undefined,
  }))
  storeDocument(here.library, {
    deckId,
    slides,
    groups: [
      { id: 'songs', name: '诗歌' },
      { id: 'empty', name: '空' },
    ] as never,
  })
  // The pictures stand on three pages but count once each: chunkSize + 1 and 9 bytes make
  // chunkSize + 10.
  expect(await here.call('inspect', { deckId })).toEqual({
    accountId: 1,
    accountLabel: 'media@example.org',
    revision: 'first',
    title: '活水的江河',
    pages: 3,
    bytes: chunkSize + 10,
    linked: false,
  } satisfies SlideCloudInspection)
  // Looking at a document stores no link; only sending it does.
  expect(links(here.library)).toEqual([])

  const { id, version } = await here.call('upload', { deckId, expectedRevision: 'first' })
  // The steps of an upload count pieces, 2 + 1 = 3, while those of the download below count the
  // two attachments.
  expect(here.progress).toEqual([
    '正在检查文档附件…',
    ...[1, 2, 3].map(step => `正在上传附件 ${step} / 3…`),
    '正在保存云端版本…',
  ])
  const list = await there.call('list')
  expect(list.documents).toMatchObject([{ id, title: '活水的江河', pages: 3, bytes: chunkSize + 10, version: 1 }])
  expect([list.links, await here.states()]).toEqual([[], ['same']])

  const { deckId: copyId } = await there.call('download', { id, version })
  expect(there.progress).toEqual(['正在下载附件 1 / 2…', '正在下载附件 2 / 2…'])
  // The copy gets its own id and revision; everything else must equal the original.
  expect(there.library.get('presentations', copyId)).toEqual({
    ...(here.library.get('presentations', deckId) as object),
    deckId: copyId,
    revision: expect.any(String),
  })
  // The details are worked out from the pages on arrival. The group that no page uses is missing
  // from them.
  expect(there.library.get('presentations', `details:${copyId}`)).toMatchObject({
    kind: 'presentation',
    deckId: copyId,
    page: 1,
    pages: 3,
    imported: false,
    groups: [{ id: 'songs', name: '诗歌', page: 1 }],
    hiddenPages: [2],
  })
  expect(await there.states()).toEqual(['same'])

  // Everything is here already.
  const another = await there.call('download', { id, version, title: '活水的江河（新版导入）' })
  expect(there.library.get('presentations', another.deckId)).toMatchObject({ title: '活水的江河（新版导入）' })
  // The first download took three requests for pieces and reported two steps. The second adds
  // nothing to either number.
  expect([asked('GET slide-cloud/:/:').length, there.progress.length]).toEqual([3, 2])
  expect(await there.states()).toEqual(['same', 'same'])
})

test('each side knows when the other has changed, and a fork ends the conflict', async () => {
  const { here, there, service } = await open()
  storeDocument(here.library, { deckId, slides: makePages(1) })
  const first = await here.call('upload', { deckId })
  const { deckId: copyId } = await there.call('download', first)
  // The revision and the live queue are left out of the fingerprint, so the document still counts
  // as unchanged.
  change(here.library, deckId, { revision: 'second', liveQueue: [], liveQueueVersion: 1 })
  expect(await here.states()).toEqual(['same'])
  change(here.library, deckId, { speaker: '王牧师' })
  expect(await here.states()).toEqual(['local'])
  await here.call('upload', { deckId })
  // The upload renews the link here, while the link on the other side still names the version
  // before it.
  expect([await here.states(), await there.states()]).toEqual([['same'], ['remote']])
  // Now both sides have moved on from the version they shared, which makes it a conflict.
  change(there.library, copyId, { speaker: '李牧师' })
  expect(await there.states()).toEqual(['conflict'])

  const refused = { status: 409, message: '云端文档已有更新的版本。' }
  await expect(there.call('upload', { deckId: copyId })).rejects.toMatchObject(refused)
  // The second try makes no second copy, and until it is finished the document belongs to the first.
  service.misbehave(finish, 503)
  await expect(there.call('upload', { deckId: copyId, fork: true })).rejects.toMatchObject({ status: 503 })
  expect(await there.states()).toEqual(['conflict'])
  // The failed fork has left its cloud id in the link. The next try takes it up again, hence two
  // documents in the end and not three.
  const pending = links(there.library)[0]?.value.pendingFork
  const fork = await there.call('upload', { deckId: copyId, fork: true })
  expect(fork).toMatchObject({ id: pending?.cloudId, version: 1 })
  expect([(await there.call('list')).documents.length, await there.states()]).toEqual([2, ['same']])

  // This side was never linked to the fork and notices nothing; the side that made it loses its
  // counterpart.
  await here.call('delete', fork)
  expect([await here.states(), await there.states()]).toEqual([['same'], ['missing']])
})

test('a second try sends only what is missing, under the same copy', async () => {
  const { here, service, asked } = await open()
  const film = Buffer.alloc(3 * chunkSize, 'a')
  // The film is all 'a' but for one byte at the start of the third piece, so pieces one and two
  // have the same content.
  film.write('b', 2 * chunkSize)
  storeDocument(here.library, {
    deckId,
    slides: makePages(1, () => ({ image: storeFile(here.library, film, 'image/png') })),
  })
  const release = service.hold(chunk)
  const upload = here.call('upload', { deckId })
  // Only once the first piece is under way is the transfer certain to be running, so that the list
  // is refused.
  await expect.poll(() => asked(chunk).length).toBe(1)
  await expect(here.call('list')).rejects.toThrow('已有文档传输正在处理，请稍候。')
  // Set while the first piece is held, so that piece still arrives and the next request fails.
  service.misbehave(chunk, 503)
  release()
  await expect(upload).rejects.toMatchObject({ status: 503 })
  expect(await here.states()).toEqual(['local-only'])

  // The first two chunks are alike, and have arrived.
  const { id } = await here.call('upload', { deckId, fork: true })
  // Three requests in all: the piece that arrived, the one that failed, and that one again. The
  // repeated content is never sent twice, so the second try has a single step.
  expect([asked(chunk).length, here.progress.at(-2)]).toEqual([3, '正在上传附件 1 / 1…'])
  // The key joins the account's number and the document's id.
  expect(links(here.library)).toMatchObject([{ key: `1:${deckId}`, value: { cloudId: id, version: 1 } }])
})

test('a version whose answer was lost is still known here', async () => {
  const { here, service, asked } = await open()
  storeDocument(here.library, { deckId, slides: makePages(1) })
  service.misbehave(finish, 'lose-answer')
  await here.call('upload', { deckId })
  // The finishing request was sent twice within one upload, and the caller saw no failure.
  expect([asked(finish).length, await here.states()]).toEqual([2, ['same']])

  // With the network gone for longer, a separate copy is the way out.
  const other = deckId.replace('6', '7')
  storeDocument(here.library, { deckId: other, slides: makePages(1) })
  service.misbehave(finish, 'lose-answer', 2)
  // Both answers are lost this time. The service has the version but this computer doesn't know,
  // so the plain upload after it is refused with 409.
  await expect(here.call('upload', { deckId: other })).rejects.toMatchObject({ status: 0 })
  await expect(here.call('upload', { deckId: other })).rejects.toMatchObject({ status: 409 })
  await here.call('upload', { deckId: other, fork: true })
  expect(await here.states()).toEqual(['same', 'same'])
})

test('another account sees nothing of the links, and gets no document that was asked for before', async () => {
  const { here, there, client, service, asked } = await open()
  storeDocument(here.library, { deckId, slides: makePages(1) })
  const copy = await here.call('upload', { deckId })
  const release = service.hold('POST slide-cloud/restore')
  const download = here.call('download', copy)
  // The account may change only after the request has gone out, otherwise the download would
  // simply run for the new account.
  await expect.poll(() => asked('POST slide-cloud/restore').length).toBe(1)
  await client.login(youth)
  release()
  await expect(download).rejects.toMatchObject({ status: 401, message: '登录账号已切换，请重新操作。' })
  // The document and its details, and nothing from the broken-off download.
  expect(here.library.execute({ action: 'keys', space: 'presentations' })).toHaveLength(2)

  // Account 12 begins with the digit of account 1.
  await here.call('upload', { deckId })
  expect(await here.states()).toEqual(['same'])
  await client.login(media)
  // Matching the accounts by their first digit would give two links here. The document sent by the
  // other account doesn't show up in this one's cloud either.
  expect([(await here.call('list')).links.length, (await there.call('list')).documents.length]).toEqual([1, 1])
})

test('a download that arrives damaged leaves no document', async () => {
  const { here, there, service } = await open()
  const image = storeFile(here.library, randomBytes(100), 'image/png')
  storeDocument(here.library, { deckId, slides: makePages(1, () => ({ image })) })
  const copy = await here.call('upload', { deckId })
  service.misbehave('GET slide-cloud/:/:', 'longer')
  await expect(there.call('download', copy)).rejects.toThrow('下载的附件已损坏，请重试。')
  // The service has version 1 only, so asking for version 2 is refused.
  await expect(there.call('download', { ...copy, version: 2 })).rejects.toMatchObject({ status: 409 })
  // Neither a document nor its details may remain.
  expect(there.library.execute({ action: 'keys', space: 'presentations' })).toEqual([])
})

// The ids beginning with 7 and 8 belong to the PDF and the deleted document that the test stores
// below.
test.each([
  ['a file name for an id', { deckId: 'sermon.pdf' }, '本机文档编号无效。'],
  [
    'a PDF without pages',
    { deckId: deckId.replace('6', '7') },
    '请先将幻灯片保存到本机。PDF 原文件请先转换为可编辑文档。',
  ],
  ['a document that is gone', { deckId: deckId.replace('6', '8') }, '这份本机文档已删除。'],
  ['a document saved meanwhile', { deckId, expectedRevision: 'older' }, '文档已修改，请重新确认后上传。'],
])('%s is not sent', async (_, data, message) => {
  const { here, asked } = await open()
  for (const id of [deckId, deckId.replace('6', '8')]) storeDocument(here.library, { deckId: id, slides: makePages(1) })
  // The PDF has a record but no pages. The deleted document still has its pages, and only its
  // details say that it is gone.
  here.library.commit([
    { space: 'presentations', key: deckId.replace('6', '7'), type: 'put', value: { kind: 'pdf' } },
    { space: 'presentations', key: `details:${deckId.replace('6', '8')}`, type: 'put', value: { deleted: true } },
  ])
  await expect(here.call('upload', data)).rejects.toThrow(message)
  // The checks come before the first request of an upload, so the service hears nothing of a
  // refused document.
  expect(asked('POST slide-cloud/prepare')).toEqual([])
})
