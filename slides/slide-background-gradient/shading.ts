// How the shading over a background picture looks: on a canvas and as a swatch. Also the stop that editing adds.
import type { BackgroundGradient, GradientStop } from '../background-types.ts'
import { defaultGradientCenter, gradientDirections } from './background.ts'

export type PaintContext = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

const colorChannels = (color: string) => [1, 3, 5].map(start => Number.parseInt(color.slice(start, start + 2), 16))

const cssColor = ({ color, opacity }: GradientStop) => `rgb(${colorChannels(color).join(' ')} / ${opacity}%)`

/** Centre of a radial gradient in the unit square, and how far the farthest corner is. */
function radialReach({ center = defaultGradientCenter }: BackgroundGradient) {
  const x = center.x / 100
  const y = center.y / 100
  return { x, y, radius: Math.hypot(Math.max(x, 1 - x), Math.max(y, 1 - y)) }
}

function gradientPaint(context: PaintContext, value: BackgroundGradient): CanvasGradient {
  const { start, end } = gradientDirections[value.direction]
  if (start && end) return context.createLinearGradient(...start, ...end)
  const { x, y, radius } = radialReach(value)
  return context.createRadialGradient(x, y, 0, x, y, radius)
}

/** Fills the box from the top of the page; the gradient is stretched with it. */
export function drawBackgroundGradient(
  context: PaintContext,
  value: BackgroundGradient,
  left: number,
  width: number,
  height: number,
): void {
  context.save()
  try {
    context.translate(left, 0)
    context.scale(width, height)
    const paint = gradientPaint(context, value)
    for (const stop of value.stops) paint.addColorStop(stop.position / 100, cssColor(stop))
    context.fillStyle = paint
    context.fillRect(0, 0, 1, 1)
  } finally {
    context.restore()
  }
}

/** CSS text; a strip shows the stops from left to right whatever the direction. */
export function gradientSwatch(value: BackgroundGradient, { strip = false } = {}): string {
  const stops = value.stops.map(stop => `${cssColor(stop)} ${stop.position}%`).join(', ')
  if (strip) return `linear-gradient(to right, ${stops})`
  const { css } = gradientDirections[value.direction]
  if (css) return `linear-gradient(${css}, ${stops})`
  const { x, y } = value.center ?? defaultGradientCenter
  const radius = 100 * radialReach(value).radius
  return `radial-gradient(ellipse ${radius}% ${radius}% at ${x}% ${y}%, ${stops})`
}

/** A stop in the middle of the widest gap, in the colour that is there already. */
export function newGradientStop(stops: readonly GradientStop[]): GradientStop {
  const framed = [{ ...stops[0]!, position: 0 }, ...stops, { ...stops.at(-1)!, position: 100 }]
  let left = framed[0]!
  let right = left
  for (const [index, next] of framed.slice(1).entries()) {
    const before = framed[index]!
    if (next.position - before.position > right.position - left.position) [left, right] = [before, next]
  }
  const position = Math.round((left.position + right.position) / 2)
  const share = (position - left.position) / (right.position - left.position)
  const mix = (from: number, to: number) => Math.round(from + (to - from) * share)
  const end = colorChannels(right.color)
  const channels = colorChannels(left.color).map((channel, index) => mix(channel, end[index]!))
  const color = `#${channels.map(channel => channel.toString(16).padStart(2, '0')).join('')}`
  return { position, color, opacity: mix(left.opacity, right.opacity) }
}
