// Carrying a whole service: how long the host looks a flow through, and what writing and reading a bundle of films
// costs beside moving the same bytes once. Each of these runs has a process of its own, so that its memory can be
// told apart.
import { execFileSync } from 'node:child_process'
import { createHash, randomBytes } from 'node:crypto'
import { closeSync, fsyncSync, mkdtempSync, openSync, readSync, rmSync, writeSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { defaultFlowKey } from '../common/flow-records.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import { importFlow, inspectFlow, readBundle, writeBundle } from '../desktop/assistant/flow-bundle.ts'
import { createStorage } from '../desktop/storage-host.ts'
import { makePages, storeDocument, storeFile } from '../testing/documents.ts'
import { mediaCue, pageCue, storeFlow } from '../testing/flows.ts'
import { type Measure, median } from './measure.ts'

const pages = 500
const pageBytes = 8000
const inspections = 9
const films = 6
const filmBytes = 50e6
const rounds = 5

async function inFolder<T>(work: (folder: string) => T | Promise<T>): Promise<T> {
  const folder = mkdtempSync(join(tmpdir(), 'bundles-'))
  try {
    return await work(folder)
  } finally {
    rmSync(folder, { recursive: true })
  }
}

async function withLibrary<T>(directory: string, work: (library: LibraryHandle) => T | Promise<T>): Promise<T> {
  const library = createStorage({ directory })
  try {
    return await work(library)
  } finally {
    library.close()
  }
}

function time(work: () => unknown): number {
  const start = performance.now()
  work()
  return performance.now() - start
}

export const measureInspection = (): Promise<Measure[]> =>
  inFolder(folder =>
    withLibrary(folder, library => {
      const body = '神爱世人，甚至将他的独生子赐给他们。\n'.repeat(pageBytes / 55)
      const deck = storeDocument(library, { slides: makePages(pages, () => ({ body })) })
      storeFlow(
        library,
        Array.from({ length: pages }, (_, index) => pageCue(deck, index + 1)),
      )
      const times: number[] = []
      const bareTimes: number[] = []
      for (let round = 0; round < inspections; round++) {
        bareTimes.push(time(() => library.get('presentations', deck.deckId)))
        times.push(time(() => inspectFlow(library, defaultFlowKey)))
      }
      const name = `inspecting a flow of ${pages} pages, against reading their document once`
      return [{ name, ms: median(times), bareMs: median(bareTimes), limit: 4 }]
    }),
  )

interface Run {
  ms: number
  /** The most that the process has held beyond what it held before. */
  mb: number
}

type Road = 'export' | 'bare-export' | 'import' | 'bare-import'

const bundleIn = (folder: string) => join(folder, 'service.lgflow')
const openBare = (folder: string) => {
  const database = new DatabaseSync(join(folder, 'library.sqlite'))
  database.exec('PRAGMA synchronous = FULL')
  return database
}

/** Reads each attachment and writes it into one file, as safe from a power cut as the bundle. */
function exportBare(folder: string): void {
  const database = openBare(folder)
  const read = database.prepare('SELECT bytes FROM assets WHERE id = ?')
  const file = openSync(join(folder, 'bare'), 'w')
  for (const { id } of database.prepare('SELECT id FROM assets').all()) {
    writeSync(file, read.get(id as string)!.bytes as Uint8Array)
  }
  fsyncSync(file)
  closeSync(file)
  database.close()
}

/** The same bytes from the file into a new library. */
function importBare(folder: string, target: string): void {
  const database = openBare(target)
  const insert = database.prepare('INSERT INTO assets (id, bytes, created_at) VALUES (?, ?, 0)')
  const file = openSync(join(folder, 'bare'), 'r')
  for (let film = 0; film < films; film++) {
    const bytes = new Uint8Array(filmBytes)
    readSync(file, bytes)
    insert.run(createHash('sha256').update(bytes).digest('hex'), bytes)
  }
  closeSync(file)
  database.close()
}

/**
 * A virtual machine gives back what memory is free for seconds, and whoever takes it again waits longer than the copying
 * itself lasts. Neither side is to pay for that.
 */
function claimMemory(folder: string): void {
  const path = join(folder, 'claim')
  const file = openSync(path, 'w')
  const piece = new Uint8Array(filmBytes / 10)
  for (let written = 0; written < 4 * films * filmBytes; written += piece.byteLength) writeSync(file, piece)
  closeSync(file)
  rmSync(path)
}

async function travel(folder: string, road: Road): Promise<Run> {
  const target = mkdtempSync(join(folder, 'target-'))
  await withLibrary(target, () => {})
  const isExport = road.endsWith('export')
  const library = road.startsWith('bare') ? undefined : createStorage({ directory: isExport ? folder : target })
  // Its thread runs already in a program that has shown a film.
  await library?.assets.digests('', 1)
  claimMemory(target)
  const [start, before] = [performance.now(), process.memoryUsage.rss()]
  if (!library) isExport ? exportBare(folder) : importBare(folder, target)
  else if (isExport) await writeBundle(bundleIn(folder), library, inspectFlow(library, defaultFlowKey).manifest)
  else importFlow(library, await readBundle(bundleIn(folder), library))
  const ms = performance.now() - start
  const mb = (process.resourceUsage().maxRSS * 1024 - before) / 1e6
  library?.close()
  rmSync(target, { recursive: true })
  return { ms, mb }
}

export const measureTravel = (): Promise<Measure[]> =>
  inFolder(async folder => {
    await withLibrary(folder, library => {
      const cues = Array.from({ length: films }, (_, index) => {
        const file = storeFile(library, randomBytes(filmBytes), 'video/mp4')
        library.commit([{ space: 'mediaFiles', key: `film-${index}`, type: 'put', value: file }])
        return mediaCue(`film-${index}`, 'video', `Film ${index}`)
      })
      storeFlow(library, cues)
    })
    const run = (road: Road): Run =>
      JSON.parse(execFileSync(process.execPath, [import.meta.filename, folder, road], { encoding: 'utf8' }))
    const compare = (road: 'export' | 'import', limit: number): Measure[] => {
      const runs = Array.from({ length: rounds }, () => ({ bare: run(`bare-${road}`), own: run(road) }))
      const name = `the ${road} of ${films} films, ${(films * filmBytes) / 1e6} MB in all`
      const ms = median(runs.map(({ own }) => own.ms))
      return [
        { name, ms, bareMs: median(runs.map(({ bare }) => bare.ms)), limit },
        { name: `${name}: growth of the host`, mb: median(runs.map(({ own }) => own.mb)), limit: 350 },
      ]
    }
    return [...compare('export', 1.2), ...compare('import', 1.3)]
  })

if (import.meta.main) {
  const [, , folder = '', road] = process.argv
  console.log(JSON.stringify(await travel(folder, road as Road)))
}
