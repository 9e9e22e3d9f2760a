// Sends files of this computer to the cloud, one after another.
import { type FileHandle, open } from 'node:fs/promises'
import { basename } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type { FileLibraryProgress, FileUploads } from '../../../common/account-records.ts'
import { fieldsOf } from '../../../common/unchecked.ts'
import { errorMessage } from '../../storage-error.ts'
import { AccountError, type FileLibrarySession, isServiceId, readJson } from '../account-client.ts'
import { createMeter, interrupted } from './meter.ts'

export interface UploadOptions {
  session: FileLibrarySession
  signal: AbortSignal
  label(source: string): string
  notify(progress: FileLibraryProgress): void
}

const pollMs = 500
const pieceSize = 256 * 1024

interface Reservation {
  id: string
  uploadProgress: boolean
}

function readReservation(value: unknown): Reservation {
  const { id, uploadProgress } = fieldsOf(value)
  if (!isServiceId(id)) throw new AccountError('无效的文件编号。')
  // Anything but a true boolean counts as no progress from the service, and the meter then tells
  // the progress itself.
  return { id, uploadProgress: uploadProgress === true }
}

/** The system's own words name a path and a code. */
function tellUnreadable(): never {
  throw new Error('无法读取这个文件，它可能已被移动、更改或锁定，请重新选择。')
}

/** Up to the size that was told to the service, even if the file grows meanwhile. All pieces share one memory. */
async function* readFile(file: FileHandle, size: number): AsyncGenerator<Uint8Array> {
  // The memory is used again for each read, so a consumer must be done with a piece before it asks
  // for the next.
  const piece = Buffer.allocUnsafe(pieceSize)
  for (let position = 0; position < size; ) {
    // A file of 600,000 bytes is read as 262,144, 262,144 and 75,712.
    const length = Math.min(pieceSize, size - position)
    const { bytesRead } = await file.read(piece, 0, length, position).catch(tellUnreadable)
    // The file has become shorter than announced. The reading just ends, and the meter fails
    // because its count misses the total.
    if (bytesRead === 0) return
    yield piece.subarray(0, bytesRead)
    position += bytesRead
  }
}

interface Upload extends UploadOptions, Reservation {
  name: string
  size: number
}

/** Tells what the service has received, until it has everything. */
async function follow({ session, signal, notify, id, name, size: total }: Upload): Promise<void> {
  let told = 0
  notify({ bytes: 0, total, name, stage: 'upload' })
  while (!signal.aborted) {
    // Only the file itself may fail.
    const answer = await session.control(`upload-progress/${id}`, undefined, { signal }).catch(() => undefined)
    const { received, phase } = (answer ?? {}) as { received?: unknown; phase?: unknown }
    if (signal.aborted || phase === 'ready') return
    if (phase === 'saving') return notify({ bytes: total, total, name, stage: 'saving' })
    // Progress only grows, and the total is left to the saving stage: with a total of 1000,
    // answers of 400, 300 and 700 tell 400 and 700.
    if (typeof received === 'number' && received > told && received < total) {
      told = received
      notify({ bytes: told, total, name, stage: 'upload' })
    }
    // An abort ends the pause early; its rejection is swallowed and the loop condition stops the
    // loop.
    await sleep(pollMs, undefined, { signal }).catch(() => {})
  }
}

async function send(file: FileHandle, upload: Upload): Promise<void> {
  const { session, signal, notify, id, name, size, uploadProgress } = upload
  // Exactly one side reports: follow asks the service if it can tell its progress, otherwise the
  // meter counts what leaves here.
  const stage = uploadProgress ? undefined : 'sending'
  const count = createMeter({ name, total: size, stage, notify, active: session.active })
  // Keeps the reason why reading failed, because the transfer may report the broken body in other
  // words. It takes precedence in the catch below.
  let readFailure: unknown
  async function* read(): AsyncGenerator<Uint8Array> {
    try {
      yield* count(readFile(file, size))
    } catch (error) {
      readFailure = error
      throw error
    }
  }

  const body = read()
  const sent = new AbortController()
  // Ends with the user's cancel or with the end of the sending, whichever comes first.
  const followed = uploadProgress && follow({ ...upload, signal: AbortSignal.any([signal, sent.signal]) })
  try {
    const answer = await session.transfer(id, { body, size, signal })
    // Only the service's own answer proves that the file is stored: a page from elsewhere on the way is none.
    if (!(await readJson(answer).catch(() => undefined))) throw interrupted()
  } catch (error) {
    // The service has only seen the bytes end too soon.
    throw readFailure ?? error
  } finally {
    // The order counts: first follow is told to stop, then the generator is closed so that no read
    // is left when uploadFile closes the handle, then follow is awaited so that no late record
    // comes after the final one.
    sent.abort()
    await body.return(undefined)
    await followed
  }
}

async function uploadFile(path: string, name: string, options: UploadOptions): Promise<void> {
  const { session, signal, notify } = options
  // Opened and checked before the reservation, so an unreadable file or a folder leaves nothing to
  // cancel at the service.
  const file = await open(path).catch(tellUnreadable)
  try {
    const status = await file.stat()
    if (!status.isFile()) throw new Error('请选择普通文件。')
    const { size } = status
    const reservation = readReservation(await session.control('prepare', { name, size }))
    try {
      // The prepare request gets no signal, so a cancel made during it takes effect here, inside
      // the try that gives the reservation back.
      signal.throwIfAborted()
      await send(file, { ...options, ...reservation, name, size })
    } catch (error) {
      // Sent without the signal, since it must also go out after an abort. Its own failure is
      // dropped in favour of the first error.
      await session.control('cancel', { id: reservation.id }).catch(() => {})
      throw error
    }
    notify({ bytes: size, total: size, name, stage: 'uploaded' })
  } finally {
    await file.close()
  }
}

export async function uploadFiles(paths: readonly string[], options: UploadOptions): Promise<FileUploads> {
  const { session, signal, label } = options
  const uploads: FileUploads = { count: 0, failures: [] }
  for (const path of paths) {
    if (signal.aborted) break
    // Outside the try: a change of account ends the whole run with an error and is not noted as
    // the failure of one file.
    session.active()
    // A Mac gives names in split letters.
    const name = basename(path).normalize()
    try {
      await uploadFile(path, name, options)
      uploads.count += 1
    } catch (error) {
      // A failed file does not stop the next ones. The file that a cancel interrupts is not listed
      // as a failure.
      if (!signal.aborted) uploads.failures.push({ name, message: label(errorMessage(error)) })
    }
  }
  // Files stored before the cancel stay counted.
  return signal.aborted ? { ...uploads, canceled: true } : uploads
}
