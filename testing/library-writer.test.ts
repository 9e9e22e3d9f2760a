/*
 * Runs the writer as a child process and closes the reading end of its output, at once or after
 * the first batch is reported. The writer must then end by itself with code 1.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

const writer = resolve(import.meta.dirname, 'library-writer.ts')

test.each(['while it starts', 'while it saves'])('the writer stops when its test run ends %s', async moment => {
  const directory = mkdtempSync(join(tmpdir(), 'writer-'))
  const host = spawn(process.execPath, [writer, directory], { stdio: ['ignore', 'pipe', 'ignore'] })
  const ended = once(host, 'exit')
  onTestFinished(async () => {
    host.kill('SIGKILL')
    await ended
    rmSync(directory, { recursive: true })
  })
  if (moment === 'while it saves') await once(host.stdout, 'data')
  // All that a writer notices of a run that was killed.
  host.stdout.destroy()
  // A null signal means that nothing killed it; the SIGKILL of the cleanup would give a null code
  // instead.
  expect(await ended).toEqual([1, null])
})
