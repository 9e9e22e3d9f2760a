/*
 * Plays the console's account menu and dialog in a browser page against a scripted host. A test
 * lays down answers by operation name; the bridge records every call, then returns the answer,
 * throws it if it is a text, or holds it until the test releases it. Most tests start through
 * `open`, which waits until the account has been read once, and then swap answers between their
 * steps. Because the menu and the dialog read the account again when they open, the answer has to
 * be in place before the click that opens them.
 */
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import type { AccountState } from '../common/account-records.ts'
import { openPart, type PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { consoleMarkup, openConsole } from '../testing/console-page.ts'
import { pageStyles } from '../testing/page-styles.ts'
import type * as accountUI from './account-ui.ts'

declare const part: typeof consoleEntry
/** The host as the test makes it: what each operation answers. A text is a failure, `wait` an answer that is held. */
declare const host: {
  /**
   * In the order of the calls. An operation called without arguments is recorded with `undefined`
   * as its values.
   */
  asked: [name: string, values?: unknown][]
  answers: Record<string, unknown>
  /**
   * Does nothing until a call has been held. Each held call puts its own function here, so only
   * the newest one can still be answered.
   */
  release(answer: unknown): void
  changed(): void
  expire(): void
}

const signedOut: AccountState = { account: null, offline: false }
const media: AccountState = {
  account: { accountId: 1, role: 'owner', email: 'media@example.org', organization: '恩典堂' },
  offline: false,
}
/**
 * No account is known, but `offline` alone counts as signed in, so the menu offers the profile and
 * the sign-out.
 */
const offline: AccountState = { account: null, offline: true }

/** Bridge objects that answer as given. */
const hostScript = (answers: Record<string, unknown>) => `
  window.host = { asked: [], answers: ${JSON.stringify(answers)}, changed() {}, expire() {}, release() {} }
  const carryOut = async (name, values) => {
    host.asked.push([name, values])
    let given = host.answers[name]
    if (given === 'wait') given = await new Promise(resolve => { host.release = resolve })
    if (typeof given !== 'string') return given
    throw new Error("Error invoking remote method 'subscription:control': Error: " + given)
  }
  window.subscriptionControl = {
    onAccountChange(callback) { host.changed = callback },
    onExpired(callback) { host.expire = callback },
    ...Object.fromEntries(['account', 'login', 'register', 'forgotPassword', 'logout', 'changePassword']
      .map(name => [name, values => carryOut(name, values)])),
  }`

/**
 * Has to be called while a test runs, since it hooks into that test's end. An error that the page
 * reported fails the test even if all its own expectations held.
 */
function closeAfterTest(opened: PartPage): Page {
  onTestFinished(async () => {
    expect(opened.errors).toEqual([])
    await opened.close()
  })
  return opened.page
}

/** The console's page with the account alone at work in it, once it has been read. */
async function open(account: unknown, answers: Record<string, unknown> = {}): Promise<Page> {
  const page = closeAfterTest(
    await openPart('account/account-ui.ts', {
      html: consoleMarkup(),
      css: pageStyles,
      init: hostScript({ account, ...answers }),
    }),
  )
  // `ready` settles only after the first `account` answer, so an `account` of `wait` would block
  // here for good. The test of the start itself therefore goes through `openConsole`.
  await page.evaluate(() => (Reflect.get(window, 'part') as typeof accountUI).setupAccountUI().ready)
  return page
}

/**
 * Merges by name: operations that are not mentioned keep their answer. The bridge looks the answer
 * up when it is called, so a call that is already held is not affected.
 */
const answerWith = (page: Page, answers: Record<string, unknown>) =>
  page.evaluate(answers => void Object.assign(host.answers, answers), answers)
/**
 * The arguments of each call of one operation. Their number counts the calls, the reading at the
 * start included.
 */
const asked = (page: Page, name: string) =>
  page.evaluate(name => host.asked.filter(([asked]) => asked === name).map(([, values]) => values), name)
const focused = (page: Page) => page.evaluate(() => document.activeElement?.id)
const menu = (page: Page) => page.innerText('#account-menu')

test('the console starts without the account, and keeps the mode that was chosen meanwhile', async () => {
  const page = closeAfterTest(await openConsole({ init: hostScript({ account: 'wait' }) }))
  await page.click('#mode-media')
  expect(await page.isVisible('.account-start')).toBe(true)
  await page.evaluate(state => host.release(state), media)
  // The note is removed after the model was set, so once it is gone the account has been taken
  // over.
  await page.waitForSelector('.account-start', { state: 'detached' })
  expect(await page.evaluate(() => part.consoleState.mode)).toBe('media')
  await page.click('#subscription-open')
  // Opening the menu has asked the host again, and `wait` holds that answer too. What stands here
  // is what the model already had.
  expect(await menu(page)).toMatch(/恩典堂\s+media@example.org\s+账号信息\s+退出账号/)
})

test('a start without the secure storage is told by the sign-in, which closes with Escape', async () => {
  const message = '系统安全存储不可用，请解锁系统钥匙串后重试。'
  // As a text this makes the reading at the start fail. The dialog keeps the message as its
  // notice, and the account stays signed out.
  const page = await open(message)
  await page.focus('#subscription-open')
  // ArrowUp opens the menu at its last visible command. Signed out that is the sign-in, because
  // the profile and the sign-out are hidden.
  await page.keyboard.press('ArrowUp')
  await expect.poll(() => focused(page)).toBe('my-account-sign-in')
  expect(await menu(page)).toMatch(/我的账号\s+登录或注册/)
  await page.keyboard.press('Enter')
  await expect.poll(() => page.innerText('#account-message')).toBe(message)
  // The dialog's own reading has failed as well. With this answer the next one succeeds, and the
  // sign-in screens still carry the notice from the start.
  await answerWith(page, { account: signedOut })
  await page.click('#account-reread')
  await page.waitForSelector('#customer-auth-title')
  expect(await page.innerText('.ant-alert')).toBe(message)
  expect(await page.isHidden('#account-content')).toBe(true)
  expect(await page.getAttribute('#account-dialog', 'aria-labelledby')).toBe('customer-auth-title')

  // The list of languages closes alone.
  await page.getByRole('combobox').click()
  await page.waitForSelector('.ant-select-dropdown')
  await page.keyboard.press('Escape')
  await page.waitForSelector('[role="combobox"][aria-expanded="false"]')
  expect(await page.isVisible('#customer-auth-title')).toBe(true)
  await page.keyboard.press('Escape')
  // The dialog was opened from the menu, so closing it returns the focus to the menu's entry.
  await expect.poll(() => focused(page)).toBe('subscription-open')
  await expect.poll(() => page.locator('#customer-auth-title').count()).toBe(0)
})

test('a sign-in closes the dialog, and a code that is asked for keeps it open', async () => {
  // An answer with `verification` is handed back to the sign-in screens instead of being taken as
  // an account, so the dialog stays.
  const verification = { token: 'T', email: 'choir@example.org' }
  const page = await open(signedOut, { login: media, register: { verification } })
  await page.click('#subscription-open')
  await page.click('#my-account-sign-in')
  await page.getByRole('button', { name: '注册新账号' }).click()
  await page.fill('#username', 'choir')
  await page.fill('#email', 'choir@example.org')
  await page.fill('#password', 'Sunday-morning')
  await page.keyboard.press('Enter')
  await page.waitForSelector('#auth-recipient')
  await page.getByRole('button', { name: '返回修改信息' }).click()
  await page.getByRole('button', { name: '去登录' }).click()
  await page.locator('#account-sign-in #password').fill('Sunday-morning')
  await page.keyboard.press('Enter')
  await page.waitForSelector('#account-dialog', { state: 'hidden' })
  expect(await focused(page)).toBe('subscription-open')
  // Opening the menu reads the account again. If the host still answered `signedOut`, that would
  // replace the account the sign-in has just brought.
  await answerWith(page, { account: media })
  await page.click('#subscription-open')
  expect(await menu(page)).toContain('恩典堂')
})

test('offline the account can be left, and it is back as soon as the window or the network is', async () => {
  const page = await open(offline)
  await page.click('#subscription-open')
  expect(await menu(page)).toMatch(/我的账号\s+离线\s+账号信息\s+退出账号/)
  await page.click('#my-account-profile')
  await page.waitForSelector('text=暂时无法查看账号')
  // Now the account is known but still offline: the profile is shown, with the password button
  // disabled.
  await answerWith(page, { account: { ...media, offline: true } })
  await page.click('#account-reconnect')
  await page.waitForSelector('#account-organization')
  await page.click('#account-password summary')
  expect(await page.isDisabled('#account-password-update')).toBe(true)
  await page.fill('[name="currentPassword"]', 'half')
  await answerWith(page, { account: media })
  // The window's `online` event makes the console read the account again, which it does only while
  // the state is offline and no operation runs.
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await expect.poll(() => page.isDisabled('#account-password-update')).toBe(false)
  // What was being written stays.
  expect(await page.inputValue('[name="currentPassword"]')).toBe('half')
  expect(await page.isHidden('#account-retry')).toBe(true)
})

test('an answer that the menu asked for counts only while nothing newer has happened', async () => {
  const page = await open(media)
  // The answer must be held before the click, since the menu asks as soon as it opens.
  const ask = async () => {
    await answerWith(page, { account: 'wait' })
    await page.click('#subscription-open')
  }
  await ask()
  await page.keyboard.press('Escape')
  // The menu is closed by now, so this answer is dropped although no newer reading has begun.
  await page.evaluate(state => host.release(state), signedOut)
  await ask()
  expect(await menu(page)).toContain('恩典堂')
  await page.evaluate(state => {
    // The change must come first: it makes the held reading an old one, and the answer released
    // right after it no longer counts.
    host.changed()
    host.release(state)
  }, signedOut)
  await page.keyboard.press('Escape')
  await answerWith(page, { account: signedOut })
  await page.focus('#subscription-open')
  // The menu opens with the focus on the profile, the first command of a signed-in account. The
  // answer `signedOut` then hides that command under the focus.
  await page.keyboard.press('ArrowDown')
  // The command that had the focus is gone.
  await expect.poll(() => menu(page)).toContain('登录或注册')
  expect(await focused(page)).toBe('my-account-sign-in')
})

test('a sign-out from the menu that fails says so, since nobody may believe in it', async () => {
  const page = await open(media, { logout: '账号操作失败，请稍后重试。' })
  await page.click('#subscription-open')
  await page.click('#my-account-logout')
  // Nobody opened the dialog: the failure did, as it was closed and there was no other place for
  // the message.
  await page.waitForSelector('#account-organization')
  expect(await page.innerText('#account-message')).toBe('账号操作失败，请稍后重试。')
  await page.click('#account-close')
  await answerWith(page, { logout: signedOut })
  await page.click('#subscription-open')
  await page.click('#my-account-logout')
  await expect.poll(() => page.textContent('#my-account-name')).toBe('我的账号')
  expect(await page.isHidden('#account-dialog')).toBe(true)
  // The dialog is closed, yet its fields are emptied too, so the address is nowhere in the page.
  expect(await page.textContent('body')).not.toContain('media@example.org')
  expect(await focused(page)).toBe('subscription-open')
})

test('a new password is sent once it was entered twice alike, and leads to the sign-in', async () => {
  const page = await open(media, { changePassword: '当前密码有误。' })
  await page.click('#subscription-open')
  await page.click('#my-account-profile')
  await page.click('#account-password summary')
  // Each call ends with a click on the update button and is thus one attempt.
  const fill = async (current: string, password: string, confirmation: string) => {
    await page.fill('[name="currentPassword"]', current)
    await page.fill('[name="password"]', password)
    await page.fill('[name="confirmation"]', confirmation)
    await page.click('#account-password-update')
  }
  // This pair is alike but has 11 characters, and must not be sent either. The next pair has 14
  // and 15 characters and fails the comparison.
  await fill('old', 'Sunday-even', 'Sunday-even')
  await fill('old', 'Sunday-evening', 'Sunday-evenings')
  const mark = () =>
    page.locator('[name="confirmation"]').evaluate(field => (field as HTMLInputElement).validationMessage)
  expect(await mark()).toBe('两次输入的新密码不一致。')
  expect(await asked(page, 'changePassword')).toEqual([])
  await fill('old', 'Sunday-evening', 'Sunday-evening')
  await expect.poll(() => page.innerText('#account-message')).toBe('当前密码有误。')
  expect(await focused(page)).toBe('account-password-update')

  await answerWith(page, { changePassword: signedOut })
  // The failed attempt has left the section open and the fields filled, so a second click sends
  // the same values. That is why two equal requests are expected below.
  await page.click('#account-password-update')
  await page.waitForSelector('#customer-auth-title')
  expect(await page.innerText('.ant-alert')).toBe('密码已修改，请使用新密码登录。')
  const values = { currentPassword: 'old', password: 'Sunday-evening' }
  expect(await asked(page, 'changePassword')).toEqual([values, values])
  // Closing the section resets the form, so no password waits in it for the next opening.
  expect(await page.inputValue('[name="currentPassword"]')).toBe('')
})

test('a sign-in that expires while the account is open leads to a new one', async () => {
  const page = await open(media, { changePassword: 'wait' })
  await page.click('#subscription-open')
  // The menu has heard that all is well.
  await expect.poll(() => asked(page, 'account')).toHaveLength(2)
  // Not before the menu has asked: an answer of `media` arriving after the expiry would sign the
  // account in again.
  await page.evaluate(() => host.expire())
  await expect.poll(() => menu(page)).toMatch(/我的账号\s+登录或注册/)
  await page.keyboard.press('Escape')

  // The host still answers `media`, so this opening brings the account back and the profile can be
  // chosen.
  await page.click('#subscription-open')
  await page.click('#my-account-profile')
  await page.click('#account-password summary')
  for (const name of ['currentPassword', 'password', 'confirmation'])
    await page.fill(`[name="${name}"]`, 'Sunday-evening')
  await page.keyboard.press('Enter')
  await expect.poll(() => asked(page, 'changePassword')).toHaveLength(1)
  // The expiry arrives while the change is still under way, and only then does the change fail.
  // The sign-in screens must come up all the same.
  await page.evaluate(() => {
    host.expire()
    host.release('请先登录账号。')
  })
  await page.waitForSelector('#customer-auth-title')
  expect(await page.innerText('.ant-alert')).toBe('登录已过期，请重新登录。')
})

test('an expired sign-in is told when the dialog opens, though the host says it only once', async () => {
  const page = await open({ ...signedOut, expired: true })
  // From now on the host no longer mentions the expiry. The model keeps it as long as nobody is
  // signed in.
  await answerWith(page, { account: signedOut })
  await page.click('#subscription-open')
  await page.click('#my-account-sign-in')
  await expect.poll(() => page.innerText('.ant-alert')).toBe('登录已过期，请重新登录。')
})
