// The first start of a released program, from a link, on a system whose language the browser has not been translated to.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type AccountService, startAccountService } from '../../testing/account-service.ts'
import { buildIfChanged, crash, type Program, startProgram } from '../../testing/program.ts'
import { testProgram } from '../build-state.mjs'
import { gatherProgram } from './pack.ts'

/**
 * The spaces and Chinese characters make each step, from gathering to the start, cope with such a
 * path.
 */
const folder = mkdtempSync(join(tmpdir(), '主日 敬拜 '))
const userGuideUrl = 'https://maker.example/guide'
let service: AccountService
let program: Program
let page: Page

beforeAll(async () => {
  // The order matters: the service's origin is built into the program, so it has to be known
  // first, and `gatherProgram` copies pages that must have been built.
  service = await startAccountService()
  buildIfChanged()
  await gatherProgram(folder, { origin: service.origin, userGuideUrl }, testProgram.folder)
  program = await startProgram({
    entry: 'testing/electron-entry.ts',
    arguments: ['velarion://workspace/quick'],
    env: { RELEASED_PROGRAM: folder, LC_ALL: 'ko_KR.UTF-8' },
  })
  page = await program.console()
})
afterAll(async () => {
  // The program is missing if the setup failed before its start; the service still has to be
  // closed then.
  await program?.close()
  await service.close()
  rmSync(folder, { recursive: true, force: true })
})

/**
 * A locator looks at the page anew whenever it is used, so one made earlier doesn't go stale.
 */
const workspace = () => page.locator('body.slide-workspace-open')

// `LICENSES.txt` is put together from the packages that the source maps name, so a text found in
// it shows that the maps were read before they were left out.
test('the licences of what others have made come along', () => {
  const licenses = {
    'LICENSES.txt': 'Meta Platforms',
    'assets/fonts/LICENSE.txt': 'SIL OPEN FONT LICENSE',
    'pdfjs/LICENSE': 'Apache License',
  }
  for (const [file, text] of Object.entries(licenses)) {
    expect(readFileSync(join(folder, 'build/app', file), 'utf8')).toContain(text)
  }
})

test('the first start offers the language of the system, whatever the browser has been translated to', async () => {
  await page.getByRole('button', { name: '한국어' }).waitFor()
})

test('a link that starts the program opens the tool that it asks for', async () => {
  await workspace().waitFor({ timeout: 20_000 })
})

test('a released program runs from any folder, with its account service, guide, links and the update check', async () => {
  const account = { username: 'choir', email: 'choir@example.org', password: 'Sunday-morning' }
  await page.evaluate(values => window.subscriptionControl.register(values), account)
  expect(service.mails).toMatchObject([{ email: account.email }])
  // The selector finds the link only while it isn't hidden, so this checks that it is shown as
  // well as where it leads.
  expect(await page.getAttribute('#console-help-guide:not([hidden])', 'href')).toBe(userGuideUrl)
  // No address is set for it yet.
  expect(await page.evaluate(() => window.desktopUpdates.check())).toEqual({ status: 'unconfigured' })
  await workspace().waitFor({ timeout: 20_000 })
  // Closed first, so that the workspace awaited at the end comes from the second link and not from
  // the one at the start.
  await page.keyboard.press('Escape')
  await workspace().waitFor({ state: 'detached' })
  expect(await program.launch('velarion://workspace/quick')).toBe(0)
  await workspace().waitFor()
})

const log = () => readFileSync(join(program.data, 'program.log'), 'utf8')

test('what fails in a page stands beside the library, told once, with its place and nothing that was typed', async () => {
  await page.evaluate(async () => {
    // The message carries `typed` in quotes, in a query and in a fragment; the last check of this
    // test wants none of them in the log.
    const fault = (what: string) => new TypeError(`${what} "typed" https://songs.example/search?typed#typed`)
    const parts = {
      reported: () => console.error(fault('reported')),
      rejected: async () => Promise.reject(fault('rejected')),
      thrown() {
        throw fault('thrown')
      },
    }
    for (const part of Object.values(parts)) {
      // Each fault occurs three times, to be told once. The timer drops the promise of `rejected`,
      // so nothing handles its rejection.
      for (const wait of [0, 0, 0]) setTimeout(part, wait)
      await new Promise(resolve => setTimeout(resolve, 50))
    }
    console.error('the last')
  })
  // The log is read until the last message is in it; counting earlier could miss some.
  await expect.poll(log).toContain('the last')
  for (const what of ['reported', 'rejected', 'thrown']) {
    // Wants 19 characters of time, the message, one line for the frame of `fault`, and then the
    // frame of the function, which has its name from its key in `parts`.
    const told = new RegExp(`^\\d.{18} .*TypeError: ${what} .*\\n.*\\n +at ${what} `, 'gm')
    expect(log().match(told), log()).toHaveLength(1)
    // Two pieces mean one occurrence, which also catches a repeat in a form that the pattern above
    // doesn't fit.
    expect(log().split(`: ${what}`), log()).toHaveLength(2)
  }
  expect(log()).not.toContain('typed')
})

test('what the program reports stands beside the library', async () => {
  // The tests share this page, so the one that crashes it has to stay last.
  await crash(page)
  await expect.poll(log).toContain('操作台已崩溃')
})
