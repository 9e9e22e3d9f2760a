// The library's request protocol: the JSON actions at `/storage` and the attachments at `/storage/asset`.
import { createHash } from 'node:crypto'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { deckSnapshotKey } from '../common/deck-records.ts'
import { binaryLimit } from '../common/storage-types.ts'
import { fieldsOf, isRecord } from '../common/unchecked.ts'
import { releaseBytes } from './release-bytes.ts'
import { isAssetId, readKey, readSource, readSpace } from './storage-batch.ts'
import { errorMessage, LibraryError, libraryClosed, tellableError } from './storage-error.ts'
import { listText, rowText, type StoredRow } from './storage-list.ts'
import { presentationOutline } from './storage-outline.ts'

const requestLimit = 24 * 1024 * 1024
const sliceBytes = 256 * 1024
const partBytes = 1024 * 1024
const noStore = { 'Cache-Control': 'no-store' }
/** Some come from foreign documents: the page's own policy would let one run as a script of the program. */
const attachment = { 'Content-Type': 'application/octet-stream', 'X-Content-Type-Options': 'nosniff', ...noStore }

/** What the protocol needs of the library store. */
interface LibraryStore {
  isOpen(): boolean
  commit(operations: unknown, checks?: unknown, source?: unknown): { imported: boolean }
  isImported(source: string): boolean
  sources(): string[]
  row(space: string, key: string): StoredRow | undefined
  /** With `texts` only the rows whose value is a text. */
  rows(space: string, prefix: string, texts: boolean): StoredRow[]
  /** The answer for a list that would hold up the host, read beside it. */
  longList(space: string, prefix: string): Promise<Uint8Array<ArrayBuffer> | undefined>
  /** As JSON text. */
  keys(space: string): string
  spaceVersion(space: string): string | null
  /** JSON text of one slide: null past the last one, nothing without a document of that revision. */
  slide(key: string, revision: string, index: number): string | null | undefined
  readAsset(id: string): Promise<Uint8Array<ArrayBuffer> | undefined>
  storeUpload(id: string, bytes: Uint8Array<ArrayBuffer>): Promise<void>
  uploadsStored(): Promise<unknown>
  backupNow(label?: string): Promise<string | undefined>
}

function readImportSource(source: unknown): string {
  const name = readSource(source)
  if (!name) throw new LibraryError('无效的迁移标记。')
  return name
}

const readPrefix = ({ prefix }: Record<string, unknown>): string => (typeof prefix === 'string' ? prefix : '')

/**
 * A body in parts of at most 1 MB, each valid until the next one is asked for; fails as soon as they pass the limit.
 * Electron hands over a film in one piece, and others get their turn between its parts.
 */
async function* readBody(request: Request, limit: number): AsyncGenerator<Uint8Array> {
  const tooLarge = () => new LibraryError('资料超过单次保存大小限制。', 413)
  if (Number(request.headers.get('Content-Length')) > limit) throw tooLarge()
  let size = 0
  // Leaving the loop cancels the reading.
  for await (const piece of request.body ?? []) {
    size += piece.byteLength
    if (size > limit) throw tooLarge()
    for (let start = 0; start < piece.byteLength; start += partBytes) {
      if (start > 0) await nextTurn()
      yield piece.subarray(start, start + partBytes)
    }
    releaseBytes(piece)
  }
}

async function readJson(request: Request): Promise<unknown> {
  const decoder = new TextDecoder()
  let text = ''
  for await (const part of readBody(request, requestLimit)) text += decoder.decode(part, { stream: true })
  return JSON.parse(text + decoder.decode())
}

/** Hashed and put in place part by part: a film at once would stop the host. */
async function readUpload(request: Request): Promise<{ id: string; bytes: Uint8Array<ArrayBuffer> }> {
  const hash = createHash('sha256')
  const buffer = new ArrayBuffer(0, { maxByteLength: binaryLimit })
  for await (const part of readBody(request, binaryLimit)) {
    const start = buffer.byteLength
    buffer.resize(start + part.byteLength)
    new Uint8Array(buffer, start).set(part)
    hash.update(part)
  }
  return { id: hash.digest('hex'), bytes: new Uint8Array(buffer) }
}

/** Given out in slices, and others get their turn between them: at once it would stop the host. */
function inSlices(bytes: Uint8Array<ArrayBuffer>): ReadableStream<Uint8Array<ArrayBuffer>> {
  let start = 0
  return new ReadableStream({
    async pull(controller) {
      await nextTurn()
      if (start < bytes.byteLength) controller.enqueue(bytes.subarray(start, start + sliceBytes))
      else controller.close()
      start += sliceBytes
    },
  })
}

export function createStorageRequests(store: LibraryStore): {
  execute(request: unknown): unknown
  handle(request: Request): Promise<Response>
} {
  function savePreference({ space, key, value }: Record<string, unknown>): string {
    const valid =
      space === 'preferences' &&
      typeof key === 'string' &&
      key.startsWith('hanxing') &&
      (typeof value === 'string' || value === null)
    if (!valid) throw new LibraryError('无效的设置。')
    store.commit([{ space, key, type: value === null ? 'delete' : 'put', value }])
    return 'true'
  }

  function outline({ space, key, revision }: Record<string, unknown>): string {
    if (space !== 'presentations' || key === undefined) throw new LibraryError('无效的幻灯片文档。')
    const deckId = readKey(key)
    for (const name of [deckId, deckSnapshotKey(deckId)]) {
      const row = store.row(space, name)
      const document: unknown = row && JSON.parse(row.value)
      if (isRecord(document) && document.revision === revision) {
        return JSON.stringify(presentationOutline(document))
      }
    }
    return 'null'
  }

  function page({ space, key, revision, page: number }: Record<string, unknown>): string {
    const valid =
      space === 'presentations' &&
      key !== undefined &&
      typeof revision === 'string' &&
      revision !== '' &&
      Number.isSafeInteger(number) &&
      Number(number) >= 1
    if (!valid) throw new LibraryError('无效的幻灯片页面。')
    const deckId = readKey(key)
    const index = Number(number) - 1
    const slide = store.slide(deckId, revision, index)
    return (slide === undefined ? store.slide(deckSnapshotKey(deckId), revision, index) : slide) ?? 'null'
  }

  /** The answer as JSON text. */
  function answer(input: unknown): string {
    const request = fieldsOf(input)
    switch (request.action) {
      case 'status':
        return JSON.stringify({ version: 1, migrations: store.sources() })
      case 'batch':
        return JSON.stringify(store.commit(request.operations, request.checks))
      case 'import':
        return JSON.stringify(store.commit(request.operations, [], readImportSource(request.source)))
      case 'preference':
        return savePreference(request)
    }
    const space = readSpace(request.space)
    if (request.key !== undefined) readKey(request.key)
    switch (request.action) {
      case 'presentation-outline':
        return outline(request)
      case 'presentation-page':
        return page(request)
      case 'get': {
        const row = store.row(space, readKey(request.key))
        return row ? rowText(row) : 'null'
      }
      case 'keys':
        return store.keys(space)
      case 'list': {
        const rows = store.rows(space, readPrefix(request), request.texts === true)
        return listText(store.spaceVersion(space), rows)
      }
    }
    throw new LibraryError('未知的资料操作。')
  }

  async function answerJson(request: Request): Promise<Response> {
    if (request.method !== 'POST' || request.headers.get('Content-Type') !== 'application/json') {
      throw new LibraryError('无效的资料请求。', 403)
    }
    const input = fieldsOf(await readJson(request))
    const source = input.action === 'import' ? readImportSource(input.source) : ''
    if (source && !store.isImported(source)) await store.backupNow('before-migration')
    // One writes at a time: a save that came between would stop the whole host until the attachment is stored.
    if (input.operations) await store.uploadsStored()
    // The texts among the records have an index of their own.
    if (input.action === 'list' && input.texts !== true) {
      const list = await store.longList(readSpace(input.space), readPrefix(input))
      if (list) return jsonAnswer(inSlices(list), 200)
    }
    const text = answer(input)
    if (source.endsWith(':preferences')) {
      await store.backupNow().catch(error => console.error('资料库备份失败', errorMessage(error)))
    }
    return jsonAnswer(text, 200)
  }

  async function answerAsset(request: Request): Promise<Response> {
    if (request.method === 'GET') {
      const id = new URL(request.url).searchParams.get('id')
      if (!isAssetId(id)) throw new LibraryError('无效的附件。')
      const bytes = await store.readAsset(id)
      if (!bytes) throw new LibraryError('找不到附件，请从备份恢复。', 404)
      return new Response(inSlices(bytes), { headers: attachment })
    }
    if (request.method !== 'POST' || request.headers.get('Content-Type') !== 'application/octet-stream') {
      throw new LibraryError('无效的附件上传。', 403)
    }
    const { id, bytes } = await readUpload(request)
    await store.storeUpload(id, bytes)
    releaseBytes(bytes)
    return jsonAnswer(JSON.stringify({ id }), 200)
  }

  async function handle(request: Request): Promise<Response> {
    try {
      const { pathname } = new URL(request.url)
      if (pathname === '/storage/asset') return await answerAsset(request)
      if (pathname === '/storage') return await answerJson(request)
      throw new LibraryError('无效的资料请求。', 403)
    } catch (failure) {
      // The program has ended before the answer, and with it the page that asked: nothing is wrong.
      if (!store.isOpen()) return refusal(libraryClosed(), 503)
      console.error('资料库请求失败', errorMessage(failure))
      const error = tellableError(failure)
      return refusal(error, error instanceof LibraryError ? error.status : 500)
    }
  }

  return { execute: request => JSON.parse(answer(request)), handle }
}

function refusal(error: unknown, status: number): Response {
  const name = error instanceof Error ? error.name : 'Error'
  return jsonAnswer(JSON.stringify({ error: errorMessage(error), name }), status)
}

function jsonAnswer(text: string | ReadableStream, status: number): Response {
  return new Response(text, { status, headers: { 'Content-Type': 'application/json; charset=utf-8', ...noStore } })
}
