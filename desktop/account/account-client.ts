// The host's only way to the account service: who is signed in, signing in and out, and what needs a sign-in.
import type { AccountRecord, AccountState, VerificationRequest } from '../../common/account-records.ts'
import type { HostRequest } from '../host-request.ts'
import type { ServiceConfiguration } from '../service-config.ts'
import type { Shell } from '../shell/api.ts'
import { AccountError } from './account-client/account-error.ts'
import { createService } from './account-client/service.ts'
import { createSession, readAccount } from './account-client/session.ts'
import { createSupport, type SupportAttachment } from './account-client/support.ts'
import {
  createTransfers,
  type FileLibrarySession,
  type TransferNamespace,
  type TransferSession,
} from './account-client/transfers.ts'

export { AccountError, unconfigured } from './account-client/account-error.ts'
export { readBytes, readJson, release } from './account-client/service.ts'
export {
  type FileLibrarySession,
  isServiceId,
  type TransferSession,
} from './account-client/transfers.ts'

export interface AccountClient {
  state(): Promise<AccountState>
  login(values: unknown): Promise<AccountState>
  register(values: unknown): Promise<AccountState | VerificationRequest>
  forgotPassword(values: unknown): Promise<void>
  logout(): Promise<AccountState>
  changePassword(values: unknown): Promise<AccountState>
  support(action: unknown, data: unknown): Promise<unknown>
  supportDownload(id: unknown, image?: boolean): Promise<SupportAttachment>
  fileLibrarySession(): Promise<FileLibrarySession>
  /** For what travels in chunks. The service also keeps backups so, but this program sends documents alone. */
  backupSession(namespace?: TransferNamespace): Promise<TransferSession>
}

const signedOut: AccountState = { account: null, offline: false }
const expired: AccountState = { ...signedOut, expired: true }

/** Routes that also refuse for other reasons than an expired sign-in: a wrong password, or what the service stores. */
const ambiguousRoute = /^(?:backups|file-library|slide-cloud|support\/(?:attachment|image)|password\/change)\b/

/** Several members of the values that a page sends. */
const pick = (values: unknown, ...names: string[]) =>
  Object.fromEntries(names.map(name => [name, (values as Record<string, unknown> | undefined)?.[name]]))

export function createDesktopAccount(
  directory: string,
  configuration: Pick<ServiceConfiguration, 'origin'>,
  safeStorage: Shell['safeStorage'],
  request: HostRequest,
  tellExpired: () => void = () => {},
): AccountClient {
  const service = createService(configuration.origin, request, endRefused)
  const session = createSession(directory, safeStorage)

  const known = (): AccountState => ({ account: session.account, offline: false })

  /** An expired sign-in ends here, whatever was asked with it. */
  async function endRefused(token: string, route: string): Promise<void> {
    if (!session.isCurrent(token)) return
    if (ambiguousRoute.test(route)) {
      // Asks for the account itself, which tells whether the sign-in has expired: then its refusal leads here again.
      state().catch(() => {})
      return
    }
    try {
      if (await session.expire(token)) tellExpired()
    } catch (error) {
      console.error('无法移除已过期的登录', error)
    }
  }

  async function state(): Promise<AccountState> {
    const token = await session.load()
    if (!token) return session.isLost() ? expired : signedOut
    try {
      const { value } = await service.request('me', { token })
      if (session.isCurrent(token)) session.account = readAccount(value)
      return known()
    } catch (error) {
      if (session.isExpired(token)) return expired
      // Whatever a late answer says, it is about somebody who has signed out.
      if (!session.isCurrent(token)) return known()
      const { status = 0 } = error as AccountError
      if (status === 0 || status >= 500) return { account: session.account, offline: true }
      throw error
    }
  }

  async function readOwner(token: string): Promise<AccountRecord> {
    const account = readAccount((await service.request('me', { token })).value)
    if (account.role !== 'owner') throw new AccountError('请使用机构账号登录，运营账号请到管理后台。')
    if (account.accountId === undefined) throw new AccountError('请更新账号服务后重试。')
    return account
  }

  /** Nobody waits for it, nor uses its outcome: here the session has ended already. */
  function endAtService(token: string): void {
    service.request('logout', { body: {}, token }).catch(() => {})
  }

  async function signIn(route: string, values: unknown): Promise<AccountState | VerificationRequest> {
    await session.checkSecureStorage()
    await session.load()
    const { value, token } = await service.request(route, { body: values })
    if (route === 'register' && typeof value === 'object' && value !== null && 'verification' in value) {
      return value as VerificationRequest
    }
    if (!token) throw new AccountError('账号服务未返回有效的登录凭证。')
    try {
      const account = await readOwner(token)
      await session.start(token, account)
      return { account, offline: false }
    } catch (error) {
      endAtService(token)
      throw error
    }
  }

  return {
    state,
    login: values => signIn('login', values) as Promise<AccountState>,
    register: values => signIn('register', values),
    async forgotPassword(values) {
      await service.request('password/forgot', { body: pick(values, 'email') })
    },
    async logout() {
      const token = await session.load()
      await session.end(token)
      if (token) endAtService(token)
      return signedOut
    },
    async changePassword(values) {
      const token = await session.require()
      await service.request('password/change', { body: pick(values, 'currentPassword', 'password'), token })
      await session.end(token)
      return state()
    },
    ...createSupport(service, session),
    ...createTransfers(service, session),
  }
}
