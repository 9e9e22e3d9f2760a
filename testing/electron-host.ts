// The host as Electron runs it, from its built file, on the shell in memory and on whatever system a test names.
import { createRequire } from 'node:module'
import { expect, onTestFinished, vi } from 'vitest'
import type { Display } from '../desktop/shell/api.ts'
import { createStorage } from '../desktop/storage-host.ts'
import { nextTurn, pretendPlatform, temporaryFolder } from './fake-host.ts'
import { createFakeShell } from './fake-shell.ts'
import { buildIfChanged, builtFile } from './program.ts'

interface ElectronOptions {
  platform: 'linux' | 'win32' | 'darwin'
  displays: Display[]
  language?: string
}

/**
 * Runs the built host inside the test's own process. Data folder, language, platform and shell
 * have to be in place before `require`, which executes the bundle at once.
 */
export async function startElectron({ platform, displays, language = 'zh-CN' }: ElectronOptions) {
  buildIfChanged()
  const data = temporaryFolder()
  const library = createStorage({ directory: data })
  library.commit([{ space: 'preferences', key: 'hanxing-ui-language-v1', type: 'put', value: language }])
  library.close()
  vi.stubEnv('HANXING_DATA_DIR', data)
  onTestFinished(() => void vi.unstubAllEnvs())
  pretendPlatform(platform)
  const fake = createFakeShell(displays)
  fake.appData = temporaryFolder()
  const require = createRequire(import.meta.url)
  const host = builtFile('main.cjs')
  // The package itself would fetch Electron.
  require.cache[require.resolve('electron')] = { exports: fake.shell } as NodeJS.Module
  // A module runs only on its first `require`. Without this, a second start in the same process
  // would get the cached exports and open no window.
  delete require.cache[host]
  // Listeners from before the start stay; when the test ends, only those added since are taken
  // off.
  const ownListeners = process.listeners('uncaughtException')
  require(host)
  onTestFinished(() => {
    for (const window of fake.windows) window.destroy()
    const added = process.listeners('uncaughtException').filter(listener => !ownListeners.includes(listener))
    for (const listener of added) process.off('uncaughtException', listener)
  })
  // The window may open after `require` has returned, so it is awaited. Exactly one must be there,
  // and it is taken for the console.
  await expect.poll(() => fake.windows.length).toBe(1)
  await nextTurn()
  const consoleWindow = fake.windows[0]!
  return {
    fake,
    consoleWindow,
    // The arguments reach the host's listener one by one after the event, sent as the console's
    // own page.
    project: (...order: unknown[]) => fake.send(consoleWindow, 'projection:control', order),
    /** The living output window on a display. */
    on: ({ bounds }: Display) =>
      fake.windows.find(window => window !== consoleWindow && !window.destroyed && window.bounds.x === bounds.x)!,
  }
}
