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
  softField,
  width,
} from './film.ts'
import { layeredNoise, seededRandom } from './noise.ts'
import { type Box, createRoom, surfaceGap } from './room.ts'
import { dot, type Point, unit } from './solids.ts'

/**
 * Casts rays from one eye point into a room built of boxes, bare walls, windows and lamps, and
 * turns the light they bring back into a canvas. drawHall runs the passes. Soft light is gathered
 * on a coarse grid first, then look colours single pixels from the surface they meet and the light
 * it receives, and haze and glow come last. The film lies on its side, so its columns run down the
 * finished picture and its rows across it. Each pass that draws random numbers has its own fixed
 * seed, so none of them disturbs another.
 */
const eye: Point = [0.25, 1.75, 0.3]
/**
 * Counted in film pixels: a point 1000 pixels away from the middle row and the horizon is seen 45
 * degrees off the straight view.
 */
const focal = 1000
/** Row of the upright picture that lies as high as the eye. */
const horizon = 1010

/**
 * Opposite corners of the room: x runs across, y up and z away from the eye. The boxes below
 * repeat these limits as plain numbers (5 for the side walls, 5.6 for the ceiling, 19 for the far
 * wall), so a change here has to be carried over to them.
 */
const low: Point = [-5, 0, -6]
const high: Point = [5, 5.6, 19]
const fibres = layeredNoise(7, 4, 0.55)

/** Boards along the room; a darker joint parts them. */
function boards(tones: readonly (readonly [number, string])[], wide: number, long: number) {
  const tone = ramp(tones)
  return (across: number, along: number, out: Light) => {
    const board = Math.floor(across / wide)
    // Moves the ends of each row of boards by an amount that depends on its index alone, so
    // neighbouring ends do not line up and every ray sees the same joints. With long = 2.4, row 0
    // moves by 0 and row 1 by about 1.34.
    const shift = Math.abs(Math.sin(board * 91.7)) * long
    const piece = Math.floor((along + shift) / long)
    const grain = fibres(along * 0.5 + board * 7, across * 9 + piece * 3)
    tone(0.5 + 0.2 * Math.sin(board * 12.9 + piece * 4.1) + 0.14 * grain, out)
    // Distance to the nearer long side of the board, in room units. For across = 0.125 and boards
    // 0.12 wide, board is 1 and the distance 0.005, close enough for some of the dark. The ends of
    // the pieces get no dark line and show only by their change of tone.
    const joint = Math.min(across / wide - board, board + 1 - across / wide) * wide
    mix(out, [0.03, 0.018, 0.01], 0.55 * smooth(0.008, 0.001, joint))
  }
}

const floor = boards(
  [
    [0, '#875f3e'],
    [0.5, '#a27a55'],
    [1, '#ba936c'],
  ],
  0.12,
  2.4,
)
const ceiling = boards(
  [
    [0, '#9a7550'],
    [0.5, '#b28d67'],
    [1, '#c7a47f'],
  ],
  0.22,
  5,
)
const plaster = light('#ece6da')
const pewTone = ramp([
  [0, '#7d5738'],
  [0.5, '#96704c'],
  [1, '#ad8761'],
])

/**
 * The noise runs slowly along the first coordinate and fast along y, which stretches it into grain
 * along the first one. The walls therefore pass z first, to let the grain follow the length of the
 * room.
 */
function wood(x: number, y: number, z: number, out: Light): void {
  pewTone(0.5 + 0.2 * fibres(x * 0.5 + z * 3, y * 26 + z * 7), out)
}

/**
 * The colour is read once, when the box is made; the function returned only copies three numbers
 * for each ray that hits.
 */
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

/** A bench seen from behind: its back hangs between two ends, and light comes through below it. */
const pew = (from: number, to: number, z: number): Box[] => [
  box([from, 0.4, z], [to, 0.84, z + 0.03]),
  box([from, 0.82, z - 0.025], [to, 0.88, z + 0.055]),
  box([from, 0.4, z], [to, 0.44, z + 0.44]),
  box([from, 0.08, z + 0.3], [to, 0.16, z + 0.33]),
  ...[from - 0.06, to].flatMap(side => [
    box([side, 0, z - 0.03], [side + 0.06, 0.93, z + 0.07]),
    box([side, 0, z + 0.36], [side + 0.06, 0.62, z + 0.46]),
    box([side, 0.2, z + 0.07], [side + 0.06, 0.62, z + 0.36]),
    box([side - 0.01, 0.62, z + 0.07], [side + 0.07, 0.66, z + 0.48]),
  ]),
]

/**
 * Includes last only when a whole number of steps reaches it: places(5.4, 15, 3.1) gives 5.4, 8.5,
 * 11.6 and 14.7. A last that lies less than one step before first gives an empty list.
 */
const places = (first: number, last: number, step: number) =>
  Array.from({ length: Math.floor((last - first) / step) + 1 }, (_, index) => first + index * step)

/**
 * Ten openings, the last from 16.3 to 17.35, used for both side walls. The first ones lie behind
 * the eye, where they are not seen but belong to the room all the same.
 */
const windows = places(-4.85, 17, 2.35).map(from => ({ from, to: from + 1.05, low: 1.25, high: 4.55 }))
const lampRadius = 0.19
/**
 * One list serves three uses: the lamplight of the room, the fittings and cords among its boxes,
 * and the globes in meetLamp. It has to stay ordered by z, because meetLamp returns the first
 * globe it finds and takes it for the nearest.
 */
const lamps = places(5.4, 15, 3.1).flatMap((z): Point[] => [
  [-2.2, 3.5, z],
  [2.2, 3.5, z],
])

/**
 * Shared by the glowing box and by mountains, which turns a place on it into shares from 0 to 1; x
 * = 0.15 is the middle, 0.5.
 */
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
  // Painted from the farthest range to the nearest. Each ridge lies 0.14 lower than the one before
  // and its colour fills everything below it, so in another order the far ranges would cover the
  // near ones.
  for (const [layer, color] of ['#a9c3dd', '#7b9dc6', '#5279ad', '#31578d'].entries()) {
    const ridge =
      0.56 - layer * 0.14 + 0.07 * Math.sin(across * (5 + layer * 2) + layer * 2) + 0.03 * fibres(across * 4, layer * 9)
    mix(out, light(color), smooth(ridge + 0.004, ridge - 0.004, up))
  }
}

const frame = plain('#6b5d50')
const rim = plain('#efe9de')

/**
 * The expressions with Math.min and Math.max let one formula build the window rims of both walls.
 * For wall = -5 the range of x becomes -5 to -4.86, for wall = 4.96 it becomes 4.86 to 5, so the
 * rim always reaches from the wall into the room. The picture on the screen starts at z = 18.9,
 * just in front of its dark frame at 18.93, or the frame would hide it.
 */
const room = createRoom({
  low,
  high,
  windows,
  groups: [
    ...places(2.7, 13.4, 1.05).flatMap(z => [pew(-4.4, -1.15, z), pew(1.15, 4.4, z)]),
    places(1.9, 18.5, 2.35).map(z => box([-5, 5.3, z], [5, 5.6, z + 0.2], plain('#6a482e'))),
    [-5, 4.97].map(wall => box([wall, 0.98, 0], [wall + 0.03, 1.04, 19])),
    ...windows.map(({ from, to, low, high }) =>
      [-5, 4.96].flatMap(wall => [
        box([wall, low, (from + to) / 2 - 0.015], [wall + 0.04, high, (from + to) / 2 + 0.015], frame),
        ...places(low + 0.82, high - 0.3, 0.82).map(y => box([wall, y, from], [wall + 0.04, y + 0.028, to], frame)),
        // The wall is thick: its edge around the glass catches the light.
        ...[from - 0.07, to].map(z =>
          box([Math.min(wall, 4.86), low, z], [Math.max(wall + 0.04, -4.86), high, z + 0.07], rim),
        ),
        box([Math.min(wall, 4.86), high, from - 0.07], [Math.max(wall + 0.04, -4.86), high + 0.07, to + 0.07], rim),
        box([Math.min(wall, 4.8), low - 0.06, from - 0.12], [Math.max(wall + 0.04, -4.8), low, to + 0.12], rim),
      ]),
    ),
    ...lamps.map(([x, y, z]) => [
      box(
        [x - 0.045, y + lampRadius - 0.02, z - 0.045],
        [x + 0.045, y + lampRadius + 0.07, z + 0.045],
        plain('#8a6a3c'),
      ),
      box([x - 0.008, y + lampRadius, z - 0.008], [x + 0.008, 5.6, z + 0.008], plain('#3a2a1e')),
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
  // Tells the surfaces apart by position alone. The small margins are needed because a computed
  // meeting point can miss its plane by a rounding error. The third test gives the side walls
  // their panelling up to the rail at about y = 1; what is left over is plaster. The result is
  // written into out itself, since the caller keeps that array.
  walls(x, y, z, out) {
    if (y < 0.001) floor(x, z, out)
    else if (y > high[1] - 0.001) ceiling(x, z, out)
    else if (y < 1 && Math.abs(x) > 4.99) wood(z, y, x, out)
    else out.splice(0, 3, ...plaster)
  },
  sun: unit([0.66, 0.42, -0.6]),
  sunlight: light('#ffdcae', 5.2),
  skylight: light('#e9f0ff', 6.5),
  lamps,
  lamplight: light('#ffd09a', 0.22),
})

const gridStep = 6
const gridSamples = 256
const mostOfOneRay = 5
/** The soft edges of its shadows take all of them; elsewhere the first few agree. */
const sunSamples = { few: 6, all: 72 }

/**
 * What one grid point saw: the axis its surface faces along, where that surface lies, and the soft
 * light arriving there. Axis and plane together decide whether a pixel may borrow that light.
 */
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
  // One more than the division gives, so that the last grid point lies at or beyond the edge of
  // the film and pixels there still have neighbours on both sides.
  const columns = Math.ceil(width / gridStep) + 1
  const rows = Math.ceil(height / gridStep) + 1
  const random = seededRandom(5)
  const spots = Array.from({ length: columns * rows }, (_, index): Spot => {
    const to = ray((index % columns) * gridStep, Math.floor(index / columns) * gridStep)
    const { axis, way } = room.meet(...eye, ...to)
    // The side of the surface that faces the eye: a ray going towards larger values meets a face
    // that looks towards smaller ones.
    const side = to[axis] > 0 ? -1 : 1
    const place = eye.map((from, each) => from + to[each]! * way) as [number, number, number]
    // Read before the place is lifted off the surface, because look also passes the unlifted plane
    // to be compared with it. The lift keeps rays that start here from meeting the very surface
    // they leave.
    const plane = place[axis]
    place[axis] += side * surfaceGap
    const sum: Light = [0, 0, 0]
    const one: Light = [0, 0, 0]
    for (let sample = 0; sample < gridSamples; sample++) {
      // Both calls below add to this array, so it has to be emptied first, or each sample would
      // also carry the earlier ones. The cap then holds for the sum of both: one sample can raise
      // the mean by no more than 5 / 256, about 0.02.
      one.fill(0)
      room.addSky(...place, axis, side, random, one)
      room.addReflected(...place, axis, side, random, one)
      // A single ray that meets something very bright would leave a spot.
      for (let channel = 0; channel < 3; channel++) sum[channel]! += Math.min(mostOfOneRay, one[channel]!)
    }
    return { axis, plane, light: sum.map(part => part / gridSamples) as Light }
  })
  return (column, row, axis, plane, out) => {
    // Blends the six by six grid points around the pixel, fewer at the borders. Column 100 lies at
    // 16.67 grid steps, so left is 16 and the points 14 to 19 are read.
    const left = Math.floor(column / gridStep)
    const top = Math.floor(row / gridStep)
    let total = 1e-6
    const sum: Light = [0, 0, 0]
    for (let y = Math.max(0, top - 2); y <= Math.min(rows - 1, top + 3); y++) {
      for (let x = Math.max(0, left - 2); x <= Math.min(columns - 1, left + 3); x++) {
        const spot = spots[y * columns + x]!
        const distance = (x - column / gridStep) ** 2 + (y - row / gridStep) ** 2
        // Spots of another surface keep a tiny weight instead of none. A small surface that no
        // grid point hit then still gets light from its surroundings, while one matching spot
        // close by outweighs them all.
        const isSame = spot.axis === axis && Math.abs(spot.plane - plane) < 0.06
        const weight = Math.exp(-distance / 2.4) * (isSame ? 1 : 1e-4)
        total += weight
        for (let channel = 0; channel < 3; channel++) sum[channel]! += spot.light[channel]! * weight
      }
    }
    for (let channel = 0; channel < 3; channel++) out[channel]! += sum[channel]! / total
  }
}

/** How far a ray comes until it enters a lamp's globe, and how squarely it meets the glass. */
function meetLamp(to: Point): { way: number; facing: number } | undefined {
  for (const lamp of lamps) {
    const away: Point = [lamp[0] - eye[0], lamp[1] - eye[1], lamp[2] - eye[2]]
    const along = dot(away, to)
    const half = lampRadius ** 2 - (dot(away, away) - along ** 2)
    if (half > 0) return { way: along - Math.sqrt(half), facing: Math.sqrt(half) / lampRadius }
  }
  return undefined
}

const edge = 0.012

/** Worn edges catch more light than the faces between them. */
function edgeLight({ low, high }: Box, place: Point, axis: number): number {
  // Starting from edge means that places farther inside the face end with a factor of 1, against
  // 1.45 right at an edge. The axis of the face itself is skipped below: the place lies on that
  // face, so its distance there would be 0 and the whole face would count as worn.
  let nearest = edge
  for (let other = 0; other < 3; other++) {
    if (other === axis) continue
    nearest = Math.min(nearest, place[other]! - low[other]!, high[other]! - place[other]!)
  }
  return 1 + 0.45 * smooth(edge, 0, nearest)
}

/** The sun in the air of the hall: how much of a ray's way lies in it. */
function gatherHaze(): (column: number, row: number) => number {
  const random = seededRandom(11)
  const samples = 40
  return softField((column, row) => {
    const to = ray(column, row)
    const { way } = room.meet(...eye, ...to)
    let lit = 0
    for (let sample = 0; sample < samples; sample++) {
      // One random point in each of 40 equal stretches, which spreads the samples over the way and
      // avoids visible steps. A point counts as lit if the way from it towards the sun ends in a
      // window. On a way of 20 each lit point adds 0.5.
      const at = ((sample + random()) / samples) * way
      const place = eye.map((from, axis) => from + to[axis]! * at) as [number, number, number]
      if (room.meet(...place, ...room.sun).isWindow) lit += way / samples
    }
    return lit
  }, 8)
}

/**
 * Paints and refines with look, then adds haze, then glow. The haze has to wait until both passes
 * that use look are done, because look knows nothing of it. The glow comes after it and so also
 * works on the brightened air.
 */
export function drawHall(): OffscreenCanvas {
  const film = createFilm()
  const random = seededRandom(3)
  const addSoftLight = gatherSoftLight()
  const received: Light = [0, 0, 0]

  function look(column: number, row: number, out: Light): number {
    const to = ray(column, row)
    const { axis, way, box, isWindow } = room.meet(...eye, ...to)
    const lamp = meetLamp(to)
    // The globes are not among the boxes, so their distance is compared with that of the surface
    // met; a beam or bench in front hides them. Globes and windows return at once, as their values
    // are already light and must not be multiplied by light received.
    if (lamp && lamp.way < way) {
      out.splice(0, 3, ...light('#ffe0b4', 0.75 + 0.75 * lamp.facing))
      return 1
    }
    if (isWindow) {
      out.splice(0, 3, ...light('#f4f7ff', 1.5))
      return 1
    }
    const side = to[axis] > 0 ? -1 : 1
    const place = eye.map((from, each) => from + to[each]! * way) as [number, number, number]
    ;(box?.color ?? room.walls)(...place, out)
    const worn = box && !box.glow ? edgeLight(box, place, axis) : 1
    // A glowing box is lit by its own glow alone: the screen shows its colours at 0.95, whatever
    // sun or lamplight falls on it.
    received.fill(box?.glow ?? 0)
    if (!box?.glow) {
      addSoftLight(column, row, axis, place[axis], received)
      // Only now may the place leave its surface: the colour, the worn edge and the plane for the
      // soft light were all read from the exact position.
      place[axis] += side * surfaceGap
      const sun: Light = [0, 0, 0]
      let samples = 0
      let first = 0
      // Six samples are taken first. If their red sum equals six times the first one, the place
      // counts as evenly lit or evenly dark and the loop ends; otherwise it goes on to 72 for a
      // soft shadow edge. The sum is divided by the number really taken.
      while (samples < sunSamples.all) {
        room.addSun(...place, axis, side, random, sun)
        samples += 1
        if (samples === 1) first = sun[0]
        if (samples === sunSamples.few && Math.abs(sun[0] - first * samples) < 1e-6) break
      }
      for (let channel = 0; channel < 3; channel++) received[channel]! += sun[channel]! / samples
    }
    for (let channel = 0; channel < 3; channel++) out[channel]! *= received[channel]! * worn
    return 1
  }

  paint(film, look)
  refineEdges(film, look)
  const haze = gatherHaze()
  const air = light('#ffe6c2', 0.035)
  paint(film, (column, row, out) => {
    const lit = haze(column, row)
    for (let channel = 0; channel < 3; channel++) out[channel]! += air[channel]! * lit
    return 1
  })
  addGlow(film, { strength: 0.4, radius: 40, from: 0.85 })
  addGlow(film, { strength: 0.35, radius: 180, from: 0.85 })
  const upright = new OffscreenCanvas(height, width)
  const context = upright.getContext('2d')!
  // Swaps the two axes: the film pixel at column 900, row 30 lands at x = 30, y = 900. That is why
  // the canvas is made with height as its width.
  context.setTransform(0, 1, 1, 0, 0, 0)
  context.drawImage(develop(film, { exposure: 1.1, vignette: 0.2, grain: 1 }), 0, 0)
  return upright
}
