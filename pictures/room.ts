// A room of boxes in daylight: where rays end, the sun through the windows, and the light that wood and walls
// hand on to each other.
import { hypot, type Light } from './film.ts'
import type { Random } from './noise.ts'
import type { Point } from './solids.ts'

export interface Box {
  low: Point
  high: Point
  /** Its colour at a place. */
  color(x: number, y: number, z: number, out: Light): void
  /** Lamps and screens shine by themselves. */
  glow?: number
}

export interface RoomOptions {
  low: Point
  high: Point
  /** In both side walls, all of the same height. */
  windows: { from: number; to: number; low: number; high: number }[]
  /** Boxes that stand close together, so that a ray can pass a whole group at once. */
  groups: Box[][]
  walls: Box['color']
  /** Towards the sun. */
  sun: Point
  sunlight: Light
  skylight: Light
  /** Light from lamps, which lie high and cast no shadow worth its time. */
  lamps: Point[]
  lamplight: Light
}

/** What the last ray has met. */
interface Hit {
  way: number
  axis: 0 | 1 | 2
  /** None for the walls. */
  box: Box | undefined
  isWindow: boolean
}

/** A ray from a surface starts a little before it. */
export const surfaceGap = 0.002
/** Stands for all light that has been handed on more than once. */
const ambient = 0.3

export function createRoom(options: RoomOptions) {
  const { low, high, windows, groups, walls, sun, sunlight, skylight, lamps, lamplight } = options
  const hit: Hit = { way: 0, axis: 0, box: undefined, isWindow: false }
  const blocks = groups.map(boxes => ({
    boxes,
    around: {
      low: [0, 1, 2].map(axis => Math.min(...boxes.map(box => box.low[axis]!))) as unknown as Point,
      high: [0, 1, 2].map(axis => Math.max(...boxes.map(box => box.high[axis]!))) as unknown as Point,
    },
  }))

  let metAxis: 0 | 1 | 2 = 0
  /** How far a ray comes until it enters a box; endless when it passes by. */
  function enter(
    box: Pick<Box, 'low' | 'high'>,
    x: number,
    y: number,
    z: number,
    perX: number,
    perY: number,
    perZ: number,
  ) {
    const nearX = ((perX > 0 ? box.low[0] : box.high[0]) - x) * perX
    const nearY = ((perY > 0 ? box.low[1] : box.high[1]) - y) * perY
    const nearZ = ((perZ > 0 ? box.low[2] : box.high[2]) - z) * perZ
    const near = Math.max(nearX, nearY, nearZ)
    const farX = ((perX > 0 ? box.high[0] : box.low[0]) - x) * perX
    const farY = ((perY > 0 ? box.high[1] : box.low[1]) - y) * perY
    const farZ = ((perZ > 0 ? box.high[2] : box.low[2]) - z) * perZ
    const far = Math.min(farX, farY, farZ)
    if (near > far || far < 0) return Number.POSITIVE_INFINITY
    metAxis = near === nearX ? 0 : near === nearY ? 1 : 2
    return near
  }

  function meet(x: number, y: number, z: number, toX: number, toY: number, toZ: number): Hit {
    const [perX, perY, perZ] = [1 / toX, 1 / toY, 1 / toZ]
    const wallX = ((toX > 0 ? high[0] : low[0]) - x) * perX
    const wallY = ((toY > 0 ? high[1] : low[1]) - y) * perY
    const wallZ = ((toZ > 0 ? high[2] : low[2]) - z) * perZ
    hit.way = Math.min(wallX, wallY, wallZ)
    hit.axis = hit.way === wallX ? 0 : hit.way === wallY ? 1 : 2
    hit.box = undefined
    for (const { boxes, around } of blocks) {
      if (enter(around, x, y, z, perX, perY, perZ) >= hit.way) continue
      for (const box of boxes) {
        const way = enter(box, x, y, z, perX, perY, perZ)
        if (way < 0 || way >= hit.way) continue
        hit.way = way
        hit.axis = metAxis
        hit.box = box
      }
    }
    hit.isWindow = !hit.box && hit.axis === 0 && isOpen(y + toY * hit.way, z + toZ * hit.way)
    return hit
  }

  const isOpen = (y: number, z: number) =>
    windows.some(window => y > window.low && y < window.high && z > window.from && z < window.to)

  type Sum = (x: number, y: number, z: number, axis: 0 | 1 | 2, side: number, random: Random, out: Light) => void

  /** Adds what comes straight from the sun and the lamps. */
  const addSun: Sum = (x, y, z, axis, side, random, out) => {
    const facing = sun[axis] * side
    // The sun is no point: its shadows have soft edges.
    const blur = () => (random() - 0.5) * 0.018
    if (facing > 0 && meet(x, y, z, sun[0] + blur(), sun[1] + blur(), sun[2] + blur()).isWindow) {
      for (let channel = 0; channel < 3; channel++) out[channel]! += sunlight[channel]! * facing
    }
    for (const lamp of lamps) {
      const to: Point = [lamp[0] - x, lamp[1] - y, lamp[2] - z]
      const distance = to[0] ** 2 + to[1] ** 2 + to[2] ** 2
      const strength = Math.max(0, to[axis] * side) / (distance + 0.3) ** 1.5
      for (let channel = 0; channel < 3; channel++) out[channel]! += lamplight[channel]! * strength
    }
  }

  /** Adds the sky as one place of a window shows it. */
  const addSky: Sum = (x, y, z, axis, side, random, out) => {
    const window = windows[Math.floor(random() * windows.length)]!
    const toX = (random() < 0.5 ? low[0] : high[0]) - x
    const toY = window.low + random() * (window.high - window.low) - y
    const toZ = window.from + random() * (window.to - window.from) - z
    const distance = hypot(toX, toY, toZ)
    const cosine = ([toX, toY, toZ][axis]! * side) / distance
    if (cosine <= 0 || !meet(x, y, z, toX / distance, toY / distance, toZ / distance).isWindow) return
    const area = (window.high - window.low) * (window.to - window.from) * windows.length * 2
    const share = (cosine * Math.abs(toX / distance) * area) / (Math.PI * (distance * distance + 0.05))
    for (let channel = 0; channel < 3; channel++) out[channel]! += skylight[channel]! * share
  }

  const received: Light = [0, 0, 0]
  const color: Light = [0, 0, 0]

  /** Adds what one ray in a chance direction brings from wood and walls. */
  const addReflected: Sum = (x, y, z, axis, side, random, out) => {
    const turn = random() * 2 * Math.PI
    const away = random()
    const to: [number, number, number] = [0, 0, 0]
    to[axis] = Math.sqrt(1 - away) * side
    to[(axis + 1) % 3] = Math.cos(turn) * Math.sqrt(away)
    to[(axis + 2) % 3] = Math.sin(turn) * Math.sqrt(away)
    const { box, way, axis: metAxis, isWindow } = meet(x, y, z, ...to)
    if (isWindow) return
    const metSide = to[metAxis] > 0 ? -1 : 1
    const place: [number, number, number] = [x + to[0] * way, y + to[1] * way, z + to[2] * way]
    ;(box?.color ?? walls)(...place, color)
    place[metAxis] += metSide * surfaceGap
    received.fill(ambient)
    addSun(...place, metAxis, metSide, random, received)
    addSky(...place, metAxis, metSide, random, received)
    for (let channel = 0; channel < 3; channel++) out[channel]! += color[channel]! * received[channel]!
  }

  return { walls, sun, meet, addSun, addSky, addReflected }
}
