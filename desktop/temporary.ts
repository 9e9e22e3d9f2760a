// Files and folders that are only needed while something goes on.
import { rmSync } from 'node:fs'
import { rm } from 'node:fs/promises'

/** A program that was stopped may hold its files for a moment longer. */
const removal = { recursive: true, force: true, maxRetries: 5 }
const exitWaitMs = 100

/** Leaves nothing under the path when the work is done or has failed, nor when the program ends meanwhile. */
export async function removeAfter<T>(path: string, work: () => Promise<T>): Promise<T> {
  function removeAtExit(): void {
    // Node's own further tries follow at once here.
    for (let tries = 0; tries < removal.maxRetries; tries++) {
      try {
        rmSync(path, { ...removal, maxRetries: 0 })
        return
      } catch {
        Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, exitWaitMs)
      }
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
