// The library's request protocol against the same statements on bare SQLite.
import { randomUUID } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import type { Page } from 'playwright-core'
import { createStorage } from '../desktop/storage-host.ts'
import { startProgram } from '../testing/program.ts'
import type { Measure } from './measure.ts'

/**
 * Times writes into the library in three ways and sets each beside the same rows written straight
 * into SQLite: records in large batches, single preferences through the request handler, and
 * single preferences from a page. The records and saves are built once and feed both sides.
 * compare runs the two functions of a pair in turn and keeps the lowest time of each. Protocol and
 * bare runs get a new directory every time, while the page saves go to one running program.
 */
const recordCount = 50_000
/** One request holds at most 24 MiB, so the records travel in three. */
const batchSize = 20_000
const recordBytes = 1000
const saveCount = 1000
const rounds = 5

const putStatement = `
  INSERT INTO records (namespace, key, value, version, updated_at) VALUES (?, ?, ?, ?, ?)
  ON CONFLICT DO UPDATE SET value = excluded.value, version = excluded.version, updated_at = excluded.updated_at`

interface SongRecord {
  key: string
  value: { title: string; lines: string[] }
}

function createRecords(): SongRecord[] {
  const line = '奇异恩典 Amazing grace, how sweet the sound'
  return Array.from({ length: recordCount }, (_, index) => {
    const value = { title: `Song ${index}`, lines: [] as string[] }
    // A further line adds 50 bytes: 47 in UTF-8, two quotes and a comma. Song 0 stops at 20 lines
    // and 1028 bytes. With about 90 bytes of key and operation around each, 20,000 records make
    // some 22.4 million bytes, which still fits in 24 MiB. Larger records need a smaller
    // batchSize.
    while (Buffer.byteLength(JSON.stringify(value)) < recordBytes) value.lines.push(line)
    return { key: randomUUID(), value }
  })
}

/** As the bytes that arrive from a page. */
function requestBody(request: object): Uint8Array<ArrayBuffer> {
  return new TextEncoder().encode(JSON.stringify(request))
}

function chunks<T>(items: T[]): T[][] {
  // 50,000 / 20,000 rounds up to 3 chunks, of 20,000, 20,000 and 10,000 items; slice stops at the
  // end by itself.
  return Array.from({ length: Math.ceil(items.length / batchSize) }, (_, index) =>
    items.slice(index * batchSize, (index + 1) * batchSize),
  )
}

async function inDirectory(work: (directory: string) => Promise<number>): Promise<number> {
  const directory = mkdtempSync(join(tmpdir(), 'bench-'))
  try {
    // Without the await, the finally block would delete the directory while the work still runs.
    return await work(directory)
  } finally {
    rmSync(directory, { recursive: true, force: true })
  }
}

/** Time of the work on a library that is open already. */
function timeRequests(bodies: Uint8Array<ArrayBuffer>[]): Promise<number> {
  return inDirectory(async directory => {
    const library = createStorage({ directory })
    const start = performance.now()
    for (const body of bodies) {
      const headers = { 'Content-Type': 'application/json' }
      const answer = await library.handle(new Request('hanxing://app/storage', { method: 'POST', headers, body }))
      // A refused request ends the run, so that a quick failure cannot pass for a good time.
      if (!answer.ok) throw new Error(await answer.text())
    }
    const ms = performance.now() - start
    library.close()
    return ms
  })
}

/** The same file with the same settings; each inner list is one transaction. */
function timeBare(transactions: [space: string, key: string, value: string][][]): Promise<number> {
  return inDirectory(async directory => {
    // Lets the library create its file and the table that putStatement writes to.
    createStorage({ directory }).close()
    const database = new DatabaseSync(join(directory, 'library.sqlite'))
    // Both settings belong to a connection and not to the file, so this one has to set them
    // itself.
    database.exec('PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON')
    const put = database.prepare(putStatement)
    const start = performance.now()
    for (const rows of transactions) {
      database.exec('BEGIN IMMEDIATE')
      // The row fills the first three placeholders, so version and time must follow in this order.
      for (const row of rows) put.run(...row, randomUUID(), Date.now())
      database.exec('COMMIT')
    }
    const ms = performance.now() - start
    database.close()
    return ms
  })
}

/** The best of some rounds, both ways in turn, so that a busy machine disturbs both alike. */
async function compare(
  name: string,
  limit: number | undefined,
  program: () => Promise<number>,
  bare: () => Promise<number>,
): Promise<Measure> {
  const measure = { name, ms: Infinity, bareMs: Infinity, limit }
  for (let round = 0; round < rounds; round += 1) {
    // From Infinity, the first round sets the figure. The minimum serves because other load
    // lengthens a run.
    measure.bareMs = Math.min(measure.bareMs, await bare())
    measure.ms = Math.min(measure.ms, await program())
  }
  return measure
}

/** As a page saves: each save waits for the host across the bridge. */
async function timePageSaves(console: Page, saves: (readonly [string, string])[]): Promise<number> {
  // Sent as a string, so that the page itself resolves the import and gets the saves as a literal.
  // The clock runs in the page too, which keeps Playwright's own messages out of the figure.
  return console.evaluate<number>(`import('/storage.js').then(({ localState }) => {
    const start = performance.now()
    for (const [key, value] of ${JSON.stringify(saves)}) localState.setItem(key, value)
    return performance.now() - start
  })`)
}

export async function measureLibrary(): Promise<Measure[]> {
  const batches = chunks(createRecords())
  const requests = batches.map(records =>
    requestBody({
      action: 'batch',
      operations: records.map(record => ({ space: 'hymnSongs', type: 'put', ...record })),
    }),
  )
  const rows = batches.map(records =>
    records.map(({ key, value }): [string, string, string] => ['hymnSongs', key, JSON.stringify(value)]),
  )
  // The saves share 20 keys: save 20 goes to the key of save 0 again.
  const saves = Array.from(
    { length: saveCount },
    (_, index) => [`hanxing-setting-${index % 20}`, `value ${index}`] as const,
  )
  const preference = { action: 'preference', space: 'preferences' }
  // One row per transaction, so 1000 saves take 1000 commits, where the records take three.
  const saveBare = () => timeBare(saves.map(([key, value]) => [['preferences', key, JSON.stringify(value)]]))
  const protocol = [
    await compare(
      '50,000 records of 1 kB through the request protocol',
      3,
      () => timeRequests(requests),
      () => timeBare(rows),
    ),
    await compare(
      '1000 single preference saves through the request protocol',
      undefined,
      () => timeRequests(saves.map(([key, value]) => requestBody({ ...preference, key, value }))),
      saveBare,
    ),
  ]
  // Started after the protocol runs, so that its processes do not compete with them.
  const program = await startProgram()
  const page = await program.console()
  const name = '1000 single preference saves by a page'
  const pageSaves = await compare(name, undefined, () => timePageSaves(page, saves), saveBare)
  await program.close()
  return [...protocol, pageSaves]
}
