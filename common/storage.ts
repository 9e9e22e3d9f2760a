// The pages' library client: `storage` for records and attachments, `localState` for preferences.
// The module is loaded once older data has moved in and the preferences are at hand.
import { createAssetCodec } from './storage/assets.ts'
import { createAttachments } from './storage/attachments.ts'
import { createStorageClient } from './storage/client.ts'
import { migrateOlderData } from './storage/migration.ts'
import { createPreferences } from './storage/preferences.ts'
import { downloadAsset, requestLibrary, uploadAsset } from './storage/requests.ts'

export * from './frames/live-state.ts'
export * from './frames/stored.ts'
export type { StorageClient, StorageTransaction } from './storage/client.ts'
export { liveKey, type PreferenceStore } from './storage/preferences.ts'
export { isStorageConflict, isTooLarge, storageConflict } from './storage/requests.ts'
export { deliveredMs, postponeSaves, saveLater } from './storage/save-later.ts'
export * from './storage-types.ts'

const preferences = createPreferences()

export const storage = createStorageClient(
  createAssetCodec({ upload: uploadAsset, download: createAttachments(downloadAsset) }),
)
export const localState = preferences.localState

/** The stored JSON value, or the fallback when there is none that can be read. */
export function readLocal<T>(key: string, fallback: T): T {
  try {
    return (JSON.parse(localState.getItem(key) ?? 'null') as T | null) ?? fallback
  } catch {
    return fallback
  }
}

const { migrations } = await requestLibrary('status', {})
if (location.pathname !== '/projection.html') await migrateOlderData(new Set(migrations))
await preferences.load()
