// What the whole program does with its account service.
import { copyFileSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { media } from '../testing/account-client.ts'
import { type AccountService, startAccountService } from '../testing/account-service.ts'
import { type Program, startProgram } from '../testing/program.ts'

const picture = resolve(import.meta.dirname, '../assets/backgrounds/coast.jpg')
const film = resolve(import.meta.dirname, '../testing/media/film.mp4')

let service: AccountService
let program: Program
let page: Page

// The service comes first because its origin goes into the program's environment. All four tests
// share this one service, program and page, so each starts from what the one before has left.
beforeAll(async () => {
  service = await startAccountService()
  program = await startProgram({ env: { HANXING_SERVICE_ORIGIN: service.origin } })
  page = await program.console()
})
// The last test has closed the service itself by then, so its close() is called a second time
// here.
afterAll(async () => {
  await program.close()
  await service.close()
})

/**
 * Signs in through the page's own control instead of the form; `media` is passed as an argument
 * because the function runs in the page and can't see this module.
 */
const signIn = () => page.evaluate(values => window.subscriptionControl.login(values), media)

test('a picture goes out with a ticket, shows in it, and can be saved again', async () => {
  await signIn()
  await page.click('#support-open')
  await page.locator('#support-detail').getByRole('button', { name: '新建反馈' }).click()
  await page.getByRole('textbox', { name: '标题', exact: true }).fill('第二块屏幕没有画面')
  // Waiting starts before the click, or the chooser could open unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '插入图片' }).click()
  await (await chooser).setFiles(picture)
  // `naturalWidth` stays 0 until the picture has loaded, so an `img` element with a broken source
  // doesn't pass.
  await page.waitForFunction(() => document.querySelector<HTMLImageElement>('.support-field img')?.naturalWidth)
  await page.getByRole('button', { name: '提交反馈' }).click()
  await page.waitForFunction(() => document.querySelector<HTMLImageElement>('.support-message img')?.naturalWidth)

  const saved = join(program.data, 'saved.jpg')
  // The path has to be handed over before the click that asks for it.
  await program.answer(saved)
  const download = page.getByRole('button', { name: '下载附件 coast.jpg' })
  await download.click()
  // The file is read only after the button is enabled again, and must then equal the original byte
  // for byte.
  await expect.poll(() => download.isEnabled()).toBe(true)
  expect(readFileSync(saved).equals(readFileSync(picture))).toBe(true)
  await page.click('#support-back')
}, 60_000)

test('a film that went up to the cloud plays a part in the media library', async () => {
  // The copy gets a name of its own, by which the test finds it in the cloud list and, without its
  // ending, among the media items.
  const path = join(program.data, '会前风景.mp4')
  copyFileSync(film, path)
  await signIn()
  await page.click('#cloud-file-library-open')
  await program.answer([path])
  await page.click('#file-library-upload')
  await expect.poll(() => page.innerText('#file-library-status')).toBe('已上传 1 个文件。')
  await page.keyboard.press('Escape')

  await page.click('#mode-media')
  await page.click('#media-video')
  await page.click('.cloud-library-import:visible')
  await page.getByRole('option', { name: '会前风景.mp4' }).dblclick()
  await page.waitForSelector('#cloud-file-library', { state: 'hidden' })
  await expect.poll(() => page.innerText('#media-items')).toContain('会前风景')
}, 60_000)

test('a sign-in that the service no longer knows is gone from the menu before anybody opens it', async () => {
  await signIn()
  await page.click('#subscription-open')
  // The address must have been there first: otherwise the empty text at the end would prove
  // nothing.
  await expect.poll(() => page.textContent('#my-account-email')).toBe('media@example.org')
  await page.keyboard.press('Escape')
  // This changes the service alone; the page learns of it with its next request.
  service.expire()
  // The page of tickets asks for news.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')))
  await expect.poll(() => page.textContent('#my-account-email')).toBe('')
}, 60_000)

test('an account is registered, outlives a restart without its service, and signs out without it', async () => {
  await page.click('#subscription-open')
  await page.click('#my-account-sign-in')
  await page.getByRole('button', { name: '注册新账号' }).click()
  await page.fill('#username', 'choir')
  await page.fill('#email', 'choir@example.org')
  await page.fill('#account-sign-in #password', 'Sunday-morning')
  await page.keyboard.press('Enter')
  await page.waitForSelector('#auth-recipient')
  // Without a mail the code stays empty, and the wait for the closed dialog fails.
  await page.fill('#code', service.mails[0]?.code ?? '')
  await page.keyboard.press('Enter')
  await page.waitForSelector('#account-dialog', { state: 'hidden' })

  // Set before the restart, so that the program starts without an answer about its account. The
  // console must be usable all the same, under the general name, and the `online` event then
  // brings the address without a new sign-in.
  service.misbehave('GET me', 'lose-answer')
  await program.restart()
  // The restart ends the old page; the shared variable has to point to the new one.
  page = await program.console()
  await page.waitForSelector('#workbench-toggle:enabled')
  await page.waitForSelector('.account-start', { state: 'detached' })
  expect(await page.textContent('#my-account-name')).toBe('我的账号')
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await expect.poll(() => page.textContent('#my-account-email')).toBe('choir@example.org')

  // From here on nothing answers: the menu still shows the address with the offline note, and
  // signing out must clear it locally.
  await service.close()
  await page.click('#subscription-open')
  await page.waitForSelector('#my-account-offline:not([hidden])')
  expect(await page.innerText('#my-account-email')).toBe('choir@example.org')
  await page.click('#my-account-logout')
  await expect.poll(() => page.textContent('#my-account-email')).toBe('')
  await page.click('#subscription-open')
  expect(await page.innerText('#account-menu')).toMatch(/我的账号\s+登录或注册/)
}, 60_000)
