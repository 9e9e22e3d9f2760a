// A small account service on this computer, for tests and for trying by hand. It can be told to misbehave,
// since that is what a program has to live with.
import { once } from 'node:events'
import { createServer, type IncomingHttpHeaders, type IncomingMessage, type ServerResponse } from 'node:http'
import { resolve } from 'node:path/posix'
import { Readable } from 'node:stream'
import { json } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { createAccounts, type Mail } from './account-service/accounts.ts'
import { createBackgrounds } from './account-service/backgrounds.ts'
import { createDocuments } from './account-service/documents.ts'
import { Refusal, type Routes } from './account-service/exchange.ts'
import { createFiles } from './account-service/files.ts'
import { createSupport } from './account-service/support.ts'

/**
 * A number is a status without a reason. `cut` breaks off in the middle of the body, `longer` adds a byte to it,
 * `text` answers a web page, `refuse-upload` refuses in the middle of the request, and `lose-answer` does the work
 * but says nothing.
 */
export type Misbehaviour =
  | number
  | { status: number; error: string }
  | 'redirect'
  | 'silence'
  | 'cut'
  | 'longer'
  | 'text'
  | 'refuse-upload'
  | 'lose-answer'

export interface ServiceRequest {
  /** As in the tables of routes, for example `GET file-library/file/:`. */
  route: string
  url: string
  headers: IncomingHttpHeaders
  /** Of a JSON request. */
  body: Record<string, unknown>
}

const refusal = (status: number, error?: string) => Response.json({ error }, { status })

function takeFor<Plan extends { route: string }>(route: string, plans: Plan[]): Plan | undefined {
  const index = plans.findIndex(plan => plan.route === route)
  return index < 0 ? undefined : plans.splice(index, 1)[0]
}

/** What the service says without doing its work. */
function answerInstead(how: Misbehaviour | undefined): Response | undefined {
  if (typeof how === 'number') return refusal(how)
  if (typeof how === 'object') return refusal(how.status, how.error)
  // Followed, it would look like a success.
  if (how === 'redirect') return new Response(null, { status: 302, headers: { Location: '/api/me' } })
  if (how === 'text') return new Response('<title>Gateway</title>', { headers: { 'Content-Type': 'text/html' } })
  if (how === 'refuse-upload') return refusal(409, '云端空间已满。')
  return undefined
}

async function send(answer: Response, response: ServerResponse): Promise<void> {
  response.writeHead(answer.status, [...answer.headers].flat())
  if (answer.body) await pipeline(Readable.fromWeb(answer.body as Parameters<typeof Readable.fromWeb>[0]), response)
  else response.end()
}

async function sendWrongly(answer: Response, response: ServerResponse, how: Misbehaviour): Promise<void> {
  if (how === 'lose-answer') return void response.destroy()
  const bytes = Buffer.from(await answer.arrayBuffer())
  const body = how === 'longer' ? Buffer.concat([bytes, Buffer.alloc(1)]) : bytes
  answer.headers.set('Content-Length', `${body.length}`)
  response.writeHead(answer.status, [...answer.headers].flat())
  if (how === 'longer') return void response.end(body)
  response.write(body.subarray(0, body.length >> 1), () => response.destroy())
}

export interface ServiceOptions {
  port?: number
  /** A test's own, which come before those that are there. */
  routes?: Routes
  onMail?(mail: Mail): void
}

export async function startAccountService({ port = 0, routes: own, onMail }: ServiceOptions = {}) {
  const mails: Mail[] = []
  let aheadMs = 0
  const now = () => Date.now() + aheadMs
  const accounts = createAccounts(now, mail => {
    mails.push(mail)
    onMail?.(mail)
  })
  const groups = {
    support: createSupport(),
    files: createFiles(),
    documents: createDocuments(),
    backgrounds: createBackgrounds(),
  }
  const routes: Routes = Object.assign({}, accounts.routes, ...Object.values(groups).map(({ routes }) => routes), own)
  const patterns = Object.keys(routes).map(route => {
    const [method, path = ''] = route.split(' ')
    return { route, method, path: new RegExp(`^${resolve('/api', path).replaceAll(':', '([^/]+)')}$`) }
  })
  const requests: ServiceRequest[] = []
  const planned: { route: string; how: Misbehaviour }[] = []
  const held: { route: string; until: Promise<void> }[] = []

  async function work(request: IncomingMessage, url: URL, { route, body }: ServiceRequest): Promise<Response> {
    const pattern = patterns.find(pattern => pattern.route === route)
    if (!pattern) return refusal(404, '找不到此功能。')
    const token = /(?:^|; )lg_session=([^;]*)/.exec(request.headers.cookie ?? '')?.[1]
    try {
      return await routes[route]!({
        params: pattern.path.exec(url.pathname)!.slice(1),
        query: url.searchParams,
        body,
        upload: request,
        token,
        account() {
          const account = accounts.signedIn(token)
          if (!account) throw new Refusal(401, '请先登录账号。')
          return account
        },
      })
    } catch (error) {
      if (error instanceof Refusal) return refusal(error.status, error.message)
      throw error
    }
  }

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '', 'http://service')
    const { route = `${request.method} ${url.pathname}` } =
      patterns.find(({ method, path }) => method === request.method && path.test(url.pathname)) ?? {}
    const isJson = request.headers['content-type'] === 'application/json'
    const body = isJson ? ((await json(request)) as Record<string, unknown>) : {}
    const record: ServiceRequest = { route, url: request.url ?? '', headers: request.headers, body }
    requests.push(record)

    const how = takeFor(route, planned)?.how
    const hold = takeFor(route, held)
    if (how === 'silence') return
    if (how === 'refuse-upload') await once(request, 'data')
    const given = answerInstead(how) ?? (await work(request, url, record))
    await hold?.until
    if (how === 'cut' || how === 'longer' || how === 'lose-answer') await sendWrongly(given, response, how)
    else await send(given, response)
  }

  const server = createServer((request, response) => {
    answer(request, response).catch(error => {
      // The program may well go away in the middle of an answer.
      if (!response.destroyed) console.error(error)
      response.destroy()
    })
  })
  server.listen(port, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()

  function check(route: string): void {
    if (!Object.hasOwn(routes, route)) throw new Error(`The service has no route ${route}`)
  }

  return {
    origin: `http://127.0.0.1:${typeof address === 'object' && address?.port}`,
    /** All so far, in the order of their arrival. */
    requests,
    accounts: accounts.all,
    mails,
    /** Puts the service's clock forward, for codes that grow old. */
    wait(durationMs: number): void {
      aheadMs += durationMs
    },
    /** The service forgets every sign-in. */
    expire: accounts.expire,
    ...groups,
    /** Spoils the next answers of a route. */
    misbehave(route: string, how: Misbehaviour, times = 1): void {
      check(route)
      for (let time = 0; time < times; time++) planned.push({ route, how })
    },
    /** The next request of a route is carried out, but its answer waits until the returned call. */
    hold(route: string): () => void {
      check(route)
      const { promise, resolve } = Promise.withResolvers<void>()
      held.push({ route, until: promise })
      return resolve
    },
    async close(): Promise<void> {
      if (!server.listening) return
      server.close()
      server.closeAllConnections()
      await once(server, 'close')
    },
  }
}

export type AccountService = Awaited<ReturnType<typeof startAccountService>>
