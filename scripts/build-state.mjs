// Tells whether the page build still fits its sources, the scripture texts among them. Plain JavaScript, since the set-up asks on any Node.
import { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { hasCurrentTexts } from './text-state.mjs'

const root = join(dirname(fileURLToPath(import.meta.url)), '..')
const stamp = join(root, 'build/.sources')
const ignored = /^(\..*|node_modules|build|testing)$|\.(test\.ts|log)$/

/** Every source file with its size and time; the folder too, as a moved clone must be built anew. */
export function readSources() {
  const lines = [root]
  const visit = folder => {
    for (const entry of readdirSync(folder, { withFileTypes: true })) {
      if (ignored.test(entry.name)) continue
      const path = join(folder, entry.name)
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

export function isBuilt() {
  try {
    return hasCurrentTexts() && readFileSync(stamp, 'utf8') === readSources()
  } catch {
    return false
  }
}

/** @param {string} sources */
export function markBuilt(sources) {
  mkdirSync(dirname(stamp), { recursive: true })
  writeFileSync(stamp, sources)
}
