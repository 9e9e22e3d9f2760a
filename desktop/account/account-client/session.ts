// The sign-in of this computer: one token, encrypted by the operating system's secure storage in a file of the
// data directory.
import { readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { AccountRecord } from '../../../common/account-records.ts'
import { fieldsOf } from '../../../common/unchecked.ts'
import type { Shell } from '../../shell/api.ts'
import { tellableError } from '../../storage-error.ts'
import { renameWhole } from '../../whole-file.ts'
import { AccountError, otherSession } from './account-error.ts'

const tokenForm = /^[A-Za-z0-9_-]{43}$/

/** The service's answer to `me`, of which nothing else is used. */
export function readAccount(value: unknown): AccountRecord {
  const { accountId, role, email, organization } = fieldsOf(value)
  const text = (member: unknown) => (typeof member === 'string' ? member : '')
  return {
    accountId: Number.isSafeInteger(accountId) ? (accountId as number) : undefined,
    role: text(role),
    email: text(email),
    organization: text(organization),
  }
}

export interface Session {
  /** The token, read from the file when first asked; nothing while nobody is signed in. */
  load(): Promise<string | undefined>
  /** The same for what needs a sign-in: fails without one. */
  require(): Promise<string>
  /** The account that the service last named for this token. */
  account: AccountRecord | null
  /** A file that the secure storage no longer opens: somebody was signed in. */
  isLost(): boolean
  isCurrent(token: string | undefined): boolean
  /** The service has refused this token, and nobody has signed in since. */
  isExpired(token: string): boolean
  /** Fails once another account has signed in, or this one out. An expired one the service itself refuses. */
  check(token: string): void
  checkSecureStorage(): Promise<void>
  start(token: string, account: AccountRecord): Promise<void>
  /** Ends the session of this token, never a newer one. */
  end(token: string | undefined): Promise<void>
  /** The same for a token that the service refuses. Answers whether it was the current one. */
  expire(token: string): Promise<boolean>
}

export function createSession(directory: string, safeStorage: Shell['safeStorage']): Session {
  const file = join(directory, 'saas-account.bin')
  let token: string | undefined
  let isLost = false
  let expired: string | undefined
  let loading: Promise<void> | undefined
  let lastWrite: Promise<unknown> = Promise.resolve()

  async function checkSecureStorage(): Promise<void> {
    // Linux without a keyring would keep the token as good as readable.
    const isPlain = safeStorage.getSelectedStorageBackend?.() === 'basic_text'
    if (isPlain || !(await safeStorage.isAsyncEncryptionAvailable())) {
      throw new AccountError('系统安全存储不可用，请解锁系统钥匙串后重试。')
    }
  }

  async function read(): Promise<void> {
    const encrypted = await readFile(file).catch(error => {
      if (error.code !== 'ENOENT') throw error
    })
    if (!encrypted) return
    await checkSecureStorage()
    try {
      const { result } = await safeStorage.decryptStringAsync(encrypted)
      if (tokenForm.test(result)) token = result
    } catch (error) {
      // A new keyring, or a folder from another computer: only a new sign-in helps.
      console.error('无法读取已保存的登录', error)
      isLost = true
    }
  }

  /** Stores and removals run in the order in which they were asked. */
  function enqueue<Result>(write: () => Promise<Result>): Promise<Result> {
    const written = lastWrite.then(write)
    lastWrite = written.catch(() => {})
    return written
  }

  async function remove(ended: string | undefined): Promise<boolean> {
    if (token !== ended) return false
    await rm(file, { force: true })
    token = undefined
    isLost = false
    session.account = null
    return true
  }

  const session: Session = {
    account: null,
    isLost: () => isLost,
    async load() {
      loading ??= read().catch(error => {
        // The keyring may be unlocked by then.
        loading = undefined
        throw error
      })
      await loading
      return token
    },
    async require() {
      const current = await session.load()
      if (!current) throw new AccountError('请先登录账号。', 401)
      return current
    },
    isCurrent: other => token === other,
    isExpired: other => expired === other,
    check(other) {
      if (token !== other && expired !== other) throw otherSession()
    },
    checkSecureStorage,
    start: (next, account) =>
      enqueue(async () => {
        await checkSecureStorage()
        const draft = `${file}.tmp`
        try {
          await writeFile(draft, await safeStorage.encryptStringAsync(next), { mode: 0o600, flush: true })
          await renameWhole(draft, file)
        } catch (error) {
          throw tellableError(error)
        }
        token = next
        expired = undefined
        isLost = false
        session.account = account
      }),
    end: ended => enqueue(async () => void (await remove(ended))),
    expire: refused =>
      enqueue(async () => {
        const isCurrent = await remove(refused)
        if (isCurrent) expired = refused
        return isCurrent
      }),
  }
  return session
}
