// The library file: its schema, the atomic commit with its conflict rule, and the attachments.
// Every call to SQLite stands here, so that another binding would change this file alone.
import { createHash, randomUUID } from 'node:crypto'
import { chmodSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { backup, DatabaseSync } from 'node:sqlite'
import { binaryLimit, type LibraryHandle } from '../common/storage-types.ts'
import { createBackups } from './storage-backups.ts'
import { collectAssetIds, readBatch, readOperation, readSource, readVersionCheck } from './storage-batch.ts'
import { errorMessage, LibraryError } from './storage-error.ts'
import { createStorageRequests, type StoredRow } from './storage-requests.ts'

export { binaryLimit }

const schemaVersion = 1
const busyTimeoutMs = 10_000
/** Room for the whole space of the preferences, which every page reads at its start. */
const cacheKib = 16 * 1024
/** Pages copied before the backup gives way; at 4 KiB a page some 10 ms. */
const backupStepPages = 1000

const schema = `
  CREATE TABLE IF NOT EXISTS records (
    namespace TEXT NOT NULL,
    key TEXT NOT NULL,
    value TEXT NOT NULL,
    version TEXT NOT NULL,
    updated_at INTEGER NOT NULL,
    PRIMARY KEY (namespace, key)
  ) STRICT;
  CREATE TABLE IF NOT EXISTS namespace_versions (
    namespace TEXT PRIMARY KEY,
    version TEXT NOT NULL
  ) STRICT;
  CREATE TABLE IF NOT EXISTS assets (
    id TEXT PRIMARY KEY,
    bytes BLOB NOT NULL,
    created_at INTEGER NOT NULL
  ) STRICT;
  CREATE TABLE IF NOT EXISTS record_assets (
    namespace TEXT NOT NULL,
    key TEXT NOT NULL,
    asset_id TEXT NOT NULL,
    PRIMARY KEY (namespace, key, asset_id),
    FOREIGN KEY (namespace, key) REFERENCES records (namespace, key) ON DELETE CASCADE,
    FOREIGN KEY (asset_id) REFERENCES assets (id)
  ) STRICT;
  CREATE TABLE IF NOT EXISTS migrations (
    source TEXT PRIMARY KEY,
    completed_at INTEGER NOT NULL,
    count INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX IF NOT EXISTS record_assets_by_asset ON record_assets (asset_id);
`

function inTransaction<T>(database: DatabaseSync, work: () => T): T {
  database.exec('BEGIN IMMEDIATE')
  try {
    const result = work()
    database.exec('COMMIT')
    return result
  } catch (error) {
    // After some failures, a full disk for example, SQLite has rolled back by itself.
    if (database.isTransaction) database.exec('ROLLBACK')
    throw error
  }
}

function openLibrary(path: string): DatabaseSync {
  const database = new DatabaseSync(path)
  try {
    chmodSync(path, 0o600)
    database.exec(`PRAGMA busy_timeout = ${busyTimeoutMs}; PRAGMA cache_size = -${cacheKib}`)
    // Read before the journal mode is set: a file of a newer program gets no write at all.
    const version = Number(database.prepare('PRAGMA user_version').get()?.user_version)
    if (version > schemaVersion) throw new LibraryError('资料库版本高于当前软件，请使用较新版本打开。')
    database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON')
    inTransaction(database, () => {
      database.exec(schema)
      // Only when needed, so that an existing library also opens on a full disk.
      if (version !== schemaVersion) database.exec(`PRAGMA user_version = ${schemaVersion}`)
    })
    return database
  } catch (error) {
    database.close()
    throw error
  }
}

export function createStorage({ directory }: { directory: string }): LibraryHandle {
  const path = join(directory, 'library.sqlite')
  mkdirSync(directory, { recursive: true, mode: 0o700 })
  const database = openLibrary(path)

  const selectRow = database.prepare('SELECT key, value, version FROM records WHERE namespace = ? AND key = ?')
  const selectRowVersion = database.prepare('SELECT version FROM records WHERE namespace = ? AND key = ?')
  const selectRowsFrom = database.prepare(
    'SELECT key, value, version FROM records WHERE namespace = ? AND key >= ? AND value GLOB ? ORDER BY key',
  )
  const selectKeys = database.prepare('SELECT key FROM records WHERE namespace = ? ORDER BY key')
  const selectSlide = database.prepare(`
    SELECT value -> ? AS slide FROM records
    WHERE namespace = 'presentations' AND key = ? AND json_extract(value, '$.revision') = ?`)
  const selectSpaceVersion = database.prepare('SELECT version FROM namespace_versions WHERE namespace = ?')
  const selectAnyRow = database.prepare('SELECT 1 FROM records LIMIT 1')
  const putRow = database.prepare(`
    INSERT INTO records (namespace, key, value, version, updated_at) VALUES (?, ?, ?, ?, ?)
    ON CONFLICT DO UPDATE SET value = excluded.value, version = excluded.version, updated_at = excluded.updated_at`)
  const deleteRow = database.prepare('DELETE FROM records WHERE namespace = ? AND key = ?')
  const putSpaceVersion = database.prepare(`
    INSERT INTO namespace_versions (namespace, version) VALUES (?, ?)
    ON CONFLICT DO UPDATE SET version = excluded.version`)
  const insertLink = database.prepare('INSERT INTO record_assets (namespace, key, asset_id) VALUES (?, ?, ?)')
  const deleteLinks = database.prepare('DELETE FROM record_assets WHERE namespace = ? AND key = ?')
  const selectAssetSize = database.prepare('SELECT length(bytes) AS size FROM assets WHERE id = ?')
  const selectAsset = database.prepare('SELECT bytes FROM assets WHERE id = ?')
  const insertAsset = database.prepare('INSERT INTO assets (id, bytes, created_at) VALUES (?, ?, ?)')
  const selectSource = database.prepare('SELECT 1 FROM migrations WHERE source = ?')
  const selectSources = database.prepare('SELECT source FROM migrations ORDER BY source')
  const insertSource = database.prepare('INSERT INTO migrations (source, completed_at, count) VALUES (?, ?, ?)')

  function rowVersion(space: string, key: string): string | null {
    return (selectRowVersion.get(space, key)?.version as string | undefined) ?? null
  }

  function spaceVersion(space: string): string | null {
    return (selectSpaceVersion.get(space)?.version as string | undefined) ?? null
  }

  function assetSize(id: string): number | undefined {
    return selectAssetSize.get(id)?.size as number | undefined
  }

  function storeAsset(id: string, bytes: Uint8Array): void {
    if (assetSize(id) === undefined) insertAsset.run(id, bytes, Date.now())
  }

  function isImported(source: string): boolean {
    return selectSource.get(source) !== undefined
  }

  function testVersion(check: unknown): void {
    const { space, key, version } = readVersionCheck(check)
    const current = key === undefined ? spaceVersion(space) : rowVersion(space, key)
    if (current !== version) {
      throw new LibraryError('资料已在另一个窗口更新，请重新打开后再试。', 409, 'StorageConflict')
    }
  }

  function putRecord(space: string, key: string, value: unknown): void {
    const text: string | undefined = JSON.stringify(value)
    if (text === undefined) throw new LibraryError('资料不能为空。')
    const assets = text.includes('"$asset"') ? collectAssetIds(value) : []
    for (const id of assets) {
      if (assetSize(id) === undefined) throw new LibraryError('附件尚未完整保存，请重新导入。')
    }
    putRow.run(space, key, text, randomUUID(), Date.now())
    deleteLinks.run(space, key)
    for (const id of assets) insertLink.run(space, key, id)
  }

  function commit(operations: unknown, checks: unknown = [], source?: unknown): { imported: boolean } {
    const batch = readBatch(operations)
    const versions = readBatch(checks)
    const importSource = readSource(source)
    return inTransaction(database, () => {
      if (importSource && isImported(importSource)) return { imported: false }
      versions.forEach(testVersion)
      const changed = new Set<string>()
      for (const entry of batch) {
        const { space, key, type, value } = readOperation(entry)
        const exists = (importSource || type === 'add') && rowVersion(space, key) !== null
        // Older data never replaces or removes what the library holds already.
        if (exists && importSource) continue
        if (exists) throw new LibraryError('资料已存在。', 409, 'ConstraintError')
        if (type === 'delete') deleteRow.run(space, key)
        else putRecord(space, key, value)
        changed.add(space)
      }
      for (const space of changed) putSpaceVersion.run(space, randomUUID())
      if (importSource) insertSource.run(importSource, Date.now(), batch.length)
      return { imported: true }
    })
  }

  let copySource: DatabaseSync | undefined

  /** The copy shows the library at this moment, however much is written while it is made. */
  async function copyTo(target: string): Promise<void> {
    const source = new DatabaseSync(path)
    try {
      source.exec('BEGIN; SELECT 1 FROM records LIMIT 1')
      copySource = source
      await backup(source, target, {
        rate: backupStepPages,
        progress() {
          if (!database.isOpen) throw new Error('The library was closed')
        },
      })
    } finally {
      copySource = undefined
      source.close()
    }
  }

  const backups = createBackups({ directory, copyTo, isEmpty: () => selectAnyRow.get() === undefined })

  function close(): void {
    if (!database.isOpen) return
    // The copy's read would hold back the checkpoint; the copy itself ends at its next step.
    copySource?.exec('ROLLBACK')
    backups.discard()
    try {
      database.exec('PRAGMA wal_checkpoint(TRUNCATE)')
    } catch (error) {
      // On a full disk the log stays beside the file. Nothing is lost, and the program must still end.
      console.error('无法整理资料库', errorMessage(error))
    } finally {
      database.close()
    }
  }

  function* rows(space: string, prefix: string, texts: boolean): Generator<StoredRow> {
    // Keys that begin alike stand together in the order of their bytes. The JSON of a text begins with a quote.
    for (const row of selectRowsFrom.iterate(space, prefix, texts ? '"*' : '*')) {
      const stored = row as unknown as StoredRow
      if (!stored.key.startsWith(prefix)) return
      yield stored
    }
  }

  function readAsset(id: string): Uint8Array<ArrayBuffer> | undefined {
    return selectAsset.get(id)?.bytes as Uint8Array<ArrayBuffer> | undefined
  }

  const requests = createStorageRequests({
    commit,
    isImported,
    sources: () => selectSources.all().map(row => row.source as string),
    row: (space, key) => selectRow.get(space, key) as StoredRow | undefined,
    rows,
    keys: space => selectKeys.all(space).map(row => row.key as string),
    spaceVersion,
    slide(key, revision, index) {
      const row = selectSlide.get(`$.slides[${index}]`, key, revision)
      return row && (row.slide as string | null)
    },
    readAsset,
    storeAsset,
    assetLimit: binaryLimit,
    backupNow: backups.backupNow,
  })

  return {
    path,
    directory,
    ...requests,
    commit,
    backupNow: backups.backupNow,
    get(space, key) {
      const row = selectRow.get(space, key)
      return row && JSON.parse(row.value as string)
    },
    assetSize,
    readAsset,
    importAsset(id, bytes) {
      const fits = bytes.byteLength <= binaryLimit && createHash('sha256').update(bytes).digest('hex') === id
      if (!fits) throw new LibraryError('备播素材校验失败。')
      storeAsset(id, bytes)
    },
    close,
  }
}
