// The shading that an operator lays over a background picture: its directions and how a stored one is read.
import { isHexColor } from '../../common/ui-actions.ts'
import { isRecord } from '../../common/unchecked.ts'
import type { BackgroundGradient, GradientDirection, GradientStop } from '../background-types.ts'

export const maxGradientStops = 12
/** Percent of the box. */
export const defaultGradientCenter: Readonly<{ x: number; y: number }> = { x: 50, y: 50 }

type Point = readonly [x: number, y: number]

export interface DirectionEntry {
  label: string
  /** Words of a CSS gradient; none for a radial one. */
  css?: string
  /** In the unit square, like `end`. */
  start?: Point
  end?: Point
}

export const gradientDirections: Readonly<Record<GradientDirection, DirectionEntry>> = {
  down: { label: '从上到下', css: 'to bottom', start: [0, 0], end: [0, 1] },
  up: { label: '从下到上', css: 'to top', start: [0, 1], end: [0, 0] },
  right: { label: '从左到右', css: 'to right', start: [0, 0], end: [1, 0] },
  left: { label: '从右到左', css: 'to left', start: [1, 0], end: [0, 0] },
  downRight: { label: '从左上到右下', css: 'to bottom right', start: [0, 0], end: [1, 1] },
  downLeft: { label: '从右上到左下', css: 'to bottom left', start: [1, 0], end: [0, 1] },
  upRight: { label: '从左下到右上', css: 'to top right', start: [0, 1], end: [1, 0] },
  upLeft: { label: '从右下到左上', css: 'to top left', start: [1, 1], end: [0, 0] },
  radial: { label: '径向（由中心向外）' },
}

const isPercent = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= 100

function readStop(stop: unknown): GradientStop | undefined {
  if (!isRecord(stop)) return undefined
  const { position, color, opacity } = stop
  if (!isPercent(position) || !isPercent(opacity) || !isHexColor(color)) return undefined
  return { position, color: color.toLowerCase(), opacity }
}

/** The value in its present form, or nothing; older pages hold two colours in place of the stops. */
export function readBackgroundGradient(value: unknown): BackgroundGradient | undefined {
  if (!isRecord(value)) return undefined
  const { direction, start, end } = value
  if (typeof direction !== 'string' || !Object.hasOwn(gradientDirections, direction)) return undefined
  const given =
    value.stops === undefined && isRecord(start) && isRecord(end)
      ? [
          { ...start, position: 0 },
          { ...end, position: 100 },
        ]
      : value.stops
  if (!Array.isArray(given) || given.length < 2 || given.length > maxGradientStops) return undefined
  const stops = given.map(readStop).filter(stop => stop !== undefined)
  if (stops.length < given.length) return undefined
  stops.sort((first, second) => first.position - second.position)
  const gradient = { direction: direction as GradientDirection, stops }
  if (direction !== 'radial') return gradient

  const center = value.center ?? defaultGradientCenter
  if (!isRecord(center) || !isPercent(center.x) || !isPercent(center.y)) return undefined
  return { ...gradient, center: { x: center.x, y: center.y } }
}

/** Whether both look the same; two that can't be read show nothing, so they do. */
export function sameBackgroundGradient(first: unknown, second: unknown): boolean {
  const [one, other] = [first, second].map(value => JSON.stringify(readBackgroundGradient(value)))
  return first === second || one === other
}
