// A desktop shell in memory, for the rules of the host that a real screen would only blur: windows and
// displays are records, and a test speaks as any page it likes.
import { EventEmitter } from 'node:events'
import { isDeepStrictEqual } from 'node:util'
import type { Display, Rectangle, Shell, WindowOptions } from '../desktop/shell/api.ts'
import { createFakeMenus } from './fake-menu.ts'
import { displayAt, FakeWindow } from './fake-window.ts'

export function fakeDisplay(id: number, label: string, x: number, more: Partial<Display> = {}): Display {
  const bounds = { x, y: 0, width: 1920, height: 1080 }
  return { id, label, internal: false, bounds, workArea: bounds, scaleFactor: 1, ...more }
}

type DialogAnswer = string | string[] | null

type Listener = (event: object, ...args: unknown[]) => unknown

export function createFakeShell(displays: Display[]) {
  const windows: FakeWindow[] = []
  const open = new Set<FakeWindow>()
  const listeners = new Map<string, Listener>()
  const menus = createFakeMenus()
  let serve: Parameters<Shell['protocol']['handle']>[1] = () => new Response(null, { status: 404 })
  let isQuitting = false
  const app = new EventEmitter()
  const screen = new EventEmitter()
  const session = new EventEmitter()
  const state = {
    displays,
    windows,
    menus,
    appData: '',
    quits: 0,
    /** Electron's own arguments. */
    switches: new Map<string, string>(),
    /** `plain` is the fallback without a keyring; `changed` no longer opens what it once closed. */
    keyring: 'missing' as 'works' | 'missing' | 'plain' | 'changed',
    /** Page loads wait for the test. */
    holdLoads: false,
    focused: undefined as FakeWindow | undefined,
    opened: [] as string[],
    /** What the system answers for any address. */
    proxy: 'DIRECT',
    /** Answers of the next dialogs: a path, paths, or null for cancelled. */
    dialogAnswers: [] as (DialogAnswer | Promise<DialogAnswer>)[],
    dialogs: [] as object[],
    fetch: async (_url: string, _init?: RequestInit): Promise<Response> => new Response(null, { status: 500 }),
  }

  async function showDialog(options: object): Promise<string[]> {
    state.dialogs.push(options)
    return [(await state.dialogAnswers.shift()) ?? []].flat()
  }

  /** All windows are asked to close at once; one whose page objects keeps the program. */
  function quit(): void {
    let isPrevented = false
    const preventDefault = () => {
      isPrevented = true
    }
    app.emit('before-quit', { preventDefault })
    if (isPrevented) return
    isQuitting = true
    for (const window of [...open]) if (!window.destroyed) window.close()
    isQuitting = false
    if (open.size > 0) return
    state.quits++
    app.emit('will-quit')
  }

  const shell: Shell = {
    app: Object.assign(app, {
      commandLine: { appendSwitch: (name: string, value = '') => void state.switches.set(name, value) },
      isPackaged: false,
      requestSingleInstanceLock: () => true,
      whenReady: async () => {},
      quit,
      setPath: () => {},
      getPath: () => state.appData,
      setAsDefaultProtocolClient: () => true,
    }) as unknown as Shell['app'],
    BrowserWindow: class extends FakeWindow {
      constructor(options: WindowOptions) {
        super(options, state)
        windows.push(this)
        open.add(this)
      }
      override destroy() {
        super.destroy()
        // As in the real shell, whoever listens to the window itself hears it first.
        if (open.delete(this) && open.size === 0 && !isQuitting) app.emit('window-all-closed')
      }
    } as unknown as Shell['BrowserWindow'],
    Menu: menus.Menu,
    screen: Object.assign(screen, {
      getAllDisplays: () => state.displays,
      getPrimaryDisplay: () => state.displays[0]!,
      getDisplayMatching: (bounds: Rectangle) => displayAt(state.displays, bounds) ?? state.displays[0]!,
    }) as unknown as Shell['screen'],
    protocol: {
      registerSchemesAsPrivileged: () => {},
      handle(_scheme, handler) {
        serve = handler
      },
    },
    ipcMain: {
      handle: (channel, listener) => void listeners.set(channel, async (...args) => (listener as Listener)(...args)),
      on: (channel, listener) => void listeners.set(channel, listener as Listener),
    },
    dialog: {
      showOpenDialog: async (_window, options) => {
        const filePaths = await showDialog(options)
        return { canceled: !filePaths.length, filePaths }
      },
      showSaveDialog: async (_window, options) => {
        const [filePath] = await showDialog(options)
        return { canceled: filePath === undefined, filePath: filePath ?? '' }
      },
      showMessageBox: async (_window, options) => {
        state.dialogs.push(options)
        return { response: 0 }
      },
      showErrorBox: (title, content) => void state.dialogs.push({ title, content }),
    },
    shell: {
      openExternal: async url => void state.opened.push(url),
      showItemInFolder: () => {},
    },
    safeStorage: {
      isAsyncEncryptionAvailable: async () => state.keyring !== 'missing',
      getSelectedStorageBackend: () => (state.keyring === 'plain' ? 'basic_text' : 'gnome_libsecret'),
      encryptStringAsync: async text => Buffer.from(text).reverse(),
      async decryptStringAsync(bytes) {
        if (state.keyring === 'changed') throw new Error('Error while decrypting the ciphertext')
        return { result: Buffer.from(bytes).reverse().toString() }
      },
    },
    session: { defaultSession: Object.assign(session, { resolveProxy: async () => state.proxy }) },
    net: { fetch: (url, init) => state.fetch(url, init) },
  }

  /** Windows 11 minimises the windows of a display that goes or changes, now before it tells of that and now after. */
  function connect(connected: Display[], minimises: 'before' | 'after' = 'before'): void {
    const isAsBefore = ({ id, bounds }: Display) =>
      connected.some(display => display.id === id && isDeepStrictEqual(display.bounds, bounds))
    const changed = state.displays.filter(display => !isAsBefore(display))
    const leaving = process.platform === 'win32' ? [...open].filter(({ bounds }) => displayAt(changed, bounds)) : []
    const minimize = () => {
      for (const window of leaving) if (!window.destroyed && window.visible) window.minimize()
    }
    if (minimises === 'before') minimize()
    state.displays = connected
    screen.emit('display-metrics-changed')
    if (minimises === 'after') minimize()
  }

  return Object.assign(state, {
    shell,
    connect,
    app,
    screen,
    session,
    /** Asks the host as a page does. An upload arrives in one piece, however large. */
    request: async (url: string, init?: RequestInit) => serve(new Request(url, init)),
    /** Sends a message as the frame at an address of a window, by default the window's own page. */
    send(window: FakeWindow, channel: string, args: unknown[], frameUrl: string | null = window.page.url) {
      const event = {
        sender: window.webContents,
        senderFrame: frameUrl === null ? null : { url: frameUrl },
        returnValue: undefined as unknown,
      }
      const answer = listeners.get(channel)!(event, ...args)
      return answer ?? event.returnValue
    },
  })
}

export type FakeShell = ReturnType<typeof createFakeShell>
