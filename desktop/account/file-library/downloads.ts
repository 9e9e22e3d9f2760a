// Brings a file from the cloud to a place on this computer, whole or not at all.
import { randomUUID } from 'node:crypto'
import { type FileHandle, lstat } from 'node:fs/promises'
import type { FileDownload, FileLibraryProgress } from '../../../common/account-records.ts'
import { releaseBytes } from '../../release-bytes.ts'
import { writeWhole } from '../../whole-file.ts'
import { AccountError, type FileLibrarySession, release } from '../account-client.ts'
import { createMeter, readBody } from './meter.ts'

/** What the host reads of a listed file. */
export interface ListedFile {
  id: string
  name: string
  /**
   * In bytes. The Content-Length and the count of received bytes must both equal it.
   */
  size: number
}

export interface DownloadOptions {
  session: FileLibrarySession
  file: ListedFile
  signal: AbortSignal
  notify(progress: FileLibraryProgress): void
}

/** The answer has the listed size, and its bytes are counted on their way. */
export async function fetchFile({
  session,
  file,
  signal,
  notify,
}: DownloadOptions): Promise<AsyncGenerator<Uint8Array>> {
  const { id, name, size } = file
  session.active()
  const answer = await session.transfer(id, { signal })
  // The header is compared as text: a size of 1500 needs exactly "1500", and a missing header
  // gives null, which fails as well.
  if (!answer.body || answer.headers.get('Content-Length') !== `${size}`) {
    await release(answer)
    throw new AccountError('云端文件大小发生变化，请刷新后重试。')
  }
  // The meter is made at once and tells a first record of 0 bytes; the body is read only as the
  // caller iterates.
  return createMeter({ name, total: size, stage: 'download', notify, active: session.active })(readBody(answer))
}

export interface Downloads {
  save(path: string, options: DownloadOptions): Promise<FileDownload>
  forget(): void
  reveal(id: unknown): Promise<void>
}

export function createDownloads(revealFile: (path: string) => void): Downloads {
  // Only the latest finished download can be revealed, and only while the account that fetched it
  // is active.
  let last: { revealId: string; path: string; active(): void } | undefined

  return {
    async save(path, options) {
      const { session, signal } = options
      async function receive(file: FileHandle): Promise<void> {
        for await (const piece of await fetchFile(options)) {
          // Each writeFile on an open handle goes on from the current position, so the pieces line
          // up in order. The write must have ended before the piece is released.
          await file.writeFile(piece)
          releaseBytes(piece)
        }
        // Catches a change of account during the last write, which the meter cannot see because no
        // further piece passes it.
        session.active()
      }
      try {
        await writeWhole(path, receive, 'part')
        last = { revealId: randomUUID(), path, active: session.active }
        return { saved: true, revealId: last.revealId }
      } catch (error) {
        // Once the signal is aborted, whatever error arrives is taken as the result of the cancel.
        if (signal.aborted) return { saved: false, canceled: true }
        throw error
      }
    },
    forget() {
      last = undefined
    },
    async reveal(id) {
      // Kept aside because last may change during the lstat below: a new download or a forget
      // makes the comparison afterwards fail.
      const download = last
      const lost = () => new AccountError('无法定位已下载的文件。')
      if (!download || download.revealId !== id) throw lost()
      download.active()
      // A symbolic link is not followed, so one that has taken the file's place counts as lost.
      const status = await lstat(download.path).catch(() => undefined)
      download.active()
      if (!status?.isFile() || last !== download) throw lost()
      revealFile(download.path)
    },
  }
}
