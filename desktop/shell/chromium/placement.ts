// The browser's side of a window: brought in order to what the host wants it to be, and watched for what the
// user does to it.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Protocol } from 'devtools-protocol'
import type { Rectangle } from '../api.ts'
import type { Send } from './connection.ts'
import type { PageTarget } from './contents.ts'
import type { IsHidden } from './hidden-windows.ts'
import type { Tabs } from './tabs.ts'

/** A window that is not to be seen yet. */
export const smallest = { width: 1, height: 1 }

/** How long the desktop may take to minimise a window, to restore it or to make it full screen. */
const desktopTimeoutMs = 2000
const desktopPollMs = 20
/** Cinnamon needs up to three, each at a place of its own. */
const mostReturns = 3

export interface Wanted {
  state: 'normal' | 'minimized' | 'fullscreen'
  /** Place of the window while it is neither minimised nor full screen. */
  bounds: Rectangle
  /** The display that the host has covered with it, where that is now. */
  covered: Rectangle | undefined
  /** Size of its page on the display. */
  size: { width: number; height: number }
  scaleFactor: number
  zoom: number
  muted: boolean
}

export interface PlacementOptions {
  /** Only on a real display. */
  tabs: Tabs | undefined
  browser: Send
  page: Promise<PageTarget>
  wanted(): Wanted
  /** Settles when the page has loaded what it loads now. */
  loaded(): Promise<unknown>
  /** Settles when the page has something to show. */
  painted(): Promise<unknown>
  /** The desktop has hidden the full-screen window at this place, and the browser doesn't notice. */
  isHidden: IsHidden
  /** The browser's window is as it was wanted; `isChanged` when it wasn't before. */
  onPlaced(isChanged: boolean): void
  /** The user has changed it. */
  onChanged(state: Wanted['state'], bounds: Rectangle): void
}

function holdsMiddle(display: Rectangle, { x, y, width, height }: Rectangle): boolean {
  const [right, down] = [x + width / 2 - display.x, y + height / 2 - display.y]
  return right >= 0 && right < display.width && down >= 0 && down < display.height
}

interface Joined {
  ask(): void
  isRunning(): boolean
  /** Settles when all that was asked for is done. */
  done(): Promise<void>
}

/** Coalesces calls: runs the task, and once more when it was asked for meanwhile. */
function joined(task: () => Promise<void>): Joined {
  let isRunning = false
  let isOutdated = false
  let last = Promise.resolve()
  async function run(): Promise<void> {
    isRunning = true
    try {
      while (isOutdated) {
        isOutdated = false
        await task()
      }
    } finally {
      isRunning = false
    }
  }
  return {
    ask() {
      isOutdated = true
      // A window that closes meanwhile needs no place.
      if (!isRunning) last = run().catch(() => {})
    },
    isRunning: () => isRunning,
    done: () => last,
  }
}

export interface Placement {
  update(): void
  /** A new document starts without the zoom that the last one had. */
  refit(): void
  /** Settles when the browser's window is where it was last wanted. */
  settled(): Promise<void>
  /** Looks whether the user has changed the window. */
  follow(): Promise<void>
}

export function createPlacement({ tabs, browser, page, wanted, ...options }: PlacementOptions): Placement {
  let placed: { state: string; bounds: string } | undefined
  let changes = 0
  /** How often it was put back since it was last seen on its display. */
  let returns = 0
  let fitted: { zoom: number; muted: boolean } | undefined

  async function readWindow() {
    const { targetId } = await page
    const { windowId, bounds } = await browser('Browser.getWindowForTarget', { targetId })
    const { left: x = 0, top: y = 0, width = 0, height = 0, windowState = 'normal' } = bounds
    return { windowId, state: windowState, bounds: { x, y, width, height } }
  }

  const place = joined(async () => {
    // Without a display nobody sees the window, and moving it would hold up the page's first picture. On one it
    // stays as small as it is made until there is a picture: the browser would show white.
    if (!tabs) await options.loaded()
    else if (wanted().state !== 'minimized') await options.painted()
    const current = await readWindow()
    const { state, bounds, covered = bounds } = wanted()
    const setBounds = (change: Protocol.Browser.Bounds) =>
      browser('Browser.setWindowBounds', { windowId: current.windowId, bounds: change })
    // Until the desktop has followed, the browser forgets where the window is to go, and a look would take the state
    // before for the user's doing.
    const setState = async (windowState: Wanted['state']) => {
      const before = current.state
      await setBounds({ windowState })
      current.state = windowState
      const end = Date.now() + desktopTimeoutMs
      while (tabs && Date.now() < end) {
        current.state = (await readWindow()).state
        // What the desktop has hidden in full screen is minimised after one such order, and back after the next.
        if (current.state === windowState || (current.state === state && state !== before)) break
        await sleep(desktopPollMs)
      }
    }
    const isMoved = JSON.stringify(bounds) !== (placed?.bounds ?? JSON.stringify(current.bounds))
    // A window that the user has maximised stays so.
    const isAsWanted = current.state === state || (current.state === 'maximized' && state === 'normal')
    const isChanged = !isAsWanted || (isMoved && state !== 'minimized')
    if (isChanged) {
      // The browser moves and resizes normal windows only.
      if (current.state !== 'normal') await setState('normal')
      const isDone = state !== 'normal' && current.state === state
      if (state !== 'minimized' && !isDone) {
        const { x: left, y: top, width, height } = bounds
        // On its way to full screen a window shows the frame that it has until then. At the edge of its display so small
        // a one counts on Xfce as the neighbour's.
        const inside = (start: number, length: number) => Math.floor(start + length / (2 + returns))
        const hidden = { left: inside(covered.x, covered.width), top: inside(covered.y, covered.height), ...smallest }
        await setBounds(tabs && state === 'fullscreen' ? hidden : { left, top, width, height })
      }
      if (state !== 'normal' && !isDone) await setState(state)
    }
    placed = { state, bounds: JSON.stringify(bounds) }
    changes++
    options.onPlaced(isChanged)
  })

  const fit = joined(async () => {
    const { targetId, send } = await page
    const { zoom, muted, scaleFactor, size } = wanted()
    if (tabs) {
      if (muted !== (fitted?.muted ?? false)) await tabs.setMuted(targetId, muted)
      if (zoom !== (fitted?.zoom ?? 1)) await tabs.setZoom(targetId, zoom)
      fitted = { zoom, muted }
      return
    }
    // Without a display the page fills its whole window, which has no frame then.
    await send('Emulation.setDeviceMetricsOverride', {
      width: Math.round(size.width / zoom),
      height: Math.round(size.height / zoom),
      deviceScaleFactor: scaleFactor * zoom,
      mobile: false,
    })
  })

  return {
    update() {
      changes++
      fit.ask()
      place.ask()
    },
    refit() {
      if (!fitted) return
      fitted.zoom = 1
      fit.ask()
    },
    settled: place.done,
    async follow() {
      const before = changes
      const { state: told, bounds } = await readWindow()
      const isHidden = told === 'fullscreen' && (await options.isHidden(bounds, wanted().scaleFactor))
      // What the host has changed meanwhile is not the user's doing.
      if (place.isRunning() || changes !== before || !placed) return
      // One that is maximised has its normal place still.
      const state = isHidden ? 'minimized' : told === 'maximized' ? 'normal' : told
      // The desktop moves the window of a display that goes, even if that comes back before the next look.
      const { covered } = wanted()
      if (state === 'fullscreen' && covered && !holdsMiddle(covered, bounds)) {
        if (returns === mostReturns) return
        returns++
        placed = undefined
        place.ask()
        return
      }
      returns = 0
      const isNormal = told === 'normal'
      const isMoved = isNormal && placed.state === 'normal' && JSON.stringify(bounds) !== placed.bounds
      if (state === placed.state && !isMoved) return
      const wantedBounds = isMoved ? bounds : JSON.parse(placed.bounds)
      placed = { state, bounds: isNormal ? JSON.stringify(bounds) : placed.bounds }
      options.onChanged(state, wantedBounds)
      // What was full screen comes back too small, and a user can make it so.
      place.ask()
    },
  }
}
