// Opens the library file and makes its schema, and runs a transaction on it.
import { chmodSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'
import { isDiskFull, LibraryError } from './storage-error.ts'

const schemaVersion = 1
const busyTimeoutMs = 10_000
/** Room for the whole space of the preferences, which every page reads at its start. */
const cacheKib = 16 * 1024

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

/** Every page asks at its start for the texts among the preferences, which hold whole services as well. */
const textIndex = `CREATE INDEX IF NOT EXISTS record_texts ON records (namespace, key) WHERE value GLOB '"*'`

export function inTransaction<T>(database: DatabaseSync, work: () => T): T {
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

export function openLibrary(path: string): DatabaseSync {
  const database = new DatabaseSync(path)
  try {
    chmodSync(path, 0o600)
    database.exec(`PRAGMA busy_timeout = ${busyTimeoutMs}; PRAGMA cache_size = -${cacheKib}`)
    // Read before the journal mode is set: a file of a newer program gets no write at all.
    const version = Number(database.prepare('PRAGMA user_version').get()?.user_version)
    if (version > schemaVersion) throw new LibraryError('资料库版本高于当前软件，请使用较新版本打开。')
    database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON')
    // SQLite's automatic checkpoints never empty the write-ahead log. `storage-upkeep.ts` does.
    database.exec('PRAGMA wal_autocheckpoint = 0')
    inTransaction(database, () => {
      database.exec(schema)
      // Only when needed, so that an existing library also opens on a full disk.
      if (version !== schemaVersion) database.exec(`PRAGMA user_version = ${schemaVersion}`)
    })
    try {
      database.exec(textIndex)
    } catch (error) {
      // On a full disk an older library opens all the same, and reads more.
      if (!isDiskFull(error)) throw error
    }
    return database
  } catch (error) {
    database.close()
    throw error
  }
}
