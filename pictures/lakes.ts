// Pictures of lakes.
import { addGlow, addLayer, createFilm, develop, drawLayer, type Film, smooth } from './film.ts'
import { drawMountains } from './landscape.ts'
import { seededRandom } from './noise.ts'
import { drawRain, drawWillow } from './plants.ts'
import { drawClouds, drawSky, drawStars } from './sky.ts'
import { drawWater } from './water.ts'

/** A calm lake after sunset, with the lights of a town on the far shore. */
export function drawBlueHour(): OffscreenCanvas {
  const film = createFilm()
  // Sky, stars, clouds, mountains, town and water all take this row, so they meet in one line;
  // change it here and not in a single call.
  const shore = 650
  const glow = { x: 1230, y: 640, color: '#ffa873', strength: 0.75, size: 190 }
  drawSky(film, {
    horizon: shore,
    colors: [
      [0, '#10265c'],
      [0.4, '#23498e'],
      [0.7, '#5479b4'],
      [0.88, '#a59cb8'],
      [1, '#f4b796'],
    ],
    sun: glow,
  })
  drawStars(film, { horizon: shore, count: 320, seed: 9 })
  drawClouds(film, {
    horizon: shore,
    seed: 61,
    amount: 0.3,
    scale: 1.2,
    stretch: 5,
    lit: '#e6aeb0',
    shaded: '#3b558f',
    sun: glow,
    opacity: 0.7,
  })
  // The eye is almost at zero height and `isShore` leaves out ground below zero, so the feet of
  // the hills end at the shore: at z 5 zero height falls on row 650 + 0.001 * 1500 / 5 = 650.3.
  // Haze starts behind z 4 and hides 1 - exp(-0.06), about 6 percent, of the range at z 5, but
  // about 51 percent of the one at z 16.
  drawMountains(
    film,
    { horizon: shore, eye: 0.001, focal: 1500 },
    {
      ranges: [
        { z: 5, row: 585, outline: column => 0.5 + 0.5 * smooth(700, 1700, column) },
        { z: 9, row: 545 },
        { z: 16, row: 520 },
      ],
      seed: 35,
      rugged: 0.4,
      rock: '#10224c',
      lit: '#4b6ba6',
      air: '#7d8cb8',
      haze: 0.06,
      clearTo: 4,
      isShore: true,
    },
  )
  drawTown(film, shore)
  // Water is given only the film and its settings, so hills and town must be in the film before it
  // if they are to be mirrored.
  drawWater(film, { shore, color: '#0c2050', roughness: 60, ripple: 70, scale: 1.2, mirror: 0.7 })
  addGlow(film, { strength: 0.8, radius: 40, from: 0.9 })
  return develop(film)
}

/** Houses as dark blocks with lit windows, closest together around the middle of the town. */
function drawTown(film: Film, shore: number): void {
  // Houses and lamps draw from one generator in turn, so another number of houses also moves the
  // lamps.
  const random = seededRandom(17)
  const middle = 1190
  const houses = drawLayer(context => {
    context.fillStyle = '#14264f'
    for (let n = 0; n < 130; n++) {
      // The sum of three random numbers gathers around 1.5, so houses crowd at column 1190 and
      // thin out up to 1200 columns to either side; those beyond the edge are simply cut off.
      const x = middle + (random() + random() + random() - 1.5) * 800
      const high = 5 + random() * 14
      context.fillRect(x, shore - high, 8 + random() * 22, high)
    }
  })
  addLayer(film, houses)
  const lamps = drawLayer(context => {
    for (let n = 0; n < 420; n++) {
      const x = middle + (random() + random() + random() - 1.5) * 850
      // The power keeps most lamps low: 0.5 gives a rise of about 6 rows, while the highest come
      // near 34.
      const rise = random() ** 2.5 * 34
      context.fillStyle = random() < 0.85 ? '#ff9f43' : '#ffd79a'
      context.globalAlpha = 0.4 + 0.6 * random()
      const size = 1.6 + random() ** 3 * 2.6
      context.fillRect(x, shore - 3 - rise, size, size)
    }
  })
  // Strength and `isLight` hold for a whole layer, which is why the lamps have one apart from the
  // houses.
  addLayer(film, lamps, { strength: 3.2, isLight: true })
}

/** Hills like an ink wash over a still lake in drizzle, with willow twigs at the upper right. */
export function drawMist(): OffscreenCanvas {
  const film = createFilm()
  const shore = 690
  const sun = { x: 1150, y: 330, color: '#fffbe8', strength: 0.35, size: 330 }
  drawSky(film, {
    horizon: shore,
    colors: [
      [0, '#a9bdb8'],
      [0.5, '#c7d5cf'],
      [1, '#e2e8df'],
    ],
    sun,
  })
  // The range at z 4 loses about 12 percent to the haze and the one at z 26 about 86 percent, even
  // before the mist is added.
  drawMountains(
    film,
    { horizon: shore, eye: 0.001, focal: 1500 },
    {
      ranges: [
        { z: 4, row: 560, outline: column => 0.55 * smooth(700, -100, column) + 0.9 * smooth(1180, 1900, column) },
        { z: 6, row: 520, outline: column => 0.35 + 0.75 * smooth(250, 1150, column) * smooth(1900, 1200, column) },
        { z: 10, row: 440 },
        { z: 17, row: 370, outline: column => 0.6 + 0.5 * smooth(1500, 900, column) },
        { z: 26, row: 330 },
      ],
      seed: 120,
      rugged: 0.4,
      rock: '#3c564f',
      lit: '#7d9a8c',
      air: '#d9e2da',
      haze: 0.085,
      clearTo: 2.5,
      mist: 2,
      isShore: true,
    },
  )
  drawWater(film, { shore, color: '#8fa8a0', roughness: 14, ripple: 22, scale: 0.8, mirror: 0.7 })
  // Both curtains of twigs and then the rain use this one generator, so their order is part of the
  // picture.
  const random = seededRandom(31)
  const twigs = (count: number, size: number, longest: number, colors: string[], blur: number) =>
    drawLayer(context => {
      for (let twig = 0; twig < count; twig++) {
        const across = random()
        // Twigs grow longer to the right: with a longest of 520, one at the left end hangs 182
        // rows at most, one at the right end up to 520.
        const length = longest * (0.35 + 0.65 * random()) * (0.35 + 0.65 * across)
        drawWillow(context, { x: 1130 + 820 * across, length, size, colors }, random)
      }
    }, blur)
  // The smaller, blurred and paler twigs come first, so that the sharp ones hang in front of them.
  addLayer(film, twigs(44, 34, 520, ['#7f9b74', '#93ad80', '#a6bc8e'], 2.5), { opacity: 0.6 })
  addLayer(film, twigs(34, 46, 680, ['#48694a', '#5f8352', '#7d9c5e', '#98b070'], 0))
  addLayer(
    film,
    drawLayer(context => drawRain(context, random, 520, 46, '#ffffff'), 0.6),
    { opacity: 0.28 },
  )
  return develop(film, { vignette: 0.15 })
}
