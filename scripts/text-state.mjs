// Where the Bible texts come from, and whether `data` still holds them as they are there. Plain JavaScript,
// since the set-up asks on any Node.
import { existsSync, statSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = join(dirname(fileURLToPath(import.meta.url)), '..')

export const textsFolder = resolve(process.env.SCRIPTURE_TEXTS || join(root, '../shared/scripture'))
export const dataFolder = join(root, 'data')
export const tableName = 'bible-editions.json'

/** The English text comes from a package and changes only with it. */
const foundTexts = ['cuvs.txt', 'cuvt.txt', 'nkrv.txt']
const generators = [
  'scripture/bible-editions.ts',
  'scripts/texts.ts',
  'scripts/texts/english.ts',
  'scripts/texts/sample.ts',
]

export function hasCurrentTexts(folder = textsFolder, target = dataFolder) {
  const table = join(target, tableName)
  if (!existsSync(table)) return false
  const written = statSync(table).mtimeMs
  const isOlder = file => statSync(file).mtimeMs <= written
  return (
    generators.every(file => isOlder(join(root, file))) &&
    foundTexts.every(name => {
      const source = join(folder, name)
      const copy = join(target, name)
      if (!existsSync(copy)) return false
      // Put in place with its old date, a text tells itself by its size.
      return !existsSync(source) || (isOlder(source) && statSync(source).size === statSync(copy).size)
    })
  )
}
