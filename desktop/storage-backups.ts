// The copies of the library in the folder `backups`: one for each day and one before older data comes in.
import { randomUUID } from 'node:crypto'
import { chmodSync, existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { errorMessage, LibraryError } from './storage-error.ts'

const keptDailyCopies = 7
const dailyLabel = /^\d{4}-\d{2}-\d{2}$/
const dailyCopy = /^library-\d{4}-\d{2}-\d{2}\.sqlite$/

interface BackupOptions {
  /** The data directory. */
  directory: string
  copyTo(path: string): Promise<void>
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

export function createBackups({ directory, copyTo, isEmpty, now = () => new Date() }: BackupOptions): Backups {
  const folder = join(directory, 'backups')
  let underWay: Promise<void> | undefined
  let temporary: string | undefined

  function discard(): void {
    if (!temporary) return
    try {
      rmSync(temporary, { force: true })
    } catch {
      // The copy has failed already; its error is the one to tell.
    }
  }

  async function makeCopy(name: string): Promise<void> {
    const copy = join(folder, name)
    temporary = `${copy}.${randomUUID()}.tmp`
    try {
      await copyTo(temporary)
      chmodSync(temporary, 0o600)
      renameSync(temporary, copy)
    } catch (error) {
      discard()
      throw error
    } finally {
      temporary = undefined
    }
  }

  /** With the clock behind, the copy just made has the smallest date: it stays all the same. */
  function removeOldCopies(newest: string): void {
    const copies = readdirSync(folder).filter(name => dailyCopy.test(name))
    for (const name of copies.sort().reverse().slice(keptDailyCopies)) {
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
      underWay = makeCopy(name).finally(() => {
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
