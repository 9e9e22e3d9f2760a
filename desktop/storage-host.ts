// The library store: records with their versions, and the atomic commit with its conflict rule.
import { randomUUID } from 'node:crypto'
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { LibraryHandle } from '../common/storage-types.ts'
import { createStorageAssets } from './storage-assets.ts'
import { createBackups } from './storage-backups.ts'
import { collectAssetIds, readBatch, readOperation, readSource, readVersionCheck } from './storage-batch.ts'
import { errorMessage, isDamage, LibraryError } from './storage-error.ts'
import { inTransaction, openLibrary } from './storage-file.ts'
import { inList, prepareList, prepareSpaceVersion, type StoredRow } from './storage-list.ts'
import { createStorageRequests } from './storage-requests.ts'
import { saveWithRoom } from './storage-room.ts'
import { createStorageThread } from './storage-thread.ts'
import { createStorageUpkeep } from './storage-upkeep.ts'

/**
 * The thread reads lists from this length or size on: they would hold up every page that saves a setting, and several
 * are often read one after another.
 */
const longListLength = 200
const longListBytes = 256 * 1024

/**
 * Statements are prepared once on the host's own connection. A commit is synchronous, so no other
 * request of the host can come between its checks and its writes.
 */
export function createStorage({ directory }: { directory: string }): LibraryHandle {
  const path = join(directory, 'library.sqlite')
  // The mode applies to directories made here. One that exists keeps its own.
  mkdirSync(directory, { recursive: true, mode: 0o700 })
  const database = saveWithRoom(path, () => openLibrary(path))
  // Reading and writing have a thread each, so a long list need not queue behind a write.
  const reading = createStorageThread(path)
  const writing = createStorageThread(path)
  const { shortenLog, ...upkeep } = createStorageUpkeep(path, writing)
  const { storeUpload, uploadsStored, ...attachments } = createStorageAssets(database, {
    path,
    reading,
    writing,
    saved: shortenLog,
  })

  const selectRow = database.prepare('SELECT key, value, version FROM records WHERE namespace = ? AND key = ?')
  const selectRowVersion = database.prepare('SELECT version FROM records WHERE namespace = ? AND key = ?')
  const selectRows = prepareList(database)
  // The inner LIMIT stops at 200 rows, so measuring a huge list stays cheap. Both figures then
  // describe at most these rows.
  const selectLength = database.prepare(`
    SELECT count(*) AS length, sum(size) AS bytes
    FROM (SELECT octet_length(value) AS size FROM records WHERE ${inList} LIMIT ${longListLength})`)
  // Only texts have JSON that begins with a quote. Their partial index is used only for a condition in its own words.
  const selectTexts = database.prepare(`
    SELECT key, value, version FROM records
    WHERE ${inList} AND value GLOB '"*' AND json_valid(value) ORDER BY key`)
  // Thousands of rows for their keys alone would hold up every page.
  const selectKeys = database.prepare(`
    SELECT json_group_array(key) AS keys FROM (SELECT key FROM records WHERE namespace = ? ORDER BY key)`)
  // SQLite cuts out the one slide, so the document is not parsed here. With an outdated revision
  // no row matches.
  const selectSlide = database.prepare(`
    SELECT value -> ? AS slide FROM records
    WHERE namespace = 'presentations' AND key = ? AND json_extract(value, '$.revision') = ?`)
  const selectSpaceVersion = prepareSpaceVersion(database)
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
  const selectSource = database.prepare('SELECT 1 FROM migrations WHERE source = ?')
  const selectSources = database.prepare('SELECT source FROM migrations ORDER BY source')
  const insertSource = database.prepare('INSERT INTO migrations (source, completed_at, count) VALUES (?, ?, ?)')

  // An absent record gives null, the same value with which a check states absence.
  function rowVersion(space: string, key: string): string | null {
    return (selectRowVersion.get(space, key)?.version as string | undefined) ?? null
  }

  function spaceVersion(space: string): string | null {
    return (selectSpaceVersion.get(space)?.version as string | undefined) ?? null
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

  // Gives the record a new random version even if the value is the same. A missing attachment is
  // found before the first write, and the links are written anew, so none remains from the earlier
  // value.
  function putRecord(space: string, key: string, value: unknown): void {
    const text: string | undefined = JSON.stringify(value)
    if (text === undefined) throw new LibraryError('资料不能为空。')
    // A text without this quoted member name cannot name an attachment, which spares walking
    // through the value.
    const assets = text.includes('"$asset"') ? collectAssetIds(value) : []
    for (const id of assets) {
      if (attachments.assetSize(id) === undefined) throw new LibraryError('附件尚未完整保存，请重新导入。')
    }
    putRow.run(space, key, text, randomUUID(), Date.now())
    deleteLinks.run(space, key)
    for (const id of assets) insertLink.run(space, key, id)
  }

  // The outer form of the arguments is checked before the transaction begins. Single operations
  // are read inside it, so a bad one in the middle rolls back those before it.
  function commit(operations: unknown, checks: unknown = [], source?: unknown): { imported: boolean } {
    const batch = readBatch(operations)
    const versions = readBatch(checks)
    const importSource = readSource(source)
    const store = () => {
      // A source that is already in comes first: it answers false even when the checks would no
      // longer hold.
      if (importSource && isImported(importSource)) return { imported: false }
      versions.forEach(testVersion)
      const changed = new Set<string>()
      for (const entry of batch) {
        const { space, key, type: kind, value } = readOperation(entry)
        // Plain puts and deletes skip this lookup. It also sees rows written earlier in this
        // batch.
        const exists = (importSource || kind === 'add') && rowVersion(space, key) !== null
        // Older data never replaces or removes what the library holds already.
        if (exists && importSource) continue
        if (exists) throw new LibraryError('资料已存在。', 409, 'ConstraintError')
        switch (kind) {
          case 'put':
          case 'add':
            putRecord(space, key, value)
            break
          case 'delete':
            // deleteLinks is not called here: the tests expect the links to vanish together with
            // the record.
            deleteRow.run(space, key)
            break
          default:
            kind satisfies never
        }
        changed.add(space)
      }
      // A space gets one new version for the whole batch, however many of its records were
      // touched.
      for (const space of changed) putSpaceVersion.run(space, randomUUID())
      // The count includes skipped operations: four operations of which one was stored count as 4.
      if (importSource) insertSource.run(importSource, Date.now(), batch.length)
      return { imported: true }
    }
    const result = saveWithRoom(path, () => inTransaction(database, store))
    shortenLog()
    return result
  }

  const backups = createBackups({ path, ...upkeep, isEmpty: () => selectAnyRow.get() === undefined })

  // Upkeep, backups and both threads end before the checkpoint, since another connection still at
  // work could keep the log from being emptied.
  function close(): void {
    if (!database.isOpen) return
    upkeep.end()
    backups.end()
    reading.end()
    writing.end()
    try {
      saveWithRoom(path, () => database.exec('PRAGMA wal_checkpoint(TRUNCATE)'))
    } catch (error) {
      // On a full disk the log stays beside the file. Nothing is lost, and the program must still end.
      console.error('无法整理资料库', errorMessage(error))
    } finally {
      database.close()
    }
  }

  // The aggregate gives a row even for an empty space, with the text "[]".
  const keys = (space: string) => selectKeys.get(space)!.keys as string

  /** The rows that can be read: a damaged record hides none of the others. */
  function rows(space: string, prefix: string, texts: boolean): StoredRow[] {
    try {
      // The prefix is bound as lower and as upper bound: "new:" takes the keys from "new:" up to
      // "new:" followed by the byte FF.
      return (texts ? selectTexts : selectRows).all(space, prefix, prefix) as unknown as StoredRow[]
    } catch (error) {
      if (!isDamage(error)) throw error
      console.error('资料库有损坏', errorMessage(error))
    }
    // After damage the keys are read alone and then the records one by one. If even the keys
    // cannot be read, the error goes to the caller.
    const all: string[] = JSON.parse(keys(space))
    return all
      .filter(key => key.startsWith(prefix))
      .flatMap(key => {
        try {
          const row = selectRow.get(space, key) as unknown as StoredRow
          // Parsing is only a test here: a text that is no JSON, or a row that is missing, throws
          // and is left out. The stored text itself is returned.
          JSON.parse(row.value)
          return !texts || row.value.startsWith('"') ? [row] : []
        } catch {
          return []
        }
      })
  }

  // Undefined tells the caller to read the list in the host.
  async function longList(space: string, prefix: string): Promise<Uint8Array<ArrayBuffer> | undefined> {
    try {
      const { length, bytes } = selectLength.get(space, prefix, prefix)!
      // Both must be small: 40 records of 9,000 bytes are few, but their 360,000 bytes exceed the
      // limit of 262,144. An empty list has a null sum, which counts as 0.
      if (Number(length) < longListLength && Number(bytes) < longListBytes) return undefined
      return await reading.run('readList', space, prefix)
    } catch (error) {
      // The host finds what can still be read.
      if (isDamage(error)) return undefined
      throw error
    }
  }

  const requests = createStorageRequests({
    isOpen: () => database.isOpen,
    commit,
    isImported,
    sources: () => selectSources.all().map(row => row.source as string),
    row: (space, key) => selectRow.get(space, key) as StoredRow | undefined,
    rows,
    longList,
    keys,
    spaceVersion,
    slide(key, revision, index) {
      // No row gives undefined, so the key or the revision did not match. A row without a slide at
      // this index gives null.
      const row = selectSlide.get(`$.slides[${index}]`, key, revision)
      return row && (row.slide as string | null)
    },
    readAsset: attachments.assets.read,
    storeUpload,
    uploadsStored,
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
    ...attachments,
    storeAsset: storeUpload,
    close,
  }
}
