// The client's end of the library request protocol.
import { t } from '../i18n.ts'
import type { LibraryOperation, LibraryRow, PresentationOutline, StorageSpace, VersionCheck } from '../storage-types.ts'

/** Requests of the page client and their answers. */
interface LibraryActions {
  status: { request: object; answer: { version: number; migrations: string[] } }
  batch: { request: { operations: LibraryOperation[]; checks: VersionCheck[] }; answer: { imported: boolean } }
  import: { request: { operations: LibraryOperation[]; source: string }; answer: { imported: boolean } }
  get: { request: { space: StorageSpace; key: string }; answer: LibraryRow | null }
  keys: { request: { space: StorageSpace }; answer: string[] }
  list: {
    request: { space: StorageSpace; prefix?: string }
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

/**
 * The same names travel as `action` in the request, so an entry above types both what is sent and
 * what comes back.
 */
export type LibraryAction = keyof LibraryActions
export type LibraryAnswer<A extends LibraryAction> = LibraryActions[A]['answer']

/** An error that carries the name the host gave it, such as `StorageConflict`, and the answer's status. */
export function hostError(answer: { error?: string; name?: string } | null, fallback: string, status?: number): Error {
  // An empty message or name falls back as well, hence `||`. The status is kept as the cause,
  // where `isTooLarge` looks for it.
  const error = new Error(answer?.error || fallback, { cause: status })
  error.name = answer?.name || 'StorageError'
  return error
}

/** The library can never take what was sent. */
export function isTooLarge(error: unknown): boolean {
  // 413 is HTTP's status for a body that is too large. Errors without a status, such as those of a
  // failed connection, give false.
  return error instanceof Error && error.cause === 413
}

async function answerError(response: Response, fallback: string): Promise<Error> {
  // A body that isn't JSON becomes null, so the caller gets the fallback sentence with the status
  // and not a parsing error.
  return hostError(await response.json().catch(() => null), fallback, response.status)
}

export async function requestLibrary<A extends LibraryAction>(
  action: A,
  request: LibraryActions[A]['request'],
): Promise<LibraryAnswer<A>> {
  // In the body `action` stands last, so no member of the request can replace it.
  const response = await fetch('./storage', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...request, action }),
  })
  if (!response.ok) throw await answerError(response, t('无法访问本机资料库。'))
  // The answer's type is only asserted from the action; nothing checks the JSON against it.
  return response.json()
}

/** Answers the attachment's id. */
export async function uploadAsset(file: Blob): Promise<string> {
  // The bytes go as they are. The fixed content type replaces the blob's own, so the host isn't
  // told what kind of file it is.
  const response = await fetch('./storage/asset', {
    method: 'POST',
    headers: { 'Content-Type': 'application/octet-stream' },
    body: file,
  })
  if (!response.ok) throw await answerError(response, t('无法保存附件。'))
  return (await response.json()).id
}

export async function downloadAsset(id: string): Promise<Blob> {
  const response = await fetch(`./storage/asset?id=${encodeURIComponent(id)}`)
  // Unlike the other requests this one doesn't read the host's error: each refusal gives the same
  // sentence and carries no status.
  if (!response.ok) throw new Error(t('附件读取失败，请检查本机资料库或从备份恢复。'))
  return response.blob()
}
