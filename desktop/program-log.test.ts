import { execFile } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { temporaryFolder } from '../testing/fake-host.ts'
import { createFakeShell, fakeDisplay } from '../testing/fake-shell.ts'
import { reportPages } from './program-log.ts'

/** A program of its own, since the log takes over its console and the last error ends it. */
function report(directory: string): Promise<{ code: unknown; told: string }> {
  const program = `
    const { keepLog } = await import(${JSON.stringify(new URL('program-log.ts', import.meta.url))})
    keepLog(${JSON.stringify(directory)})
    console.error('投影窗口已崩溃', { reason: 'crashed' })
    setTimeout(() => { throw new Error('nobody caught it') })`
  return new Promise(resolve => {
    const args = ['--input-type=module', '--eval', program]
    execFile(process.execPath, args, (error, _, told) => resolve({ code: error?.code, told }))
  })
}

const crash = "投影窗口已崩溃 { reason: 'crashed' }"

test('what the program reports is kept, the error that ends it too, in a file that does not grow for ever', async () => {
  const file = join(temporaryFolder(), 'program.log')
  writeFileSync(file, 'an old report\n'.repeat(100_000))
  const { code } = await report(join(file, '..'))
  expect(code).toBe(1)
  const log = readFileSync(file, 'utf8')
  expect(log.slice(0, 20)).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d $/)
  expect(log.slice(20)).toMatch(crash)
  expect(log).toContain('Error: nobody caught it')
  expect(statSync(file).size).toBeLessThan(1000)
})

test('a log that cannot be written stops nothing', async () => {
  const directory = temporaryFolder()
  mkdirSync(join(directory, 'program.log'))
  const { code, told } = await report(directory)
  expect(code).toBe(1)
  expect(told).toContain(crash)
  expect(told).toContain('Error: nobody caught it')
})

test('what a page tries again and again is told once, and what fails anew later is told anew', () => {
  vi.useFakeTimers()
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => {
    told.mockRestore()
    vi.useRealTimers()
  })
  const { shell, app } = createFakeShell([fakeDisplay(1, 'Booth', 0)])
  reportPages(shell)
  const page = Object.assign(new EventEmitter(), { getURL: () => 'hanxing://app/projection.html' })
  app.emit('web-contents-created', {}, page)
  const fail = () => page.emit('console-message', { level: 'error', message: 'Error: no such picture' })
  for (let second = 0; second < 60; second++) {
    fail()
    vi.advanceTimersByTime(1000)
  }
  expect(told).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(60_000)
  fail()
  expect(told).toHaveBeenCalledTimes(2)
})
