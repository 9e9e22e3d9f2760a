// The copies of the library in the folder `backups`: one for each day and one before older data comes in.
// They are there for the day when the library is lost, so a damaged one never takes the place of a whole one.
import { randomUUID } from 'node:crypto'
import { chmodSync, existsSync, mkdirSync, readdirSync, rmSync, truncateSync } from 'node:fs'
import { join } from 'node:path'
import { damageError, isDiskFull, LibraryError, libraryClosed } from './storage-error.ts'
import { backupFolder, keepCopies, logFailure, makeRoom, removeOldCopies } from './storage-room.ts'
import { renameWhole } from './whole-file.ts'

const dailyLabel = /^\d{4}-\d{2}-\d{2}$/
/** What a crash has left of a copy, SQLite's own files for it among them. */
const brokenOff = /^library-[A-Za-z0-9-]+\.sqlite\.[0-9a-f-]{36}\.tmp/

interface BackupOptions {
  /** The library file. */
  path: string
  copyTo(path: string): Promise<void>
  isWhole(path: string): Promise<boolean>
  isEmpty(): boolean
  now?(): Date
}

export interface Backups {
  backupNow(label?: string): Promise<string | undefined>
  /** Gives up the copy under way. */
  end(): void
}

export function createBackups({ path, copyTo, isWhole, isEmpty, now = () => new Date() }: BackupOptions): Backups {
  const folder = backupFolder(path)
  let underWay: Promise<void> | undefined
  /** The copy under way, as long as it isn't whole. */
  let temporary: string | undefined
  let hasLostLibrary = false
  let ended = false

  /** Also removes what a crash has left of earlier ones. */
  function removeBrokenOff(): void {
    for (const name of readdirSync(folder)) {
      if (brokenOff.test(name)) logFailure(() => rmSync(join(folder, name)))
    }
  }

  function discard(copy: string | undefined): void {
    if (!copy || !existsSync(copy)) return
    // Emptied first: whoever is still looking it through then ends at once.
    logFailure(() => truncateSync(copy))
    removeBrokenOff()
  }

  async function makeCopy(name: string): Promise<void> {
    const copy = join(folder, name)
    const unfinished = `${copy}.${randomUUID()}.tmp`
    temporary = unfinished
    try {
      await copyTo(unfinished)
      if (!(await isWhole(unfinished))) throw damageError()
      chmodSync(unfinished, 0o600)
      // The end of the program must not empty it any more, or it would get its name without its content.
      temporary = undefined
      await renameWhole(unfinished, copy)
    } catch (error) {
      discard(unfinished)
      throw ended ? libraryClosed() : error
    } finally {
      temporary = undefined
    }
  }

  /** On a full disk the oldest copies give way, but not to the copy of a damaged library. */
  async function makeRoomAndCopy(name: string): Promise<void> {
    let isSound = false
    for (;;) {
      try {
        return await makeCopy(name)
      } catch (error) {
        if (!isDiskFull(error)) throw error
        isSound ||= await isWhole(path)
        if (!isSound) throw damageError()
        if (!makeRoom(path)) throw error
      }
    }
  }

  async function backupNow(label = now().toISOString().slice(0, 10)): Promise<string | undefined> {
    while (underWay) await underWay
    if (!/^[A-Za-z0-9-]+$/.test(label)) throw new LibraryError('无效的备份名称。')
    if (dailyLabel.test(label)) {
      const isNew = isEmpty()
      if (isNew) hasLostLibrary = keepCopies(folder)
      // An almost empty copy would stand in the way of the day's real one, and be the newest for whoever restores.
      if (isNew || hasLostLibrary) return undefined
    }
    mkdirSync(folder, { recursive: true, mode: 0o700 })
    const name = `library-${label}.sqlite`
    if (!existsSync(join(folder, name))) {
      removeBrokenOff()
      underWay = makeRoomAndCopy(name).finally(() => {
        underWay = undefined
      })
      await underWay
      // Twice, since another program may have held a file open for a moment.
      logFailure(() => removeOldCopies(folder, name))
      logFailure(() => removeOldCopies(folder, name))
    }
    return join(folder, name)
  }

  return {
    backupNow,
    end() {
      ended = true
      discard(temporary)
    },
  }
}
