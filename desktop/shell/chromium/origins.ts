// Private schemes on a browser that knows none: `scheme://host/path` is shown to it as
// `http://host.scheme.localhost/path`, a secure context with the same storage at every start, and answered
// by a server on this machine that serves nobody but this browser.
import { randomBytes } from 'node:crypto'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { type AddressInfo, createServer } from 'node:net'
import { PassThrough, Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { Protocol } from 'devtools-protocol'
import { createParcels, type Parcels } from './parcels.ts'
import { bytesPath } from './wire.ts'

type SchemeHandler = (request: Request) => Response | Promise<Response>

type GiveCookie = (cookie: Protocol.Network.CookieParam) => Promise<unknown>

export interface Origins {
  /** What the pages' own end of the bridge sends and fetches there. */
  readonly parcels: Parcels
  register(scheme: string): void
  handle(scheme: string, handler: SchemeHandler): void
  /** The address as the host knows it. */
  toShell(url: string): string
  /** The address as the browser knows it. */
  toBrowser(url: string): string
  /** Takes a port; gives the browser's arguments that lead the schemes there, its first page among them. */
  listen(): Promise<string[]>
  /**
   * Starts to answer. Apart from `listen`, as Node's HTTP takes a while to load: the browser starts before it.
   * `giveCookie` puts a cookie into this browser and no other.
   */
  serve(giveCookie: GiveCookie): Promise<void>
  /**
   * The header that proves a document's request to come from this browser, for an address of a private scheme.
   * The answer brings a cookie, which then speaks for all that the document loads.
   */
  passFor(browserUrl: string): { name: string; value: string }[]
  close(): void
}

/**
 * The browser opens this host at its start and gets an empty answer (204), so it stays on its initial page. The process
 * of that page belongs to no site yet, and paints the program's first page, too.
 */
const firstHost = 'first'

const browserAddress = /^http:\/\/([\w.-]+)\.([\w-]+)\.localhost(?=[/?#]|$)/

export function createOrigins(): Origins {
  const schemes = new Set<string>()
  const handlers = new Map<string, SchemeHandler>()
  const parcels = createParcels()
  const pass = { name: 'x-shell-pass', value: randomBytes(32).toString('hex') }
  const cookieName = 'shell'
  const cookie = `${cookieName}=${pass.value}`

  const toShell = (url: string) =>
    url.replace(browserAddress, (whole, host: string, scheme: string) =>
      schemes.has(scheme) ? `${scheme}://${host}` : whole,
    )
  const toBrowser = (url: string) =>
    url.replace(/^([\w-]+):\/\/([\w.-]+)/, (whole, scheme: string, host: string) =>
      schemes.has(scheme) ? `http://${host}.${scheme}.localhost` : whole,
    )

  const hasPass = ({ headers }: IncomingMessage) => headers[pass.name] === pass.value
  const hasCookie = ({ headers }: IncomingMessage) => (headers.cookie ?? '').split('; ').includes(cookie)
  let giveCookie: GiveCookie

  /**
   * The browser forgets the cookie when its network process crashes. It gets the cookie anew and is told to ask
   * once more; a stranger comes back without one.
   */
  async function sendBack(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { headers, url } = request
    const site = `http://${headers.host}/`
    request.resume()
    try {
      await giveCookie({ name: cookieName, value: pass.value, url: site, httpOnly: true, sameSite: 'Strict' })
      response.writeHead(307, { location: url }).end()
    } catch {
      // The browser is ending, and its pages with it.
      response.writeHead(403).end()
    }
  }

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (request.headers.host?.startsWith(`${firstHost}.`)) {
      response.writeHead(204).end()
      return
    }
    const url = toShell(`http://${request.headers.host}${request.url}`)
    const handler = handlers.get(url.slice(0, url.indexOf(':')))
    if (handler && !request.headers.cookie && !hasPass(request)) return sendBack(request, response)
    if (!handler || !(hasPass(request) || hasCookie(request))) {
      response.writeHead(403).end()
      return
    }
    if (request.url?.startsWith(bytesPath)) return parcels.answer(request, response)
    const headers = new Headers()
    for (const [name, value] of Object.entries(request.headers)) {
      if (name === 'cookie' || name === 'host' || name === pass.name || value === undefined) continue
      const text = String(value)
      headers.set(name, name === 'origin' || name === 'referer' ? toShell(text) : text)
    }
    const left = new AbortController()
    response.on('close', () => {
      if (!response.writableFinished) left.abort()
    })
    const method = request.method ?? 'GET'
    const hasBody = method !== 'GET' && method !== 'HEAD'
    // Through a stream of its own: a handler that stops reading must not end the browser's connection.
    const body = hasBody ? (Readable.toWeb(request.pipe(new PassThrough())) as ReadableStream<Uint8Array>) : null
    const init = { method, headers, body, signal: left.signal, duplex: 'half' as const }
    let result: Response
    try {
      result = await handler(new Request(url, init))
    } finally {
      // The browser reads no answer before it has sent everything, wanted or not.
      request.unpipe().resume()
    }
    if (hasPass(request)) response.setHeader('set-cookie', `${cookie}; Path=/; HttpOnly; SameSite=Strict`)
    response.writeHead(result.status, Object.fromEntries(result.headers))
    if (result.body && method !== 'HEAD') await pipeline(Readable.fromWeb(result.body as never), response)
    else response.end()
  }

  // Holds the port. Whoever connects before there is a page is a stranger.
  const door = createServer(socket => socket.destroy())
  let server: Server | undefined

  async function serve(give: GiveCookie): Promise<void> {
    giveCookie = give
    const http = await import('node:http')
    server = http.createServer((request, response) => {
      answer(request, response).catch(error => {
        if (response.destroyed) return
        // An answer that broke off must not look complete.
        if (response.headersSent) return response.destroy()
        console.error(error)
        response.writeHead(500, { 'content-type': 'text/plain; charset=utf-8' }).end(String(error))
      })
    })
    // An idle connection is the browser's to close: closing it here could cross its next request.
    server.keepAliveTimeout = 0
    server.requestTimeout = 0
    server.headersTimeout = 0
    server.listen(door)
  }

  return {
    parcels,
    passFor: url => (toShell(url) === url ? [] : [pass]),
    toShell,
    toBrowser,
    register: scheme => void schemes.add(scheme),
    handle: (scheme, handler) => void handlers.set(scheme, handler),
    async listen() {
      await new Promise<void>((resolve, reject) => {
        door.once('error', reject)
        door.listen(0, '127.0.0.1', resolve)
      })
      const { port } = door.address() as AddressInfo
      const rules = [...schemes].map(scheme => `MAP *.${scheme}.localhost:80 127.0.0.1:${port}`)
      const [scheme] = schemes
      // A window without the browser's own bars, from which the others are made.
      const first = scheme ? toBrowser(`${scheme}://${firstHost}/`) : 'data:text/html,'
      return [`--app=${first}`, `--host-resolver-rules=${rules.join(', ')}`]
    },
    serve,
    close() {
      door.close()
      server?.close()
      server?.closeAllConnections()
    },
  }
}
