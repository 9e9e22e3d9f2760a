// One output window from its opening to its end: it loads its page, covers its display with it, and notices when people
// put it away or its page crashes.
import { randomUUID } from 'node:crypto'
import type { DisplayRole } from '../common/projection-status.ts'
import { bridgeFile, privateOrigin } from './application.ts'
import { consoleDisplay, describeConnected } from './chosen-displays.ts'
import { cover, coveringOptions, isCovering, restoreTakesKeyboard, uncover } from './cover-display.ts'
import { type Host, readRecord } from './host.ts'
import { nameInLog } from './program-log.ts'
import type { Display } from './shell/api.ts'

export interface OutputWindow {
  readonly role: DisplayRole
  /** Names this very window in the receipts of its page. */
  readonly receiptId: string
  /** Settles with the page's load, or when the window closes before; fails only for the display's current window. */
  readonly ready: Promise<void>
  isLoaded(): boolean
  /** It is to be seen, as soon as its page has loaded. */
  isWanted(): boolean
  isOnScreen(): boolean
  /** It has closed, or another one has taken its place. */
  isOver(): boolean
  /** The operator has chosen another background for the stream since it opened. */
  hasOldBackground(): boolean
  setMuted(isMuted: boolean): void
  show(): void
  /** Its display may have another size or place now. */
  followDisplay(): void
  minimize(): void
  close(): void
}

/** What happens in one window and concerns them all. */
interface OutputEvents {
  /** Its page has loaded or failed, or it has closed. */
  changed(): void
  /** Somebody has put it away, or brought it back. */
  minimized(): void
  restored(): void
  /** The host has brought it back, and now it hears what the operator types. */
  tookKeyboard(): void
  /** The last time, in epoch milliseconds. */
  displaysChangedAt(): number
  /** Answers when the window that takes its place has its page; nothing if there is to be none. */
  crashed(): Promise<void> | undefined
}

/** Windows 11 minimises the windows of a display that goes or changes, up to 0.6 s before it tells of that. */
const doubtMs = 1000
/** Or seconds after it. */
const unrestMs = 5000

function isTransparent({ library }: Host, role: DisplayRole): boolean {
  if (role !== 'broadcast') return false
  const setting = readRecord(library, 'preferences', 'hanxing-broadcast-background-v1')
  try {
    return typeof setting === 'string' && JSON.parse(setting)?.mode === 'transparent'
  } catch {
    return false
  }
}

export function openOutputWindow(
  host: Host,
  { id, bounds }: Display,
  role: DisplayRole,
  events: OutputEvents,
): OutputWindow {
  const receiptId = randomUUID()
  const transparent = isTransparent(host, role)
  const window = new host.shell.BrowserWindow({
    ...bounds,
    ...coveringOptions,
    show: false,
    title: `${host.text('岚光投影')} · ${host.text('投影窗口')}`,
    transparent,
    resizable: !transparent,
    hasShadow: !transparent,
    backgroundColor: transparent ? '#00000000' : '#000000',
    webPreferences: {
      preload: bridgeFile,
      sandbox: true,
      backgroundThrottling: false,
      autoplayPolicy: 'no-user-gesture-required',
    },
  })
  const name = `${describeConnected(host).find(display => display.id === id)?.name} ${role}`
  nameInLog(window.webContents, name)
  let isLoaded = false
  let isWanted = true
  let isOver = false
  /** What the host has asked of the window last, until it tells that it is done: a Mac plays an animation first. */
  let awaited: 'minimize' | 'restore' | undefined
  let doubt: NodeJS.Timeout | undefined

  /** Whoever minimises what covers the console wants that back, whatever the displays do meanwhile. */
  const isOffConsole = () => window.isMinimized() && consoleDisplay(host) === id

  function close(): void {
    isOver = true
    window.destroy()
  }

  function reveal(): void {
    if (isOver || !isLoaded || !isWanted || window.isDestroyed()) return
    const display = host.shell.screen.getAllDisplays().find(connected => connected.id === id)
    if (!display) {
      close()
      return
    }
    if (isCovering(window, display)) return
    const wasMinimized = window.isMinimized()
    if (wasMinimized) {
      clearTimeout(doubt)
      window.restore()
      awaited = window.isMinimized() ? 'restore' : undefined
    }
    window.setBounds(display.bounds)
    if (consoleDisplay(host) === id) window.show()
    else window.showInactive()
    cover(window)
    if (wasMinimized && restoreTakesKeyboard()) events.tookKeyboard()
  }

  function putAway(): void {
    if (!window.isVisible() || window.isMinimized()) return
    uncover(window)
    awaited = 'minimize'
    window.minimize()
  }

  /** A person has minimised it, or the system, which means nothing by that. */
  function minimizedByOthers(): void {
    const minimizedAt = Date.now()
    clearTimeout(doubt)
    doubt = setTimeout(() => {
      const isBySystem = !isOffConsole() && minimizedAt - events.displaysChangedAt() < unrestMs
      if (isWanted && window.isMinimized() && !isBySystem) events.minimized()
      else reveal()
    }, doubtMs)
  }

  function broughtBack(): void {
    if (isWanted) return
    // The next turn tells a restore by the user from one that the host is just making.
    setImmediate(() => {
      if (!isOver && !isWanted && !window.isMinimized()) events.restored()
    })
  }

  window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }))
  window.webContents.on('before-input-event', (event, input) => {
    if (input.type !== 'keyDown' || input.key !== 'Escape') return
    event.preventDefault()
    events.minimized()
  })
  window.on('minimize', () => {
    if (!awaited && isWanted && window.isMinimized()) {
      minimizedByOthers()
      return
    }
    if (awaited === 'minimize') awaited = undefined
    // It may be wanted again by now.
    reveal()
  })
  window.on('restore', () => {
    const byHost = awaited === 'restore'
    awaited = undefined
    if (!byHost) broughtBack()
    // The animation has ended with the level that the window had when it was put away.
    else if (isWanted) reveal()
    else putAway()
  })
  // Windows tells this, and no restore, of a window that was put away in full screen.
  window.on('enter-full-screen', broughtBack)
  window.webContents.on('render-process-gone', (_event, details) => {
    console.error('投影窗口已崩溃', name, new Date().toLocaleString(), details)
    const replaced = isOver ? undefined : events.crashed()
    if (!replaced) return
    isOver = true
    // Until then it covers the desktop.
    replaced.finally(close)
  })
  const closed = new Promise<void>(resolve => {
    window.on('closed', () => {
      isOver = true
      clearTimeout(doubt)
      events.changed()
      resolve()
    })
  })

  async function load(): Promise<void> {
    try {
      // A window that closes while it loads still answers whoever waits for it.
      await Promise.race([window.loadURL(`${privateOrigin}/projection.html?role=${role}#${receiptId}`), closed])
      if (isOver) return
      isLoaded = true
      reveal()
    } catch (error) {
      if (isOver) return
      close()
      throw error
    } finally {
      events.changed()
    }
  }

  const ready = load()
  // Not everyone who opens a window waits for it.
  ready.catch(() => {})

  return {
    role,
    receiptId,
    ready,
    isLoaded: () => isLoaded,
    isWanted: () => isWanted,
    // A Mac calls a window minimised until its animation is over.
    isOnScreen: () => isLoaded && isWanted,
    isOver: () => isOver,
    hasOldBackground: () => transparent !== isTransparent(host, role),
    setMuted: isMuted => window.webContents.setAudioMuted(isMuted),
    show() {
      isWanted = true
      reveal()
    },
    followDisplay() {
      if (!isOffConsole()) reveal()
    },
    minimize() {
      isWanted = false
      putAway()
    },
    close,
  }
}
