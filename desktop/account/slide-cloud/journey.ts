// What uploads and downloads of documents share.
import type { CloudDocument, CloudDocumentVersion } from '../../../common/account-records.ts'
import type { LibraryHandle } from '../../../common/storage-types.ts'
import { fieldsOf } from '../../../common/unchecked.ts'
import { AccountError, type TransferSession } from '../account-client.ts'
import { uuid } from '../slide-cloud-format.ts'

/** Attachments travel in pieces of 8 MiB, each named by its digest. */
export const chunkSize = 8 * 1024 * 1024

export interface Journey {
  library: LibraryHandle
  session: TransferSession
  /** Tells the console page how far it is. */
  report(text: string): void
}

/** The page finds the numbers again when it translates the text. */
export const stepText = (text: string, step: number, total: number): string =>
  text.replace('{0}', `${step}`).replace('{1}', `${total}`)

const unreadable = (): AccountError => new AccountError('账号服务暂时不可用，请稍后重试。')

export function isVersion(value: unknown): value is CloudDocumentVersion {
  const { id, version, updated } = fieldsOf(value)
  return uuid(id) && Number.isSafeInteger(version) && !Number.isNaN(new Date(updated as number).getTime())
}

export function readVersion(value: unknown): CloudDocumentVersion {
  if (!isVersion(value)) throw unreadable()
  return value
}

function isDocument(value: unknown): value is CloudDocument {
  const { title, pages, bytes } = fieldsOf(value)
  return isVersion(value) && typeof title === 'string' && Number.isFinite(pages) && Number.isFinite(bytes)
}

/** An entry that cannot be shown is left out. Without a list every copy would seem to be gone. */
export function readDocuments(value: unknown): CloudDocument[] {
  const { documents } = (value ?? {}) as { documents?: unknown }
  if (!Array.isArray(documents)) throw unreadable()
  return documents.filter(isDocument)
}
