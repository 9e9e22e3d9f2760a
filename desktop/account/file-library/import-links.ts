// Addresses under which the console page gets the bytes of a cloud file, each of them once and for a minute.
import { randomUUID } from 'node:crypto'
import { PassThrough, Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { FileLibraryProgress } from '../../../common/account-records.ts'
import { AccountError, type FileLibrarySession } from '../account-client.ts'
import { fetchFile, type ListedFile } from './downloads.ts'
import type { TransferSlot } from './slot.ts'

/**
 * A link made at 1,000,000 is served up to 1,059,999 and has expired at 1,060,000.
 */
const lifeMs = 60_000
const mostLinks = 16

interface ImportLink {
  file: ListedFile
  session: FileLibrarySession
  expiresAt: number
}

export interface ImportLinks {
  /** The address. */
  create(file: ListedFile, session: FileLibrarySession): string
  serve(token: string): Promise<Response>
}

export interface ImportLinkOptions {
  slot: TransferSlot
  notify(progress: FileLibraryProgress): void
  now(): number
}

export function createImportLinks({ slot, notify, now }: ImportLinkOptions): ImportLinks {
  const links = new Map<string, ImportLink>()

  return {
    create(file, session) {
      // Expired links are swept only here, before the count, so they don't use up the limit. With
      // 16 live ones the next is refused until one is fetched or runs out.
      for (const [token, { expiresAt }] of links) if (expiresAt <= now()) links.delete(token)
      if (links.size >= mostLinks) throw new AccountError('资料库繁忙，请稍后重试。')
      const token = randomUUID()
      links.set(token, { file, session, expiresAt: now() + lifeMs })
      return `/cloud-library-file/${token}`
    },
    async serve(token) {
      const link = links.get(token)
      // Deleted before anything is awaited, so two requests with one token cannot both be served.
      // The token is spent even if the slot turns out to be busy.
      links.delete(token)
      // The slot is taken last and only for a live link; a stale token therefore blocks no
      // transfer.
      const signal = link && link.expiresAt > now() ? slot.take() : undefined
      if (!link || !signal) return new Response(null, { status: 404 })
      try {
        // Awaited before the response is built, so a failed request can still become a status
        // code.
        const pieces = await fetchFile({ ...link, signal, notify })
        // Ends in every case: also when the page goes away before it has read anything.
        const body = new PassThrough()
        // Not awaited: the response goes out while the bytes flow, and the slot is freed when the
        // stream ends, fails or is aborted.
        pipeline(pieces, body, { signal })
          .catch(() => {})
          .finally(slot.free)
        return new Response(Readable.toWeb(body) as ReadableStream<Uint8Array>, {
          headers: {
            'Content-Type': 'application/octet-stream',
            'Content-Length': `${link.file.size}`,
            'Cache-Control': 'no-store',
            'X-Content-Type-Options': 'nosniff',
          },
        })
      } catch (error) {
        slot.free()
        // An error without a status, or with status 0 as for a broken transfer, becomes 502.
        return new Response(null, { status: (error as AccountError).status || 502 })
      }
    },
  }
}
