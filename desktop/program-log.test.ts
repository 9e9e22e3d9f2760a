/*
 * Runs `keepLog` in a child Node process and `reportPages` in this one, and compares what each of
 * them tells. For the child, the tests look at its exit code, its stderr and the `program.log` in
 * a temporary folder. For the pages, `followPage` joins a fake shell to an event emitter that
 * stands for a page, stops the clock and collects what reaches `console.error`.
 */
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
  // The last error is thrown from a timer, outside any promise, so it reaches the process as an
  // uncaught exception. The 50,000 characters are more than the 10,000 that one report may have.
  const program = `
    const { keepLog } = await import(${JSON.stringify(new URL('program-log.ts', import.meta.url))})
    keepLog(${JSON.stringify(directory)})
    console.error('投影窗口已崩溃', { reason: 'crashed' })
    console.error('x'.repeat(50_000))
    setTimeout(() => { throw new Error('nobody caught it') })`
  // A failed exit resolves too, since the tests want its code; `told` is stderr, where the console
  // still writes beside the log.
  return new Promise(resolve => {
    const args = ['--input-type=module', '--eval', program]
    execFile(process.execPath, args, (error, _, told) => resolve({ code: error?.code, told }))
  })
}

const crash = "投影窗口已崩溃 { reason: 'crashed' }"

test('what the program reports is kept, the error that ends it too, in a file that does not grow for ever', async () => {
  const file = join(temporaryFolder(), 'program.log')
  // 14 bytes 100,000 times make 1,400,000, above the limit of 1,000,000, so the first report
  // replaces the file and the later ones are appended.
  writeFileSync(file, 'an old report\n'.repeat(100_000))
  const { code } = await report(join(file, '..'))
  expect(code).toBe(1)
  const log = readFileSync(file, 'utf8')
  expect(log.slice(0, 20)).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d $/)
  expect(log.slice(20)).toMatch(crash)
  expect(log).toContain('Error: nobody caught it')
  // The long report is cut to 10,000 characters, which leaves about 1,000 bytes for the times, the
  // crash and the stack of the error.
  expect(statSync(file).size).toBeLessThan(11_000)
})

test('a log that cannot be written stops nothing', async () => {
  const directory = temporaryFolder()
  // A folder in the place of the file makes each write fail, whoever runs the test.
  mkdirSync(join(directory, 'program.log'))
  const { code, told } = await report(directory)
  expect(code).toBe(1)
  expect(told).toContain(crash)
  expect(told).toContain('Error: nobody caught it')
})

/** What the log has of a page whose faults the test names. */
function followPage() {
  // The fake clock also drives `Date.now()`, by which `reportPages` measures how long a failure
  // has been quiet.
  vi.useFakeTimers()
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => {
    told.mockRestore()
    vi.useRealTimers()
  })
  const { shell, app } = createFakeShell([fakeDisplay(1, 'Booth', 0)])
  reportPages(shell)
  const page = Object.assign(new EventEmitter(), { getURL: () => 'hanxing://app/projection.html?role=audience' })
  app.emit('web-contents-created', {}, page)
  return {
    fail: (message: string) => page.emit('console-message', { level: 'error', message }),
    // The report is the third argument, behind the fixed words and the address of the page.
    reports: () => told.mock.calls.map(([, , report]) => report),
  }
}

test('what a page tries again and again is told once, and what fails anew later is told anew', () => {
  const { fail, reports } = followPage()
  const faults = ['Error: no such picture', 'Error: no such song']
  // Each fault comes back after one second, well within the ten quiet ones, and each hearing
  // starts those anew. The two take turns, so remembering only the latest would tell all 120.
  for (let second = 0; second < 60; second++) {
    for (const fault of faults) fail(fault)
    vi.advanceTimersByTime(1000)
  }
  expect(reports()).toEqual(faults)
  // Both were last heard at second 59; at second 120 they have been quiet for 61 and are
  // forgotten.
  vi.advanceTimersByTime(60_000)
  fail(faults[0]!)
  expect(reports()).toEqual([...faults, faults[0]])
})

// The quoted text runs over a line break, and the address loses all from its `?` up to the next
// space, so the `(404)` stays. The title gives only the number of the case.
test.each([
  [
    'SyntaxError: Unexpected token, "为王弟兄\n祷告" is not valid JSON',
    'SyntaxError: Unexpected token, "…" is not valid JSON',
  ],
  [
    'TypeError: no answer from https://songs.example/find?words=为王弟兄祷告 (404)',
    'TypeError: no answer from https://songs.example/find (404)',
  ],
])('what people have typed stays out of the log (%#)', (message, report) => {
  const { fail, reports } = followPage()
  fail(message)
  expect(reports()).toEqual([report])
})
