// The failure of a library call, with the name and status that the page protocol answers.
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
