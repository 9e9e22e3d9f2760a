/*
 * Drives the signed-in client against a test service whose routes each test sets, and checks what
 * travels, what is refused and which error the caller sees. Tests first prepare a session or a
 * request, then make the service misbehave, expire the sign-in or hold an answer, and only then
 * look at the outcome. That order matters: a session made after the change would fail for another
 * reason. Sizes are tried on both sides of their limits, and the error's wording and status tell
 * which check has refused.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { openSignedIn, youth } from '../../testing/account-client.ts'
import type { Routes } from '../../testing/account-service/exchange.ts'
import type { AccountClient } from './account-client.ts'

const id = '6c84fb90-12c4-11e1-840d-7b25c5ee775a'
const digest = 'a'.repeat(64)
const mebibyte = 1024 * 1024

/**
 * Each piece is made only when the upload asks for it, so 200 pieces of 1 MiB are never in memory
 * together.
 */
async function* pieces(count: number, size = mebibyte) {
  for (let piece = 0; piece < count; piece++) yield new Uint8Array(size)
}

const bytes = (size: number, headers = {}) =>
  new Response(new Uint8Array(size), { headers: { 'Content-Length': `${size}`, ...headers } })

test('a file goes up piece by piece, with its size told first', async () => {
  let received = 0
  const { client, asked } = await openSignedIn({
    routes: {
      async 'PUT file-library/file/:'({ upload }) {
        for await (const piece of upload) received += piece.length
        return Response.json({ received })
      },
    },
  })
  const session = await client.fileLibrarySession()
  const answer = await session.transfer(id, { body: pieces(20), size: 20 * mebibyte })
  expect(await answer.json()).toEqual({ received: 20 * mebibyte })
  // The default lets the comparison below fail with a readable difference when no such request was
  // recorded, instead of an error from the destructuring.
  const [{ headers } = { headers: {} }] = asked('PUT file-library/file/:')
  expect(headers).toMatchObject({ 'content-length': `${20 * mebibyte}`, origin: expect.stringContaining('http://127') })
  // The id becomes part of the path, so its form is checked before a request is made; `../me`
  // would otherwise point to another route.
  await expect(session.transfer('../me', {})).rejects.toThrow('无效的文件编号。')
})

test("a refusal in the middle of an upload is told in the service's words, an interruption in the program's", async () => {
  const routes: Routes = { 'PUT file-library/file/:': () => Response.json({}) }
  const { service, client } = await openSignedIn({ routes })
  const session = await client.fileLibrarySession()
  const send = (signal?: AbortSignal) =>
    session.transfer(id, { body: pieces(200), size: 200 * mebibyte, ...(signal && { signal }) })
  // Three sources of the message: the answer's own text with its status 409, the fallback when a
  // 503 brings no text, and status 0 when there is no answer at all because the signal was aborted
  // from the start.
  service.misbehave('PUT file-library/file/:', 'refuse-upload')
  await expect(send()).rejects.toMatchObject({ message: '云端空间已满。', status: 409 })
  service.misbehave('PUT file-library/file/:', 503)
  await expect(send()).rejects.toMatchObject({ message: '文件传输失败，请重试。', status: 503 })
  await expect(send(AbortSignal.abort())).rejects.toMatchObject({ message: '文件传输中断，请重试。', status: 0 })
})

test('a session belongs to the one who signed in, whatever the service still answers', async () => {
  const { service, client, arrived } = await openSignedIn({
    routes: {
      'GET file-library': () => Response.json({ files: [] }),
      'GET file-library/status': () => Response.json({ available: true }),
      'GET file-library/file/:': () => bytes(5),
    },
  })
  const session = await client.fileLibrarySession()
  // An empty action asks for `file-library` itself, without a slash after it.
  expect(await session.control('')).toEqual({ files: [] })
  service.misbehave('GET file-library/status', 401)
  expect(await session.availability()).toEqual({ available: false, configured: false })
  // The same session can go on asking after the 401: `check` accepts an expired token as long as
  // nobody else signs in. A 503 is passed on and not read as "not available".
  service.misbehave('GET file-library/status', 503)
  await expect(session.availability()).rejects.toMatchObject({ status: 503 })

  const release = service.hold('GET file-library/file/:')
  const transfer = session.transfer(id, {})
  // The request must have reached the service before the other account signs in. Otherwise the
  // check at the start of `transfer` would fail with the same message, and the one made on the
  // answer would go untested.
  await arrived('GET file-library/file/:')
  await client.login(youth)
  release()
  const switched = { message: '登录账号已切换，请重新操作。', status: 401 }
  await expect(transfer).rejects.toMatchObject(switched)
  await expect(session.availability()).rejects.toMatchObject(switched)
  // The late answer to the old token must not end the newer sign-in.
  expect((await client.state()).account?.email).toBe(youth.identifier)
})

/** Each gets ready while the sign-in still holds. */
const questions: Record<string, (client: AccountClient) => Promise<() => Promise<unknown>>> = {
  async 'the list of files'(client) {
    const { control } = await client.fileLibrarySession()
    return () => control('')
  },
  async 'a file'(client) {
    const { transfer } = await client.fileLibrarySession()
    return () => transfer(id, {})
  },
  async 'a part of a document'(client) {
    const { transfer } = await client.backupSession('slide-cloud')
    return () => transfer(id, digest)
  },
  'an attachment': async client => () => client.supportDownload(id),
  'the tickets': async client => () => client.support('list', {}),
  'a new password': async client => () => client.changePassword({}),
}

test.each(Object.entries(questions))('an expired sign-in ends when %s is asked for', async (_, prepare) => {
  const { service, client, file, tellExpired } = await openSignedIn()
  // Preparing comes before the expiry, because making a session needs a valid token, and
  // `backupSession` also asks for `me`. The refusal then meets the request itself.
  const ask = await prepare(client)
  service.expire()
  await expect(ask()).rejects.toThrow()
  // The notice may come a little after the rejection, hence the polling; it must come once.
  await expect.poll(() => tellExpired.mock.calls.length).toBe(1)
  expect(existsSync(file)).toBe(false)
  // The token is gone by now, so `require` fails on this computer without asking the service.
  await expect(client.fileLibrarySession()).rejects.toMatchObject({ status: 401, message: '请先登录账号。' })
})

test('chunks of documents travel by upload and digest, up to 8 MiB each', async () => {
  // The download route reads this variable at each request, so changing it changes the next
  // answer.
  let size = 8 * mebibyte
  const sent: number[] = []
  const { service, client } = await openSignedIn({
    routes: {
      async 'PUT slide-cloud/:/:'({ upload }) {
        for await (const piece of upload) sent.push(piece.length)
        return Response.json({})
      },
      'GET slide-cloud/:/:': () => bytes(size),
    },
  })
  const session = await client.backupSession('slide-cloud')
  expect(session).toMatchObject({ accountId: 1, accountLabel: 'media@example.org' })
  await session.transfer(id, digest, new Uint8Array(5))
  // Five bytes fit into a single piece of 256 KiB, so the service sees one piece of 5.
  expect(sent).toEqual([5])
  expect(await session.transfer(id, digest)).toHaveLength(size)
  // The loop assigns the outer `size`: 0 lies below the minimum of 1, and 8,388,609 is one above
  // the limit of 8,388,608. Both are refused by the announced length, before the body is read.
  for (size of [0, 8 * mebibyte + 1]) {
    await expect(session.transfer(id, digest)).rejects.toThrow('下载的素材分块大小无效。')
  }
  await expect(session.transfer(id, 'A'.repeat(64))).rejects.toThrow('素材分块编号无效。')
  // Back within the limits, or the size error would come before the interruption that is wanted
  // here.
  size = 100
  service.misbehave('GET slide-cloud/:/:', 'cut')
  await expect(session.transfer(id, digest)).rejects.toMatchObject({
    message: '素材传输中断，重新操作可继续。',
    status: 0,
  })
})

test('each support action has its route, and a refused session ends there', async () => {
  const routes: Routes = {}
  for (const route of [
    'GET support/badge',
    'GET support',
    'GET support/ticket',
    'POST support/read',
    'POST support',
    'POST support/ticket',
  ]) {
    // Each route answers with its own name; what counts is which one was asked.
    routes[route] = () => Response.json({ route })
  }
  const { service, client } = await openSignedIn({ routes })
  const asked = async (action: string, data?: object) => {
    await client.support(action, data)
    // The last recorded request is the one just made, as `support` has been awaited. With a query
    // the whole address is compared, else the route's pattern.
    const { route, url } = service.requests.at(-1)!
    return url.includes('?') ? `GET ${url}` : route
  }
  expect(await asked('badge')).toBe('GET support/badge')
  expect(await asked('list', {})).toBe('GET /api/support?before=9007199254740991')
  expect(await asked('list', { before: 'a&b' })).toBe('GET /api/support?before=a%26b')
  expect(await asked('detail', { id: 7 })).toBe('GET /api/support/ticket?id=7')
  expect(await asked('send', { title: 'a' })).toBe('POST support')
  expect(await asked('send', { id: 7 })).toBe('POST support/ticket')
  expect(service.requests.at(-1)?.body).toEqual({ id: 7 })
  await expect(client.support('detail', { id: '7&x=1' })).rejects.toThrow('无效的反馈请求。')
  // A lookup by name in a plain object would find `constructor` on its prototype; the action must
  // match one of the known words.
  await expect(client.support('constructor', {})).rejects.toThrow('无效的反馈请求。')

  service.misbehave('GET support/badge', 401)
  await expect(client.support('badge', undefined)).rejects.toMatchObject({ message: '登录已过期，请重新登录。' })
  // The 401 has also ended the sign-in, and that is not mistaken for being offline.
  expect(await client.state()).toEqual({ account: null, offline: false })
})

const largest = 3 * mebibyte
const name = "attachment; filename*=UTF-8''%E5%9B%BE.png"

test.each([
  { what: 'the largest', size: largest, fits: true },
  { what: 'one a byte too large', size: largest + 1 },
  { what: 'an empty one', size: 0 },
  { what: 'a picture that can be shown', headers: { 'Content-Type': 'image/png' }, image: true, fits: true },
  { what: 'a picture that can not', headers: { 'Content-Type': 'image/webp' }, image: true },
  { what: 'a name in another form', headers: { 'Content-Disposition': 'attachment; filename="a.png"' } },
  { what: 'a name that is no text', headers: { 'Content-Disposition': "attachment; filename*=UTF-8''%E5" } },
])('of support attachments $what is taken as it should', async ({ size = 10, headers, image = false, fits }) => {
  // The row's headers come last, so a row can replace the valid file name. Both routes give the
  // same answer, and `image` alone decides which is asked and whether the picture type counts.
  const answer = () => bytes(size, { 'Content-Disposition': name, ...headers })
  const { client } = await openSignedIn({ routes: { 'GET support/attachment': answer, 'GET support/image': answer } })
  const download = client.supportDownload(id, image)
  if (fits) expect((await download).bytes).toHaveLength(size)
  else await expect(download).rejects.toThrow('无法下载此反馈附件。')
  // `%E5%9B%BE` are the three UTF-8 bytes of 图. The row with `%E5` alone breaks off inside a
  // character and is refused.
  if (fits) expect((await download).name).toBe('图.png')
})
