// Quiet grounds without a subject: they leave the page to its text.
import { addGlow, createFilm, develop, height, hypot, light, mix, paint, ramp, smooth, width } from './film.ts'
import { createNoise } from './noise.ts'

/** A wave that rises gently and falls steeply, as cloth does where it hangs over. */
const fold = (turn: number, lean: number) => Math.sin(turn + lean * Math.sin(turn))

/** Broad folds of cloth, lit from one side. */
export function drawSilk(): OffscreenCanvas {
  const film = createFilm()
  const bend = createNoise(3)
  const swell = createNoise(8)
  // The heights of the cloth, in pixels.
  const cloth = new Float32Array((width + 1) * (height + 1))
  for (let y = 0; y <= height; y++) {
    for (let x = 0; x <= width; x++) {
      const along = (x * 0.86 - y * 0.5) / 1000
      const across =
        (x * 0.5 + y * 0.86) / 1000 + 0.2 * bend(along * 0.9, y / 1900) + 0.035 * bend(along * 2.4 + 7, y / 700)
      const wide = fold(across * 6.4 + 0.9 * swell(along * 0.7, across * 0.8), 0.55)
      const middle = fold(across * 15.7 + 2.1 * swell(along * 1.1 + 9, across) + 1, 0.75)
      const narrow = fold(across * 37 + 3.2 * swell(along * 1.2 + 4, across * 1.2), 0.8)
      // Some folds run out, others begin.
      const strength = smooth(-0.5, 0.6, swell(along * 1.3 + 2, across * 1.5 + 4))
      cloth[y * (width + 1) + x] = 58 * wide + 26 * middle * (1.1 - 0.7 * strength) + 8 * narrow * strength
    }
  }
  const tone = ramp([
    [0, '#8f6d4d'],
    [0.3, '#bb9871'],
    [0.52, '#d8bc97'],
    [0.78, '#ecd9bb'],
    [1, '#fbf1df'],
  ])
  const sheen = light('#fff6e4')
  paint(film, (x, y, out) => {
    const index = y * (width + 1) + x
    const slopeX = cloth[index + 1]! - cloth[index]!
    const slopeY = cloth[index + width + 1]! - cloth[index]!
    const steep = 1 / hypot(slopeX, slopeY, 1)
    const facing = (-0.44 * slopeX - 0.42 * slopeY + 0.79) * steep
    tone(0.56 + (facing - 0.79) * 1.15, out)
    const shine = Math.max(0, (-0.24 * slopeX - 0.23 * slopeY + 0.94) * steep)
    mix(out, sheen, 0.75 * shine ** 90)
    return 1
  })
  addGlow(film, { strength: 0.25, radius: 50, from: 0.75 })
  return develop(film, { vignette: 0.12 })
}

/** Deep blue with seven fine waves and one light at the upper right. */
export function drawMeeting(): OffscreenCanvas {
  const film = createFilm()
  const lamp = { x: 1390, y: 190 }
  const ground = ramp([
    [0, '#0e2350'],
    [0.5, '#15356f'],
    [1, '#0b1d45'],
  ])
  const blue = light('#4f8fe0')
  const pale = light('#9cc6ff')
  const drift = createNoise(15)
  const waves = Array.from({ length: 7 }, (_, wave) => {
    const line = new Float32Array(width)
    for (let x = 0; x < width; x++) {
      const turn = x / 1920
      line[x] =
        590 +
        wave * 62 -
        250 * turn * (1 - wave * 0.1) +
        (96 - wave * 7) * Math.sin(turn * 4.4 + wave * 0.34 + 0.6) +
        26 * drift(turn * 2.2, wave * 0.31)
    }
    return line
  })
  paint(film, (x, y, out) => {
    ground((x * 0.35 + y) / (width * 0.35 + height), out)
    const near = 1 / (1 + (hypot(x - lamp.x, y - lamp.y) / 430) ** 2.2)
    mix(out, blue, 0.62 * near)
    const reach = 0.25 + 0.75 * smooth(1500, 250, hypot(x - lamp.x, y - lamp.y))
    for (const [wave, line] of waves.entries()) {
      const under = y - line[x]!
      const slope = x > 0 ? line[x]! - line[x - 1]! : 0
      const gap = Math.abs(under) / hypot(1, slope)
      // A veil below each line, lightest at its edge.
      if (under > 0) mix(out, blue, 0.085 * reach * Math.exp(-under / (70 + wave * 12)))
      mix(out, pale, reach * (0.5 - wave * 0.035) * smooth(1.5, 0.3, gap))
      mix(out, blue, 0.1 * reach * Math.exp(-gap / 9))
    }
    return 1
  })
  return develop(film, { vignette: 0.2 })
}
