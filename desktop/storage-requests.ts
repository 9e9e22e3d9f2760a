// The library's request protocol: the JSON actions at `/storage` and the attachments at `/storage/asset`.
import { createHash } from 'node:crypto'
import { deckSnapshotKey } from '../common/deck-records.ts'
import { isAssetId, isRecord, readKey, readSource, readSpace } from './storage-batch.ts'
import { errorMessage, LibraryError } from './storage-error.ts'
import { presentationOutline } from './storage-outline.ts'

const requestLimit = 24 * 1024 * 1024
const noStore = { 'Cache-Control': 'no-store' }

/** A record as it lies in the library: its value is JSON text. */
export interface StoredRow {
  key: string
  value: string
  version: string
}

/** What the protocol needs of the library store. */
interface LibraryStore {
  commit(operations: unknown, checks?: unknown, source?: unknown): { imported: boolean }
  isImported(source: string): boolean
  sources(): string[]
  row(space: string, key: string): StoredRow | undefined
  /** With `texts` only the rows whose value is a text. */
  rows(space: string, prefix: string, texts: boolean): Iterable<StoredRow>
  keys(space: string): string[]
  spaceVersion(space: string): string | null
  /** JSON text of one slide: null past the last one, nothing without a document of that revision. */
  slide(key: string, revision: string, index: number): string | null | undefined
  readAsset(id: string): Uint8Array<ArrayBuffer> | undefined
  storeAsset(id: string, bytes: Uint8Array): void
  readonly assetLimit: number
  backupNow(label?: string): Promise<string | undefined>
}

/** Values go from the library to the page as the text that they are stored as, never parsed between. */
function rowText({ key, value, version }: StoredRow): string {
  return `{"key":${JSON.stringify(key)},"value":${value},"version":${JSON.stringify(version)}}`
}

function readImportSource(source: unknown): string {
  const name = readSource(source)
  if (!name) throw new LibraryError('无效的迁移标记。')
  return name
}

async function readBody(request: Request, limit: number): Promise<Uint8Array> {
  const tooLarge = () => new LibraryError('资料超过单次保存大小限制。', 413)
  if (Number(request.headers.get('Content-Length')) > limit) throw tooLarge()
  const chunks: Uint8Array[] = []
  let size = 0
  // Leaving the loop cancels the reading.
  for await (const chunk of request.body ?? []) {
    size += chunk.byteLength
    if (size > limit) throw tooLarge()
    chunks.push(chunk)
  }
  return chunks.length === 1 && chunks[0] ? chunks[0] : Buffer.concat(chunks, size)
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
    const request = isRecord(input) ? input : {}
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
        return JSON.stringify(store.keys(space))
      case 'list': {
        const prefix = typeof request.prefix === 'string' ? request.prefix : ''
        const rows = Array.from(store.rows(space, prefix, request.texts === true), rowText)
        return `{"version":${JSON.stringify(store.spaceVersion(space))},"rows":[${rows.join(',')}]}`
      }
    }
    throw new LibraryError('未知的资料操作。')
  }

  async function answerJson(request: Request): Promise<Response> {
    if (request.method !== 'POST' || request.headers.get('Content-Type') !== 'application/json') {
      throw new LibraryError('无效的资料请求。', 403)
    }
    const input: unknown = JSON.parse(new TextDecoder().decode(await readBody(request, requestLimit)))
    const source = isRecord(input) && input.action === 'import' ? readImportSource(input.source) : ''
    if (source && !store.isImported(source)) await store.backupNow('before-migration')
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
      const bytes = store.readAsset(id)
      if (!bytes) throw new LibraryError('找不到附件，请从备份恢复。', 404)
      return new Response(bytes, { headers: { 'Content-Type': 'application/octet-stream', ...noStore } })
    }
    if (request.method !== 'POST' || request.headers.get('Content-Type') !== 'application/octet-stream') {
      throw new LibraryError('无效的附件上传。', 403)
    }
    const bytes = await readBody(request, store.assetLimit)
    const id = createHash('sha256').update(bytes).digest('hex')
    store.storeAsset(id, bytes)
    return jsonAnswer(JSON.stringify({ id }), 200)
  }

  async function handle(request: Request): Promise<Response> {
    try {
      const { pathname } = new URL(request.url)
      if (pathname === '/storage/asset') return await answerAsset(request)
      if (pathname === '/storage') return await answerJson(request)
      throw new LibraryError('无效的资料请求。', 403)
    } catch (error) {
      console.error('资料库请求失败', errorMessage(error))
      const name = error instanceof Error ? error.name : 'Error'
      const status = error instanceof LibraryError ? error.status : 500
      return jsonAnswer(JSON.stringify({ error: errorMessage(error), name }), status)
    }
  }

  return { execute: request => JSON.parse(answer(request)), handle }
}

function jsonAnswer(text: string, status: number): Response {
  return new Response(text, { status, headers: { 'Content-Type': 'application/json; charset=utf-8', ...noStore } })
}
