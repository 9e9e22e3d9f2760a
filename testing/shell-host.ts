// A host with no product in it, for the tests of the shell layer: pages see what the shell told it, and let
// it do with its windows what they ask.
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { saveDownloads } from '../desktop/downloads.ts'
import type { ShellWindow, WindowOptions } from '../desktop/shell/api.ts'
import { createShell } from '../desktop/shell/chromium/index.ts'
import { testProgram } from '../scripts/build-state.mjs'

/**
 * Sets up a shell whose pages are made in memory under the scheme hanxing, and opens a first
 * window on them. Pages reach this process through a preload script with four calls, and the
 * ipcMain handlers answer by calling windows, shell parts and dialogs by method name. Events of
 * windows, app and screen go as arrays into one shared log, which a page fetches with a
 * synchronous message. Bridge file, data folder, scheme and lock are dealt with at the top level,
 * before the app is ready; serving and the first window wait for whenReady.
 */
const { DISPLAY, SHELL_ARGS = '[]', SHELL_CONTROL } = process.env
const shell = createShell({
  runtimeFile: join(testProgram.folder, 'build/chromium-page.js'),
  arguments: JSON.parse(SHELL_ARGS),
  headless: !DISPLAY,
  control: SHELL_CONTROL,
})
const { app, BrowserWindow, ipcMain, protocol } = shell
const userData = join(app.getPath('appData'), 'languang-projection-saas')
const preload = join(userData, 'bridge.cjs')

const log: unknown[] = []
const windows: ShellWindow[] = []

function open(options: WindowOptions, url: string): Promise<void> {
  const window = new BrowserWindow({ ...options, webPreferences: { preload } })
  // push returns the new length, so less one it is the index: the first window is 0. Closed
  // windows stay in the array, which keeps the numbers of later ones valid.
  const number = windows.push(window) - 1
  const note = (event: string, ...details: unknown[]) => log.push([number, event, ...details])
  window.webContents.on('did-start-navigation', details => note('did-start-navigation', details))
  window.webContents.on('will-navigate', event => {
    note('will-navigate', event.url)
    // A navigation to the address the window already has goes ahead, such as a reload. Others are
    // noted and then stopped.
    if (event.url !== window.webContents.getURL()) event.preventDefault()
  })
  window.webContents.on('before-input-event', (event, input) => {
    if (input.key === 'Escape') event.preventDefault()
    note('key', input)
  })
  window.webContents.setWindowOpenHandler(({ url: wanted }) => {
    note('open', wanted)
    return { action: 'deny' }
  })
  for (const event of ['closed', 'minimize', 'restore'] as const) window.on(event, () => note(event))
  return window.loadURL(url)
}

mkdirSync(userData, { recursive: true })
// wait blocks the page until a listener sets event.returnValue, as the one on log does. follow
// drops the event and hands on the arguments alone.
writeFileSync(
  preload,
  `const { contextBridge, ipcRenderer } = require('electron')
  contextBridge.exposeInMainWorld('host', {
    ask: (...args) => ipcRenderer.invoke(...args),
    tell: (...args) => ipcRenderer.send(...args),
    wait: (...args) => ipcRenderer.sendSync(...args),
    follow: (channel, listener) => ipcRenderer.on(channel, (event, ...args) => listener(...args)),
  })`,
)
app.setPath('userData', userData)
// Has to run before the app is ready. As a standard scheme its addresses have a host and a path,
// which the pathname test below relies on.
protocol.registerSchemesAsPrivileged([{ scheme: 'hanxing', privileges: { standard: true, secure: true } }])
if (!app.requestSingleInstanceLock()) app.quit()
app.on('second-instance', (_event, argv) => log.push(['second-instance', ...argv.slice(2)]))
app.on('will-quit', () => console.error('will-quit'))
// With no window left no page can ask for the log, so this goes to stderr.
app.on('window-all-closed', () => {
  console.error('window-all-closed')
  app.quit()
})
for (const event of ['display-added', 'display-removed', 'display-metrics-changed'] as const) {
  shell.screen.on(event, () => log.push([event]))
}

ipcMain.handle('echo', (event, ...args) => ({ args, from: event.senderFrame?.url }))
ipcMain.handle('fail', () => {
  throw new TypeError('没有成功')
})
// tell expects no reply, so this error can't come back to the page as a rejected promise, unlike
// that of fail.
ipcMain.on('break', () => {
  throw new Error('broken listener')
})
ipcMain.on('note', (_event, ...args) => log.push(args))
ipcMain.on('log', event => {
  event.returnValue = log
})
// A count of 3 sends 0, 1 and 2, all before the answer is returned. A count that is no number
// sends nothing.
ipcMain.handle('push', (event, count) => {
  for (let i = 0; i < Number(count); i++) event.sender.send('pushed', i)
  return 'answer'
})
ipcMain.handle('open', (_event, options, url) => open(options as WindowOptions, String(url)))
// An unknown method gives undefined, but a number without a window throws, which rejects the
// page's ask.
ipcMain.handle('window', (_event, number, method, ...args) => {
  const window = windows[Number(number)] as unknown as Record<string, (...args: unknown[]) => unknown>
  return window[String(method)]?.(...args)
})
ipcMain.handle('zoom', (_event, number, factor) => windows[Number(number)]?.webContents.setZoomFactor(Number(factor)))
ipcMain.handle('shell', (_event, part, method, ...args) => {
  const methods = shell[part as 'screen'] as unknown as Record<string, (...args: unknown[]) => unknown>
  return methods[String(method)]?.(...args)
})
ipcMain.handle('dialog', (_event, method, options) => {
  const dialogs = shell.dialog as unknown as Record<string, (...args: unknown[]) => unknown>
  return dialogs[String(method)]?.(windows[0], options)
})

app.whenReady().then(() => {
  saveDownloads(shell, () => {})
  // For /request the body is read whole to count its bytes, so a post of five bytes reports size
  // 5. Other paths give an empty page with the path as its title.
  protocol.handle('hanxing', async request => {
    const { pathname } = new URL(request.url)
    if (pathname === '/request') {
      const { method, headers } = request
      const size = (await request.arrayBuffer()).byteLength
      return Response.json({
        url: request.url,
        method,
        size,
        origin: headers.get('origin'),
        referer: headers.get('referer'),
      })
    }
    return new Response(`<!doctype html><title>${pathname}</title><body>`, {
      headers: { 'content-type': 'text/html; charset=utf-8' },
    })
  })
  // Comes after protocol.handle, which has to answer this address. It becomes window 0, the one
  // that dialogs are given.
  open({ width: 1000, height: 700, minWidth: 600 }, 'hanxing://app/')
})
