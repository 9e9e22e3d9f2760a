// Pictures of the sea.
import { addGlow, createFilm, develop, type Film, hypot, light, mix, paint, smooth } from './film.ts'
import { drawMountains } from './landscape.ts'
import { layeredNoise } from './noise.ts'
import { drawClouds, drawSky, drawStars } from './sky.ts'
import { drawWater } from './water.ts'

/** A low sun over the sea with its path of light, a headland, and foam that runs up the beach. */
export function drawCoast(): OffscreenCanvas {
  const film = createFilm()
  const shore = 590
  // The same record goes to the sky and the clouds, so the glow and the lit cloud sides agree. In
  // drawSky half of the strength is left 34 rows above or below this place, and 34 / 0.8 = 42.5
  // pixels beside it.
  const sun = { x: 1230, y: 535, color: '#ffb25e', strength: 5, size: 34 }
  drawSky(film, {
    horizon: shore,
    colors: [
      [0, '#3a2f6b'],
      [0.35, '#7a4a8a'],
      [0.6, '#c8688a'],
      [0.8, '#f0905f'],
      [1, '#ffc078'],
    ],
    sun,
  })
  drawClouds(film, {
    horizon: shore,
    seed: 21,
    amount: 0.5,
    scale: 1.5,
    stretch: 3.2,
    lit: '#ffb98a',
    shaded: '#6d4479',
    sun,
  })
  drawMountains(
    film,
    { horizon: shore, eye: 0.001, focal: 1500 },
    {
      ranges: [
        { z: 6, row: 480, outline: column => smooth(1440, 1900, column) },
        { z: 10, row: 520, outline: column => smooth(1330, 1700, column) },
      ],
      seed: 14,
      rugged: 0.48,
      rock: '#3b2850',
      lit: '#a56a78',
      air: '#e08f78',
      haze: 0.07,
      clearTo: 4,
      isShore: true,
    },
  )
  drawWater(film, { shore, color: '#2c2350', roughness: 70, ripple: 190, scale: 1.3, mirror: 0.45 })
  // Mixes sand and foam into what the film already holds, so it has to come after the water.
  drawBeach(film)
  addGlow(film, { strength: 0.5, radius: 140 })
  return develop(film)
}

/** Wet sand that shines like the sky, and the foam of the last waves, as thin as lace where it runs out. */
function drawBeach(film: Film): void {
  const edge = layeredNoise(3, 2)
  const bubbles = layeredNoise(4, 4, 0.6)
  const sand = light('#7d4c62')
  const foam = light('#ffdccb')
  const waves = [
    { row: 985, bend: 30, depth: 46, strength: 0.75 },
    { row: 905, bend: 14, depth: 22, strength: 0.4 },
    { row: 846, bend: 7, depth: 12, strength: 0.22 },
  ]
  paint(
    film,
    (x, y, out) => {
      for (const [index, { row, bend, depth, strength }] of waves.entries()) {
        // Each wave reads the noise at its own offset, so the edges don't run in step. The last
        // term tilts them: at x = 1000 the line lies 12 rows lower than at x = 0.
        const line = row + bend * edge(x / 760 + index * 3.1, index * 7.3) + x * 0.012
        const behind = line - y
        // Rows grow downwards, so a negative value means beach below the wave's line. Only the
        // first and lowest wave lays sand; the others would paint it over that wave's foam.
        if (index === 0 && behind < 0) {
          // The film of water left on the sand still shows the sky.
          mix(out, sand, 0.35 + 0.45 * smooth(0, 95, -behind))
          continue
        }
        if (behind > depth) continue
        const thin = behind / depth
        // Foam breaks up away from its front: at thin = 0 a noise of -0.2 already gives full foam,
        // at thin = 0.5 it takes 0.75.
        const lace = smooth(-0.5, 0.55, bubbles(x / 46, y / 11) + 0.75 - 1.9 * thin)
        // The last smooth softens the front over four rows and blanks the upper waves below their
        // own lines, where thin is negative.
        mix(out, foam, lace * (1 - thin) * smooth(-1.5, 2.5, behind) * strength)
      }
      return 1
    },
    800,
  )
}

/** The full moon over a bay between two headlands. */
export function drawMoon(): OffscreenCanvas {
  const film = createFilm()
  const shore = 640
  const moon = { x: 1210, y: 270, color: '#b9c4ea', strength: 0.5, size: 200 }
  drawSky(film, {
    horizon: shore,
    colors: [
      [0, '#0b1c48'],
      [0.5, '#1c3a78'],
      [0.85, '#3b62a0'],
      [1, '#6f90bd'],
    ],
    sun: moon,
  })
  drawStars(film, { horizon: shore, count: 700, seed: 3 })
  // Comes after the stars, so that the disc covers those behind it, and before the clouds, so that
  // they can drift across it.
  drawMoonDisc(film, moon, 98)
  drawClouds(film, {
    horizon: shore,
    seed: 52,
    amount: 0.42,
    scale: 1.2,
    stretch: 4,
    lit: '#c3cfea',
    shaded: '#31507f',
    sun: moon,
    opacity: 0.75,
  })
  drawMountains(
    film,
    { horizon: shore, eye: 0.001, focal: 1500 },
    {
      ranges: [
        { z: 4, row: 470, outline: column => smooth(620, -100, column) + smooth(1560, 2050, column) },
        { z: 7, row: 530, outline: column => smooth(980, 300, column) + smooth(1430, 1750, column) },
        { z: 14, row: 590 },
      ],
      seed: 23,
      rugged: 0.42,
      rock: '#0d1d3d',
      lit: '#4d6ea6',
      air: '#5579ac',
      haze: 0.07,
      clearTo: 3,
      isShore: true,
    },
  )
  drawWater(film, { shore, color: '#0a1a3c', roughness: 90, ripple: 230, scale: 1.5, mirror: 0.6 })
  addGlow(film, { strength: 0.5, radius: 120, from: 0.9 })
  return develop(film)
}

function drawMoonDisc(film: Film, { x: left, y: top }: { x: number; y: number }, radius: number): void {
  const plains = layeredNoise(12, 4, 0.42)
  const bright = light('#fff0cc', 1.5)
  const dark = light('#e0d0a8', 0.95)
  paint(
    film,
    (x, y, out) => {
      const distance = hypot(x - left, y - top)
      if (distance > radius + 1) return 0
      const across = (x - left) / radius
      const down = (y - top) / radius
      const patch = smooth(-0.1, 0.65, plains(across * 1.5 + 4, down * 1.5) + 0.18)
      // The place still holds the sky, so it is overwritten before the darker patches are mixed
      // in.
      for (let channel = 0; channel < 3; channel++) out[channel] = bright[channel]!
      mix(out, dark, patch * 0.7)
      // The rim fades over two pixels: with a radius of 98 the disc is full at 97 and gone at 99.
      return smooth(radius + 1, radius - 1, distance)
    },
    top - radius - 2,
    top + radius + 2,
  )
}
