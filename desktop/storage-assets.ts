// The library's attachments, stored once for each content hash. Big ones are read and stored in threads, so
// that no page waits for the host while a film travels.
import { createHash } from 'node:crypto'
import type { DatabaseSync } from 'node:sqlite'
import { type AssetReader, binaryLimit } from '../common/storage-types.ts'
import { LibraryError } from './storage-error.ts'
import { saveWithRoom } from './storage-room.ts'
import type { StorageThread } from './storage-thread.ts'

/** What is smaller takes the host only a moment. */
const bigAssetBytes = 1024 * 1024

interface AssetOptions {
  /** The library file. */
  path: string
  reading: StorageThread
  writing: StorageThread
  /** Called after every attachment that was stored. */
  saved(): void
}

export interface StorageAssets {
  assetSize(id: string): number | undefined
  readAsset(id: string): Uint8Array<ArrayBuffer> | undefined
  importAsset(id: string, bytes: Uint8Array): void
  /** Takes the bytes over; the id is their hash. */
  storeUpload(id: string, bytes: Uint8Array<ArrayBuffer>): Promise<void>
  /** Settles when no upload is being stored. */
  uploadsStored(): Promise<unknown>
  readonly assets: AssetReader
}

export function createStorageAssets(
  database: DatabaseSync,
  { path, reading, writing, saved }: AssetOptions,
): StorageAssets {
  const selectSize = database.prepare('SELECT length(bytes) AS size FROM assets WHERE id = ?')
  const selectBytes = database.prepare('SELECT bytes FROM assets WHERE id = ?')
  const insert = database.prepare('INSERT INTO assets (id, bytes, created_at) VALUES (?, ?, ?)')
  let lastUpload: Promise<unknown> = Promise.resolve()

  function assetSize(id: string): number | undefined {
    return selectSize.get(id)?.size as number | undefined
  }

  function readAsset(id: string): Uint8Array<ArrayBuffer> | undefined {
    return selectBytes.get(id)?.bytes as Uint8Array<ArrayBuffer> | undefined
  }

  function storeAsset(id: string, bytes: Uint8Array): void {
    if (assetSize(id) !== undefined) return
    saveWithRoom(path, () => insert.run(id, bytes, Date.now()))
    saved()
  }

  return {
    assetSize,
    readAsset,
    importAsset(id, bytes) {
      const fits = bytes.byteLength <= binaryLimit && createHash('sha256').update(bytes).digest('hex') === id
      if (!fits) throw new LibraryError('备播素材校验失败。')
      storeAsset(id, bytes)
    },
    async storeUpload(id, bytes) {
      if (bytes.byteLength < bigAssetBytes || assetSize(id) !== undefined) {
        storeAsset(id, bytes)
        return
      }
      const upload = writing.run('storeAsset', id, bytes)
      lastUpload = upload.catch(() => {})
      await upload
      saved()
    },
    uploadsStored: () => lastUpload,
    assets: {
      async read(id) {
        return (assetSize(id) ?? 0) < bigAssetBytes ? readAsset(id) : reading.run('readAsset', id)
      },
      digests: (id, partBytes) => reading.run('hashAsset', id, partBytes),
    },
  }
}
