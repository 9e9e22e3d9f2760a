// `npm run texts`: writes the scripture texts and the table of their editions into `data`. The page build does
// the same when they are missing or have changed.
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { BibleEdition } from '../common/frames/scripture.ts'
import { editionRows, revisionStamp } from '../scripture/bible-editions.ts'
import { parseBible } from '../scripture/scripture.ts'
import { fetchTexts } from './prepare.mjs'
import { sampleMarks, tableName, textFolders } from './text-state.mjs'
import { chineseText } from './texts/chinese.ts'
import { englishText } from './texts/english.ts'
import { koreanText } from './texts/korean.ts'
import { isSample, rowKeys, type SampleId, sampleText } from './texts/sample.ts'
import { readSource, textSources } from './texts/sources.mjs'

/** What the table says about a text besides what the program reads. */
interface Origin {
  source: string
  license: string
  copyrightHolder: string
  rightsStatement: string
}

export interface EditionRecord extends BibleEdition, Origin {
  /** Where a converted text was fetched from, and the digest of what was fetched. */
  download?: string
  archiveSha256?: string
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
  rightsStatement: 'Some passages were translated for this program. The other rows hold nothing but their own places.',
}

/** A text, and where it was fetched from when it was converted. */
interface FoundText {
  bytes: Buffer
  download?: string
  archiveSha256?: string
}

const convert: Record<SampleId, (source: string) => string> = {
  cuvs: source => chineseText('cuvs', source),
  cuvt: source => chineseText('cuvt', source),
  nkrv: koreanText,
}

/** A text that was found at an earlier time stays when its source is out of sight. */
function findText(id: SampleId, { given, fetched, written }: typeof textFolders): FoundText {
  const file = `${id}.txt`
  if (existsSync(join(given, file))) return { bytes: readFileSync(join(given, file)) }
  const { address, sha256 } = textSources[id]
  const source = readSource(textSources[id], fetched)
  if (source) return { bytes: Buffer.from(convert[id](source.toString())), download: address, archiveSha256: sha256 }
  const earlier = existsSync(join(written, file)) ? readFileSync(join(written, file)) : undefined
  return { bytes: earlier && !isSample(id, earlier.toString()) ? earlier : Buffer.from(sampleText(id)) }
}

function describe(row: (typeof editionRows)[number], { bytes, ...fetched }: FoundText): EditionRecord {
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
  const mark = id !== 'niv' && isSample(id, text) && sampleMarks[id]
  return {
    ...row,
    title: mark ? `${row.title} · ${mark}` : row.title,
    file: `data/${id}.txt`,
    sha256,
    revision: revisionStamp(id, sha256),
    ...(mark ? { ...sampleOrigin, sample: true } : origins[id]!),
    ...fetched,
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
export function writeTexts(folders = textFolders): EditionRecord[] {
  const { written } = folders
  const table = join(written, tableName)
  mkdirSync(written, { recursive: true })
  const texts = editionRows.map(row => {
    const found = row.id === 'niv' ? { bytes: Buffer.from(englishText()) } : findText(row.id, folders)
    try {
      return { bytes: found.bytes, record: describe(row, found) }
    } catch (cause) {
      throw new Error(`${row.id}.txt can't be used: ${cause instanceof Error ? cause.message : cause}`, { cause })
    }
  })
  const records = texts.map(({ record }) => record)
  rmSync(table, { force: true })
  for (const { bytes, record } of texts) replaceFile(join(written, `${record.id}.txt`), bytes)
  replaceFile(table, `${JSON.stringify(records, null, 2)}\n`)
  return records
}

/** What a bundler puts into the pages' code for the table; nothing before the texts are written. */
export function editionTable({ written } = textFolders): Record<string, string> {
  const table = join(written, tableName)
  return existsSync(table) ? { shippedBibleEditions: readFileSync(table, 'utf8') } : {}
}

if (import.meta.main) {
  fetchTexts()
  for (const { id, title, verseRows } of writeTexts()) console.log(`${id}: ${title}, ${verseRows} rows`)
}
