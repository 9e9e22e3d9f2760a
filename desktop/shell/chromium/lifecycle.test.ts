/*
 * Starts and ends the test host as a real program, with its browser, and checks what is left after
 * orderly closes, signals and crashes. All tests but the last share one program, and openPage
 * starts it again where an earlier test has ended it. The evidence is the exit code, the error
 * output and the list of running processes.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { rmSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { processes, readArguments } from '../../../testing/processes.ts'
import { type Program, startProgram } from '../../../testing/program.ts'

const entry = 'testing/shell-host.ts'
let program: Program

beforeAll(async () => {
  program = await startProgram({ entry })
})
afterAll(() => program.close())

/** The page of the program, which goes on from the test before if that has left it running. */
async function openPage(): Promise<Page> {
  // The plain value wins over an end that is still pending; an exit code differs from it and leads
  // to a new start.
  const state = await Promise.race([program.ended(), 'runs'])
  if (state !== 'runs') program.start()
  return program.console()
}

test('a start right after the close runs once the old program has ended', async () => {
  await openPage()
  await program.act('close', 'hanxing://app/')
  // Not awaiting the end is the point: the new process has to wait in lockInstance until the old
  // one, which takes no more launches, lets go of the lock.
  program.start()
  expect(await (await program.console()).title()).toBe('/')
})

test('an order to end from outside ends it whatever a page objects', async () => {
  const page = await openPage()
  await page.evaluate(() => {
    window.onbeforeunload = () => 'unsaved'
  })
  // Earlier tests have written to the same output, so only what comes after this length counts.
  const { length } = program.errors()
  await program.restart()
  expect(program.errors().slice(length)).toContain('will-quit')
})

test("pages are served again after a crash of the browser's network process", async () => {
  const page = await openPage()
  const network = processes(program.user).find(id => readArguments(id).includes('network.mojom.NetworkService'))
  // Had no process matched, `Number(undefined)` would be NaN, which process.kill refuses with an
  // error.
  process.kill(Number(network), 'SIGKILL')
  const upload = () =>
    page.evaluate(async () => {
      const answer = await fetch('/request', { method: 'POST', body: new Blob(['x'.repeat(1_000_000)]) })
      return answer.ok && (await answer.json()).size
    })
  // Uploads may fail until the service is back: a rejection becomes text and a bad status false,
  // so polling goes on until the host reports all 1,000,000 bytes.
  await expect.poll(() => upload().catch(String)).toBe(1_000_000)
})

test('a killed host takes its browser along, and the next start finds what pages had kept', async () => {
  const page = await openPage()
  await page.evaluate(() => localStorage.setItem('kept', '经文'))
  await program.restart()
  expect(await (await program.console()).evaluate(() => localStorage.getItem('kept'))).toBe('经文')
  // Unlike the restart above, this leaves the host no chance to close its browser in order.
  await program.kill()
  program.start()
  expect(await (await program.console()).evaluate(() => localStorage.getItem('kept'))).toBe('经文')
  await program.kill()
  await expect.poll(() => processes(program.user), { timeout: 5000 }).toEqual([])
})

test('closing the last window ends the program once and in order', async () => {
  await openPage()
  await program.act('close', 'hanxing://app/')
  expect(await program.ended()).toBe(0)
  // Without the trim the final line break would leave an empty last entry, and slice(-2) would
  // miss the first of the two words.
  expect(program.errors().trim().split('\n').slice(-2)).toEqual(['window-all-closed', 'will-quit'])
})

test('the program does not outlive its browser', async () => {
  await openPage()
  // This is answered when the page stands: a load that is cut short would end the host by itself.
  await program.act('restore', 'hanxing://app/')
  // Chromium's helper processes carry `--type=`; the main one does not.
  const browser = processes(`--user-data-dir=${program.user}`).find(id => !readArguments(id).includes('--type='))
  process.kill(Number(browser), 'SIGKILL')
  // The shell sets exit code 1 when the browser ends by itself, and its later process.exit() keeps
  // that code.
  expect(await program.ended()).toBe(1)
  expect(program.errors()).toContain('Chromium has ended unexpectedly')
})

test('a host ends with the program that started it', async () => {
  const script = `import { startProgram } from './testing/program.ts'
    const program = await startProgram({ entry: '${entry}' })
    await program.console()
    console.log(program.user)`
  const starter = spawn(process.execPath, ['--input-type=module-typescript', '-e', script])
  // The folder is printed only once the page stands, so the host is surely running when its
  // starter is killed.
  const [user] = await once(starter.stdout, 'data')
  starter.kill('SIGKILL')
  const folder = join(String(user).trim(), '../..')
  await expect.poll(() => processes(folder), { timeout: 10_000 }).toEqual([])
  // The killed starter can't clean up after itself; the folder goes only when no process uses it
  // any more.
  rmSync(folder, { recursive: true })
})
