// The account service as the host uses it: sign-in, support messages, and what files and documents travel by.
// There is no service to reach yet, so nobody is signed in and every sign-in says so.
import type { AccountState, VerificationRequest } from '../../common/account-records.ts'
import type { ServiceConfiguration } from '../service-config.ts'
import type { Shell } from '../shell/api.ts'

export interface SupportAttachment {
  name: string
  bytes: Uint8Array
  mime: string
  /** Fails when another account has signed in since the download. */
  active(): void
}

/** What belongs to one sign-in: after the next one, or a sign-out, each call fails with status 401. */
interface BoundSession {
  /** Fails once another account has signed in, or nobody is. */
  active(): void
  /** GET without data, POST with it. An empty action is the service's list. */
  control(action: string, data?: unknown, options?: { signal?: AbortSignal }): Promise<unknown>
}

export interface FileUploadBody {
  body: AsyncIterable<Uint8Array>
  size: number
}

/** Whole files of the cloud file library. */
export interface FileLibrarySession extends BoundSession {
  /** What the service says of `available` and `configured`. */
  availability(): Promise<unknown>
  /** Sends the body, or asks for the file's; the answer is a success, its own body still unread. */
  transfer(id: unknown, options: Partial<FileUploadBody> & { signal?: AbortSignal }): Promise<Response>
}

/** Chunks of documents and backups, each named by its digest. */
export interface TransferSession extends BoundSession {
  readonly accountId: number
  readonly accountLabel: string
  transfer(uploadId: unknown, digest: unknown): Promise<Uint8Array>
  transfer(uploadId: unknown, digest: unknown, bytes: Uint8Array): Promise<void>
}

export type TransferNamespace = 'backups' | 'slide-cloud'

export interface AccountClient {
  state(): Promise<AccountState>
  login(values: unknown): Promise<AccountState>
  register(values: unknown): Promise<AccountState | VerificationRequest>
  forgotPassword(values: unknown): Promise<void>
  logout(): Promise<AccountState>
  changePassword(values: unknown): Promise<AccountState>
  support(action: unknown, data: unknown): Promise<unknown>
  supportDownload(id: unknown, image: boolean): Promise<SupportAttachment>
  fileLibrarySession(): Promise<FileLibrarySession>
  backupSession(namespace?: TransferNamespace): Promise<TransferSession>
}

/** Carries the service's status: 0 when it could not be reached, none when it was not asked. */
export class AccountError extends Error {
  readonly status: number | undefined
  constructor(message: string, status?: number) {
    super(message)
    this.status = status
  }
}

const signedOut: AccountState = { account: null, offline: false }

async function unreachable(): Promise<never> {
  throw new AccountError('无法连接账号服务，请检查网络后重试。', 0)
}

async function notSignedIn(): Promise<never> {
  throw new AccountError('请先登录账号。', 401)
}

export function createDesktopAccount(
  _directory: string,
  _configuration: Pick<ServiceConfiguration, 'origin'>,
  _safeStorage: Shell['safeStorage'],
): AccountClient {
  return {
    state: async () => signedOut,
    login: unreachable,
    register: unreachable,
    forgotPassword: unreachable,
    logout: async () => signedOut,
    changePassword: notSignedIn,
    support: notSignedIn,
    supportDownload: notSignedIn,
    fileLibrarySession: notSignedIn,
    backupSession: notSignedIn,
  }
}
