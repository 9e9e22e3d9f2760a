/*
 * Checks `createHostRequest` against real servers on this computer: one that echoes method and
 * body, a store that speaks HTTPS, and a proxy that notes what it is asked for. The proxy test
 * runs in this process, the certificate test in child processes, because the trusted certificates
 * are set once for a whole process.
 */
import { execFile } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { createServer, request as forward, type IncomingMessage, type ServerResponse } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { text } from 'node:stream/consumers'
import { getCACertificates, setDefaultCACertificates } from 'node:tls'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'
import { startScoreStore } from '../testing/score-store.ts'
import { createHostRequest } from './host-request.ts'

/**
 * Waits for the whole body before it answers. Without one the answer is the method and a space,
 * `GET `.
 */
async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
  response.end(`${request.method} ${await text(request)}`)
}

/**
 * Port 0 lets the system pick a free one. The result has no scheme, so it fits into an address as
 * well as after `PROXY`.
 */
async function listen(server: ReturnType<typeof createServer>): Promise<string> {
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  return `127.0.0.1:${(server.address() as AddressInfo).port}`
}

/** As a church's network has it, or a program on this computer. */
async function startProxy() {
  const asked: string[] = []
  const proxy = createServer((request, response) => {
    asked.push(request.url ?? '')
    const { method, headers } = request
    request.pipe(forward(request.url ?? '', { method, headers }, answer => answer.pipe(response)))
  })
  // HTTPS arrives as `CONNECT` with `host:port`. Only the port is used, and the tunnel ends on
  // this computer whatever the host is called. The 200 must go out before the piping, as the
  // client starts TLS only after it.
  proxy.on('connect', ({ url = '' }, socket) => {
    asked.push(url)
    const target = connect(Number(url.split(':')[1]), '127.0.0.1', () => {
      socket.write('HTTP/1.1 200 OK\r\n\r\n')
      socket.pipe(target).pipe(socket)
    })
  })
  return { place: await listen(proxy), asked }
}

async function* pieces() {
  yield Buffer.from('first, ')
  yield Buffer.from('second')
}

test('requests of every kind go through the proxy that the system names at that moment', async () => {
  const store = await startScoreStore(answer)
  onTestFinished(() => store.close())
  // `trustSystem` builds on the default certificates, so the store's stays trusted after the first
  // request.
  setDefaultCACertificates([...getCACertificates('default'), readFileSync(store.certificate, 'utf8')])
  const plain = `http://${await listen(createServer(answer))}/film`
  const { place, asked } = await startProxy()
  // SOCKS is passed over and the next way, `PROXY`, is taken.
  let proxy = `SOCKS5 127.0.0.1:9; PROXY ${place}; DIRECT`
  const request = createHostRequest({ session: { defaultSession: { resolveProxy: async () => proxy } } })
  const ask = async (address: string, method: string, body?: string | AsyncIterable<Uint8Array>) =>
    (await request(address, { method, body, signal: AbortSignal.timeout(20_000) })).text()

  expect(await ask(`https://${store.domain}/page`, 'GET')).toBe('GET ')
  expect(await ask(plain, 'POST', 'values')).toBe('POST values')
  expect(await ask(plain, 'PUT', pieces())).toBe('PUT first, second')
  // The tunnel is noted by host and port, plain requests by their full address.
  expect(asked).toEqual([store.domain, plain, plain])
  proxy = 'DIRECT'
  expect(await ask(plain, 'GET')).toBe('GET ')
  // Still three: the direct request passed the proxy by, though `request` was made before the
  // change.
  expect(asked).toHaveLength(3)
})

/**
 * With `-e` there is no script path, so `argv[1]` is already the address. No session is given, so
 * no proxy is asked for.
 */
const program = `import { createHostRequest } from '${import.meta.resolve('./host-request.ts')}'
const answer = await createHostRequest({})(process.argv[1], { signal: AbortSignal.timeout(20_000) })
console.log(await answer.text())`

test('a certificate counts that only the system knows, and one that nobody knows is refused', async () => {
  const store = await startScoreStore(answer)
  onTestFinished(() => store.close())
  // A program reads the system's certificates once.
  const ask = (systemCertificates: string) =>
    promisify(execFile)(process.execPath, ['--input-type=module', '-e', program, `https://${store.domain}/`], {
      env: { SSL_CERT_FILE: systemCertificates },
    })
  expect((await ask(store.certificate)).stdout).toBe('GET \n')
  // The failed request ends the child with an error, and `execFile` puts what it printed into the
  // rejection's message.
  await expect(ask('')).rejects.toThrow('DEPTH_ZERO_SELF_SIGNED_CERT')
})
