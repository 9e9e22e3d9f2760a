// Bundles what Electron loads as plain scripts: the bridge, which its sandbox takes only as one CommonJS
// file, and the host itself, so that nothing rests on how Electron's own Node treats TypeScript.
import { join, resolve } from 'node:path'
import { build } from 'rolldown'

const root = resolve(import.meta.dirname, '..')

/** Takes the digests of the texts that a content pack must hold. */
export async function buildHost(contentChecksums: Record<string, string>): Promise<void> {
  const transform = { define: { shippedContentChecksums: JSON.stringify(contentChecksums) } }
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
    transform,
    output: {
      dir: join(root, 'build'),
      entryFileNames: '[name].mjs',
      chunkFileNames: 'main-chromium-[name].mjs',
      format: 'esm',
    },
  })
  for (const [source, target] of [
    ['desktop/bridge.ts', 'build/bridge.cjs'],
    ['desktop/main.ts', 'build/main.cjs'],
    // Both shells start it as a thread of its own.
    ['desktop/storage-worker.ts', 'build/storage-worker.cjs'],
  ] as const) {
    await build({
      input: join(root, source),
      platform: 'node',
      external: ['electron'],
      transform,
      output: { file: join(root, target), format: 'cjs', codeSplitting: false },
    })
  }
}
