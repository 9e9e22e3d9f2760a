// A dragon boat on a river.
import { drawBoat } from './boat.ts'
import { addLayer, createFilm, develop, drawLayer, type Film, smooth, width } from './film.ts'
import { drawMountains } from './landscape.ts'
import { createNoise, layeredNoise, type Random, seededRandom } from './noise.ts'
import { drawClouds, drawSky } from './sky.ts'
import { drawWater } from './water.ts'

type Context = OffscreenCanvasRenderingContext2D

/** It rows to the left, into the picture. */
const boat = { x: 1535, y: 838, scale: 0.78 }

/** The boat upside down, in strips that the waves push aside. */
function drawMirrored(context: Context, layer: OffscreenCanvas): void {
  const waves = createNoise(6)
  for (let down = 0; down < 230; down += 2) {
    // The slower wave's reach grows from 2 at the waterline to 12 at a depth of 200, so the
    // reflection breaks up towards its lower end.
    const aside = waves(down / 9, 2) * (2 + down * 0.05) + waves(down / 3.5, 8) * 2
    context.globalAlpha = 0.75 * (1 - down / 230)
    // The source strip climbs while its target sinks, which turns the boat over. At `down` 100,
    // row 737 is copied to row 942; the factor 1.05 flattens the reflection slightly.
    context.drawImage(layer, 0, boat.y + 4 - down * 1.05, width, 2, aside, boat.y + 4 + down, width, 2)
  }
}

/** Foam at the blades, and the long waves that the boat leaves. */
function drawWake(context: Context, random: Random): void {
  context.strokeStyle = '#ffffff'
  context.lineCap = 'round'
  for (let line = 0; line < 150; line++) {
    const along = random()
    // An `along` of 0 gives x 1301, and 1 gives about 2065, beyond the right edge: the foam trails
    // behind a boat that heads left.
    const x = boat.x - boat.scale * (300 - 980 * along)
    const y = boat.y + 8 + (random() - 0.25) * (8 + 62 * along)
    context.globalAlpha = (0.1 + 0.4 * random()) * (1 - along * 0.85)
    context.lineWidth = 0.8 + 1.6 * random()
    context.beginPath()
    context.moveTo(x, y)
    context.lineTo(x + 12 + 46 * random(), y + (random() - 0.5) * 2)
    context.stroke()
  }
}

/** One red boat on a jade river, before hills in the haze. */
export function drawDragonBoat(): OffscreenCanvas {
  const film = createFilm()
  // `drawBoat` and then `drawWake` take values from this one generator, so a change in how many
  // the boat uses also changes the foam.
  const random = seededRandom(55)
  const shore = 610
  const sun = { x: 1180, y: 300, color: '#fff6d8', strength: 0.5, size: 240 }
  drawSky(film, {
    horizon: shore,
    colors: [
      [0, '#74bfae'],
      [0.5, '#b2ddc6'],
      [1, '#eef5dc'],
    ],
    sun,
  })
  drawClouds(film, {
    horizon: shore,
    seed: 71,
    amount: 0.4,
    scale: 1.2,
    stretch: 4,
    lit: '#ffffff',
    shaded: '#b9d8cc',
    sun,
    opacity: 0.6,
  })
  drawHills(film, shore)
  drawWater(film, { shore, color: '#157563', roughness: 26, ripple: 60, scale: 1.1, mirror: 0.42 })
  // Drawn once and used for both reflection and boat, so the two match; a second `drawBoat` call
  // would go on with other random values.
  const layer = drawLayer(context => {
    context.translate(boat.x, boat.y)
    context.scale(-boat.scale, boat.scale)
    drawBoat(context, random)
  })
  // The reflection goes on first, so that the boat covers it where they meet; the foam comes last,
  // over both.
  addLayer(
    film,
    drawLayer(context => drawMirrored(context, layer), 1.4),
    { opacity: 0.62 },
  )
  addLayer(film, layer)
  addLayer(
    film,
    drawLayer(context => drawWake(context, random), 0.8),
  )
  return develop(film, { vignette: 0.18 })
}

/** Steep round hills, as they stand along rivers in the south. */
function drawHills(film: Film, shore: number): void {
  const towers = (seed: number, gap: number, least: number) => {
    const random = seededRandom(seed)
    // Each hill has a slot `gap` wide and a random place in it, which keeps hills from crowding
    // together. Slots start at -400 and run past the right edge, so slopes also reach in from
    // outside: a gap of 210 gives 13 hills.
    const places = Array.from({ length: Math.ceil((width + 800) / gap) }, (_, place) => ({
      x: -400 + (place + random()) * gap,
      high: 0.35 + 0.65 * random(),
      wide: gap * (0.45 + 0.4 * random()),
    }))
    const rock = layeredNoise(seed, 4, 0.5)
    return (column: number) =>
      (1 + 0.1 * rock(column / 52, 0)) *
      places.reduce((highest, { x, high, wide }) => {
        const away = Math.abs(column - x + 9 * rock(column / 60, 5)) / wide
        // Without the test, a column beyond the hill would raise a negative number to the power
        // 0.8 and give `NaN`. Halfway out, a hill still has about 85% of its height, hence the
        // steep sides. Where hills overlap the highest counts, and `least` fills the valleys.
        return away < 1 ? Math.max(highest, high * (1 - away ** 2.4) ** 0.8) : highest
      }, least)
  }
  drawMountains(
    film,
    { horizon: shore, eye: 0.001, focal: 1500 },
    {
      ranges: [
        { z: 5, row: 500, outline: column => 0.75 * smooth(520, -200, column) + smooth(1480, 1950, column) },
        { z: 8, row: 400, outline: towers(3, 210, 0.12) },
        { z: 13, row: 330, outline: towers(8, 170, 0.2) },
        { z: 21, row: 300, outline: towers(12, 150, 0.3) },
      ],
      seed: 140,
      rugged: 0.4,
      rock: '#14594a',
      lit: '#7fb38c',
      air: '#d3ead6',
      haze: 0.085,
      clearTo: 3,
      mist: 1.4,
      isShore: true,
    },
  )
}
