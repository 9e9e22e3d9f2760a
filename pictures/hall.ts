// The hall before the service: morning sun on the benches, and nobody there yet. It stands upright beside the sign-in.
import {
  addGlow,
  createFilm,
  develop,
  height,
  type Light,
  light,
  mix,
  paint,
  ramp,
  refineEdges,
  smooth,
  width,
} from './film.ts'
import { layeredNoise, seededRandom } from './noise.ts'
import { type Box, createRoom, surfaceGap } from './room.ts'
import { type Point, unit } from './solids.ts'

const eye: Point = [0.25, 1.75, 0.3]
const focal = 1000
/** Row of the upright picture that lies as high as the eye. */
const horizon = 1010

const low: Point = [-5, 0, 0]
const high: Point = [5, 5.6, 19]
const fibres = layeredNoise(7, 4, 0.55)

/** Boards along the room; a darker joint parts them. */
function boards(tones: readonly (readonly [number, string])[], wide: number, long: number) {
  const tone = ramp(tones)
  return (across: number, along: number, out: Light) => {
    const board = Math.floor(across / wide)
    const shift = Math.abs(Math.sin(board * 91.7)) * long
    const piece = Math.floor((along + shift) / long)
    const grain = fibres(along * 0.5 + board * 7, across * 9 + piece * 3)
    tone(0.5 + 0.3 * Math.sin(board * 12.9 + piece * 4.1) + 0.22 * grain, out)
    const joint = Math.min(across / wide - board, board + 1 - across / wide) * wide
    mix(out, [0.02, 0.01, 0.006], 0.7 * smooth(0.012, 0.002, joint))
  }
}

const floor = boards(
  [
    [0, '#68482f'],
    [0.5, '#8a6545'],
    [1, '#a8835e'],
  ],
  0.16,
  2.4,
)
const ceiling = boards(
  [
    [0, '#785336'],
    [0.5, '#97704e'],
    [1, '#b08a66'],
  ],
  0.22,
  5,
)
const plaster = light('#e3dccf')
const pewTone = ramp([
  [0, '#67452d'],
  [0.5, '#835b3b'],
  [1, '#9d7350'],
])

function wood(x: number, y: number, z: number, out: Light): void {
  pewTone(0.5 + 0.4 * fibres(x * 0.8 + z * 3, y * 11 + z), out)
}

const plain = (color: string): Box['color'] => {
  const [red, green, blue] = light(color)
  return (_x, _y, _z, out) => {
    out[0] = red
    out[1] = green
    out[2] = blue
  }
}

const box = (low: Point, high: Point, color: Box['color'] = wood, glow?: number): Box => ({
  low,
  high,
  color,
  ...(glow && { glow }),
})

/** A bench seen from behind: back, rail, seat and two ends. */
const pew = (from: number, to: number, z: number): Box[] => [
  box([from, 0.12, z], [to, 0.92, z + 0.05]),
  box([from, 0.9, z - 0.04], [to, 0.97, z + 0.09]),
  box([from, 0.42, z], [to, 0.47, z + 0.46]),
  ...[from - 0.07, to].map(side => box([side, 0, z - 0.05], [side + 0.07, 0.84, z + 0.48])),
]

const places = (first: number, last: number, step: number) =>
  Array.from({ length: Math.floor((last - first) / step) + 1 }, (_, index) => first + index * step)

const windows = places(3.2, 16, 2.9).map(from => ({ from, to: from + 0.85, low: 1.5, high: 4.3 }))
const lamps = places(5.4, 15, 3.1).flatMap((z): Point[] => [
  [-2.2, 3.5, z],
  [2.2, 3.5, z],
])

const screen = { left: -1.45, right: 1.75, low: 2.05, high: 3.95 }

/** Morning over blue mountains, as it waits on the screen. */
function mountains(x: number, y: number, _z: number, out: Light): void {
  const across = (x - screen.left) / (screen.right - screen.left)
  const up = (y - screen.low) / (screen.high - screen.low)
  ramp([
    [0, '#f6efe2'],
    [0.45, '#dfeaf5'],
    [1, '#5b9ddd'],
  ])(up, out)
  for (const [layer, color] of ['#a9c3dd', '#7b9dc6', '#5279ad', '#31578d'].entries()) {
    const ridge =
      0.56 - layer * 0.14 + 0.07 * Math.sin(across * (5 + layer * 2) + layer * 2) + 0.03 * fibres(across * 4, layer * 9)
    mix(out, light(color), smooth(ridge + 0.004, ridge - 0.004, up))
  }
}

const room = createRoom({
  low,
  high,
  windows,
  groups: [
    ...places(2.9, 13.2, 1.15).flatMap(z => [pew(-4.5, -1.05, z), pew(1.05, 4.5, z)]),
    places(1.6, 18.5, 1.9).map(z => box([-5, 5.2, z], [5, 5.6, z + 0.3], plain('#4f301c'))),
    ...windows.map(({ from, to, low, high }) =>
      [-5, 4.96].flatMap(wall => [
        box([wall, low, (from + to) / 2 - 0.02], [wall + 0.04, high, (from + to) / 2 + 0.02], plain('#5d5148')),
        ...places(low + 0.7, high - 0.3, 0.7).map(y =>
          box([wall, y, from], [wall + 0.04, y + 0.035, to], plain('#5d5148')),
        ),
      ]),
    ),
    ...lamps.map(([x, y, z]) => [
      box([x - 0.13, y, z - 0.13], [x + 0.13, y + 0.4, z + 0.13], plain('#ffe6cc'), 1.2),
      box([x - 0.012, y + 0.4, z - 0.012], [x + 0.012, 5.6, z + 0.012], plain('#2a1c14')),
    ]),
    [
      box([-4.2, 0, 15.6], [4.2, 0.22, 19]),
      box([-0.75, 0.22, 16.9], [0.95, 1.12, 17.5]),
      box([2.2, 0.22, 16.2], [2.75, 1.35, 16.6]),
      box([-2.95, 1.7, 18.9], [-2.79, 4.2, 19]),
      box([-3.5, 3.2, 18.9], [-2.24, 3.35, 19]),
      box(
        [screen.left - 0.05, screen.low - 0.05, 18.93],
        [screen.right + 0.05, screen.high + 0.05, 18.96],
        plain('#1c1c20'),
      ),
      box([screen.left, screen.low, 18.9], [screen.right, screen.high, 18.95], mountains, 0.95),
    ],
  ],
  walls(x, y, z, out) {
    if (y < 0.001) floor(x, z, out)
    else if (y > high[1] - 0.001) ceiling(x, z, out)
    else out.splice(0, 3, ...plaster)
  },
  sun: unit([0.86, 0.5, 0.12]),
  sunlight: light('#ffe9cc', 6),
  skylight: light('#e3edff', 9),
  lamps: lamps.map(([x, y, z]) => [x, y - 0.1, z]),
  lamplight: light('#ffd09a', 0.22),
})

const gridStep = 6
const gridSamples = 128
/** For the soft edges of its shadows. */
const sunSamples = 14

interface Spot {
  axis: 0 | 1 | 2
  /** Where its plane lies. */
  plane: number
  light: Light
}

/** The picture's rays; it is drawn lying on its side, since the film is wide. */
const ray = (column: number, row: number): Point =>
  unit([(row + 0.5 - height / 2) / focal, (horizon - column - 0.5) / focal, 1])

/** Soft light changes slowly: it is gathered for one place in many, and read between those of one surface. */
function gatherSoftLight(): (column: number, row: number, axis: number, plane: number, out: Light) => void {
  const columns = Math.ceil(width / gridStep) + 1
  const rows = Math.ceil(height / gridStep) + 1
  const random = seededRandom(5)
  const spots = Array.from({ length: columns * rows }, (_, index): Spot => {
    const to = ray((index % columns) * gridStep, Math.floor(index / columns) * gridStep)
    const { axis, way } = room.meet(...eye, ...to)
    const side = to[axis] > 0 ? -1 : 1
    const place = eye.map((from, each) => from + to[each]! * way) as [number, number, number]
    const plane = place[axis]
    place[axis] += side * surfaceGap
    const sum: Light = [0, 0, 0]
    for (let sample = 0; sample < gridSamples; sample++) {
      room.addSky(...place, axis, side, random, sum)
      room.addReflected(...place, axis, side, random, sum)
    }
    return { axis, plane, light: sum.map(part => part / gridSamples) as Light }
  })
  return (column, row, axis, plane, out) => {
    const left = Math.floor(column / gridStep)
    const top = Math.floor(row / gridStep)
    let total = 1e-6
    const sum: Light = [0, 0, 0]
    for (let y = Math.max(0, top - 2); y <= Math.min(rows - 1, top + 3); y++) {
      for (let x = Math.max(0, left - 2); x <= Math.min(columns - 1, left + 3); x++) {
        const spot = spots[y * columns + x]!
        const distance = (x - column / gridStep) ** 2 + (y - row / gridStep) ** 2
        const isSame = spot.axis === axis && Math.abs(spot.plane - plane) < 0.06
        const weight = Math.exp(-distance / 2.4) * (isSame ? 1 : 1e-4)
        total += weight
        for (let channel = 0; channel < 3; channel++) sum[channel]! += spot.light[channel]! * weight
      }
    }
    for (let channel = 0; channel < 3; channel++) out[channel]! += sum[channel]! / total
  }
}

export function drawHall(): OffscreenCanvas {
  const film = createFilm()
  const random = seededRandom(3)
  const addSoftLight = gatherSoftLight()
  const received: Light = [0, 0, 0]

  function look(column: number, row: number, out: Light): number {
    const to = ray(column, row)
    const { axis, way, box, isWindow } = room.meet(...eye, ...to)
    if (isWindow) {
      out.splice(0, 3, ...light('#eaf3ff', 1.6))
      return 1
    }
    const side = to[axis] > 0 ? -1 : 1
    const place = eye.map((from, each) => from + to[each]! * way) as [number, number, number]
    ;(box?.color ?? room.walls)(...place, out)
    received.fill(box?.glow ?? 0)
    if (!box?.glow) {
      addSoftLight(column, row, axis, place[axis], received)
      place[axis] += side * surfaceGap
      const sun: Light = [0, 0, 0]
      for (let sample = 0; sample < sunSamples; sample++) room.addSun(...place, axis, side, random, sun)
      for (let channel = 0; channel < 3; channel++) received[channel]! += sun[channel]! / sunSamples
    }
    for (let channel = 0; channel < 3; channel++) out[channel]! *= received[channel]!
    return 1
  }

  paint(film, look)
  refineEdges(film, look)
  addGlow(film, { strength: 0.35, radius: 70, from: 0.9 })
  const upright = new OffscreenCanvas(height, width)
  const context = upright.getContext('2d')!
  context.setTransform(0, 1, 1, 0, 0, 0)
  context.drawImage(develop(film, { exposure: 1.1, vignette: 0.2, grain: 1 }), 0, 0)
  return upright
}
