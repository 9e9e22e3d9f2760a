// The host's own requests, for answers and files of any size. They go through the proxy that the system names, which
// Node's `fetch` doesn't know, and through the same memory from the first byte to the last, with backpressure: `fetch`
// takes new memory for each piece, and close to 100 MB pile up before the collector begins.
import * as http from 'node:http'
import * as https from 'node:https'
import type { Socket } from 'node:net'
import { addAbortSignal } from 'node:stream'
import * as tls from 'node:tls'
import type { Shell } from './shell/api.ts'

interface RequestOptions {
  method?: string
  headers?: Record<string, string>
  /** A piece has left when the next one is asked for. */
  body?: string | AsyncIterable<Uint8Array> | undefined
  signal: AbortSignal
}

/** Like `fetch`, as far as the host needs it. A redirect fails. */
export type HostRequest = (address: string, options: RequestOptions) => Promise<Response>

const readSize = 256 * 1024
const usualHeaders = {
  // Some services refuse whoever does not say these two.
  Accept: '*/*',
  'User-Agent': 'node',
  // One that refuses an upload half-way would otherwise cut the line before anybody has read its answer.
  Connection: 'keep-alive',
}
const bodiless = [204, 205]

let trustsSystem = false

/**
 * Virus scanners and office networks that look into HTTPS leave a certificate of their own with the system, where Node
 * doesn't look by itself. Reading them all takes a moment, which no start without a request should wait for.
 */
function trustSystem(): void {
  if (trustsSystem) return
  trustsSystem = true
  try {
    tls.setDefaultCACertificates([...tls.getCACertificates('default'), ...tls.getCACertificates('system')])
  } catch (error) {
    // Those that Node brings along still count.
    console.error('无法读取系统证书', error)
  }
}

/** The system answers in the words of its proxy scripts, best way first: `SOCKS5 host:port; PROXY host:port; DIRECT`. */
function proxyAddress(answer: string): string | undefined {
  const ways = answer.split(';').map(way => way.trim().split(/\s+/))
  // Node speaks no SOCKS.
  const [kind, place] = ways.find(([name]) => !name?.startsWith('SOCKS')) ?? []
  if (kind === 'PROXY') return `http://${place}`
  return kind === 'HTTPS' ? `https://${place}` : undefined
}

/** The pieces as they are: `Readable.toWeb` would copy them. */
function bodyOf(answer: http.IncomingMessage): ReadableStream<Uint8Array> {
  const pieces = answer[Symbol.asyncIterator]()
  return new ReadableStream(
    {
      async pull(controller) {
        const { done, value } = await pieces.next()
        if (done) controller.close()
        else controller.enqueue(value)
      },
      cancel: () => void answer.destroy(),
    },
    { highWaterMark: 0 },
  )
}

async function request(
  address: string,
  { body, signal, method = 'GET', headers }: RequestOptions,
  proxy: string | undefined,
): Promise<Response> {
  const { Agent, request: open } = address.startsWith('https:') ? https : http
  let socket: Socket | undefined
  const options = {
    method,
    headers: { ...usualHeaders, ...headers },
    signal,
    // A connection of its own: an older one may just be closing.
    agent: new Agent({ proxyEnv: { http_proxy: proxy, https_proxy: proxy } }),
    onread: {
      buffer: Buffer.allocUnsafe(readSize),
      // Whoever reads the answer gets its own copy of the body's bytes.
      callback: (length: number, buffer: Buffer) => socket?.emit('data', buffer.subarray(0, length)),
    },
  }
  const outgoing = open(address, options)
  outgoing.on('socket', opened => {
    socket = opened
  })
  let answer: http.IncomingMessage | undefined
  const answered = new Promise<http.IncomingMessage>((resolve, reject) => {
    outgoing.on('response', resolve).on('error', reject)
  })

  const write = (piece: Uint8Array): Promise<void> =>
    new Promise((resolve, reject) => {
      outgoing.write(piece, error => (error ? reject(error) : resolve()))
    })
  async function send(): Promise<void> {
    if (typeof body === 'string') return void outgoing.end(body)
    for await (const piece of body ?? []) {
      // It comes early when the service refuses the rest.
      if (answer) return
      await write(piece)
    }
    outgoing.end()
  }
  send().catch(error => outgoing.destroy(error))

  answer = await answered
  const { statusCode: status = 0 } = answer
  if (status >= 300 && status < 400) {
    outgoing.destroy()
    throw new Error('The file has moved')
  }
  const answerBody = bodyOf(addAbortSignal(signal, answer))
  return new Response(bodiless.includes(status) ? null : answerBody, {
    status,
    headers: answer.headers as Record<string, string>,
  })
}

type ProxySource = Pick<Shell['session']['defaultSession'], 'resolveProxy'>

export function createHostRequest({ session }: { session?: { defaultSession: ProxySource } }): HostRequest {
  return async (address, options) => {
    trustSystem()
    // Asked for each time: the computer may have come from the office to the church.
    const answer = await session?.defaultSession.resolveProxy?.(address).catch(() => undefined)
    return request(address, options, answer && proxyAddress(answer))
  }
}
