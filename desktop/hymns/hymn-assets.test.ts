/*
 * Runs the asset loader against a small HTTPS server and temporary folders, so a request passes
 * through settings, local files, download and cache. A test puts answers into `objects`, opens a
 * loader with `openLoader` and compares what `ask` gives; `asked` and `errors` tell which requests
 * reached the server and what was logged. These three start afresh before each test, while the
 * server stays up for the whole run. A loader reads its settings when it is made, so files and
 * environment must be set before `openLoader`. The last test checks the hymnals' data without the
 * server.
 */
import { createHash } from 'node:crypto'
import { globSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import files from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { syncBuiltinESMExports } from 'node:module'
import { dirname, join } from 'node:path'
import { getCACertificates, setDefaultCACertificates } from 'node:tls'
import { afterAll, afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { type ScoreStore, startScoreStore } from '../../testing/score-store.ts'
import { createHostRequest } from '../host-request.ts'
import { createHymnAssetLoader, type HymnAssetOptions } from './hymn-assets.ts'

/**
 * The eight bytes of a PNG signature and four of filling: `readPicture` tests the first twelve
 * bytes, so this passes for a picture.
 */
const png = Buffer.from('89504e470d0a1a0a00000000', 'hex')
const webp = Buffer.from('RIFF....WEBP')

let store: ScoreStore
/** What the store has, by path; a number is a bare status. */
let objects: Record<string, Buffer | number | ((response: ServerResponse) => void)>
let asked: string[]
let errors: unknown[]

beforeAll(async () => {
  store = await startScoreStore(({ method, url = '' }, response) => {
    asked.push(`${method} ${url}`)
    const object = objects[url] ?? 404
    if (typeof object === 'function') return object(response)
    // The location leads to a picture that the store has, so the 302 case would end in 200 instead
    // of 502 if the redirect were followed.
    if (typeof object === 'number') response.writeHead(object, { location: '/v1/new/1-1.png' }).end()
    else response.end(object)
  })
  // The call replaces the default list instead of adding to it, so the certificates already there
  // have to be passed along with the server's.
  setDefaultCACertificates([...getCACertificates('default'), readFileSync(store.certificate, 'utf8')])
})
beforeEach(() => {
  objects = { '/v1/new/1-1.png': png }
  asked = []
  errors = []
  vi.spyOn(console, 'error').mockImplementation(message => errors.push(message))
})
afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})
afterAll(() => store.close())

interface Given extends Partial<HymnAssetOptions> {
  files?: Record<string, string | Buffer>
  settings?: unknown
}

/**
 * Each call gets a new application folder and, unless one is given, a new cache, so a page kept by
 * one loader is unknown to the next. `settings` become the shipped `hymn-oss.json`; `options` are
 * spread last and go over the defaults.
 */
function openLoader({ files = {}, settings = { domain: store.domain, prefix: 'v1' }, ...options }: Given = {}) {
  const root = temporaryFolder()
  for (const [path, content] of Object.entries({ 'hymn-oss.json': JSON.stringify(settings), ...files })) {
    mkdirSync(dirname(join(root, path)), { recursive: true })
    writeFileSync(join(root, path), content)
  }
  const cacheDirectory = options.cacheDirectory ?? join(temporaryFolder(), 'score-cache')
  const load = createHymnAssetLoader({ root, cacheDirectory, request: createHostRequest({}), ...options })
  /** Status, type and body of the answer, or nothing for a path that isn't the loader's. */
  async function ask(path: string, method = 'GET', localOnly = false): Promise<string | undefined> {
    const answer = await load(path, method, { localOnly })
    if (!answer) return undefined
    const body = Buffer.from(await answer.arrayBuffer()).toString('latin1')
    // Latin-1 gives one character for each byte, so pictures can be compared as text. Empty parts
    // drop out: a refusal is just "405", a HEAD answer "200 image/png".
    return [answer.status, answer.headers.get('content-type'), body].filter(Boolean).join(' ')
  }
  // The three levels are the hash of the store's address, the hymnal and the page.
  return { ask, load, cacheDirectory, cached: () => globSync('*/*/*', { cwd: cacheDirectory }) }
}

// In turn: an extension that isn't listed, capitals, page 0, a song number of five digits, an
// unknown hymnal, a path with dots, and a file's real place instead of its public path.
test.each([
  ['local-hymns/new/1-1.jpeg'],
  ['local-hymns/new/1-1.PNG'],
  ['local-hymns/new/1-0.png'],
  ['local-hymns/new/12345-1.png'],
  ['local-hymns/custom/1-1.png'],
  ['local-hymns/new/../new/1-1.png'],
  ['data/hymn-scores/canaan/158-1.png'],
])('%s is none of its paths', async path => {
  expect(await openLoader().ask(path)).toBeUndefined()
})

// Page 1 of song 158 is a corrected one, so both of its names lead to the PNG file; page 2 keeps
// its own name and type.
test.each([
  ['local-hymns/new.json', 'tmp/pdfs/new/index.json', 'application/json'],
  ['local-hymns/new.pdf', 'tmp/pdfs/new-hymnal-original.pdf', 'application/pdf'],
  ['data/hymn-lyrics.json', 'data/hymn-lyrics.json', 'application/json'],
  ['local-hymns/supplement/001-12.webp', 'tmp/pdfs/supplement/001-12.webp', 'image/webp'],
  ['local-hymns/canaan/158-1.png', 'data/hymn-scores/canaan/158-1.png', 'image/png'],
  ['local-hymns/canaan/158-1.jpg', 'data/hymn-scores/canaan/158-1.png', 'image/png'],
  ['local-hymns/canaan/158-2.jpg', 'tmp/pdfs/canaan/158-2.jpg', 'image/jpeg'],
])('%s is the file %s', async (path, file, type) => {
  // Only the expected file is in the folder, so a wrong route would end in an error status.
  const { ask, load } = openLoader({ files: { [file]: 'file' } })
  expect(await ask(path, 'GET', true)).toBe(`200 ${type} file`)
  expect((await load(path, 'HEAD', { localOnly: false }))?.headers.get('content-length')).toBe('4')
  expect(await ask(path, 'POST')).toBe('405')
  expect(asked).toEqual([])
})

test('a content pack goes before the application folder, and its store counts until another one is set', async () => {
  const importedFiles = {
    'tmp/pdfs/new/index.json': '诗歌',
    'hymn-oss.json': JSON.stringify({ domain: store.domain, prefix: 'other' }),
  }
  const files = { 'tmp/pdfs/new/index.json': 'shipped' }
  // The shipped settings have no domain, so they are dropped whole, with their prefix: the page is
  // asked for under "other", not "v1".
  const { ask, load } = openLoader({ importedFiles, files, settings: { domain: '', prefix: 'v1' } })
  const answer = await load('local-hymns/new.json', 'GET', { localOnly: false })
  // Two characters, but six bytes in UTF-8: the length has to count bytes.
  expect(answer?.headers.get('content-length')).toBe('6')
  expect(await answer?.text()).toBe('诗歌')
  await ask('local-hymns/new/1-1.png')
  expect(asked).toEqual(['GET /other/new/1-1.png'])
})

test('a page is fetched once and then works without the store', async () => {
  const { ask, cached, cacheDirectory } = openLoader()
  const path = 'local-hymns/new/1-1.png'
  const picture = `200 image/png ${png.toString('latin1')}`
  // 428 says that the page could be fetched but isn't here; the list of requests below shows that
  // the store wasn't asked for it.
  expect(await ask(path, 'GET', true)).toBe('428')
  expect(await ask(path, 'HEAD')).toBe('200 image/png')
  expect(cached()).toEqual([])
  expect(await ask(path)).toBe(picture)
  expect(asked).toEqual(['HEAD /v1/new/1-1.png', 'GET /v1/new/1-1.png'])

  objects = {}
  // A local request waits until the page is written, so the cache folder can be looked at right
  // after it.
  expect(await ask(path, 'GET', true)).toBe(picture)
  const address = createHash('sha256').update(`https://${store.domain}/v1/`).digest('hex')
  expect(cached()).toEqual([join(address, 'new/1-1.png')])
  // Another folder of the store may have other pictures under the same names.
  const moved = openLoader({ cacheDirectory, settings: { domain: store.domain, prefix: 'v2' } })
  expect(await moved.ask(path, 'GET', true)).toBe('428')
})

// Only a 404 is passed on; the other failures become 502. The last picture has a good signature
// and is 12 bytes over the limit of 32 MiB (2 ** 25 bytes), so it is the size that rules it out.
test.each([
  ['is not in the store', 404, '404'],
  ['the store refuses', 403, '502'],
  ['lies elsewhere', 302, '502'],
  ['is another kind of picture', webp, '502'],
  ['breaks off', (response: ServerResponse) => response.write(png, () => response.destroy()), '502'],
  ['is too big', (response: ServerResponse) => response.end(Buffer.concat([png, Buffer.alloc(2 ** 25)])), '502'],
])('a page that %s is not kept', async (_, object, status) => {
  objects['/v1/new/2-1.png'] = object
  const { ask, cached } = openLoader()
  expect(await ask('local-hymns/new/2-1.png')).toBe(status)
  expect(cached()).toEqual([])
})

test('a store that never answers is given up after twelve seconds', async () => {
  const limits: number[] = []
  // Replaces the clock: the limit is noted, and the signal aborts as soon as the request has
  // reached the server, which leaves it unanswered. So the test needn't wait twelve seconds.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(limit => {
    limits.push(limit)
    const caller = new AbortController()
    objects['/v1/new/3-1.png'] = () => caller.abort()
    return caller.signal
  })
  expect(await openLoader().ask('local-hymns/new/3-1.png')).toBe('502')
  expect(limits).toEqual([12_000])
})

test('a page that cannot be kept is shown all the same', async () => {
  const cacheDirectory = join(temporaryFolder(), 'score-cache')
  // Neither reading nor creating a folder below a plain file can work, so the cache fails both
  // before and after the download.
  writeFileSync(cacheDirectory, 'a file where the folder should be')
  expect(await openLoader({ cacheDirectory }).ask('local-hymns/new/1-1.png')).toContain('200')
})

test('a page is there for the hall before a virus scanner lets go of its file, and counts as kept after it', async () => {
  const { rename } = files
  const scanned = Promise.withResolvers<void>()
  files.rename = (...names) => scanned.promise.then(() => rename(...names))
  // Named imports of `node:fs/promises` see the replaced function only after this call. It is
  // needed again when the original is put back, which `restoreAllMocks` wouldn't do for a plain
  // assignment.
  syncBuiltinESMExports()
  onTestFinished(() => {
    files.rename = rename
    syncBuiltinESMExports()
  })
  const { ask, cached } = openLoader()
  const path = 'local-hymns/new/1-1.png'
  // The second answer comes from memory: the cache is still empty, and the store has been asked
  // only once.
  expect([await ask(path), await ask(path), cached()]).toEqual([expect.any(String), expect.any(String), []])
  expect(asked).toEqual(['GET /v1/new/1-1.png'])
  // Must not be awaited before `scanned` is resolved: a local request waits for the file to be
  // kept, and neither would ever finish.
  const check = ask(path, 'GET', true)
  scanned.resolve()
  expect(await check).toContain('200')
  expect(cached()).toHaveLength(1)
})

const faultyDomain = 'OSS 域名需要是 HTTPS 域名，目录请填写在 prefix。'

// HOST stands for the server's domain. Empty parts of a prefix are left out and the others
// encoded, so "/a//b c/" becomes "/a/b%20c/". A folder or a user name in the domain makes the
// address more than a bare origin, and "no host" can't be parsed at all.
test.each([
  [{ domain: 'HOST' }, '/new/1-1.png'],
  [{ domain: 'https://HOST/', prefix: '/a//b c/' }, '/a/b%20c/new/1-1.png'],
  [{ domain: 'HOST/folder' }, faultyDomain],
  [{ domain: 'http://HOST' }, faultyDomain],
  [{ domain: 'https://name@HOST' }, faultyDomain],
  [{ domain: 'no host' }, faultyDomain],
  [{ domain: 'HOST', prefix: 'a/../b' }, 'OSS 路径前缀格式有误。'],
])('with the settings %j it asks for, or says, %s', async (settings, expected) => {
  const domain = settings.domain.replace('HOST', store.domain)
  const answer = await openLoader({ settings: { ...settings, domain } }).ask('local-hymns/new/1-1.png', 'GET')
  // The same status either way: the store has nothing at these paths, and faulty settings leave no
  // store. The request or the message tells the cases apart.
  expect(answer).toBe('404')
  expect([...asked.map(request => request.replace('GET ', '')), ...errors]).toEqual([expected])
})

test('own settings go over the shipped ones, the environment over both, and an empty domain turns the store off', async () => {
  const configDirectory = temporaryFolder()
  writeFileSync(join(configDirectory, 'hymn-oss.json'), '{"prefix": "own"}')
  const path = 'local-hymns/new/1-1.png'
  await openLoader({ configDirectory }).ask(path)
  vi.stubEnv('HANXING_OSS_PREFIX', 'environment')
  await openLoader({ configDirectory }).ask(path)
  expect(asked).toEqual(['GET /own/new/1-1.png', 'GET /environment/new/1-1.png'])
  vi.stubEnv('HANXING_OSS_DOMAIN', '')
  // With a store set up this would be 428. An empty variable still counts as set and goes over the
  // shipped domain.
  expect(await openLoader({ configDirectory }).ask(path, 'GET', true)).toBe('404')
  expect(errors).toEqual([])

  writeFileSync(join(configDirectory, 'hymn-oss.json'), '{')
  // Making the loader is enough, as the settings are read at once.
  openLoader({ configDirectory })
  expect(errors).toEqual([`无法读取 OSS 配置 ${join(configDirectory, 'hymn-oss.json')}`])
})

test('every page of the shipped hymnals is there, and every song has its words', () => {
  const data = join(import.meta.dirname, '../../data')
  const { songs } = JSON.parse(readFileSync(join(data, 'hymn-lyrics.json'), 'utf8'))
  const ids: string[] = []
  for (const book of globSync('*', { cwd: join(data, 'hymn-scores') })) {
    const folder = join(data, 'hymn-scores', book)
    const { entries } = JSON.parse(readFileSync(join(folder, 'index.json'), 'utf8'))
    ids.push(...entries.map(({ number }: { number: string }) => `${book}:${number}`))
    const pages = entries.flatMap((entry: { pages: string[] }) => entry.pages)
    // Compared as sorted lists, so a missing file, a stray one and a page listed twice all fail.
    expect(pages.toSorted()).toEqual(
      globSync('*', { cwd: folder })
        .filter(name => name !== 'index.json')
        .toSorted(),
    )
  }
  expect(ids.toSorted()).toEqual(Object.keys(songs).toSorted())
})
