// What a batch from a page may hold: places, operations, version checks, the import source and the
// references to attachments. Everything else is refused before it reaches the library.

import { isAssetReference, type StorageSpace, storageSpaces } from '../common/storage-types.ts'
import { fieldsOf } from '../common/unchecked.ts'
import { LibraryError } from './storage-error.ts'

const batchLimit = 50_000
const keyLimit = 4096
const sourceLimit = 300

const spaces: ReadonlySet<unknown> = new Set(storageSpaces)

export function readSpace(space: unknown): StorageSpace {
  if (!spaces.has(space)) throw new LibraryError('无效的资料位置。')
  return space as StorageSpace
}

export function readKey(key: unknown): string {
  if (typeof key === 'string' && key !== '' && key.length <= keyLimit) return key
  throw new LibraryError('无效的资料位置。')
}

export function readBatch(entries: unknown): unknown[] {
  if (Array.isArray(entries) && entries.length <= batchLimit) return entries
  throw new LibraryError('资料批次过大。')
}

/** The name of the older data that a batch brings in; empty for an ordinary batch. */
export function readSource(source: unknown): string {
  if (source === undefined || source === null) return ''
  if (typeof source === 'string' && source.length <= sourceLimit) return source
  throw new LibraryError('无效的迁移标记。')
}

export function readVersionCheck(check: unknown): { space: StorageSpace; key?: string; version: unknown } {
  const { space, key, version } = fieldsOf(check)
  return { space: readSpace(space), key: key === undefined ? undefined : readKey(key), version }
}

export function readOperation(operation: unknown): {
  space: StorageSpace
  key: string
  type: 'put' | 'add' | 'delete'
  value: unknown
} {
  const { space, key, type, value } = fieldsOf(operation)
  const place = { space: readSpace(space), key: readKey(key) }
  if (type !== 'put' && type !== 'add' && type !== 'delete') throw new LibraryError('无效的资料操作。')
  return { ...place, type, value }
}

export function isAssetId(value: unknown): value is string {
  return typeof value === 'string' && /^[0-9a-f]{64}$/.test(value)
}

/** The attachments that a value names, each once. What stands beside `$asset` is not looked at. */
export function collectAssetIds(value: unknown, found = new Set<string>()): Set<string> {
  if (typeof value !== 'object' || value === null) return found
  if (isAssetReference(value)) {
    if (!isAssetId(value.$asset)) throw new LibraryError('无效的附件。')
    return found.add(value.$asset)
  }
  for (const member of Object.values(value)) collectAssetIds(member, found)
  return found
}
