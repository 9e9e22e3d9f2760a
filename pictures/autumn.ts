// An avenue of trees in autumn.
import {
  addGlow,
  addLayer,
  clamp,
  createFilm,
  develop,
  drawLayer,
  hypot,
  light,
  mix,
  paint,
  ramp,
  smooth,
  width,
} from './film.ts'
import { layeredNoise, type Random, seededRandom } from './noise.ts'
import { drawLeaf } from './plants.ts'

type Context = OffscreenCanvasRenderingContext2D

interface Tree {
  x: number
  /** Row where it stands. */
  foot: number
  /** Pixels of a metre at its distance. */
  scale: number
}

/**
 * The order runs from dark to bright and carries meaning: drawTree turns a brightness into a place
 * in this list, and the loose leaves below pass over the darkest ones by starting at place 1 or 2.
 */
const leafColors = ['#7d2a12', '#a8401a', '#c95a1c', '#e07a1f', '#f0992c', '#f7b845', '#ffd56b']

interface Bough {
  x: number
  y: number
  /**
   * In radians, with 0 to the right and -Math.PI / 2 straight up, as y grows downwards on the
   * canvas.
   */
  angle: number
  thick: number
  length: number
  /** How many times it still forks. */
  forks: number
}

/**
 * The trunk starts with this count and each generation has one less, so a tree has five
 * generations, from 4 down to 0. drawBough also knows the trunk by this value.
 */
const trunkForks = 4

/** Gives the places of its forks and ends, where the leaves are. */
function drawBough(context: Context, random: Random, bough: Bough, ends: { x: number; y: number }[]): void {
  const { angle, thick, length, forks } = bough
  const x = bough.x + Math.cos(angle) * length
  const y = bough.y + Math.sin(angle) * length
  // The control point lies up to 0.15 radians off the straight line, so the bough bows a little
  // while its end stays where the next boughs start.
  const bend = angle + (random() - 0.5) * 0.3
  context.lineWidth = thick
  context.lineCap = forks === trunkForks ? 'butt' : 'round'
  context.beginPath()
  context.moveTo(bough.x, bough.y)
  context.quadraticCurveTo(bough.x + Math.cos(bend) * length * 0.5, bough.y + Math.sin(bend) * length * 0.5, x, y)
  context.stroke()
  // The trunk stands flat on the ground, so its upper end needs a joint of its own.
  if (forks === trunkForks) {
    context.beginPath()
    context.arc(x, y, thick / 2, 0, 2 * Math.PI)
    context.fill()
  }
  // The trunk and the boughs right above it bear no leaves. With two boughs at each fork the later
  // generations give 4 + 8 + 16 = 28 places.
  if (forks < 3) ends.push({ x, y })
  if (!forks) return
  const count = random() < 0.4 ? 3 : 2
  for (let fork = 0; fork < count; fork++) {
    // The turns spread evenly around the old direction: two boughs get -0.5 and 0.5 times the
    // opening, three get -1, 0 and 1, each with some chance added.
    const turn = (fork - (count - 1) / 2) * (0.62 + 0.3 * random()) + (random() - 0.5) * 0.25
    const next = { x, y, angle: angle + turn, thick: thick * 0.6, length: length * 0.7, forks: forks - 1 }
    drawBough(context, random, next, ends)
  }
}

/** The crown is made of many small clouds of leaves, bright on the side of the sun and dark within. */
function drawTree(context: Context, random: Random, { x, foot, scale }: Tree, sunX: number): void {
  const side = Math.sign(sunX - x)
  // The gradient lies across the trunk in canvas coordinates and serves the whole tree, so boughs
  // more than a quarter metre aside take the plain colour of that end.
  const bark = context.createLinearGradient(x - scale * 0.25, 0, x + scale * 0.25, 0)
  bark.addColorStop(side > 0 ? 0 : 1, '#2e1a10')
  bark.addColorStop(0.5, '#4d2f1c')
  bark.addColorStop(side > 0 ? 1 : 0, '#b0713a')
  context.fillStyle = '#3a1c0c99'
  context.beginPath()
  context.ellipse(x, foot, scale * 0.55, scale * 0.09, 0, 0, 2 * Math.PI)
  context.fill()
  // drawBough sets no colours itself: it strokes the boughs and fills the joint of the trunk, so
  // both styles have to be the bark by now.
  context.strokeStyle = bark
  context.fillStyle = bark
  const clouds: { x: number; y: number }[] = []
  const trunk = {
    x,
    y: foot,
    angle: -Math.PI / 2 + (random() - 0.5) * 0.1,
    thick: scale * 0.4,
    length: scale * 2.4,
    forks: trunkForks,
  }
  drawBough(context, random, trunk, clouds)
  const middle = clouds.reduce((sum, cloud) => sum + cloud.y / clouds.length, 0)
  const leaves = Math.round(clamp(scale / 2.4, 9, 75))
  // The lower clouds first: the light ones lie on top.
  clouds.sort((one, other) => other.y - one.y - side * (other.x - one.x) * 0.4)
  for (const cloud of clouds) {
    // A cloud at the trunk and at middle height gets 0.45; one that is 1.4 metres nearer to the
    // sun gets 0.2 more.
    const brightness = clamp(0.45 + (side * (cloud.x - x)) / (scale * 7) + (middle - cloud.y) / (scale * 7))
    const size = scale * (0.5 + 0.45 * random())
    for (let leaf = 0; leaf < leaves; leaf++) {
      const angle = random() * 2 * Math.PI
      // The root spreads the leaves evenly over the disc; without it they would crowd at its
      // middle.
      const away = Math.sqrt(random())
      const edge = (side * Math.cos(angle) - Math.sin(angle)) * away
      const tone = clamp(brightness + 0.28 * edge + (random() - 0.5) * 0.28)
      context.fillStyle = leafColors[Math.round(tone * (leafColors.length - 1))]!
      // The lower limit keeps the leaves of the farthest trees from shrinking to nothing.
      const length = Math.max(1.2, scale * (0.07 + 0.06 * random()))
      context.beginPath()
      context.ellipse(
        cloud.x + Math.cos(angle) * away * size,
        cloud.y + Math.sin(angle) * away * size * 0.8,
        length,
        length * 0.55,
        random() * Math.PI,
        0,
        2 * Math.PI,
      )
      context.fill()
    }
  }
}

/** A pale path between two rows of trees, with the sun low at its end. */
export function drawAutumn(): OffscreenCanvas {
  const film = createFilm()
  // Trees, fallen leaves and falling leaves take from this one sequence in turn, so one call more
  // or less in an early step changes all that is drawn later.
  const random = seededRandom(64)
  const horizon = 590
  const sun = { x: 1190, y: 500 }
  const sky = ramp([
    [0, '#e9b567'],
    [0.5, '#f8d898'],
    [1, '#ffeec6'],
  ])
  const glow = light('#fff2cf', 1.5)
  const litter = layeredNoise(13, 2, 0.4)
  const wide = layeredNoise(14, 3)
  const fallen = ramp([
    [0, '#5a2a10'],
    [0.35, '#95491a'],
    [0.65, '#c87628'],
    [1, '#eeb04e'],
  ])
  const gravel = light('#e3c79c')
  const hazy = light('#ffe3ae')
  const warm = light('#ffc267')
  // Gives 1 at the sun and one half at the distance of size.
  const nearSun = (x: number, y: number, size: number) => 1 / (1 + (hypot(x - sun.x, y - sun.y) / size) ** 2.2)
  paint(film, (x, y, out) => {
    if (y < horizon) {
      sky(y / horizon, out)
      mix(out, glow, 0.9 * nearSun(x, y, 150))
      return 1
    }
    // Distance on the ground, with the same 340 as in the scale of the trees, so that both share
    // one perspective. The 2 keeps the division finite at the horizon, where the result is 170.
    const away = 340 / (y - horizon + 2)
    const aside = ((x - sun.x) * away) / 340
    // The grain fades with distance and to the sides, where the pattern would be squeezed too fine
    // for the pixels.
    const fine = smooth(4.5, 1.2, away) / (1 + 0.6 * Math.abs(aside))
    const grain = litter(aside * 8, away * 8) * fine
    const drifted = wide(aside * 0.6, away * 0.9)
    fallen(0.45 + 0.34 * grain + 0.3 * drifted, out)
    const edge = 1.05 + 0.12 * wide(away * 1.5, 3) + 0.1 * grain
    mix(out, gravel, 0.8 * smooth(edge + 0.15, edge - 0.15, Math.abs(aside)) * (0.85 + 0.3 * grain))
    // Trunks throw long bands of shade towards the eye.
    const turn = Math.atan2(x - sun.x, y - sun.y + 30)
    // The angle is the same along each line from a point just above the sun, so the bands fan out
    // from there, about 0.37 radians apart.
    const shade = 0.72 + 0.42 * smooth(0.1, 0.8, 0.5 + 0.5 * Math.sin(turn * 17 + 0.5 * drifted + 0.6))
    for (let channel = 0; channel < 3; channel++) out[channel]! *= shade
    mix(out, hazy, smooth(2.5, 26, away) * 0.95)
    mix(out, glow, 0.55 * nearSun(x, y, 130))
    return 1
  })

  // From the last trees to the first, with a little less sunny haze before each row.
  const distances = [30, 22, 16, 11.5, 8.3, 6, 4.3, 3.1, 2.2]
  // The order must stay from far to near, since each row is laid over the ones before it.
  for (const [row, distance] of distances.entries()) {
    const scale = 340 / distance
    const isLast = row === distances.length - 1
    const layer = drawLayer(
      context => {
        // Behind the trees of the avenue stands a wood.
        for (let place = 7; row < 5 && place * scale < 1300; place += 3.4) {
          for (const side of [-1, 1]) {
            const x = sun.x + side * scale * (place + 2 * random())
            drawTree(context, random, { x, foot: horizon + scale, scale: scale * (0.8 + 0.3 * random()) }, sun.x)
          }
        }
        for (const side of [-1, 1]) {
          // The avenue stands 3.1 to 3.4 metres from the middle, well clear of the path, whose
          // edge lies near 1.05.
          const x = sun.x + side * scale * (3.1 + 0.3 * random())
          drawTree(context, random, { x, foot: horizon + scale * 1.04, scale: scale * 0.8 }, sun.x)
        }
      },
      isLast ? 3.6 : row < 5 ? 3.9 : 1.9,
    )
    addLayer(film, layer)
    // The haze goes over the whole film so far, so the far rows gather that of all later rows as
    // well. It falls from 0.24 at the first row to about 0.03 at the last.
    const haze = 0.24 * (1 - row / distances.length)
    paint(film, (x, y, out) => {
      mix(out, hazy, haze * (0.3 + 0.7 * nearSun(x, y, 380)) * smooth(horizon + scale, horizon, y))
      return 1
    })
  }
  const ground = drawLayer(context => {
    for (let leaf = 0; leaf < 520; leaf++) {
      // Squaring the random number crowds the leaves near the eye, between the distances 0.68 and
      // 7.68.
      const away = 0.68 + 7 * random() ** 2
      const aside = (random() * 2 - 1) * 5
      // Three of four leaves that would fall on the path are left out, so fewer than 520 are
      // drawn.
      if (Math.abs(aside) < 1.1 && random() < 0.75) continue
      const size = (9 + 6 * random()) / away
      context.fillStyle = leafColors[1 + Math.floor(random() * 6)]!
      context.beginPath()
      context.ellipse(
        sun.x + (aside * 340) / away,
        horizon + 340 / away,
        size,
        size * 0.4,
        random() - 0.5,
        0,
        2 * Math.PI,
      )
      context.fill()
    }
  })
  addLayer(film, ground, { opacity: 0.85 })
  // Shafts of light fan out from the sun.
  const shafts = layeredNoise(21, 3)
  paint(film, (x, y, out) => {
    const angle = Math.atan2(y - sun.y, x - sun.x)
    const distance = hypot(x - sun.x, y - sun.y)
    // The noise depends on the angle alone, so a shaft keeps its strength pattern along its whole
    // length. The other two factors let it start outside the disc of the sun and die away far from
    // it.
    const strength = smooth(0, 0.7, shafts(angle * 5, 2)) * smooth(60, 260, distance) * smooth(1050, 250, distance)
    const lifted = strength * smooth(horizon + 60, horizon - 120, y)
    // Light is added rather than mixed in, so the shafts can brighten the trees but not cover
    // them.
    for (let channel = 0; channel < 3; channel++) out[channel]! += warm[channel]! * 0.2 * lifted
    return 1
  })
  const falling = drawLayer(context => {
    for (let leaf = 0; leaf < 60; leaf++) {
      context.fillStyle = leafColors[2 + Math.floor(random() * 5)]!
      const size = 5 + 9 * random()
      drawLeaf(context, random() * width, 330 + 700 * random(), random() * 6.3, size * 2, size * 0.7)
    }
  }, 0.8)
  addLayer(film, falling)
  addGlow(film, { strength: 0.5, radius: 130, from: 0.8 })
  return develop(film, { grain: 0.7 })
}
