import { randomBytes } from 'node:crypto'
import { mkdirSync, readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { expect, test } from 'vitest'
import type { CloudFileLink, CloudFileList, FileDownload, FileLibraryProgress } from '../../common/account-records.ts'
import { openSignedIn, youth } from '../../testing/account-client.ts'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { createDesktopFileLibrary } from './file-library.ts'

const missing = '6c84fb90-12c4-11e1-840d-7b25c5ee775a'
const body = 'GET file-library/file/:'

/**
 * Opens a library whose surroundings the test can watch and steer: progress and revealed paths are
 * collected in arrays, and time moves only when `clock.ms` is changed.
 */
async function openLibrary() {
  const opened = await openSignedIn()
  const { fake, client, service } = opened
  const folder = temporaryFolder()
  const window = new fake.shell.BrowserWindow({})
  const progress: FileLibraryProgress[] = []
  const revealed: string[] = []
  const clock = { ms: 1_000_000 }
  const library = createDesktopFileLibrary({
    account: client,
    dialog: fake.shell.dialog,
    window: () => window,
    // The mark shows which texts have passed through `label`: upload failures and dialog titles
    // are expected with it, errors that reject an action without it.
    label: source => `»${source}`,
    notify: record => progress.push(record),
    revealFile: path => revealed.push(path),
    now: () => clock.ms,
  })
  // `add` and `stored` work on this first account, whoever is signed in at the time.
  const [account] = service.accounts
  /** Files of this computer, each with its name for its content. */
  const files = (...names: string[]) =>
    names.map(name => {
      // The name as content makes sizes easy to foresee: `a.png` has 5 bytes.
      writeFileSync(join(folder, name), name)
      return join(folder, name)
    })
  const call = <Answer>(action: string, id?: string) => library.control(action, id) as Promise<Answer>
  const add = (name: string, content = name) => service.files.add(account!, name, Buffer.from(content))
  return {
    ...opened,
    folder,
    progress,
    revealed,
    clock,
    library,
    files,
    call,
    add,
    stored: () => service.files.names(account!),
  }
}

const busy = '已有文件正在传输，请稍候。'

test('chosen files go up one after another, and what fails is named while the others go on', async () => {
  const { service, fake, folder, progress, files, call, stored } = await openLibrary()
  mkdirSync(join(folder, 'folder.png'))
  // The two answers are used in turn: `large.mp4` gets the one with a text, `full.mp4` the bare
  // 413, which the client words itself as a full cloud.
  service.misbehave('POST file-library/prepare', { status: 413, error: '单个文件不能超过 2 GB。' })
  service.misbehave('POST file-library/prepare', 413)
  // One is a folder and the other was never written, so neither can be read as a file.
  const others = ['folder.png', 'moved.png'].map(name => join(folder, name))
  // Seven paths are chosen, of which four fail. The Korean name is handed over in decomposed form,
  // as some file systems give it, and is expected in the store as it is written below.
  fake.dialogAnswers.push([
    ...files('large.mp4', 'full.mp4', 'a.png'),
    ...others,
    ...files('설교.pdf'.normalize('NFD'), 'empty.mp3'),
  ])
  // Emptied after `files` has filled it: a file of 0 bytes is no failure and counts among the
  // three.
  truncateSync(join(folder, 'empty.mp3'))
  expect(await call('upload')).toEqual({
    count: 3,
    failures: [
      { name: 'large.mp4', message: '»单个文件不能超过 2 GB。' },
      { name: 'full.mp4', message: '»云端空间不足，请删除不需要的云端文件后重试。' },
      { name: 'folder.png', message: '»请选择普通文件。' },
      { name: 'moved.png', message: '»无法读取这个文件，它可能已被移动、更改或锁定，请重新选择。' },
    ],
  })
  expect(stored()).toEqual(['a.png', '설교.pdf', 'empty.mp3'])
  expect(fake.dialogs).toMatchObject([{ title: '»上传文件', properties: ['openFile', 'multiSelections'] }])
  // The first records already belong to `a.png`; the two files refused before it have reported no
  // progress.
  expect(progress.slice(0, 2)).toEqual([
    { bytes: 0, total: 5, name: 'a.png', stage: 'upload' },
    { bytes: 5, total: 5, name: 'a.png', stage: 'uploaded' },
  ])

  // Without reports from the service the stages are `sending` at 0 and `saving` once all 5 bytes
  // have left, in place of `upload`.
  service.files.reportsProgress = false
  // Emptied in place, because `notify` keeps writing to this same array.
  progress.length = 0
  fake.dialogAnswers.push(files('c.png'))
  await call('upload')
  expect(progress.map(({ bytes, stage }) => `${stage} ${bytes}`)).toEqual(['sending 0', 'saving 5', 'uploaded 5'])
})

test('when the sign-in expires between two files, those that went up are still told', async () => {
  const { service, fake, files, call, arrived, tellExpired } = await openLibrary()
  fake.dialogAnswers.push(files('a.png', 'b.png', 'c.png'))
  const prepare = 'POST file-library/prepare'
  // Two holds on one route: `begin` lets the first file's request go, `goOn` the second's.
  const [begin, goOn] = [service.hold(prepare), service.hold(prepare)]
  const upload = call('upload')
  begin()
  // The second request arrives only after `a.png` is through, so the expiry falls exactly between
  // the two files.
  await arrived(prepare, 2)
  service.expire()
  goOn()
  const message = '»请先登录账号。'
  // `b.png` was already asking and `c.png` had not begun, yet both carry the same message, and the
  // finished file is still counted.
  expect(await upload).toEqual({ count: 1, failures: ['b.png', 'c.png'].map(name => ({ name, message })) })
  await expect.poll(() => tellExpired.mock.calls.length).toBe(1)
})

test('a large file goes up and comes back byte for byte, on both roads', async () => {
  const { fake, folder, call, library } = await openLibrary()
  const [source, copy] = [join(folder, 'film.mp4'), join(folder, 'copy.mp4')]
  // An odd number of bytes is no multiple of any even buffer size, so the last piece is a short
  // one. Random content would reveal pieces that are swapped or repeated.
  const film = randomBytes(5_000_001)
  writeFileSync(source, film)
  // Answers are taken in order: the list for the dialog that opens files, the single path for the
  // one that saves.
  fake.dialogAnswers.push([source], copy)
  await call('upload')
  const { id = '' } = (await call<CloudFileList>('list')).files[0] ?? {}
  await call('download', id)
  expect(readFileSync(copy).equals(film)).toBe(true)
  const { url } = await call<CloudFileLink>('import', id)
  const imported = await (await library.serve(basename(url))).arrayBuffer()
  expect(Buffer.from(imported).equals(film)).toBe(true)
})

test.each([
  { what: 'refused in the middle', how: 'refuse-upload', message: '»云端空间已满。' },
  { what: 'stored without an answer', how: 'lose-answer', message: '»文件传输中断，请重试。' },
  { what: 'swallowed by a page from elsewhere', how: 'text', message: '»文件传输中断，请重试。' },
] as const)('an upload that is $what is named, and nothing of it stays', async ({ how, message }) => {
  const { service, fake, files, call, stored } = await openLibrary()
  service.misbehave('PUT file-library/file/:', how)
  fake.dialogAnswers.push(files('a.png'))
  expect(await call('upload')).toEqual({ count: 0, failures: [{ name: 'a.png', message }] })
  // In the row without an answer the service has received the whole file, so an empty store means
  // that the client has had it removed again.
  expect(stored()).toEqual([])
})

test('a file that shrinks on its way fails, and its place is given back', async () => {
  const { service, fake, files, call, stored, arrived } = await openLibrary()
  const release = service.hold('POST file-library/prepare')
  const [path = ''] = files('notes.pdf')
  fake.dialogAnswers.push(path)
  const upload = call('upload')
  await arrived('POST file-library/prepare')
  // The file had 9 bytes when the upload began and has 3 when the service answers, so the body
  // falls short of what was planned.
  truncateSync(path, 3)
  release()
  expect(await upload).toEqual({ count: 0, failures: [{ name: 'notes.pdf', message: '»文件传输未完成。' }] })
  expect(stored()).toEqual([])
})

test('a cancelled upload takes back its own file, keeps the one before and leaves the one after', async () => {
  const { service, fake, files, call, stored, arrived } = await openLibrary()
  const upload = 'PUT file-library/file/:'
  const releaseFirst = service.hold(upload)
  fake.dialogAnswers.push(files('1.png', '2.png', '3.png'))
  const uploads = call('upload')
  await arrived(upload)
  // The second hold must be in place before the first is released, or `2.png` could be through
  // before the cancellation. Its release is not kept, since the cancellation has to end the
  // request by itself.
  service.hold(upload)
  releaseFirst()
  // The number counts all arrivals so far: the second is that of `2.png`.
  await arrived(upload, 2)
  await call('cancel-transfer')
  expect(await uploads).toEqual({ count: 1, failures: [], canceled: true })
  expect(stored()).toEqual(['1.png'])
  // Cancelling while nothing runs must leave no trace: the next upload is not reported as
  // cancelled. With no answer queued, its dialog counts as nothing chosen.
  await call('cancel-transfer')
  expect(await call('upload')).toEqual({ count: 0, failures: [] })
})

test('one transfer runs at a time, from before its dialog opens until it has ended', async () => {
  const { service, fake, call, add, library, arrived } = await openLibrary()
  const { id } = add('a.png')
  // A pending promise as the answer keeps the dialog open until `resolve`.
  const { promise, resolve } = Promise.withResolvers<null>()
  fake.dialogAnswers.push(promise)
  const upload = call('upload')
  await expect.poll(() => fake.dialogs.length).toBe(1)
  await expect(call('download', id)).rejects.toThrow(busy)
  // A link can be made while a transfer is running, but not served; the attempt answers 404 and
  // uses the link up.
  const { url } = await call<CloudFileLink>('import', id)
  expect((await library.serve(basename(url))).status).toBe(404)
  resolve(null)
  await upload

  const next = await call<CloudFileLink>('import', id)
  const release = service.hold(body)
  const served = library.serve(basename(next.url))
  await arrived(body)
  await expect(call('upload')).rejects.toThrow(busy)
  // Still one: the second upload was refused before it could open a dialog.
  expect(fake.dialogs).toHaveLength(1)
  release()
  expect(await (await served).text()).toBe('a.png')
  // The place becomes free shortly after the body has been read, not necessarily at once. Each
  // busy refusal turns into a text that does not match, so the poll tries again.
  await expect.poll(() => call('upload').catch(() => busy)).toEqual({ count: 0, failures: [] })
  // The link of the refused request is spent, too.
  expect((await library.serve(basename(url))).status).toBe(404)
})

test('a download is saved whole under a harmless name, and shown in its folder until something has changed', async () => {
  const { fake, folder, progress, revealed, call, add, client } = await openLibrary()
  // In the suggested name `/`, `:`, `?` and `\` each become `_`, while the dots stay:
  // `.._a_b__c.mp4`.
  const { id } = add('../a:b?\\c.mp4', 'film')
  const path = join(folder, 'film.mp4')
  writeFileSync(path, 'an older one')
  // Two downloads are saved over the same path, and the third dialog is closed without a choice.
  fake.dialogAnswers.push(path, path, null)
  const first = await call<FileDownload>('download', id)
  expect(first).toEqual({ saved: true, revealId: expect.any(String) })
  expect(fake.dialogs).toEqual([{ title: '»下载到本机', defaultPath: '.._a_b__c.mp4' }])
  // The older content is replaced, and no unfinished file is left beside it.
  expect([readFileSync(path, 'utf8'), readdirSync(folder)]).toEqual(['film', ['film.mp4']])
  expect(progress.at(-1)).toMatchObject({ bytes: 4, total: 4, stage: 'download' })
  await call('reveal-download', first.revealId)
  expect(revealed).toEqual([path])

  const second = await call<FileDownload>('download', id)
  const reveal = ({ revealId }: FileDownload) => expect(call('reveal-download', revealId)).rejects
  // A newer download makes the earlier `revealId` useless, even though both were saved to the same
  // path.
  await reveal(first).toThrow('无法定位已下载的文件。')
  await client.login(youth)
  await reveal(second).toMatchObject({ message: '登录账号已切换，请重新操作。', status: 401 })
  await client.login({ identifier: 'media', password: 'Sunday-morning' })
  expect(await call('download', id)).toEqual({ saved: false })
  // Neither the return of the first account nor a download that saved nothing brings the old id
  // back.
  await reveal(second).toThrow('无法定位已下载的文件。')
  expect(revealed).toHaveLength(1)

  // The folder in this path does not exist, so writing fails after the dialog has been answered.
  fake.dialogAnswers.push(join(folder, 'pulled-out stick/film.mp4'))
  await expect(call('download', id)).rejects.toThrow('无法写入所选位置，请重新选择。')
})

test.each([
  { how: 'cut', message: '文件传输中断，请重试。', status: 0 },
  { how: 'longer', message: '云端文件大小发生变化，请刷新后重试。' },
  { how: 503, message: '文件传输失败，请重试。', status: 503 },
] as const)('a download that fails ($how) leaves the older file as it was', async ({ how, ...failure }) => {
  const { service, fake, folder, call, add } = await openLibrary()
  const { id } = add('a.mp4', 'film'.repeat(100_000))
  const path = join(folder, 'a.mp4')
  writeFileSync(path, 'an older one')
  service.misbehave(body, how)
  fake.dialogAnswers.push(path)
  // Only what the row names is compared; the row with the longer body leaves the status open.
  await expect(call('download', id)).rejects.toMatchObject(failure)
  // The older file still has its content and is alone in the folder, so a partial download was
  // neither moved over it nor left behind.
  expect([readFileSync(path, 'utf8'), readdirSync(folder)]).toEqual(['an older one', ['a.mp4']])
})

test('a download ends with a cancellation, and with the sign-in that began it', async () => {
  const { service, fake, folder, call, add, client, arrived } = await openLibrary()
  const { id } = add('a.mp4')
  // `times` counts the requests since the test began, so the second start has to wait for 2.
  const start = async (times: number) => {
    const release = service.hold(body)
    fake.dialogAnswers.push(join(folder, 'a.mp4'))
    const download = call('download', id)
    await arrived(body, times)
    return { download, release }
  }
  const first = await start(1)
  // The first request is never released: the cancellation must end the download without help from
  // the service.
  await call('cancel-transfer')
  expect(await first.download).toEqual({ saved: false, canceled: true })
  const second = await start(2)
  // Signing in comes before the release, so the old token's answer arrives when another account is
  // current.
  await client.login(youth)
  second.release()
  await expect(second.download).rejects.toMatchObject({ message: '登录账号已切换，请重新操作。', status: 401 })
  expect(readdirSync(folder)).toEqual([])
})

test('an import link gives its file once, within a minute, and there are sixteen at most', async () => {
  const { clock, call, add, library } = await openLibrary()
  const { id } = add('a.png')
  const create = async () => basename((await call<CloudFileLink>('import', id)).url)
  const serve = async (token: string) => (await library.serve(token)).status
  const token = await create()
  const answer = await library.serve(token)
  expect(Object.fromEntries(answer.headers)).toMatchObject({ 'content-length': '5', 'cache-control': 'no-store' })
  expect(await answer.text()).toBe('a.png')
  expect(await serve(token)).toBe(404)

  const old = await create()
  // One millisecond short of a minute, so the old link still holds its place. The link served
  // above is spent and takes none.
  clock.ms += 59_999
  // Fifteen more besides the old one make sixteen, and the next is refused.
  for (let link = 1; link < 16; link++) await create()
  await expect(create()).rejects.toThrow('资料库繁忙，请稍后重试。')
  // The old link is now 60,000 ms old: it is no longer served, and its place can be given to a new
  // one.
  clock.ms += 1
  expect(await serve(old)).toBe(404)
  await create()
})

test('a page that goes away in the middle of an import makes room for the next transfer', async () => {
  const { call, add, library } = await openLibrary()
  // Four million bytes, so that the transfer is still running when the page has the answer but has
  // not read it.
  const { id } = add('a.mp4', 'film'.repeat(1_000_000))
  const { url } = await call<CloudFileLink>('import', id)
  const { body } = await library.serve(basename(url))
  await expect(call('upload')).rejects.toThrow(busy)
  // Cancelling the body is how a page that has gone away shows itself here; the place must become
  // free without the rest being read.
  await body?.cancel()
  await expect.poll(() => call('upload').catch(() => busy)).toEqual({ count: 0, failures: [] })
})

test('what is asked wrongly is refused before anything is done', async () => {
  const { call, client, add, stored } = await openLibrary()
  const { id } = add('a.png')
  await expect(call('anything', id)).rejects.toThrow('无效的资料库操作。')
  // `anything` appears here again: with a malformed id the complaint is about the id, so that is
  // looked at before the action.
  for (const action of ['anything', 'delete', 'import']) {
    await expect(call(action, '../me')).rejects.toThrow('无效的文件编号。')
  }
  // This id is well formed but belongs to no file, so the refusal differs from that of a malformed
  // one.
  await expect(call('download', missing)).rejects.toThrow('找不到此云端文件，请刷新后重试。')
  await call('delete', id)
  expect(stored()).toEqual([])
  await client.logout()
  await expect(call('list')).rejects.toMatchObject({ message: '请先登录账号。', status: 401 })
})
