// A table full of paper crafts, seen from above.
import {
  addLayer,
  clamp,
  createFilm,
  develop,
  drawLayer,
  type Film,
  type Light,
  light,
  mix,
  paint,
  ramp,
  smooth,
  width,
} from './film.ts'
import { layeredNoise, type Random, seededRandom } from './noise.ts'

type Context = OffscreenCanvasRenderingContext2D

interface Piece {
  x: number
  y: number
  /** In degrees. */
  turn: number
  /** Draws around 0, in a box of 400 by 400. */
  draw(context: Context): void
}

const room = 400
/** What lies on the table leaves its left part to words. */
const middle = 1430
/**
 * Shrinks the arrangement around the point (`middle`, 540). Each `lay` call applies it, so pieces
 * from different calls keep their places relative to each other: one at `middle - 168` ends up
 * about 144 left of the middle.
 */
const groupScale = 0.86

/** A cut piece of paper: its own fold or curl catches the light from the upper left. */
function cutOut(draw: (context: Context) => void, bend = 0.16): OffscreenCanvas {
  const sheet = new OffscreenCanvas(room, room)
  const context = sheet.getContext('2d')!
  context.translate(room / 2, room / 2)
  draw(context)
  // From here on paint lands only where `draw` has left paper, so the shading stops at the cut
  // edge and the rest stays transparent. `lay` needs that to get a shadow in the shape of the
  // piece.
  context.globalCompositeOperation = 'source-atop'
  const shade = context.createLinearGradient(-130, -130, 130, 130)
  shade.addColorStop(0, `rgb(255 255 255 / ${bend})`)
  shade.addColorStop(0.5, 'rgb(255 255 255 / 0)')
  shade.addColorStop(1, `rgb(60 20 0 / ${bend})`)
  context.fillStyle = shade
  context.fillRect(-room / 2, -room / 2, room, room)
  return sheet
}

/** Lays pieces on the table; the higher they stand off, the softer and farther their shadow. */
function lay(film: Film, pieces: readonly Piece[], lift: number, bend?: number): void {
  // Pieces are drawn in list order, later ones over earlier ones. They share one layer and so one
  // shadow: pieces of the same call cast none on each other.
  const layer = drawLayer(context => {
    context.translate(middle, 540)
    context.scale(groupScale, groupScale)
    context.translate(-middle, -540)
    for (const { x, y, turn, draw } of pieces) {
      context.save()
      context.translate(x, y)
      context.rotate((turn * Math.PI) / 180)
      context.drawImage(cutOut(draw, bend), -room / 2, -room / 2)
      context.restore()
    }
  })
  // The shadow is the layer itself, moved down and to the right, with `source-in` swapping its
  // colours for brown while keeping its shape. A lift of 10 gives a move of 9 and 12 pixels and a
  // blur of 8.
  const shadow = drawLayer(context => {
    context.drawImage(layer, lift * 0.9, lift * 1.2)
    context.globalCompositeOperation = 'source-in'
    context.fillStyle = '#3a1c08'
    context.fillRect(0, 0, width, 1080)
  }, lift * 0.8)
  // The shadow has to go on before the layer, or it would darken the very pieces that cast it. It
  // falls on whatever earlier `lay` calls have put on the film.
  addLayer(film, shadow, { opacity: 0.5 })
  addLayer(film, layer, { strength: 0.95 })
}

const sheet = (color: string, wide: number, high: number) => (context: Context) => {
  context.fillStyle = color
  context.fillRect(-wide / 2, -high / 2, wide, high)
}

const heart = (color: string, size: number) => (context: Context) => {
  for (const side of [-1, 1]) {
    // Folded in the middle: one half lies a little in the shade.
    context.fillStyle = color
    context.beginPath()
    context.moveTo(0, -size * 0.45)
    context.bezierCurveTo(side * size * 0.25, -size, side * size * 1.1, -size * 0.75, side * size * 0.95, -size * 0.1)
    context.bezierCurveTo(side * size * 0.8, size * 0.35, side * size * 0.3, size * 0.6, 0, size * 0.92)
    context.fill()
    // The path is still the current one, so the second `fill` tints exactly the half just drawn.
    context.fillStyle = side > 0 ? 'rgb(70 10 0 / 13%)' : 'rgb(255 255 255 / 12%)'
    context.fill()
  }
}

const star = (color: string, size: number) => (context: Context) => {
  // Corners go round from the top in steps of 36 degrees, even ones at the tips and odd ones in
  // the notches: with a size of 50, corner 0 is at (0, -50) and corner 1 lies 23 from the centre.
  // Corner 10 falls on corner 0 again, which closes the star.
  const corner = (index: number): [number, number] => {
    const angle = -Math.PI / 2 + (index * Math.PI) / 5
    const reach = index % 2 ? size * 0.46 : size
    return [Math.cos(angle) * reach, Math.sin(angle) * reach]
  }
  for (let facet = 0; facet < 10; facet++) {
    context.beginPath()
    context.moveTo(0, 0)
    context.lineTo(...corner(facet))
    context.lineTo(...corner(facet + 1))
    context.closePath()
    context.fillStyle = color
    context.fill()
    context.fillStyle = facet % 2 ? 'rgb(80 30 0 / 16%)' : 'rgb(255 255 255 / 20%)'
    context.fill()
  }
}

/** One of the chain: it holds hands with its neighbours at 54 to each side. */
const person = (color: string, high: number, hasSkirt: boolean) => (context: Context) => {
  // The hands keep this height whatever `high` is, so that people of different sizes still meet.
  const hand = -34
  // Measured up from the feet, which stand at 46 for everyone. With a `high` of 200 the neck is at
  // -92 and the top of the head at -132.
  const neck = 46 - high * 0.69
  context.fillStyle = color
  context.strokeStyle = color
  context.lineCap = 'round'
  context.lineJoin = 'round'
  const limb = (thick: number, ...points: readonly (readonly [number, number])[]) => {
    context.lineWidth = thick
    context.beginPath()
    for (const [x, y] of points) context.lineTo(x, y)
    context.stroke()
  }
  context.beginPath()
  context.arc(0, neck - high * 0.075, high * 0.125, 0, 2 * Math.PI)
  context.fill()
  limb(high * 0.1, [-54, hand], [-high * 0.07, neck + high * 0.12], [high * 0.07, neck + high * 0.12], [54, hand])
  const hem = neck + high * 0.44
  const breadth = hasSkirt ? 0.2 : 0.105
  context.lineWidth = high * 0.06
  context.beginPath()
  context.moveTo(-high * 0.08, neck + high * 0.08)
  context.lineTo(high * 0.08, neck + high * 0.08)
  context.lineTo(high * breadth, hem)
  context.lineTo(-high * breadth, hem)
  context.closePath()
  context.fill()
  context.stroke()
  // The legs begin 6 above the hem, so that no gap opens between them and the body.
  for (const side of [-1, 1]) limb(high * 0.105, [side * high * 0.065, hem - 6], [side * high * 0.09, 46])
  // The chain was cut from folded paper: each fold runs down the middle.
  context.globalCompositeOperation = 'source-atop'
  // The stops at 0.49 and 0.51 lie about 1 to each side of the middle, so the tone jumps there and
  // reads as a crease.
  const fold = context.createLinearGradient(-56, 0, 56, 0)
  fold.addColorStop(0, 'rgb(60 10 0 / 20%)')
  fold.addColorStop(0.49, 'rgb(255 255 255 / 16%)')
  fold.addColorStop(0.51, 'rgb(60 10 0 / 14%)')
  fold.addColorStop(1, 'rgb(255 255 255 / 12%)')
  context.fillStyle = fold
  context.fillRect(-room / 2, -room / 2, room, room)
}

const pencil = (color: string) => (context: Context) => {
  const half = 118
  // Three long faces, each 5.4 high; the first overlaps the second by 0.1, so no gap shows between
  // them. They end at 84, where the bare wood of the point begins.
  const sides = [
    [-8, 'rgb(255 255 255 / 34%)'],
    [-2.7, 'rgb(255 255 255 / 0%)'],
    [2.7, 'rgb(40 0 0 / 26%)'],
  ] as const
  context.fillStyle = '#e9c796'
  context.beginPath()
  context.moveTo(half - 34, -8)
  context.lineTo(half, 0)
  context.lineTo(half - 34, 8)
  context.fill()
  context.fillStyle = color
  context.beginPath()
  context.moveTo(half - 10, -2.4)
  context.lineTo(half, 0)
  context.lineTo(half - 10, 2.4)
  context.fill()
  for (const [top, shade] of sides) {
    context.fillStyle = color
    context.fillRect(-half, top, 2 * half - 34, 5.4)
    context.fillStyle = shade
    context.fillRect(-half, top, 2 * half - 34, 5.4)
  }
  context.fillStyle = '#f4e7d3'
  context.fillRect(-half - 7, -8, 9, 16.2)
}

function scraps(random: Random, colors: readonly string[]): Piece[] {
  return Array.from({ length: 46 }, () => {
    // The order of the `random` calls decides the arrangement: an added or moved call changes the
    // scraps that follow. With values from 0 to 1 they lie in a ring 130 to 340 from the middle,
    // stretched by 1.15 up and down.
    const angle = random() * 2 * Math.PI
    const away = 130 + 210 * random()
    const size = 4 + 6 * random()
    const color = colors[Math.floor(random() * colors.length)]!
    return {
      x: middle + Math.cos(angle) * away,
      y: 540 + Math.sin(angle) * away * 1.15,
      turn: random() * 360,
      draw: random() < 0.5 ? sheet(color, size * 1.7, size) : star(color, size),
    }
  })
}

/** Coloured paper, a chain of four paper people, hearts, stars and pencils on a light wooden table. */
export function drawFamily(): OffscreenCanvas {
  const film = createFilm()
  const random = seededRandom(27)
  const wood = ramp([
    [0, '#c9a273'],
    [0.5, '#dfbe92'],
    [1, '#efd8b4'],
  ])
  const fibres = layeredNoise(3, 5, 0.55)
  const seamColor = light('#7d5228')
  paint(film, (x, y, out) => {
    const board = Math.floor((y + 60) / 216)
    const inBoard = (y + 60) / 216 - board
    // The board number shifts the noise, so the grain breaks off at each seam. Dividing x by far
    // more than y draws the fibres out along the board.
    const rings = fibres(x / 900 + board * 13.7, y / 46 + board * 5) + 0.4 * fibres(x / 260 + board, y / 9)
    wood(0.55 + 0.3 * rings + 0.12 * Math.sin(board * 9.7), out)
    // The limits run downwards, so the result is 1 right at a seam and 0 from 0.012 of a board,
    // about 2.6 pixels, away from it.
    mix(out, seamColor, 0.6 * smooth(0.012, 0.002, Math.min(inBoard, 1 - inBoard)))
    return 1
  })

  const red = '#e4573d'
  const teal = '#2f94a0'
  const yellow = '#f4b73c'
  const green = '#77b255'
  const pink = '#f29aa0'
  lay(
    film,
    [
      { x: middle - 95, y: 350, turn: -9, draw: sheet('#f3806b', 300, 230) },
      { x: middle + 120, y: 410, turn: 14, draw: sheet('#63b9bd', 270, 220) },
      { x: middle - 130, y: 735, turn: 7, draw: sheet('#f8cf62', 290, 225) },
      { x: middle + 105, y: 745, turn: -12, draw: sheet('#a5cf86', 275, 215) },
    ],
    6,
  )
  lay(film, scraps(random, [red, teal, yellow, green, pink, '#ffffff']), 2)
  lay(
    film,
    [
      { x: middle - 140, y: 300, turn: -16, draw: heart('#fff4ea', 42) },
      { x: middle + 155, y: 345, turn: 12, draw: star('#fff0b8', 50) },
      { x: middle - 170, y: 790, turn: 14, draw: heart(red, 40) },
      { x: middle - 30, y: 300, turn: 8, draw: star(yellow, 38) },
      { x: middle + 155, y: 800, turn: -8, draw: heart(pink, 34) },
      { x: middle - 50, y: 800, turn: -12, draw: star('#ffffff', 34) },
      { x: middle + 10, y: 905, turn: -5, draw: pencil(teal) },
      { x: middle + 215, y: 590, turn: 74, draw: pencil(red) },
    ],
    7,
  )
  const chain = [
    { color: red, high: 226, hasSkirt: false },
    { color: teal, high: 214, hasSkirt: true },
    { color: yellow, high: 170, hasSkirt: false },
    { color: green, high: 156, hasSkirt: true },
  ]
  // Places are 108 apart, twice the 54 that a hand reaches out, so neighbours join. The closing 0
  // is the `bend`, because `person` paints its own fold.
  lay(
    film,
    chain.map(({ color, high, hasSkirt }, place) => ({
      x: middle - 168 + place * 108,
      y: 590,
      turn: 0,
      draw: person(color, high, hasSkirt),
    })),
    10,
    0,
  )

  // Morning sun through a window: panes of light, soft at their edges.
  const paper = layeredNoise(8, 3)
  const sunlight: Light = [1.2, 1.13, 0.98]
  const shade: Light = [0.83, 0.8, 0.8]
  // This comes after the last `lay`, so that the same light multiplies table and paper alike.
  paint(film, (x, y, out) => {
    const across = (x + y * 0.42) / 560 + 0.1
    const down = (y - x * 0.1) / 520 + 0.22
    // Gives 0 near whole numbers, which makes the window bars, and 1 from a tenth away. The
    // product of both directions is bright only where neither has a bar.
    const bar = (place: number) => smooth(0.035, 0.1, Math.abs(place - Math.round(place)))
    const pane = bar(across) * bar(down)
    const grain = 1 + 0.03 * paper(x / 5, y / 5)
    for (let channel = 0; channel < 3; channel++) {
      out[channel] = clamp(
        out[channel]! * (shade[channel]! + (sunlight[channel]! - shade[channel]!) * pane) * grain,
        0,
        2,
      )
    }
    return 1
  })
  return develop(film, { vignette: 0.2 })
}
