// Mountain pictures.
import { addGlow, addLayer, createFilm, develop, drawLayer, type Film, hypot, width } from './film.ts'
import { drawMountains } from './landscape.ts'
import { seededRandom } from './noise.ts'
import { drawClouds, drawSky, drawStars } from './sky.ts'

/** Six ranges one behind the other at sunrise, with mist in the valleys. */
export function drawAlpine(): OffscreenCanvas {
  const film = createFilm()
  const horizon = 470
  const sun = { x: 1235, y: 345, color: '#ffdba6', strength: 2, size: 70 }
  drawSky(film, {
    horizon,
    colors: [
      [0, '#2f5c9e'],
      [0.4, '#6f9bcb'],
      [0.7, '#b9cfe0'],
      [0.88, '#ffe0b8'],
      [1, '#ffd09a'],
    ],
    sun,
  })
  drawClouds(film, { horizon, seed: 6, amount: 0.42, scale: 1.2, stretch: 3, lit: '#ffe3cc', shaded: '#a9b6d2', sun })
  // Ranges must run from near to far, because the first and last set how deep the ground is
  // sampled, here from 1.15 to 24.7. A row below the horizon means crests lower than the eye: row
  // 800 at z 2.3 gives a height of 1 - 330 * 2.3 / 1500, about 0.49. A row so low that this falls
  // to zero would leave no range.
  drawMountains(
    film,
    { horizon, eye: 1, focal: 1500, center: 1000 },
    {
      ranges: [
        { z: 2.3, row: 800 },
        { z: 3.3, row: 735 },
        { z: 5.1, row: 620 },
        { z: 8, row: 500 },
        { z: 12.5, row: 350 },
        { z: 19, row: 370 },
      ],
      seed: 40,
      rugged: 0.44,
      rock: '#16233f',
      lit: '#7f9ac6',
      air: '#b4c6de',
      sunlit: { color: '#ffd3a6', x: sun.x },
      haze: 0.09,
      clearTo: 1.9,
      mist: 1.6,
    },
  )
  addGlow(film, { strength: 0.5, radius: 160 })
  return develop(film)
}

/** A valley whose slopes meet in glowing haze, under stretched rosy clouds. */
export function drawTwilight(): OffscreenCanvas {
  const film = createFilm()
  const horizon = 600
  const sun = { x: 1190, y: 560, color: '#ffc08a', strength: 2.2, size: 90 }
  drawSky(film, {
    horizon,
    colors: [
      [0, '#4b3a78'],
      [0.35, '#8d5590'],
      [0.65, '#d9788c'],
      [0.85, '#ffab82'],
      [1, '#ffd29a'],
    ],
    sun,
  })
  drawClouds(film, { horizon, seed: 33, amount: 0.6, scale: 1.3, stretch: 5, lit: '#ffc2ae', shaded: '#a0618f', sun })
  // Gives the share of a range's full height at a column, lowest at the sun and about 1 at `width`
  // columns from it; `width` here hides the imported one. The 70 rounds the bottom, which would
  // otherwise come to a point, and 1.6 caps the far slopes. For `valley(900, 0.12)` the sun's
  // column gets 0.12 + 0.88 * (70 / 900) ** 1.15, about 0.17.
  const valley = (width: number, floor: number) => (column: number) =>
    floor + (1 - floor) * Math.min(1.6, hypot(column - sun.x, 70) / width) ** 1.15
  // Farther ranges get narrower valleys with higher floors, so their slopes show stepwise behind
  // the nearer ones.
  drawMountains(
    film,
    { horizon, eye: 0.6, focal: 1500, center: 1100 },
    {
      ranges: [
        { z: 2, row: 560, outline: valley(900, 0.12) },
        { z: 3, row: 520, outline: valley(760, 0.14) },
        { z: 4.8, row: 490, outline: valley(650, 0.18) },
        { z: 7.5, row: 480, outline: valley(560, 0.24) },
        { z: 12, row: 490, outline: valley(480, 0.35) },
        { z: 19, row: 520, outline: valley(420, 0.5) },
      ],
      seed: 70,
      rugged: 0.42,
      rock: '#21152f',
      lit: '#6d4570',
      air: '#b9799c',
      sunlit: { color: '#ffbd8c', x: sun.x, width: 650 },
      haze: 0.1,
      clearTo: 2.4,
      mist: 0.8,
    },
  )
  addGlow(film, { strength: 0.6, radius: 180 })
  return develop(film)
}

/** Low hills at dusk, with points of light like fireflies. */
export function drawViolet(): OffscreenCanvas {
  const film = createFilm()
  const horizon = 760
  const glow = { x: 1200, y: 735, color: '#ffb3a8', strength: 0.75, size: 150 }
  drawSky(film, {
    horizon,
    colors: [
      [0, '#2a1f58'],
      [0.45, '#553a8c'],
      [0.75, '#9a5fb0'],
      [0.92, '#e08fb8'],
      [1, '#ffb9b4'],
    ],
    sun: glow,
  })
  // Stars come before clouds and hills, so that both can cover them.
  drawStars(film, { horizon, count: 420, seed: 5 })
  drawClouds(film, {
    horizon,
    seed: 47,
    amount: 0.4,
    scale: 1.3,
    stretch: 6,
    lit: '#f0a9c9',
    shaded: '#6c4795',
    sun: glow,
  })
  // The nearest range lies before `clearTo`, so only mist veils it; at z 15 the haze alone hides
  // about 56 percent.
  drawMountains(
    film,
    { horizon, eye: 0.35, focal: 1500 },
    {
      ranges: [
        { z: 2.6, row: 880 },
        { z: 4.4, row: 810 },
        { z: 8, row: 745 },
        { z: 15, row: 690 },
      ],
      seed: 91,
      rugged: 0.36,
      rock: '#1d1438',
      lit: '#5d4587',
      air: '#8a5ca8',
      sunlit: { color: '#e993ba', x: glow.x },
      haze: 0.07,
      clearTo: 3.4,
      mist: 0.45,
    },
  )
  // Drawn after the hills to float before them, and before the glow, which works on what the film
  // already holds.
  drawFireflies(film)
  addGlow(film, { strength: 0.9, radius: 34, from: 0.9 })
  return develop(film)
}

/** Near ones are large, soft and faint, far ones small and bright; most float over the hills. */
function drawFireflies(film: Film): void {
  const random = seededRandom(8)
  // Blur and strength hold for a whole layer, so each size gets its own; the generator runs on
  // through all three.
  for (const { count, size, blur, strength, spread } of [
    { count: 26, size: 15, blur: 3, strength: 0.35, spread: 330 },
    { count: 60, size: 5, blur: 1.5, strength: 1.6, spread: 220 },
    { count: 150, size: 2, blur: 0.5, strength: 3, spread: 150 },
  ]) {
    const layer = drawLayer(context => {
      for (let n = 0; n < count; n++) {
        // A power below 1 shifts them to the right: 0.5 lands at about 63 percent of the width,
        // within limits of 8 and 98 percent.
        const x = width * (0.08 + 0.9 * random() ** 0.7)
        // Two random numbers less 1 gather around zero, so rows cluster at 830; the large ones
        // stray up to 330 rows, the small ones 150.
        const y = 830 + (random() + random() - 1) * spread
        context.globalAlpha = 0.35 + 0.65 * random()
        context.fillStyle = random() < 0.7 ? '#ffe2b0' : '#f6c2ff'
        // Without a new path, each fill would paint the earlier discs again in the present colour.
        context.beginPath()
        context.arc(x, y, size * (0.6 + 0.7 * random()), 0, 2 * Math.PI)
        context.fill()
      }
    }, blur)
    addLayer(film, layer, { strength, isLight: true })
  }
}
