// Tickets of the help-and-feedback page and their attachments.
import { AccountError, unreachable } from './account-error.ts'
import { readBytes, release, type Service } from './service.ts'
import type { Session } from './session.ts'
import { announcedSize, isServiceId } from './transfers.ts'

const attachmentTimeoutMs = 30_000
const attachmentLimit = 3 * 1024 * 1024
const inlinePictures = ['image/png', 'image/jpeg']

export interface SupportAttachment {
  name: string
  bytes: Uint8Array
  mime: string
  /** Fails when another account has signed in since the download. */
  active(): void
}

/** The encoded file name; other forms than the service's own are refused. */
const disposition = /^(?:attachment|inline); filename\*=UTF-8''([^;]+)$/i

/**
 * A missing header or another form gives undefined. A broken escape, such as a lone `%E5`, makes
 * `decodeURIComponent` throw and ends the same way, so the caller has one case to handle.
 */
function readName(answer: Response): string | undefined {
  const name = disposition.exec(answer.headers.get('Content-Disposition') ?? '')?.[1]
  try {
    return name && decodeURIComponent(name)
  } catch {
    return undefined
  }
}

/** The route of an action, and the body that is sent to it. */
function routeOf(action: unknown, data: unknown): { route: string; body?: unknown } {
  const { id, before = Number.MAX_SAFE_INTEGER } = (data ?? {}) as { id?: unknown; before?: unknown }
  if (action === 'badge') return { route: 'support/badge' }
  // `URLSearchParams` escapes whatever the page passes: `a&b` becomes `before=a%26b` and stays one
  // parameter.
  if (action === 'list') return { route: `support?${new URLSearchParams({ before: `${before}` })}` }
  // The id goes into the address unescaped, so only an integer passes; `'7&x=1'` falls through to
  // the error at the end.
  if (action === 'detail' && Number.isSafeInteger(id)) return { route: `support/ticket?id=${id}` }
  if (action === 'read') return { route: 'support/read', body: data }
  if (action === 'send') return { route: id ? 'support/ticket' : 'support', body: data }
  throw new AccountError('无效的反馈请求。')
}

export function createSupport(service: Service, session: Session) {
  return {
    async support(action: unknown, data: unknown): Promise<unknown> {
      const { route, body } = routeOf(action, data)
      const token = await session.require()
      const { value } = await service.request(route, { body, token }).catch((error: AccountError) => {
        throw error.status === 401 ? new AccountError('登录已过期，请重新登录。', 401) : error
      })
      // The account may have changed while the answer was on its way; its value must not reach the
      // new one. A token that merely expired still passes.
      session.check(token)
      return value
    },

    async supportDownload(id: unknown, image = false): Promise<SupportAttachment> {
      if (!isServiceId(id)) throw new AccountError('附件编号无效。')
      const token = await session.require()
      const route = `support/${image ? 'image' : 'attachment'}?id=${id}`
      const noAnswer = () => {
        throw unreachable()
      }
      const answer = await service.call(route, { token, timeoutMs: attachmentTimeoutMs }).catch(noAnswer)
      const mime = answer.headers.get('Content-Type') ?? ''
      const name = readName(answer)
      const size = announcedSize(answer, attachmentLimit)
      const unfit = new AccountError('无法下载此反馈附件。')
      // `call` resolves for any status, so a refusal is sorted out here together with an unusable
      // name, size or picture type. The unread body is released before the error leaves.
      if (!answer.ok || !name || size === undefined || (image && !inlinePictures.includes(mime))) {
        await release(answer)
        throw unfit
      }
      // The announced size is the limit: a longer body gives undefined and a shorter one differs
      // in length, so both fail the comparison below.
      const bytes = await readBytes(answer, size).catch(noAnswer)
      session.check(token)
      if (bytes?.byteLength !== size) throw unfit
      return { name, bytes, mime, active: () => session.check(token) }
    },
  }
}
