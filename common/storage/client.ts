// `storage`: records and attachments of the library, with transactions that fail when another window
// has changed what they read.
import type { LibraryOperation, PresentationOutline, StorageSpace, VersionCheck } from '../storage-types.ts'
import { type AssetCodec, isAssetReference } from './assets.ts'
import { requestLibrary } from './requests.ts'

/** Reads become version checks; the queued changes are committed together or not at all. */
export interface StorageTransaction {
  get(space: StorageSpace, key: string): Promise<unknown>
  all(space: StorageSpace): Promise<unknown[]>
  put(space: StorageSpace, key: string, value: unknown): void
  add(space: StorageSpace, key: string, value: unknown): void
  delete(space: StorageSpace, key: string): void
}

export interface StorageClient {
  get(space: StorageSpace, key: string): Promise<unknown>
  all(space: StorageSpace, prefix?: string): Promise<unknown[]>
  keys(space: StorageSpace): Promise<string[]>
  write<T>(transaction: (access: StorageTransaction) => T | Promise<T>): Promise<T>
  assetHash(file: Blob): Promise<string>
  storedAssetHash(space: StorageSpace, key: string): Promise<string | undefined>
  presentationPage(key: string, revision: string, page: number): Promise<unknown>
  presentationOutline(key: string, revision: string): Promise<PresentationOutline | null>
}

export function createStorageClient({ encode, decode, reference }: AssetCodec): StorageClient {
  async function list(space: StorageSpace, prefix?: string): Promise<{ version: string | null; values: unknown[] }> {
    const { version, rows } = await requestLibrary('list', { space, prefix })
    return { version, values: (await decode(rows.map(row => row.value))) as unknown[] }
  }

  async function write<T>(transaction: (access: StorageTransaction) => T | Promise<T>): Promise<T> {
    const reads = new Map<string, Promise<unknown>>()
    const checks = new Map<string, VersionCheck>()
    const operations: LibraryOperation[] = []

    async function readRecord(space: StorageSpace, key: string, place: string): Promise<unknown> {
      const row = await requestLibrary('get', { space, key })
      checks.set(place, { space, key, version: row?.version ?? null })
      return row ? decode(row.value) : undefined
    }

    const result = await transaction({
      get(space, key) {
        const place = `${space}/${key}`
        const read = reads.get(place) ?? readRecord(space, key, place)
        reads.set(place, read)
        return read
      },
      async all(space) {
        const { version, values } = await list(space)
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
    }
    return result
  }

  return {
    async get(space, key) {
      const row = await requestLibrary('get', { space, key })
      return row ? decode(row.value) : undefined
    },
    async all(space, prefix) {
      return (await list(space, prefix)).values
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
    async presentationPage(key, revision, page) {
      return decode(await requestLibrary('presentation-page', { space: 'presentations', key, revision, page }))
    },
    presentationOutline: (key, revision) =>
      requestLibrary('presentation-outline', { space: 'presentations', key, revision }),
  }
}
