/*
 * Exercises the library store through the handle that createStorage returns, on a real SQLite file
 * in a temporary directory. Tests start from an empty library, change it through commit or
 * execute, and read it back through get, a list or a second connection to the same file. Where
 * bytes on disk matter, the library is closed first, because closing moves the write-ahead log
 * into the main file. The last test replays thousands of random turns and compares the outcomes
 * with a map in memory.
 */
import { createHash } from 'node:crypto'
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { LibraryHandle, LibraryOperation, StorageSpace } from '../common/storage-types.ts'
import { createStorage } from './storage-host.ts'

let directory: string
let library: LibraryHandle

beforeEach(() => {
  // The folder "data" does not exist yet, so createStorage has to make it itself and the test of
  // the modes sees its work.
  directory = join(mkdtempSync(join(tmpdir(), 'library-')), 'data')
  library = createStorage({ directory })
})

afterEach(() => {
  // A test may have closed the library already: close returns at once when the database is no
  // longer open.
  library.close()
  rmSync(join(directory, '..'), { recursive: true })
})

function put(key: string, value: unknown, space: StorageSpace = 'hymnSongs'): LibraryOperation {
  return { space, key, type: 'put', value }
}

/** A row or a list as the pages get it. */
function ask(action: string, fields: object = {}): { version: string; rows: { key: string; value: unknown }[] } {
  // The fields come last, so a caller can name another space. The declared type fits lists; the
  // answers to "keys" and "status" have other shapes.
  return library.execute({ action, space: 'hymnSongs', ...fields }) as ReturnType<typeof ask>
}

/**
 * The id has to be the SHA-256 of the very bytes in lower-case hex, or importAsset refuses them.
 */
function upload(text: string): string {
  const bytes = new TextEncoder().encode(text)
  const id = createHash('sha256').update(bytes).digest('hex')
  library.importAsset(id, bytes)
  return id
}

test('the file has its modes and schema, and opens again as it was', () => {
  library.commit([put('a', { title: '奇异恩典' })])
  library.close()
  // After closing, the main file holds everything. Opening, reading and closing once more must not
  // change a byte of it.
  const before = readFileSync(library.path)
  library = createStorage({ directory })
  expect(library.get('hymnSongs', 'a')).toEqual({ title: '奇异恩典' })
  library.close()
  expect(readFileSync(library.path).equals(before)).toBe(true)
  expect([statSync(directory).mode & 0o777, statSync(library.path).mode & 0o777]).toEqual([0o700, 0o600])
  const database = new DatabaseSync(library.path)
  const names = database.prepare("SELECT name FROM sqlite_schema WHERE name NOT LIKE 'sqlite_%' ORDER BY name").all()
  expect(names.map(({ name }) => name)).toEqual([
    'assets',
    'migrations',
    'namespace_versions',
    'record_assets',
    'record_assets_by_asset',
    'record_texts',
    'records',
  ])
  expect({ ...database.prepare('PRAGMA user_version').get() }).toEqual({ user_version: 1 })
  // The WAL mode is recorded in the file itself, so this separate connection finds it too.
  expect({ ...database.prepare('PRAGMA journal_mode').get() }).toEqual({ journal_mode: 'wal' })
  database.close()
})

test('a newer or broken file is refused and stays as it is', () => {
  library.commit([put('a', 1)])
  library.close()
  const database = new DatabaseSync(library.path)
  // Version 2 is one above what a new library gets. Leaving WAL mode puts the whole content into
  // one file, so that comparing its bytes says enough.
  database.exec('PRAGMA user_version = 2; PRAGMA journal_mode = DELETE')
  database.close()
  const newer = readFileSync(library.path)
  expect(() => createStorage({ directory })).toThrow('资料库版本高于当前软件，请使用较新版本打开。')
  expect(readFileSync(library.path).equals(newer)).toBe(true)

  // This overwrites the header of the SQLite file. fill changes the buffer in place, so the
  // comparison with the newer file has to come before.
  const broken = newer.fill(7, 0, 100)
  writeFileSync(library.path, broken)
  expect(() => createStorage({ directory })).toThrow('file is not a database')
  expect(readFileSync(library.path).equals(broken)).toBe(true)
})

test('a batch is stored whole or not at all', () => {
  library.commit([put('a', 1)])
  const before = ask('list')
  // The add fails on the row that the operation before it wrote in the same transaction. The new
  // value of "a" and the first "b" must then be rolled back, along with the version of the space.
  const batch = [put('a', 2), put('b', 1), { ...put('b', 2), type: 'add' } as LibraryOperation]
  expect(() => library.commit(batch)).toThrow(
    expect.objectContaining({ name: 'ConstraintError', status: 409, message: '资料已存在。' }),
  )
  expect(ask('list')).toEqual(before)
  // Within a batch the later put of a key wins, and null is a value like others, not an absent
  // record.
  library.commit([put('b', 1), put('b', 2), put('c', null)])
  expect(ask('list').rows.map(({ key, value }) => [key, value])).toEqual([
    ['a', 1],
    ['b', 2],
    ['c', null],
  ])
})

test('a write fails when what it read has changed', () => {
  const conflict = expect.objectContaining({ name: 'StorageConflict', status: 409 })
  // A null version states that the record does not exist. Without a key the check is about the
  // whole space.
  const absent = { space: 'hymnSongs', key: 'a', version: null } as const
  library.commit([put('a', 1)], [absent, { space: 'hymnSongs', version: null }])
  expect(() => library.commit([], [absent])).toThrow(conflict)
  const { version } = ask('list')
  // Deleting a key that was not there still gives the space a new version, so the version read
  // before no longer passes.
  library.commit([{ space: 'hymnSongs', key: 'never there', type: 'delete' }], [{ space: 'hymnSongs', version }])
  expect(() => library.commit([put('b', 1)], [{ space: 'hymnSongs', version }])).toThrow(conflict)
  // A check that names no version is not a check for absence.
  expect(() => library.execute({ action: 'batch', operations: [], checks: [{ space: 'reminders' }] })).toThrow(conflict)
  expect(library.get('hymnSongs', 'b')).toBeUndefined()
})

test('older data comes in once and never replaces what is there', () => {
  library.commit([put('a', 'new')])
  // In an import the first value wins. Both operations on "a" are skipped because it exists, and
  // "older" is skipped because "b" was added just before it.
  const operations: LibraryOperation[] = [
    put('a', 'old'),
    { space: 'hymnSongs', key: 'a', type: 'delete' },
    { ...put('b', 'old'), type: 'add' } as LibraryOperation,
    put('b', 'older'),
  ]
  expect(library.commit(operations, [], 'legacy')).toEqual({ imported: true })
  expect(library.commit([put('c', 1)], [], 'legacy')).toEqual({ imported: false })
  expect(ask('list').rows.map(({ key, value }) => [key, value])).toEqual([
    ['a', 'new'],
    ['b', 'old'],
  ])
  expect(ask('status')).toEqual({ version: 1, migrations: ['legacy'] })
})

test('attachments outlive their records, and a record names only stored ones', () => {
  const [first, second] = [upload('first'), upload('second')]
  // The inner $asset is no valid id. If the search went on inside an attachment that it had found,
  // the commit would be refused.
  const picture = (id: string) => ({ $asset: id, type: 'image/png', extra: { $asset: 'not looked at' } })
  library.commit([put('a', { pages: [picture(first), picture(first)], cover: picture(second) })])
  library.commit([put('a', [picture(second)])])
  const database = new DatabaseSync(library.path, { readOnly: true })
  const links = database.prepare('SELECT asset_id FROM record_assets')
  expect(links.all().map(row => row.asset_id)).toEqual([second])
  library.commit([{ space: 'hymnSongs', key: 'a', type: 'delete' }])
  expect(links.all()).toEqual([])
  database.close()
  expect(new TextDecoder().decode(library.readAsset(first))).toBe('first')
  // The text "second" has six bytes. An id in the right form that was not stored gives undefined,
  // not an error.
  expect([library.assetSize(second), library.assetSize('0'.repeat(64))]).toEqual([6, undefined])
  expect(() => library.commit([put('b', picture('f'.repeat(64)))])).toThrow('附件尚未完整保存，请重新导入。')
  expect(() => library.commit([put('b', picture(first.toUpperCase()))])).toThrow('无效的附件。')
  expect(() => library.importAsset(first, new Uint8Array(3))).toThrow('备播素材校验失败。')
})

// The calls are wrapped in functions because the table is built before beforeEach has opened a
// library. The lengths are one above what is accepted.
test.each([
  ['资料批次过大。', () => library.commit(Array(50_001).fill(put('a', 1)))],
  ['资料批次过大。', () => library.execute({ action: 'batch', operations: [], checks: {} })],
  ['无效的迁移标记。', () => library.commit([], [], 's'.repeat(301))],
  ['无效的资料位置。', () => library.commit([put('a', 1, 'songs' as StorageSpace)])],
  ['无效的资料位置。', () => library.commit([put('k'.repeat(4097), 1)])],
  ['无效的资料位置。', () => library.commit([put('', 1)])],
  ['无效的资料操作。', () => library.execute({ action: 'batch', operations: [{ ...put('a', 1), type: 'patch' }] })],
  ['资料不能为空。', () => library.commit([put('a', undefined)])],
])('refuses with %s', (message, commit) => {
  expect(commit).toThrow(message)
  expect(ask('list').rows).toEqual([])
})

// Both limits are inclusive: 49,999 puts and one more make 50,000. The key has 4096 characters but
// 12,288 bytes in UTF-8, so characters are what counts.
test('the largest batch and the longest key are stored', () => {
  const key = '长'.repeat(4096)
  library.commit([...Array(49_999).fill(put('a', 1)), put(key, 1)])
  expect(ask('keys')).toEqual(['a', key])
})

/**
 * What a client has read and will check at its next commit. The version is the library's answer,
 * the change is the model's number at that moment.
 */
interface Seen {
  space: StorageSpace
  key?: string
  version: string | null
  change: number
}

test('random commits of three clients agree with a model in memory', () => {
  // Setting SEED to the value in a failure message repeats that run. Adding 1 avoids a seed of 0,
  // from which the generator would give nothing but 0.
  let seed = Number(process.env.SEED ?? (Date.now() % 1e9) + 1)
  const firstSeed = `SEED=${seed}`
  function random(count: number): number {
    // The product stays below 2 to the power of 47, so a number holds it exactly.
    seed = (seed * 48271) % 2147483647
    return seed % count
  }
  const spaces = ['hymnSongs', 'mediaLists'] as const
  const keys = ['a', 'b', 'c', '_', '%', 'ß', '￿', '😀']
  const values = new Map<string, number>()
  /** Number of the last commit that changed a record or a space. */
  const changes = new Map<string, number>()
  const changeOf = ({ space, key }: { space: string; key?: string }) => changes.get(`${space}/${key ?? ''}`) ?? 0
  const clients: Seen[][] = [[], [], []]
  let outcomes = { stored: 0, StorageConflict: 0, ConstraintError: 0 }

  for (let turn = 1; turn <= 3000; turn += 1) {
    const client = clients[random(3)]!
    const space = spaces[random(2)]!
    const key = keys[random(keys.length)]!
    if (random(3) > 0) {
      const whole = random(4) === 0
      const answer = library.execute(whole ? { action: 'list', space } : { action: 'get', space, key })
      const { version } = (answer ?? { version: null }) as { version: string | null }
      const seen: Seen = whole ? { space, version, change: 0 } : { space, key, version, change: 0 }
      client.push({ ...seen, change: changeOf(seen) })
      continue
    }
    const operations = Array.from({ length: 1 + random(3) }, (_, index) => {
      const type = (['put', 'put', 'add', 'delete'] as const)[random(4)]!
      return { space: spaces[random(2)]!, key: keys[random(keys.length)]!, type, value: turn * 10 + index }
    })
    // The client hands over what it has read and starts afresh, whether or not the commit
    // succeeds.
    const checks = client.splice(0)
    // Checks come before operations, so a conflict hides an add that would fail as well.
    let expected: keyof typeof outcomes = checks.every(check => changeOf(check) === check.change)
      ? 'stored'
      : 'StorageConflict'
    // The batch is played on a copy, which is dropped when the commit is to be refused.
    const next = new Map(values)
    for (const operation of operations) {
      const place = `${operation.space}/${operation.key}`
      if (operation.type === 'add' && next.has(place) && expected === 'stored') expected = 'ConstraintError'
      if (operation.type === 'delete') next.delete(place)
      else next.set(place, operation.value)
    }
    let outcome = 'stored'
    try {
      library.commit(operations, checks)
    } catch (error) {
      outcome = (error as Error).name
    }
    expect(outcome, firstSeed).toBe(expected)
    outcomes = { ...outcomes, [expected]: outcomes[expected] + 1 }
    if (expected !== 'stored') continue
    values.clear()
    for (const [place, value] of next) values.set(place, value)
    for (const { space: changed, key: written } of operations) {
      // An operation marks its space as changed even if it deleted nothing.
      changes.set(`${changed}/`, turn)
      // Absent is absent, whatever stood there between.
      changes.set(`${changed}/${written}`, next.has(`${changed}/${written}`) ? turn : 0)
    }
  }
  // A run in which one of the outcomes hardly occurred would prove little.
  expect(Math.min(...Object.values(outcomes))).toBeGreaterThan(20)
  const stored = spaces.flatMap(space =>
    ask('list', { space }).rows.map(({ key, value }) => [`${space}/${key}`, value] as const),
  )
  expect(new Map(stored), firstSeed).toEqual(values)
})
