// The host from process start to its end: the start-up in its fixed order, the console window, and
// the shutdown that follows when that window closes.
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type { LibraryHandle } from '../common/storage-types.ts'
import { createDesktopAccount } from './account/account-client.ts'
import { createDesktopFileLibrary } from './account/file-library.ts'
import { createDesktopMotionLibrary } from './account/motion-library.ts'
import { createDesktopSlideCloud } from './account/slide-cloud.ts'
import {
  appIcon,
  applicationDirectory,
  bridgeFile,
  consoleAddress,
  privateScheme,
  userDirectoryName,
} from './application.ts'
import * as channels from './channels.ts'
import { openContent } from './content.ts'
import { backUpDaily, restoringSteps } from './daily-backup.ts'
import { readSelection, type Selection, storedSelection } from './displays.ts'
import { saveDownloads } from './downloads.ts'
import { type Host, pushToConsole, readRecord } from './host.ts'
import { createHostRequest } from './host-request.ts'
import { setupDesktopLaunch } from './launch.ts'
import { showMenuBar, showTextMenu } from './menus.ts'
import { createNativeText } from './native-text.ts'
import { controlPowerPoint } from './presentations/presentation-host.ts'
import { keepLog, reportPages } from './program-log.ts'
import { createProjectionWindows, type ProjectionWindows } from './projection-windows.ts'
import { createReminderWindows, type ReminderWindows } from './reminder-windows.ts'
import { type ContentRoute, createRouter } from './router.ts'
import { type ServiceConfiguration, serviceConfiguration } from './service-config.ts'
import type { Shell } from './shell/api.ts'
import { errorMessage, isAccessDenied, isDamage, isDiskFull, tellableError } from './storage-error.ts'
import { createStorage } from './storage-host.ts'

const endShowTimeoutMs = 5000

/** Where the pages' own storage lies, also when the library is kept elsewhere. */
function prepareUserDirectory({ app }: Shell, directory: string): void {
  mkdirSync(directory, { recursive: true })
  app.setPath('userData', directory)
  app.setPath('sessionData', directory)
}

export function startHost(shell: Shell, configuration: ServiceConfiguration = serviceConfiguration): void {
  const { app } = shell
  let host: Host | undefined
  let library: LibraryHandle | undefined
  let text = (source: string) => source
  const userDirectory = join(app.getPath('appData'), userDirectoryName)
  const dataDirectory = process.env.HANXING_DATA_DIR || userDirectory
  // Else whoever has started the program keeps what it reports.
  if (app.isPackaged) keepLog(dataDirectory)
  reportPages(shell)

  const isAboutDisk = (failure: unknown) => isDiskFull(failure) || isAccessDenied(failure)

  function giveUp(failure: unknown, folder = dataDirectory): void {
    // A backup helps neither with a full disk nor with a closed folder: there it matters which one it is.
    const isDisk = isAboutDisk(failure)
    const { path = folder } = failure as { path?: string }
    const advice = isDisk ? path : text('原资料未删除，请检查资料目录权限或从备份恢复。')
    const steps = isDamage(failure) ? restoringSteps(dataDirectory, text) : []
    const content = [errorMessage(tellableError(failure)), advice, ...steps].join('\n')
    shell.dialog.showErrorBox(text('无法打开本机资料库'), content)
    app.quit()
  }

  /** The library is whole: whoever then restored a backup would lose the newest work. */
  function endWithoutBrowser(failure: unknown): void {
    if (isAboutDisk(failure)) {
      giveUp(failure, userDirectory)
      return
    }
    shell.dialog.showErrorBox(text('岚光投影'), errorMessage(failure))
    app.quit()
  }

  async function start(): Promise<void> {
    const { messages } = await import('../common/i18n-messages.ts')
    text = createNativeText(messages, () => library?.get('preferences', 'hanxing-ui-language-v1'))
    const contentRoutes = await openContent(configuration, userDirectory, dataDirectory, createHostRequest(shell))
    library = createStorage({ directory: dataDirectory })
    host = { shell, library, text, consoleWindow: undefined, nativeDeck: undefined, nativePlaying: false }
    runHost(host, userDirectory, configuration, contentRoutes)
  }

  try {
    prepareUserDirectory(shell, userDirectory)
    shell.protocol.registerSchemesAsPrivileged([
      { scheme: privateScheme, privileges: { standard: true, secure: true, supportFetchAPI: true } },
    ])
    if (!app.requestSingleInstanceLock()) {
      app.quit()
      return
    }
  } catch (error) {
    giveUp(error, userDirectory)
    return
  }
  // Before Electron makes its own: one slip on Ctrl+W would close the console and darken every screen.
  shell.Menu?.setApplicationMenu(null)
  setupDesktopLaunch({
    app,
    ipcMain: shell.ipcMain,
    getConsoleWindow: () => host?.consoleWindow,
    scheme: configuration.linkScheme,
    argv: process.argv,
    platform: process.platform,
  })
  // Pages still save while their windows close, and a quit can be refused until they are gone.
  app.on('will-quit', () => {
    library?.close()
    library = undefined
  })
  // All windows would close at once, also where the console then stays for a draft that can't be saved.
  app.on('before-quit', event => {
    if (!host?.consoleWindow) return
    event.preventDefault()
    host.consoleWindow.close()
  })
  app.on('window-all-closed', () => {
    if (host?.showEnding) host.showEnding.then(() => app.quit())
    else app.quit()
  })
  app.whenReady().then(() => start().catch(error => giveUp(error)), endWithoutBrowser)
}

/** The selection file of older versions counts only at a library's first start. */
function loadSelection(library: LibraryHandle, userDirectory: string): Selection {
  const saved = readRecord(library, 'preferences', 'projection-displays', null)
  if (saved !== undefined) return storedSelection(saved)
  const selection = readSelection(join(userDirectory, 'projection-displays.json'))
  library.commit([{ space: 'preferences', key: 'projection-displays', type: 'put', value: selection }])
  return selection
}

/** What nobody has caught ends nothing that still works: the program may be in use. */
const tellFailure = (error: unknown) => console.error('程序内部错误', error)

/** Everything after the library is open; the console page starts last, when all that it may ask for stands. */
function runHost(
  host: Host,
  userDirectory: string,
  configuration: ServiceConfiguration,
  contentRoutes: ContentRoute[],
): void {
  const { shell, library } = host
  backUpDaily(host)
  showMenuBar(host)
  saveDownloads(shell, path => tellUnsaved(host, path))
  const roles = readRecord(library, 'preferences', 'projection-display-roles')
  const outputs = createProjectionWindows(host, { selection: loadSelection(library, userDirectory), roles })
  const reminders = createReminderWindows(host, outputs)
  if (!shell.app.isPackaged && process.platform === 'darwin') shell.app.dock?.setIcon(appIcon)

  const request = createHostRequest(shell)
  const tellExpired = () => pushToConsole(host, 'subscription:expired', undefined)
  const account = createDesktopAccount(library.directory, configuration, shell.safeStorage, request, tellExpired)
  // With a sign-in to read, a Mac may ask its user for the keychain first: by then the console is there to work with.
  const consoleLoaded = Promise.withResolvers<void>()
  const firstState = consoleLoaded.promise.then(account.state)
  const fileLibrary = createDesktopFileLibrary({
    account,
    dialog: shell.dialog,
    window: () => host.consoleWindow,
    label: host.text,
    notify: progress => pushToConsole(host, 'file-library:progress', progress),
    revealFile: path => shell.shell.showItemInFolder(path),
  })
  channels.registerFileLibrary(host, fileLibrary)
  channels.registerSupport(host, account)
  const notifySlideCloud = (message: string) => pushToConsole(host, 'slide-cloud:progress', message)
  channels.registerSlideCloud(host, createDesktopSlideCloud(library, account, notifySlideCloud))
  channels.registerMotionBackgrounds(host, createDesktopMotionLibrary(library, configuration.origin, request))
  channels.registerAccount(host, account, firstState)

  const router = createRouter({ applicationDirectory, library, fileLibrary, contentRoutes })
  shell.protocol.handle(privateScheme, router)
  channels.registerFlowBundles(host)
  channels.registerReminders(host, reminders)
  channels.registerZoom(host)
  channels.registerGuide(host, configuration.userGuideUrl)
  channels.registerUpdates(host)
  channels.registerPreferences(host, outputs)
  channels.registerProjection(host, outputs)
  channels.registerPresentations(host, outputs)

  for (const event of ['display-added', 'display-removed', 'display-metrics-changed'] as const) {
    shell.screen.on(event, outputs.displayChanged)
  }
  const open = () => openConsole(host, outputs, reminders, configuration.userGuideUrl)
  open().then(consoleLoaded.resolve)
  if (!process.listenerCount('uncaughtException', tellFailure)) process.on('uncaughtException', tellFailure)
  shell.app.on('activate', () => {
    if (!host.consoleWindow) open()
  })
}

function tellUnsaved({ shell, text, consoleWindow }: Host, path: string): void {
  if (!consoleWindow) return
  const message = text('文件未能保存到下载文件夹。')
  shell.dialog.showMessageBox(consoleWindow, { type: 'warning', title: text('岚光投影'), message, detail: path })
}

/** On Windows this process takes the programs that it has started with it: the one that ends the show gets its time. */
function endShow(deck: string): Promise<unknown> {
  const ending = controlPowerPoint(deck, 'stop').catch(() => {})
  return Promise.race([ending, sleep(endShowTimeoutMs)])
}

/** Settles when its page has loaded, or can't be. */
function openConsole(
  host: Host,
  outputs: ProjectionWindows,
  reminders: ReminderWindows,
  userGuideUrl: string,
): Promise<void> {
  // On the display of a small laptop the push button would lie beyond the edge.
  const { workArea } = host.shell.screen.getPrimaryDisplay()
  const window = new host.shell.BrowserWindow({
    width: Math.min(1440, workArea.width),
    height: Math.min(950, workArea.height),
    minWidth: 720,
    minHeight: 600,
    title: host.text('岚光投影'),
    icon: appIcon,
    backgroundColor: channels.consoleBackground(readRecord(host.library, 'preferences', channels.appearanceKey)),
    // All pages share one origin, and a zoom would otherwise be the origin's.
    webPreferences: { preload: bridgeFile, sandbox: true, backgroundThrottling: false, zoomMode: 'isolated' },
  })
  host.consoleWindow = window
  window.webContents.setWindowOpenHandler(({ url }) => {
    if (url === userGuideUrl) host.shell.shell.openExternal(url).catch(() => {})
    return { action: 'deny' }
  })
  window.webContents.on('will-navigate', event => {
    if (event.url !== consoleAddress) event.preventDefault()
  })
  window.webContents.on('context-menu', (_event, clicked) => showTextMenu(host, clicked))
  window.on('move', outputs.reportStatus)
  window.on('closed', () => {
    if (host.nativePlaying && host.nativeDeck) host.showEnding = endShow(host.nativeDeck)
    reminders.closeReminderWindows()
    host.consoleWindow = undefined
    outputs.closeAll()
  })
  let isLoaded = false
  async function load(): Promise<void> {
    isLoaded = false
    try {
      await window.loadURL(consoleAddress)
      isLoaded = true
    } catch (error) {
      if (!window.isDestroyed()) console.error('无法载入操作台', error)
    }
  }
  // The screens go on without their console, and nobody could bring it back. One that can't even load stays away.
  window.webContents.on('render-process-gone', (_event, details) => {
    console.error('操作台已崩溃', new Date().toLocaleString(), details)
    if (isLoaded) setImmediate(load)
  })
  return load()
}
