// Starts the bundle that Electron loads, with the shell over Chromium in Electron's place.
import { createRequire, registerHooks } from 'node:module'
import { join } from 'node:path'
import { createShell } from '../desktop/shell/chromium/index.ts'
import { testProgram } from '../scripts/build-state.mjs'

// A released program lies in a folder of its own.
const { RELEASED_PROGRAM, SHELL_ARGS = '[]', SHELL_CONTROL } = process.env
const shell = createShell({
  runtimeFile: join(testProgram.folder, 'build/chromium-page.js'),
  arguments: JSON.parse(SHELL_ARGS),
  headless: true,
  control: SHELL_CONTROL,
})
// The layer's own browser has got its arguments already.
Object.assign(shell.app, { commandLine: { appendSwitch() {} }, isPackaged: RELEASED_PROGRAM !== undefined })
Object.assign(globalThis, { shellForBundle: shell })
registerHooks({
  resolve: (specifier, context, next) =>
    specifier === 'electron' ? { url: 'shell:electron', shortCircuit: true } : next(specifier, context),
  load: (url, context, next) =>
    url === 'shell:electron'
      ? { format: 'commonjs', source: 'module.exports = shellForBundle', shortCircuit: true }
      : next(url, context),
})
createRequire(import.meta.url)(join(RELEASED_PROGRAM ?? testProgram.folder, 'build/main.cjs'))
