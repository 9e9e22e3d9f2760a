// Accounts, their sessions, and the routes to register and to sign in and out.
import { randomBytes, randomInt } from 'node:crypto'
import { normalizeUsername, registrationPasswordProblem } from '../../account/desktop-auth/rules.ts'
import { type Exchange, Refusal, type Routes } from './exchange.ts'

/** Files and copies of documents share it. */
export const quotaMiB = 1024

/**
 * Measured from the latest sending, so a resend is refused until a full minute has passed since
 * the code before it.
 */
const codePauseMs = 60_000
/**
 * Also counted from the latest sending: a resend starts the ten minutes anew. At exactly 600 000
 * ms the registration still holds, one millisecond later it is refused.
 */
const codeLifeMs = 10 * 60_000
/**
 * After five wrong codes even the right one is refused, until a resend sets the count back to 0.
 */
const codeTries = 5

export interface Account {
  id: number
  username: string
  email: string
  password: string
  organization: string
  /** Only owners may use the console. */
  role: 'owner' | 'operator'
  fileBytes: number
  documentBytes: number
}

export interface Mail {
  email: string
  language: unknown
  /** Of a registration; without one the mail leads to a new password. */
  code?: string
}

export interface Accounts {
  routes: Routes
  all: Account[]
  signedIn(token: string | undefined): Account | undefined
  /** From now on nobody is signed in. */
  expire(): void
}

interface Registration {
  username: string
  email: string
  password: string
  code: string
  sentAt: number
  tries: number
}

const passwordRefusals = {
  minimum: '密码至少需要 8 个字符。',
  maximum: '密码过长，请缩短后再试。',
  types: '密码需包含大写字母、小写字母、数字、符号中的至少两种。',
}

function createAccount(id: number, more: Pick<Account, 'username'> & Partial<Account>): Account {
  const { username } = more
  const common = {
    password: 'Sunday-morning',
    organization: '',
    role: 'owner',
    fileBytes: 0,
    documentBytes: 0,
  } as const
  return { id, email: `${username}@example.org`, ...common, ...more }
}

/**
 * Codes age by the given `now`, so a caller can let them grow old without waiting. Sessions carry
 * no time and last until a logout, a change of password or `expire`.
 */
export function createAccounts(now: () => number, send: (mail: Mail) => void): Accounts {
  const all = [
    createAccount(1, { username: 'media', organization: '恩典堂' }),
    createAccount(12, { username: 'youth', organization: '青年团契' }),
    createAccount(3, { username: 'support', role: 'operator' }),
  ]
  // Holds the very objects of `all`. Other groups of routes compare owners by identity and count
  // bytes on them, so an account has to be changed in place and never replaced by a copy.
  const sessions = new Map<string, Account>()
  const registrations = new Map<string, Registration>()

  function startSession(account: Account): Response {
    const token = randomBytes(32).toString('base64url')
    sessions.set(token, account)
    return Response.json({}, { headers: { 'Set-Cookie': `lg_session=${token}; Path=/; HttpOnly; SameSite=Lax` } })
  }

  function login({ body }: Exchange): Response {
    const name = normalizeUsername(body.identifier)
    // The identifier may be a username in its normalized form or an address, which is only trimmed
    // and has to match in upper and lower case.
    const account = all.find(({ username, email }) => username === name || email === String(body.identifier).trim())
    if (account?.password !== body.password) throw new Refusal(401, '用户名、邮箱或密码有误。')
    return startSession(account!)
  }

  // Asked twice, at the start of a registration and again once the code is right, since somebody
  // else may have taken the name or address in between.
  function checkFree({ username, email }: Pick<Account, 'username' | 'email'>): void {
    if (all.some(account => account.username === username)) throw new Refusal(409, '该用户名已被使用。')
    if (all.some(account => account.email === email)) throw new Refusal(409, '该邮箱已注册。')
  }

  // Writes into the object that the map already holds, so the old code stops working at once. A
  // drawn 42 is sent as `000042`, because the check wants six digits.
  function sendCode(registration: Registration, language: unknown): void {
    const { email } = registration
    const code = `${randomInt(1_000_000)}`.padStart(6, '0')
    Object.assign(registration, { code, sentAt: now(), tries: 0 })
    send({ email, language, code })
  }

  // Creates no account yet. The token it returns is only the key of the waiting registration, not
  // a session; the session begins when the code is confirmed.
  function startRegistration({ body }: Exchange): Response {
    const username = normalizeUsername(body.username)
    if (!username) throw new Refusal(400, '用户名需为 2–32 个字符，可使用字母、汉字、数字、下划线和短横线。')
    const email = String(body.email).trim()
    if (!/^[^@\s]+@[^@\s]+\.[^@\s]+$/.test(email)) throw new Refusal(400, '请输入有效的邮箱。')
    const problem = registrationPasswordProblem(body.password)
    if (problem) throw new Refusal(400, passwordRefusals[problem])
    checkFree({ username, email })
    const token = randomBytes(24).toString('base64url')
    const registration = { username, email, password: String(body.password), code: '', sentAt: 0, tries: 0 }
    registrations.set(token, registration)
    sendCode(registration, body.language)
    return Response.json({ verification: { token, email } })
  }

  function continueRegistration({ body }: Exchange): Response {
    const registration = registrations.get(String(body.token))
    if (!registration || now() > registration.sentAt + codeLifeMs) {
      throw new Refusal(410, '验证请求已失效，请重新注册。')
    }
    // Comes before the check of the code, as a resend brings none, but after the check of age: an
    // outdated registration can't be revived this way.
    if (body.resend) {
      if (now() < registration.sentAt + codePauseMs) throw new Refusal(429, '请等待 60 秒后再发送验证码。')
      sendCode(registration, body.language)
      return Response.json({})
    }
    if (!/^\d{6}$/.test(String(body.code))) throw new Refusal(400, '请输入 6 位邮箱验证码。')
    if (registration.tries < codeTries && registration.code === body.code) {
      const { username, email, password } = registration
      // Throws before the registration is deleted, so a name taken meanwhile leaves it in place.
      checkFree(registration)
      registrations.delete(String(body.token))
      const account = createAccount(100 + all.length, { username, email, password })
      all.push(account)
      return startSession(account)
    }
    // The fifth wrong code raises 4 to 5 and already gets the 429; the four before it get the 400.
    registration.tries += 1
    throw registration.tries < codeTries
      ? new Refusal(400, '验证码不正确，请重试。')
      : new Refusal(429, '验证码尝试次数过多，请重新发送。')
  }

  function changePassword(exchange: Exchange): Response {
    const { currentPassword, password } = exchange.body
    const account = exchange.account()
    // 401 would mean that the session itself is refused.
    if (account.password !== currentPassword) throw new Refusal(400, '当前密码有误。')
    if (typeof password !== 'string' || password.length < 12 || password.length > 128) {
      throw new Refusal(400, '密码长度需为 12–128 字符。')
    }
    account.password = password
    // Ends the sessions of this account, the caller's own included, so the client has to sign in
    // again with the new password. Other accounts stay signed in.
    for (const [token, owner] of sessions) if (owner === account) sessions.delete(token)
    return Response.json({})
  }

  return {
    all,
    signedIn: token => (token === undefined ? undefined : sessions.get(token)),
    expire: () => sessions.clear(),
    routes: {
      'POST login': login,
      'POST register': exchange => (exchange.body.token ? continueRegistration : startRegistration)(exchange),
      // The answer doesn't tell who has an account.
      'POST password/forgot'({ body }) {
        const email = String(body.email).trim()
        if (all.some(account => account.email === email)) send({ email, language: undefined })
        return Response.json({})
      },
      'POST password/change': changePassword,
      'POST logout'({ token }) {
        // Without a token there is nothing to forget, and the answer is the same success.
        if (token) sessions.delete(token)
        return Response.json({})
      },
      'GET me'(exchange) {
        const { id, role, email, organization } = exchange.account()
        return Response.json({ accountId: id, role, email, organization })
      },
    },
  }
}
