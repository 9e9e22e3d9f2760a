// How many of the library's daily copies stay: seven, and on a full disk the oldest give way to what is saved now. The
// newest one always stays, and it is whole, as only whole copies get their name.
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { errorMessage, isDiskFull } from './storage-error.ts'

const keptDailyCopies = 7
const dailyCopy = /^library-\d{4}-\d{2}-\d{2}\.sqlite$/
/** Names the copies that were there when the library was lost, for the program as for whoever restores one. */
const keptList = 'before-loss.txt'

export const backupFolder = (library: string): string => join(dirname(library), 'backups')

/** Their file names, oldest first. */
export function dailyCopies(folder: string): string[] {
  if (!existsSync(folder)) return []
  return readdirSync(folder)
    .filter(name => dailyCopy.test(name))
    .sort()
}

/** A new library holds nothing of what these do: neither its copies nor its saves take their place. */
export function keepCopies(folder: string): boolean {
  const copies = dailyCopies(folder)
  if (copies.length) writeFileSync(join(folder, keptList), copies.join('\n'))
  return copies.length > 0
}

function passingCopies(folder: string): string[] {
  const list = join(folder, keptList)
  const kept = existsSync(list) ? readFileSync(list, 'utf8').split('\n') : []
  return dailyCopies(folder).filter(name => !kept.includes(name))
}

export function logFailure(clean: () => void): void {
  try {
    clean()
  } catch (error) {
    console.error('无法清理旧备份', errorMessage(error))
  }
}

/** With the clock behind, the copy just made has the smallest date: it stays all the same. */
export function removeOldCopies(folder: string, newest: string): void {
  for (const name of passingCopies(folder).slice(0, -keptDailyCopies)) {
    if (name !== newest) logFailure(() => rmSync(join(folder, name)))
  }
}

/** False when there is no copy to give up. */
export function makeRoom(library: string): boolean {
  const folder = backupFolder(library)
  const [oldest, newer] = passingCopies(folder)
  if (!oldest || !newer) return false
  rmSync(join(folder, oldest))
  return true
}

/** Runs it again as long as the disk is full and room can be made. */
export function saveWithRoom<T>(library: string, save: () => T): T {
  for (;;) {
    try {
      return save()
    } catch (error) {
      if (!isDiskFull(error) || !makeRoom(library)) throw error
    }
  }
}
