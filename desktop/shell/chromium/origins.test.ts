import { type IncomingMessage, request } from 'node:http'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { createOrigins } from './origins.ts'

const origins = createOrigins()
// Has to come before passFor below, which runs while the file loads: for an unregistered scheme it
// returns an empty list, and `own` would hold no pass.
origins.register('hanxing')
let port = ''
const given: object[] = []

beforeAll(async () => {
  origins.handle('hanxing', () => new Response('inside'))
  port = (await origins.listen()).at(-1)?.split(':').at(-1) ?? ''
  await origins.serve(async cookie => given.push(cookie))
})
afterAll(() => origins.close())

const [pass] = origins.passFor('http://app.hanxing.localhost/')
const own = `shell=${pass?.value}`

test.each([
  ['the browser itself', 'app.hanxing.localhost', own, 200],
  ['a guessed cookie', 'app.hanxing.localhost', 'shell=0', 403],
  ['a foreign page that leads its own name here', 'evil.example', own, 403],
  ['the bare address', '127.0.0.1', own, 403],
])('%s is answered as it should be', async (_, host, cookie, status) => {
  const answer = await new Promise(resolve => {
    request({ port, host: '127.0.0.1', headers: { host, cookie } }, response => {
      response.resume()
      resolve(response.statusCode)
    }).end()
  })
  expect(answer).toBe(status)
})

test('a request without the cookie is sent back, and this browser alone gets the cookie for it', async () => {
  const headers = { host: 'app.hanxing.localhost' }
  const { statusCode, headers: answer } = await new Promise<IncomingMessage>(resolve =>
    request({ port, host: '127.0.0.1', path: '/a?b', headers }, resolve).end(),
  )
  expect([statusCode, answer.location, answer['set-cookie']]).toEqual([307, '/a?b', undefined])
  expect(given).toEqual([expect.objectContaining({ url: 'http://app.hanxing.localhost/', value: pass?.value })])
})

test('the pass brings the cookie, and no other site gets it', async () => {
  const headers = { host: 'app.hanxing.localhost', [pass?.name ?? '']: pass?.value ?? '' }
  const answer = await new Promise<IncomingMessage>(resolve =>
    request({ port, host: '127.0.0.1', headers }, resolve).end(),
  )
  answer.resume()
  expect(answer.headers['set-cookie']).toEqual([`${own}; Path=/; HttpOnly; SameSite=Strict`])
  expect(origins.passFor('http://app.hanxing.localhost.example/')).toEqual([])
  expect(origins.passFor('https://example.org/')).toEqual([])
})

test('a refused upload is taken in to its end, since the browser reads no answer before', async () => {
  const headers = { host: 'app.hanxing.localhost', cookie: own }
  // Settles once all 30 MB have been handed over, more than the connection's buffers hold: the
  // handler never reads the body, so this hangs if the server stops draining it.
  await new Promise<void>(sent => {
    request({ port, host: '127.0.0.1', method: 'POST', headers }, response => response.resume()).end(
      new Uint8Array(30_000_000),
      sent,
    )
  })
})

test('only registered schemes are translated', () => {
  expect(origins.toBrowser('hanxing://app/x?y#z')).toBe('http://app.hanxing.localhost/x?y#z')
  expect(origins.toShell('http://app.hanxing.localhost')).toBe('hanxing://app')
  expect(origins.toBrowser('https://app/x')).toBe('https://app/x')
  expect(origins.toShell('http://app.hanxing.localhost.example/')).toBe('http://app.hanxing.localhost.example/')
})
