// The displays as the browser reports them, asked for again and again, since it tells of no change.
import type { Protocol } from 'devtools-protocol'
import type { Display, Rectangle } from '../api.ts'
import { Events } from './events.ts'

export interface Screen extends Display {
  scaleFactor: number
  primary: boolean
}

/** Displays that show the same count once, as in Electron: as the projector, which may have been chosen for the picture. */
export function readScreens({ screenInfos }: Protocol.Emulation.GetScreenInfosResponse): Screen[] {
  const places = Map.groupBy(screenInfos, ({ left, top }) => `${left},${top}`)
  const screens = [...places.values()].map(same => ({
    ...(same.find(({ isPrimary }) => !isPrimary) ?? same[0]!),
    isPrimary: same.some(({ isPrimary }) => isPrimary),
  }))
  return screens.map(info => ({
    id: Number(info.id),
    label: info.label,
    internal: info.isInternal,
    bounds: { x: info.left, y: info.top, width: info.width, height: info.height },
    workArea: { x: info.availLeft, y: info.availTop, width: info.availWidth, height: info.availHeight },
    scaleFactor: info.devicePixelRatio,
    primary: info.isPrimary,
  }))
}

function overlap(a: Rectangle, b: Rectangle): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)
  return Math.max(0, width) * Math.max(0, height)
}

function distance(a: Rectangle, b: Rectangle): number {
  return Math.hypot(a.x + a.width / 2 - (b.x + b.width / 2), a.y + a.height / 2 - (b.y + b.height / 2))
}

export class Screens extends Events {
  #screens: Screen[] = []
  #known = false

  /** Takes what the browser reports now, and tells what changed since the last time. */
  update(screens: Screen[]): void {
    const before = this.#known ? this.#screens : screens
    this.#screens = screens
    this.#known = true
    const find = (list: Screen[], { id }: Screen) => list.find(screen => screen.id === id)
    for (const screen of screens) {
      const old = find(before, screen)
      if (!old) this.emit('display-added')
      else if (JSON.stringify(old) !== JSON.stringify(screen)) this.emit('display-metrics-changed')
    }
    for (const screen of before) if (!find(screens, screen)) this.emit('display-removed')
  }

  getAllDisplays(): Screen[] {
    return [...this.#screens]
  }

  getPrimaryDisplay(): Screen {
    const primary = this.#screens.find(screen => screen.primary) ?? this.#screens[0]
    if (!primary) throw new Error('No display is known yet')
    return primary
  }

  /** The display that shows most of the rectangle, else the nearest one. */
  getDisplayMatching(bounds: Rectangle): Screen {
    const [best = this.getPrimaryDisplay()] = this.getAllDisplays().sort(
      (a, b) =>
        overlap(b.bounds, bounds) - overlap(a.bounds, bounds) ||
        distance(a.bounds, bounds) - distance(b.bounds, bounds),
    )
    return best
  }
}
