/*
 * Checks that bundles kept on the disk don't go stale when a project folder is copied. A small
 * project gets the real `bundle.ts`, is bundled once and then copied whole, build folder included,
 * before one source is changed. Bundling in the copy has to notice that change and not hand back
 * the first folder's code.
 */
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import type * as bundles from './bundle.ts'

test('a folder that was copied together with its bundles is tested on its own sources', async () => {
  const place = mkdtempSync(join(tmpdir(), 'bundles-'))
  onTestFinished(() => rmSync(place, { recursive: true }))
  const [first, second] = [join(place, 'first'), join(place, 'second')]
  const files = {
    'package.json': '{ "type": "module" }',
    'package-lock.json': '{}',
    'scripts/build-state.mjs': 'export const testProgram = {}',
    'scripts/texts.ts': 'export const editionTable = () => ({})',
    'part.ts': 'document.title = "first"',
  }
  for (const folder of ['scripts', 'testing']) mkdirSync(join(first, folder), { recursive: true })
  for (const [path, text] of Object.entries(files)) writeFileSync(join(first, path), text)
  cpSync(join(import.meta.dirname, 'bundle.ts'), join(first, 'testing/bundle.ts'))
  symlinkSync(join(import.meta.dirname, '../node_modules'), join(first, 'node_modules'))
  const read = async (folder: string) => {
    // Each folder gives another module URL, so each import starts with its own root and an empty
    // map of bundles.
    const { bundle }: typeof bundles = await import(join(folder, 'testing/bundle.ts'))
    return String(await bundle('part.ts'))
  }

  expect(await read(first)).toContain('first')
  // Kept, or there would be nothing to mistake for the copy's own.
  cpSync(join(first, 'build'), join(second, 'build'), { recursive: true })
  cpSync(first, second, { recursive: true })
  // The text is 25 bytes long instead of 24, so its stamp differs from the kept one whatever the
  // times are.
  writeFileSync(join(second, 'part.ts'), 'document.title = "second"')
  expect(await read(second)).toContain('second')
})
