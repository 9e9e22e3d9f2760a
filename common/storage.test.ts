/*
 * Runs the storage client in browser pages against a test library and compares both ends: what a
 * page gets back and what `library` holds. `handle` stands between them and notes in `asked` what
 * the pages request, so a test can also tell what was not sent. `open` makes the first page and
 * forgets the requests of its start, `openAnother` adds windows beside it, and `inPage` runs a
 * function there with the client's exports. Several tests put a handler of their own in between to
 * delay, refuse or withhold answers.
 */
import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openPart, type PartOptions, type PartPage } from '../testing/browser.ts'
import { createTestLibrary, type TestLibrary } from '../testing/library.ts'
import type { LibraryHandle } from './storage-types.ts'

let owner: TestLibrary
let library: LibraryHandle
/**
 * Set by `open`, which each test has to call, directly or through `openWithOlderData`: `afterEach`
 * closes what is here.
 */
let part: PartPage
/** What the pages have asked of the library so far: actions, and `upload` or `download` for attachments. */
let asked: string[]

beforeEach(() => {
  owner = createTestLibrary()
  library = owner.library
  asked = []
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

afterEach(async () => {
  // The page goes before the library that answers its requests.
  await part.close()
  owner.remove()
  vi.restoreAllMocks()
})

/**
 * Reads the variable `library` at each request, so a test can put another library in its place
 * while pages are open.
 */
async function handle(request: Request): Promise<Response> {
  const { pathname } = new URL(request.url)
  if (pathname === '/projection.html')
    return new Response('<!doctype html>', { headers: { 'Content-Type': 'text/html' } })
  // A body can be read only once, and the library still needs it: hence the clone.
  if (pathname === '/storage') asked.push(JSON.parse(await request.clone().text()).action)
  if (pathname === '/storage/asset') asked.push(request.method === 'GET' ? 'download' : 'upload')
  return library.handle(request)
}

/**
 * A `handle` among the options replaces the one above, and `asked` then stays empty unless the new
 * one calls it.
 */
async function open(options: PartOptions = {}): Promise<Page> {
  part = await openPart('common/storage.ts', { handle, ...options })
  asked = []
  return part.page
}

/** Another window of the same program. */
async function openAnother(path = '/'): Promise<Page> {
  // In the same browser context, so that the windows share `localStorage` and can reach each
  // other, as `part.page` and its neighbours must for these tests.
  const page = await part.page.context().newPage()
  await page.goto(`http://localhost${path}`)
  await page.evaluate("import('/part.js').then(part => { window.part = part })")
  return page
}

type Client = typeof import('./storage.ts')

/** Runs in the page, with the client's exports. */
function inPage<T>(page: Page, work: (client: Client) => T | Promise<T>): Promise<T> {
  // The function travels as its source text. It can use the client and the page's globals but no
  // variable of this file, and its result has to be something that can be serialized.
  return page.evaluate(`(${work})(window.part)`) as Promise<T>
}

test('files come back as they were and their bytes travel once', async () => {
  const page = await open()
  const result = await inPage(page, async ({ storage }) => {
    const file = new File(['hello'], 'a.txt', { type: 'text/plain', lastModified: 5 })
    const value = { pages: [file, { again: file }], plain: new Blob(['x'], { type: 'image/png' }), none: undefined }
    await storage.write(access => access.put('mediaFiles', 'a', value))
    await storage.write(access => access.put('mediaFiles', 'b', file))
    const [read] = (await storage.all('mediaFiles')) as (typeof value)[]
    await storage.write(access => access.put('mediaFiles', 'c', read))
    const back = read?.pages[0] as File
    // `b` is itself a file and has a stored hash; `a` only contains files, so it has none.
    return {
      file: [back.name, back.type, back.lastModified, await back.text()],
      plain: [read?.plain instanceof File, read?.plain.type],
      hashes: [await storage.assetHash(file), await storage.storedAssetHash('mediaFiles', 'b')],
      missing: [await storage.storedAssetHash('mediaFiles', 'a'), await storage.get('mediaFiles', 'z')],
    }
  })
  // The hash of the bytes alone. Name, type and time stand in the reference beside it, so they can
  // differ for the same attachment.
  const id = '2cf24dba5fb0a30e26e83b2ac5b9e29e1b161e5c1fa7425e73043362938b9824'
  expect(result).toEqual({
    file: ['a.txt', 'text/plain', 5, 'hello'],
    plain: [false, 'image/png'],
    hashes: [id, id],
    missing: [undefined, undefined],
  })
  const reference = { $asset: id, type: 'text/plain', name: 'a.txt', lastModified: 5 }
  const stored = { pages: [reference, { again: reference }], plain: { $asset: expect.any(String), type: 'image/png' } }
  expect([library.get('mediaFiles', 'a'), library.get('mediaFiles', 'c')]).toEqual([stored, stored])
  // Two contents, `hello` and `x`, make two uploads and two downloads, although `hello` is in all
  // three records and `c` was written from files that had been read.
  expect([count('upload'), count('download')]).toEqual([2, 2])
})

const count = (name: string) => asked.filter(action => action === name).length

test('equal references are one file, and other names for the same bytes cost nothing', async () => {
  const page = await open()
  const result = await inPage(page, async ({ storage }) => {
    const film = new File(['film'], 'a.mp4', { type: 'video/mp4', lastModified: 5 })
    // The same bytes under another name: a second reference with the same hash.
    const renamed = new File([film], 'b.mp4', { type: 'video/mp4' })
    await storage.write(access => access.put('mediaFiles', 'a', { film, pages: [film, renamed] }))
    const read = async () => (await storage.get('mediaFiles', 'a')) as { film: File; pages: File[] }
    const [first, second] = await Promise.all([read(), read()])
    // A set compares objects by identity. Three reads with three files each give nine entries, and
    // only two remain if equal references always lead to the same `File`, also across reads.
    const files = new Set([first, second, await read()].flatMap(({ film, pages }) => [film, ...pages]))
    return Promise.all([...files].map(async file => [file.name, await file.text()]))
  })
  expect(result).toEqual([
    ['a.mp4', 'film'],
    ['b.mp4', 'film'],
  ])
  expect(count('download')).toBe(1)
})

test('a record is read and written back without its files, and those that are needed follow', async () => {
  await open()
  await inPage(part.page, ({ storage }) =>
    storage.write(access => {
      const picture = new File(['picture'], 'a.png', { type: 'image/png' })
      const film = new File(['film'], 'a.mp4', { type: 'video/mp4' })
      access.put('presentations', 'a', { revision: 'r', slides: [{ picture, film }] })
    }),
  )
  // The first window made the files itself; this one starts without them.
  const page = await openAnother()
  asked = []
  await inPage(page, ({ storage }) =>
    storage.write(async access => {
      const [document] = (await access.all('presentations', { files: false })) as object[]
      access.put('presentations', 'a', { ...document, title: 'renamed' })
    }),
  )
  // Neither a download nor an upload: the references go back as they came, and the library still
  // knows the film.
  expect(asked).toEqual(['list', 'batch'])
  expect(library.get('presentations', 'a')).toMatchObject({ title: 'renamed', slides: [{ film: { name: 'a.mp4' } }] })

  const found = await inPage(page, async ({ storage, isAssetReference }) => {
    type Slide = { picture: unknown; film: unknown }
    // Pages count from 1, so this is the only slide.
    const stored = (await storage.presentationPage('a', 'r', 1, { files: false })) as Slide
    // The filter sees the reference, not the file, so it can decide by type before any bytes
    // travel. What it leaves out stays a reference, which the next call fills in.
    const still = await storage.files(stored, ({ type }) => !type.startsWith('video/'))
    const whole = await storage.files(still)
    return [stored, still, whole].map(({ picture, film }) =>
      [picture, film].map(file => (isAssetReference(file) ? 'reference' : (file as File).name)),
    )
  })
  expect(found).toEqual([
    ['reference', 'reference'],
    ['a.png', 'reference'],
    ['a.png', 'a.mp4'],
  ])

  asked = []
  const read = await inPage(page, ({ storage, isAssetReference }) =>
    storage.write(async access => {
      type Document = { slides: [{ film: unknown }] }
      const reads = [access.get('presentations', 'a', { files: false }), access.get('presentations', 'a')]
      return ((await Promise.all(reads)) as Document[]).map(({ slides }) => isAssetReference(slides[0].film))
    }),
  )
  // One request serves both reads of the transaction, yet each gets the form that it asked for.
  expect([read, count('get')]).toEqual([[true, false], 1])
})

test('a film comes from another window that has it from the library, or has it sooner', async () => {
  // Called for each download once the library has answered; the test replaces it to hold answers
  // back.
  let answerDownload = async (response: Response) => response
  const page = await open({
    async handle(request) {
      const response = await handle(request)
      return request.url.includes('/asset?') ? answerDownload(response) : response
    },
  })
  const other = await openAnother()
  // Stands for a download that does not arrive, so a read that succeeds all the same got its bytes
  // elsewhere.
  const never = new Promise<Response>(() => {})
  const store = (text: string) =>
    page.evaluate(`part.storage.write(access => {
      access.put('mediaFiles', 'a', new File(['${text}'], 'a.mp4', { type: 'video/mp4' }))
    })`)
  const read = ({ storage }: Client) =>
    storage.get('mediaFiles', 'a').then(file => {
      // Keeps the file reachable, so that it cannot be collected before the other window asks for
      // it.
      Object.assign(window, { file })
      return (file as File).text()
    })

  // A file that was picked may be gone with its disk: only the library can give it.
  await store('first')
  expect([await inPage(other, read), count('download')]).toEqual(['first', 1])
  // `page` has only the file that it wrote itself. With its download withheld, the bytes have to
  // come from `other`, which got them from the library.
  answerDownload = () => never
  expect(await inPage(page, read)).toBe('first')

  await store('second')
  const [reads, readsToo] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()]
  // The first download, that of `page`, waits until `other` asks as well, and the second is never
  // answered. So `other` starts while nobody has the film yet, and gets it from `page` once that
  // one is done.
  answerDownload = async response => {
    answerDownload = async () => {
      readsToo.resolve()
      return never
    }
    reads.resolve()
    await readsToo.promise
    return response
  }
  const sooner = inPage(page, read)
  await reads.promise
  expect(await Promise.all([inPage(other, read), sooner])).toEqual(['second', 'second'])
})

test('a file that the library can never take is not sent', async () => {
  const page = await open()
  const refused = await inPage(page, ({ storage, binaryLimit }) => {
    // Parts that are blobs are not copied.
    const mebibyte = new Blob([new Uint8Array(1 << 20)])
    // The same mebibyte 110 times and one byte more: just over the limit, without filling the
    // memory.
    const film = new Blob([...Array(binaryLimit / mebibyte.size).fill(mebibyte), 'x'])
    return storage.assetHash(film).catch(({ name, message, cause }: Error) => [name, message, cause])
  })
  // Nothing was asked of the library, so the size is checked before anything is sent.
  expect([refused, asked]).toEqual([['StorageError', '资料超过单次保存大小限制。', 413], []])
})

test('a transaction fails when another window changed what it read, and only then', async () => {
  const page = await open()
  const other = await openAnother()
  asked = []
  const create = ({ storage }: Client) =>
    storage
      .write(async access => {
        const [first, second] = await Promise.all([access.get('countdowns', 'a'), access.get('countdowns', 'a')])
        // Time for both windows to read that `a` is absent before either of them writes.
        await new Promise(resolve => setTimeout(resolve, 200))
        access.put('countdowns', 'a', { first, second })
        return 'saved'
      })
      .catch((error: Error) => `${error.name} ${error.message}`)
  const results = await Promise.all([inPage(page, create), inPage(other, create)])
  // Either window may win, hence the sorting; capitals sort before small letters.
  expect(results.sort()).toEqual(['StorageConflict 资料已在另一个窗口更新，请重新打开后再试。', 'saved'])
  // One `get` for each window, although each transaction reads the key twice.
  expect(asked.sort()).toEqual(['batch', 'batch', 'get', 'get'])
  const read = await inPage(page, ({ storage }) =>
    storage.write(async access => {
      const values = await access.all('countdowns')
      // Adds to the space that the outer transaction has just read. The outer one writes nothing
      // itself, so it does not fail and answers the one record that it saw.
      await storage.write(inner => inner.add('countdowns', 'b', 1))
      return values.length
    }),
  )
  expect(read).toBe(1)
})

test('a failed upload is tried again by the next write', async () => {
  let isFull = true
  const page = await open({
    // Uploads go to an address that ends in `asset`, while downloads carry a query, so this
    // refuses uploads alone.
    handle: request =>
      isFull && request.url.endsWith('asset') ? new Response('', { status: 500 }) : library.handle(request),
  })
  // Both attempts use this same `File` object, so a failure remembered for it would show in the
  // second one.
  await page.evaluate("window.file = new File(['x'], 'x')")
  const save = ({ storage }: Client) =>
    storage
      .write(access => access.put('mediaFiles', 'a', (window as unknown as { file: File }).file))
      .then(String, (error: Error) => error.message)
  expect(await inPage(page, save)).toBe('无法保存附件。')
  isFull = false
  // The text of an absent result: the write went through and had nothing to answer.
  expect(await inPage(page, save)).toBe('undefined')
  expect(library.get('mediaFiles', 'a')).toMatchObject({ name: 'x' })
})

test('preferences are saved at once and reach the other windows', async () => {
  const page = await open()
  const other = await openAnother()
  const read = ({ localState }: Client) => localState.getItem('hanxing-a')
  // A number against the declared type: it has to come back as text, as from the browser's own
  // storage.
  await inPage(page, ({ localState }) => localState.setItem('hanxing-a', 1 as unknown as string))
  expect([library.get('preferences', 'hanxing-a'), await inPage(page, read)]).toEqual(['1', '1'])
  // The library and the writing window have the value as soon as `setItem` returns; other windows
  // hear of it a little later, hence the polling.
  await expect.poll(() => inPage(other, read)).toBe('1')
  await inPage(other, ({ localState }) => localState.removeItem('hanxing-a'))
  await expect.poll(() => inPage(page, read)).toBeNull()
  expect(library.get('preferences', 'hanxing-a')).toBeUndefined()

  const refused = await inPage(page, ({ localState }) => {
    try {
      return localState.setItem('other', 'x')
    } catch (error) {
      return [(error as Error).name, (error as Error).message, localState.getItem('other')]
    }
  })
  // The refusal is thrown by `setItem` itself, and the refused value cannot be read afterwards.
  expect(refused).toEqual(['StorageError', '无效的设置。', null])
  await inPage(page, ({ localState }) => localState.setItem('hanxing-live-v1', 'on air'))
  // Read without polling, and absent from the library: this key is shared between the windows but
  // not stored as a preference.
  expect(await inPage(other, ({ localState }) => localState.getItem('hanxing-live-v1'))).toBe('on air')
  expect(library.get('preferences', 'hanxing-live-v1')).toBeUndefined()
})

test('a preference saved while another window loads is not lost there', async () => {
  library.commit([{ space: 'preferences', key: 'hanxing-a', type: 'put', value: 'old' }])
  let duringList: (() => Promise<void>) | undefined
  const page = await open({
    async handle(request) {
      const isList = request.url.endsWith('/storage') && (await request.clone().text()).includes('"list"')
      const answer = await library.handle(request)
      // The answer is already made and holds `old`. Only then does the first window save `new`, so
      // the loading window gets a stale list and has to learn of the change another way.
      if (isList) await duringList?.()
      return answer
    },
  })
  // Set after `open`, since the first window has to be loaded before it can save.
  duringList = () => inPage(page, ({ localState }) => localState.setItem('hanxing-a', 'new'))
  const other = await openAnother()
  expect(await inPage(other, ({ localState }) => localState.getItem('hanxing-a'))).toBe('new')
})

/** Fills the databases of an older build before the library answers its first request. */
function openWithOlderData(fill: string): Promise<Page> {
  // A promise runs its function at once, so `filled` is set before any request can come in.
  let filled: () => void
  const ready = new Promise<void>(resolve => {
    filled = resolve
  })
  // IndexedDB is filled asynchronously, so the script reports to `/filled` when it is done. The
  // mark in `localStorage` keeps it from filling twice, and the path keeps it out of output pages.
  return open({
    html: '<div id="startup-help" hidden><p id="startup-message"></p></div>',
    init: `
      const put = (name, stores) => new Promise((resolve, reject) => {
        const request = indexedDB.open(name, 3)
        request.onerror = reject
        request.onupgradeneeded = () => {
          for (const store of Object.keys(stores)) request.result.createObjectStore(store)
        }
        request.onsuccess = () => {
          const transaction = request.result.transaction(Object.keys(stores), 'readwrite')
          for (const [store, entries] of Object.entries(stores)) {
            for (const [key, value] of entries) transaction.objectStore(store).put(value, key)
          }
          transaction.oncomplete = () => resolve(request.result.close())
        }
      })
      if (location.pathname === '/' && !localStorage.filled) {
        localStorage.filled = 'yes'
        Promise.resolve((async () => { ${fill} })()).then(() => fetch('/filled'))
      }`,
    async handle(request) {
      // Has to be answered before the wait below, or the page and this handler would wait for each
      // other.
      if (request.url.endsWith('/filled')) {
        filled()
        return new Response()
      }
      await ready
      return handle(request)
    },
  })
}

test('data of older builds moves in once, and stays where it was', async () => {
  // Song 1 is in the library before the older data arrives, so only song 2 may move in.
  library.commit([{ space: 'hymnSongs', key: '1', type: 'put', value: 'newer' }])
  const page = await openWithOlderData(`
    localStorage.setItem('hanxing-a', 'x')
    localStorage.setItem('hanxing-live-v1', 'x')
    await put('hanxing-hymns', {
      songs: [[1, 'older'], [2, { score: new File(['notes'], 'a.png') }]],
      scoreOverrides: [['b', [1]]],
      unknown: [['c', 1]],
    })
    await put('hanxing-media', { files: [['d', new Blob(['sound'], { type: 'audio/mpeg' })]] })`)
  const keys = (space: string) => library.execute({ action: 'keys', space })
  // Number keys become texts and `scoreOverrides` moves to `hymnOverrides`. The store `unknown`
  // and the key `hanxing-live-v1` are left behind.
  expect([keys('hymnSongs'), keys('hymnOverrides'), keys('mediaFiles'), keys('preferences')]).toEqual([
    ['1', '2'],
    ['b'],
    ['d'],
    ['hanxing-a'],
  ])
  expect(library.get('hymnSongs', '1')).toBe('newer')
  expect(library.get('hymnSongs', '2')).toMatchObject({ score: { name: 'a.png' } })
  // One mark for each source that has moved in.
  expect(library.execute({ action: 'status' })).toEqual({
    version: 1,
    migrations: ['hanxing-hymns', 'hanxing-media', 'preferences'].map(name => `legacy:hanxing://app:${name}`),
  })
  expect(await page.locator('#startup-message').innerText()).toContain('正在把本机资料迁移到 SQLite')
  expect(await page.evaluate('document.documentElement.dataset.storageMigration')).toBeUndefined()
  expect(await page.evaluate('localStorage.getItem("hanxing-a")')).toBe('x')

  await openAnother()
  // No `import`: the second window learns from the status that all is done. The calls of
  // `library.execute` above do not pass through `handle`, so they are not noted.
  expect(asked).toEqual(['status', 'list'])
})

test('only an output page leaves older data alone', async () => {
  await open()
  const fresh = createTestLibrary()
  // This library has no marks of earlier moves, so each page that opens now finds the older data
  // still to be moved, and only the output page must not do it.
  library = fresh.library
  await openAnother('/projection.html')
  expect(asked).toEqual(['status', 'list'])
  asked = []
  await openAnother()
  expect(asked).toEqual(['status', 'import', 'list'])
  // `afterEach` removes only the library of `owner`.
  fresh.remove()
})
