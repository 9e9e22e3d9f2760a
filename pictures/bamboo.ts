// Bamboo in the rain.
import {
  addGlow,
  addLayer,
  clamp,
  createFilm,
  develop,
  drawLayer,
  height,
  hypot,
  light,
  mix,
  paint,
  ramp,
  smooth,
  width,
} from './film.ts'
import { layeredNoise, type Random, seededRandom } from './noise.ts'
import { drawLeaf, drawRain } from './plants.ts'

type Context = OffscreenCanvasRenderingContext2D

interface Stalk {
  x: number
  wide: number
  /**
   * In radians; a positive value moves the top to the right.
   */
  lean: number
  /** From its shaded side to its light one. */
  colors: readonly [string, string, string]
}

/** One stalk with its joints; gives the places where leaves grow. */
function drawStalk(context: Context, random: Random, { x, wide, lean, colors }: Stalk): { x: number; y: number }[] {
  const joints: { x: number; y: number }[] = []
  const [dark, middle, bright] = colors
  context.save()
  // The foot of the stalk becomes the origin, so heights along it are negative numbers and the
  // turn that follows is around the foot.
  context.translate(x, height)
  context.rotate(lean)
  const skin = context.createLinearGradient(-wide / 2, 0, wide / 2, 0)
  skin.addColorStop(0, dark)
  skin.addColorStop(0.35, middle)
  skin.addColorStop(0.7, bright)
  skin.addColorStop(0.88, middle)
  skin.addColorStop(1, dark)
  const usual = wide * (4.2 + 1.6 * random())
  // The start lies a random part of a piece below the picture, so the joints of neighbouring
  // stalks don't line up. The loop ends once a joint is more than 60 pixels above the upper edge.
  for (let top = usual * random(); top > -height - 60; ) {
    const piece = usual * (0.9 + 0.2 * random())
    top -= piece
    context.fillStyle = skin
    // The extra pixel overlaps the piece below, so no gap shows between the two on the turned
    // canvas.
    context.fillRect(-wide / 2, top, wide, piece + 1)
    // White bloom under each joint, and the joint itself as a narrow ring that stands out.
    const bloom = context.createLinearGradient(0, top, 0, top + wide * 0.9)
    bloom.addColorStop(0, '#eef7e488')
    bloom.addColorStop(1, '#eef7e400')
    context.fillStyle = bloom
    context.fillRect(-wide / 2, top, wide, wide * 0.9)
    context.fillStyle = skin
    context.fillRect(-wide * 0.54, top - wide * 0.1, wide * 1.08, wide * 0.1)
    context.fillStyle = `${dark}cc`
    context.fillRect(-wide * 0.5, top, wide, Math.max(1, wide * 0.045))
    // The leaves are drawn later without this turn, so the joint is worked out in picture
    // coordinates. With a lean of 0.035 and top at -600 it lies 21 pixels right of the foot and
    // just under 600 above it.
    joints.push({ x: x - Math.sin(lean) * top, y: height + top * Math.cos(lean) })
  }
  context.restore()
  return joints
}

/** A thin twig with drooping leaves in twos and threes. */
function drawSpray(
  context: Context,
  random: Random,
  x: number,
  y: number,
  size: number,
  colors: readonly string[],
): void {
  const side = random() < 0.5 ? -1 : 1
  const reach = size * (1.2 + random())
  const endX = x + side * reach
  const endY = y - reach * (0.15 + 0.35 * random())
  context.strokeStyle = colors[0]!
  context.lineWidth = Math.max(0.8, size * 0.03)
  context.beginPath()
  context.moveTo(x, y)
  context.quadraticCurveTo(x + side * reach * 0.5, y - reach * 0.5, endX, endY)
  context.stroke()
  for (let leaf = 0; leaf < 7; leaf++) {
    // Leaves start about a third of the way along, so the twig is bare near the stalk.
    const share = 0.35 + 0.65 * (leaf / 6)
    const placeX = x + (endX - x) * share
    // A sine bulge over the straight line follows the curve closely enough. On a twig that rises
    // by 0.3 of its reach, the curve is 0.325 of the reach up at its middle, and this gives 0.31.
    const placeY = y + (endY - y) * share - reach * 0.16 * Math.sin(share * Math.PI)
    // From straight down, each leaf swings 0.15 to 1.2 radians towards the side the twig grows to.
    const angle = Math.PI / 2 - side * (0.15 + 1.05 * random())
    context.fillStyle = colors[Math.floor(random() * colors.length)]!
    drawLeaf(context, placeX, placeY, angle, size * (0.75 + 0.5 * random()), size * 0.085)
  }
}

/** Four depths of stalks in a thin rain, with a bright clearing behind. */
export function drawBamboo(): OffscreenCanvas {
  const film = createFilm()
  const random = seededRandom(52)
  const clearing = { x: 1190, y: 470 }
  const ground = ramp([
    [0, '#7fae84'],
    [0.55, '#a9cda0'],
    [1, '#5f8d66'],
  ])
  const sunlit = light('#f4fbd8', 1.15)
  const drift = layeredNoise(8, 4)
  // Falls to one half at 330 pixels to the side but 440 up or down, so the clearing is taller than
  // wide.
  const clearness = (x: number, y: number) => 1 / (1 + (hypot(x - clearing.x, (y - clearing.y) * 0.75) / 330) ** 2.2)
  paint(film, (x, y, out) => {
    ground(y / height, out)
    mix(out, sunlit, 0.85 * clearness(x, y))
    return 1
  })

  const depths = [
    { count: 44, wide: 13, blur: 3, leaves: 0.5, size: 26, haze: 0.62, colors: ['#6f9c74', '#8fb98c', '#b4d4a6'] },
    { count: 24, wide: 25, blur: 1.6, leaves: 0.6, size: 46, haze: 0.42, colors: ['#447a52', '#6ba26c', '#a5cf8e'] },
    { count: 11, wide: 46, blur: 0, leaves: 0.85, size: 74, haze: 0.16, colors: ['#23583b', '#4a8a50', '#9bcb74'] },
    { count: 2, wide: 92, blur: 7, leaves: 1, size: 150, haze: 0, colors: ['#10392a', '#2c6540', '#6da358'] },
  ] as const
  // From far to near: the haze of each depth also covers the depths behind it, which therefore
  // grow paler step by step.
  for (const { count, wide, blur, leaves, size, haze, colors } of depths) {
    const layer = drawLayer(context => {
      const joints: { x: number; y: number }[] = []
      for (let stalk = 0; stalk < count; stalk++) {
        // Each stalk gets a random place within its own share of the width, which avoids both
        // clumps and bare stretches. The two nearest stand fixed at 30 and 1880.
        let x = count > 2 ? ((stalk + random()) / count) * (width + 160) - 80 : 30 + 1850 * stalk
        // The nearer stalks leave the clearing open.
        const gap = wide > 20 ? 60 + wide * 3.4 : 0
        // A stalk in the gap moves out on its own side: with wide at 46 the gap is about 216, so
        // one at 1100 goes to 973 or further left. The 1 replaces the sign 0 of a stalk exactly at
        // the middle.
        if (Math.abs(x - clearing.x) < gap) x = clearing.x + Math.sign(x - clearing.x || 1) * (gap + 70 * random())
        joints.push(
          ...drawStalk(context, random, {
            x,
            wide: wide * (0.75 + 0.5 * random()),
            lean: (random() - 0.5) * 0.07,
            colors,
          }),
        )
      }
      // Leaves wait until all stalks of this depth are drawn, so that no stalk covers them.
      for (const { x, y } of joints) {
        // Below 820 no leaves grow, and above 200 the depth has its full share. A joint can get
        // two twigs, the second one smaller and less likely.
        const share = leaves * smooth(820, 200, y)
        if (random() < share) drawSpray(context, random, x, y, size, colors)
        if (random() < share * 0.6) drawSpray(context, random, x, y, size * 0.8, colors)
      }
    }, blur)
    addLayer(film, layer)
    if (!haze) continue
    paint(film, (x, y, out) => {
      // Dividing x by more than y stretches the drift into flat banks of mist.
      mix(out, sunlit, haze * clamp(0.12 + 0.75 * clearness(x, y) + 0.12 * drift(x / 420, y / 160)))
      return 1
    })
  }
  const rain = drawLayer(context => drawRain(context, random, 620, 74, '#f4fff4'), 0.5)
  addLayer(film, rain, { opacity: 0.3 })
  addGlow(film, { strength: 0.35, radius: 120, from: 0.75 })
  return develop(film)
}
