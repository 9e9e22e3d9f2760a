// Tells whether the page build still fits its sources, the scripture texts among them. Plain JavaScript, since the set-up asks on any Node.
import { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { hasCurrentTexts, tableName, textFolders } from './text-state.mjs'

const root = join(dirname(fileURLToPath(import.meta.url)), '..')
const ignored = /^(\..*|node_modules|build|testing)$|\.(test\.ts|log)$/

/** What users start. */
export const ownProgram = { folder: root, texts: textFolders }

const testFolder = join(root, 'build/tests')
const noFolder = join(testFolder, 'none')

/** What tests start: a run is the same everywhere, so it holds samples, whatever texts there are. */
export const testProgram = {
  folder: testFolder,
  texts: { given: noFolder, fetched: noFolder, written: join(testFolder, 'data') },
}

/** The table of the texts tells them apart. */
const isText = path => dirname(path) === textFolders.written && /\.txt$|editions\.json$/.test(path)

const stampOf = ({ folder }) => join(folder, 'build/.sources')

/** Every source file with its size and time; the folder too, as a moved clone must be built anew. */
export function readSources({ texts }) {
  const lines = [root, readFileSync(join(texts.written, tableName), 'utf8')]
  const visit = folder => {
    for (const entry of readdirSync(folder, { withFileTypes: true })) {
      const path = join(folder, entry.name)
      if (ignored.test(entry.name) || isText(path)) continue
      if (entry.isDirectory()) {
        visit(path)
        continue
      }
      const { size, mtimeMs } = statSync(path)
      lines.push(`${path} ${size} ${mtimeMs}`)
    }
  }
  visit(root)
  return lines.join('\n')
}

export function isBuilt(program) {
  try {
    return hasCurrentTexts(program.texts) && readFileSync(stampOf(program), 'utf8') === readSources(program)
  } catch {
    return false
  }
}

export function markBuilt(program, sources) {
  const stamp = stampOf(program)
  mkdirSync(dirname(stamp), { recursive: true })
  writeFileSync(stamp, sources)
}
