// Skies: colours from the top to the horizon, a sun or moon that lights the air around it, and clouds.
import {
  clamp,
  type Film,
  height,
  hypot,
  type Light,
  light,
  mix,
  paint,
  ramp,
  smooth,
  softField,
  width,
} from './film.ts'
import { createNoise, layeredNoise, seededRandom } from './noise.ts'

interface Sun {
  x: number
  y: number
  color: string
  /** Light at its place, where 1 is the brightest that a screen shows. */
  strength: number
  /** Pixels to where half of it is left. */
  size: number
}

export interface Sky {
  /** The row that the colours reach. */
  horizon: number
  colors: readonly (readonly [place: number, color: string])[]
  sun?: Sun
}

export function drawSky(film: Film, { horizon, colors, sun }: Sky): void {
  const color = ramp(colors)
  const sunlight = sun && light(sun.color, sun.strength)
  // Down to the last row: far land doesn't quite reach the horizon.
  paint(film, (x, y, out) => {
    color(y / horizon, out)
    if (!sun || !sunlight) return 1
    // Light is lost in the air along the ground, so the glow is wider than high.
    const distance = hypot((x - sun.x) * 0.8, y - sun.y)
    const near = 1 / (1 + (distance / sun.size) ** 2.2)
    for (let channel = 0; channel < 3; channel++) out[channel]! += sunlight[channel]! * near
    return 1
  })
}

export interface Clouds {
  horizon: number
  seed: number
  /** From 0, a clear sky, to 1, a covered one. */
  amount: number
  /** Cloud sizes: a larger number gives smaller clouds. */
  scale?: number
  /** How much longer than deep they are. */
  stretch?: number
  lit: string
  shaded: string
  sun: { x: number; y: number }
  opacity?: number
}

/** A layer of clouds over the land: small and close towards the horizon, lit on the side of the sun. */
export function drawClouds(film: Film, clouds: Clouds): void {
  const { horizon, seed, amount, scale = 1, stretch = 2.4, sun, opacity = 0.9 } = clouds
  const shape = layeredNoise(seed, 6, 0.55)
  const bend = createNoise(seed + 1)
  const cover = softField((x, y) => {
    const away = scale / (clamp((horizon - y) / horizon) + 0.18)
    const aside = ((x - width / 2) / width) * away * 3.2
    const thickness = shape((aside + 0.5 * bend(aside * 0.8, away)) / stretch, away * 1.6) + amount - 0.55
    return thickness > 0 ? 1 - Math.exp(-2.6 * thickness) : 0
  }, 4)
  const lit = light(clouds.lit)
  const shaded = light(clouds.shaded)
  const color: Light = [0, 0, 0]
  paint(
    film,
    (x, y, out) => {
      const here = cover(x, y)
      if (here < 0.004) return 0
      const toSunX = sun.x - x
      const toSunY = sun.y - y
      const distance = hypot(toSunX, toSunY) + 1
      const reach = Math.min(30, distance) / distance
      const rise = here - cover(x + toSunX * reach, y + toSunY * reach)
      for (let channel = 0; channel < 3; channel++) color[channel] = shaded[channel]!
      mix(color, lit, clamp(0.85 - here * 0.75 + rise * 1.6 + 0.5 / (1 + distance / 250)))
      mix(out, color, here * opacity * smooth(horizon, horizon * 0.92, y))
      return 1
    },
    0,
    Math.min(height, horizon),
  )
}

/** Faint stars, fewer towards the horizon. */
export function drawStars(
  film: Film,
  { horizon, count, seed }: { horizon: number; count: number; seed: number },
): void {
  const random = seededRandom(seed)
  for (let star = 0; star < count; star++) {
    const x = Math.floor(random() * width)
    const y = Math.floor(random() ** 1.5 * horizon * 0.85)
    const strength = random() ** 5 * 0.8 + 0.05
    const warmth = random() * 0.25
    const index = (y * width + x) * 3
    for (const [step, share] of [
      [0, 1],
      [3, 0.35],
      [-3, 0.35],
      [width * 3, 0.35],
      [-width * 3, 0.35],
    ] as const) {
      const at = index + step
      if (at < 0 || at + 2 >= film.length) continue
      film[at]! += strength * share * (0.8 + warmth)
      film[at + 1]! += strength * share * 0.9
      film[at + 2]! += strength * share * (1.1 - warmth)
    }
  }
}
