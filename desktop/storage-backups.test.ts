/*
 * Runs the backup logic in a fresh temporary directory for each test. Most tests go through
 * `createWith`, where copying, the check for damage, emptiness and the clock are plain functions
 * that a test can replace, so a full disk or a chosen day needs no real library. The last one
 * copies a real library while it is being written to. Results are judged mainly by the files left
 * in the folder.
 */
import { randomUUID } from 'node:crypto'
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createBackups } from './storage-backups.ts'
import { createStorage } from './storage-host.ts'

let directory: string
let folder: string

beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), 'backups-'))
  // Not created here, since `backupNow` makes it with its own mode. Tests that need files there
  // beforehand create it themselves.
  folder = join(directory, 'backups')
})

afterEach(() => {
  rmSync(directory, { recursive: true })
  vi.restoreAllMocks()
})

function createWith(options: Partial<Parameters<typeof createBackups>[0]> = {}) {
  const copyTo = async (path: string) => writeFileSync(path, 'copy')
  const path = join(directory, 'library.sqlite')
  return createBackups({
    path,
    copyTo,
    isWhole: async () => true,
    isEmpty: () => false,
    ...options,
  })
}

test('makes one copy a day, none of an empty library, and refuses other names', async () => {
  let isEmpty = true
  // Days are counted in UTC: 23:30 at -05:00 is 04:30 on the next day, hence the copy of
  // 2026-03-02.
  const { backupNow } = createWith({ isEmpty: () => isEmpty, now: () => new Date('2026-03-01T23:30:00-05:00') })
  expect(await backupNow()).toBeUndefined()
  isEmpty = false
  const copy = join(folder, 'library-2026-03-02.sqlite')
  // The first call sets `underWay` before it yields, so the second waits, finds the file there and
  // returns the same path.
  expect(await Promise.all([backupNow(), backupNow()])).toEqual([copy, copy])
  expect(readdirSync(folder)).toEqual(['library-2026-03-02.sqlite'])
  expect([statSync(folder).mode & 0o777, statSync(copy).mode & 0o777]).toEqual([0o700, 0o600])
  await expect(backupNow('../library')).rejects.toThrow('无效的备份名称。')
})

test('keeps the seven newest days, and always the copy just made', async () => {
  const days = [2, 3, 4, 5, 6, 7, 8].map(day => `library-2026-03-0${day}.sqlite`)
  const others = ['library-before-migration.sqlite', 'library-2026-03-01.sqlite.x.tmp', 'notes.txt']
  mkdirSync(folder)
  for (const name of [...days, ...others]) writeFileSync(join(folder, name), '')
  // A folder in the place of a copy cannot be deleted like one: the new copy stands all the same.
  rmSync(join(folder, days[0]!))
  mkdirSync(join(folder, days[0]!))
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The ninth makes eight days, so the second should go, but it is a folder and its removal is
  // only logged. With the tenth the third goes as well, which leaves the fourth to the tenth
  // beside that folder.
  await createWith({ now: () => new Date('2026-03-09') }).backupNow()
  expect(log).toHaveBeenCalledWith('无法清理旧备份', expect.any(String))
  await createWith({ now: () => new Date('2026-03-10') }).backupNow()
  const kept = [...days.slice(2), 'library-2026-03-09.sqlite', 'library-2026-03-10.sqlite']
  expect(readdirSync(folder).sort()).toEqual([...kept, days[0]!, ...others].sort())
  // Older than all the others, this copy would be the first to go if its name were not spared.
  await createWith({ now: () => new Date('2020-01-01') }).backupNow()
  expect(readdirSync(folder)).toContain('library-2020-01-01.sqlite')
})

test('a failed copy leaves nothing behind, and who waited for it fails with it', async () => {
  let copies = 0
  const { backupNow } = createWith({
    async copyTo(path) {
      copies += 1
      writeFileSync(path, 'half')
      throw new Error('disk full')
    },
  })
  // The labels differ, yet `b` waits for the copy of `a` and is rejected with its error before
  // starting one, so `copyTo` runs once.
  const results = await Promise.allSettled([backupNow('a'), backupNow('b')])
  expect(results.map(result => result.status === 'rejected' && result.reason.message)).toEqual([
    'disk full',
    'disk full',
  ])
  expect([copies, readdirSync(folder)]).toEqual([1, []])
})

test('a full disk costs the oldest copies, never the newest, and none for a damaged library', async () => {
  const days = [1, 2, 3].map(day => `library-2026-03-0${day}.sqlite`)
  const leftover = `library-2026-03-04.sqlite.${randomUUID()}.tmp`
  mkdirSync(folder)
  for (const name of [...days, leftover, `${leftover}-journal`]) writeFileSync(join(folder, name), '')
  const full = Object.assign(new Error('database or disk is full'), { errcode: 13 })
  // Plays a disk with room for so many files, the unfinished copy counted among them.
  const copyInto = (room: number) => async (path: string) => {
    writeFileSync(path, 'copy')
    if (readdirSync(folder).length > room) throw full
  }
  const now = () => new Date('2026-03-05')
  // Three days and the new file exceed two, so the disk is full. The library then proves damaged,
  // and no day is given up; just the leftovers are gone, cleared before copying.
  const damaged = createWith({ now, copyTo: copyInto(2), isWhole: async () => false })
  await expect(damaged.backupNow()).rejects.toThrow('本机资料库有损坏，请从备份恢复。')
  expect(readdirSync(folder).sort()).toEqual(days)
  // Four files exceed three, the first day gives way, and the second attempt fits.
  await createWith({ now, copyTo: copyInto(3) }).backupNow()
  expect(readdirSync(folder).sort()).toEqual([...days.slice(1), 'library-2026-03-05.sqlite'])
  // Nothing fits here: older copies go one after another until the newest is left, and then the
  // disk's own error comes through.
  await expect(createWith({ copyTo: copyInto(0) }).backupNow()).rejects.toThrow(full)
  expect(readdirSync(folder)).toEqual(['library-2026-03-05.sqlite'])
})

test('a copy shows one moment of the library while pages go on saving', async () => {
  const library = createStorage({ directory })
  const save = (turn: number) => {
    // Both reminders get the same number in one commit, so a copy in which they differ would mix
    // two moments.
    const operations = ['a', 'b'].map(key => ({ space: 'reminders', key, type: 'put', value: turn }) as const)
    library.commit([...operations, { space: 'hymnSongs', key: `${turn}`, type: 'put', value: 'x'.repeat(100_000) }])
  }
  for (let turn = 0; turn < 60; turn += 1) save(turn)
  let turn = 60
  const saving = setInterval(() => save(turn++), 1)
  const path = await library.backupNow('test')
  clearInterval(saving)
  // At least two saves must have run during the copy, or the test would prove nothing.
  expect(turn).toBeGreaterThan(61)
  const copy = new DatabaseSync(path!)
  const values = copy.prepare("SELECT value FROM records WHERE namespace = 'reminders'").all()
  expect(values[0]).toEqual(values[1])
  expect({ ...copy.prepare('PRAGMA integrity_check').get() }).toEqual({ integrity_check: 'ok' })
  copy.close()

  // Not awaited, so that the library closes in the middle of the copy. The unfinished file must
  // vanish.
  const interrupted = library.backupNow('interrupted')
  library.close()
  await expect(interrupted).rejects.toThrow()
  expect(readdirSync(folder)).toEqual(['library-test.sqlite'])
  expect(readdirSync(directory).sort()).toEqual(['backups', 'library.sqlite'])
})
