import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { startAccountService } from '../../testing/account-service.ts'
import { startProgram } from '../../testing/program.ts'
import { gatherProgram } from './pack.ts'

test('a released program runs from any folder, with its account service, links and the update check', async () => {
  const folder = mkdtempSync(join(tmpdir(), '主日 敬拜 '))
  const service = await startAccountService()
  await gatherProgram(folder, service.origin)
  const program = await startProgram({ entry: 'testing/electron-entry.ts', env: { RELEASED_PROGRAM: folder } })
  try {
    const page = await program.console()
    const account = { username: 'choir', email: 'choir@example.org', password: 'Sunday-morning' }
    await page.evaluate(values => window.subscriptionControl.register(values), account)
    expect(service.mails).toMatchObject([{ email: account.email }])
    // No address is set for it yet.
    expect(await page.evaluate(() => window.desktopUpdates.check())).toEqual({ status: 'unconfigured' })
    expect(await program.launch('velarion://workspace/quick')).toBe(0)
    await page.locator('body.slide-workspace-open').waitFor()
  } finally {
    await program.close()
    await service.close()
    rmSync(folder, { recursive: true, force: true })
  }
})
