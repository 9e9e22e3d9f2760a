// Seeded random numbers and layered noise: the same picture at every run.

export type Random = () => number
/** Smooth values of about -1 to 1 over the plane. */
export type Noise = (x: number, y: number) => number

export function seededRandom(seed: number): Random {
  let state = seed >>> 0
  return () => {
    state = (state + 0x6d2b79f5) >>> 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

const tableSize = 256

/** Gradient noise with one hill or hollow for about each unit. */
export function createNoise(seed: number): Noise {
  const random = seededRandom(seed)
  const order = Uint8Array.from({ length: tableSize }, (_, index) => index)
  for (let last = tableSize - 1; last > 0; last--) {
    const other = Math.floor(random() * (last + 1))
    const kept = order[last]!
    order[last] = order[other]!
    order[other] = kept
  }
  const places = new Uint8Array(2 * tableSize)
  places.set(order)
  places.set(order, tableSize)
  const slopeX = new Float64Array(tableSize)
  const slopeY = new Float64Array(tableSize)
  for (let index = 0; index < tableSize; index++) {
    const angle = random() * 2 * Math.PI
    slopeX[index] = Math.cos(angle) * 1.5
    slopeY[index] = Math.sin(angle) * 1.5
  }
  return (x, y) => {
    const cellX = Math.floor(x)
    const cellY = Math.floor(y)
    const u = x - cellX
    const v = y - cellY
    const left = cellX & 255
    const right = (cellX + 1) & 255
    const top = cellY & 255
    const bottom = (cellY + 1) & 255
    const a = places[places[left]! + top]!
    const b = places[places[right]! + top]!
    const c = places[places[left]! + bottom]!
    const d = places[places[right]! + bottom]!
    const easeU = u * u * u * (u * (u * 6 - 15) + 10)
    const easeV = v * v * v * (v * (v * 6 - 15) + 10)
    const upper = slopeX[a]! * u + slopeY[a]! * v
    const upperRight = slopeX[b]! * (u - 1) + slopeY[b]! * v
    const lower = slopeX[c]! * u + slopeY[c]! * (v - 1)
    const lowerRight = slopeX[d]! * (u - 1) + slopeY[d]! * (v - 1)
    const above = upper + (upperRight - upper) * easeU
    const below = lower + (lowerRight - lower) * easeU
    return above + (below - above) * easeV
  }
}

// Each octave is turned, so that the grid beneath never shows.
const turnCos = Math.cos(0.65)
const turnSin = Math.sin(0.65)

/** Several octaves, each half as strong and twice as fine as the one before. */
export function layeredNoise(seed: number, octaves: number, gain = 0.5): Noise {
  const noise = createNoise(seed)
  return (x, y) => {
    let sum = 0
    let strength = 1
    for (let octave = 0; octave < octaves; octave++) {
      sum += strength * noise(x, y)
      strength *= gain
      const turned = (x * turnCos - y * turnSin) * 2.03
      y = (x * turnSin + y * turnCos) * 2.03 + 17.3
      x = turned
    }
    return sum
  }
}

/** Octaves folded into sharp crests, from 0 in the valleys to about 1: the shape of mountains. */
export function ridgedNoise(seed: number, octaves: number, gain = 0.5): Noise {
  const noise = createNoise(seed)
  return (x, y) => {
    let sum = 0
    let strength = 0.55
    let above = 1
    for (let octave = 0; octave < octaves; octave++) {
      const crest = Math.max(0, 1 - Math.abs(noise(x, y)) * 1.6)
      const folded = crest * crest
      sum += folded * strength * above
      above = Math.min(1, folded * 1.6)
      strength *= gain
      const turned = (x * turnCos - y * turnSin) * 2.03
      y = (x * turnSin + y * turnCos) * 2.03 + 17.3
      x = turned
    }
    return sum
  }
}
