// Requests of the host: the network's through Node, and files with the content type of their extension.
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { extname } from 'node:path'
import { Readable } from 'node:stream'
import { fileURLToPath } from 'node:url'

/**
 * Keys are in lower case and keep their dot, since shellFetch looks up the lowered result of
 * extname: `Photo.JPG` gives `.jpg` and so `image/jpeg`, while a name without an extension falls
 * to `application/octet-stream`.
 */
const contentTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp4': 'video/mp4',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
}

export async function shellFetch(input: string, init?: RequestInit): Promise<Response> {
  // For a file `init` goes unused: the answer is the whole content with status 200, whatever
  // method or headers were asked for.
  if (!input.startsWith('file:')) return fetch(input, init)
  const file = fileURLToPath(input)
  // A missing file rejects here, before a stream is opened, so the caller gets a failed promise
  // and no half-made response.
  const { size } = await stat(file)
  return new Response(Readable.toWeb(createReadStream(file)) as ReadableStream<Uint8Array>, {
    headers: {
      'content-length': String(size),
      'content-type': contentTypes[extname(file).toLowerCase()] ?? 'application/octet-stream',
    },
  })
}
