// A window: what it should look like is known at once, and the browser follows in order.
import { EventEmitter } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import type { Protocol } from 'devtools-protocol'
import type { Rectangle, ShellWindow, WindowOptions } from '../api.ts'
import type { Send } from './connection.ts'
import { Contents, type PageTarget } from './contents.ts'
import type { Messages } from './messages.ts'
import type { Origins } from './origins.ts'
import type { Screens } from './screens.ts'

const leaveTimeoutMs = 3000
const defaultSize = { width: 800, height: 600 }

/** What a window needs from the layer. */
export interface WindowSystem {
  readonly headless: boolean
  readonly secret: string
  readonly runtime: string
  readonly messages: Messages
  readonly origins: Origins
  readonly screens: Screens
  readonly browser: Send
  openPage(bounds: Rectangle, window: ChromiumWindow): Promise<PageTarget>
  opened(window: ChromiumWindow): void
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
export function readColor(color: string): Protocol.DOM.RGBA {
  const digits = color.slice(1).replace(/^(.)(.)(.)$/, '$1$1$2$2$3$3')
  const [r = 0, g = 0, b = 0] = (digits.slice(-6).match(/../g) ?? []).map(pair => Number.parseInt(pair, 16))
  return { r, g, b, a: digits.length === 8 ? Number.parseInt(digits.slice(0, 2), 16) / 255 : 1 }
}

export class ChromiumWindow extends EventEmitter implements ShellWindow {
  readonly webContents: Contents
  readonly options: WindowOptions
  readonly #system: WindowSystem
  readonly #page: Promise<PageTarget>
  #bounds: Rectangle
  #visible: boolean
  #minimized = false
  #fullScreen = false
  #destroyed = false
  #closing = false
  #backgroundColor: string
  #alwaysOnTop = false
  #clickThrough = false
  /** What the browser has been told last, and whether that is out of date. */
  #placed = { state: 'normal', bounds: '' }
  #placing = false
  #outdated = false
  #announcedMinimized = false
  #settled: Promise<void> = Promise.resolve()

  constructor(system: WindowSystem, options: WindowOptions) {
    super()
    this.#system = system
    this.options = options
    this.#visible = options.show ?? true
    this.#backgroundColor = options.backgroundColor ?? '#ffffff'
    const { bounds: area } = system.screens.getPrimaryDisplay()
    const { width = defaultSize.width, height = defaultSize.height } = options
    this.#bounds = {
      x: options.x ?? area.x + Math.max(0, Math.round((area.width - width) / 2)),
      y: options.y ?? area.y + Math.max(0, Math.round((area.height - height) / 2)),
      width,
      height,
    }
    this.webContents = new Contents({
      messages: system.messages,
      origins: system.origins,
      secret: system.secret,
      runtime: system.runtime,
      preload: options.webPreferences?.preload,
      onZoom: () => this.#place(),
    })
    system.opened(this)
    this.#page = system.openPage(this.#bounds, this)
    this.#page.then(
      page => {
        this.webContents.attach(page)
        this.#paintBackground()
        this.#place()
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

  /** The page's title once it has one, as a window's title follows it. */
  async title(): Promise<string> {
    const title = await this.webContents.executeJavaScript('document.title').catch(() => '')
    return String(title || (this.options.title ?? ''))
  }

  loadURL(url: string): Promise<void> {
    return this.webContents.loadURL(url)
  }

  show(): void {
    this.showInactive()
    this.focus()
  }

  showInactive(): void {
    this.#visible = true
    this.#place()
  }

  focus(): void {
    if (!this.#system.headless) this.webContents.command('Page.bringToFront').catch(() => {})
  }

  minimize(): void {
    this.#minimized = true
    this.#place()
  }

  restore(): void {
    this.#minimized = false
    this.#place()
  }

  setFullScreen(flag: boolean): void {
    this.#fullScreen = flag
    this.#place()
  }

  isFullScreen(): boolean {
    return this.#fullScreen
  }

  setSimpleFullScreen(flag: boolean): void {
    this.setFullScreen(flag)
  }

  isSimpleFullScreen(): boolean {
    return this.#fullScreen
  }

  getBounds(): Rectangle {
    return { ...(this.#fullScreen ? this.#system.screens.getDisplayMatching(this.#bounds).bounds : this.#bounds) }
  }

  setBounds(bounds: Partial<Rectangle>): void {
    this.#bounds = { ...this.#bounds, ...bounds }
    this.#place()
  }

  /** A size that a user chooses is held to the window's least. */
  moveByUser(bounds: Partial<Rectangle>): void {
    const { minWidth = 0, minHeight = 0 } = this.options
    const wanted = { ...this.#bounds, ...bounds }
    this.setBounds({ ...wanted, width: Math.max(minWidth, wanted.width), height: Math.max(minHeight, wanted.height) })
  }

  setBackgroundColor(color: string): void {
    this.#backgroundColor = color
    this.#paintBackground()
  }

  setAlwaysOnTop(flag: boolean): void {
    this.#alwaysOnTop = flag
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

  async #leave(): Promise<void> {
    const { targetId, send } = await this.#page
    // A page that hangs cannot object.
    const patience = sleep(leaveTimeoutMs, undefined, { ref: false })
    const answer = await Promise.race([
      send('Runtime.evaluate', { expression: mayLeave, returnByValue: true }),
      patience,
    ])
    this.#closing = answer?.result.value !== false
    if (this.#closing) await this.#system.browser('Target.closeTarget', { targetId })
    else this.emit('stay')
  }

  destroy(): void {
    if (this.#destroyed) return
    this.#page
      .then(({ targetId }) => this.#system.browser('Target.closeTarget', { targetId }))
      // It may have gone by itself meanwhile.
      .catch(() => {})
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

  #paintBackground(): void {
    const color = readColor(this.#backgroundColor)
    this.webContents.command('Emulation.setDefaultBackgroundColorOverride', { color }).catch(() => {})
  }

  /** Brings the browser's window up to date; calls meanwhile are joined to one more round. */
  #place(): void {
    this.#outdated = true
    // A window that closes meanwhile needs no place.
    if (!this.#placing) this.#settled = this.#settle().catch(() => {})
  }

  /** Waits until the browser's window is where it was last put: a user acts on what is to be seen. */
  settled(): Promise<void> {
    return this.#settled
  }

  async #settle(): Promise<void> {
    this.#placing = true
    try {
      const { targetId } = await this.#page
      const { windowId } = await this.#system.browser('Browser.getWindowForTarget', { targetId })
      while (this.#outdated && !this.#destroyed) {
        this.#outdated = false
        await this.#placeWindow(windowId)
        await this.#fitPage()
        this.#announce()
      }
    } finally {
      this.#placing = false
    }
  }

  async #placeWindow(windowId: number): Promise<void> {
    const setBounds = (bounds: Protocol.Browser.Bounds) =>
      this.#system.browser('Browser.setWindowBounds', { windowId, bounds })
    const state = !this.#visible || this.#minimized ? 'minimized' : this.#fullScreen ? 'fullscreen' : 'normal'
    const { x: left, y: top, width, height } = this.#bounds
    const bounds = JSON.stringify(this.#bounds)
    if (state === this.#placed.state && (bounds === this.#placed.bounds || state === 'minimized')) return
    // The browser moves and resizes normal windows only.
    if (this.#placed.state !== 'normal') await setBounds({ windowState: 'normal' })
    if (bounds !== this.#placed.bounds) await setBounds({ left, top, width, height })
    if (state !== 'normal') await setBounds({ windowState: state })
    const moved = bounds !== this.#placed.bounds && this.#placed.bounds !== ''
    this.#placed = { state, bounds }
    if (moved) this.emit('move')
  }

  /** Without a display the page fills its whole window, which has no frame then; the zoom is the window's own. */
  async #fitPage(): Promise<void> {
    const zoom = this.webContents.zoomFactor
    const { width, height } = this.getBounds()
    const { scaleFactor } = this.#system.screens.getDisplayMatching(this.#bounds)
    await this.webContents.command('Emulation.setDeviceMetricsOverride', {
      width: Math.round(width / zoom),
      height: Math.round(height / zoom),
      deviceScaleFactor: scaleFactor * zoom,
      mobile: false,
    })
  }

  #announce(): void {
    if (this.#minimized === this.#announcedMinimized) return
    this.#announcedMinimized = this.#minimized
    this.emit(this.#minimized ? 'minimize' : 'restore')
  }
}
