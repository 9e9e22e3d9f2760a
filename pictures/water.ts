// Water: it shows what stands above the shore, upside down, bent and drawn out by the waves.
import { clamp, type Film, height, type Light, light, mix, paint, width } from './film.ts'
import { layeredNoise } from './noise.ts'

export interface Water {
  /** Row of the far shore. */
  shore: number
  /** The water's own colour, seen where one looks down into it. */
  color: string
  /** Rows over which waves too small to be seen draw out the mirror image. */
  roughness?: number
  /** Rows by which the visible waves shift it. */
  ripple?: number
  /** A larger number gives smaller waves. */
  scale?: number
  /** Share of the mirror image at the near edge. */
  mirror?: number
  seed?: number
}

/** For each column the light summed up from the shore upwards: any stretch of rows is then read in two steps. */
function sumColumns(film: Film, shore: number): Float64Array {
  const sums = new Float64Array((shore + 1) * width * 3)
  for (let row = 0; row < shore; row++) {
    const source = (shore - 1 - row) * width * 3
    const target = row * width * 3
    for (let index = 0; index < width * 3; index++) {
      sums[target + width * 3 + index] = sums[target + index]! + film[source + index]!
    }
  }
  return sums
}

export function drawWater(film: Film, water: Water): void {
  const { shore, roughness = 30, ripple = 60, scale = 1, mirror = 0.6, seed = 1 } = water
  const waves = layeredNoise(seed, 4, 0.55)
  const own = light(water.color)
  const sums = sumColumns(film, shore)
  const image: Light = [0, 0, 0]

  function sumUpTo(row: number, column: number, channel: number): number {
    const whole = Math.floor(row)
    const index = (whole * width + column) * 3 + channel
    const sum = sums[index]!
    return whole < shore ? sum + (sums[index + width * 3]! - sum) * (row - whole) : sum
  }

  paint(
    film,
    (x, y, out) => {
      const depth = y - shore + 0.5
      const slope = waves(((x - width / 2) * 2.6 * scale) / (depth + 26), (560 * scale) / Math.sqrt(depth + 20))
      // The farther the water, the more waves one pixel holds.
      const seen = depth / (depth + 70)
      const middle = Math.abs(depth + slope * ripple * seen)
      const reach = 1 + roughness * (1 - 0.6 * seen)
      const low = clamp(middle - reach, 0, shore - 2)
      const high = clamp(middle + reach, low + 1, shore)
      const column = Math.round(clamp(x + slope * seen * ripple * 0.2, 0, width - 1))
      for (let channel = 0; channel < 3; channel++) {
        image[channel] = (sumUpTo(high, column, channel) - sumUpTo(low, column, channel)) / (high - low)
        out[channel] = own[channel]!
      }
      mix(out, image, 1 + (mirror - 1) * (depth / (height - shore)) ** 0.6)
      return 1
    },
    shore,
  )
}
