/*
 * Drives the library's request handler the way a page does: send builds a request, passes it to
 * handle and returns status, headers and parsed body. Other tests call execute, which takes the
 * same actions without a request around them. Each test gets its own library from
 * createTestLibrary, and console.error is replaced by a spy, because refused requests are reported
 * there. Where timing matters, tests hold a lock on the file through a second connection or watch
 * the process for new threads.
 */
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { binaryLimit, type LibraryHandle, type StorageSpace } from '../common/storage-types.ts'
import { createTestLibrary, type TestLibrary } from '../testing/library.ts'
import { createStorage } from './storage-host.ts'

let owner: TestLibrary
let library: LibraryHandle

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  owner = createTestLibrary()
  library = owner.library
})

afterEach(() => {
  owner.remove()
  vi.restoreAllMocks()
})

/**
 * A request as a test describes it. The length is what the header claims, whatever the body really
 * holds.
 */
interface Sent {
  path?: string
  method?: string
  type?: string
  length?: number
  body?: unknown
}

async function send({ path = '/storage', method = 'POST', type = 'application/json', length, body }: Sent) {
  const headers = new Headers({ 'Content-Type': type })
  if (length) headers.set('Content-Length', String(length))
  // Strings and streams go out as they are, other values as JSON. A null body is therefore sent as
  // the text "null", while undefined means no body, as GET requires.
  const isRaw = body === undefined || typeof body === 'string' || body instanceof ReadableStream
  // Request accepts a stream as its body only with duplex set to half.
  const init = { method, headers, body: isRaw ? body : JSON.stringify(body), duplex: 'half' }
  const answer = await library.handle(new Request(`hanxing://app${path}`, init as RequestInit))
  // An attachment or an empty answer is not JSON. Its body becomes undefined instead of failing
  // the test.
  return { status: answer.status, headers: answer.headers, body: await answer.json().catch(() => undefined) }
}

function put(space: StorageSpace, key: string, value: unknown): void {
  library.commit([{ space, key, type: 'put', value }])
}

/**
 * A body without a declared length, in pieces of 1 MiB. It breaks off with an error once more than
 * twice the limit is asked for, so the handler has to stop reading soon after the limit: at 24 MiB
 * the 49th piece fails.
 */
const large = (bytes: number) => {
  let sent = 0
  return new ReadableStream({
    pull(controller) {
      sent += 1 << 20
      if (sent > bytes * 2) controller.error(new Error('read on after the limit'))
      else controller.enqueue(new Uint8Array(1 << 20))
    },
  })
}
const asset = { path: '/storage/asset', type: 'application/octet-stream' }
/**
 * Valid as it stands, like the setting below. The cases replace single fields to reach one refusal
 * at a time.
 */
const page = { action: 'presentation-page', space: 'presentations', key: 'a', revision: 'r', page: 1 }
const setting = { action: 'preference', space: 'preferences', key: 'hanxing-a', value: 'x' }

// Size is refused in two ways: by the declared length, here one byte above 24 MiB with a tiny
// body, and by counting what a stream delivers. Attachments have a limit of their own. The content
// type must match exactly, so even a charset behind it is refused.
test.each<[number, string, Sent]>([
  [403, '无效的资料请求。', { type: 'application/json; charset=utf-8', body: { action: 'status' } }],
  [403, '无效的资料请求。', { method: 'GET' }],
  [403, '无效的资料请求。', { path: '/storage/more', body: { action: 'status' } }],
  [413, '资料超过单次保存大小限制。', { length: 24 * 1024 * 1024 + 1, body: '{}' }],
  [413, '资料超过单次保存大小限制。', { body: large(24 * 1024 * 1024) }],
  [413, '资料超过单次保存大小限制。', { ...asset, body: large(binaryLimit) }],
  [403, '无效的附件上传。', { ...asset, type: 'image/png', body: 'x' }],
  [403, '无效的附件上传。', { ...asset, method: 'PUT', body: 'x' }],
  [400, '无效的附件。', { ...asset, method: 'GET', path: `/storage/asset?id=${'A'.repeat(64)}` }],
  [404, '找不到附件，请从备份恢复。', { ...asset, method: 'GET', path: `/storage/asset?id=${'a'.repeat(64)}` }],
  [400, '无效的资料位置。', { body: null }],
  [400, '无效的资料位置。', { body: { action: 'presentation-page', space: 'songs' } }],
  [400, '无效的资料位置。', { body: { action: 'get', space: 'reminders' } }],
  [400, '未知的资料操作。', { body: { action: 'drop', space: 'reminders' } }],
  [400, '无效的迁移标记。', { body: { action: 'import', operations: [] } }],
  [400, '无效的设置。', { body: { ...setting, value: 1 } }],
  [400, '无效的设置。', { body: { ...setting, key: 'other' } }],
  [400, '无效的设置。', { body: { ...setting, space: 'reminders' } }],
  [400, '无效的幻灯片文档。', { body: { ...page, action: 'presentation-outline', space: 'reminders' } }],
  [400, '无效的幻灯片页面。', { body: { ...page, page: 0 } }],
  [400, '无效的幻灯片页面。', { body: { ...page, page: 1.5 } }],
  [400, '无效的幻灯片页面。', { body: { ...page, revision: '' } }],
])('answers %i %s', async (status, error, request) => {
  expect(await send(request)).toMatchObject({ status, body: { error, name: 'StorageError' } })
  // A refusal is also reported on the console with the message that the page gets.
  expect(console.error).toHaveBeenCalledWith('资料库请求失败', error)
})

test('answers a body that is not JSON with the name of the failure', async () => {
  // A failure without a status of its own is answered with 500 and keeps its name.
  expect(await send({ body: '{' })).toMatchObject({ status: 500, body: { name: 'SyntaxError' } })
})

test('an attachment comes back as it was sent, and is stored once', async () => {
  const first = await send({ ...asset, body: '内容' })
  // The same bytes have the same hash, so the second upload gets the same answer as the first.
  expect(await send({ ...asset, body: '内容' })).toEqual(first)
  const answer = await library.handle(new Request(`hanxing://app/storage/asset?id=${first.body.id}`))
  expect(await answer.text()).toBe('内容')
  expect(Object.fromEntries(answer.headers)).toEqual({
    'cache-control': 'no-store',
    'content-type': 'application/octet-stream',
    // Else foreign markup could run it as a script.
    'x-content-type-options': 'nosniff',
  })
})

test('a film travels in one piece, beside its hashes', async () => {
  const film = Buffer.alloc(3_000_000, 'film')
  const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex')
  const { body } = await send({ ...asset, body: new Blob([film]).stream() })
  expect(body.id).toBe(sha256(film))
  const answer = await library.handle(new Request(`hanxing://app/storage/asset?id=${body.id}`))
  expect(film.equals(await answer.bytes())).toBe(true)
  // Cut at 2,000,000 bytes, the 3,000,000 bytes of the film give two parts, the last one shorter.
  // The hash of the whole is the id of the attachment.
  expect(await library.assets.digests(body.id, 2_000_000)).toEqual({
    size: film.length,
    whole: body.id,
    parts: [sha256(film.subarray(0, 2_000_000)), sha256(film.subarray(2_000_000))],
  })
  expect(await library.assets.digests('a'.repeat(64), 1)).toBeUndefined()
})

test('a save waits while a film is being stored, and the host goes on meanwhile', async () => {
  // Whoever holds the file is what a slow disk is.
  const disk = new DatabaseSync(library.path)
  // This takes the write lock, so the upload cannot finish until the connection is closed. Reading
  // stays possible in WAL mode.
  disk.exec('BEGIN IMMEDIATE')
  // The listener has to be there before the upload starts, or the event of the new thread could be
  // missed.
  const storing = once(process, 'worker')
  const upload = send({ ...asset, body: new Blob([Buffer.alloc(2_000_000)]).stream() })
  await storing
  const operations = [{ space: 'preferences', key: 'hanxing-a', type: 'put', value: 'x' }]
  // The save is not awaited yet. Were it to run at once, its synchronous commit would stand before
  // the lock and hold up the host.
  const save = send({ body: { action: 'batch', operations } })
  // This answer arrives while the lock is still held, which shows that the host is not blocked.
  const read = await send({ body: { action: 'get', space: 'preferences', key: 'hanxing-a' } })
  // Closing ends the open transaction and frees the lock. Awaiting the upload or the save before
  // this line would leave the test waiting for its own lock.
  disk.close()
  expect([read.status, (await upload).status, (await save).status]).toEqual([200, 200, 200])
})

test('a thread beside the host reads a long list, and gives what the host would', async () => {
  const record = (key: string) => ({ space: 'hymnSongs', key, type: 'put', value: { title: `诗歌 ${key}` } }) as const
  // 300 records exceed the 200 from which the thread reads a list. The single record under "yage:"
  // stays far below.
  library.commit(Array.from({ length: 300 }, (_, number) => record(`new:${number}`)))
  put('hymnSongs', 'yage:1', null)
  const threads: unknown[] = []
  const note = (thread: unknown) => threads.push(thread)
  process.on('worker', note)
  const list = { action: 'list', space: 'hymnSongs' }
  // The order matters: the short list comes first and starts no thread, the long one starts it,
  // and the list of the whole space uses the same thread again.
  for (const prefix of ['yage:', 'new:', undefined]) {
    const { body } = await send({ body: { ...list, prefix } })
    expect(body).toEqual(library.execute({ ...list, prefix }))
    expect(threads).toHaveLength(prefix === 'yage:' ? 0 : 1)
  }
  process.off('worker', note)
})

test('a damaged record hides none of the others', async () => {
  const keys = Array.from({ length: 40 }, (_, index) => `${index + 10}`)
  // With 9,000 letters a record takes more than two pages of 4096 bytes, so a lost page can hit
  // one value and spare the others.
  for (const key of keys) put('hymnSongs', key, 'x'.repeat(9000))
  library.close()
  const file = readFileSync(library.path)
  // Of one record a page is lost, of another one letter is another.
  file.fill(0, file.length - 4096 * 30, file.length - 4096 * 29)
  // A quote in the middle of the letters ends the JSON string too early: the row can be read, but
  // its text is no longer valid.
  file.write('"', file.length - 4096 * 10 + 2000)
  writeFileSync(library.path, file)
  library = createStorage({ directory: library.directory })
  const { rows } = library.execute({ action: 'list', space: 'hymnSongs' }) as { rows: { key: string }[] }
  expect(rows).toHaveLength(keys.length - 2)
  // A damaged library must not become a backup, although its lists still answer.
  await expect(library.backupNow()).rejects.toThrow('本机资料库有损坏，请从备份恢复。')
  // The owner knows the library that it opened, not this second one, so it has to be closed here
  // before the directory is removed.
  library.close()
})

test('lists by a literal prefix in the order of the bytes, with the version of the whole space', async () => {
  for (const key of ['hanxing-b', 'hanxing_a', 'Hanxing', 'hanxing%', 'hany', '￿', '😀']) put('preferences', key, key)
  const list = async (prefix?: string) => (await send({ body: { action: 'list', space: 'preferences', prefix } })).body
  const all = await list()
  const keys = (answer: { rows: { key: string }[] }) => answer.rows.map(({ key }) => key)
  expect(keys(all)).toEqual(['Hanxing', 'hanxing%', 'hanxing-b', 'hanxing_a', 'hany', '￿', '😀'])
  // The underscore stands for itself: as a wildcard it would also match "hanxing-b" and
  // "hanxing%". The version is that of the space, so it equals the one of the full list.
  const some = await list('hanxing_')
  expect([keys(some), some.version]).toEqual([['hanxing_a'], all.version])
  put('preferences', 'hanxing-order', { text: 'x' })
  // With texts set, records whose value is not a string are left out, here the object under
  // "hanxing-order".
  const texts = { action: 'list', space: 'preferences', prefix: 'hanxing-', texts: true }
  expect([keys(await list('hanxing-')), keys((await send({ body: texts })).body)]).toEqual([
    ['hanxing-b', 'hanxing-order'],
    ['hanxing-b'],
  ])
  const { body, headers } = await send({ body: { action: 'get', space: 'preferences', key: 'hany' } })
  // A single record has the form of a list row. Its version is still the one from the first list,
  // since saving another key does not touch it.
  expect(body).toEqual(all.rows[4])
  expect(headers.get('Content-Type')).toBe('application/json; charset=utf-8')
  expect((await send({ body: { action: 'get', space: 'preferences', key: 'none' } })).body).toBeNull()
})

test('saves and deletes a preference', async () => {
  expect((await send({ body: setting })).body).toBe(true)
  expect(library.get('preferences', 'hanxing-a')).toBe('x')
  // For a preference, null means deletion. In a batch null would be stored as a value.
  await send({ body: { ...setting, value: null } })
  expect(library.get('preferences', 'hanxing-a')).toBeUndefined()
})

test('what the end of the program overtakes is refused, and all that was answered is kept', async () => {
  expect((await send({ body: setting })).body).toBe(true)
  // The body stays open, so the request has been accepted and waits for its content when the
  // library closes.
  const late = new TransformStream<Uint8Array, Uint8Array>()
  const answer = send({ body: late.readable })
  library.close()
  const writer = late.writable.getWriter()
  await writer.write(new TextEncoder().encode(JSON.stringify({ ...setting, value: 'late' })))
  await writer.close()
  expect(await answer).toMatchObject({ status: 503, body: { error: 'The library was closed' } })
  // Closing is no failure of the library, so this refusal is not reported.
  expect(console.error).not.toHaveBeenCalled()
  // The directory is opened anew to see what really reached the disk: the answered value, not the
  // late one.
  const reopened = createStorage({ directory: library.directory })
  expect(reopened.get('preferences', setting.key)).toBe(setting.value)
  reopened.close()
})

test('the first import of older data makes its copy before, the preferences make the copy of the day', async () => {
  const copy = join(library.directory, 'backups/library-before-migration.sqlite')
  // The name of the daily copy carries the date in UTC, as toISOString gives it.
  const day = join(library.directory, `backups/library-${new Date().toISOString().slice(0, 10)}.sqlite`)
  const operations = [{ space: 'preferences', key: 'hanxing-a', type: 'put', value: 'x' }]
  // An import through execute leaves no copy. The same action sent as a request makes one before
  // it stores anything.
  library.execute({ action: 'import', source: 'in the host', operations: [] })
  expect(existsSync(copy)).toBe(false)
  expect((await send({ body: { action: 'import', source: 'legacy:a', operations } })).body).toEqual({ imported: true })
  expect([existsSync(copy), existsSync(day)]).toEqual([true, false])
  const last = { action: 'import', source: 'legacy:preferences', operations }
  expect((await send({ body: last })).body).toEqual({ imported: true })
  expect(existsSync(day)).toBe(true)
  // A source that is already in is answered with false, also when it comes as a request.
  expect((await send({ body: last })).body).toEqual({ imported: false })
})

const media = { name: 'a.mp4', type: 'video', clickToPlay: true }

test('outline and single slides come from the asked revision, also from the copy on air', () => {
  // The elements and the number among the warnings must not reach the outline, and a title of
  // blanks becomes an empty one.
  const slides = [
    { title: '歌', groupId: 'g', hiddenInShow: true, elements: ['large'], conversionWarnings: ['w', 1] },
    { title: ' ', media, additionalMedia: [{ name: 'b.mp3', type: 'audio' }], sourceFonts: [] },
  ]
  // An empty list of shows is left out of the outline, while missing groups become an empty list,
  // as the copy below shows.
  put('presentations', 'a', { revision: 'new', slides: [{ title: 'n' }], customShows: [], groups: ['g'] })
  // The copy on air lies under a key of its own. Requests still name the key "a", and the revision
  // decides which of the two records answers.
  put('presentations', 'snapshot:a', { revision: 'on air', slides, customShows: [{ id: 1 }] })
  const outline = (revision: string) => library.execute({ ...page, action: 'presentation-outline', revision })
  const slide = (revision: string, number: number) => library.execute({ ...page, revision, page: number })
  expect(outline('new')).toEqual({ groups: ['g'], slides: [{ title: 'n', hasMedia: false, clickToPlay: false }] })
  expect(outline('on air')).toEqual({
    groups: [],
    customShows: [{ id: 1 }],
    slides: [
      {
        title: '歌',
        groupId: 'g',
        hasMedia: false,
        hiddenInShow: true,
        clickToPlay: false,
        conversionWarnings: ['w'],
      },
      {
        title: '',
        hasMedia: true,
        clickToPlay: true,
        mediaItems: [media, { name: 'b.mp3', type: 'audio', clickToPlay: false }],
        sourceFonts: [],
      },
    ],
  })
  expect(outline('old')).toBeNull()
  // Pages count from 1, so page 2 is the slide at index 1.
  expect([slide('new', 1), slide('on air', 2)]).toEqual([{ title: 'n' }, slides[1]])
  // A page past the end, an unknown revision and the largest whole number all give null, not an
  // error.
  expect([slide('new', 2), slide('old', 1), slide('on air', Number.MAX_SAFE_INTEGER)]).toEqual([null, null, null])
})

/**
 * The extra fields come last, so they can replace the height or add a flag such as hidden.
 */
const text = (value: string, size: number, y: number, more = {}) => ({
  kind: 'text',
  text: value,
  y,
  style: { size },
  ...more,
})

/** On one line of a PDF; the fonts of its pieces begin at different heights. */
const piece = (value: string, x: number, more = {}) =>
  text(value, 40, 100 + x / 10, { x, width: 40 * value.length, pdfBaseline: 40 - x / 10, ...more })

// Size decides first, then height on the page. Text at 450 counts and at 500 no longer does, but
// on a 4:3 page 500 still counts and 601 does not. Size 20 is enough, 19 is not, and 111 letters
// are too many. For the pieces of a line, y and pdfBaseline add up to 140: at x 100 they are 110
// and 30. The piece "3" ends at 40 where "日" begins, so they join; a gap of 20 becomes a space,
// and one of 120 ends the title.
test.each<[string, object, object[]]>([
  ['largest', {}, [text('small', 20, 0), text(' largest ', 40, 450), text('later', 40, 450)]],
  ['upper', {}, [text('lower', 40, 200), text('upper', 40, 100)]],
  ['', {}, [text('below the half', 40, 500)]],
  ['of a 4:3 page', { aspectRatio: '4:3' }, [text('of a  4:3\npage', 40, 500), text('too low', 60, 601)]],
  ['', { sourceMode: undefined }, [text('own slide', 40, 0)]],
  ['标题', {}, [text('2024 · 1', 90, 0), text('x'.repeat(111), 80, 0), text('tiny', 19, 0), text('标题', 20, 9)]],
  [
    '',
    {},
    [text('a', 40, 0, { hidden: true }), text('b', 40, 0, { widget: 'clock' }), text('c', 40, 0, { tablePart: 1 })],
  ],
  [
    '3日 主日',
    {},
    [
      piece('3', 0),
      piece('月', 40, { hidden: true }),
      piece('日', 40),
      piece('主日', 100),
      piece('诗班', 300),
      piece('下一行', 0, { y: 160 }),
    ],
  ],
  ['主日', {}, [piece('主日', 0), piece('主日', 2)]],
  ['感恩', {}, [piece('•', -60), piece('感恩', 0), piece('•', 90), piece('代祷', 140)]],
  ['— 默祷 —', {}, [text('— 默祷 —', 40, 0)]],
])('takes "%s" for the title of an imported slide', (title, slide, elements) => {
  // The case's fields come after sourceMode, so a case can unset it. The slide then counts as one
  // made here and gets no title from its elements.
  put('presentations', 'a', { revision: 'r', slides: [{ sourceMode: 'pptx', ...slide, elements }] })
  expect(library.execute({ ...page, action: 'presentation-outline' })).toMatchObject({ slides: [{ title }] })
})
