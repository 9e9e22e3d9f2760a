// An old street on the night of the lanterns. Each pixel's ray is followed to a wall, a roof, a lantern or the
// wet ground, which sends it on.
import {
  addGlow,
  clamp,
  createFilm,
  develop,
  hypot,
  type Light,
  light,
  mix,
  paint,
  ramp,
  refineEdges,
  smooth,
} from './film.ts'
import { createNoise, layeredNoise } from './noise.ts'

// In metres; x is 0 in the middle of the street.
const wallSide = 2.7
const eyeHeight = 1.55
/**
 * The length of one house front along the street.
 */
const house = 4.6
/** Roofs hang over the street; the lower one carries the lanterns. */
const roofs = [
  { y: 2.95, edge: wallSide - 0.85 },
  { y: 5.3, edge: wallSide - 0.75 },
]
/**
 * Width and height are measured from the middle, so a lantern is 0.54 wide. Its cord ends at 2.3 +
 * 2.6 × 0.23 = 2.90, just under the lower roof at 2.95.
 */
const lantern = { side: wallSide - 1.15, y: 2.3, width: 0.27, height: 0.23, first: 3.5, gap: 2.25 }
const lanternAt = (place: number) => lantern.first + place * lantern.gap

/**
 * The pixel in which the street vanishes, and the focal length in pixels: 1060 pixels beside it a
 * ray goes one metre aside for each metre ahead.
 */
const view = { x: 1190, y: 590, focal: 1060 }
/**
 * In units of the ray, not metres: the moon stands about 58 pixels right of the vanishing point
 * and 382 above it, with a radius of 35.
 */
const moon = { x: 0.055, y: 0.36, radius: 0.033 }

/** A number from 0 to 1 that belongs to a place. */
const chance = (place: number, kind: number) => {
  // The fraction of a large multiple looks random but is the same at each call. Neighbouring
  // pixels and repeated samples must agree on a house or a slab, which Math.random could not give.
  const value = Math.sin(place * 127.1 + kind * 311.7) * 43758.5453
  return value - Math.floor(value)
}

export function drawLantern(): OffscreenCanvas {
  const film = createFilm()
  const sky = ramp([
    [0, '#b0646a'],
    [0.12, '#7d4a72'],
    [0.35, '#3f3266'],
    [1, '#151a40'],
  ])
  const grain = layeredNoise(3, 3)
  const puddles = layeredNoise(7, 4)
  const ripples = createNoise(9)
  const timber = light('#5d3426')
  const plaster = light('#a08478')
  const paper = light('#ffb968')
  const stone = light('#6d6472')
  const tile = light('#4a4658')
  const red = light('#e2301c')
  const gold = light('#ffb43c')
  const haze = light('#a35f6c', 0.8)
  const lampLight = light('#ffa766', 1.25)
  const moonlight = light('#5a5c9a', 0.5)

  /** What the lanterns nearby give to a place that faces the street or the sky. */
  function received(x: number, y: number, z: number, faceX: number, faceY: number): number {
    // Only the lanterns around the nearest one are counted, as the light falls with the square of
    // the distance. At z = 12.6 the nearest is 4, so places 2 to 6 on both sides; there are none
    // before place 0.
    const middle = Math.round((z - lantern.first) / lantern.gap)
    let sum = 0
    for (let place = Math.max(0, middle - 2); place <= Math.max(0, middle) + 2; place++) {
      for (const side of [-lantern.side, lantern.side]) {
        const toX = side - x
        const toY = lantern.y - y
        const toZ = lanternAt(place) - z
        const distance = hypot(toX, toY, toZ)
        // Faces turned away keep a tenth, as if by scattered light. The 0.25 limits the brightness
        // close to a lantern: at one metre, straight ahead, the share is 1 / 1.25 = 0.8.
        sum += Math.max(0.1, (toX * faceX + toY * faceY) / distance) / (0.25 + distance * distance)
      }
    }
    return sum
  }

  const glowAt = (color: Readonly<Light>, strength: number, out: Light) => {
    for (let channel = 0; channel < 3; channel++) {
      out[channel] = color[channel]! * (strength * lampLight[channel]! + moonlight[channel]!)
    }
  }

  /** Doors and windows of wooden lattice before lit paper, under plaster and beams. */
  function wall(side: number, y: number, z: number, out: Light): void {
    // Left houses get even numbers and right ones odd, so that facing houses draw different
    // chances. At z = 10 they are 4 and 5.
    const number = Math.floor(z / house) * 2 + (side > 0 ? 1 : 0)
    const along = z / house - Math.floor(z / house)
    const isUpper = y > roofs[0]!.y
    const shine = received(side * wallSide, y, z, -side, 0)
    // The height within the opening, 0 at the sill and 1 at the top: from 3.5 to 4.75 upstairs and
    // from 0.25 to 2.3 below.
    const storey = isUpper ? (y - 3.5) / 1.25 : (y - 0.25) / 2.05
    const panels = isUpper ? 5 : 6
    const panel = ((along - 0.07) / 0.86) * panels
    const isOpening = storey > 0 && storey < 1 && panel > 0 && panel < panels
    const isPost = along < 0.03 || along > 0.97
    if (!isOpening) {
      const color = isPost || storey > 1 ? timber : plaster
      glowAt(color, shine * (0.85 + 0.3 * grain(z * 3, y * 3)) + 0.05, out)
      return
    }
    const inPanel = panel - Math.floor(panel)
    // Upright bars, and rungs that stand half a step higher in the middle than at the sides.
    const isMiddle = Math.abs(inPanel - 0.5) < 0.23
    const rungs = storey * (isUpper ? 4 : 7) + (isMiddle ? 0.5 : 0)
    // The distance to the nearest bar or rung. The factors turn shares into rough metres: seven
    // rungs in 2.05 metres stand 0.29 apart.
    const lattice = Math.min(
      Math.abs(Math.abs(inPanel - 0.5) - 0.23) * 0.7,
      Math.abs(rungs - Math.round(rungs)) * (isUpper ? 0.3 : 0.29),
    )
    const isBoard = !isUpper && storey < 0.32
    const isFrame = inPanel < 0.07 || inPanel > 0.93 || storey < 0.04 || storey > 0.96 || isBoard
    // Far lattices are finer than a pixel.
    const wood = isFrame ? 1 : smooth(0.022, 0.008, lattice) * smooth(24, 8, z) + 0.25 * smooth(8, 24, z)
    const isHome = chance(number, isUpper ? 2 : 1) < (isUpper ? 0.7 : 0.86)
    const inside = isHome
      ? (0.42 + 0.6 * chance(number, 3)) * smooth(-0.5, 4.5, z) * (0.75 + 0.35 * grain(z * 1.3 + number, y))
      : 0
    glowAt(timber, shine + 0.04, out)
    for (let channel = 0; channel < 3; channel++) {
      // A dark pane gives back some moonlight and part of the lit timber that is still in out, so
      // it has to be worked out before the next line overwrites that channel.
      const pane = isHome ? paper[channel]! * inside : 0.35 * moonlight[channel]! + 0.4 * out[channel]!
      out[channel] = out[channel]! * wood + pane * (1 - wood)
    }
  }

  /** The way along a ray to the lantern it meets, and how far from its middle it does. */
  function meetLantern(x: number, y: number, rayX: number, rayY: number, startZ: number) {
    const side = rayX > 0 ? lantern.side : -lantern.side
    // Where the ray crosses the row of lanterns, as a place in it. The neighbours are tried as
    // well, since a lantern has width; going from near to far, the first hit is the one in front.
    const middle = Math.round((startZ + (side - x) / rayX - lantern.first) / lantern.gap)
    for (let place = Math.max(0, middle - 1); place <= middle + 1; place++) {
      const toZ = lanternAt(place) - startZ
      if (toZ < 0.3) continue
      const aside = (x + rayX * toZ - side) / lantern.width
      const up = (y + rayY * toZ - lantern.y) / lantern.height
      if (aside * aside + up * up < 1) return { way: toZ, aside, up }
      // A gold cap above and below, a cord, and a tassel.
      if (Math.abs(aside) < 0.42 && Math.abs(up) < 1.13) return { way: toZ, aside, up: 2 }
      // An up of 2, 3 or 4 is a mark for cap, cord or tassel, not a height. The paper body stays
      // between -1 and 1, so look can tell them apart.
      if (Math.abs(aside) < 0.04 && up > 0 && up < 2.6) return { way: toZ, aside, up: 3 }
      if (Math.abs(aside) < 0.13 && up < 0 && up > -2.4) return { way: toZ, aside, up: 4 }
    }
    return undefined
  }

  /** The light that comes along a ray which starts in the street; z grows by 1 with each step of the ray. */
  function look(x: number, y: number, z: number, rayX: number, rayY: number, out: Light): void {
    // Ways are counted in metres along z: from the middle, a ray with rayX 0.5 meets the wall
    // after 5.4. Whatever is met sooner replaces this.
    let way = Math.abs(((rayX > 0 ? wallSide : -wallSide) - x) / rayX)
    const side = Math.sign(rayX)
    let kind: 'wall' | 'roof' | 'edge' = 'wall'
    if (y + rayY * way > 6.2) way = Number.POSITIVE_INFINITY
    for (const roof of roofs) {
      const toEdge = Math.abs((side * roof.edge - x) / rayX)
      const edgeY = y + rayY * toEdge
      if (toEdge < way && edgeY > roof.y && edgeY < roof.y + 0.16) {
        way = toEdge
        kind = 'edge'
      }
      // From the eye at 1.55 a ray with rayY 0.35 reaches the lower roof after 4 metres. It counts
      // only beyond the edge; nearer the middle the street is open.
      const toUnderside = (roof.y - y) / rayY
      if (rayY > 0 && toUnderside < way && Math.abs(x + rayX * toUnderside) > roof.edge) {
        way = toUnderside
        kind = 'roof'
      }
    }
    const met = meetLantern(x, y, rayX, rayY, z)
    if (met && met.way < way) {
      way = met.way
      const { aside, up } = met
      if (up === 4) glowAt(red, 0.7 + 0.5 * Math.abs(Math.sin(aside * 60)), out)
      else if (up > 1) glowAt(gold, up === 3 ? 0.1 : 0.5 * Math.sqrt(1 - (aside / 0.45) ** 2), out)
      else {
        // How far the round paper turns to the viewer: 1 in the middle, 0 at the rim.
        const facing = Math.sqrt(Math.max(0, 1 - aside * aside - up * up))
        // The angle around the lantern, times six, gives evenly spaced ribs that crowd towards the
        // rim. The clamp guards against rounding, as asin gives NaN beyond 1.
        const rib = Math.abs(Math.sin(Math.asin(clamp(aside / Math.sqrt(1 - up * up), -1)) * 6))
        for (let channel = 0; channel < 3; channel++) out[channel] = red[channel]! * 1.15
        mix(out, gold, 0.75 * facing ** 2.2)
        const strength = (0.5 + 2.1 * facing) * (0.7 + 0.3 * smooth(0, 0.25, rib))
        for (let channel = 0; channel < 3; channel++) out[channel]! *= strength
      }
    } else if (way === Number.POSITIVE_INFINITY) {
      sky(Math.abs(rayY) * 1.25, out)
      const distance = hypot(rayX - moon.x, rayY - moon.y) / moon.radius
      const disc = smooth(1.04, 0.96, distance) * 1.1 + 0.16 / (1 + (distance / 2.4) ** 2.2)
      out[0] += disc
      out[1] += disc * 0.93
      out[2] += disc * 0.78
      // The haze below must be passed over: with an endless way it would cover the sky entirely.
      return
    } else if (kind === 'wall') wall(side, y + rayY * way, z + way, out)
    else {
      const tiles = kind === 'edge' ? 0.55 + 0.45 * Math.abs(Math.sin((z + way) * 9)) : 0.7
      glowAt(
        tile,
        tiles * received(x + rayX * way, y + rayY * way, z + way, 0, kind === 'roof' ? -1 : -0.6) + 0.03,
        out,
      )
    }
    // Haze starts 3 metres from the eye and reaches about 0.59 at 33. As z is added, a mirrored
    // ray counts the way to the puddle too.
    mix(out, haze, 1 - Math.exp(-Math.max(0, z + way - 3) * 0.03))
  }

  // Shared by all calls of shade to spare new arrays for each pixel; nothing in them may be kept
  // from one call to the next.
  const mirrored: Light = [0, 0, 0]
  const blurred: Light = [0, 0, 0]
  const shade = (column: number, row: number, out: Light) => {
    const rayX = (column + 0.5 - view.x) / view.focal
    const rayY = (view.y - row - 0.5) / view.focal
    // A ray with rayY -0.1 reaches the ground after 15.5 metres.
    const toGround = rayY < 0 ? -eyeHeight / rayY : Number.POSITIVE_INFINITY
    const x = rayX * toGround
    // Written as a negation so that NaN, from 0 times infinity, also goes to look. So does a ray
    // that would touch the ground only behind a wall.
    if (!(Math.abs(x) < wallSide)) {
      look(0, eyeHeight, 0, rayX, rayY, out)
      return 1
    }
    // Flagstones, each a little higher or lower than the next, under a film of rain.
    const slab = Math.floor(toGround / 0.75)
    // Every other row of slabs is shifted by half a slab.
    const slabX = x / 0.95 + (slab % 2) / 2
    const joint = Math.min(
      Math.abs(slabX - Math.round(slabX)) * 0.95,
      Math.abs(toGround / 0.75 - Math.round(toGround / 0.75)) * 0.75,
    )
    const seam = smooth(0.03, 0.008, joint) * smooth(16, 6, toGround)
    const wet = smooth(-0.35, 0.45, puddles(x * 0.9, toGround * 0.55))
    const bump =
      0.02 * chance(slab * 37 + Math.round(slabX - 0.5), 4) + 0.022 * (1.2 - wet) * ripples(x * 9, toGround * 6)
    glowAt(stone, received(x, 0, toGround, 0, 1) * (0.8 + 0.25 * grain(x * 6, toGround * 6)) + 0.04, out)
    blurred.fill(0)
    for (let sample = 0; sample < 4; sample++) {
      // Four rays fan out up and down, which draws reflections into streaks; the drier the stone,
      // the wider the fan.
      const spread = (sample - 1.5) * (0.018 + 0.05 * (1 - wet))
      // The ground turns the ray upwards. The maximum keeps its rise at 0.01 or more before the
      // bump is added.
      look(x, 0, toGround, rayX + bump * 0.4, -rayY + bump + Math.max(spread, 0.01 + rayY), mirrored)
      for (let channel = 0; channel < 3; channel++) blurred[channel]! += mirrored[channel]! / 4
    }
    // Water mirrors more at a low angle: the value is near 1 far down the street, but 0.125 at
    // rayY -0.5.
    const flat = (1 + rayY) ** 3
    const mirror = (0.2 + 0.6 * flat) * (0.5 + 0.5 * wet) * (1 - 0.7 * seam)
    for (let channel = 0; channel < 3; channel++) {
      out[channel] = out[channel]! * (1 - 0.6 * seam) * (1 - mirror * 0.5) + blurred[channel]! * mirror
    }
    // The same formula as in look; if only one changed, wall and ground would differ where they
    // meet.
    mix(out, haze, 1 - Math.exp(-Math.max(0, toGround - 3) * 0.03))
    return 1
  }
  paint(film, shade)
  refineEdges(film, shade)
  // Two glows from the same threshold, a narrow one around the lights and a wide, fainter one.
  // They come after the edges are refined, so that they spread the final brightness.
  addGlow(film, { strength: 0.55, radius: 36, from: 0.7 })
  addGlow(film, { strength: 0.4, radius: 150, from: 0.7 })
  return develop(film, { vignette: 0.25 })
}
