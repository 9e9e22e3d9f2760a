// Hills and mountains: a height for every place on the ground, seen from a point above it.
import { clamp, type Film, height, hypot, type Light, light, mix, smooth, width } from './film.ts'
import { layeredNoise, ridgedNoise } from './noise.ts'

export interface View {
  /** Row of the horizon. */
  horizon: number
  /** Height of the eye over the ground's zero. */
  eye: number
  /** Pixels that a thing as wide as its distance takes. */
  focal: number
  /** Column that the eye looks at. */
  center?: number
}

interface Place {
  x: number
  /** Away from the eye. */
  z: number
  height: number
  /** How the ground rises to the right and away from the eye. */
  slopeX: number
  slopeZ: number
}

interface Ground {
  near: number
  far: number
  height(x: number, z: number): number
  shade(place: Place, out: Light): void
  /** Places this low are left out, for example under water. */
  lowest?: number
}

/** Distance from one sample to the next, as a share of the distance to the eye. */
const sampleStep = 0.0025
/** Rows that a slope must take before it is shaded. */
const leastRows = 0.5

/** From far to near, so that every crest blends softly into what lies behind it. */
function drawGround(film: Film, view: View, ground: Ground): void {
  const { horizon, eye, focal, center = width / 2 } = view
  const { near, far, lowest = Number.NEGATIVE_INFINITY } = ground
  const place: Place = { x: 0, z: 0, height: 0, slopeX: 0, slopeZ: 0 }
  const upperLight: Light = [0, 0, 0]
  const lowerLight: Light = [0, 0, 0]

  function shade(x: number, z: number, altitude: number, out: Light) {
    const span = (z / focal) * 2
    place.x = x
    place.z = z
    place.height = altitude
    place.slopeX = (ground.height(x + span, z) - altitude) / span
    place.slopeZ = (ground.height(x, z + span) - altitude) / span
    ground.shade(place, out)
  }

  for (let column = 0; column < width; column++) {
    const aside = (column + 0.5 - center) / focal
    // The last sample that faced away or was drawn: the upper end of the next slope.
    let upper = Number.POSITIVE_INFINITY
    let upperZ = far
    let upperAltitude = 0
    let beforeUpper = upper
    let isShaded = false
    for (let z = far; z > near; z *= 1 - sampleStep) {
      const altitude = ground.height(aside * z, z)
      const row = altitude < lowest ? Number.POSITIVE_INFINITY : horizon - ((altitude - eye) * focal) / z
      const isSlope = upper < Number.POSITIVE_INFINITY && row > upper
      if (isSlope && row - upper < leastRows) continue
      if (isSlope) {
        if (!isShaded) {
          shade(aside * upperZ, upperZ, upperAltitude, upperLight)
          upper -= crestOver(beforeUpper, upper, row)
        }
        const end = Math.min(row, height + 1)
        shade(aside * z, z, Math.max(altitude, lowest), lowerLight)
        fillRows(film, column, upper, end, upperLight, lowerLight)
        for (let channel = 0; channel < 3; channel++) upperLight[channel] = lowerLight[channel]!
      }
      isShaded = isSlope
      beforeUpper = upper
      upper = row
      upperZ = z
      upperAltitude = altitude
    }
    if (isShaded && upper < height) fillRows(film, column, upper, height, upperLight, upperLight)
  }
}

/** The crest lies between the samples: how far over the highest one, by the curve through it and its neighbours. */
function crestOver(before: number, highest: number, after: number): number {
  const bend = before - 2 * highest + after
  return Number.isFinite(bend) && bend > 0 ? (before - after) ** 2 / (8 * bend) : 0
}

/** The first row is covered as far as the slope reaches into it; the last one is drawn over by the next slope. */
function fillRows(film: Film, column: number, from: number, to: number, upper: Light, lower: Light): void {
  for (let row = Math.max(0, Math.floor(from)); row < Math.min(height, to + 1); row++) {
    const index = (row * width + column) * 3
    const cover = row < from ? 1 - (from - row) : 1
    const share = Math.min(1, Math.max(0, (row + 0.5 - from) / (to - from)))
    for (let channel = 0; channel < 3; channel++) {
      const light = upper[channel]! + (lower[channel]! - upper[channel]!) * share
      film[index + channel]! += (light - film[index + channel]!) * cover
    }
  }
}

interface Range {
  /** Distance from the eye. */
  z: number
  /** Row that its highest crests reach. */
  row: number
  /** How high it is at a column, where 1 is its full height. */
  outline?: (column: number) => number
}

export interface Mountains {
  ranges: readonly Range[]
  seed: number
  /** From 0.3 for rounded hills to 0.55 for bare rock. */
  rugged?: number
  /** Colours in the shade and in the light, and of the air before them. */
  rock: string
  lit: string
  air: string
  /** Air near the sun, and the column where it stands. */
  sunlit?: { color: string; x: number; width?: number }
  /** How fast the air hides what is far, from which distance on. */
  haze: number
  clearTo?: number
  /** Mist on the valley floors. */
  mist?: number
  /** Leaves out what lies under water. */
  isShore?: boolean
}

/** An outline is asked for at each step of each ray, so it is worked out once for each column. */
function sampleColumns(outline: (column: number) => number): (column: number) => number {
  const margin = 8
  const values = Float32Array.from({ length: width + 2 * margin }, (_, index) => outline(index - margin))
  return column => {
    const place = clamp(column + margin, 0, values.length - 1.001)
    const index = Math.floor(place)
    return values[index]! + (values[index + 1]! - values[index]!) * (place - index)
  }
}

/** Mountain ranges one behind the other, each fading into the air at its foot. */
export function drawMountains(film: Film, view: View, mountains: Mountains): void {
  const { seed, rugged = 0.45, haze, clearTo = 0, mist = 0, sunlit, isShore } = mountains
  const { horizon, eye, focal, center = width / 2 } = view
  const ranges = mountains.ranges.map(({ z, row, outline }, index) => ({
    z,
    outline: outline && sampleColumns(outline),
    rise: eye + ((horizon - row) * z) / focal,
    relief: ridgedNoise(seed + index, 7, rugged),
  }))
  const drift = layeredNoise(seed + 50, 3)
  const rock = light(mountains.rock)
  const lit = light(mountains.lit)
  const air = light(mountains.air)
  const warmAir = light(sunlit?.color ?? mountains.air)
  const hazy: Light = [0, 0, 0]
  drawGround(film, view, {
    near: ranges[0]!.z * 0.5,
    far: ranges.at(-1)!.z * 1.3,
    lowest: isShore ? 0 : undefined,
    height(x, z) {
      let highest = isShore ? -1 : 0
      for (const { z: middle, rise, relief, outline } of ranges) {
        const away = (z - middle) / (middle * 0.17)
        if (away * away > 6) continue
        const column = center + (x / z) * focal
        const shape = 0.4 + 0.8 * relief((x / middle) * 1.7, (z / middle) * 1.7)
        const full = Math.exp(-away * away * 0.5) * rise * shape * (outline?.(column) ?? 1)
        const altitude = isShore ? full - 0.05 * rise : full
        if (altitude > highest) highest = altitude
      }
      return highest
    },
    shade({ x, z, height: altitude, slopeX, slopeZ }, out) {
      const steep = 1 / hypot(slopeX, slopeZ, 1)
      for (let channel = 0; channel < 3; channel++) {
        out[channel] = rock[channel]!
        hazy[channel] = air[channel]!
      }
      mix(out, lit, steep * 0.12 + clamp((0.1 - slopeX * 0.8) * steep) * 0.42)
      const low = mist * Math.exp(-altitude / (0.035 * z)) * (1 + 0.7 * clamp(drift((x / z) * 5, z * 0.8), -1))
      if (sunlit) {
        const fromSun = Math.abs(center + (x / z) * focal - sunlit.x) / (sunlit.width ?? 750)
        mix(hazy, warmAir, smooth(1, 0, fromSun) * smooth(ranges[0]!.z * 1.5, ranges.at(-1)!.z * 0.9, z) * 0.9)
      }
      mix(out, hazy, 1 - Math.exp(Math.min(0, (clearTo - z) * haze) - low))
    },
  })
}
