// Builds the application directory `build/app`: every page module as one file of its own name, the
// pages, the style sheets and the shipped files. Fails on a file that the private origin does not serve.
// With `--for-tests` it builds the program that tests start.
import { cpSync, existsSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { basename, dirname, join, relative, resolve } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { build, type OutputAsset, type OutputChunk, type Plugin } from 'rolldown'
import {
  carriedSources,
  isServedFile,
  kitBundles,
  kitFile,
  movedFiles,
  pageModules,
  shippedFiles,
} from '../desktop/app-files.ts'
import { hymnAsset } from '../desktop/hymns/hymn-assets/routes.ts'
import { assemble } from './assemble.ts'
import { buildHost } from './build-host.ts'
import { isBuilt, markBuilt, ownProgram, readSources, testProgram } from './build-state.mjs'
import { hasCurrentTexts } from './text-state.mjs'
import { editionTable, writeTexts } from './texts.ts'

const root = resolve(import.meta.dirname, '..')
const program = process.argv.includes('--for-tests') ? testProgram : ownProgram
const target = join(program.folder, 'build/app')
const hymnals = 'data/hymn-scores'
/** The host has it beside its build. */
const appIcon = 'assets/app-icon.png'
const lockTimeoutMs = 120_000
const kitSources = Object.fromEntries(Object.entries(kitBundles).map(([name, source]) => [`bundles/${name}`, source]))
const moduleSources = { ...pageModules, ...kitSources }

/** What is served under `pdfjs/`, and where the renderer's package has it. */
const pdfRendererFiles: Record<string, string> = {
  'pdf.mjs': 'build/pdf.min.mjs',
  'pdf.worker.mjs': 'build/pdf.worker.min.mjs',
  'pdf.renderer.mjs': 'build/pdf.renderer.min.mjs',
  cmaps: 'cmaps',
  standard_fonts: 'standard_fonts',
  'wasm/jbig2_nowasm_fallback.js': 'wasm/jbig2_nowasm_fallback.js',
  'wasm/openjpeg_nowasm_fallback.js': 'wasm/openjpeg_nowasm_fallback.js',
}

/** Each served module is built alone and loads the others as files: so its state exists once in a page. */
function servedModules(built: Record<string, string>): Plugin {
  const carried = Object.entries(carriedSources).filter(([, name]) => !(name in built))
  const files = new Map(
    [...Object.entries(moduleSources), ...carried.map(([source, name]) => [name, source] as const)].map(
      ([name, source]) => [resolve(root, source), `/${name}.js`] as const,
    ),
  )
  return {
    name: 'served-modules',
    async resolveId(source, importer, options) {
      if (!importer) return null
      const resolved = await this.resolve(source, importer, options)
      const file = resolved && files.get(resolved.id)
      return file ? { id: file, external: 'absolute' } : null
    },
  }
}

/** The modules of one group may share further files, such as the kit. */
async function buildGroup(input: Record<string, string>): Promise<(OutputChunk | OutputAsset)[]> {
  const { output } = await build({
    input,
    cwd: root,
    platform: 'browser',
    plugins: [servedModules(input)],
    // The kit's files mark themselves for server rendering, which nothing here does.
    onLog(level, log, handler) {
      if (log.code !== 'MODULE_LEVEL_DIRECTIVE') handler(level, log)
    },
    // A slow computer is told of it at every first start, and can do nothing.
    checks: { bundlerTimings: false },
    transform: { define: { 'process.env.NODE_ENV': '"production"', ...editionTable(program.texts) } },
    output: {
      dir: target,
      format: 'esm',
      entryFileNames: '[name].js',
      chunkFileNames: '[name].js',
      // Names of a module's own remain, so that a stack can be read as it is; the rest of it tells the map. A script
      // without other letters takes half the memory.
      minify: { mangle: { toplevel: false }, codegen: { asciiOnly: true } },
      sourcemap: true,
      codeSplitting:
        input === kitSources ? { groups: [{ name: kitFile.replace(/\.js$/, ''), test: /node_modules/ }] } : false,
    },
  })
  return output
}

/** Served files are built apart, so nobody else notices that one asks another for what it doesn't hand out. */
function checkImports(files: OutputChunk[]): void {
  const exported = new Map(files.map(({ fileName, exports }) => [fileName, new Set(exports)]))
  for (const { fileName, code } of files) {
    for (const [, names = '', source = ''] of code.matchAll(/\bimport\s*\{([^}]*)\}\s*from\s*"\/([^"]+)"/g)) {
      const missing = names
        .split(',')
        .map(name => name.trim().split(' ')[0]!)
        .filter(name => name && !exported.get(source)?.has(name))
      if (missing.length) throw new Error(`${source} must export ${missing.join(', ')}, which ${fileName} uses.`)
    }
  }
}

async function buildModules(): Promise<void> {
  const groups = [...Object.entries(pageModules).map(entry => Object.fromEntries([entry])), kitSources]
  const places = new Map<string, string>()
  const output = (await Promise.all(groups.map(buildGroup))).flat()
  checkImports(output.filter(file => file.type === 'chunk'))
  for (const file of output) {
    if (!isServedFile(file.fileName)) throw new Error(`${file.fileName} is not a served file.`)
    if (file.type !== 'chunk') continue
    for (const id of file.moduleIds.filter(id => !id.startsWith('\0'))) {
      const other = places.get(id)
      places.set(id, file.fileName)
      if (!other) continue
      throw new Error(
        `${relative(root, id)} is in ${other} and in ${file.fileName}: reach it through one served module.`,
      )
    }
  }
}

/** Puts a file where the application directory has it. */
function copyFile(source: string, path: string): void {
  mkdirSync(dirname(join(target, path)), { recursive: true })
  cpSync(resolve(root, source), join(target, path))
}

/** Indexes and score pages of the hymnals, each to the place from which it is served. */
function copyHymnals(): void {
  // The Finder leaves a hidden file in each folder that it has shown.
  const visible = (folder: string) => readdirSync(join(root, folder)).filter(name => !name.startsWith('.'))
  for (const book of visible(hymnals)) {
    for (const name of visible(`${hymnals}/${book}`)) {
      const asset = hymnAsset(`local-hymns/${name === 'index.json' ? `${book}.json` : `${book}/${name}`}`)
      if (!asset) throw new Error(`${hymnals}/${book}/${name} is not a served file.`)
      copyFile(`${hymnals}/${book}/${name}`, asset.file)
    }
  }
}

async function buildAll(): Promise<void> {
  rmSync(target, { recursive: true, force: true })
  mkdirSync(target, { recursive: true })
  for (const name of readdirSync(join(root, 'pages'))) {
    if (/\.(html|css)$/.test(name)) writeFileSync(join(target, name), assemble(join(root, 'pages', name)))
  }
  for (const file of shippedFiles) {
    const source = file.endsWith('.txt') ? join(program.texts.written, basename(file)) : file
    if (existsSync(resolve(root, source))) copyFile(source, file)
  }
  for (const [path, source] of Object.entries(movedFiles)) copyFile(source, path)
  copyHymnals()
  for (const [file, source] of Object.entries(pdfRendererFiles)) {
    cpSync(join(root, 'node_modules/pdfjs-dist', source), join(target, 'pdfjs', file), { recursive: true })
  }
  if (program !== ownProgram) cpSync(join(root, appIcon), join(program.folder, appIcon))
  await Promise.all([buildModules(), buildHost(dirname(target))])
}

mkdirSync(target, { recursive: true })
// Tests that start side by side each ask for a build: one makes it, the others wait for it.
const lock = new DatabaseSync(join(root, 'build/.lock'), { timeout: lockTimeoutMs })
lock.exec('BEGIN EXCLUSIVE')
if (!process.argv.includes('--if-changed') || !isBuilt(program)) {
  if (!hasCurrentTexts(program.texts)) writeTexts(program.texts)
  const sources = readSources(program)
  await buildAll()
  markBuilt(program, sources)
}
lock.close()
