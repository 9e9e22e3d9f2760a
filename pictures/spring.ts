// Plum blossom and lanterns for the new year.
import {
  addGlow,
  addLayer,
  createFilm,
  develop,
  drawLayer,
  type Film,
  hypot,
  type Light,
  light,
  mix,
  paint,
  ramp,
  smooth,
  width,
} from './film.ts'
import { drawDiscs } from './lights.ts'
import { type Random, seededRandom } from './noise.ts'

type Context = OffscreenCanvasRenderingContext2D
/**
 * Serves both as the start of a branch and as a place for blossoms. The angle is in radians and
 * rows grow downwards, so 2.85 points left and a little down.
 */
type Twig = { x: number; y: number; angle: number; thickness: number }

/** Shade, wood and the light on its upper side: colour, breadth and place over the middle, as shares of the twig. */
const bark = [
  ['#33150f', 1, 0],
  ['#5b2f24', 0.7, 0.12],
  ['#8d5a46', 0.24, 0.26],
] as const

/** Angular, as plum wood grows; gives the places where blossoms sit. */
function drawBranch(context: Context, random: Random, start: Twig, length: number, places: Twig[]): void {
  let { x, y, angle, thickness } = start
  const end = thickness * 0.35
  // Steps of about 46 pixels, at least two: a length of 760 gives 17.
  const steps = Math.max(2, Math.round(length / 46))
  context.lineCap = 'round'
  for (let step = 0; step < steps; step++) {
    const reach = (length / steps) * (0.8 + 0.4 * random())
    angle += (random() - 0.5) * 0.5
    const nextX = x + Math.cos(angle) * reach
    const nextY = y + Math.sin(angle) * reach
    // Thins by the same amount at each step, down to 35% of the start. It has to use
    // start.thickness, as thickness itself shrinks in this loop: from 20 in 17 steps, each takes
    // off about 0.76.
    const next = thickness + (end - start.thickness) / steps
    // Goes from the widest, darkest stroke to the narrowest, brightest one, since each covers the
    // last. At a thickness of 20 the bright strip is 4.8 wide and lies 5.2 above the middle, still
    // inside the wood.
    for (const [color, wide, up] of bark) {
      context.strokeStyle = color
      context.lineWidth = thickness * wide
      context.beginPath()
      context.moveTo(x, y - thickness * up)
      context.lineTo(nextX, nextY - next * up)
      context.stroke()
    }
    // Thick wood stays bare. A branch that starts at 32 and takes 22 steps gets its first place at
    // step 17, though its twigs may add places earlier.
    if (thickness < 16) places.push({ x: nextX, y: nextY, angle, thickness })
    // The recursion ends because a twig starts with at most 0.55 of its parent's thickness, and
    // wood of 4.5 or less grows no more twigs. Twigs share the list of places and the random
    // source, so the order of these calls shapes the whole tree.
    if (step > 0 && thickness > 4.5 && random() < 0.5) {
      const side = random() < 0.5 ? -1 : 1
      const twig = { x: nextX, y: nextY, angle: angle + side * (0.45 + 0.5 * random()), thickness: next * 0.55 }
      drawBranch(context, random, twig, length * (0.22 + 0.2 * random()), places)
    }
    x = nextX
    y = nextY
    thickness = Math.max(1.6, next)
  }
}

/** Five round petals about a crown of stamens, drawn once and used at many places. */
function createBlossom(random: Random, size: number): OffscreenCanvas {
  // Petals reach at most 1.06 times the size from the middle, so half a width of 1.3 leaves room
  // for their shadows.
  const blossom = new OffscreenCanvas(size * 2.6, size * 2.6)
  const context = blossom.getContext('2d')!
  context.translate(size * 1.3, size * 1.3)
  const blush = ['#f2718f', '#ee5f84', '#f58aa2'][Math.floor(random() * 3)]!
  for (let petal = 0; petal < 5; petal++) {
    // Saved for each petal, so that neither its turn nor its shadow carries over to the next petal
    // or the stamens.
    context.save()
    context.rotate((petal * 2 * Math.PI) / 5 + (random() - 0.5) * 0.16)
    const reach = size * (0.94 + 0.12 * random())
    const color = context.createRadialGradient(0, -reach * 0.1, reach * 0.05, 0, -reach * 0.5, reach * 0.72)
    color.addColorStop(0, blush)
    color.addColorStop(0.45, '#ffc3cd')
    color.addColorStop(0.85, '#fff0f1')
    color.addColorStop(1, '#ffdfe4')
    context.fillStyle = color
    context.shadowColor = '#8a1f3a66'
    context.shadowBlur = size * 0.12
    context.beginPath()
    context.moveTo(0, 0)
    // Two mirrored curves, from the middle out to the tip and back.
    context.bezierCurveTo(-reach * 0.95, -reach * 0.35, -reach * 0.5, -reach * 1.15, 0, -reach * 0.98)
    context.bezierCurveTo(reach * 0.5, -reach * 1.15, reach * 0.95, -reach * 0.35, 0, 0)
    context.fill()
    context.restore()
  }
  context.lineWidth = size * 0.03
  for (let stamen = 0; stamen < 16; stamen++) {
    const angle = random() * 2 * Math.PI
    const reach = size * (0.22 + 0.24 * random())
    context.strokeStyle = '#fff3d8'
    context.beginPath()
    context.moveTo(0, 0)
    context.lineTo(Math.cos(angle) * reach, Math.sin(angle) * reach)
    context.stroke()
    context.fillStyle = '#ffc64a'
    context.beginPath()
    context.arc(Math.cos(angle) * reach, Math.sin(angle) * reach, size * 0.04, 0, 2 * Math.PI)
    context.fill()
  }
  context.fillStyle = '#c8365a'
  context.beginPath()
  context.arc(0, 0, size * 0.09, 0, 2 * Math.PI)
  context.fill()
  return blossom
}

function drawBlossoms(context: Context, random: Random, places: readonly Twig[], size: number): void {
  // Seven blossoms drawn at size 60 serve all places; turning, scaling and flattening them hides
  // the repeats.
  const kinds = Array.from({ length: 7 }, () => createBlossom(random, 60))
  for (const { x, y, thickness } of places) {
    // Gives none or one in about 38% of cases each, and two in the other 23%.
    const count = Math.floor(random() * 2.6)
    for (let n = 0; n < count; n++) {
      const scale = (size * (0.65 + 0.5 * random())) / 60
      context.save()
      context.translate(x + (random() - 0.5) * size * 1.9, y + (random() - 0.5) * size * 1.7)
      context.rotate(random() * 2 * Math.PI)
      if (random() < 0.24) {
        const bud = context.createRadialGradient(-3, -3, 1, 0, 0, size * 0.36)
        bud.addColorStop(0, '#ffd0d8')
        bud.addColorStop(1, '#d8365f')
        context.fillStyle = bud
        context.beginPath()
        context.ellipse(0, 0, size * 0.26, size * 0.34, 0, 0, 2 * Math.PI)
        context.fill()
      } else {
        // Seen from the side at one time, from the front at another.
        context.scale(scale, scale * (0.55 + 0.45 * random()))
        const kind = kinds[Math.floor(random() * kinds.length)]!
        context.globalAlpha = Math.min(1, 0.85 + thickness)
        context.drawImage(kind, -kind.width / 2, -kind.height / 2)
      }
      context.restore()
    }
  }
}

interface Lamp {
  x: number
  y: number
  size: number
}

/** Red silk over ribs, lit from within, with gold caps, a cord and a tassel. */
function drawLamp(film: Film, { x: left, y: top, size }: Lamp): void {
  // The cord, caps and tassel go on the film before the silk, which then covers the inner parts of
  // the two large caps.
  const fittings = drawLayer(context => {
    const cap = (y: number, wide: number, high: number) => {
      const gold = context.createLinearGradient(left - wide, 0, left + wide, 0)
      gold.addColorStop(0, '#8a4a12')
      gold.addColorStop(0.4, '#ffdf8e')
      gold.addColorStop(0.65, '#f0ac3e')
      gold.addColorStop(1, '#7a3c10')
      context.fillStyle = gold
      context.beginPath()
      context.roundRect(left - wide, y - high / 2, 2 * wide, high, high * 0.25)
      context.fill()
    }
    context.strokeStyle = '#e8b04c'
    context.lineWidth = size * 0.035
    context.beginPath()
    context.moveTo(left, top - size * 3.1)
    context.lineTo(left, top - size * 0.8)
    context.stroke()
    cap(top - size * 0.8, size * 0.42, size * 0.17)
    cap(top + size * 0.8, size * 0.42, size * 0.17)
    cap(top + size * 1.02, size * 0.11, size * 0.14)
    for (let thread = -7; thread <= 7; thread++) {
      // The remainder is -1 for odd negative threads, which also counts as true, so the colours
      // alternate on both sides.
      context.strokeStyle = thread % 2 ? '#e02f20' : '#ff6a3c'
      context.lineWidth = size * 0.024
      context.beginPath()
      context.moveTo(left + thread * size * 0.012, top + size * 1.06)
      context.quadraticCurveTo(
        left + thread * size * 0.022,
        top + size * 1.4,
        left + thread * size * 0.02,
        top + size * (1.85 - Math.abs(thread) * 0.008),
      )
      context.stroke()
    }
  })
  addLayer(film, fittings, { strength: 1.1 })
  const red = light('#e01f14')
  const core = light('#ffb03c')
  paint(
    film,
    (x, y, out) => {
      const aside = (x - left) / size
      const up = (y - top) / (size * 0.8)
      const gap = hypot(aside, up)
      if (gap > 1.02) return 0
      const facing = Math.sqrt(Math.max(0, 1 - gap * gap))
      // Place between the left and right edge of the silk at this height, from -1 to 1. Without
      // the clamp, pixels just outside the outline could give asin a value beyond 1 and turn into
      // NaN.
      const across = Math.max(-1, Math.min(1, aside / Math.sqrt(Math.max(0.02, 1 - up * up))))
      // The arcsine turns the place into an angle around the lamp, so ribs crowd towards the
      // sides. It is zero at seven ribs: across = 0 and about ±0.43, ±0.78 and ±0.97.
      const rib = Math.abs(Math.sin(Math.asin(across) * 7))
      for (let channel = 0; channel < 3; channel++) out[channel] = red[channel]! * (0.55 + 1.3 * facing)
      mix(out, core, 0.8 * facing ** 2.6)
      // On a rib the first two terms give 0.66, between ribs 1; the last one brightens the middle.
      const shade = 0.66 + 0.34 * smooth(0, 0.3, rib) + 0.25 * facing ** 3
      for (let channel = 0; channel < 3; channel++) out[channel]! *= shade * 1.15
      return smooth(1.005, 0.985, gap)
    },
    top - size,
    top + size,
  )
}

export function drawSpring(): OffscreenCanvas {
  const film = createFilm()
  // One seeded source feeds the discs, branches, blossoms and petals in turn. An added or removed
  // call to it changes everything drawn after.
  const random = seededRandom(88)
  const ground = ramp([
    [0, '#8c1220'],
    [0.5, '#b01c22'],
    [1, '#a8281f'],
  ])
  const warm: Light = light('#ff9a4a')
  paint(film, (x, y, out) => {
    ground(y / 1080, out)
    // The warm share is 0.55 at the centre and half of that, 0.275, at 360 pixels to the side.
    mix(out, warm, 0.55 / (1 + (hypot(x - 1200, (y - 760) * 1.1) / 360) ** 2.2))
    return 1
  })
  const colors = ['#ffb45e', '#ff8a4a', '#ffd79a']
  drawDiscs(film, random, {
    count: 54,
    size: 74,
    colors,
    strength: 0.32,
    place: () => [random() * width, 1080 * random()],
  })
  const far: Twig[] = []
  const farBranch = drawLayer(context => {
    drawBranch(context, random, { x: 1960, y: 300, angle: 2.85, thickness: 20 }, 760, far)
    drawBlossoms(context, random, far, 34)
  }, 7)
  addLayer(film, farBranch, { opacity: 0.75 })
  // Both lamps come between the two layers of branches, so the near blossoms can hang in front of
  // them.
  drawLamp(film, { x: 1115, y: 690, size: 116 })
  drawLamp(film, { x: 1338, y: 800, size: 84 })
  const near: Twig[] = []
  const branch = drawLayer(context => {
    drawBranch(context, random, { x: 1970, y: 120, angle: 3.02, thickness: 32 }, 1000, near)
    drawBranch(context, random, { x: 1840, y: -30, angle: 2.55, thickness: 18 }, 560, near)
    drawBranch(context, random, { x: 1970, y: 470, angle: 2.7, thickness: 15 }, 420, near)
    // Has to follow the branches: they fill the list it reads, and the blossoms must lie over the
    // wood.
    drawBlossoms(context, random, near, 33)
  })
  addLayer(film, branch)
  const petals = drawLayer(context => {
    for (let petal = 0; petal < 34; petal++) {
      context.fillStyle = random() < 0.5 ? '#ffd7dd' : '#ffb9c6'
      context.globalAlpha = 0.55 + 0.4 * random()
      context.beginPath()
      context.ellipse(
        500 + 1350 * random(),
        200 + 850 * random(),
        5 + 6 * random(),
        3 + 3 * random(),
        random() * 3,
        0,
        2 * Math.PI,
      )
      context.fill()
    }
  }, 1)
  addLayer(film, petals)
  addGlow(film, { strength: 0.5, radius: 90, from: 0.75 })
  return develop(film)
}
