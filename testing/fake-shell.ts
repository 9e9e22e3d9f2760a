// A desktop shell in memory, for the rules of the host that a real screen would only blur: windows and
// displays are records, and a test speaks as any page it likes.
import { EventEmitter } from 'node:events'
import type { Display, Rectangle, Shell, WebContents, WindowOptions } from '../desktop/shell/api.ts'

export class FakePage extends EventEmitter {
  url = ''
  zoomFactor = 1
  muted = false
  destroyed = false
  /** Messages from the host: channel and payload. */
  received: [channel: string, payload: unknown][] = []
  scripts: string[] = []
  openWindow: (details: { url: string }) => unknown = () => undefined
  getURL = () => this.url
  isDestroyed = () => this.destroyed
  send = (channel: string, payload: unknown) => void this.received.push([channel, payload])
  executeJavaScript = async (code: string) => void this.scripts.push(code)
  setZoomFactor(factor: number) {
    this.zoomFactor = factor
  }
  setAudioMuted(muted: boolean) {
    this.muted = muted
  }
  setWindowOpenHandler(handler: (details: { url: string }) => unknown) {
    this.openWindow = handler
  }

  /** Raises an event that the host may prevent, and tells whether it did. */
  prevented(name: string, ...details: object[]): boolean {
    let answer = false
    const prevent = () => {
      answer = true
    }
    const [first, ...rest] = details
    this.emit(name, { ...first, preventDefault: prevent }, ...rest)
    return answer
  }
}

export class FakeWindow extends EventEmitter {
  readonly page = new FakePage()
  readonly webContents = this.page as unknown as WebContents
  readonly options: WindowOptions
  bounds: Rectangle
  visible: boolean
  focused = false
  minimized = false
  fullScreen = false
  destroyed = false
  clickThrough = false
  alwaysOnTop = false
  backgroundColor: string | undefined
  /** Settles the page's load, which a test holds back with `shell.holdLoads`. */
  finishLoad: (failure?: Error) => void = () => {}
  #holdLoads: () => boolean

  constructor(options: WindowOptions, holdLoads: () => boolean) {
    super()
    const { x = 0, y = 0, width = 800, height = 600 } = options
    this.options = options
    this.bounds = { x, y, width, height }
    this.visible = options.show !== false
    this.backgroundColor = options.backgroundColor
    this.#holdLoads = holdLoads
  }
  loadURL(url: string): Promise<void> {
    this.page.url = url
    if (!this.#holdLoads()) return Promise.resolve()
    return new Promise((resolve, reject) => {
      this.finishLoad = failure => (failure ? reject(failure) : resolve())
    })
  }
  show() {
    this.visible = true
    this.focused = true
  }
  showInactive() {
    this.visible = true
  }
  focus() {
    this.focused = true
  }
  minimize() {
    this.minimized = true
    this.focused = false
    this.emit('minimize')
  }
  restore() {
    this.minimized = false
    this.emit('restore')
  }
  close = () => this.destroy()
  destroy() {
    if (this.destroyed) return
    this.destroyed = true
    this.page.destroyed = true
    this.visible = false
    this.emit('closed')
  }
  isDestroyed = () => this.destroyed
  isVisible = () => this.visible
  isMinimized = () => this.minimized
  isFullScreen = () => this.fullScreen
  isSimpleFullScreen = () => this.fullScreen
  setFullScreen(flag: boolean) {
    this.fullScreen = flag
  }
  setSimpleFullScreen(flag: boolean) {
    this.fullScreen = flag
  }
  getBounds = () => this.bounds
  setBounds(bounds: Partial<Rectangle>) {
    this.bounds = { ...this.bounds, ...bounds }
  }
  setBackgroundColor(color: string) {
    this.backgroundColor = color
  }
  setAlwaysOnTop(flag: boolean) {
    this.alwaysOnTop = flag
  }
  setIgnoreMouseEvents(ignore: boolean) {
    this.clickThrough = ignore
  }
}

function contains({ bounds }: Display, { x, y }: Rectangle): boolean {
  return x >= bounds.x && x < bounds.x + bounds.width && y >= bounds.y && y < bounds.y + bounds.height
}

export function fakeDisplay(id: number, label: string, x: number, more: Partial<Display> = {}): Display {
  const bounds = { x, y: 0, width: 1920, height: 1080 }
  return { id, label, internal: false, bounds, workArea: bounds, ...more }
}

type DialogAnswer = string | string[] | null

type Listener = (event: object, ...args: unknown[]) => unknown

export function createFakeShell(displays: Display[]) {
  const windows: FakeWindow[] = []
  const open = new Set<FakeWindow>()
  const listeners = new Map<string, Listener>()
  const app = new EventEmitter()
  const screen = new EventEmitter()
  const state = {
    displays,
    windows,
    appData: '',
    quits: 0,
    /** `plain` is the fallback without a keyring; `changed` no longer opens what it once closed. */
    keyring: 'missing' as 'works' | 'missing' | 'plain' | 'changed',
    /** Page loads wait for the test. */
    holdLoads: false,
    opened: [] as string[],
    /** Answers of the next dialogs: a path, paths, or null for cancelled. */
    dialogAnswers: [] as (DialogAnswer | Promise<DialogAnswer>)[],
    dialogs: [] as object[],
    fetch: async (_url: string, _init?: RequestInit): Promise<Response> => new Response(null, { status: 500 }),
  }

  async function showDialog(options: object): Promise<string[]> {
    state.dialogs.push(options)
    return [(await state.dialogAnswers.shift()) ?? []].flat()
  }

  const shell: Shell = {
    app: Object.assign(app, {
      isPackaged: false,
      requestSingleInstanceLock: () => true,
      whenReady: async () => {},
      quit: () => {
        state.quits++
        app.emit('will-quit')
      },
      setPath: () => {},
      getPath: () => state.appData,
      setAsDefaultProtocolClient: () => true,
    }) as unknown as Shell['app'],
    BrowserWindow: class extends FakeWindow {
      constructor(options: WindowOptions) {
        super(options, () => state.holdLoads)
        windows.push(this)
        open.add(this)
      }
      override destroy() {
        super.destroy()
        // As in the real shell, whoever listens to the window itself hears it first.
        if (open.delete(this) && open.size === 0) app.emit('window-all-closed')
      }
    } as unknown as Shell['BrowserWindow'],
    screen: Object.assign(screen, {
      getAllDisplays: () => state.displays,
      getPrimaryDisplay: () => state.displays[0]!,
      getDisplayMatching: (bounds: Rectangle) =>
        state.displays.find(display => contains(display, bounds)) ?? state.displays[0]!,
    }) as unknown as Shell['screen'],
    protocol: { registerSchemesAsPrivileged: () => {}, handle: () => {} },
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
      isEncryptionAvailable: () => state.keyring !== 'missing',
      getSelectedStorageBackend: () => (state.keyring === 'plain' ? 'basic_text' : 'gnome_libsecret'),
      encryptString: text => Buffer.from(text).reverse(),
      decryptString(bytes) {
        if (state.keyring === 'changed') throw new Error('Error while decrypting the ciphertext')
        return Buffer.from(bytes).reverse().toString()
      },
    },
    net: { fetch: (url, init) => state.fetch(url, init) },
  }

  return Object.assign(state, {
    shell,
    app,
    screen,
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
