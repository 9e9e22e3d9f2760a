// Opening the biggest content pack, against reading, parsing and hashing the same file. Each run has a process of
// its own, so that its memory can be told apart.
import { execFileSync } from 'node:child_process'
import { hash } from 'node:crypto'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { contentAssets, openContentPack } from '../desktop/scripture/content-pack.ts'
import { type Measure, median } from './measure.ts'

const rounds = 7
const packBytes = 40 * 1024 * 1024

interface Run {
  ms: number
  mb: number
}

/** Eleven texts of Chinese, as long as a pack may hold them. */
function writePack(folder: string): void {
  // The characters below all lie between U+4E00 and U+9C1F, and UTF-8 writes each of those in
  // three bytes.
  const bytesOfOne = 3
  // With eleven texts this is 41,943,040 / 11 / 3, rounded down to 1,271,001, less 100 characters.
  // That leaves about 300 bytes a text for the paths, the quotes and the rest of the JSON, so that
  // the file stays below packBytes.
  const length = Math.floor(packBytes / contentAssets.length / bytesOfOne) - 100
  // 7919 and 20000 share no factor, so 20,000 different characters come before the first one
  // returns.
  const text = Array.from({ length }, (_, index) => String.fromCharCode(0x4e00 + ((index * 7919) % 20000))).join('')
  const files = Object.fromEntries(contentAssets.map(path => [path, text]))
  writeFileSync(join(folder, 'faith-content.json'), JSON.stringify({ format: 'velarion-content', schema: 1, files }))
  // One checksum is enough, because every path holds the same text.
  writeFileSync(join(folder, 'checksum'), hash('sha256', text))
}

function openBare(folder: string): unknown {
  const { files } = JSON.parse(readFileSync(join(folder, 'faith-content.json'), 'utf8'))
  return [files, contentAssets.map(path => hash('sha256', files[path]))]
}

async function measureOnce(folder: string, isBare: boolean): Promise<Run> {
  const checksum = readFileSync(join(folder, 'checksum'), 'utf8')
  const checksums = Object.fromEntries(contentAssets.map(path => [path, checksum]))
  const [start, before] = [performance.now(), process.memoryUsage.rss()]
  const opened = isBare ? openBare(folder) : await openContentPack(folder, checksums)
  // The growth is read while the opened texts are still held. It is what remains at the end, not
  // the peak on the way.
  const run = { ms: performance.now() - start, mb: (process.memoryUsage.rss() - before) / 1e6 }
  if (!opened) throw new Error('The pack is not valid')
  return run
}

export async function measureContentPack(): Promise<Measure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'content-pack-'))
  writePack(folder)
  // The child answers through its standard output, so it may print nothing there but its one line
  // of JSON.
  const run = (kind: string): Run =>
    JSON.parse(execFileSync(process.execPath, [import.meta.filename, folder, kind], { encoding: 'utf8' }))
  const runs = Array.from({ length: rounds }, () => ({ bare: run('bare'), pack: run('pack') }))
  rmSync(folder, { recursive: true })
  return [
    {
      name: 'open a content pack of 40 MiB',
      ms: median(runs.map(({ pack }) => pack.ms)),
      bareMs: median(runs.map(({ bare }) => bare.ms)),
      limit: 1.5,
    },
    { name: 'memory that the pack takes', mb: median(runs.map(({ pack }) => pack.mb)), limit: 200 },
  ]
}

// True in the child processes that run starts, but not where another module imports
// measureContentPack.
if (import.meta.main) {
  const [, , folder = '', kind] = process.argv
  console.log(JSON.stringify(await measureOnce(folder, kind === 'bare')))
}
