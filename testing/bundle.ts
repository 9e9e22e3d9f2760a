// Page modules bundled for tests of a single part. A bundle stays on the disk until one of its files changes, so that
// only the first test file that needs it waits for it.
import { mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs'
import { isAbsolute, join, relative, resolve } from 'node:path'
import { rolldown } from 'rolldown'
import { testProgram } from '../scripts/build-state.mjs'
import { editionTable } from '../scripts/texts.ts'

const root = resolve(import.meta.dirname, '..')
const folder = join(root, 'build/test-bundles')

/** What a bundle was made from. It stands in one line before the code. */
interface Origin {
  constants: Record<string, string>
  /**
   * Every file in it, with its size and time; packages change with the lock file alone. Each is named from the root: a
   * folder may be copied together with its bundles, and then its own files count.
   */
  files: Record<string, string>
}

const bundles = new Map<string, Promise<Uint8Array<ArrayBuffer>>>()

/** A source file as one module with its exports. */
export function bundle(source: string): Promise<Uint8Array<ArrayBuffer>> {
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

function readKept(place: string, constants: Origin['constants']): Uint8Array<ArrayBuffer> | undefined {
  try {
    const content = readFileSync(place)
    const end = content.indexOf('\n')
    const origin: Origin = JSON.parse(content.toString('utf8', 0, end))
    const isCurrent =
      JSON.stringify(origin.constants) === JSON.stringify(constants) &&
      Object.entries(origin.files).every(([file, known]) => stamp(join(root, file)) === known)
    return isCurrent ? content.subarray(end + 1) : undefined
  } catch {
    // None yet, or one of its files is gone.
    return undefined
  }
}

async function findBundle(source: string): Promise<Uint8Array<ArrayBuffer>> {
  const constants = { 'process.env.NODE_ENV': '"production"', ...editionTable(testProgram.texts) }
  const place = join(folder, source.replaceAll('/', '-'))
  const kept = readKept(place, constants)
  if (kept) return kept
  const begin = Date.now()
  const build = await rolldown({
    input: resolve(root, source),
    platform: 'browser',
    transform: { define: constants },
    onLog(level, log, handler) {
      if (log.code !== 'MODULE_LEVEL_DIRECTIVE') handler(level, log)
    },
  })
  const { output } = await build.generate({
    format: 'esm',
    codeSplitting: false,
    // As the page build does: pages read the script in half the time.
    minify: { mangle: { toplevel: false }, codegen: { asciiOnly: true } },
  })
  await build.close()
  const { moduleIds } = output[0]
  const code = Buffer.from(output[0].code)
  const sources = moduleIds.filter(id => isAbsolute(id) && !id.includes('node_modules'))
  const files = [join(root, 'package-lock.json'), ...sources]
  // What was saved meanwhile may be in the bundle or not.
  if (files.every(file => statSync(file).mtimeMs < begin)) {
    mkdirSync(folder, { recursive: true })
    // Others read it and write it at the same time.
    const written = `${place}.${process.pid}`
    const origin: Origin = {
      constants,
      files: Object.fromEntries(files.map(file => [relative(root, file), stamp(file)])),
    }
    writeFileSync(written, Buffer.concat([Buffer.from(`${JSON.stringify(origin)}\n`), code]))
    renameSync(written, place)
  }
  return code
}
