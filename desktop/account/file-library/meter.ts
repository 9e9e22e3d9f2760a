// Every byte of a file that travels passes here: it is counted, belongs to whoever is signed in, and is told to
// the console page.
import type { FileLibraryProgress } from '../../../common/account-records.ts'
import { AccountError } from '../account-client.ts'

/** Between two records of one transfer. */
const noticeMs = 100

export interface Journey {
  name: string
  total: number
  /** Without one the meter counts in silence: the service itself says how far it is. */
  stage?: 'sending' | 'download' | undefined
  notify(progress: FileLibraryProgress): void
  /** Fails once another account has signed in. */
  active(): void
}

type Pieces = AsyncIterable<Uint8Array>

/** The transfer starts with this call, and its bytes flow when they are asked for. */
export function createMeter({
  name,
  total,
  stage,
  notify,
  active,
}: Journey): (pieces: Pieces) => AsyncGenerator<Uint8Array> {
  let bytes = 0
  let noticedAt = Number.NEGATIVE_INFINITY
  if (stage) notify({ bytes, total, name, stage })

  function count(piece: Uint8Array): void {
    active()
    bytes += piece.byteLength
    if (bytes > total) throw new Error('文件大小不匹配。')
    const now = performance.now()
    const isWhole = bytes === total
    if (!stage || (!isWhole && now - noticedAt < noticeMs)) return
    noticedAt = now
    notify({ bytes, total, name, stage: isWhole && stage === 'sending' ? 'saving' : stage })
  }

  return async function* (pieces) {
    for await (const piece of pieces) {
      count(piece)
      yield piece
    }
    if (bytes !== total) throw new Error('文件传输未完成。')
  }
}

export const interrupted = (): AccountError => new AccountError('文件传输中断，请重试。', 0)

/** The bytes of an answer; one that breaks off says so in words. */
export async function* readBody(answer: Response): AsyncGenerator<Uint8Array> {
  try {
    for await (const piece of answer.body ?? []) yield piece
  } catch {
    throw interrupted()
  }
}
