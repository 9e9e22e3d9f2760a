/*
 * Runs lockInstance in real child processes, because the lock is held between processes and the
 * losers wait by blocking their thread. Each child works in a fresh temporary folder, prints what
 * became of its request, and keeps a lock that it got until its standard input is closed. The
 * tests steer the children through that input and compare what they printed.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { text } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, test } from 'vitest'

let folder: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'instance-'))
})

afterEach(() => {
  rmSync(folder, { recursive: true })
})

/** Asks for the lock; who gets it holds it until its input ends. */
const script = `
  import { lockInstance } from '${resolve(import.meta.dirname, 'instance.ts')}'
  const lock = lockInstance('.', { onLaunch: () => console.log('launch'), isLeaving: () => false })
  console.log(lock ? 'runs' : 'ends')
  if (lock) process.stdin.on('end', () => lock.release()).resume()`

/**
 * After `-c` the shell takes the next argument as `$0`, here Node's own path, and the rest as
 * `$@`. `exec` puts Node in the shell's place, so the limit applies to it, and the exit code and
 * the pipes are its own.
 */
function start(blocksPerFile = 'unlimited'): ChildProcess {
  const command = `ulimit -f ${blocksPerFile}; exec "$0" "$@"`
  const run = ['-c', command, process.execPath, '--input-type=module-typescript', '-e', script]
  return spawn('sh', run, { cwd: folder, stdio: ['pipe', 'pipe', 'inherit'] })
}

test('of several starts at once one runs, and it takes the launches of the others', async () => {
  // As one more start does for the moment in which it asks for the lock.
  const asking = new DatabaseSync(join(folder, 'instance.lock'))
  // This holds SQLite's write lock, so `BEGIN EXCLUSIVE` fails as busy in all three children and
  // each has to leave a launch file.
  asking.exec('BEGIN IMMEDIATE')
  const launches = join(folder, 'launches')
  mkdirSync(launches)
  const starts = [start(), start(), start()]
  const outputs = starts.map(({ stdout }) => text(stdout!))
  // Only finished files count: a launch is written as `.part` and renamed afterwards.
  await expect.poll(() => readdirSync(launches).filter(name => name.endsWith('.json'))).toHaveLength(3)
  asking.close()
  // The two losers exit with 0 once their files are taken; the winner's exit code stays null while
  // its input is open.
  await expect.poll(() => starts.filter(({ exitCode }) => exitCode === 0), { timeout: 10_000 }).toHaveLength(2)
  for (const { stdin } of starts) stdin?.end()
  expect((await Promise.all(outputs)).sort()).toEqual(['ends\n', 'ends\n', 'runs\nlaunch\nlaunch\n'])
})

test('the lock needs no room on the disk', async () => {
  // No file can take a byte, as on a full disk.
  const { stdin, stdout } = start('0')
  // Closed at once, or the holder would never exit and its output never end.
  stdin?.end()
  expect(await text(stdout!)).toBe('runs\n')
})
