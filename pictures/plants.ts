// Leaves, twigs and rain.
import { height, width } from './film.ts'
import type { Random } from './noise.ts'

type Context = OffscreenCanvasRenderingContext2D

/** A slim leaf from its stalk to its tip, in the fill that is set. */
export function drawLeaf(context: Context, x: number, y: number, angle: number, length: number, breadth: number): void {
  const tipX = x + Math.cos(angle) * length
  const tipY = y + Math.sin(angle) * length
  const sideX = -Math.sin(angle) * breadth
  const sideY = Math.cos(angle) * breadth
  const middleX = x + (tipX - x) * 0.38
  const middleY = y + (tipY - y) * 0.38
  context.beginPath()
  context.moveTo(x, y)
  context.quadraticCurveTo(middleX + sideX, middleY + sideY, tipX, tipY)
  context.quadraticCurveTo(middleX - sideX, middleY - sideY, x, y)
  context.fill()
}

const pick = <Item>(items: readonly Item[], random: Random): Item => items[Math.floor(random() * items.length)]!

export interface Willow {
  x: number
  /** How far down it hangs. */
  length: number
  /** Size of its leaves. */
  size: number
  colors: readonly string[]
}

/** A hanging twig that sways a little, with leaves on both sides. */
export function drawWillow(context: Context, { x: left, length, size, colors }: Willow, random: Random): void {
  const sway = (random() - 0.45) * 0.22
  const phase = random() * 6
  const at = (down: number) => left + sway * down * (down / length) * 0.8 + Math.sin(phase + down / 130) * 5
  context.strokeStyle = colors[0]!
  context.lineWidth = size * 0.07
  context.beginPath()
  context.moveTo(at(0), -20)
  for (let down = 0; down < length; down += 12) context.lineTo(at(down), down)
  context.stroke()
  let side = 1
  for (let down = random() * 20; down < length; down += size * (0.3 + random() * 0.36)) {
    side = -side
    const young = 1 - 0.45 * (down / length) ** 3
    const angle = Math.PI / 2 - side * (0.12 + random() * 0.42)
    context.fillStyle = pick(colors, random)
    drawLeaf(context, at(down), down, angle, size * young * (0.9 + random() * 0.6), size * young * 0.1)
  }
}

/** Thin slanted lines, all at once; `length` and `strength` tell a drizzle from rain. */
export function drawRain(context: Context, random: Random, count: number, length: number, color: string): void {
  context.strokeStyle = color
  for (let drop = 0; drop < count; drop++) {
    const x = random() * (width + 200) - 100
    const y = random() * (height + 100) - 100
    const near = 0.4 + random()
    context.globalAlpha = 0.25 + 0.5 * random()
    context.lineWidth = near * 1.1
    context.beginPath()
    context.moveTo(x, y)
    context.lineTo(x - length * near * 0.16, y + length * near)
    context.stroke()
  }
  context.globalAlpha = 1
}
