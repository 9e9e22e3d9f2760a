// Tea at a warm table.
import {
  addGlow,
  clamp,
  createFilm,
  develop,
  type Film,
  hypot,
  type Light,
  light,
  mix,
  paint,
  ramp,
  smooth,
  width,
} from './film.ts'
import { drawDiscs } from './lights.ts'
import { layeredNoise, seededRandom } from './noise.ts'
import {
  blend,
  dot,
  drawStill,
  ellipsoid,
  openness,
  openTo,
  type Point,
  reflect,
  rod,
  type Solid,
  shadeHit,
  trace,
  unit,
} from './solids.ts'

/**
 * Shared by `drawStill` and the steam, which projects the cups itself, so the wisps stay over the
 * cups when these numbers change.
 */
const camera = { eye: [0, 1.75, -6] as Point, focal: 1420, horizon: 360, center: 1535 }
const cups = [
  [-0.92, -0.85],
  [-0.2, -1.1],
  [0.78, -0.95],
] as const

/** A clay teapot and cups on a wooden table, before warm window lights. */
export function drawGathering(): OffscreenCanvas {
  const film = createFilm()
  const random = seededRandom(77)
  const back = ramp([
    [0, '#4a2a18'],
    [0.5, '#7a4a28'],
    [1, '#5a3420'],
  ])
  paint(film, (x, y, out) => {
    back(y / 560, out)
    // The glow is half as strong 330 pixels to the side of its centre, and fades sooner up and
    // down.
    const near = 1 / (1 + (hypot(x - 1500, (y - 190) * 1.2) / 330) ** 2.2)
    out[0] += 0.75 * near
    out[1] += 0.45 * near
    out[2] += 0.18 * near
    return 1
  })
  const colors = ['#ffd08a', '#ffb566', '#ffe2b0', '#ff9c55']
  drawDiscs(film, random, {
    count: 60,
    size: 60,
    colors,
    strength: 0.5,
    place: () => [random() * width, 40 + 430 * random()],
  })
  drawDiscs(film, random, {
    count: 34,
    size: 32,
    colors,
    strength: 0.95,
    place: () => [1040 + 860 * random(), 120 + 330 * random()],
  })

  // The eye is at z -6, so the main light comes from behind the pot and the weaker fill from the
  // viewer's side.
  const key = unit([0.45, 0.75, 0.65])
  const fill = unit([-0.5, 0.5, -0.8])
  const keyLight = light('#ffcf96', 2.6)
  const fillLight = light('#ffe0c0', 0.75)
  const around = (ray: Point, out: Light) => {
    const glow = Math.max(0, dot(ray, unit([0.35, 0.25, 0.9])))
    const up = 0.5 + 0.5 * ray[1]
    out[0] = 0.1 + 0.14 * up + 1.5 * glow ** 12
    out[1] = 0.055 + 0.09 * up + 0.95 * glow ** 12
    out[2] = 0.03 + 0.05 * up + 0.45 * glow ** 12
  }
  // Scratch space that both `lightUp` and the table's `shade` overwrite: what it holds lasts only
  // until the next `lightUp` call.
  const mirrored: Light = [0, 0, 0]

  // Sums what a point receives from the main light, the fill, the surroundings and a highlight. It
  // reads `solids`, which is set farther down, so it must not be called before that.
  function lightUp(point: Point, normal: Point, view: Point, color: Readonly<Light>, gloss: number, out: Light) {
    const open = openness(solids, point, normal)
    const shine = Math.max(0, dot(normal, key)) * openTo(solids, point, key, 0.16)
    const front = Math.max(0, dot(normal, fill))
    const away = 1 + dot(view, normal)
    const bounced = reflect(view, normal)
    around(bounced, mirrored)
    // `away` is 0 where the surface faces the eye and 1 where it is seen edge-on, so mirroring
    // rises from 5% of `gloss` to all of it towards the outline.
    const mirror = gloss * (0.05 + 0.95 * clamp(away) ** 5) * open
    const spot = gloss * 0.9 * Math.max(0, dot(bounced, key)) ** 60 * shine * 3
    for (let channel = 0; channel < 3; channel++) {
      // `open` dims only the soft light, since `shine` already carries the main light's shadow.
      // The mirror image and the highlight are added without `color`, so they keep the tint of the
      // light.
      const received = shine * keyLight[channel]! + (front * fillLight[channel]! + 0.16 + 0.1 * normal[1]) * open
      out[channel] = color[channel]! * received + mirrored[channel]! * mirror + spot * keyLight[channel]!
    }
  }

  const clay = light('#8a4a30')
  const clayGrain = layeredNoise(5, 3)
  const pot: Solid = {
    around: [-0.03, 0.55, 0, 1.16],
    distance(x, y, z) {
      if (y < -0.01) return hypot(x, z) - 0.5 > 0 ? 0.3 : -y
      let shape = ellipsoid(x, y - 0.47, z, 0.72, 0.5)
      // The lid sits on a rim, with a knob on top.
      shape = blend(shape, ellipsoid(x, y - 0.86, z, 0.4, 0.14), 0.04)
      // `Math.min` joins the ring with a crisp edge, where `blend` would let it melt into the lid.
      shape = Math.min(shape, hypot(hypot(x, z) - 0.405, y - 0.865) - 0.022)
      shape = blend(shape, hypot(x, y - 1.06, z) - 0.085, 0.05)
      const spout = blend(
        rod(x, y, z, [-0.6, 0.42, 0], [-0.88, 0.56, 0], 0.14, 0.1),
        rod(x, y, z, [-0.88, 0.56, 0], [-1.04, 0.86, 0], 0.095, 0.068),
        0.16,
      )
      shape = blend(shape, spout, 0.2)
      const ring = hypot(hypot((x - 0.72) * 1.08, y - 0.56) - 0.29, z) - 0.05
      // Only the part of the ring beyond x 0.5 stays, so the handle does not run on through the
      // pot.
      shape = blend(shape, Math.max(ring, 0.5 - x), 0.1)
      // Takes a ball of radius 0.05 out of the end of the spout to open its mouth, which has to
      // wait until the spout is joined on.
      shape = Math.max(shape, 0.05 - hypot(x + 1.06, y - 0.9, z))
      return Math.max(shape, -y)
    },
    shade([x, y, z], normal, view, out) {
      const grain = 1 + 0.1 * clayGrain(x * 9, y * 9 + z * 5)
      const color: Light = [clay[0] * grain, clay[1] * grain, clay[2] * grain]
      lightUp([x, y, z], normal, view, color, 0.45, out)
    },
  }

  const porcelain = light('#f3e6d2')
  const tea = light('#b5652a')
  const cup = (left: number, depth: number): Solid => ({
    around: [left, 0.17, depth, 0.34],
    distance(x, y, z) {
      // Using only the distance from the cup's axis makes the shape round: the lines below
      // describe a flat profile that is turned about it.
      const aside = hypot(x - left, z - depth)
      // `Math.abs` turns the full body into a shell 0.022 thick; the next line cuts it open at
      // 0.3.
      const bowl = Math.abs(ellipsoid(aside, y - 0.32, 0, 0.25, 0.29)) - 0.011
      const wall = Math.max(bowl, y - 0.3, 0.02 - y)
      const foot = Math.max(Math.abs(aside - 0.105) - 0.014, Math.abs(y - 0.03) - 0.03)
      const drink = Math.max(ellipsoid(aside, y - 0.32, 0, 0.245, 0.285), y - 0.235)
      return Math.min(wall, foot, drink)
    },
    shade([x, y, z], normal, view, out) {
      const aside = hypot(x - left, z - depth)
      // `distance` does not tell which part was hit, so the place decides: tea faces up, at a
      // level of 0.235, inside the wall.
      const isDrink = normal[1] > 0.95 && y < 0.245 && aside < 0.235
      lightUp([x, y, z], normal, view, isDrink ? tea : porcelain, isDrink ? 1.4 : 0.8, out)
    },
  })

  // Has to be complete before `drawStill` runs, because the shading looks through this list for
  // shadows and reflections.
  const solids = [pot, ...cups.map(([left, depth]) => cup(left, depth))]
  const fibres = layeredNoise(9, 5, 0.6)
  const wood = ramp([
    [0, '#3f2415'],
    [0.45, '#643c24'],
    [0.75, '#7d4f31'],
    [1, '#94643f'],
  ])
  drawStill(film, camera, solids, {
    far: 3.4,
    shade(point, view, out) {
      const [x, , z] = point
      const board = Math.floor(z / 0.85)
      const rings = fibres(x * 0.35 + board * 17, z * 4.5) + 0.5 * fibres(x * 1.5, z * 34 + board)
      const color: Light = [0, 0, 0]
      wood(0.5 + 0.38 * rings + 0.1 * Math.sin(board * 12.9), color)
      const seam = smooth(0.012, 0.004, Math.abs(z / 0.85 - Math.round(z / 0.85)) * 0.85)
      const up: Point = [0, 1, 0]
      lightUp(point, up, view, color, 0.5, out)
      // Right below a thing it is darkest.
      const touch = openness(solids, point, up) ** 2.5
      for (let channel = 0; channel < 3; channel++) out[channel]! *= touch
      const bounced = reflect(view, up)
      const way = trace(solids, point, bounced)
      // A ray that meets nothing adds no reflection. Otherwise its share falls from 6% at contact
      // to about 2% at a distance of 0.2.
      if (way !== undefined) {
        shadeHit(solids, point, bounced, way, mirrored)
        mix(out, mirrored, 0.06 * Math.exp(-way * 5))
      }
      // Comes last, so that neither light nor reflection brightens the gap between boards.
      mix(out, [0.02, 0.01, 0.005], seam * 0.6)
    },
  })
  drawSteam(
    film,
    cups.map(([left, depth]) => {
      // The first cup, at -0.92 and -0.85, gets a scale of about 276, which puts its steam at x
      // 1281 and y 774.
      const scale = camera.focal / (depth - camera.eye[2])
      return [camera.center + left * scale, camera.horizon + (camera.eye[1] - 0.25) * scale]
    }),
  )
  addGlow(film, { strength: 0.4, radius: 60, from: 0.9 })
  return develop(film)
}

/** A wisp over each cup, thinner and wider as it rises. */
function drawSteam(film: Film, cups: readonly [x: number, y: number][]): void {
  const drift = layeredNoise(41, 3)
  const white = light('#fff0dc')
  const rise = 300
  paint(film, (x, y, out) => {
    let steam = 0
    for (const [left, top] of cups) {
      const up = (top - y) / rise
      // Besides saving work, this keeps `1 - up` from going below 0, where its power would be
      // `NaN`.
      if (up < 0 || up > 1 || Math.abs(x - left) > 120) continue
      const middle = left + 34 * up * drift(left, y / 90) + 14 * up
      const aside = Math.abs(x - middle) / (10 + 34 * up)
      const thread = 0.55 + 0.9 * drift(x / 30 + left, y / 85)
      // The wisp fades in over its first 36 pixels and thins out to nothing at 300. Where wisps
      // overlap they add up, and the `clamp` below limits the sum.
      steam += smooth(1, 0, aside) * Math.max(0, thread) * smooth(0, 0.12, up) * (1 - up) ** 1.3
    }
    mix(out, white, clamp(steam * 0.24))
    return 1
  })
}
