// The account service as the host uses it: sign-in and support messages.
// There is no service to reach yet, so nobody is signed in and every sign-in says so.
import type { ServiceConfiguration } from '../service-config.ts'
import type { Shell } from '../shell/api.ts'

export interface AccountState {
  account: Record<string, unknown> | null
  /** The service was out of reach; the account is the last known one. */
  offline: boolean
  /** The saved sign-in was refused. */
  expired?: true
}

/** The service wants the address confirmed first; nobody is signed in yet. */
export interface VerificationRequest {
  verification: unknown
}

export interface SupportAttachment {
  name: string
  bytes: Uint8Array
  mime: string
  /** Fails when another account has signed in since the download. */
  active(): void
}

export interface AccountClient {
  state(): Promise<AccountState>
  login(values: unknown): Promise<AccountState>
  register(values: unknown): Promise<AccountState | VerificationRequest>
  forgotPassword(values: unknown): Promise<void>
  logout(): Promise<AccountState>
  changePassword(values: unknown): Promise<AccountState>
  support(action: unknown, data: unknown): Promise<unknown>
  supportDownload(id: unknown, image: boolean): Promise<SupportAttachment>
}

/** Carries the service's status; 0 when it could not be reached. */
export class AccountError extends Error {
  readonly status: number
  constructor(message: string, status: number) {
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
  _configuration: ServiceConfiguration,
  _shell: Pick<Shell, 'net' | 'safeStorage'>,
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
  }
}
