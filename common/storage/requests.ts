// The client's end of the library request protocol.
import { t } from '../i18n.ts'
import {
  binaryLimit,
  type LibraryOperation,
  type LibraryRow,
  type PresentationOutline,
  type StorageSpace,
  type VersionCheck,
} from '../storage-types.ts'

/** Requests of the page client and their answers. */
interface LibraryActions {
  status: { request: object; answer: { version: number; migrations: string[] } }
  batch: { request: { operations: LibraryOperation[]; checks: VersionCheck[] }; answer: { imported: boolean } }
  import: { request: { operations: LibraryOperation[]; source: string }; answer: { imported: boolean } }
  get: { request: { space: StorageSpace; key: string }; answer: LibraryRow | null }
  keys: { request: { space: StorageSpace }; answer: string[] }
  list: {
    /** `texts` leaves out the rows whose value is no text. */
    request: { space: StorageSpace; prefix?: string; texts?: boolean }
    answer: { version: string | null; rows: LibraryRow[] }
  }
  'presentation-outline': {
    request: { space: 'presentations'; key: string; revision: string }
    answer: PresentationOutline | null
  }
  'presentation-page': {
    request: { space: 'presentations'; key: string; revision: string; page: number }
    answer: unknown
  }
}

type LibraryAction = keyof LibraryActions

/** An error that carries the name the host gave it, such as `StorageConflict`, and the answer's status. */
export function hostError(answer: { error?: string; name?: string } | null, fallback: string, status?: number): Error {
  const error = new Error(answer?.error || fallback, { cause: status })
  error.name = answer?.name || 'StorageError'
  return error
}

/** For a transaction that itself finds out what the host would refuse: another window has written meanwhile. */
export const storageConflict = (): Error => hostError({ name: 'StorageConflict' }, '')

export const isStorageConflict = (error: unknown): error is Error =>
  error instanceof Error && error.name === 'StorageConflict'

/** The library can never take what was sent. */
export function isTooLarge(error: unknown): boolean {
  return error instanceof Error && error.cause === 413
}

async function send(address: string, contentType: string, body: BodyInit, fallback: string): Promise<Response> {
  const headers = { 'Content-Type': contentType }
  // Without any answer the host is gone, or the file that was to be sent.
  const response = await fetch(address, { method: 'POST', headers, body }).catch(() => undefined)
  if (response?.ok) return response
  throw hostError((await response?.json().catch(() => null)) ?? null, fallback, response?.status)
}

export async function requestLibrary<A extends LibraryAction>(
  action: A,
  request: LibraryActions[A]['request'],
): Promise<LibraryActions[A]['answer']> {
  const body = JSON.stringify({ ...request, action })
  return (await send('./storage', 'application/json', body, t('无法访问本机资料库。'))).json()
}

/** Answers the attachment's id. */
export async function uploadAsset(file: Blob): Promise<string> {
  // The host refuses it in the same words, but only once a long film has reached it.
  if (file.size > binaryLimit) throw hostError(null, '资料超过单次保存大小限制。', 413)
  const response = await send('./storage/asset', 'application/octet-stream', file, t('无法保存附件。'))
  return (await response.json()).id
}

export async function downloadAsset(id: string, signal?: AbortSignal): Promise<Blob> {
  const address = `./storage/asset?id=${encodeURIComponent(id)}`
  // Without `no-store` the browser's cache lock makes a second window wait until the first one has the file.
  const response = await fetch(address, { signal, cache: 'no-store' }).catch(() => undefined)
  const bytes = response?.ok ? await response.blob().catch(() => undefined) : undefined
  if (!bytes) throw hostError(null, t('附件读取失败，请检查本机资料库或从备份恢复。'))
  return bytes
}
