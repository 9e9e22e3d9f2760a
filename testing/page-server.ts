// Answers the pages of tests at `http://localhost`, each by its own rules. A real server: the browser takes the scripts
// from it in a fifth of the time that it takes to hand them over one message at a time.
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { BrowserContext } from 'playwright-core'

type PageAnswer = (request: Request) => Response | Promise<Response>

const origin = 'http://localhost'
/** Tells whose page is asking: all of them are of one origin. */
const cookieName = 'page'

export interface PageServer {
  /** The browser's argument that leads the pages here. */
  readonly rule: string
  /** From now on `answer` gets the requests of this context's pages, until what is given back is called. */
  answerFor(context: BrowserContext, answer: PageAnswer): Promise<() => void>
  close(): void
}

/** Nothing, when the page has gone before it had sent everything. */
async function readBody(request: IncomingMessage): Promise<Buffer<ArrayBuffer> | undefined> {
  const chunks: Buffer[] = []
  try {
    for await (const chunk of request) chunks.push(chunk)
  } catch {
    return undefined
  }
  return Buffer.concat(chunks)
}

export async function startPageServer(): Promise<PageServer> {
  const answers = new Map<string, PageAnswer>()
  let lastPage = 0

  async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { cookie = '', ...given } = request.headers
    const page = cookie.split('; ').find(entry => entry.startsWith(`${cookieName}=`)) ?? ''
    const body = await readBody(request)
    const answer = answers.get(page)
    if (!body || !answer) return void response.writeHead(404).end()
    const { method = 'GET' } = request
    const headers = Object.entries(given).map(([name, value]): [string, string] => [name, String(value)])
    const init = method === 'GET' || method === 'HEAD' ? { method, headers } : { method, headers, body }
    try {
      const result = await answer(new Request(`${origin}${request.url}`, init))
      const content = Buffer.from(await result.arrayBuffer())
      // No page may find what was answered to another one.
      response.writeHead(result.status, { 'cache-control': 'no-store', ...Object.fromEntries(result.headers) })
      response.end(content)
    } catch (error) {
      response.destroy()
      // A page that has gone may have taken away what its answer needs; any other fault fails the test.
      if (answers.has(page)) throw error
    }
  }

  const server = createServer((request, response) => void respond(request, response))
  server.keepAliveTimeout = 0
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  return {
    rule: `--host-resolver-rules=MAP localhost:80 127.0.0.1:${port}`,
    async answerFor(context, answer) {
      const value = String(++lastPage)
      const page = `${cookieName}=${value}`
      answers.set(page, answer)
      await context.addCookies([{ name: cookieName, value, url: origin, httpOnly: true, sameSite: 'Strict' }])
      return () => void answers.delete(page)
    },
    close() {
      answers.clear()
      server.close()
      server.closeAllConnections()
    },
  }
}
