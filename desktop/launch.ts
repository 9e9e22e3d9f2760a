// Links that open the console at a task: from the start arguments, from the system and from a second
// launch, held until the console page has said that it can take them.
import { consoleAddress } from './application.ts'
import { isConsole } from './host.ts'
import type { Shell, ShellWindow } from './shell/api.ts'

const actions = ['open', 'create', 'import', 'quick'] as const
export type LaunchAction = (typeof actions)[number]

export function launchAction(value: unknown, scheme: string): LaunchAction | undefined {
  const prefix = `${scheme}://workspace/`
  if (typeof value !== 'string' || !value.startsWith(prefix)) return undefined
  const name = value.slice(prefix.length).replace(/\/$/, '')
  return actions.find(action => action === name)
}

export interface DesktopLaunchOptions {
  app: Shell['app']
  ipcMain: Shell['ipcMain']
  getConsoleWindow(): ShellWindow | undefined
  scheme: string
  /** The arguments of this process. */
  argv: readonly string[]
  platform: string
}

export function setupDesktopLaunch(options: DesktopLaunchOptions): void {
  const { app, ipcMain, getConsoleWindow, scheme } = options
  const firstLink = (args: readonly string[]) => args.map(value => launchAction(value, scheme)).find(Boolean)
  let pending = firstLink(options.argv)
  let readyWindow: ShellWindow | undefined
  const followed = new WeakSet<ShellWindow>()

  function deliver(): void {
    const window = getConsoleWindow()
    if (!pending || !window || window.isDestroyed() || window !== readyWindow) return
    if (window.webContents.getURL() !== consoleAddress) return
    const action = pending
    pending = undefined
    const event = `new CustomEvent('desktop-launch', { detail: ${JSON.stringify(action)} })`
    window.webContents
      .executeJavaScript(`window.dispatchEvent(${event})`, true)
      .catch(error => console.error('无法打开链接指定的任务', error))
  }

  function activate(action: LaunchAction | undefined): void {
    pending = action ?? pending
    const window = getConsoleWindow()
    if (window && !window.isDestroyed()) {
      if (window.isMinimized()) window.restore()
      window.show()
      window.focus()
    }
    deliver()
  }

  app.on('open-url', (event, url) => {
    const action = launchAction(url, scheme)
    if (!action) return
    event.preventDefault()
    activate(action)
  })
  app.on('second-instance', (_event, argv) => activate(firstLink(argv)))
  // A click in the Dock and, on macOS, a second start. With a screen open, the system itself brings nothing back.
  app.on('activate', () => activate(undefined))
  ipcMain.on('desktop-launch:ready', event => {
    const window = getConsoleWindow()
    if (!window || !isConsole({ consoleWindow: window }, event)) return
    readyWindow = window
    if (!followed.has(window)) {
      followed.add(window)
      window.webContents.on('did-start-navigation', ({ url, isMainFrame, isSameDocument }) => {
        // A reloaded page has to say again that it is ready. A way to anywhere else is cut off after this
        // event: the page stays, and stays ready.
        if (url === consoleAddress && isMainFrame && !isSameDocument) readyWindow = undefined
      })
    }
    deliver()
  })
  if (options.platform === 'win32' && app.isPackaged) app.setAsDefaultProtocolClient(scheme)
}
