// Files and folders that are only needed while something goes on.
import { rmSync } from 'node:fs'
import { rm } from 'node:fs/promises'

/** A program that was stopped may hold its files for a moment longer. */
const removal = { recursive: true, force: true, maxRetries: 5 }

/** Leaves nothing under the path when the work is done or has failed, nor when the program ends meanwhile. */
export async function removeAfter<T>(path: string, work: () => Promise<T>): Promise<T> {
  function removeAtExit(): void {
    try {
      rmSync(path, removal)
    } catch {
      // Nothing can wait any longer for a program that still holds its files.
    }
  }
  process.once('exit', removeAtExit)
  try {
    return await work()
  } finally {
    // What has stopped the work may stop this too, and matters more.
    await rm(path, removal).catch(() => {})
    process.off('exit', removeAtExit)
  }
}
