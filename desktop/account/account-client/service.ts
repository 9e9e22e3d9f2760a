// Requests to the account service: their addresses, headers and time-outs, and one wording of their failures.
import type { HostRequest } from '../../host-request.ts'
import { AccountError, unconfigured, unreachable } from './account-error.ts'

/** The largest answer is a document's manifest with the digests of its attachments. */
const jsonLimit = 16 * 1024 * 1024

interface Call {
  method?: 'GET' | 'POST' | 'PUT'
  token?: string | undefined
  body?: string | AsyncIterable<Uint8Array> | undefined
  headers?: Record<string, string>
  signal?: AbortSignal | undefined
  timeoutMs: number
}

interface JsonCall {
  /** Sent as JSON; without one the route is asked with GET. */
  body?: unknown
  token?: string | undefined
  signal?: AbortSignal | undefined
}

export interface Service {
  /** The answer as it comes, of whatever status. Fails when there is none; a redirect counts as none. */
  call(route: string, options: Call): Promise<Response>
  request(route: string, options?: JsonCall): Promise<{ value: unknown; token: string | undefined }>
}

export const release = (answer: Response): Promise<void> => answer.body?.cancel().catch(() => {}) ?? Promise.resolve()

/** The answer's bytes, or nothing when there are more than the limit. */
export async function readBytes(answer: Response, limit: number): Promise<Uint8Array<ArrayBuffer> | undefined> {
  const pieces: Uint8Array[] = []
  let size = 0
  // Leaving the loop releases the rest.
  for await (const piece of answer.body ?? []) {
    size += piece.byteLength
    if (size > limit) return undefined
    pieces.push(piece)
  }
  return Buffer.concat(pieces, size)
}

/** Nothing for an answer that is no JSON: it comes from elsewhere on the way. */
export async function readJson(answer: Response): Promise<{ value: unknown } | undefined> {
  const bytes = await readBytes(answer, jsonLimit)
  try {
    return bytes && { value: JSON.parse(new TextDecoder().decode(bytes)) }
  } catch {
    return undefined
  }
}

const reasonOf = (value: unknown) => {
  const { error } = (value ?? {}) as { error?: unknown }
  return typeof error === 'string' && error ? error : undefined
}

/** A cloud that has no room left may refuse without a word, or a server on the way does. */
const isFull = (status: number) => status === 413 || status === 507
const cloudFull = (status: number) => new AccountError('云端空间不足，请删除不需要的云端文件后重试。', status)
const cloudRoute = /^(?:file-library|slide-cloud|backups)/

/** What the service says against it, else the fallback. */
export async function refusal(answer: Response, fallback: string): Promise<AccountError> {
  const reason = reasonOf((await readJson(answer).catch(() => undefined))?.value)
  if (!reason && isFull(answer.status)) return cloudFull(answer.status)
  return new AccountError(reason ?? fallback, answer.status)
}

function timeoutOf(route: string): number {
  if (/^(?:backups|slide-cloud|support)/.test(route)) return 60_000
  // The service sends an e-mail before it answers.
  return route === 'register' ? 30_000 : 6500
}

/** Several cookies come as one text, joined by commas. */
const sessionCookie = /(?:^|[,;] *)lg_session=([A-Za-z0-9_-]{43})(?:;|$)/

/** `refused` hears of each sign-in that an answer has refused, before that answer is read. */
export function createService(
  address: string,
  send: HostRequest,
  refused: (token: string, route: string) => Promise<void>,
): Service {
  const origin = URL.parse(address)?.origin

  async function call(route: string, options: Call): Promise<Response> {
    const { method = 'GET', token, body, headers, signal, timeoutMs } = options
    if (!origin) throw unconfigured()
    const timeout = AbortSignal.timeout(timeoutMs)
    const answer = await send(`${origin}/api/${route}`, {
      method,
      body,
      headers: {
        ...(token && { Cookie: `lg_session=${token}` }),
        ...(body !== undefined && { Origin: origin }),
        ...headers,
      },
      signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
    })
    if (token && answer.status === 401) await refused(token, route)
    return answer
  }

  return {
    call,
    async request(route, { body, token, signal } = {}) {
      const isPost = body !== undefined
      let answer: Response
      let given: { value: unknown } | undefined
      try {
        answer = await call(route, {
          method: isPost ? 'POST' : 'GET',
          body: isPost ? JSON.stringify(body) : undefined,
          headers: isPost ? { 'Content-Type': 'application/json' } : {},
          token,
          signal,
          timeoutMs: timeoutOf(route),
        })
        given = await readJson(answer)
      } catch {
        throw origin ? unreachable() : unconfigured()
      }
      const reason = reasonOf(given?.value)
      if (!reason && isFull(answer.status) && cloudRoute.test(route)) throw cloudFull(answer.status)
      if (!given) throw new AccountError('账号服务暂时不可用，请稍后重试。', answer.status)
      if (!answer.ok) throw new AccountError(reason ?? '账号操作失败，请稍后重试。', answer.status)
      return { value: given.value, token: sessionCookie.exec(answer.headers.get('Set-Cookie') ?? '')?.[1] }
    },
  }
}
