// Moves what older builds kept in the browser's own databases and local storage into the library, once
// for the whole library. The older data itself is never changed.
import { t } from '../i18n.ts'
import type { LibraryOperation, StorageSpace } from '../storage-types.ts'
import { type AssetCodec, createAssetCodec } from './assets.ts'
import { liveKey, preferencePrefix } from './preferences.ts'
import { downloadAsset, isTooLarge, requestLibrary, uploadAsset } from './requests.ts'

/** The origin's name in the library, also where the shell shows the page another one. */
const sourcePrefix = 'legacy:hanxing://app'
/** Well inside what one request may hold. */
const importLimits = { operations: 50_000, bytes: 23 * 1024 * 1024 }

const olderDatabases: { name: string; stores: Record<string, StorageSpace> }[] = [
  { name: 'hanxing-presentations', stores: { pdf: 'presentations' } },
  { name: 'hanxing-countdowns', stores: { items: 'countdowns' } },
  { name: 'hanxing-hymns', stores: { songs: 'hymnSongs', scores: 'hymnScores', scoreOverrides: 'hymnOverrides' } },
  { name: 'hanxing-media', stores: { lists: 'mediaLists', files: 'mediaFiles' } },
]

export interface Entry {
  space: StorageSpace
  key: string
  value: unknown
}

function openDatabase(name: string): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(name)
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
    request.onblocked = () => {
      request.onsuccess = () => request.result.close()
      reject(new Error(t('请关闭其他旧版窗口后重新打开，继续迁移资料。')))
    }
  })
}

function readStore(database: IDBDatabase, store: string, space: StorageSpace): Promise<Entry[]> {
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(store, 'readonly')
    const keys = transaction.objectStore(store).getAllKeys()
    const values = transaction.objectStore(store).getAll()
    transaction.oncomplete = () =>
      resolve(keys.result.map((key, index) => ({ space, key: String(key), value: values.result[index] })))
    transaction.onabort = () => reject(transaction.error ?? new Error(t('无法读取旧资料，迁移已停止。')))
  })
}

function showProgress(): void {
  document.documentElement.dataset.storageMigration = 'true'
  const message = document.getElementById('startup-message')
  const help = document.getElementById('startup-help')
  if (!message || !help) return
  message.textContent = t('正在把本机资料迁移到 SQLite，请保持窗口打开。原资料会保留。')
  help.hidden = false
}

/** Attachments can be large: they are sent one at a time. */
function createMigrationCodec(): AssetCodec {
  let previous: Promise<unknown> = Promise.resolve()
  return createAssetCodec({
    upload(file) {
      const upload = previous.then(() => uploadAsset(file))
      previous = upload.catch(() => {})
      return upload
    },
    download: ({ $asset }) => downloadAsset($asset),
  })
}

/** Nothing for an entry that the library can never take: it must not keep the console from starting. */
async function createOperation(
  { space, key, value }: Entry,
  { encode }: AssetCodec,
): Promise<{ operation: LibraryOperation; size: number } | undefined> {
  try {
    const operation: LibraryOperation = { space, key, type: 'put', value: await encode(value) }
    const size = new TextEncoder().encode(JSON.stringify(operation)).byteLength + 1
    if (size <= importLimits.bytes) return { operation, size }
  } catch (error) {
    if (!isTooLarge(error)) throw error
  }
  console.error('旧资料超过单次保存大小限制，未能迁移', space, key)
  return undefined
}

/** What one request cannot hold goes ahead in numbered parts. A repeat is harmless: records that exist stay. */
export async function importEntries(source: string, entries: Entry[]): Promise<void> {
  const codec = createMigrationCodec()
  let operations: LibraryOperation[] = []
  let bytes = 0
  let parts = 0
  for (const entry of entries) {
    const created = await createOperation(entry, codec)
    if (!created) continue
    if (operations.length === importLimits.operations || bytes + created.size > importLimits.bytes) {
      // A number that is taken comes from an attempt that broke off, and its part may have held other entries.
      do parts += 1
      while (!(await requestLibrary('import', { source: `${source}:${parts}`, operations })).imported)
      operations = []
      bytes = 0
    }
    operations.push(created.operation)
    bytes += created.size
  }
  await requestLibrary('import', { source, operations })
}

async function migrateDatabase(source: string, name: string, stores: Record<string, StorageSpace>): Promise<void> {
  const database = await openDatabase(name)
  try {
    const entries: Entry[][] = []
    for (const [store, space] of Object.entries(stores)) {
      if (database.objectStoreNames.contains(store)) entries.push(await readStore(database, store, space))
    }
    await importEntries(source, entries.flat())
  } finally {
    database.close()
  }
}

export async function migrateOlderData(recorded: ReadonlySet<string>): Promise<void> {
  const existing = new Set((await indexedDB.databases()).map(({ name }) => name))
  for (const { name, stores } of olderDatabases) {
    const source = `${sourcePrefix}:${name}`
    if (!existing.has(name) || recorded.has(source)) continue
    showProgress()
    await migrateDatabase(source, name, stores)
  }
  const source = `${sourcePrefix}:preferences`
  if (!recorded.has(source)) {
    const keys = Object.keys(localStorage).filter(key => key.startsWith(preferencePrefix) && key !== liveKey)
    await importEntries(
      source,
      keys.map(key => ({ space: 'preferences', key, value: localStorage.getItem(key) })),
    )
  }
  delete document.documentElement.dataset.storageMigration
}
