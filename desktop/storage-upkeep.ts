// Keeps the library file in order beside the running host: checkpoints its write-ahead log, copies it, checks copies.
import { statSync } from 'node:fs'
import { backup, DatabaseSync } from 'node:sqlite'
import { setTimeout as sleep } from 'node:timers/promises'
import { isWhole as isWholeFile } from './storage-check.ts'
import { errorMessage, libraryClosed } from './storage-error.ts'
import { createStorageThread, type StorageThread } from './storage-thread.ts'

/** The log of some hundred saves. */
const longestLogBytes = 4 * 1024 * 1024
const logPauseMs = 100
/** Looked through in some 10 ms. */
const quickFileBytes = 8 * 1024 * 1024
/** Pages copied before the copy gives way; at 4 KiB a page some 10 ms. */
const copyStepPages = 1000

export interface StorageUpkeep {
  /** To be called after every save. */
  shortenLog(): void
  /** The copy shows one moment of the library, however much is written while it is made. */
  copyTo(target: string): Promise<void>
  /** Whether all of a library file, also of the one in use, can be read. */
  isWhole(file: string): Promise<boolean>
  end(): void
}

/** `writing` is the thread that also stores attachments, since only one can write at a time. */
export function createStorageUpkeep(path: string, writing: StorageThread): StorageUpkeep {
  let shortening: Promise<void> | undefined
  let copySource: DatabaseSync | undefined
  let ended = false

  /**
   * A checkpoint that also empties the write-ahead log. Left there and damaged later, its pages would come over newer
   * ones at the next start. A copy reads the log to its end, so neither runs during the other.
   */
  function shortenLog(): void {
    const logBytes = statSync(`${path}-wal`, { throwIfNoEntry: false })?.size ?? 0
    if (shortening || copySource || ended || logBytes < longestLogBytes) return
    shortening = emptyLog().finally(() => {
      shortening = undefined
    })
  }

  async function emptyLog(): Promise<void> {
    try {
      while (!(await writing.run('emptyLog'))) await sleep(logPauseMs)
    } catch (error) {
      if (!ended) console.error('无法整理资料库', errorMessage(error))
    }
  }

  async function copyTo(target: string): Promise<void> {
    while (shortening) await shortening
    if (ended) throw libraryClosed()
    const source = new DatabaseSync(path)
    try {
      source.exec('BEGIN; SELECT 1 FROM records LIMIT 1')
      copySource = source
      await backup(source, target, {
        rate: copyStepPages,
        progress() {
          if (ended) throw libraryClosed()
        },
      })
    } finally {
      copySource = undefined
      source.close()
      shortenLog()
    }
  }

  async function isWhole(file: string): Promise<boolean> {
    // A thread takes longer to start, and the first start of all makes two copies before the console is there.
    if (statSync(file).size < quickFileBytes) return isWholeFile(file)
    const checking = createStorageThread(file)
    try {
      return await checking.run('isWhole')
    } finally {
      checking.end()
    }
  }

  return {
    shortenLog,
    copyTo,
    isWhole,
    end() {
      ended = true
      // The copy's read would hold back the log; the copy itself ends at its next step.
      copySource?.exec('ROLLBACK')
    },
  }
}
