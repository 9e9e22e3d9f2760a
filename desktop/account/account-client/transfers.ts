// What files, documents and backups travel by: each session belongs to the sign-in with which it was made, and
// fails with status 401 after the next one.
import { setImmediate as nextTurn } from 'node:timers/promises'
import { AccountError } from './account-error.ts'
import { readBytes, refusal, release, type Service } from './service.ts'
import { readAccount, type Session } from './session.ts'

const fileTimeoutMs = 30 * 60_000
const chunkTimeoutMs = 60_000
const chunkLimit = 8 * 1024 * 1024
const pieceSize = 256 * 1024

interface BoundSession {
  /** Fails once another account has signed in, or nobody is. */
  active(): void
  /** GET without data, POST with it. An empty action is the service's list. */
  control(action: string, data?: unknown, options?: { signal?: AbortSignal }): Promise<unknown>
}

/** Without a body the file's own is asked for. */
interface FileTransfer {
  /** A piece has left when the next one is asked for: its memory may serve again. */
  body?: AsyncIterable<Uint8Array>
  size?: number
  signal?: AbortSignal
}

/** Whole files of the cloud file library. */
export interface FileLibrarySession extends BoundSession {
  /** What the service says of `available` and `configured`. */
  availability(): Promise<unknown>
  /** The answer is a success; its own body is still unread. */
  transfer(id: unknown, options: FileTransfer): Promise<Response>
}

/** Chunks of documents and backups, each named by its digest. */
export interface TransferSession extends BoundSession {
  readonly accountId: number
  readonly accountLabel: string
  transfer(uploadId: unknown, digest: unknown): Promise<Uint8Array>
  transfer(uploadId: unknown, digest: unknown, bytes: Uint8Array<ArrayBuffer>): Promise<void>
}

export type TransferNamespace = 'backups' | 'slide-cloud'

export const isServiceId = (id: unknown): id is string => typeof id === 'string' && /^[0-9a-f-]{36}$/.test(id)
const interrupted = '素材传输中断，重新操作可继续。'

function breakOff(): never {
  throw new AccountError(interrupted, 0)
}

/** Others get their turn between the pieces: a whole chunk at once would stop the host for a moment. */
async function* inPieces(bytes: Uint8Array): AsyncGenerator<Uint8Array> {
  for (let start = 0; start < bytes.length; start += pieceSize) {
    await nextTurn()
    yield bytes.subarray(start, start + pieceSize)
  }
}

const isDigest = (digest: unknown): digest is string => typeof digest === 'string' && /^[0-9a-f]{64}$/.test(digest)

/** The length that an answer announces, or nothing when it is outside the limits. */
export function announcedSize(answer: Response, limit: number): number | undefined {
  const text = answer.headers.get('Content-Length') ?? ''
  const size = Number(text)
  return /^\d+$/.test(text) && size >= 1 && size <= limit ? size : undefined
}

export function createTransfers(service: Service, session: Session) {
  function bind(token: string, routes: string): BoundSession {
    const active = () => session.check(token)
    return {
      active,
      async control(action, data, { signal } = {}) {
        active()
        const route = action ? `${routes}/${action}` : routes
        // A failure, too, counts only for the account that asked.
        const { value } = await service.request(route, { body: data, token, signal }).finally(active)
        return value
      },
    }
  }

  /** Gives the answer of a successful transfer only, and only to the account that asked. */
  async function accept(answer: Response, active: () => void, failure: string): Promise<Response> {
    try {
      active()
      if (!answer.ok) throw await refusal(answer, failure)
      return answer
    } catch (error) {
      await release(answer)
      throw error
    }
  }

  async function fileLibrarySession(): Promise<FileLibrarySession> {
    const token = await session.require()
    const bound = bind(token, 'file-library')
    return {
      ...bound,
      async availability() {
        try {
          return await bound.control('status')
        } catch (error) {
          bound.active()
          if ((error as AccountError).status === 401) return { available: false, configured: false }
          throw error
        }
      },
      async transfer(id, { body, size, signal }) {
        bound.active()
        if (!isServiceId(id)) throw new AccountError('无效的文件编号。')
        const answer = await service
          .call(`file-library/file/${id}`, {
            method: body ? 'PUT' : 'GET',
            headers: body ? { 'Content-Length': `${size}` } : {},
            body,
            token,
            signal,
            timeoutMs: fileTimeoutMs,
          })
          .catch(() => {
            throw new AccountError('文件传输中断，请重试。', 0)
          })
        return accept(answer, bound.active, '文件传输失败，请重试。')
      },
    }
  }

  async function backupSession(namespace: TransferNamespace = 'backups'): Promise<TransferSession> {
    if (namespace !== 'backups' && namespace !== 'slide-cloud') throw new AccountError('无效的传输服务。')
    const token = await session.require()
    const bound = bind(token, namespace)
    const { accountId, email } = readAccount((await service.request('me', { token })).value)
    bound.active()
    if (accountId === undefined) throw new AccountError('请更新账号服务后重试。')

    async function exchange(uploadId: unknown, digest: unknown, bytes?: Uint8Array<ArrayBuffer>): Promise<Response> {
      bound.active()
      if (!isServiceId(uploadId) || !isDigest(digest)) throw new AccountError('素材分块编号无效。')
      const route = `${namespace}/${uploadId}/${digest}`
      const upload = bytes && {
        method: 'PUT' as const,
        headers: { 'Content-Length': `${bytes.byteLength}` },
        body: inPieces(bytes),
      }
      const answer = await service.call(route, { ...upload, token, timeoutMs: chunkTimeoutMs }).catch(breakOff)
      return accept(answer, bound.active, interrupted)
    }

    async function download(uploadId: unknown, digest: unknown): Promise<Uint8Array> {
      const answer = await exchange(uploadId, digest)
      const size = announcedSize(answer, chunkLimit)
      if (size === undefined) await release(answer)
      const bytes = size === undefined ? undefined : await readBytes(answer, chunkLimit).catch(breakOff)
      if (!bytes) throw new AccountError('下载的素材分块大小无效。')
      bound.active()
      return bytes
    }

    async function transfer(uploadId: unknown, digest: unknown, bytes?: Uint8Array<ArrayBuffer>) {
      if (!bytes) return download(uploadId, digest)
      await release(await exchange(uploadId, digest, bytes))
      return undefined
    }

    return { ...bound, accountId, accountLabel: email, transfer: transfer as TransferSession['transfer'] }
  }

  return { fileLibrarySession, backupSession }
}
