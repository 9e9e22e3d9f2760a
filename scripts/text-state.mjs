// Where the Bible texts come from, and whether `data` still holds them as they are there. Plain JavaScript,
// since the set-up asks on any Node.
import { existsSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { readSource, textSources } from './texts/sources.mjs'

const root = join(dirname(fileURLToPath(import.meta.url)), '..')

export const tableName = 'bible-editions.json'

export const textFolders = {
  /** Texts that the user has. */
  given: resolve(process.env.SCRIPTURE_TEXTS || join(root, '../shared/scripture')),
  /** Sources from the internet. */
  fetched: join(root, 'build/texts'),
  /** What the program ships. */
  written: join(root, 'data'),
}

const generators = [
  'scripture/bible-editions.ts',
  'scripts/texts.ts',
  'scripts/texts/chinese.ts',
  'scripts/texts/english.ts',
  'scripts/texts/korean.ts',
  'scripts/texts/sample.ts',
  'scripts/texts/sources.mjs',
  ...Object.keys(textSources).map(id => `scripts/texts/samples/${id}.txt`),
]

/** A sample has its mark in its title in the table, and in its first row. */
export const sampleMarks = { cuvs: '示例', cuvt: '範例', nkrv: '예시' }

/** The English text comes from a package and changes only with it. */
const foundTexts = Object.entries(textSources)

/** The sources of the texts that would be samples if they were written now. */
export function missingSources({ given, fetched, written } = textFolders) {
  const table = join(written, tableName)
  const titles = existsSync(table) ? readFileSync(table, 'utf8') : ''
  const isThere = id =>
    existsSync(join(given, `${id}.txt`)) ||
    (existsSync(join(written, `${id}.txt`)) && !titles.includes(sampleMarks[id]))
  return foundTexts.filter(([id, source]) => !isThere(id) && !readSource(source, fetched)).map(([, source]) => source)
}

export function hasCurrentTexts({ given, fetched, written } = textFolders) {
  const table = join(written, tableName)
  if (!existsSync(table)) return false
  const { mtimeMs } = statSync(table)
  const isOlder = file => statSync(file).mtimeMs <= mtimeMs
  const origins = readFileSync(table, 'utf8')
  const isCurrent = ([id, source]) => {
    const text = join(given, `${id}.txt`)
    const copy = join(written, `${id}.txt`)
    if (!existsSync(copy)) return false
    // Put in place with its old date, a text tells itself by its size.
    if (existsSync(text)) return isOlder(text) && statSync(text).size === statSync(copy).size
    return origins.includes(source.sha256) || !readSource(source, fetched)
  }
  return generators.every(file => isOlder(join(root, file))) && foundTexts.every(isCurrent)
}
