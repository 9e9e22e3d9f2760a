// The whole road of an account: registered with a code from an e-mail, and there again after a restart.
import { afterAll, beforeAll, expect, test } from 'vitest'
import { media } from '../testing/account-client.ts'
import { type AccountService, startAccountService } from '../testing/account-service.ts'
import { type Program, startProgram } from '../testing/program.ts'

let service: AccountService
let program: Program

beforeAll(async () => {
  service = await startAccountService()
  program = await startProgram({ env: { HANXING_SERVICE_ORIGIN: service.origin } })
  await program.console()
})
afterAll(async () => {
  await program.close()
  await service.close()
})

test('a sign-in that the service no longer knows is gone from the menu before anybody opens it', async () => {
  const page = await program.console()
  await page.evaluate(values => window.subscriptionControl.login(values), media)
  await page.click('#subscription-open')
  await expect.poll(() => page.textContent('#my-account-email')).toBe('media@example.org')
  await page.keyboard.press('Escape')
  service.expire()
  // The page of tickets asks for news.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')))
  await expect.poll(() => page.textContent('#my-account-email')).toBe('')
}, 60_000)

test('an account is registered, outlives a restart without its service, and signs out without it', async () => {
  const first = await program.console()
  await first.click('#subscription-open')
  await first.click('#my-account-sign-in')
  await first.getByRole('button', { name: '注册新账号' }).click()
  await first.fill('#username', 'choir')
  await first.fill('#email', 'choir@example.org')
  await first.fill('#account-sign-in #password', 'Sunday-morning')
  await first.keyboard.press('Enter')
  await first.waitForSelector('#auth-recipient')
  await first.fill('#code', service.mails[0]?.code ?? '')
  await first.keyboard.press('Enter')
  await first.waitForSelector('#account-dialog', { state: 'hidden' })

  service.misbehave('GET me', 'lose-answer')
  await program.restart()
  const page = await program.console()
  await page.waitForSelector('#workbench-toggle:enabled')
  await page.waitForSelector('.account-start', { state: 'detached' })
  expect(await page.textContent('#my-account-name')).toBe('我的账号')
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await expect.poll(() => page.textContent('#my-account-email')).toBe('choir@example.org')

  await service.close()
  await page.click('#subscription-open')
  await page.waitForSelector('#my-account-offline:not([hidden])')
  expect(await page.innerText('#my-account-email')).toBe('choir@example.org')
  await page.click('#my-account-logout')
  await expect.poll(() => page.textContent('#my-account-email')).toBe('')
  await page.click('#subscription-open')
  expect(await page.innerText('#account-menu')).toMatch(/我的账号\s+登录或注册/)
}, 60_000)
