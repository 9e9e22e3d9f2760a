// The copies of the library in the folder `backups`: one for each day and one before older data comes in.
// They are there for the day when the library is lost, so a damaged one never takes the place of a whole one.
import { randomUUID } from 'node:crypto'
import { chmodSync, existsSync, mkdirSync, readdirSync, renameSync, rmSync, truncateSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { damageError, errorMessage, isDiskFull, LibraryError, libraryClosed } from './storage-error.ts'

const keptDailyCopies = 7
const dailyLabel = /^\d{4}-\d{2}-\d{2}$/
const dailyCopy = /^library-\d{4}-\d{2}-\d{2}\.sqlite$/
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
  /** Removes what a copy under way has written so far. */
  discard(): void
}

function logFailure(clean: () => void): void {
  try {
    clean()
  } catch (error) {
    console.error('无法清理旧备份', errorMessage(error))
  }
}

export function createBackups({ path, copyTo, isWhole, isEmpty, now = () => new Date() }: BackupOptions): Backups {
  const folder = join(dirname(path), 'backups')
  let underWay: Promise<void> | undefined
  let temporary: string | undefined

  function discard(): void {
    if (!temporary) return
    try {
      // Emptied first: whoever is still looking it through then ends at once.
      truncateSync(temporary)
      rmSync(temporary)
    } catch {
      // The copy has failed already; its error is the one to tell.
    }
  }

  async function makeCopy(name: string): Promise<void> {
    const copy = join(folder, name)
    temporary = `${copy}.${randomUUID()}.tmp`
    try {
      await copyTo(temporary)
      if (!(await isWhole(temporary))) throw existsSync(temporary) ? damageError() : libraryClosed()
      chmodSync(temporary, 0o600)
      renameSync(temporary, copy)
    } catch (error) {
      discard()
      throw error
    } finally {
      temporary = undefined
    }
  }

  function dailyCopies(): string[] {
    return readdirSync(folder)
      .filter(name => dailyCopy.test(name))
      .sort()
  }

  /** On a full disk the oldest copies give way, as long as there is a newer one and the library is sound. */
  async function makeRoomAndCopy(name: string): Promise<void> {
    let isSound = false
    for (;;) {
      try {
        return await makeCopy(name)
      } catch (error) {
        if (!isDiskFull(error)) throw error
        const [oldest, newer] = dailyCopies()
        if (!oldest || !newer) throw error
        isSound ||= await isWhole(path)
        if (!isSound) throw damageError()
        rmSync(join(folder, oldest))
      }
    }
  }

  function removeBrokenOff(): void {
    for (const name of readdirSync(folder)) {
      if (brokenOff.test(name)) logFailure(() => rmSync(join(folder, name)))
    }
  }

  /** With the clock behind, the copy just made has the smallest date: it stays all the same. */
  function removeOldCopies(newest: string): void {
    for (const name of dailyCopies().slice(0, -keptDailyCopies)) {
      if (name !== newest) logFailure(() => rmSync(join(folder, name)))
    }
  }

  async function backupNow(label = now().toISOString().slice(0, 10)): Promise<string | undefined> {
    while (underWay) await underWay
    if (!/^[A-Za-z0-9-]+$/.test(label)) throw new LibraryError('无效的备份名称。')
    // An almost empty copy would stand in the way of the day's real one.
    if (dailyLabel.test(label) && isEmpty()) return undefined
    mkdirSync(folder, { recursive: true, mode: 0o700 })
    const name = `library-${label}.sqlite`
    if (!existsSync(join(folder, name))) {
      removeBrokenOff()
      underWay = makeRoomAndCopy(name).finally(() => {
        underWay = undefined
      })
      await underWay
      // Twice, since another program may have held a file open for a moment.
      logFailure(() => removeOldCopies(name))
      logFailure(() => removeOldCopies(name))
    }
    return join(folder, name)
  }

  return { backupNow, discard }
}
