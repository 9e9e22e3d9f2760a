// The output windows as a whole: which displays have one now, which one plays sound, and the status record that the
// console follows.
import type { DisplayRole, OutputStatus, ProjectionStatus } from '../common/projection-status.ts'
import { version } from './application.ts'
import { consoleDisplay, createChosenDisplays, describeConnected } from './chosen-displays.ts'
import type { Selection } from './displays.ts'
import { type Host, pushToConsole } from './host.ts'
import { type OutputWindow, openOutputWindow } from './output-window.ts'
import type { Display } from './shell/api.ts'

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

/** What crashes a page again so soon would do so for ever: then the operator has to see it. */
const crashPauseMs = 10_000

const tellUnopened = (error: unknown) => console.error('无法打开所选投影屏幕', error)

export function createProjectionWindows(
  host: Host,
  saved: { selection: Selection; roles: unknown },
): ProjectionWindows {
  const { screen } = host.shell
  const chosen = createChosenDisplays(host, saved)
  const { targetDisplays, displayRole } = chosen
  /** By the number of their display. */
  const outputs = new Map<number, OutputWindow>()
  /** When the page of a display was lost last. */
  const crashes = new Map<number, number>()
  /** Displays that went away with their picture, which they get back when they return. */
  let unplugged: number[] = []
  let displaysChangedAt = 0

  const isWanted = (id: number): boolean => outputs.get(id)?.isWanted() === true
  const isAnyWanted = (): boolean => [...outputs.keys()].some(isWanted)

  const isConsoleCovered = (): boolean => isWanted(consoleDisplay(host) ?? Number.NaN)
  /** Without another display the output stands in front of the console. */
  const coversConsole = (): boolean => !chosen.choice().selection && isConsoleCovered()

  function outputStatus(): OutputStatus {
    const windows = [...outputs.values()]
    if (windows.some(output => output.isWanted() && !output.isLoaded())) return 'opening'
    if (windows.some(output => output.isOnScreen())) return 'visible'
    return windows.length > 0 ? 'minimized' : 'closed'
  }

  function projectionState(): ProjectionStatus {
    return {
      version,
      status: outputStatus(),
      displays: describeConnected(host),
      ...chosen.choice(),
      targetIds: targetDisplays().map(({ id }) => id),
      visible: [...outputs]
        .filter(([, output]) => output.isOnScreen())
        .map(([id, { receiptId }]) => ({ id, receiptId })),
    }
  }

  function reportStatus(): void {
    if (host.consoleWindow) pushToConsole(host, 'projection:status', projectionState())
  }

  /**
   * One audience window alone plays sound: the first in the order of the displays, whichever are there. One that still
   * loads would be silent.
   */
  function chooseSound(): void {
    const audience = screen.getAllDisplays().filter(({ id }) => outputs.get(id)?.role === 'audience')
    const sounding = audience.find(({ id }) => outputs.get(id)?.isLoaded()) ?? audience[0]
    for (const [id, output] of outputs) output.setMuted(id !== sounding?.id)
  }

  function windowChanged(): void {
    for (const [id, output] of outputs) if (output.isOver()) outputs.delete(id)
    chooseSound()
    reportStatus()
  }

  function open(display: Display): OutputWindow {
    const output = openOutputWindow(host, display, displayRole(display), {
      changed: windowChanged,
      minimized: minimizeProjection,
      restored: () => void showProjection().catch(tellUnopened),
      tookKeyboard() {
        // It would come before the picture that covers it.
        if (!isConsoleCovered()) host.consoleWindow?.focus()
      },
      displaysChangedAt: () => displaysChangedAt,
      crashed: () => replaceCrashed(display),
    })
    outputs.set(display.id, output)
    chooseSound()
    return output
  }

  /** The congregation doesn't wait until somebody notices. */
  function replaceCrashed(display: Display): Promise<void> | undefined {
    if (Date.now() - (crashes.get(display.id) ?? 0) < crashPauseMs) return undefined
    crashes.set(display.id, Date.now())
    const wasWanted = isWanted(display.id)
    const output = open(display)
    if (!wasWanted) output.minimize()
    reportStatus()
    return output.ready.catch(tellUnopened)
  }

  function close(ids: number[]): void {
    const closing = ids.map(id => outputs.get(id))
    // All are forgotten first: none gets the sound of one that closes just before it.
    for (const id of ids) outputs.delete(id)
    for (const output of closing) output?.close()
  }

  function closeAllBut(displays: Display[]): void {
    close([...outputs.keys()].filter(id => !displays.some(display => display.id === id)))
  }

  function reopen(display: Display): OutputWindow {
    close([display.id])
    return open(display)
  }

  async function showProjection(): Promise<void> {
    const targets = targetDisplays()
    // Another display that takes the place of one that has gone keeps the picture, but not the operator's own.
    if (!chosen.choice().selection && targets.some(({ id }) => id !== consoleDisplay(host))) unplugged = []
    closeAllBut(targets)
    const shown = targets.map(display => {
      const current = outputs.get(display.id)
      const output = current?.role === displayRole(display) ? current : reopen(display)
      output.show()
      return output
    })
    reportStatus()
    const loads = await Promise.allSettled(shown.map(({ ready }) => ready))
    const failure = loads.find(load => load.status === 'rejected')
    if (failure) throw failure.reason
    // A display that came meanwhile may have taken the picture: then its window is the one to wait for.
    const others = [...outputs].filter(([id]) => !targets.some(display => display.id === id))
    await Promise.allSettled(others.map(([, { ready }]) => ready))
  }

  function minimizeProjection(): void {
    // Who only wants the console back still misses the picture on the display that has gone.
    if (!coversConsole()) unplugged = []
    for (const output of outputs.values()) output.minimize()
    reportStatus()
  }

  async function recoverProjectionScreen(id: unknown): Promise<void> {
    if (host.nativePlaying) throw new Error(host.text('请先结束 PowerPoint 原生放映。'))
    const display = targetDisplays().find(target => target.id === id)
    if (!display) throw new Error(host.text('这个投影屏幕尚未连接，请检查连接。'))
    await reopen(display).ready
  }

  async function saveSelection(ids: unknown, roles: unknown): Promise<boolean> {
    chosen.choose(ids, roles)
    try {
      if (isAnyWanted()) await showProjection()
      else closeAllBut(targetDisplays())
    } catch (error) {
      tellUnopened(error)
      return false
    }
    reportStatus()
    return true
  }

  function displayChanged(): void {
    displaysChangedAt = Date.now()
    const { added, renumbered } = chosen.update()
    const connected = screen.getAllDisplays()
    const isConnected = (id: number) => connected.some(display => display.id === id)
    unplugged.push(...[...outputs.keys()].filter(id => isWanted(id) && !isConnected(id)))
    for (const [from, to] of renumbered) unplugged = unplugged.map(id => (id === from ? to : id))
    if (!host.consoleWindow) return
    const wasShown = isAnyWanted()
    closeAllBut(connected)
    for (const output of outputs.values()) output.followDisplay()
    const isAwaited = ({ id }: Display) =>
      unplugged.includes(id) ||
      // A chosen display that was away when the others got their picture gets it now.
      (chosen.choice().selection && wasShown) ||
      // So does a projector that is plugged in late. A new primary display is the operator's own.
      (coversConsole() && id !== screen.getPrimaryDisplay().id)
    if (added.some(isAwaited)) showProjection().catch(tellUnopened)
    unplugged = unplugged.filter(id => !isConnected(id))
    chooseSound()
    reportStatus()
  }

  function refreshBroadcastWindows(): void {
    for (const display of screen.getAllDisplays()) {
      const old = outputs.get(display.id)
      if (!old?.hasOldBackground()) continue
      const output = reopen(display)
      if (!old.isWanted()) output.minimize()
      output.ready.catch(error => console.error('无法更新直播窗口', error))
    }
    reportStatus()
  }

  return {
    showProjection,
    minimizeProjection,
    closeAll() {
      unplugged = []
      closeAllBut([])
    },
    recoverProjectionScreen,
    saveSelection,
    projectionState,
    reportStatus,
    refreshBroadcastWindows,
    displayChanged,
    targetDisplays,
    displayRole,
  }
}
