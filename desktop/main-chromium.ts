// Starts the host on the system's Chromium, for machines without Electron.
import { join } from 'node:path'
import { startHost } from './desktop.ts'
import { createShell } from './shell/chromium/index.ts'

const { DISPLAY, WAYLAND_DISPLAY, SHELL_ARGS = '[]', SHELL_CONTROL } = process.env
const browserArguments: string[] = JSON.parse(SHELL_ARGS)
const hasDisplay = Boolean(DISPLAY || WAYLAND_DISPLAY)
const headless = !hasDisplay || browserArguments.some(argument => argument.startsWith('--headless'))

// As in Electron, work that failed with nobody waiting for it is told and does not end the program.
process.on('unhandledRejection', error => console.error(error))

startHost(
  createShell({
    // The same from `desktop` and from the bundle in `build`.
    runtimeFile: join(import.meta.dirname, '../build/chromium-page.js'),
    arguments: browserArguments,
    headless,
    control: SHELL_CONTROL || undefined,
    meanwhile() {
      // The host asks for them as soon as it may open windows.
      void import('../common/i18n-messages.ts')
      if (hasDisplay) return
      console.error('No display: running headless')
      console.error(`SHELL_ARGS='["--remote-debugging-port=9333"]' lets a browser look at it, at chrome://inspect`)
    },
  }),
)
