// Bundles what Electron loads as plain scripts: the bridge, which its sandbox takes only as one CommonJS
// file, and the host itself, so that nothing rests on how Electron's own Node treats TypeScript.
import { hash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { build } from 'rolldown'
import { contentAssets } from '../desktop/scripture/content-pack.ts'

const root = resolve(import.meta.dirname, '..')

/** Digests of the texts that a content pack must hold: those of the files that it brings in another edition. */
function shippedContentChecksums(application: string): string {
  const digest = (path: string) => hash('sha256', readFileSync(join(application, path)))
  return JSON.stringify(Object.fromEntries(contentAssets.map(path => [path, digest(path)])))
}

/**
 * One script for Electron, beside the folder `app` with the pages' files. The settings are names in the code, each with
 * the code that stands there instead.
 */
export async function buildScript(source: string, file: string, settings: Record<string, string> = {}): Promise<void> {
  await build({
    input: join(root, source),
    platform: 'node',
    external: ['electron'],
    transform: {
      define: { shippedContentChecksums: shippedContentChecksums(join(dirname(file), 'app')), ...settings },
    },
    output: { file, format: 'cjs', codeSplitting: false },
  })
}

/** The pages' own files must be in place, in the folder `app` of the target. */
export async function buildHost(target: string): Promise<void> {
  // The page's end of the bridge where the host runs on the system's Chromium.
  await build({
    input: join(root, 'desktop/shell/chromium/page.ts'),
    platform: 'browser',
    output: { file: join(target, 'chromium-page.js'), format: 'iife', name: 'shellPage' },
  })
  // The host starts twice as fast as one plain script. What it loads later lies beside it.
  await build({
    input: join(root, 'desktop/main-chromium.ts'),
    platform: 'node',
    transform: { define: { shippedContentChecksums: shippedContentChecksums(join(target, 'app')) } },
    output: {
      dir: target,
      entryFileNames: '[name].mjs',
      chunkFileNames: 'main-chromium-[name].mjs',
      format: 'esm',
    },
  })
  await buildScript('desktop/bridge.ts', join(target, 'bridge.cjs'))
  await buildScript('desktop/main.ts', join(target, 'main.cjs'))
  // Both shells start it as a thread of its own.
  await buildScript('desktop/storage-worker.ts', join(target, 'storage-worker.cjs'))
}
