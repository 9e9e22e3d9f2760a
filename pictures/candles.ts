// Candles in the dark.
import {
  addGlow,
  addLayer,
  createFilm,
  develop,
  drawLayer,
  hypot,
  type Light,
  light,
  mix,
  paint,
  ramp,
  width,
} from './film.ts'
import { drawDiscs } from './lights.ts'
import { layeredNoise, seededRandom } from './noise.ts'
import { drawStill, openness, openTo, type Point, reflect, type Solid, shadeHit, trace } from './solids.ts'

/**
 * A unit at depth z measures focal / (z - eye z) pixels, so 250 at z 0. The flames are placed with
 * these numbers too, so they stay on their candles when the camera changes.
 */
const camera = { eye: [0, 1.15, -6] as Point, focal: 1500, horizon: 430, center: 1175 }
/**
 * Places and sizes in units of the scene, with y upwards and the table at 0. Wax, light and flames
 * all read this list.
 */
const candles = [
  { x: -0.78, z: 0.15, radius: 0.17, top: 0.62 },
  { x: -0.38, z: -0.2, radius: 0.2, top: 1.05 },
  { x: 0.04, z: 0.3, radius: 0.21, top: 1.55 },
  { x: 0.46, z: -0.25, radius: 0.18, top: 0.8 },
  { x: 0.84, z: 0.2, radius: 0.19, top: 1.2 },
]
/**
 * How far above the rim the light of a flame is taken to start.
 */
const flameHeight = 0.13

/** Five candles of different height, lit from within at the top, before amber discs of light. */
export function drawCandles(): OffscreenCanvas {
  const film = createFilm()
  const random = seededRandom(19)
  const back = ramp([
    [0, '#170a06'],
    [0.6, '#2c150a'],
    [1, '#231007'],
  ])
  paint(film, (x, y, out) => {
    back(y / 700, out)
    // One half at 420 pixels from the middle, and red gains most, so the wall behind the candles
    // glows amber.
    const near = 1 / (1 + (hypot(x - 1180, (y - 380) * 1.1) / 420) ** 2.2)
    out[0] += 0.36 * near
    out[1] += 0.125 * near
    out[2] += 0.02 * near
    return 1
  })
  const colors = ['#ff8c2a', '#ffa545', '#f56f20']
  drawDiscs(film, random, {
    count: 46,
    size: 64,
    colors,
    strength: 0.3,
    place: () => [random() * width, 30 + 560 * random()],
  })
  drawDiscs(film, random, {
    count: 30,
    size: 30,
    colors,
    strength: 0.55,
    place: () => [520 + 1250 * random(), 90 + 440 * random()],
  })

  const flameLight = light('#ffae5c', 0.34)
  /** What the flames give to a place: near ones most. */
  function lit(point: Point, normal: Point, own?: (typeof candles)[number], hasShades = false): number {
    let sum = 0
    for (const candle of candles) {
      // A candle's own flame is left out, as shade adds its glow through the wax instead.
      if (candle === own) continue
      const toX = candle.x - point[0]
      const toY = candle.top + flameHeight - point[1]
      const toZ = candle.z - point[2]
      const distance = hypot(toX, toY, toZ)
      const facing = (toX * normal[0] + toY * normal[1] + toZ * normal[2]) / distance
      const ray: Point = [toX / distance, toY / distance, toZ / distance]
      // The solids are declared further down, so lit may run only once they exist, as it does
      // while shading. Even full shade lets a quarter of the light through.
      const open = hasShades ? 0.25 + 0.75 * openTo(solids, point, ray, 0.12) : 1
      // The 0.15 lets light reach a little around the edge, and the 0.12 keeps the sum finite
      // close to a flame.
      sum += (open * Math.max(0, facing + 0.15)) / (0.12 + distance ** 2)
    }
    return sum
  }

  const wax = light('#f2cf9a')
  const glow = light('#ffab52')
  const drips = layeredNoise(6, 3)
  const solids = candles.map((candle): Solid => {
    const { x: left, z: depth, radius, top } = candle
    // The bounds are a middle and a radius that reaches the rim with 0.06 to spare for the uneven
    // wax: about 0.41 for the first candle.
    return {
      around: [left, top / 2, depth, hypot(top / 2, radius) + 0.06],
      distance(x, y, z) {
        const aside = hypot(x - left, z - depth)
        const turn = Math.atan2(z - depth, x - left)
        // The place of the candle shifts the noise, so each one has drips of its own.
        const uneven = 0.006 * drips(turn * 1.3 + left * 9, y * 2.2)
        const wall = aside - radius - uneven
        // The rim stands over a pool of melted wax.
        const lip = y - top - 0.02 * drips(turn * 1.5, left * 7)
        // Rounds the edge between wall and rim with a radius of 0.025.
        const outer = hypot(Math.max(0, wall + 0.025), Math.max(0, lip + 0.025)) - 0.025
        const pool = hypot(aside * 0.75, y - top - 0.07) - 0.13
        // Takes the pool out of the candle and cuts it off at the table. The factor 0.9 keeps the
        // result on the short side, since the uneven surface makes the distance inexact and too
        // long a step could pass through the wax.
        return Math.max(outer, -pool, -y) * 0.9
      },
      shade(point, normal, _, out) {
        const under = Math.max(0, top - point[1])
        // One part fades fast and one slowly: 2.65 at the rim, about 1.2 at 0.16 below it, and a
        // faint rest further down.
        const within = 2.1 * Math.exp(-under / 0.16) + 0.55 * Math.exp(-under / 0.6)
        const received = 0.05 + lit(point, normal, candle)
        // The edge of a candle lets less light through to the eye.
        const facing = 0.45 + 0.55 * Math.abs(normal[2])
        for (let channel = 0; channel < 3; channel++) {
          out[channel] = wax[channel]! * (received * flameLight[channel]! + within * facing * glow[channel]! * 0.55)
        }
      },
    }
  })
  const grain = layeredNoise(9, 4)
  const table = light('#6e4a33')
  // One colour is reused for all points of the table; it is filled and mixed in at once, so its
  // value must not be kept.
  const mirrored: Light = [0, 0, 0]
  drawStill(film, camera, solids, {
    far: 4,
    shade(point, view, out) {
      const [x, , z] = point
      const up: Point = [0, 1, 0]
      const open = openness(solids, point, up)
      // The noise changes far faster in depth than sideways, which draws the grain of the wood out
      // along x.
      const tone = 0.8 + 0.3 * grain(x * 0.6, z * 7)
      const shone = lit(point, up, undefined, true)
      for (let channel = 0; channel < 3; channel++) {
        out[channel] = table[channel]! * tone * open * (0.03 + shone * flameLight[channel]! * 9)
      }
      const bounced = reflect(view, up)
      const way = trace(solids, point, bounced)
      // Where the mirrored ray meets no candle, the table keeps its own colour.
      if (way === undefined) return
      shadeHit(solids, point, bounced, way, mirrored)
      // The reflection fades with the length of the ray, from 0.3 at the foot of a candle to about
      // 0.045 one unit away.
      mix(out, mirrored, 0.3 * Math.exp(-way * 1.9))
    },
  })
  // The flames are a flat layer over the finished candles, so nothing in the scene can hide them.
  // They come before the glow, which needs their brightness.
  addLayer(film, drawLayer(drawFlames, 0.7), { strength: 5, isLight: true })
  addGlow(film, { strength: 0.5, radius: 44, from: 0.8 })
  addGlow(film, { strength: 0.35, radius: 200, from: 0.8 })
  return develop(film, { vignette: 0.3 })
}

function drawFlames(context: OffscreenCanvasRenderingContext2D): void {
  // A sequence of its own, so the shapes of the flames don't depend on how many discs are drawn.
  const random = seededRandom(4)
  for (const { x, z, top } of candles) {
    // The middle candle has z 0.3, so its scale is 1500 / 6.3, about 238. Its flame stands at x
    // 1184.5 and starts at y 343, slightly below the rim, in the pool.
    const scale = camera.focal / (z - camera.eye[2])
    const left = camera.center + x * scale
    const base = camera.horizon - (top - 0.035 - camera.eye[1]) * scale
    const high = scale * (0.24 + 0.06 * random())
    const wide = high * 0.2
    const lean = (random() - 0.5) * wide * 0.7
    context.strokeStyle = '#4a2a18'
    context.lineWidth = scale * 0.009
    context.beginPath()
    context.moveTo(left, base + scale * 0.01)
    context.lineTo(left + lean * 0.2, base - high * 0.2)
    context.stroke()
    const shape = new Path2D()
    // The outline goes up the right side and back down the left. The lean moves the tip fully and
    // the foot not at all, so the flame stays on its wick.
    shape.moveTo(left, base - high * 0.06)
    shape.bezierCurveTo(
      left + wide * 1.5,
      base - high * 0.22,
      left + wide * 0.65 + lean,
      base - high * 0.62,
      left + lean,
      base - high,
    )
    shape.bezierCurveTo(
      left - wide * 0.65 + lean,
      base - high * 0.62,
      left - wide * 1.5,
      base - high * 0.22,
      left,
      base - high * 0.06,
    )
    // The colours run from foot to tip, and the foot is clear, so the wick drawn before shows
    // through.
    const color = context.createLinearGradient(0, base, 0, base - high)
    color.addColorStop(0.04, '#3d5cc000')
    color.addColorStop(0.16, '#7a6aa066')
    color.addColorStop(0.32, '#ffc163')
    color.addColorStop(0.55, '#fff0bd')
    color.addColorStop(0.8, '#ffc867')
    color.addColorStop(1, '#ff9838')
    context.fillStyle = color
    context.fill(shape)
  }
}
