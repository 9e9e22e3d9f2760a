// What a person must be able to rely on: nothing that was saved is lost when the program or the disk fails.
import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import {
  appendFileSync,
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isDiskFull } from './storage-error.ts'
import { openLibrary } from './storage-file.ts'
import { createStorage } from './storage-host.ts'

const writer = resolve(import.meta.dirname, '../testing/library-writer.ts')
/**
 * Has to match the number of records the writer puts into one batch: readBatches takes any other
 * count for a half one.
 */
const recordsPerBatch = 20

let directory: string

beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), 'safety-'))
})

afterEach(() => {
  rmSync(directory, { recursive: true })
})

/** Lets a host save until it has printed a number of lines, then kills it; answers the lines. */
async function saveAndKill(lineCount: number, first = 0): Promise<string[]> {
  // Errors of the host go straight to the test's output; only stdout is piped, as its lines are
  // what gets counted.
  const host = spawn(process.execPath, [writer, directory, String(first)], { stdio: ['ignore', 'pipe', 'inherit'] })
  return readLines(host, lineCount)
}

/**
 * Also gives back lines that were still in the pipe when the kill was sent, so there can be more
 * than `lineCount`. With Infinity nothing is killed and it reads until the host ends by itself.
 */
async function readLines(host: ChildProcess, lineCount: number): Promise<string[]> {
  // Listened for before the reading starts, so the event can't be missed. It comes once the
  // process has ended and its output is closed; after that the host no longer writes to the
  // library and its exit code is known.
  const ended = once(host, 'close')
  const lines: string[] = []
  for await (const line of createInterface({ input: host.stdout! })) {
    lines.push(line)
    if (lines.length === lineCount) host.kill('SIGKILL')
  }
  await ended
  return lines
}

/** The batches in a library; a half one fails the test. */
function readBatches(place = directory): number[] {
  // Opening is part of the check: it has to cope with whatever log the killed host left behind.
  const library = createStorage({ directory: place })
  const counts = new Map<number, number>()
  for (const key of library.execute({ action: 'keys', space: 'hymnSongs' }) as string[]) {
    // parseInt stops at the first character that is no digit, so records whose keys begin with the
    // same number count as one batch.
    const batch = Number.parseInt(key, 10)
    counts.set(batch, (counts.get(batch) ?? 0) + 1)
  }
  library.close()
  // Whole batches leave only the count 20, which is filtered out; a batch with 13 records leaves
  // [13] and fails. An empty library passes, so callers check the batch numbers themselves.
  expect([...new Set(counts.values())].filter(count => count !== recordsPerBatch)).toEqual([])
  return [...counts.keys()].sort((a, b) => a - b)
}

const upTo = (count: number) => Array.from({ length: count }, (_, index) => index)

test('a host killed while it saves loses no batch whose answer had arrived, and keeps no half one', async () => {
  let saved = 0
  // Each round goes on in the same directory, numbering from the batches found. If the first
  // leaves 2, the next host starts at 2, and after 37 lines at least 39 must be there.
  for (const lineCount of [1, 37, 150]) {
    const answered = await saveAndKill(lineCount, saved)
    const batches = readBatches()
    expect(batches).toEqual(upTo(batches.length))
    // A lower bound only: the kill can fall between a commit and its line, which leaves a whole
    // batch nobody was told about.
    expect(batches.length).toBeGreaterThanOrEqual(saved + answered.length)
    saved = batches.length
  }
})

test('what is saved is on the disk before it is answered, where no power cut takes it', () => {
  const database = openLibrary(join(directory, 'library.sqlite'))
  const full = 2
  // 2 is SQLite's FULL, which syncs the write-ahead log at each commit. The setting belongs to the
  // connection, so it is read from the one that openLibrary returns.
  expect(database.prepare('PRAGMA synchronous').get()).toEqual({ synchronous: full })
  database.close()
})

test('with its write-ahead log cut off, the library opens with whole batches up to the cut', async () => {
  await saveAndKill(60)
  const logBytes = statSync(join(directory, 'library.sqlite-wal')).size
  let before = Infinity
  for (const part of [1, 0.9, 0.5, 0.1, 0]) {
    const place = join(directory, `cut-${part}`)
    mkdirSync(place)
    // The -shm file is left out, as SQLite rebuilds that index from the log. Each cut gets its own
    // directory, because opening a library changes its files.
    for (const name of ['library.sqlite', 'library.sqlite-wal']) copyFileSync(join(directory, name), join(place, name))
    truncateSync(join(place, 'library.sqlite-wal'), Math.floor(logBytes * part))
    const batches = readBatches(place)
    expect(batches).toEqual(upTo(batches.length))
    // The cuts go from the full log to an empty one, so a shorter log may never show more batches
    // than a longer one.
    expect(batches.length).toBeLessThanOrEqual(before)
    before = batches.length
  }
  // With an empty log some of the 60 answered batches must be missing; otherwise the log held
  // nothing and the cuts proved nothing.
  expect(before).toBeLessThan(60)
})

test('a log that is damaged after the crash costs the newest saves, never the library', async () => {
  const library = createStorage({ directory })
  const log = `${library.path}-wal`
  const save = (turn: number) => {
    const value = { turn, text: 'x'.repeat(9000) }
    const keys = Array.from({ length: 20 }, (_, index) => `${index}`)
    library.commit(keys.map(key => ({ space: 'hymnSongs', key, type: 'put', value })))
  }
  for (let turn = 0; turn < 40; turn += 1) save(turn)
  // At rest, the pages of a long log have gone into the file.
  await expect.poll(() => statSync(log).size).toBeLessThan(4 << 20)
  // Puts fresh saves into the log, so that there is something for the damage to hit.
  for (let turn = 40; turn < 45; turn += 1) save(turn)
  const place = join(directory, 'crashed')
  for (const part of [0, 0.2, 0.4, 0.6, 0.8]) {
    mkdirSync(place)
    copyFileSync(library.path, join(place, 'library.sqlite'))
    // Read anew in each round, so that only one block of 4096 bytes is damaged at a time. At part
    // 0 it covers the log's header as well.
    const bytes = readFileSync(log)
    bytes.fill(7, Math.floor(bytes.length * part), Math.floor(bytes.length * part) + 4096)
    writeFileSync(join(place, 'library.sqlite-wal'), bytes)
    const crashed = createStorage({ directory: place })
    const { rows } = crashed.execute({ action: 'list', space: 'hymnSongs' }) as { rows: { value: { turn: number } }[] }
    expect(rows).toHaveLength(20)
    // Every save overwrites the same 20 keys with its turn, so two different turns among the rows
    // would mean that a batch was applied in part.
    expect(new Set(rows.map(({ value }) => value.turn)).size).toBe(1)
    crashed.close()
    rmSync(place, { recursive: true })
  }
  library.close()
})

test('when the disk takes no more, saving fails, all that was saved is there later, and the host can end', async () => {
  // The limit for one file, in blocks of 512 or 1024 bytes, stands in for a full disk. It lets the library
  // grow until its log no longer fits into it.
  const command = 'ulimit -f 9000; exec "$0" "$@"'
  // The argument after the command becomes `$0`, here Node itself, and the rest `"$@"`. With exec
  // the host takes the shell's place under the limit, so the exit code is its own.
  const host = spawn('sh', ['-c', command, process.execPath, writer, directory], {
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  const lines = await readLines(host, Infinity)
  const answered = lines.slice(0, -1)
  expect(answered.length).toBeGreaterThan(10)
  expect(lines.at(-1)).toBe(`status 500, ${answered.length} batches kept`)
  expect(host.exitCode).toBe(0)
  // Exact, unlike after a kill: a batch whose save failed must not turn up later.
  expect(readBatches()).toEqual(upTo(answered.length))
})

// Mounting takes rights that not every machine gives.
const smallDisk = mkdtempSync(join(tmpdir(), 'small-disk-'))
/**
 * Runs while the file loads, since skipIf needs the answer when the tests are declared. Without
 * the mount command the status is null, which also skips them.
 */
const hasSmallDisk = spawnSync('mount', ['-t', 'tmpfs', '-o', 'size=24m', 'tmpfs', smallDisk]).status === 0

/** Takes the disk away once its input ends, with this process at the latest: a killed run leaves nothing mounted. */
const cleaner = spawn('sh', ['-c', 'read _; umount -l "$0"; rmdir "$0"', smallDisk], {
  stdio: ['pipe', 'ignore', 'ignore'],
  detached: true,
})
afterAll(async () => {
  cleaner.stdin.end()
  await once(cleaner, 'exit')
})

test.skipIf(!hasSmallDisk)('on a full disk old copies give way to what is saved, then saving says so', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const library = createStorage({ directory: smallDisk })
  const headers = { 'Content-Type': 'application/json' }
  const save = (key: number) => {
    const operations = [{ space: 'hymnSongs', key: `${key}`, type: 'put', value: 'x'.repeat(500_000) }]
    const body = JSON.stringify({ action: 'batch', operations })
    return library.handle(new Request('hanxing://app/storage', { method: 'POST', headers, body }))
  }
  let saved = 0
  while (saved < 4) await save(saved++)
  for (const day of ['2026-03-01', '2026-03-02', '2026-03-03']) await library.backupNow(day)
  let answer = await save(saved)
  // `saved` grows only after a success, so it ends as both the key that was refused and the number
  // of records kept: if key 9 fails, keys 0 to 8 are there.
  while (answer.ok) answer = await save(++saved)
  expect(answer.status).toBe(507)
  expect(await answer.json()).toEqual({ error: '本机存储空间不足，请清理后重试。', name: 'QuotaExceededError' })
  // makeRoom gives up the oldest copy only while a newer one exists, so the last one outlives even
  // a save that fails for want of room.
  expect(readdirSync(join(smallDisk, 'backups'))).toEqual(['library-2026-03-03.sqlite'])
  expect(library.execute({ action: 'keys', space: 'hymnSongs' })).toHaveLength(saved)
  library.close()
  log.mockRestore()
})

test.skipIf(!hasSmallDisk)('a library on a disk without a free byte opens in the room of an old copy', async () => {
  const directory = join(smallDisk, 'full')
  const [older, newer] = ['2026-03-01', '2026-03-02'].map(day => join(directory, `backups/library-${day}.sqlite`))
  const filler = join(smallDisk, 'filler')
  const fill = () => {
    // Each size is appended until the disk refuses it, then half of it is tried, from 1 MB down to
    // 4096 bytes, so that hardly a block stays free.
    for (let bytes = 1 << 20; bytes >= 4096; bytes /= 2) {
      try {
        for (;;) appendFileSync(filler, Buffer.alloc(bytes))
      } catch {}
    }
  }
  for (const name of readdirSync(smallDisk)) rmSync(join(smallDisk, name), { recursive: true })
  const library = createStorage({ directory })
  library.commit([{ space: 'hymnSongs', key: '1', type: 'put', value: 'x'.repeat(100_000) }])
  await library.backupNow('2026-03-02')
  library.close()
  fill()
  // The only copy there is may not be given up, so opening has to fail.
  expect(() => createStorage({ directory })).toThrow(expect.toSatisfy(isDiskFull))
  rmSync(filler)
  // With a second, older copy there is one to give up. The filler had to go first to make room for
  // it.
  copyFileSync(newer!, older!)
  fill()
  const opened = createStorage({ directory })
  expect(opened.execute({ action: 'keys', space: 'hymnSongs' })).toEqual(['1'])
  opened.close()
  expect([older, newer].map(copy => existsSync(copy!))).toEqual([false, true])
})

test('restoring a copy after a crash gives exactly the copy and keeps the newer file whole', async () => {
  await saveAndKill(5)
  const saved = readBatches()
  const library = createStorage({ directory })
  const copy = await library.backupNow('2026-03-01')
  library.close()
  await saveAndKill(30, saved.length)

  const aside = join(directory, 'aside')
  mkdirSync(aside)
  for (const name of ['library.sqlite', 'library.sqlite-wal', 'library.sqlite-shm']) {
    // All three move together: the log holds saves that the main file may lack, and left behind it
    // would lie beside the restored copy as if it were its own.
    renameSync(join(directory, name), join(aside, name))
  }
  copyFileSync(copy!, join(directory, 'library.sqlite'))
  expect(readBatches()).toEqual(saved)
  expect(readBatches(aside).length).toBeGreaterThanOrEqual(saved.length + 30)
})
