// Requests for files of any size, which pass through the same memory from the first byte to the last. `fetch` takes
// new memory for each piece: close to 100 MB pile up before the collector begins.
import { type IncomingMessage, request as requestHttp } from 'node:http'
import { request as requestHttps } from 'node:https'
import type { Socket } from 'node:net'
import { addAbortSignal } from 'node:stream'

interface FileRequest {
  method: string
  headers: Record<string, string>
  /** A piece has left when the next one is asked for. */
  body?: AsyncIterable<Uint8Array> | undefined
  signal: AbortSignal
}

const readSize = 256 * 1024

/** The pieces as they are: `Readable.toWeb` would copy them. */
function bodyOf(answer: IncomingMessage): ReadableStream<Uint8Array> {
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

/** Like `fetch`, as far as files need it. A redirect fails. */
export async function requestFile(address: string, { body, signal, ...request }: FileRequest): Promise<Response> {
  let socket: Socket | undefined
  const options = {
    ...request,
    signal,
    // A connection of its own: an older one may just be closing.
    agent: false,
    onread: {
      buffer: Buffer.allocUnsafe(readSize),
      // Whoever reads the answer gets its own copy of the body's bytes.
      callback: (length: number, buffer: Buffer) => socket?.emit('data', buffer.subarray(0, length)),
    },
  }
  const outgoing = (address.startsWith('https:') ? requestHttps : requestHttp)(address, options)
  outgoing.on('socket', opened => {
    socket = opened
  })
  let answer: IncomingMessage | undefined
  const answered = new Promise<IncomingMessage>((resolve, reject) => {
    outgoing.on('response', resolve).on('error', reject)
  })

  const write = (piece: Uint8Array): Promise<void> =>
    new Promise((resolve, reject) => {
      outgoing.write(piece, error => (error ? reject(error) : resolve()))
    })
  async function send(): Promise<void> {
    for await (const piece of body ?? []) {
      // It comes early when the service refuses the rest.
      if (answer) return
      await write(piece)
    }
    outgoing.end()
  }
  send().catch(error => outgoing.destroy(error))

  answer = await answered
  const { statusCode: status = 0, headers } = answer
  if (status >= 300 && status < 400) {
    outgoing.destroy()
    throw new Error('The file has moved')
  }
  return new Response(bodyOf(addAbortSignal(signal, answer)), { status, headers: headers as Record<string, string> })
}
