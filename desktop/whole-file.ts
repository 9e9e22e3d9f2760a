// Writes files that are complete or aren't there: one of the same name keeps its place until then.
import { randomUUID } from 'node:crypto'
import { type FileHandle, open, rename } from 'node:fs/promises'
import { setTimeout as sleep } from 'node:timers/promises'
import { tellableError } from './storage-error.ts'
import { removeAfter } from './temporary.ts'

const scanMs = 1000
const windowsScanMs = 10_000
const pauseMs = 50
const scannerCodes = ['EPERM', 'EACCES', 'EBUSY']

/** Gives a finished file its name. On Windows a virus scanner may hold what has just been written for some seconds. */
export async function renameWhole(from: string, to: string, move = rename): Promise<void> {
  const end = performance.now() + (process.platform === 'win32' ? windowsScanMs : scanMs)
  for (;;) {
    try {
      return await move(from, to)
    } catch (error) {
      const { code = '' } = error as NodeJS.ErrnoException
      if (!scannerCodes.includes(code) || performance.now() > end) throw error
      await sleep(pauseMs)
    }
  }
}

/** What a save dialog offers for a name that comes from elsewhere: it must not choose the folder. */
export const proposedName = (name: string): string => name.replace(/[<>:"|?*\\/]/g, '_')

/** Says in words that a place is gone, for example a stick that was pulled out; the system names path and code. */
const tellLost = (sentence: string) => (error: unknown) => {
  const isSystems = (error as NodeJS.ErrnoException).syscall !== undefined
  throw isSystems && tellableError(error) === error ? new Error(sentence) : error
}
const tellLostPlace = tellLost('无法写入所选位置，请重新选择。')
export const tellLostFile = tellLost('无法读取这个文件，它可能已被移动、更改或锁定，请重新选择。')

export async function writeWhole(
  path: string,
  write: (file: FileHandle) => Promise<unknown>,
  ending = 'tmp',
): Promise<void> {
  const unfinished = `${path}.${randomUUID()}.${ending}`
  await removeAfter(unfinished, async () => {
    const file = await open(unfinished, 'wx', 0o600)
    try {
      await write(file)
      // Otherwise a power cut can leave an empty file under the name.
      await file.sync()
    } finally {
      await file.close()
    }
    await renameWhole(unfinished, path)
  }).catch(tellLostPlace)
}
