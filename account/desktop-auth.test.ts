/*
 * Plays the sign-in screens alone, without the dialog around them, in one browser page that all
 * tests share. `mount` takes away the previous screens and puts up new ones with a queue of
 * answers, and the scripted `submit` records each request and uses up one answer. Storage is
 * emptied before each test but not between two mounts within one, which is how the tests see what
 * the screens remember. The page's errors are gathered over the whole run and looked at once at
 * the end.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import type { DesktopAuthProps, mountDesktopAuth } from './desktop-auth.tsx'

declare const part: { mountDesktopAuth: typeof mountDesktopAuth }
/** What the service was asked, and what it answers next: a text is a refusal, `wait` an answer that never comes. */
declare const service: { asked: [mode: string, values: Record<string, unknown>][]; answers: unknown[] }

let opened: PartPage
let page: Page
beforeAll(async () => {
  opened = await openPart('account/desktop-auth.tsx', { html: '<div id="host"></div>' })
  page = opened.page
})
afterAll(() => expect(opened.errors).toEqual([]))
beforeEach(() => page.evaluate(() => localStorage.clear()))

/**
 * The answer to a registration that leads on to the code step.
 */
const verification = { verification: { token: 'T', email: 'choir@example.org' } }

/**
 * The props travel into the page as plain data, so they can replace the texts and flags below but
 * not `submit`, which has to be written inside the page.
 */
async function mount(answers: unknown[] = [], props: Partial<DesktopAuthProps> = {}): Promise<void> {
  await page.evaluate(
    ({ answers, props }) => {
      const host = document.querySelector<HTMLElement & { unmount?(): void }>('#host')!
      // The function is kept on the host element, so it is still at hand in the page for the next
      // mount.
      host.unmount?.()
      const asked: typeof service.asked = []
      Object.assign(window, { service: { asked, answers } })
      host.unmount = part.mountDesktopAuth(host, {
        consoleLanguage: 'zh-CN',
        hasConsoleLanguage: false,
        expired: false,
        async submit(mode, values) {
          asked.push([mode, values])
          // Answers are used up in order. Once the queue is empty the answer is `undefined`, which
          // the screens take as plain success.
          const answer = answers.shift()
          if (answer === 'wait') return new Promise(() => {})
          if (typeof answer === 'string') {
            throw new Error(`Error invoking remote method 'subscription:control': Error: ${answer}`)
          }
          return answer
        },
        ...props,
      })
    },
    { answers, props },
  )
  await page.waitForSelector('#customer-auth-title')
}

const asked = () => page.evaluate(() => service.asked)
const field = (id: string) => page.locator(`#${id}`)
/**
 * The box for general errors is recognized by its class, having no id; the fields are recognized
 * by their id.
 */
const focused = () => page.evaluate(() => document.activeElement?.id || document.activeElement?.className)
/**
 * Exact, because one name can be part of another: '登录' is also contained in '返回登录'.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const title = () => page.textContent('#customer-auth-title')
const errorBox = () => page.locator('.auth-error')
const fieldErrors = () => page.locator('.ant-form-item-explain-error').allInnerTexts()
async function chooseLanguage(name: string): Promise<void> {
  await page.getByRole('combobox').click()
  await page.locator('.ant-select-item-option', { hasText: name }).click()
}

/**
 * The first answer is spent on the registration; those passed in are for the requests of the code
 * step.
 */
async function openCodeStep(...answers: unknown[]): Promise<void> {
  await mount([verification, ...answers])
  await press('注册新账号')
  // The spaces are there on purpose: the way back must show the name just as it was typed.
  await field('username').fill(' Choir ')
  await field('email').fill('choir@example.org')
  await field('password').fill('Sunday-morning')
  await press('发送验证码')
  await page.waitForSelector('#auth-recipient')
}

test('a sign-in sends what was entered, and remembers the name only when asked to', async () => {
  await mount()
  await expect.poll(focused).toBe('identifier')
  await field('identifier').fill(' media ')
  // Two spaces are a password like any other, and are sent without being trimmed.
  await field('password').fill('  ')
  await page.getByRole('checkbox').check()
  await page.keyboard.press('Enter')
  await expect.poll(asked).toEqual([['login', { identifier: ' media ', password: '  ' }]])

  // The storage was not emptied, so the remembered name is filled in, now without its spaces, and
  // the focus goes on to the password.
  await mount(['用户名、邮箱或密码有误。', undefined])
  await expect.poll(focused).toBe('password')
  expect(await field('identifier').inputValue()).toBe('media')
  await page.keyboard.type('wrong')
  await page.getByRole('checkbox').uncheck()
  await press('登录')
  await expect.poll(() => errorBox().innerText()).toBe('用户名、邮箱或密码有误。')
  // The box is no longer ticked, but the sign-in was refused, so the name is still kept. Only the
  // successful one below forgets it.
  expect(await page.evaluate(() => localStorage.getItem('languang-account-email'))).toBe('media')
  // The wrong one is chosen, so that typing replaces it.
  await expect.poll(focused).toBe('password')
  await page.keyboard.type('right')
  expect(await errorBox().count()).toBe(0)
  await press('登录')
  await expect.poll(async () => (await asked()).at(-1)).toEqual(['login', { identifier: 'media', password: 'right' }])
  await expect.poll(() => page.evaluate(() => localStorage.getItem('languang-account-email'))).toBeNull()
})

test('while a request runs nothing else can be sent or opened, but the language can be changed', async () => {
  // This answer never comes, so the screens stay in the middle of the request until the next
  // mount.
  await mount(['wait'])
  await field('identifier').fill('media')
  await field('password').fill('secret')
  await press('登录')
  await expect.poll(() => page.locator('button[type="submit"]').innerText()).toBe('正在登录…')
  expect(await field('identifier').isDisabled()).toBe(true)
  expect(await page.getByRole('button', { name: '注册新账号' }).isDisabled()).toBe(true)
  expect(await page.getByRole('button', { name: '忘记密码' }).isDisabled()).toBe(true)
  // Playwright clicks only what is enabled, so the button itself is not disabled; the single
  // request counted below shows that the click sent nothing.
  await page.locator('button[type="submit"]').click()
  await chooseLanguage('英语')
  await expect.poll(() => page.locator('button[type="submit"]').innerText()).toBe('Signing in…')
  expect(await asked()).toHaveLength(1)
})

test.each([
  ['该用户名已被使用。', 'username'],
  ['该邮箱已注册。', 'email'],
  ['邮箱验证暂不可用，请稍后再试。', undefined],
])('a registration refused with %s says so at its place', async (message, name) => {
  await mount([message])
  await press('注册新账号')
  await field('username').fill('choir')
  await field('email').fill(' choir@example.org ')
  await field('password').fill('Sunday-morning')
  await press('发送验证码')
  // With a field name the message stands at that field and the field gets the focus; without one
  // it goes to the general box, which is focused itself.
  if (name) {
    await expect.poll(fieldErrors).toEqual([message])
    await expect.poll(focused).toBe(name)
  } else {
    await expect.poll(() => errorBox().innerText()).toBe(message)
    await expect.poll(focused).toBe('auth-error')
  }
  await chooseLanguage('韩语')
  // A field's own rules have nothing against it; a general message speaks the new language.
  if (name) await expect.poll(fieldErrors).toEqual([])
  else
    await expect
      .poll(() => errorBox().innerText())
      .toBe('지금은 이메일 인증을 사용할 수 없습니다. 잠시 후 다시 시도하세요.')
})

test('the fields of a registration say what they need, in the chosen language', async () => {
  await mount()
  await press('注册新账号')
  await press('发送验证码')
  await expect.poll(fieldErrors).toEqual(['请输入用户名。', '请输入邮箱。', '请输入密码。'])
  await expect.poll(focused).toBe('username')
  // A faulty field is looked at again with every key.
  await field('username').fill('a.b')
  await field('email').fill('choir')
  // Seven characters, one short of the eight that are asked for. The name before it is long enough
  // but contains a dot.
  await field('password').fill('sunday-')
  await expect
    .poll(fieldErrors)
    .toEqual([
      '2–32 个字符，可使用字母、汉字、数字、下划线和短横线。',
      '请输入有效的邮箱地址。',
      '密码至少需要 8 个字符。',
    ])
  // Messages that are already on the page change their language along with the rest.
  await chooseLanguage('英语')
  await expect.poll(async () => (await fieldErrors()).at(-1)).toBe('The password needs at least 8 characters.')
  await field('password').fill('sunday-morning')
  // The password is long enough now; the faults of the name and the address remain.
  await expect.poll(fieldErrors).toHaveLength(2)
  expect(await asked()).toEqual([])
})

test('the code step takes digits alone, and leads back to the registration as it was', async () => {
  await openCodeStep('验证码不正确，请重试。', undefined)
  expect(await title()).toBe('验证邮箱')
  expect(await page.innerText('#auth-recipient strong')).toBe('choir@example.org')
  await expect.poll(focused).toBe('code')
  // A full-width 1, a space and one digit too many: the full-width digit becomes a plain one, the
  // space goes, and of 1234567 the first six are kept.
  await page.keyboard.type('１2 ３4567')
  expect(await field('code').inputValue()).toBe('123456')
  await page.keyboard.press('Enter')
  await expect.poll(fieldErrors).toEqual(['验证码不正确，请重试。'])
  // The same code may be sent again after a refusal, hence two equal requests. `slice(1)` leaves
  // out the registration itself.
  await press('验证并注册')
  await expect
    .poll(async () => (await asked()).slice(1))
    .toEqual([
      ['register', { token: 'T', code: '123456', language: 'zh-CN' }],
      ['register', { token: 'T', code: '123456', language: 'zh-CN' }],
    ])
  await press('返回修改信息')
  await expect.poll(focused).toBe('email')
  expect(await field('username').inputValue()).toBe(' Choir ')
  expect(await field('password').inputValue()).toBe('Sunday-morning')
  expect(await title()).toBe('注册账号')
})

test('a code can be asked for again after a minute; too many tries wait for the new one', async () => {
  // Installed before the code step is reached, so that its countdown runs on the controlled clock
  // from the beginning.
  await page.clock.install()
  try {
    await openCodeStep('验证码尝试次数过多，请重新发送。', '请等待 60 秒后再发送验证码。', undefined)
    const resend = page.locator('.auth-row button').first()
    const send = page.locator('button[type="submit"]')
    // The installed clock goes on running by itself, so a second may already have passed.
    expect(await resend.innerText()).toMatch(/^(60|59) 秒后可重发$/)
    expect(await resend.isDisabled()).toBe(true)
    await field('code').fill('000000')
    await send.click()
    await expect.poll(() => errorBox().innerText()).toBe('验证码尝试次数过多，请重新发送。')
    // After too many tries even a complete code cannot be sent; only a new code opens the button
    // again.
    expect(await send.isDisabled()).toBe(true)

    // Carries the countdown of 60 seconds past its end without waiting for it.
    await page.clock.runFor(61_000)
    await expect.poll(() => resend.innerText()).toBe('重新发送验证码')
    await resend.click()
    await expect.poll(() => errorBox().innerText()).toBe('请等待 60 秒后再发送验证码。')
    // The service refused to send another code, and the countdown starts over all the same.
    await expect.poll(() => resend.innerText()).toContain('秒后可重发')
    await page.clock.runFor(61_000)
    await resend.click()
    await expect.poll(() => page.innerText('[role="status"]')).toBe('新验证码已发送，请使用最新的一封邮件。')
    // The digits typed belonged to the old code, so the field is emptied for the new one.
    expect(await field('code').inputValue()).toBe('')
    await expect.poll(focused).toBe('code')
    await expect.poll(() => send.isEnabled()).toBe(true)
    // A new code is asked for with the same token, with `resend` in the place of the code.
    expect((await asked()).at(-1)).toEqual(['register', { token: 'T', resend: true, language: 'zh-CN' }])
  } finally {
    // The page is shared, so a clock left under control would reach into the tests that follow.
    await page.clock.resume()
  }
})

test('an expired request leaves only the way back to the registration', async () => {
  await openCodeStep('验证请求已失效，请重新注册。')
  await field('code').fill('000000')
  await press('验证并注册')
  await expect.poll(() => errorBox().innerText()).toBe('验证请求已失效，请重新注册。')
  // A complete new code and Enter still send nothing, as the two requests counted below are the
  // registration and the first code.
  await field('code').fill('111111')
  await page.keyboard.press('Enter')
  const buttons = await page.locator('.auth-panel button:enabled').allInnerTexts()
  expect(buttons).toEqual(['返回修改信息'])
  expect(await asked()).toHaveLength(2)
})

test('an address goes along from form to form, a name does not', async () => {
  await mount([undefined])
  await field('identifier').fill('media')
  await press('忘记密码')
  // `media` is no address, so the field for one starts empty, while the sign-in form keeps the
  // name.
  expect(await field('email').inputValue()).toBe('')
  await press('返回登录')
  expect(await field('identifier').inputValue()).toBe('media')
  // With spaces around it this is still recognized as an address, and it is carried over without
  // them.
  await field('identifier').fill(' media@example.org ')
  await press('忘记密码')
  expect(await field('email').inputValue()).toBe('media@example.org')
  await press('发送重置邮件')
  await expect.poll(title).toBe('请查收重置邮件')
  // Enter alone leads from the confirmation back to the sign-in, without another request.
  await page.keyboard.press('Enter')
  await expect.poll(title).toBe('登录岚光投影')
  expect(await field('identifier').inputValue()).toBe('media@example.org')
  expect(await asked()).toEqual([['forgot', { email: 'media@example.org' }]])
})

// The second row has both an expiry and a notice of its own, and the notice is the one shown.
test.each([
  { props: { expired: true }, notice: '登录已过期，请重新登录。', english: 'Your sign-in has expired. Sign in again.' },
  {
    props: { expired: true, notice: '无法连接账号服务，请检查网络后重试。' },
    notice: '无法连接账号服务，请检查网络后重试。',
    english: 'Unable to reach the account service. Check your connection and try again.',
  },
  {
    // The menu has translated it into the console's language.
    props: { notice: '密碼已修改，請使用新密碼登入。' },
    notice: '密码已修改，请使用新密码登录。',
    english: 'Your password has been changed. Sign in with the new one.',
  },
])('the notice $notice follows the language picker', async ({ props, notice, english }) => {
  await mount([], props)
  const alert = page.locator('.ant-alert-warning')
  // In the last row the notice comes in traditional characters and appears in simplified ones,
  // since the screens were mounted with `zh-CN`.
  expect(await alert.innerText()).toBe(notice)
  await chooseLanguage('英语')
  await expect.poll(() => alert.innerText()).toBe(english)
  // The choice counts again only where the console has none.
  await mount([], props)
  expect(await title()).toBe('Sign in to Velarion')
  await mount([], { ...props, hasConsoleLanguage: true })
  // The English chosen before is still stored, but it gives way to a language that was set in the
  // console.
  expect(await title()).toBe('登录岚光投影')
})
