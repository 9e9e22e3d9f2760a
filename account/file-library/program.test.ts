// The way of a film through the whole program: up to the cloud, and from there into the media library.
import { copyFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { media } from '../../testing/account-client.ts'
import { startAccountService } from '../../testing/account-service.ts'
import { startProgram } from '../../testing/program.ts'

const film = resolve(import.meta.dirname, '../../testing/media/film.mp4')

test('a film that went up to the cloud plays a part in the media library', async () => {
  const service = await startAccountService()
  const program = await startProgram({ env: { HANXING_SERVICE_ORIGIN: service.origin } })
  onTestFinished(async () => {
    // The program closes before the service that it talks to.
    await program.close()
    await service.close()
  })
  // The row is later found by this name with its ending; the media library is searched for the
  // name without it.
  const path = join(program.data, '会前风景.mp4')
  const page = await program.console()
  copyFileSync(film, path)
  await page.evaluate(values => window.subscriptionControl.login(values), media)
  await page.click('#cloud-file-library-open')
  // Handed over before the click, because the page itself passes no path when it asks for an
  // upload.
  await program.answer([path])
  await page.click('#file-library-upload')
  // This text comes only after the list has been read again, so the upload is over before Escape
  // is pressed.
  await expect.poll(() => page.innerText('#file-library-status')).toBe('已上传 1 个文件。')
  await page.keyboard.press('Escape')

  await page.click('#mode-media')
  await page.click('#media-video')
  await page.click('.cloud-library-import:visible')
  // The first click chooses the row, and the double click then starts the import.
  await page.getByRole('option', { name: '会前风景.mp4' }).dblclick()
  await page.waitForSelector('#cloud-file-library', { state: 'hidden' })
  await expect.poll(() => page.innerText('#media-items')).toContain('会前风景')
}, 60_000)
