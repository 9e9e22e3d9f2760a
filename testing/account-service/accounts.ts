// Accounts, their sessions, and the routes to sign in and out.
import { randomBytes } from 'node:crypto'
import { type Exchange, Refusal, type Routes } from './exchange.ts'

/** Files and copies of documents share it. */
export const quotaMiB = 1024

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

export interface Accounts {
  routes: Routes
  all: Account[]
  signedIn(token: string | undefined): Account | undefined
}

const account = (id: number, username: string, more: Partial<Account>): Account => ({
  id,
  username,
  email: `${username}@example.org`,
  password: 'Sunday-morning',
  organization: '恩典堂',
  role: 'owner',
  fileBytes: 0,
  documentBytes: 0,
  ...more,
})

export function createAccounts(): Accounts {
  const all = [
    account(1, 'media', {}),
    account(12, 'youth', { organization: '青年团契' }),
    account(3, 'support', { organization: '', role: 'operator' }),
  ]
  const sessions = new Map<string, Account>()

  function startSession(account: Account): Response {
    const token = randomBytes(32).toString('base64url')
    sessions.set(token, account)
    return Response.json({}, { headers: { 'Set-Cookie': `lg_session=${token}; Path=/; HttpOnly; SameSite=Lax` } })
  }

  function login({ body }: Exchange): Response {
    const account = all.find(({ username, email }) => body.identifier === username || body.identifier === email)
    if (account?.password !== body.password) throw new Refusal(401, '用户名、邮箱或密码有误。')
    return startSession(account!)
  }

  return {
    all,
    signedIn: token => (token === undefined ? undefined : sessions.get(token)),
    routes: {
      'POST login': login,
      'POST logout'({ token }) {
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
