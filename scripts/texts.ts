// `npm run texts`: writes the scripture texts and the table of their editions into `data`. The page build does
// the same when they are missing or have changed.
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { BibleEdition } from '../common/frames/scripture.ts'
import { editionRows, revisionStamp } from '../scripture/bible-editions.ts'
import { parseBible } from '../scripture/scripture.ts'
import { dataFolder, tableName, textsFolder } from './text-state.mjs'
import { englishText } from './texts/english.ts'
import { isSample, rowKeys, type SampleId, samples, sampleText } from './texts/sample.ts'

/** What the table says about a text besides what the program reads. */
interface Origin {
  source: string
  license: string
  copyrightHolder: string
  rightsStatement: string
}

export interface EditionRecord extends BibleEdition, Origin {
  verseRows: number
  mergedVerseRows: number
  chapters: number
  importedAt: string
}

const publicDomain = { license: 'Public domain', copyrightHolder: '' }

const origins: Record<string, Origin> = {
  cuvs: {
    source: 'Chinese Union Version, 1919',
    ...publicDomain,
    rightsStatement: 'Published in 1919; its copyright has ended.',
  },
  cuvt: {
    source: 'Chinese Union Version, 1919; 上帝 for 神 restored by comparison',
    ...publicDomain,
    rightsStatement: 'Published in 1919; its copyright has ended.',
  },
  nkrv: {
    source: '개역한글, 1961',
    ...publicDomain,
    rightsStatement: 'Its copyright ended on 31 December 2011.',
  },
  niv: {
    source: 'World English Bible',
    ...publicDomain,
    rightsStatement: 'Given to the public domain by its editors; only the unchanged text may carry its name.',
  },
}

const sampleOrigin: Origin = {
  source: 'Generated sample, not a Bible text',
  ...publicDomain,
  rightsStatement: 'Holds nothing but book names and verse numbers.',
}

interface Folders {
  /** Where the Chinese and Korean texts may lie. */
  source: string
  target: string
}

/** A text that was found at an earlier time stays when its source is out of sight. */
function findText(id: SampleId, { source, target }: Folders): Buffer {
  const file = `${id}.txt`
  if (existsSync(join(source, file))) return readFileSync(join(source, file))
  const earlier = existsSync(join(target, file)) ? readFileSync(join(target, file)) : undefined
  return earlier && !isSample(id, earlier.toString()) ? earlier : Buffer.from(sampleText(id))
}

function describe(row: (typeof editionRows)[number], bytes: Buffer): EditionRecord {
  const { id } = row
  const text = bytes.toString()
  const { books, verses } = parseBible(text, row)
  const keys = verses.map(
    ({ id, chapter, number, endNumber }) => `${id} ${chapter}:${number}${endNumber ? `-${endNumber}` : ''}`,
  )
  // Saved passages are positions in the list of rows, and the stamp of this edition never tells that it changed.
  if (id === 'cuvs' && keys.join() !== rowKeys(id).join()) {
    throw new Error('its rows have other numbers, so saved passages would show other verses')
  }
  const sha256 = createHash('sha256').update(bytes).digest('hex')
  const sample = id !== 'niv' && isSample(id, text)
  return {
    ...row,
    title: sample ? `${row.title} · ${samples[id].mark}` : row.title,
    file: `data/${id}.txt`,
    sha256,
    revision: revisionStamp(id, sha256),
    ...(sample ? sampleOrigin : origins[id]!),
    verseRows: verses.length,
    mergedVerseRows: verses.filter(verse => verse.endNumber).length,
    chapters: books.reduce((sum, book) => sum + book.chapters.size, 0),
    importedAt: new Date().toISOString().slice(0, 10),
  }
}

/** A reader, or the next run after a crash, finds the old file or the new one and never a part. */
function replaceFile(file: string, content: string | Buffer): void {
  const fresh = `${file}.${process.pid}.txt`
  writeFileSync(fresh, content)
  renameSync(fresh, file)
}

/** The table comes last and is missing while the texts are written: so an interrupted run is made up for. */
export function writeTexts(folders: Folders = { source: textsFolder, target: dataFolder }): EditionRecord[] {
  const { target } = folders
  const table = join(target, tableName)
  mkdirSync(target, { recursive: true })
  const texts = editionRows.map(row => {
    const bytes = row.id === 'niv' ? Buffer.from(englishText()) : findText(row.id, folders)
    try {
      return { bytes, record: describe(row, bytes) }
    } catch (cause) {
      throw new Error(`${row.id}.txt can't be used: ${cause instanceof Error ? cause.message : cause}`, { cause })
    }
  })
  const records = texts.map(({ record }) => record)
  rmSync(table, { force: true })
  for (const { bytes, record } of texts) replaceFile(join(target, `${record.id}.txt`), bytes)
  replaceFile(table, `${JSON.stringify(records, null, 2)}\n`)
  return records
}

/** What a bundler puts into the pages' code for the table; nothing before the texts are written. */
export function editionTable(): Record<string, string> {
  const table = join(dataFolder, tableName)
  return existsSync(table) ? { shippedBibleEditions: readFileSync(table, 'utf8') } : {}
}

if (import.meta.main) {
  for (const { id, title, verseRows } of writeTexts()) console.log(`${id}: ${title}, ${verseRows} rows`)
}
