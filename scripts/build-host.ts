// Bundles what Electron loads as plain scripts: the bridge, which its sandbox takes only as one CommonJS
// file, and the host itself, so that nothing rests on how Electron's own Node treats TypeScript.
import { hash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { build } from 'rolldown'
import { contentAssets } from '../desktop/scripture/content-pack.ts'

const root = resolve(import.meta.dirname, '..')

/** Digests of the texts that a content pack must hold: those of the files that it brings in another edition. */
function shippedContentChecksums(): string {
  const digest = (path: string) => hash('sha256', readFileSync(join(root, 'build/app', path)))
  return JSON.stringify(Object.fromEntries(contentAssets.map(path => [path, digest(path)])))
}

/** One script for Electron. The settings are names in the code, each with the code that stands there instead. */
export async function buildScript(source: string, file: string, settings: Record<string, string> = {}): Promise<void> {
  await build({
    input: join(root, source),
    platform: 'node',
    external: ['electron'],
    transform: { define: { shippedContentChecksums: shippedContentChecksums(), ...settings } },
    output: { file, format: 'cjs', codeSplitting: false },
  })
}

/** The pages' own files must be in place. */
export async function buildHost(): Promise<void> {
  // The page's end of the bridge where the host runs on the system's Chromium.
  await build({
    input: join(root, 'desktop/shell/chromium/page.ts'),
    platform: 'browser',
    output: { file: join(root, 'build/chromium-page.js'), format: 'iife', name: 'shellPage' },
  })
  // The host starts twice as fast as one plain script. What it loads later lies beside it.
  await build({
    input: join(root, 'desktop/main-chromium.ts'),
    platform: 'node',
    transform: { define: { shippedContentChecksums: shippedContentChecksums() } },
    output: {
      dir: join(root, 'build'),
      entryFileNames: '[name].mjs',
      chunkFileNames: 'main-chromium-[name].mjs',
      format: 'esm',
    },
  })
  await buildScript('desktop/bridge.ts', join(root, 'build/bridge.cjs'))
  await buildScript('desktop/main.ts', join(root, 'build/main.cjs'))
  // Both shells start it as a thread of its own.
  await buildScript('desktop/storage-worker.ts', join(root, 'build/storage-worker.cjs'))
}
