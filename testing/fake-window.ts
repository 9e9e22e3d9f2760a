// Windows and their pages as records, as strict as Electron and with each system's own habits: what is gone can't be
// called any more, and macOS keeps a window below its menu bar unless the program asks otherwise.
import { EventEmitter } from 'node:events'
import type { Display, Rectangle, WebContents, WindowOptions } from '../desktop/shell/api.ts'

/** Every call but `isDestroyed` fails from now on. */
function end(target: object, calls: string[]): void {
  const fail = () => {
    throw new TypeError('Object has been destroyed')
  }
  Object.assign(target, Object.fromEntries(calls.map(name => [name, fail])))
}

class FakePage extends EventEmitter {
  url = ''
  zoomFactor = 1
  muted = false
  destroyed = false
  /** Its `beforeunload` objects, for a draft that can't be saved. */
  refusesToLeave = false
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
  destroy() {
    this.destroyed = true
    end(this, ['getURL', 'send', 'executeJavaScript', 'setZoomFactor', 'setAudioMuted', 'setWindowOpenHandler'])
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

const animationMs = 20

export interface FakeDesktop {
  readonly displays: Display[]
  /** Page loads wait for the test. */
  readonly holdLoads: boolean
  /** The window that hears what is typed. */
  focused?: FakeWindow | undefined
}

export class FakeWindow extends EventEmitter {
  readonly page = new FakePage()
  readonly webContents = this.page as unknown as WebContents
  readonly options: WindowOptions
  bounds: Rectangle
  visible: boolean
  minimized = false
  fullScreen = false
  destroyed = false
  clickThrough = false
  level: 'normal' | 'floating' | 'screen-saver' = 'normal'
  backgroundColor: string | undefined
  /** Settles the page's load, which a test holds back with `shell.holdLoads`. */
  finishLoad: (failure?: Error) => void = () => {}
  #desktop: FakeDesktop
  #isMoving = false
  #levelBefore: FakeWindow['level'] = 'normal'

  constructor(options: WindowOptions, desktop: FakeDesktop) {
    super()
    const { x = 0, y = 0, width = 800, height = 600 } = options
    this.options = options
    this.#desktop = desktop
    this.bounds = this.#place({ x, y, width, height })
    this.visible = options.show !== false
    this.backgroundColor = options.backgroundColor
  }

  get focused(): boolean {
    return this.#desktop.focused === this
  }

  #place(bounds: Rectangle): Rectangle {
    const { frame = true, enableLargerThanScreen = false } = this.options
    const display = displayAt(this.#desktop.displays, bounds)
    if (process.platform !== 'darwin' || !display || (!frame && enableLargerThanScreen)) return bounds
    return { ...bounds, y: Math.max(bounds.y, display.workArea.y) }
  }

  /** Whether nothing else is to be seen on the display, whichever program is in front. */
  covers({ bounds }: Display): boolean {
    const { x, y, width, height } = this.bounds
    const isInPlace = x === bounds.x && y === bounds.y && width === bounds.width && height === bounds.height
    if (!this.visible || this.minimized || !isInPlace) return false
    // On macOS a full screen is a desktop of its own, which any click elsewhere can leave.
    if (process.platform !== 'darwin') return this.fullScreen || this.#isOnlyResized
    return this.level === 'screen-saver' && this.options.roundedCorners === false
  }

  loadURL(url: string): Promise<void> {
    this.page.url = url
    if (!this.#desktop.holdLoads) return Promise.resolve()
    return new Promise((resolve, reject) => {
      this.finishLoad = failure => (failure ? reject(failure) : resolve())
    })
  }
  show() {
    this.visible = true
    this.focus()
  }
  showInactive() {
    this.visible = true
  }
  focus() {
    if (!this.minimized) this.#desktop.focused = this
  }
  #loseFocus() {
    if (this.focused) this.#desktop.focused = undefined
  }
  /** A Mac plays an animation first; until that is over the window tells its old state. */
  #move(finish: () => void) {
    if (process.platform !== 'darwin') return finish()
    if (this.#isMoving) return
    this.#isMoving = true
    setTimeout(() => {
      this.#isMoving = false
      if (!this.destroyed) finish()
    }, animationMs)
  }
  minimize() {
    if (this.minimized) return
    this.#levelBefore = this.level
    this.#move(() => {
      this.minimized = true
      this.#loseFocus()
      this.emit('minimize')
    })
  }
  restore() {
    if (!this.minimized) return
    this.#move(() => {
      this.minimized = false
      if (process.platform === 'darwin') this.level = this.#levelBefore
      if (process.platform === 'win32') this.focus()
      this.emit(process.platform === 'win32' && this.fullScreen ? 'enter-full-screen' : 'restore')
    })
  }
  close() {
    if (!this.page.refusesToLeave) this.destroy()
  }
  destroy() {
    if (this.destroyed) return
    this.destroyed = true
    this.visible = false
    this.#loseFocus()
    this.page.destroy()
    end(this, ['loadURL', 'show', 'showInactive', 'focus', 'minimize', 'restore', 'close', 'isVisible', 'isMinimized'])
    end(this, ['isFullScreen', 'setFullScreen', 'getBounds', 'setBounds', 'setBackgroundColor', 'setAlwaysOnTop'])
    this.emit('closed')
  }
  isDestroyed = () => this.destroyed
  isVisible = () => this.visible
  isMinimized = () => this.minimized
  isFullScreen = () => this.fullScreen
  /** Windows gives a transparent window the size of its display, but never calls it full screen. */
  get #isOnlyResized(): boolean {
    return process.platform === 'win32' && this.options.transparent === true
  }
  setFullScreen(flag: boolean) {
    if (flag && process.platform === 'win32') this.emit('enter-full-screen')
    this.fullScreen = flag && !this.#isOnlyResized
  }
  getBounds = () => this.bounds
  setBounds(bounds: Partial<Rectangle>) {
    this.bounds = this.#place({ ...this.bounds, ...bounds })
  }
  setBackgroundColor(color: string) {
    this.backgroundColor = color
  }
  setAlwaysOnTop(flag: boolean, level: 'floating' | 'screen-saver' = 'floating') {
    this.level = flag ? level : 'normal'
  }
  isAlwaysOnTop = () => this.level !== 'normal'
  setIgnoreMouseEvents(ignore: boolean) {
    this.clickThrough = ignore
  }
}

export function displayAt(displays: Display[], { x, y }: Rectangle): Display | undefined {
  return displays.find(
    ({ bounds }) => x >= bounds.x && x < bounds.x + bounds.width && y >= bounds.y && y < bounds.y + bounds.height,
  )
}
