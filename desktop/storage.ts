// The pages' library client: `storage` for records and attachments, `localState` for preferences.
import type { PresentationOutline, StorageSpace } from './storage-types.ts'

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

/** Preferences with the calling shape of a page's local storage. A failed save throws. */
export interface PreferenceStore {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
  removeItem(key: string): void
}

async function unavailable(): Promise<never> {
  throw new Error('无法访问本机资料库。')
}

export const storage: StorageClient = {
  get: unavailable,
  all: unavailable,
  keys: unavailable,
  write: unavailable,
  assetHash: unavailable,
  storedAssetHash: unavailable,
  presentationPage: unavailable,
  presentationOutline: unavailable,
}

export const localState: PreferenceStore = {
  getItem: () => null,
  setItem() {
    throw new Error('设置保存失败。')
  },
  removeItem() {
    throw new Error('设置保存失败。')
  },
}
