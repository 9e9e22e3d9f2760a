// Decks that nobody here drew: LibreOffice's own templates, written by it as PPTX, PPT and PDF. Each file is made
// once, into `build/decks`.
import { execFile } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, renameSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { promisify } from 'node:util'
import { makeOfficeProfile } from '../desktop/presentations/presentation-host/office-programs.ts'

const templates = '/usr/lib/libreoffice/share/template/common/presnt'
const target = resolve(import.meta.dirname, '../build/decks')
const conversionTimeoutMs = 180_000

/** Enough for every run of the tests: both formats, tables, charts, groups, gradients, photos and a broken picture. */
export const deckNames = [
  'Candy',
  'Focus',
  'Freshes',
  'Grey_Elegant',
  'Growing_Liberty',
  'Midnightblue',
  'Vintage',
  'Yellow_Idea',
] as const
export type DeckName = (typeof deckNames)[number]

/** What each is made from: the templates, or another format. */
const sourceFormats = {
  pptx: undefined,
  pdf: 'pptx',
  ppt: undefined,
  'ppt.pptx': 'ppt',
  'ppt.pdf': 'ppt',
} as const
export type DeckFormat = keyof typeof sourceFormats

/** Tests that need the decks are skipped where the office program is missing. */
export const hasOffice = [templates, '/usr/lib/libreoffice/program/libsdlo.so'].every(existsSync)

/**
 * Writes the files in another format, beside the office program's own settings. Without settings of its own it would
 * hand the work to one that runs already.
 */
export async function convertWithOffice(folder: string, format: string, files: readonly string[]): Promise<void> {
  const settings = `-env:UserInstallation=${await makeOfficeProfile(folder)}`
  const options = [settings, '--headless', '--convert-to', format, '--outdir', folder]
  await promisify(execFile)('soffice', [...options, ...files], { timeout: conversionTimeoutMs })
}

/** The paths of the decks; all that are missing are written in one go. */
export async function makeDecks(names: readonly DeckName[], format: DeckFormat): Promise<string[]> {
  const paths = names.map(name => join(target, `${name}.${format}`))
  const missing = paths.filter(path => !existsSync(path))
  if (missing.length === 0) return paths
  const folder = mkdtempSync(join(tmpdir(), 'decks-'))
  try {
    const from = sourceFormats[format]
    const sources = from ? await makeDecks(names, from) : names.map(name => join(templates, `${name}.otp`))
    const written = format.replace('ppt.', '')
    const isMissing = (_: string, index: number) => missing.includes(paths[index]!)
    await convertWithOffice(folder, written, sources.filter(isMissing))
    mkdirSync(target, { recursive: true })
    for (const [index, path] of paths.entries()) {
      if (!missing.includes(path)) continue
      const part = `${path}.${process.pid}`
      // The temporary folder may lie on another disk, from which nothing can be moved in one step.
      await promisify(execFile)('cp', [join(folder, `${names[index]}.${written}`), part])
      renameSync(part, path)
    }
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
  return paths
}
