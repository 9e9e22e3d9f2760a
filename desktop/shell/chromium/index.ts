// The desktop shell over Chromium: puts its parts together in the shape that the host knows.
import { spawn } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { Server } from 'node:net'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import type { Protocol } from 'devtools-protocol'
import type { Shell, WindowOptions } from '../api.ts'
import { type Browser, startBrowser } from './browser.ts'
import { createShellEvent } from './contents.ts'
import { openControl } from './control.ts'
import { showOnDesktop } from './desktop-dialogs.ts'
import { createDialogs } from './dialogs.ts'
import { downloadFolder, followDownloads } from './downloads.ts'
import { Events } from './events.ts'
import { shellFetch } from './fetch.ts'
import { watchHiding } from './hidden-windows.ts'
import { type InstanceLock, lockInstance } from './instance.ts'
import { createKeyboard } from './keyboard.ts'
import { createMessages } from './messages.ts'
import { createOrigins } from './origins.ts'
import { followPages } from './pages.ts'
import { readScreens, Screens } from './screens.ts'
import { createSecrets } from './secrets.ts'
import { createTabs } from './tabs.ts'
import { ChromiumWindow, type WindowSystem } from './window.ts'

/** What the program's own pages may do without a question. */
const permissions: Protocol.Browser.PermissionType[] = [
  'clipboardReadWrite',
  'clipboardSanitizedWrite',
  'wakeLockScreen',
]
/** The browser tells of no change to displays and windows. */
const pollMs = 500
const endTimeoutMs = 10_000

export interface ShellOptions {
  /** The page's end of the bridge as the page build makes it from `page.ts`. */
  runtimeFile: string
  /** Browser arguments after the layer's own. */
  arguments: string[]
  /** Without a display the browser draws into memory. */
  headless: boolean
  /** Where to listen for orders from outside, if anywhere. */
  control?: string | undefined
  /** Runs while the browser starts, which takes far longer than all that the host has to get ready. */
  meanwhile?(): void
}

export function createShell(options: ShellOptions): Shell {
  const app = new Events()
  const session = new Events()
  const origins = createOrigins()
  const messages = createMessages()
  const screens = new Screens()
  const windows = new Set<ChromiumWindow>()
  const opened: string[] = []
  const secret = randomBytes(8).toString('hex')
  const dialogs = createDialogs(options.control !== undefined, options.headless ? undefined : showOnDesktop)
  const paths = { appData: process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), userData: '', sessionData: '' }
  const userData = () => paths.userData || join(paths.appData, 'shell')

  let lock: InstanceLock | undefined
  let control: Server | undefined
  let browser: Browser | undefined
  let system: WindowSystem | undefined
  let started: Promise<void> | undefined
  let quitting = false

  function startOnce(): Promise<void> {
    if (!started) {
      if (options.control) control = openControl(options.control, { dialogs, opened, windows: () => [...windows] })
      started = start()
      started.catch(() => {
        process.exitCode = 1
      })
    }
    return started
  }

  async function start(): Promise<void> {
    const roads = await origins.listen()
    const profile = join(paths.sessionData || userData(), 'chromium')
    const { headless } = options
    browser = await startBrowser({ profile, headless, arguments: [...roads, ...options.arguments] })
    // Node loads these at their first use: better now, while the browser starts, than for its first page.
    const { connection, ended } = browser
    const { send } = connection
    await origins.serve(cookie => send('Storage.setCookies', { cookies: [cookie] }))
    void new Response(new Request('http://localhost/', { method: 'POST', body: '' }).body)
    options.meanwhile?.()
    system = {
      secret,
      runtime: readFileSync(options.runtimeFile, 'utf8'),
      messages,
      origins,
      screens,
      browser: send,
      tabs: headless ? undefined : createTabs(connection, join(profile, 'shell-extension')),
      pages: followPages(connection, secret),
      isHidden: headless ? async () => false : watchHiding(send),
      opened(window) {
        windows.add(window)
        app.emit('web-contents-created', createShellEvent().event, window.webContents)
      },
      changed: createKeyboard({ windows, screens, dialogs }),
      closed(window) {
        windows.delete(window)
        if (windows.size === 0 && !quitting) app.emit('window-all-closed')
      },
    }
    send('Browser.grantPermissions', { permissions }).catch(() => {})
    followDownloads(connection, downloadFolder(paths.appData), session)
    const readDisplays = async () => screens.update(readScreens(await send('Emulation.getScreenInfos')))
    const failed = ended.then(words => Promise.reject(new Error(`Chromium ended at its start:\n${words}`)))
    await Promise.race([readDisplays(), failed])
    failed.catch(fail)
    setInterval(async () => {
      await readDisplays().catch(() => {})
      if (!headless) for (const window of windows) window.follow()
    }, pollMs).unref()
  }

  /** The browser went away by itself: no window is left to close in order. */
  function fail(): void {
    if (quitting) return
    console.error('Chromium has ended unexpectedly')
    process.exitCode = 1
    for (const window of windows) window.markClosed()
    quit()
  }

  async function quit(): Promise<void> {
    if (quitting) return
    quitting = true
    if (!(await closeWindows())) {
      quitting = false
      return
    }
    app.emit('will-quit')
    await started?.catch(() => {})
    await browser?.close()
    origins.close()
    control?.close()
    lock?.release()
    await dialogs.errorsRead()
    process.exit()
  }

  /** False when a page objects. */
  async function closeWindows(): Promise<boolean> {
    const answers = [...windows].map(
      window =>
        new Promise<boolean>(resolve => {
          window.once('closed', () => resolve(true))
          window.once('stay', () => resolve(false))
          window.close()
        }),
    )
    return (await Promise.all(answers)).every(Boolean)
  }

  /** Hands an address or a folder to the desktop, if there is one. */
  function open(target: string): void {
    opened.push(target)
    if (!options.headless)
      spawn('xdg-open', [target], { stdio: 'ignore', detached: true })
        .on('error', () => {})
        .unref()
  }

  /** Ends without asking the pages: whoever orders it from outside sees no page's objection. */
  function end(): void {
    for (const window of windows) window.closeUnasked()
    quit()
    setTimeout(() => process.exit(1), endTimeoutMs).unref()
  }
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, end)
  // Started by a program that has since ended, a test for example: nobody is left to end the host.
  process.once('disconnect', end)

  return {
    app: {
      isPackaged: false,
      requestSingleInstanceLock() {
        lock ??= lockInstance(userData(), {
          onLaunch: argv => app.emit('second-instance', createShellEvent().event, argv),
          isLeaving: () => quitting || [...windows].some(window => window.isLeaving),
        })
        // The browser needs longest of all, so it starts while the host gets ready.
        if (lock) startOnce()
        return lock !== undefined
      },
      whenReady() {
        // A start that is to end at once must not touch the browser of the one that runs.
        if (quitting) return new Promise(() => {})
        return startOnce()
      },
      quit: () => void quit(),
      setPath(name, path) {
        if (!(name in paths)) throw new Error(`Failed to set path '${name}'`)
        paths[name as keyof typeof paths] = path
      },
      getPath(name) {
        if (name === 'downloads') return downloadFolder(paths.appData)
        return paths[name] || userData()
      },
      setAsDefaultProtocolClient: () => false,
      on: (event: string, listener: (...args: never[]) => void) => app.on(event, listener as () => void),
    },
    BrowserWindow: class extends ChromiumWindow {
      constructor(windowOptions: WindowOptions) {
        if (!system) throw new Error('Windows can be made only when the shell is ready')
        super(system, windowOptions)
      }
    },
    screen: screens,
    protocol: {
      registerSchemesAsPrivileged(schemes) {
        for (const { scheme } of schemes) origins.register(scheme)
      },
      handle: origins.handle,
    },
    ipcMain: messages.ipcMain,
    dialog: dialogs.dialog,
    shell: {
      openExternal: async url => open(url),
      // The file itself would open in the program for its kind.
      showItemInFolder: path => open(dirname(path)),
    },
    safeStorage: createSecrets(userData),
    session: { defaultSession: session },
    net: { fetch: shellFetch },
  }
}
