/*
 * Drives the account client against a fake service and a fake keyring, and checks what it answers,
 * what it asks of the service and what stays in the token file. `openAccount` begins signed out
 * and `openSignedIn` with the media account; `start` makes another client over the same file, as a
 * restart of the program would. `misbehave` spoils chosen answers and `hold` delays them, which
 * lets the tests order a late answer against a sign-out or another sign-in. Where the client
 * doesn't wait for a request, the tests poll for its effect.
 */
import { existsSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { expect, onTestFinished, test, vi } from 'vitest'
import { media, openAccount, openSignedIn, youth } from '../../testing/account-client.ts'
import type { Misbehaviour } from '../../testing/account-service.ts'
import { temporaryFolder } from '../../testing/fake-host.ts'
import { createHostRequest } from '../host-request.ts'
import { createDesktopAccount } from './account-client.ts'

const mediaAccount = { accountId: 1, role: 'owner', email: 'media@example.org', organization: '恩典堂' }
const signedOut = { account: null, offline: false }

test('a sign-in outlives the program, encrypted, until the sign-out', async () => {
  const { client, start, file, asked } = await openAccount()
  expect(await client.state()).toEqual(signedOut)
  // Without a stored token there is nobody to ask about, so the service isn't contacted.
  expect(asked('GET me')).toEqual([])
  expect(await client.login(media)).toEqual({ account: mediaAccount, offline: false })
  const { cookie = '' } = asked('GET me')[0]!.headers
  const token = cookie.replace('lg_session=', '')
  // The fake keyring encrypts by reversing the text, so the file must hold the token backwards and
  // not as it was sent.
  expect(readFileSync(file, 'utf8')).toBe([...token].reverse().join(''))
  // Only the file's owner may read and write it. Windows has no such permission bits.
  if (process.platform !== 'win32') expect(statSync(file).mode & 0o777).toBe(0o600)

  const later = start()
  expect(await later.state()).toEqual({ account: mediaAccount, offline: false })
  expect(await later.logout()).toEqual(signedOut)
  expect(existsSync(file)).toBe(false)
  // The sign-out at the service isn't awaited by `logout`, so the request may arrive after its
  // answer.
  await expect.poll(() => asked('POST logout')[0]?.headers.cookie).toBe(cookie)
  await expect(later.support('badge', undefined)).rejects.toMatchObject({ message: '请先登录账号。', status: 401 })
})

test('a sign-in that the keyring can no longer open counts as expired, and a new one replaces it', async () => {
  const { fake, start, file } = await openSignedIn()
  fake.keyring = 'changed'
  const client = start()
  // A token that is stored but can't be decrypted is a lost sign-in, which the user is told of,
  // unlike having none.
  expect(await client.state()).toEqual({ ...signedOut, expired: true })
  await expect(client.support('badge', undefined)).rejects.toThrow('请先登录账号。')
  expect((await client.login(youth)).account).toMatchObject({ accountId: 12 })
  fake.keyring = 'works'
  expect((await start().state()).account).toMatchObject({ accountId: 12 })

  fake.keyring = 'changed'
  const other = start()
  await other.logout()
  // The sign-out removes the file even when it can't be read. After that the state is plainly
  // signed out, no longer expired.
  expect(existsSync(file)).toBe(false)
  expect(await other.state()).toEqual(signedOut)
})

test.each(['missing', 'plain'] as const)(
  'with a %s keyring nothing is stored or read, until it works',
  async keyring => {
    const { fake, client, start, service } = await openAccount()
    fake.keyring = keyring
    expect(await client.state()).toEqual(signedOut)
    await expect(client.login(media)).rejects.toThrow('系统安全存储不可用，请解锁系统钥匙串后重试。')
    // The keyring is checked before the password is sent, so no session is begun at the service
    // that couldn't be kept here.
    expect(service.requests).toEqual([])
    fake.keyring = 'works'
    await client.login(media)
    fake.keyring = keyring
    const later = start()
    // A keyring that is unavailable rejects instead of reporting a sign-out, and the failure isn't
    // remembered: the same client finds the account once the keyring works.
    await expect(later.state()).rejects.toThrow('系统安全存储不可用')
    fake.keyring = 'works'
    expect((await later.state()).account).toEqual(mediaAccount)
  },
)

test('a file with anything but a token means signed out, and stays until the sign-out', async () => {
  const { client, file } = await openAccount()
  // A token has 43 characters, so 44 are not one.
  writeFileSync(file, 'x'.repeat(44))
  expect(await client.state()).toEqual(signedOut)
  // Asking for the state leaves the foreign file alone; only the sign-out deletes it.
  expect(existsSync(file)).toBe(true)
  await client.logout()
  expect(existsSync(file)).toBe(false)
})

test.each<[string, Misbehaviour, object]>([
  ['unreachable', 'lose-answer', { offline: true }],
  ['redirected', 'redirect', { offline: true }],
  ['broken off', 'cut', { offline: true }],
  ['down', 503, { offline: true }],
  ['refusing', 401, { account: null, offline: false, expired: true }],
])('while the service is %s, the account shows so', async (_, how, answer) => {
  const { service, client, start, file } = await openSignedIn()
  // Twice, once for the client that knows the account and once for the new one below.
  service.misbehave('GET me', how, 2)
  // The known account stays visible while offline. Only the 401 case overrides it with null, as it
  // alone says that the sign-in is over.
  expect(await client.state()).toEqual({ account: mediaAccount, ...answer })
  // A new start knows nobody yet.
  expect(await start().state()).toMatchObject({ account: null, offline: how !== 401 })
  // A failure to reach the service keeps the token for later; a refusal deletes it.
  expect(existsSync(file)).toBe(how !== 401)
})

test('a service that keeps silent is given up in time, and a missing one at once', async () => {
  const { client, fake } = await openSignedIn()
  const asked: number[] = []
  // Each limit is noted and its signal is aborted already, so the requests give up at once and the
  // test needn't wait.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(limitMs => {
    asked.push(limitMs)
    return AbortSignal.abort()
  })
  onTestFinished(() => void vi.restoreAllMocks())
  expect(await client.state()).toEqual({ account: mediaAccount, offline: true })
  await expect(client.register({})).rejects.toMatchObject({ status: 0 })
  await expect(client.support('badge', undefined)).rejects.toMatchObject({ status: 0 })
  // In the order of the calls: 6.5 seconds for the state, 30 for the registration and 60 for
  // support.
  expect(asked).toEqual([6500, 30_000, 60_000])
  const alone = createDesktopAccount(
    temporaryFolder(),
    { origin: '' },
    fake.shell.safeStorage,
    createHostRequest(fake.shell),
  )
  await expect(alone.login(media)).rejects.toMatchObject({ status: 0, message: '此版本尚未配置账号服务。' })
  // Without an origin the client fails before it sets a time limit, so the count stays at three.
  expect(asked).toHaveLength(3)
})

test.each<Misbehaviour | undefined>([undefined, 503, 401])(
  'an answer that comes late (%s) says nothing of those who came after',
  async how => {
    const { service, client, arrived } = await openSignedIn()
    const ask = () => {
      if (how) service.misbehave('GET me', how)
      const release = service.hold('GET me')
      const state = client.state()
      return { state, release }
    }
    const first = ask()
    // The sign-in itself asked for `me` once, so the held request is the second. The next sign-in
    // makes the third, and the one held after it is the fourth.
    await arrived('GET me', 2)
    await client.logout()
    first.release()
    // Whether the late answer is an account, a 503 or a 401, its token is no longer current, so
    // the present state is given instead.
    expect(await first.state).toEqual(signedOut)

    await client.login(media)
    const second = ask()
    await arrived('GET me', 4)
    const { account } = await client.login(youth)
    second.release()
    // The request was made for the media account, yet the answer must name the one who has signed
    // in since.
    expect(await second.state).toEqual({ account, offline: false })
    expect(await client.state()).toEqual({ account, offline: false })
  },
)

test('a sign-in that the console can not use is ended at the service, and the one before stays', async () => {
  const { service, client, asked } = await openSignedIn()
  const operator = { identifier: 'support', password: 'Sunday-morning' }
  await expect(client.login(operator)).rejects.toThrow('请使用机构账号登录，运营账号请到管理后台。')
  // The service had already issued a token when the role was found to be wrong, so that session
  // has to be ended there.
  await expect.poll(() => asked('POST logout')).toHaveLength(1)
  service.misbehave('GET me', 429)
  await expect(client.login(youth)).rejects.toMatchObject({ status: 429, message: '账号操作失败，请稍后重试。' })
  await expect.poll(() => asked('POST logout')).toHaveLength(2)
  // No cookie, so nothing to end.
  service.misbehave('POST login', 200)
  await expect(client.login(youth)).rejects.toThrow('账号服务未返回有效的登录凭证。')
  service.misbehave('POST login', 'text')
  await expect(client.login(youth)).rejects.toThrow('账号服务暂时不可用，请稍后重试。')
  // Still two: the last two sign-ins brought no token.
  expect(asked('POST logout')).toHaveLength(2)
  // The new session is stored only after its owner has been read, so a failed sign-in never
  // touches the old one.
  expect(await client.state()).toEqual({ account: mediaAccount, offline: false })
})

/**
 * Exactly the length of a token; the cases below try one character more and one fewer.
 */
const whole = 'x'.repeat(43)

test.each([
  [`lg_session=${whole}`, true],
  [`a=1; Path=/, lg_session=${whole}; HttpOnly`, true],
  [`lg_session=${whole}x`, false],
  [`lg_session=${whole.slice(1)}`, false],
  [`old_lg_session=${whole}`, false],
])('of cookies such as %s only a whole token of the right name signs in', async (cookie, isValid) => {
  const { client } = await openAccount({
    routes: {
      'POST login': () => Response.json({}, { headers: { 'Set-Cookie': cookie } }),
      'GET me': () => Response.json(mediaAccount),
    },
  })
  // The stubbed `GET me` accepts whoever asks, so the cookie alone decides the outcome.
  const login = client.login(media)
  if (isValid) expect(await login).toEqual({ account: mediaAccount, offline: false })
  else await expect(login).rejects.toThrow('账号服务未返回有效的登录凭证。')
})

test('a registration signs in once the code from the e-mail is right', async () => {
  const { service, client } = await openAccount()
  const values = { username: 'choir', email: 'choir@example.org', password: 'Sunday-morning', language: 'ko' }
  const answer = await client.register(values)
  // Narrows the union for the compiler and fails with a clear message if the registration signed
  // in directly.
  if (!('verification' in answer)) throw new Error('no code was asked for')
  const { token } = answer.verification
  expect(await client.state()).toEqual(signedOut)
  const [{ code = '' } = {}] = service.mails
  // Differs from the right code even when that happens to be 000000.
  const wrong = code === '000000' ? '000001' : '000000'
  await expect(client.register({ token, code: wrong })).rejects.toThrow('验证码不正确，请重试。')
  expect(await client.register({ token, code })).toMatchObject({ account: { email: 'choir@example.org' } })
  await client.forgotPassword({ email: 'choir@example.org', password: 'secret' })
  // The password given above must not travel: `forgotPassword` picks the e-mail alone from what
  // the page sends.
  expect(service.requests.at(-1)?.body).toEqual({ email: 'choir@example.org' })
})

test('a new password ends the sign-in, a refused one leaves it, and a refused session is over', async () => {
  const { service, client, file, tellExpired } = await openSignedIn()
  const change = (currentPassword: string) => client.changePassword({ currentPassword, password: 'Sunday-evening' })
  const refusal = { message: '当前密码有误。', status: 401 }
  service.misbehave('POST password/change', { status: 401, error: refusal.message })
  await expect(change('wrong')).rejects.toMatchObject(refusal)
  // A 401 from this route may just mean a wrong password, so the client asks for the account
  // itself, and a good answer there keeps the sign-in.
  expect((await client.state()).account).toEqual(mediaAccount)
  expect(await change('Sunday-morning')).toEqual(signedOut)
  expect(existsSync(file)).toBe(false)

  await client.login(youth)
  service.expire()
  await expect(change('Sunday-morning')).rejects.toMatchObject({ status: 401 })
  // Now `me` is refused too, which ends the session and tells of it once. That check runs in the
  // background, hence the polling.
  await expect.poll(() => tellExpired.mock.calls).toHaveLength(1)
  expect(await client.state()).toEqual(signedOut)
})

test('signing out works while the service is away', async () => {
  const { service, client, file } = await openSignedIn()
  service.misbehave('POST logout', 'lose-answer')
  // The local session ends first, and a failure of the request to the service is ignored.
  expect(await client.logout()).toEqual(signedOut)
  expect(existsSync(file)).toBe(false)
})
