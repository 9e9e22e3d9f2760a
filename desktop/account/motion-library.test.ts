/*
 * Runs the library of motion backgrounds against a local account service and a temporary library,
 * and checks what it asks for, what it stores and which message it fails with. Each test opens its
 * own pair through openLibrary or createTestLibrary, and their cleanup is registered at once. Time
 * is a plain number that tests move by hand, so the five minutes of the catalog pass without
 * waiting. Requests are counted at the service, which shows whether an answer came from the
 * network or from the store.
 */
import { createHash } from 'node:crypto'
import { expect, onTestFinished, test } from 'vitest'
import { type ServiceOptions, startAccountService } from '../../testing/account-service.ts'
import { createTestLibrary } from '../../testing/library.ts'
import { createHostRequest } from '../host-request.ts'
import { createDesktopMotionLibrary } from './motion-library.ts'

/**
 * The picture is just the text "poster"; its decoded bytes are what a later test hashes to find
 * the stored asset.
 */
const poster = `data:image/jpeg;base64,${Buffer.from('poster').toString('base64')}`
/**
 * Route names as the test service records them; they serve both to count requests and to make or
 * hold an answer.
 */
const catalog = 'GET motion-backgrounds'
const video = 'GET /motion-backgrounds/:/:.mp4'

async function openLibrary(options?: ServiceOptions) {
  const service = await startAccountService(options)
  const { library, remove } = createTestLibrary()
  onTestFinished(async () => {
    remove()
    await service.close()
  })
  // An object, so that a library made earlier sees the time a test sets later.
  const clock = { ms: 1_000_000 }
  // A second call gives a new library over the same store and service, as after a restart: what
  // was stored remains, what was in memory is gone.
  const start = () => createDesktopMotionLibrary(library, service.origin, createHostRequest({}), () => clock.ms)
  // Gives back the service's own entry, which tests read for its digest or change to spoil the
  // catalog.
  const add = (id: string, more = {}) =>
    service.backgrounds.add({ id, title: id, poster, ...more }, Buffer.from(`film ${id}`))
  const count = (route: string) => service.requests.filter(request => request.route === route).length
  const saved = (id: string) => library.get('preferences', `motion-background:${id}`)
  return { service, library, clock, motion: start(), start, add, count, saved }
}

const offline = '无法读取在线背景。请联网后重试。'
const unreadable = '无法读取动态背景，请检查网络后重试。'

test('the catalog is asked at most every five minutes, and the stored one serves without a network', async () => {
  const { service, clock, motion, start, add, count } = await openLibrary()
  // Spoils a single request: the first list fails, with nothing stored to fall back on, and the
  // next one succeeds.
  service.misbehave(catalog, 503)
  await expect(motion.list()).rejects.toThrow(offline)
  add('river', { category: 'nature' })
  add('snow', { category: 'winter' })
  const both = [
    { id: 'river', title: 'river', poster, category: 'nature', cached: false },
    { id: 'snow', title: 'snow', poster, category: 'general', cached: false },
  ]
  // The two simultaneous calls share one request. The unlisted category "winter" comes out as
  // "general".
  expect(await Promise.all([motion.list(), motion.list()])).toEqual([both, both])
  clock.ms += 299_999
  await motion.list()
  // One failed and one good request; at 299,999 ms the catalog is still fresh, so the third list
  // asks nothing.
  expect(count(catalog)).toBe(2)

  // Now exactly 300,000 ms have passed and the catalog is due again, but the service is closed.
  // Both the old library and a new one must answer from the store.
  clock.ms += 1
  await service.close()
  expect(await motion.list()).toEqual(both)
  expect(await start().list()).toEqual(both)
})

test('without a service nobody is sent to check the network', async () => {
  // Set up by hand, because openLibrary would start a service.
  const { library, remove } = createTestLibrary()
  onTestFinished(remove)
  const motion = createDesktopMotionLibrary(library, '', createHostRequest({}))
  await expect(motion.list()).rejects.toThrow('此版本尚未配置账号服务。')
})

test('each run asks once, and after a failure again', async () => {
  const { service, motion, start, add, count } = await openLibrary()
  add('river')
  await motion.list()
  const next = start()
  service.misbehave(catalog, 'text')
  expect(await next.list()).toHaveLength(1)
  expect(await next.list()).toHaveLength(1)
  expect(await next.list()).toHaveLength(1)
  // One request from the first run, then two from the second: its first answer is spoilt and the
  // stored catalog steps in, the next call asks again, and the last one is content with that.
  expect(count(catalog)).toBe(3)
})

test.each([
  { what: 'a title of spaces', spoilt: { title: '  ' } },
  { what: 'a title of 41 characters', spoilt: { title: 'a'.repeat(41) } },
  { what: 'an empty film', spoilt: { size: 0 } },
  { what: 'a film above 12 MiB', spoilt: { size: 12 * 1024 * 1024 + 1 } },
  { what: 'a digest in capitals', spoilt: { sha256: 'A'.repeat(64) } },
  { what: 'a poster of another type', spoilt: { poster: poster.replace('jpeg', 'png') } },
  { what: 'an id that is a path', spoilt: { id: '../me' } },
  { what: 'the id of another one', spoilt: { id: 'river' } },
])('$what spoils the whole catalog', async ({ spoilt }) => {
  const { motion, add } = await openLibrary()
  add('river')
  // Only the second entry is spoilt, and the sound one beside it does not save the list. With no
  // earlier catalog stored, the failure reaches the caller.
  Object.assign(add('snow'), spoilt)
  await expect(motion.list()).rejects.toThrow(offline)
})

test('a background is fetched once, with its poster, and again when it has changed or is lost', async () => {
  const { service, library, clock, motion, add, count, saved } = await openLibrary()
  const { sha256 } = add('river')
  await Promise.all([motion.download('river'), motion.download('river')])
  await motion.download('river')
  // Two calls at once and one afterwards lead to one request: the second joins the first, the
  // third finds the film stored.
  expect(count(video)).toBe(1)
  // Assets are filed under the SHA-256 of their bytes, here the decoded picture and not its data
  // URL.
  const posterId = createHash('sha256').update('poster').digest('hex')
  expect(saved('river')).toEqual({
    video: { $asset: sha256, type: 'video/mp4' },
    poster: { $asset: posterId, type: 'image/jpeg' },
  })
  expect(Buffer.from(library.readAsset(sha256)!).toString()).toBe('film river')
  expect(await motion.list()).toMatchObject([{ cached: true }])

  // The same id with another film. After five minutes the new catalog shows it as not cached,
  // although the old film is still stored.
  service.backgrounds.add({ id: 'river', title: 'River', poster }, Buffer.from('another film'))
  clock.ms += 300_000
  expect(await motion.list()).toMatchObject([{ title: 'River', cached: false }])
  await motion.download('river')
  expect(await motion.list()).toMatchObject([{ cached: true }])
  // A capital letter makes the id invalid, while "lake" is well formed and merely not in the
  // catalog.
  await expect(motion.download('River')).rejects.toThrow('动态背景编号无效。')
  await expect(motion.download('lake')).rejects.toThrow('找不到此动态背景，请刷新后重试。')
})

test('two different ones are fetched at a time; who joins is no third', async () => {
  const { service, motion, add, saved } = await openLibrary()
  for (const id of ['a', 'b', 'c']) add(id)
  await motion.list()
  // Each hold keeps one film request open until its release is called, so both places stay taken
  // while "c" is tried.
  const releases = [service.hold(video), service.hold(video)]
  // The second "a" joins the first, so these three calls take two places.
  const downloads = ['a', 'b', 'a'].map(motion.download)
  await expect(motion.download('c')).rejects.toThrow('已有背景正在下载，请稍后重试。')
  for (const release of releases) release()
  await Promise.all(downloads)
  // The same id that was refused now succeeds, which shows that finished downloads give their
  // places back.
  await motion.download('c')
  expect(saved('c')).toBeTruthy()
})

test.each([
  { how: 'longer', message: unreadable },
  { how: 404, message: unreadable },
  { how: 'cut', message: '下载动态背景失败，请检查网络后重试。' },
  { how: 'redirect', message: '下载动态背景失败，请检查网络后重试。' },
  { how: 'other bytes', message: '动态背景校验失败，请重新下载。' },
] as const)('a download with $how stores nothing', async ({ how, message }) => {
  // "film RIVER" has the same ten bytes in length as "film river", so the size fits and only the
  // digest can tell them apart.
  const routes = { [video]: () => new Response('film RIVER') }
  const { service, motion, add, saved } = await openLibrary(how === 'other bytes' ? { routes } : {})
  add('river')
  if (how !== 'other bytes') service.misbehave(video, how)
  await expect(motion.download('river')).rejects.toThrow(message)
  // Checked in the store and in the list: a failed download must leave no record that would make
  // the background look cached.
  expect(saved('river')).toBeUndefined()
  await expect(motion.list()).resolves.toMatchObject([{ cached: false }])
})
