// `storage`: records and attachments of the library. Its transactions lock optimistically: they fail when another
// window has changed what they read.
import {
  type AssetReference,
  isAssetReference,
  type LibraryOperation,
  type PresentationOutline,
  type StorageSpace,
  type VersionCheck,
} from '../storage-types.ts'
import type { AssetCodec } from './assets.ts'
import { requestLibrary } from './requests.ts'

interface ReadOptions {
  /** With false the references to attachments stay as they are, and no bytes travel. */
  files?: boolean
}

/** Reads become version checks; the queued changes are committed together or not at all. */
export interface StorageTransaction {
  get(space: StorageSpace, key: string, options?: ReadOptions): Promise<unknown>
  all(space: StorageSpace, options?: ReadOptions): Promise<unknown[]>
  put(space: StorageSpace, key: string, value: unknown): void
  add(space: StorageSpace, key: string, value: unknown): void
  delete(space: StorageSpace, key: string): void
}

export interface StorageClient {
  get(space: StorageSpace, key: string, options?: ReadOptions): Promise<unknown>
  all(space: StorageSpace, prefix?: string, options?: ReadOptions): Promise<unknown[]>
  keys(space: StorageSpace): Promise<string[]>
  write<T>(transaction: (access: StorageTransaction) => T | Promise<T>): Promise<T>
  assetHash(file: Blob): Promise<string>
  storedAssetHash(space: StorageSpace, key: string): Promise<string | undefined>
  presentationPage(key: string, revision: string, page: number, options?: ReadOptions): Promise<unknown>
  presentationOutline(key: string, revision: string): Promise<PresentationOutline | null>
  /** Turns the references inside a value into files: all, or those that `wanted` accepts. */
  files<T>(value: T, wanted?: (asset: AssetReference) => boolean): Promise<T>
  /** The value as it would be stored, at once; nothing while one of its files is still to be sent. */
  textOf(value: unknown): string | undefined
  /** Tells of every record that this page has written or deleted, once it is stored; a deleted one has no value. */
  onChange(listener: ChangeListener): void
}

type ChangeListener = (space: StorageSpace, key: string, value?: unknown) => void

/** A record as it came, and with its files once a transaction has asked for them. */
interface RecordRead {
  stored: Promise<unknown>
  restored?: Promise<unknown>
}

export function createStorageClient({ encode, decode, reference, textOf }: AssetCodec): StorageClient {
  const listeners = new Set<ChangeListener>()

  async function restore<T>(stored: T, { files = true }: ReadOptions = {}): Promise<T> {
    return files ? decode(stored) : stored
  }

  async function list(
    space: StorageSpace,
    prefix?: string,
    options?: ReadOptions,
  ): Promise<{ version: string | null; values: unknown[] }> {
    const { version, rows } = await requestLibrary('list', { space, prefix })
    const stored = rows.map(row => row.value)
    return { version, values: await restore(stored, options) }
  }

  async function write<T>(transaction: (access: StorageTransaction) => T | Promise<T>): Promise<T> {
    const reads = new Map<string, RecordRead>()
    const checks = new Map<string, VersionCheck>()
    const operations: LibraryOperation[] = []

    async function readRecord(space: StorageSpace, key: string, place: string): Promise<unknown> {
      const row = await requestLibrary('get', { space, key })
      checks.set(place, { space, key, version: row?.version ?? null })
      return row?.value
    }

    const result = await transaction({
      get(space, key, { files = true } = {}) {
        const place = `${space}/${key}`
        const read = reads.get(place) ?? { stored: readRecord(space, key, place) }
        reads.set(place, read)
        if (!files) return read.stored
        read.restored ??= read.stored.then(value => decode(value))
        return read.restored
      },
      async all(space, options) {
        const { version, values } = await list(space, undefined, options)
        checks.set(space, { space, version })
        return values
      },
      put(space, key, value) {
        operations.push({ space, key, type: 'put', value })
      },
      add(space, key, value) {
        operations.push({ space, key, type: 'add', value })
      },
      delete(space, key) {
        operations.push({ space, key, type: 'delete' })
      },
    })
    if (operations.length > 0) {
      const encoded: LibraryOperation[] = []
      for (const operation of operations) {
        encoded.push(operation.type === 'delete' ? operation : { ...operation, value: await encode(operation.value) })
      }
      await requestLibrary('batch', { operations: encoded, checks: [...checks.values()] })
      for (const operation of operations) {
        const value = operation.type === 'delete' ? undefined : operation.value
        for (const listener of listeners) listener(operation.space, operation.key, value)
      }
    }
    return result
  }

  return {
    async get(space, key, options) {
      const row = await requestLibrary('get', { space, key })
      return restore(row?.value, options)
    },
    async all(space, prefix, options) {
      return (await list(space, prefix, options)).values
    },
    keys: space => requestLibrary('keys', { space }),
    write,
    async assetHash(file) {
      return (await reference(file)).$asset
    },
    async storedAssetHash(space, key) {
      const row = await requestLibrary('get', { space, key })
      return isAssetReference(row?.value) ? row.value.$asset : undefined
    },
    async presentationPage(key, revision, page, options) {
      const slide = await requestLibrary('presentation-page', { space: 'presentations', key, revision, page })
      return restore(slide, options)
    },
    presentationOutline: (key, revision) =>
      requestLibrary('presentation-outline', { space: 'presentations', key, revision }),
    files: decode,
    textOf,
    onChange(listener) {
      listeners.add(listener)
    },
  }
}
