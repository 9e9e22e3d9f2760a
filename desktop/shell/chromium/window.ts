// A window: what it should look like is known at once, and the browser follows in order.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Protocol } from 'devtools-protocol'
import type { Rectangle, ShellWindow, WindowOptions } from '../api.ts'
import type { Send } from './connection.ts'
import { Contents, type PageTarget } from './contents.ts'
import { Events } from './events.ts'
import type { IsHidden } from './hidden-windows.ts'
import type { Messages } from './messages.ts'
import type { Origins } from './origins.ts'
import type { Pages } from './pages.ts'
import { createPlacement, type Placement, smallest, type Wanted } from './placement.ts'
import type { Screens } from './screens.ts'
import type { Tabs } from './tabs.ts'

const leaveTimeoutMs = 3000
const defaultSize = { width: 800, height: 600 }
/** The browser's sizes are without the title bar, Electron's with it. */
const titleBarHeight = 40
/**
 * GNOME misses the first picture of some windows that come back, and fades them all in by one step with each picture that
 * follows: without these the display stays empty, or faint.
 */
const fadePictures = 40
const fadePictureMs = 30

/** What a window needs from the layer. */
export interface WindowSystem {
  /** Only on a real display. */
  readonly tabs: Tabs | undefined
  readonly secret: string
  readonly runtime: string
  readonly messages: Messages
  readonly origins: Origins
  readonly screens: Screens
  readonly browser: Send
  readonly pages: Pages
  readonly isHidden: IsHidden
  opened(window: ChromiumWindow): void
  /** The browser has changed its place or state. */
  changed(window: ChromiumWindow): void
  closed(window: ChromiumWindow): void
}

/** Asks the page whether it may be left, without a question to the user, as Electron does. */
const mayLeave = `(() => {
  const event = document.createEvent('BeforeUnloadEvent')
  event.initEvent('beforeunload', false, true)
  window.dispatchEvent(event)
  return !event.defaultPrevented && event.returnValue === ''
})()`

/** Colours as Electron takes them: #rgb, #rrggbb and #aarrggbb. */
function readColor(color: string): Protocol.DOM.RGBA {
  const digits = color.slice(1).replace(/^(.)(.)(.)$/, '$1$1$2$2$3$3')
  const [r = 0, g = 0, b = 0] = (digits.slice(-6).match(/../g) ?? []).map(pair => Number.parseInt(pair, 16))
  return { r, g, b, a: digits.length === 8 ? Number.parseInt(digits.slice(0, 2), 16) / 255 : 1 }
}

export class ChromiumWindow extends Events implements ShellWindow {
  readonly webContents: Contents
  readonly options: WindowOptions
  readonly #system: WindowSystem
  readonly #page: Promise<PageTarget>
  #bounds: Rectangle
  #visible: boolean
  #minimized = false
  #fullScreen = false
  /** The display that the host has covered with it. A user may cover any. */
  #covered: number | undefined
  #destroyed = false
  #closing = false
  #backgroundColor: string
  #blueStep = 0
  #alwaysOnTop = false
  #clickThrough = false
  readonly #placement: Placement
  #announced: { minimized: boolean; place: string }

  constructor(system: WindowSystem, options: WindowOptions) {
    super()
    this.#system = system
    this.options = options
    this.#visible = options.show ?? true
    this.#backgroundColor = options.backgroundColor ?? '#ffffff'
    const { workArea: area } = system.screens.getPrimaryDisplay()
    const { width = defaultSize.width, height = defaultSize.height } = options
    const barHeight = system.tabs && options.frame !== false ? titleBarHeight : 0
    this.#bounds = {
      x: options.x ?? area.x + Math.max(0, Math.round((area.width - width) / 2)),
      y: options.y ?? area.y + barHeight + Math.max(0, Math.round((area.height - height) / 2)),
      width,
      height: height - barHeight,
    }
    this.#announced = { minimized: false, place: JSON.stringify(this.#bounds) }
    this.webContents = new Contents({
      messages: system.messages,
      origins: system.origins,
      secret: system.secret,
      runtime: system.runtime,
      preload: options.webPreferences?.preload,
      onFit: () => this.#placement.update(),
    })
    this.webContents.on('loaded', () => this.#placement.refit())
    system.opened(this)
    this.#page = system.pages.open(system.tabs ? smallest : this.#bounds, this)
    this.#placement = createPlacement({
      tabs: system.tabs,
      browser: system.browser,
      page: this.#page,
      wanted: () => this.#wanted(),
      loaded: () => this.webContents.loaded,
      painted: () => this.webContents.painted,
      isHidden: system.isHidden,
      onPlaced: isChanged => {
        if (isChanged) {
          system.changed(this)
          if (system.tabs) this.#drawAgain(fadePictures)
        }
        this.#announce()
      },
      onChanged: (state, bounds) => this.#takeOver(state, bounds),
    })
    this.#page.then(
      page => {
        this.webContents.attach(page)
        this.#paintBackground()
        this.#placement.update()
      },
      () => this.markClosed(),
    )
  }

  get record() {
    return {
      url: this.webContents.getURL(),
      bounds: this.getBounds(),
      visible: this.#visible,
      minimized: this.#minimized,
      fullScreen: this.#fullScreen,
      muted: this.webContents.muted,
      focusable: this.options.focusable ?? true,
      alwaysOnTop: this.#alwaysOnTop,
      clickThrough: this.#clickThrough,
      transparent: this.options.transparent ?? false,
      backgroundColor: this.#backgroundColor,
    }
  }

  /** It is closing or has just closed, and the program may end with it. */
  get isLeaving(): boolean {
    return this.#closing || this.#destroyed
  }

  /** The page's title once it has one, as a window's title follows it. */
  async title(): Promise<string> {
    const question = { expression: 'document.title', returnByValue: true }
    const answer = await this.webContents.command('Runtime.evaluate', question).catch(() => undefined)
    return String(answer?.result.value || (this.options.title ?? ''))
  }

  async loadURL(url: string): Promise<void> {
    const { tabs, screens } = this.#system
    // Wayland puts every window where the pointer is: this one would cover the console.
    if (tabs && !process.env.DISPLAY && this.options.x !== undefined && screens.getAllDisplays().length > 1) {
      throw new Error('当前桌面无法把画面放到投影屏幕上。请安装 Xwayland，重新登录后再试。')
    }
    await this.webContents.loadURL(url)
  }

  show(): void {
    this.showInactive()
    this.focus()
  }

  showInactive(): void {
    this.#visible = true
    this.#placement.update()
  }

  focus(): void {
    if (this.#system.tabs) this.webContents.command('Page.bringToFront').catch(() => {})
  }

  minimize(): void {
    this.#minimized = true
    this.#placement.update()
  }

  restore(): void {
    this.#minimized = false
    this.#placement.update()
  }

  setFullScreen(flag: boolean): void {
    this.#fullScreen = flag
    this.#covered = flag ? this.#system.screens.getDisplayMatching(this.#bounds).id : undefined
    this.#placement.update()
  }

  isFullScreen(): boolean {
    return this.#fullScreen
  }

  getBounds(): Rectangle {
    return { ...(this.#fullScreen ? this.#system.screens.getDisplayMatching(this.#bounds).bounds : this.#bounds) }
  }

  setBounds(bounds: Partial<Rectangle>): void {
    this.#bounds = { ...this.#bounds, ...bounds }
    this.#placement.update()
  }

  /** A size that a user chooses is held to the window's least. */
  #hold(bounds: Rectangle): Rectangle {
    const { minWidth = 0, minHeight = 0 } = this.options
    return { ...bounds, width: Math.max(minWidth, bounds.width), height: Math.max(minHeight, bounds.height) }
  }

  moveByUser(bounds: Partial<Rectangle>): void {
    this.setBounds(this.#hold({ ...this.#bounds, ...bounds }))
  }

  setBackgroundColor(color: string): void {
    this.#backgroundColor = color
    this.#paintBackground()
  }

  setAlwaysOnTop(flag: boolean): void {
    this.#alwaysOnTop = flag
  }

  isAlwaysOnTop(): boolean {
    return this.#alwaysOnTop
  }

  setIgnoreMouseEvents(ignore: boolean): void {
    this.#clickThrough = ignore
  }

  isDestroyed(): boolean {
    return this.#destroyed
  }

  isVisible(): boolean {
    return this.#visible
  }

  isMinimized(): boolean {
    return this.#minimized
  }

  close(): void {
    if (this.#closing || this.#destroyed) return
    this.#closing = true
    this.#leave().catch(() => this.destroy())
  }

  /** Closes in order, whatever the page has to say against it. */
  closeUnasked(): void {
    this.#closing = true
    this.#page.then(this.#system.pages.close).catch(() => this.destroy())
  }

  async #leave(): Promise<void> {
    const page = await this.#page
    // A page that hangs cannot object.
    const patience = sleep(leaveTimeoutMs, undefined, { ref: false })
    const answer = await Promise.race([
      page.send('Runtime.evaluate', { expression: mayLeave, returnByValue: true }),
      patience,
    ])
    this.#closing = answer?.result.value !== false
    if (this.#closing) await this.#system.pages.close(page)
    else this.emit('stay')
  }

  destroy(): void {
    if (this.#destroyed) return
    this.#page.then(this.#system.pages.close).catch(() => {})
    this.markClosed()
  }

  /** The window has gone, on whatever road. */
  markClosed(): void {
    if (this.#destroyed) return
    this.#destroyed = true
    this.webContents.destroy()
    setImmediate(() => {
      this.emit('closed')
      this.#system.closed(this)
    })
  }

  /** The browser draws a page anew when the colour behind it changes, be it by a step that nobody sees. */
  #drawAgain(times: number): void {
    if (!times || this.#destroyed) return
    this.#blueStep = 1 - this.#blueStep
    this.#paintBackground()
    setTimeout(() => this.#drawAgain(times - 1), fadePictureMs).unref()
  }

  #paintBackground(): void {
    const color = readColor(this.#backgroundColor)
    color.b ^= this.#blueStep
    this.webContents.command('Emulation.setDefaultBackgroundColorOverride', { color }).catch(() => {})
  }

  #wanted(): Wanted {
    const { width, height } = this.getBounds()
    return {
      state: !this.#visible || this.#minimized ? 'minimized' : this.#fullScreen ? 'fullscreen' : 'normal',
      bounds: { ...this.#bounds },
      covered: this.#system.screens.getAllDisplays().find(({ id }) => id === this.#covered)?.bounds,
      size: { width, height },
      scaleFactor: this.#system.screens.getDisplayMatching(this.#bounds).scaleFactor,
      zoom: this.webContents.zoomFactor,
      muted: this.webContents.muted,
    }
  }

  /** What the user has done to the window, as the browser tells it. */
  #takeOver(state: Wanted['state'], bounds: Rectangle): void {
    // A hidden window is a minimised one to the browser; a user who brings it back shows it.
    if (state !== 'minimized') this.#visible = true
    this.#minimized = state === 'minimized' && this.#visible
    if (state !== 'minimized') this.#fullScreen = state === 'fullscreen'
    this.#bounds = this.#hold(bounds)
    this.#announce()
  }

  /** Waits until the browser's window is where it was last put: a user acts on what is to be seen. */
  settled(): Promise<void> {
    return this.#placement.settled()
  }

  /** Looks whether the user has moved, minimised or restored the window. */
  async follow(): Promise<void> {
    try {
      const { covered, bounds } = this.#wanted()
      // Its display may have another place since it is no longer mirrored.
      if (covered && (covered.x !== bounds.x || covered.y !== bounds.y)) this.setBounds(covered)
      await this.#placement.follow()
    } catch {
      // It is closing, or no display is known just now.
    }
  }

  /** Tells the host what has changed since the last time, whoever did it. */
  #announce(): void {
    const before = this.#announced
    this.#announced = { minimized: this.#minimized, place: JSON.stringify(this.#bounds) }
    if (before.minimized !== this.#minimized) this.emit(this.#minimized ? 'minimize' : 'restore')
    if (before.place !== this.#announced.place) this.emit('move')
  }
}
