// The part of Electron's API that the host uses, in Electron's own shape.
// Electron satisfies these types as it is; the layer over Chromium implements them.

export interface Rectangle {
  x: number
  y: number
  width: number
  height: number
}

export interface Display {
  id: number
  label: string
  internal: boolean
  bounds: Rectangle
  /** The bounds without the desktop's own bars. */
  workArea: Rectangle
  /** The screen's own pixels for each unit of the bounds. */
  scaleFactor: number
}

export interface ShellEvent {
  preventDefault(): void
}

interface WebFrame {
  readonly url: string
}

interface KeyInput {
  type: string
  key: string
}

/** What was clicked with the right button, and what can be done there. */
export interface ClickedText {
  isEditable: boolean
  /** Empty when the click went beside the selected text. */
  selectionText: string
  editFlags: { canCut: boolean; canCopy: boolean; canPaste: boolean; canSelectAll: boolean }
}

export interface MenuItem {
  label?: string
  /** The system's own action; each brings its usual key along. */
  role?: 'about' | 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll'
  type?: 'separator'
  enabled?: boolean
  submenu?: MenuItem[]
  click?(): void
}

export interface ShellMenu {
  /** Where the pointer is, in the window that has the focus. */
  popup(): void
}

export interface WebContents {
  getURL(): string
  isDestroyed(): boolean
  send(channel: string, ...args: unknown[]): void
  executeJavaScript(code: string, userGesture?: boolean): Promise<unknown>
  setZoomFactor(factor: number): void
  setAudioMuted(muted: boolean): void
  setWindowOpenHandler(handler: (details: { url: string }) => { action: 'deny' }): void
  on(event: 'will-navigate', listener: (event: ShellEvent & { url: string }) => void): unknown
  on(event: 'before-input-event', listener: (event: ShellEvent, input: KeyInput) => void): unknown
  on(
    event: 'did-start-navigation',
    listener: (details: { url: string; isMainFrame: boolean; isSameDocument: boolean }) => void,
  ): unknown
  on(event: 'console-message', listener: (details: { level: string; message: string }) => void): unknown
  on(event: 'render-process-gone', listener: (event: ShellEvent, details: { reason: string }) => void): unknown
  /** Chromium has a menu of its own there; Electron only tells. */
  on(event: 'context-menu', listener: (event: ShellEvent, clicked: ClickedText) => void): unknown
}

export interface WindowOptions extends Partial<Rectangle> {
  minWidth?: number
  minHeight?: number
  show?: boolean
  frame?: boolean
  roundedCorners?: boolean
  /** macOS otherwise keeps windows below its menu bar. */
  enableLargerThanScreen?: boolean
  transparent?: boolean
  hasShadow?: boolean
  resizable?: boolean
  focusable?: boolean
  skipTaskbar?: boolean
  title?: string
  icon?: string
  backgroundColor?: string
  webPreferences?: {
    preload?: string
    backgroundThrottling?: boolean
    autoplayPolicy?: 'no-user-gesture-required'
    contextIsolation?: boolean
    nodeIntegration?: boolean
    sandbox?: boolean
    zoomMode?: 'default' | 'isolated'
  }
}

/** What every kind of window can do; a dialog takes one as its parent. */
export interface PlainWindow {
  show(): void
  showInactive(): void
  focus(): void
  minimize(): void
  restore(): void
  close(): void
  destroy(): void
  isDestroyed(): boolean
  isVisible(): boolean
  isMinimized(): boolean
}

export interface ShellWindow extends PlainWindow {
  readonly webContents: WebContents
  loadURL(url: string): Promise<void>
  setFullScreen(flag: boolean): void
  isFullScreen(): boolean
  getBounds(): Rectangle
  setBounds(bounds: Partial<Rectangle>): void
  setBackgroundColor(color: string): void
  setAlwaysOnTop(flag: boolean, level?: 'screen-saver'): void
  isAlwaysOnTop(): boolean
  setIgnoreMouseEvents(ignore: boolean): void
  on(event: 'closed' | 'minimize' | 'restore' | 'move' | 'enter-full-screen', listener: () => void): unknown
}

/** A message from a page. The frame is null when it went away before the message was handled. */
export interface PageMessage {
  readonly sender: WebContents
  readonly senderFrame: WebFrame | null
}

export interface SyncPageMessage extends PageMessage {
  returnValue: unknown
}

export interface FileFilter {
  name: string
  extensions: string[]
}

export interface OpenDialogOptions {
  title?: string
  properties?: ('openFile' | 'multiSelections')[]
  filters?: FileFilter[]
}

export interface SaveDialogOptions {
  title?: string
  defaultPath?: string
  filters?: FileFilter[]
}

export interface MessageDialogOptions {
  type?: 'none' | 'info' | 'error' | 'question' | 'warning'
  title?: string
  message: string
  detail?: string
  buttons?: string[]
  defaultId?: number
  cancelId?: number
}

export interface DownloadItem {
  getFilename(): string
  /** Only before the listener that has been given the item returns. */
  setSavePath(path: string): void
  once(event: 'done', listener: (event: ShellEvent, state: 'completed' | 'cancelled' | 'interrupted') => void): unknown
}

export interface Shell {
  app: {
    readonly isPackaged: boolean
    requestSingleInstanceLock(): boolean
    whenReady(): Promise<void>
    quit(): void
    setPath(name: string, path: string): void
    getPath(name: 'appData' | 'userData' | 'sessionData' | 'downloads'): string
    setAsDefaultProtocolClient(scheme: string, path?: string, args?: string[]): boolean
    dock?: { setIcon(path: string): void }
    on(event: 'second-instance', listener: (event: ShellEvent, argv: string[]) => void): unknown
    on(event: 'open-url', listener: (event: ShellEvent, url: string) => void): unknown
    on(event: 'activate' | 'window-all-closed' | 'will-quit', listener: () => void): unknown
    on(event: 'web-contents-created', listener: (event: ShellEvent, contents: WebContents) => void): unknown
    /** Someone asks the whole program to end, from the Dock for example; the layer over Chromium has nobody to ask. */
    on(event: 'before-quit', listener: (event: ShellEvent) => void): unknown
  }
  /** The layer over Chromium has no menus. */
  Menu?: {
    buildFromTemplate(items: MenuItem[]): ShellMenu
    setApplicationMenu(menu: ShellMenu | null): void
  }
  BrowserWindow: new (options: WindowOptions) => ShellWindow
  screen: {
    getAllDisplays(): Display[]
    getPrimaryDisplay(): Display
    getDisplayMatching(bounds: Rectangle): Display
    on(event: 'display-added' | 'display-removed' | 'display-metrics-changed', listener: () => void): unknown
  }
  protocol: {
    registerSchemesAsPrivileged(
      schemes: { scheme: string; privileges: { standard?: boolean; secure?: boolean; supportFetchAPI?: boolean } }[],
    ): void
    handle(scheme: string, handler: (request: Request) => Response | Promise<Response>): void
  }
  ipcMain: {
    handle(channel: string, listener: (event: PageMessage, ...args: unknown[]) => unknown): void
    on(channel: string, listener: (event: SyncPageMessage, ...args: unknown[]) => void): unknown
  }
  dialog: {
    showOpenDialog(window: PlainWindow, options: OpenDialogOptions): Promise<{ canceled: boolean; filePaths: string[] }>
    showSaveDialog(window: PlainWindow, options: SaveDialogOptions): Promise<{ canceled: boolean; filePath: string }>
    showMessageBox(window: PlainWindow, options: MessageDialogOptions): Promise<{ response: number }>
    showErrorBox(title: string, content: string): void
  }
  shell: {
    openExternal(url: string): Promise<void>
    showItemInFolder(path: string): void
  }
  safeStorage: {
    isAsyncEncryptionAvailable(): Promise<boolean>
    /** Linux only; `basic_text` keeps no secret, since there is no keyring. */
    getSelectedStorageBackend?(): string
    encryptStringAsync(text: string): Promise<Buffer>
    decryptStringAsync(encrypted: Buffer): Promise<{ result: string }>
  }
  session: {
    defaultSession: {
      /** The layer over Chromium names no proxy. */
      resolveProxy?(url: string): Promise<string>
      on(event: 'will-download', listener: (event: ShellEvent, item: DownloadItem) => void): unknown
    }
  }
  net: {
    fetch(input: string, init?: RequestInit): Promise<Response>
  }
}
