// The way of a picture through the whole program: to the support team with a ticket, and back to this computer.
import { readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { media } from '../../testing/account-client.ts'
import { startAccountService } from '../../testing/account-service.ts'
import { startProgram } from '../../testing/program.ts'

const picture = resolve(import.meta.dirname, '../../assets/backgrounds/coast.jpg')

test('a picture goes out with a ticket, shows in it, and can be saved again', async () => {
  const service = await startAccountService()
  const program = await startProgram({ env: { HANXING_SERVICE_ORIGIN: service.origin } })
  // Registered before the first step on the page, so that both are closed even when a later step
  // fails. The program goes first, while its service is still there.
  onTestFinished(async () => {
    await program.close()
    await service.close()
  })
  const page = await program.console()
  await page.evaluate(values => window.subscriptionControl.login(values), media)
  await page.click('#support-open')
  await page.locator('#support-detail').getByRole('button', { name: '新建反馈' }).click()
  await page.getByRole('textbox', { name: '标题', exact: true }).fill('第二块屏幕没有画面')
  // The wait starts before the click that causes it: begun afterwards, it could miss the chooser,
  // and awaited here it would never end.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '插入图片' }).click()
  await (await chooser).setFiles(picture)
  await page.waitForFunction(() => document.querySelector<HTMLImageElement>('.support-field img')?.naturalWidth)
  await page.getByRole('button', { name: '提交反馈' }).click()
  // `naturalWidth` stays 0 until a picture has really loaded, so an `img` that is merely in the
  // message doesn't end the wait.
  await page.waitForFunction(() => document.querySelector<HTMLImageElement>('.support-message img')?.naturalWidth)

  const saved = join(program.data, 'saved.jpg')
  await program.answer(saved)
  const download = page.getByRole('button', { name: '下载附件 coast.jpg' })
  await download.click()
  await expect.poll(() => download.isEnabled()).toBe(true)
  // Compares bytes: a picture encoded anew on its way would fail here even if it looked the same.
  expect(readFileSync(saved).equals(readFileSync(picture))).toBe(true)
}, 60_000)
