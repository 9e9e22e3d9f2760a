// The failures of library calls, with the name and status that the page protocol answers, and what SQLite and
// the system say of a disk in words that an operator can act on.
import type { StorageErrorName } from '../common/storage-types.ts'

export class LibraryError extends Error {
  readonly status: number

  constructor(message: string, status = 400, name: StorageErrorName = 'StorageError') {
    super(message)
    this.name = name
    this.status = status
  }
}

export function errorMessage(error: unknown): string {
  return error instanceof Error ? error.message : String(error)
}

/** For work that the end of the program overtakes. */
export const libraryClosed = (): Error => new Error('The library was closed')

export const damageError = (): LibraryError => new LibraryError('本机资料库有损坏，请从备份恢复。', 500)

/** `SQLITE_IOERR_SHMSIZE`: a full disk has no room for the `-shm` file beside an open library. */
const noRoomToOpen = 4874

/** The system's code, and SQLite's primary result code. */
function codesOf(error: unknown): unknown[] {
  const { code, errcode, syscall } = (error ?? {}) as { code?: unknown; errcode?: unknown; syscall?: unknown }
  if (errcode === noRoomToOpen) return ['ENOSPC']
  // So Node reports a read-only disk when it makes a folder with its parents.
  if (code === 'ENOENT' && syscall === 'mkdir') return ['EROFS']
  return [code, typeof errcode === 'number' ? errcode & 0xff : undefined]
}

const hasCode =
  (...codes: (string | number)[]) =>
  (error: unknown): boolean =>
    codesOf(error).some(code => codes.includes(code as string))

const sqlite = { readOnly: 8, damaged: 11, full: 13, cannotOpen: 14, noDatabase: 26 }

export const isDiskFull = hasCode(sqlite.full, 'ENOSPC')
export const isAccessDenied = hasCode(sqlite.readOnly, sqlite.cannotOpen, 'EACCES', 'EPERM', 'EROFS')
export const isDamage = hasCode(sqlite.damaged, sqlite.noDatabase)

export function tellableError(error: unknown): unknown {
  if (isDiskFull(error)) return new LibraryError('本机存储空间不足，请清理后重试。', 507, 'QuotaExceededError')
  if (isAccessDenied(error)) return new LibraryError('没有访问权限，请检查文件夹的权限。', 500)
  if (isDamage(error)) return damageError()
  return error
}
