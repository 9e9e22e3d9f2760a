// Builds the application directory `build/app`: every page module as one file of its own name, the
// pages, the style sheets and the shipped files. Fails on a file that the private origin does not serve.
import { cpSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join, relative, resolve } from 'node:path'
import { build } from 'rolldown'
import { appFiles, kitBundles, kitFile, pageModules, shippedFiles } from '../desktop/app-files.ts'

const root = resolve(import.meta.dirname, '..')
const target = join(root, 'build/app')

/** Puts the parts in place that a page or a style sheet names, each path relative to its file. */
function assemble(file: string): string {
  const text = readFileSync(file, 'utf8')
  return text.replace(/<!-- include (\S+) -->|@import "([^"]+)";/g, (_, page?: string, style?: string) =>
    assemble(join(dirname(file), page ?? style ?? '')),
  )
}

async function buildModules(): Promise<void> {
  const input = Object.fromEntries([
    ...Object.entries(pageModules),
    ...Object.entries(kitBundles).map(([name, source]) => [`bundles/${name}`, source]),
  ])
  const { output } = await build({
    input,
    cwd: root,
    platform: 'browser',
    preserveEntrySignatures: 'allow-extension',
    // The kit's files mark themselves for server rendering, which nothing here does.
    onLog(level, log, handler) {
      if (log.code !== 'MODULE_LEVEL_DIRECTIVE') handler(level, log)
    },
    transform: { define: { 'process.env.NODE_ENV': '"production"' } },
    output: {
      dir: target,
      format: 'esm',
      entryFileNames: '[name].js',
      chunkFileNames: '[name].js',
      minify: process.argv.includes('--minify'),
      codeSplitting: { groups: [{ name: kitFile.replace(/\.js$/, ''), test: /node_modules/ }] },
    },
  })
  for (const file of output) {
    if (appFiles.has(file.fileName)) continue
    const sources = file.type === 'chunk' ? file.moduleIds.map(id => relative(root, id)).join(', ') : ''
    throw new Error(
      `${file.fileName} is not a served file. Reach ${sources || 'it'} through one served module in every page.`,
    )
  }
}

rmSync(target, { recursive: true, force: true })
mkdirSync(target, { recursive: true })
await buildModules()
for (const name of readdirSync(join(root, 'pages'))) {
  if (/\.(html|css)$/.test(name)) writeFileSync(join(target, name), assemble(join(root, 'pages', name)))
}
for (const file of shippedFiles) {
  if (!existsSync(join(root, file))) continue
  mkdirSync(dirname(join(target, file)), { recursive: true })
  cpSync(join(root, file), join(target, file))
}
