// The output windows: one full-screen window on each target display, their sound, and the status record
// that the console follows.
import { randomUUID } from 'node:crypto'
import type { DisplayRole, DisplayStatus, OutputStatus, ProjectionStatus } from '../common/projection-status.ts'
import { bridgeFile, privateOrigin, version } from './application.ts'
import { cover, coveringOptions, isCovering, uncover } from './cover-display.ts'
import {
  chooseTargets,
  type DisplayChoice,
  type DisplayRoles,
  describeDisplays,
  readChoice,
  roleOf,
  type Selection,
  storedRoles,
} from './displays.ts'
import { type Host, pushToConsole, readRecord } from './host.ts'
import { followDisplays, renumber } from './known-displays.ts'
import type { Display, ShellWindow } from './shell/api.ts'

interface OutputWindow {
  window: ShellWindow
  role: DisplayRole
  transparent: boolean
  /** Its page has finished loading. */
  loaded: boolean
  /** The host wants it visible. */
  show: boolean
  /** Names this very window in the receipts of its page. */
  receiptId: string
  /** Settles with the page's load; fails only for the display's current window. */
  ready: Promise<void>
}

export interface ProjectionWindows {
  showProjection(): Promise<void>
  minimizeProjection(): void
  closeAll(): void
  recoverProjectionScreen(id: unknown): Promise<void>
  /** False when the new choice stands but its windows could not be opened. */
  saveSelection(ids: unknown, roles: unknown): Promise<boolean>
  projectionState(): ProjectionStatus
  reportStatus(): void
  refreshBroadcastWindows(): void
  displayChanged(): void
  targetDisplays(): Display[]
  displayRole(display: Display): DisplayRole
}

const transparencyKey = 'hanxing-broadcast-background-v1'

/** What crashes a page again so soon would do so for ever: then the operator has to see it. */
const crashPauseMs = 10_000

const tellUnopened = (error: unknown) => console.error('无法打开所选投影屏幕', error)

export function createProjectionWindows(
  host: Host,
  saved: { selection: Selection; roles: unknown },
): ProjectionWindows {
  const { screen } = host.shell
  const projectionWindows = new Map<number, OutputWindow>()
  /** When the page of a display was lost last. */
  const crashes = new Map<number, number>()
  let connected = screen.getAllDisplays()
  /** Displays that went away with their picture, which they get back when they return. */
  let unplugged: number[] = []
  let selection = saved.selection
  let roles: DisplayRoles = storedRoles(saved.roles)
  const renumbered = followDisplays({ selection, roles }, host.text)
  followNumbers()

  function connectedDisplay(id: unknown): Display | undefined {
    return screen.getAllDisplays().find(display => display.id === id)
  }

  function consoleDisplay(): number | undefined {
    const { consoleWindow } = host
    return consoleWindow && !consoleWindow.isDestroyed()
      ? screen.getDisplayMatching(consoleWindow.getBounds()).id
      : undefined
  }

  /** A display that comes back under another number is still the one that was chosen, with its role. */
  function followNumbers(): void {
    // The console opens on the first display.
    const isConsole = (id: number) => id === (consoleDisplay() ?? screen.getPrimaryDisplay().id)
    const changed = renumbered(connected, { selection, roles }, isConsole)
    if (!changed.length) return
    for (const change of changed) {
      ;({ selection, roles } = renumber({ selection, roles }, change))
      unplugged = unplugged.map(id => (id === change[0] ? change[1] : id))
    }
    try {
      store({ selection, roles })
    } catch (error) {
      console.error('无法保存投影屏幕设置', error)
    }
  }

  function store(choice: DisplayChoice): void {
    host.library.commit([
      { space: 'preferences', key: 'projection-displays', type: 'put', value: choice.selection },
      { space: 'preferences', key: 'projection-display-roles', type: 'put', value: choice.roles },
    ])
  }

  function targetDisplays(): Display[] {
    return chooseTargets(screen.getAllDisplays(), selection, consoleDisplay())
  }

  /**
   * One audience window alone plays sound: the first in the order of the displays, whichever are there. One that still
   * loads would be silent.
   */
  function chooseSound(): void {
    const audience = screen.getAllDisplays().filter(({ id }) => projectionWindows.get(id)?.role === 'audience')
    const sounding = audience.find(({ id }) => projectionWindows.get(id)?.loaded) ?? audience[0]
    for (const [id, { window }] of projectionWindows) window.webContents.setAudioMuted(id !== sounding?.id)
  }

  function describeConnected(): DisplayStatus[] {
    return describeDisplays(
      screen.getAllDisplays(),
      { console: consoleDisplay(), primary: screen.getPrimaryDisplay().id },
      host.text,
    )
  }

  function onScreen({ loaded, show, window }: OutputWindow): boolean {
    return loaded && show && window.isVisible() && !window.isMinimized()
  }

  function outputStatus(): OutputStatus {
    const outputs = [...projectionWindows.values()]
    if (outputs.some(output => output.show && !output.loaded)) return 'opening'
    if (outputs.some(onScreen)) return 'visible'
    return outputs.length > 0 ? 'minimized' : 'closed'
  }

  function projectionState(): ProjectionStatus {
    return {
      version,
      status: outputStatus(),
      displays: describeConnected(),
      selection,
      roles,
      targetIds: targetDisplays().map(({ id }) => id),
      visible: [...projectionWindows]
        .filter(([, output]) => onScreen(output))
        .map(([id, { receiptId }]) => ({ id, receiptId })),
    }
  }

  function reportStatus(): void {
    if (host.consoleWindow) pushToConsole(host, 'projection:status', projectionState())
  }

  function broadcastTransparent(): boolean {
    const setting = readRecord(host.library, 'preferences', transparencyKey)
    try {
      return typeof setting === 'string' && JSON.parse(setting)?.mode === 'transparent'
    } catch {
      return false
    }
  }

  const isWanted = (id: number): boolean => projectionWindows.get(id)?.show === true

  function revealProjection(display: Display, { window, loaded, show }: OutputWindow): void {
    if (!loaded || !show || window.isDestroyed() || isCovering(window, display)) return
    if (window.isMinimized()) window.restore()
    window.setBounds(display.bounds)
    if (consoleDisplay() === display.id) window.show()
    else window.showInactive()
    cover(window)
  }

  /** Without another display the output stands in front of the console. */
  function coversConsole(): boolean {
    return !selection && isWanted(consoleDisplay() ?? Number.NaN)
  }

  function minimizeProjection(): void {
    // Who only wants the console back still misses the picture on the display that has gone.
    if (!coversConsole()) unplugged = []
    // Resets all flags first: the minimise event of each window would otherwise call this again.
    for (const output of projectionWindows.values()) output.show = false
    for (const { window } of projectionWindows.values()) {
      if (!window.isVisible() || window.isMinimized()) continue
      uncover(window)
      window.minimize()
    }
    reportStatus()
  }

  function closeWhere(test: (id: number) => boolean): void {
    const closing = [...projectionWindows].filter(([id]) => test(id))
    // All are forgotten first: none gets the sound of one that closes just before it.
    for (const [id] of closing) projectionWindows.delete(id)
    for (const [, { window }] of closing) window.destroy()
  }

  const closeProjection = (id: number): void => closeWhere(other => other === id)

  async function loadPage(id: number, output: OutputWindow, closed: Promise<void>): Promise<void> {
    const isCurrent = () => projectionWindows.get(id) === output
    const address = `${privateOrigin}/projection.html?role=${output.role}#${output.receiptId}`
    try {
      // A window that closes while it loads still answers whoever waits for it.
      await Promise.race([output.window.loadURL(address), closed])
      if (!isCurrent()) return
      output.loaded = true
      chooseSound()
      const display = connectedDisplay(id)
      if (display) revealProjection(display, output)
      else closeProjection(id)
    } catch (error) {
      if (!isCurrent()) return
      closeProjection(id)
      throw error
    } finally {
      reportStatus()
    }
  }

  function createProjection(display: Display): OutputWindow {
    const role = roleOf(roles, display)
    const transparent = role === 'broadcast' && broadcastTransparent()
    const window = new host.shell.BrowserWindow({
      ...display.bounds,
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
    const output: OutputWindow = {
      window,
      role,
      transparent,
      loaded: false,
      show: true,
      receiptId: randomUUID(),
      ready: Promise.resolve(),
    }
    projectionWindows.set(display.id, output)
    chooseSound()
    window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }))
    window.webContents.on('before-input-event', (event, input) => {
      if (input.type !== 'keyDown' || input.key !== 'Escape') return
      event.preventDefault()
      minimizeProjection()
    })
    window.on('minimize', () => {
      if (output.show && window.isMinimized()) minimizeProjection()
    })
    window.on('restore', () => {
      if (output.show) return
      // The next turn tells a restore by the user from one that the host is just making.
      setImmediate(() => {
        if (projectionWindows.get(display.id) !== output || output.show || window.isMinimized()) return
        showProjection().catch(tellUnopened)
      })
    })
    // The congregation doesn't wait until somebody notices. The former window covers the desktop meanwhile.
    window.webContents.on('render-process-gone', () => {
      const lastCrash = crashes.get(display.id) ?? 0
      if (projectionWindows.get(display.id) !== output || !output.show || Date.now() - lastCrash < crashPauseMs) return
      crashes.set(display.id, Date.now())
      const { ready } = createProjection(display)
      reportStatus()
      ready.catch(tellUnopened).finally(() => window.destroy())
    })
    const closed = new Promise<void>(resolve => {
      window.on('closed', () => {
        if (projectionWindows.get(display.id) === output) projectionWindows.delete(display.id)
        chooseSound()
        reportStatus()
        resolve()
      })
    })
    output.ready = loadPage(display.id, output, closed)
    // Not everyone who opens a window waits for it.
    output.ready.catch(() => {})
    return output
  }

  async function showProjection(): Promise<void> {
    const targets = targetDisplays()
    // Another display that takes the place of one that has gone keeps the picture, but not the operator's own.
    if (!selection && targets.some(({ id }) => id !== consoleDisplay())) unplugged = []
    closeWhere(id => !targets.some(display => display.id === id))
    const outputs = targets.map(display => {
      if (projectionWindows.get(display.id)?.role !== roleOf(roles, display)) closeProjection(display.id)
      const output = projectionWindows.get(display.id) ?? createProjection(display)
      output.show = true
      revealProjection(display, output)
      return output
    })
    reportStatus()
    const loads = await Promise.allSettled(outputs.map(({ ready }) => ready))
    const failure = loads.find(load => load.status === 'rejected')
    if (failure) throw failure.reason
  }

  async function recoverProjectionScreen(id: unknown): Promise<void> {
    if (host.nativePlaying) throw new Error(host.text('请先结束 PowerPoint 原生放映。'))
    const display = targetDisplays().find(target => target.id === id)
    if (!display) throw new Error(host.text('这个投影屏幕尚未连接，请检查连接。'))
    closeProjection(display.id)
    await createProjection(display).ready
  }

  async function saveSelection(ids: unknown, newRoles: unknown): Promise<boolean> {
    const choice = readChoice({ ids, roles: newRoles }, { selection, roles }, describeConnected(), host.text)
    store(choice)
    const shown = [...projectionWindows.keys()].some(isWanted)
    ;({ selection, roles } = choice)
    if (shown) {
      try {
        await showProjection()
      } catch (error) {
        tellUnopened(error)
        return false
      }
    } else {
      const targets = targetDisplays()
      closeWhere(id => !targets.some(display => display.id === id))
    }
    reportStatus()
    return true
  }

  function displayChanged(): void {
    const targetsBefore = chooseTargets(connected, selection, consoleDisplay())
    connected = screen.getAllDisplays()
    unplugged.push(...[...projectionWindows.keys()].filter(id => isWanted(id) && !connectedDisplay(id)))
    followNumbers()
    if (!host.consoleWindow) return
    const wasShown = [...projectionWindows.keys()].some(isWanted)
    closeWhere(id => !connectedDisplay(id))
    for (const display of connected) {
      const output = projectionWindows.get(display.id)
      // The display may have another size or place now.
      if (output) revealProjection(display, output)
    }
    const added = targetDisplays().filter(({ id }) => !targetsBefore.some(target => target.id === id))
    const isAwaited = ({ id }: Display) =>
      unplugged.includes(id) ||
      // A chosen display that was away when the others got their picture gets it now.
      (selection && wasShown) ||
      // So does a projector that is plugged in late. A new primary display is the operator's own.
      (coversConsole() && id !== screen.getPrimaryDisplay().id)
    if (added.some(isAwaited)) showProjection().catch(tellUnopened)
    unplugged = unplugged.filter(id => !connectedDisplay(id))
    chooseSound()
    reportStatus()
  }

  function refreshBroadcastWindows(): void {
    const transparent = broadcastTransparent()
    for (const [id, old] of [...projectionWindows]) {
      if (old.role !== 'broadcast' || old.transparent === transparent) continue
      closeProjection(id)
      const display = connectedDisplay(id)
      if (!display) continue
      const output = createProjection(display)
      output.show = old.show
      output.ready.catch(error => console.error('无法更新直播窗口', error))
    }
    reportStatus()
  }

  return {
    showProjection,
    minimizeProjection,
    closeAll() {
      unplugged = []
      closeWhere(() => true)
    },
    recoverProjectionScreen,
    saveSelection,
    projectionState,
    reportStatus,
    refreshBroadcastWindows,
    displayChanged,
    targetDisplays,
    displayRole: display => roleOf(roles, display),
  }
}
