// Byte arrays that are too large for the messages between page and host. Each travels in a request of its own and
// waits here for whoever the message is for.
import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { bytesPath } from './wire.ts'

/** Nobody comes for a parcel when its page has gone meanwhile. */
const keepMs = 60_000

export interface Parcels {
  /** Gives the name by which a page can fetch the bytes, once. */
  keep(bytes: Uint8Array): string
  take(name: string): Uint8Array | undefined
  /** Answers a page that sends or fetches bytes. */
  answer(request: IncomingMessage, response: ServerResponse): Promise<void>
}

async function readBody(request: IncomingMessage): Promise<Uint8Array> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk)
  const bytes = new Uint8Array(chunks.reduce((size, chunk) => size + chunk.length, 0))
  let end = 0
  for (const chunk of chunks) {
    bytes.set(chunk, end)
    end += chunk.length
  }
  return bytes
}

export function createParcels(): Parcels {
  const parcels = new Map<string, Uint8Array>()

  function keep(bytes: Uint8Array): string {
    const name = randomUUID()
    parcels.set(name, bytes)
    setTimeout(() => parcels.delete(name), keepMs).unref()
    return name
  }

  function take(name: string): Uint8Array | undefined {
    const bytes = parcels.get(name)
    parcels.delete(name)
    return bytes
  }

  return {
    keep,
    take,
    async answer(request, response) {
      if (request.method === 'POST') {
        response.end(keep(await readBody(request)))
        return
      }
      const bytes = take(request.url?.slice(bytesPath.length + 1) ?? '')
      if (bytes) response.writeHead(200, { 'content-length': bytes.length, 'cache-control': 'no-store' }).end(bytes)
      else response.writeHead(404).end()
    },
  }
}
