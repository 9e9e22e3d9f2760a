// Page modules bundled for tests of a single part. A bundle stays on the disk until one of its files changes, so that
// only the first test file that needs it waits for it.
import { mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs'
import { isAbsolute, join, resolve } from 'node:path'
import { rolldown } from 'rolldown'
import { editionTable } from '../scripts/texts.ts'

const root = resolve(import.meta.dirname, '..')
const folder = join(root, 'build/test-bundles')

interface KeptBundle {
  constants: Record<string, string>
  /** Every file in it, with its size and time; packages change with the lock file alone. */
  files: Record<string, string>
  code: string
}

const bundles = new Map<string, Promise<string>>()

/** A source file as one module with its exports. */
export function bundle(source: string): Promise<string> {
  let code = bundles.get(source)
  if (!code) {
    code = findBundle(source)
    bundles.set(source, code)
  }
  return code
}

function stamp(file: string): string {
  const { size, mtimeMs } = statSync(file)
  return `${size} ${mtimeMs}`
}

function readKept(place: string, constants: Record<string, string>): string | undefined {
  try {
    const kept: KeptBundle = JSON.parse(readFileSync(place, 'utf8'))
    const isCurrent =
      JSON.stringify(kept.constants) === JSON.stringify(constants) &&
      Object.entries(kept.files).every(([file, known]) => stamp(file) === known)
    return isCurrent ? kept.code : undefined
  } catch {
    // None yet, or one of its files is gone.
    return undefined
  }
}

async function findBundle(source: string): Promise<string> {
  const constants = { 'process.env.NODE_ENV': '"production"', ...editionTable() }
  const place = join(folder, `${source.replaceAll('/', '-')}.json`)
  const kept = readKept(place, constants)
  if (kept !== undefined) return kept
  const begin = Date.now()
  const build = await rolldown({
    input: resolve(root, source),
    platform: 'browser',
    transform: { define: constants },
    onLog(level, log, handler) {
      if (log.code !== 'MODULE_LEVEL_DIRECTIVE') handler(level, log)
    },
  })
  const { output } = await build.generate({ format: 'esm', codeSplitting: false })
  await build.close()
  const { code, moduleIds } = output[0]
  const sources = moduleIds.filter(id => isAbsolute(id) && !id.includes('node_modules'))
  const files = [join(root, 'package-lock.json'), ...sources]
  // What was saved meanwhile may be in the bundle or not.
  if (files.every(file => statSync(file).mtimeMs < begin)) {
    mkdirSync(folder, { recursive: true })
    // Others read it and write it at the same time.
    const written = `${place}.${process.pid}`
    const record: KeptBundle = { constants, files: Object.fromEntries(files.map(file => [file, stamp(file)])), code }
    writeFileSync(written, JSON.stringify(record))
    renameSync(written, place)
  }
  return code
}
