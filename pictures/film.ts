// What the pictures are drawn on: a sheet of light, which holds more than a screen can show, so that the sun
// and lamps glow by themselves. Canvas drawings are laid on it, and it is developed into a canvas at the end.
import { seededRandom } from './noise.ts'

export const width = 1920
export const height = 1080

/** Red, green and blue light of each pixel. */
export type Film = Float32Array
/** Light, not the number of a colour: half of it is half as bright. */
export type Light = [red: number, green: number, blue: number]

export const createFilm = (): Film => new Float32Array(width * height * 3)

const toLight = (level: number) => (level <= 0.04045 ? level / 12.92 : ((level + 0.055) / 1.055) ** 2.4)
const toLevel = (light: number) => (light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055)
const lightOfLevel = Float32Array.from({ length: 256 }, (_, level) => toLight(level / 255))

const channels = (color: string): Light =>
  [1, 3, 5].map(start => Number.parseInt(color.slice(start, start + 2), 16)) as Light

/** The light of a colour such as `#ffcc88`, made stronger or weaker. */
export const light = (color: string, strength = 1): Light =>
  channels(color).map(level => lightOfLevel[level]! * strength) as Light

/** As in `Math`, but ten times as fast. */
export const hypot = (x: number, y: number, z = 0) => Math.sqrt(x * x + y * y + z * z)

export const clamp = (value: number, low = 0, high = 1) => Math.min(high, Math.max(low, value))

/** 0 before `from`, 1 after `to`, and a soft passage between. */
export function smooth(from: number, to: number, value: number): number {
  const share = clamp((value - from) / (to - from))
  return share * share * (3 - 2 * share)
}

export function mix(out: Light, other: Readonly<Light>, share: number): void {
  out[0] += (other[0] - out[0]) * share
  out[1] += (other[1] - out[1]) * share
  out[2] += (other[2] - out[2]) * share
}

const rampSteps = 1024

/** Colours that pass into each other: `ramp([[0, '#123456'], …])(0.3, out)`. */
export function ramp(stops: readonly (readonly [place: number, color: string])[]): (place: number, out: Light) => void {
  const table = new Float32Array((rampSteps + 1) * 3)
  const [first] = stops
  const last = stops.at(-1)!
  for (let step = 0; step <= rampSteps; step++) {
    const place = step / rampSteps
    const after = stops.find(stop => stop[0] > place) ?? last
    const before = stops.findLast(stop => stop[0] <= place) ?? first!
    const share = after[0] > before[0] ? (place - before[0]) / (after[0] - before[0]) : 0
    const from = channels(before[1])
    const to = channels(after[1])
    for (let channel = 0; channel < 3; channel++) {
      table[step * 3 + channel] = toLight((from[channel]! + (to[channel]! - from[channel]!) * share) / 255)
    }
  }
  return (place, out) => {
    const index = Math.round(clamp(place) * rampSteps) * 3
    out[0] = table[index]!
    out[1] = table[index + 1]!
    out[2] = table[index + 2]!
  }
}

/** Writes a pixel's light to `out` and gives how much of the pixel that covers. */
export type Shader = (x: number, y: number, out: Light) => number

/** Paints every pixel between two rows. `out` starts with the light that is there. */
export function paint(film: Film, shader: Shader, top = 0, bottom = height): void {
  const out: Light = [0, 0, 0]
  for (let y = Math.max(0, Math.floor(top)); y < Math.min(height, bottom); y++) {
    for (let x = 0; x < width; x++) {
      const index = (y * width + x) * 3
      const red = film[index]!
      const green = film[index + 1]!
      const blue = film[index + 2]!
      out[0] = red
      out[1] = green
      out[2] = blue
      const cover = shader(x, y, out)
      film[index] = red + (out[0] - red) * cover
      film[index + 1] = green + (out[1] - green) * cover
      film[index + 2] = blue + (out[2] - blue) * cover
    }
  }
}

/** Smooths steps at edges: where neighbours differ, four places of the pixel are looked at in place of one. */
export function refineEdges(film: Film, look: (x: number, y: number, out: Light) => void): void {
  const first = film.slice()
  const out: Light = [0, 0, 0]
  const isEdge = (index: number, other: number) => {
    for (let channel = 0; channel < 2; channel++) {
      const here = first[index + channel]!
      const there = first[other + channel]!
      if (Math.abs(here - there) > 0.03 + 0.2 * Math.min(1, here + there)) return true
    }
    return false
  }
  for (let y = 1; y < height - 1; y++) {
    for (let x = 1; x < width - 1; x++) {
      const index = (y * width + x) * 3
      const row = width * 3
      if (
        !isEdge(index, index + 3) &&
        !isEdge(index, index - 3) &&
        !isEdge(index, index + row) &&
        !isEdge(index, index - row)
      )
        continue
      let [red, green, blue] = [0, 0, 0]
      for (let sample = 0; sample < 4; sample++) {
        look(x + (sample % 2) / 2 - 0.25, y + (sample >> 1) / 2 - 0.25, out)
        // One very bright sample would make the whole pixel white, and the edge jagged again.
        red += Math.min(2, out[0]) / 4
        green += Math.min(2, out[1]) / 4
        blue += Math.min(2, out[2]) / 4
      }
      film[index] = red
      film[index + 1] = green
      film[index + 2] = blue
    }
  }
}

/** Slow values are computed for every fourth pixel and read softly between: good for clouds and mist. */
export function softField(value: (x: number, y: number) => number, step = 4): (x: number, y: number) => number {
  const columns = Math.ceil(width / step) + 2
  const rows = Math.ceil(height / step) + 2
  const values = new Float32Array(columns * rows)
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) values[row * columns + column] = value(column * step, row * step)
  }
  return (x, y) => {
    const column = clamp(x / step, 0, columns - 1.001)
    const row = clamp(y / step, 0, rows - 1.001)
    const index = Math.floor(row) * columns + Math.floor(column)
    const across = column % 1
    const upper = values[index]! + (values[index + 1]! - values[index]!) * across
    const lower = values[index + columns]! + (values[index + columns + 1]! - values[index + columns]!) * across
    return upper + (lower - upper) * (row % 1)
  }
}

export type Drawing = (context: OffscreenCanvasRenderingContext2D) => void

/** A canvas drawing of the picture's size. Blurred as a whole: a blur for each shape would take minutes. */
export function drawLayer(draw: Drawing, blur = 0): OffscreenCanvas {
  const layer = new OffscreenCanvas(width, height)
  draw(layer.getContext('2d')!)
  if (!blur) return layer
  const blurred = new OffscreenCanvas(width, height)
  const context = blurred.getContext('2d')!
  context.filter = `blur(${blur}px)`
  context.drawImage(layer, 0, 0)
  return blurred
}

interface LayerLook {
  /** How many times the brightness of the colours: lamps shine, shades don't. */
  strength?: number
  opacity?: number
  /** Light is added to what is there; other drawings cover it. */
  isLight?: boolean
}

export function addLayer(film: Film, layer: OffscreenCanvas, look: LayerLook = {}): void {
  const { strength = 1, opacity = 1, isLight = false } = look
  const { data } = layer.getContext('2d')!.getImageData(0, 0, width, height)
  for (let pixel = 0; pixel < width * height; pixel++) {
    const alpha = data[pixel * 4 + 3]!
    if (!alpha) continue
    const cover = (alpha / 255) * opacity
    const rest = isLight ? 1 : 1 - cover
    for (let channel = 0; channel < 3; channel++) {
      const index = pixel * 3 + channel
      film[index] = film[index]! * rest + lightOfLevel[data[pixel * 4 + channel]!]! * strength * cover
    }
  }
}

/** Softens a sheet of any size by running means, three of which come close to a true blur. */
function spread(sheet: Float32Array, columns: number, rows: number, radius: number): void {
  const line = new Float32Array(Math.max(columns, rows))
  const pass = (start: number, step: number, count: number) => {
    let sum = 0
    for (let at = -radius; at <= radius; at++) sum += sheet[start + clamp(at, 0, count - 1) * step]!
    for (let at = 0; at < count; at++) {
      line[at] = sum / (2 * radius + 1)
      sum += sheet[start + Math.min(count - 1, at + radius + 1) * step]!
      sum -= sheet[start + Math.max(0, at - radius) * step]!
    }
    for (let at = 0; at < count; at++) sheet[start + at * step] = line[at]!
  }
  for (let round = 0; round < 3; round++) {
    for (let channel = 0; channel < 3; channel++) {
      for (let row = 0; row < rows; row++) pass(row * columns * 3 + channel, 3, columns)
      for (let column = 0; column < columns; column++) pass(column * 3 + channel, columns * 3, rows)
    }
  }
}

const glowStep = 4

/** What is brighter than the screen can show spreads into its surroundings, as in a lens. */
export function addGlow(film: Film, { strength = 0.5, radius = 60, from = 1 } = {}): void {
  const columns = width / glowStep
  const rows = height / glowStep
  const sheet = new Float32Array(columns * rows * 3)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const index = (y * width + x) * 3
      const target = (Math.floor(y / glowStep) * columns + Math.floor(x / glowStep)) * 3
      for (let channel = 0; channel < 3; channel++) {
        sheet[target + channel]! += Math.max(0, film[index + channel]! - from) / glowStep ** 2
      }
    }
  }
  spread(sheet, columns, rows, Math.max(1, Math.round(radius / glowStep / 1.7)))
  const read = (channel: number) =>
    softField((x, y) => {
      const column = Math.min(columns - 1, x / glowStep)
      const row = Math.min(rows - 1, y / glowStep)
      return sheet[(row * columns + column) * 3 + channel]!
    }, glowStep)
  const [red, green, blue] = [read(0), read(1), read(2)]
  paint(film, (x, y, out) => {
    out[0] += red(x, y) * strength
    out[1] += green(x, y) * strength
    out[2] += blue(x, y) * strength
    return 1
  })
}

/** Above this the light is held back, so that bright places keep their shape. */
const shoulder = 0.7

interface Finish {
  exposure?: number
  /** How much darker the corners are. */
  vignette?: number
  /** Levels by which the grain differs from the light, up and down. Pictures full of detail need less. */
  grain?: number
}

/** The picture as a screen shows it. The fine grain keeps skies free of bands on a projector. */
export function develop(film: Film, { exposure = 1, vignette = 0.22, grain = 2 }: Finish = {}): OffscreenCanvas {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  const image = context.createImageData(width, height)
  const random = seededRandom(1)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const pixel = y * width + x
      const distance = hypot((x - width / 2) / (width / 2), (y - height / 2) / (height / 2)) / Math.SQRT2
      const shade = exposure * (1 - vignette * smooth(0.45, 1.05, distance))
      const speck = (random() + random() - 1) * grain
      for (let channel = 0; channel < 3; channel++) {
        const value = Math.max(0, film[pixel * 3 + channel]! * shade)
        const held =
          value < shoulder ? value : shoulder + (1 - shoulder) * (1 - Math.exp((shoulder - value) / (1 - shoulder)))
        image.data[pixel * 4 + channel] = Math.round(toLevel(held) * 255 + speck)
      }
      image.data[pixel * 4 + 3] = 255
    }
  }
  context.putImageData(image, 0, 0)
  return canvas
}
