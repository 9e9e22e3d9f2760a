// The worker thread's end of the library's long work: what reads, writes or looks through so much at once that it would
// block the host's main thread and so all pages. Each task opens the file for itself, so an idle thread holds nothing.
import { createHash } from 'node:crypto'
import { DatabaseSync } from 'node:sqlite'
import { parentPort, workerData } from 'node:worker_threads'
import type { AssetDigests } from '../common/storage-types.ts'
import { releaseBytes } from './release-bytes.ts'
import { isWhole } from './storage-check.ts'
import { listText, prepareList, prepareSpaceVersion, type StoredRow } from './storage-list.ts'
import { saveWithRoom } from './storage-room.ts'

/** What the host gives a new thread; `busy` is 1 while a task runs. */
export interface ThreadData {
  path: string
  busy: Int32Array
}

export interface ThreadAnswer {
  value?: unknown
  /** SQLite's and the system's failures are known by their codes. */
  failure?: { message: string; code?: unknown; errcode?: unknown }
}

const { path: library, busy } = workerData as ThreadData
const busyTimeoutMs = 10_000
/** How long emptying the log may wait for its readers, since the host's saves wait as well. */
const briefWaitMs = 50

function withLibrary<T>(timeout: number, work: (database: DatabaseSync) => T): T {
  const database = new DatabaseSync(library, { timeout })
  try {
    database.exec('PRAGMA synchronous = FULL; PRAGMA wal_autocheckpoint = 0')
    return work(database)
  } finally {
    database.close()
  }
}

function readAsset(id: string): Uint8Array<ArrayBuffer> | undefined {
  const read = (database: DatabaseSync) => database.prepare('SELECT bytes FROM assets WHERE id = ?').get(id)
  return withLibrary(busyTimeoutMs, read)?.bytes as Uint8Array<ArrayBuffer> | undefined
}

/** The answer to a page, in the bytes that it travels in. */
function readList(space: string, prefix: string): Uint8Array<ArrayBuffer> {
  const text = withLibrary(busyTimeoutMs, database => {
    // In a transaction the version is the one of these very rows.
    database.exec('BEGIN')
    const version = prepareSpaceVersion(database).get(space)?.version as string | undefined
    return listText(version ?? null, prepareList(database).all(space, prefix, prefix) as unknown as StoredRow[])
  })
  return new TextEncoder().encode(text)
}

function hashAsset(id: string, partBytes: number): AssetDigests | undefined {
  const bytes = readAsset(id)
  if (!bytes) return undefined
  const sha256 = (part: Uint8Array) => createHash('sha256').update(part).digest('hex')
  const parts: string[] = []
  for (let start = 0; start < bytes.byteLength; start += partBytes) {
    parts.push(sha256(bytes.subarray(start, start + partBytes)))
  }
  return { size: bytes.byteLength, whole: sha256(bytes), parts }
}

function storeAsset(id: string, bytes: Uint8Array): void {
  const insert = 'INSERT INTO assets (id, bytes, created_at) VALUES (?, ?, ?) ON CONFLICT DO NOTHING'
  const store = (database: DatabaseSync) => database.prepare(insert).run(id, bytes, Date.now())
  saveWithRoom(library, () => withLibrary(busyTimeoutMs, store))
  releaseBytes(bytes)
}

/** Checkpoints the write-ahead log and empties it; false while somebody still reads from it. */
function emptyLog(): boolean {
  const empty = (database: DatabaseSync) => {
    // Pages save meanwhile; they wait only for the rest.
    database.exec('PRAGMA wal_checkpoint(PASSIVE)')
    return database.prepare('PRAGMA wal_checkpoint(TRUNCATE)').get()?.busy === 0
  }
  return saveWithRoom(library, () => withLibrary(briefWaitMs, empty))
}

const tasks = { readAsset, readList, hashAsset, storeAsset, emptyLog, isWhole: () => isWhole(library) }

export type StorageTasks = typeof tasks

function answer(name: keyof StorageTasks, args: never[]): ThreadAnswer {
  try {
    return { value: (tasks[name] as (...args: never[]) => unknown)(...args) }
  } catch (error) {
    const { message, code, errcode } = error as Error & { code?: unknown; errcode?: unknown }
    return { failure: { message, code, errcode } }
  }
}

parentPort?.on('message', ({ name, args }: { name: keyof StorageTasks; args: never[] }) => {
  const result = answer(name, args)
  Atomics.store(busy, 0, 0)
  Atomics.notify(busy, 0)
  parentPort?.postMessage(result, result.value instanceof Uint8Array ? [result.value.buffer as ArrayBuffer] : [])
})
