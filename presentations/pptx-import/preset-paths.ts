// Outlines of shapes that the painter has none for, as paths in a box of 24 by 24 units. An angle or a corner keeps
// its shape only when the object's own proportions are reckoned with.
import { childOf, childrenOf, clamp } from './xml.ts'

export const box = 24
const middle = box / 2

export interface BuiltPath {
  pptxPath: string
  fills: boolean
  strokes: boolean
}

export interface Size {
  width: number
  height: number
}

const round = (value: number) => Math.round(value * 100_000) / 100_000
export const draw = (command: string, ...numbers: number[]) => command + numbers.map(round).join(' ')
export const close = 'Z'

interface Arc {
  radii: readonly [x: number, y: number]
  to: readonly [x: number, y: number]
  isLarge?: boolean
  isBackwards?: boolean
}
export const drawArc = ({ radii, to, isLarge, isBackwards }: Arc) =>
  draw('A', ...radii, 0, isLarge ? 1 : 0, isBackwards ? 0 : 1, ...to)

export const whole = (...commands: string[]): BuiltPath => ({
  pptxPath: commands.join(' '),
  fills: true,
  strokes: true,
})

/** How a shape was pulled from its preset; the default stands as in the file. */
export function readPresetAdjust(geometry: Element | undefined, name: string, fallback: number): number {
  const guide = childrenOf(childOf(geometry, 'avLst'), 'gd').find(
    ({ attributes }) => attributes.getNamedItem('name')?.value === name,
  )
  const value = /^val (-?\d+)$/.exec(guide?.getAttribute('fmla') ?? '')?.[1]
  return Number(value ?? fallback) / 100_000
}

export function star5Path(geometry: Element): BuiltPath {
  const inner = 2 * clamp(readPresetAdjust(geometry, 'adj', 19_098), 0, 0.5)
  const radiusX = middle * clamp(readPresetAdjust(geometry, 'hf', 105_146), 0, 4)
  const radiusY = middle * clamp(readPresetAdjust(geometry, 'vf', 110_557), 0, 4)
  const points = Array.from({ length: 10 }, (_, index) => {
    const angle = ((36 * index - 90) / 180) * Math.PI
    const reach = index % 2 === 0 ? 1 : inner
    return draw(
      index === 0 ? 'M' : 'L',
      middle + Math.cos(angle) * radiusX * reach,
      // Its upper point touches the box, so its middle lies below that of the box.
      radiusY * (1 + Math.sin(angle) * reach),
    )
  })
  return whole(...points, close)
}

export const cloudOutline = [
  'M2.16667 7.98333 A3.75167 5.10556 0 0 1 7.78063 2.89003 A2.96278 4.03722 0 0 1 12.47556 1.90671',
  'A2.425 3.30278 0 0 1 16.57385 1.37826 A2.69833 3.66389 0 0 1 21.28782 3.09778 A2.96278 4.04056 0 0 1 23.23244 8.58874',
  'A3.76389 5.12222 0 0 1 20.78019 16.77947 A3.21389 4.37056 0 0 1 15.86445 20.45183 A3.75111 5.11944 0 0 1 9.15582 21.81344',
  'A4.28889 5.85722 0 0 1 3.22497 19.70557 A2.42222 3.28778 0 0 1 1.17419 14.19347 A2.41389 3.30278 0 0 1 2.14645 8.05809',
  close,
].join(' ')

/** A cloud, and three bubbles from it to where its tail points. */
export function cloudCalloutPath(geometry: Element, { width, height }: Size): BuiltPath {
  const tailX = width * clamp(readPresetAdjust(geometry, 'adj1', -20_833), -10, 10)
  const tailY = height * clamp(readPresetAdjust(geometry, 'adj2', 62_500), -10, 10)
  const length = Math.hypot(tailX, tailY)
  const reach = Math.hypot(tailX / (width / 2), tailY / (height / 2))
  if (reach <= 1) return whole(cloudOutline)
  const room = length - length / reach
  // A short tail has smaller bubbles: where one lies over the cloud, both would stay empty.
  const unit = Math.min(width / 21_600, height / 21_600, room / 6600)
  const gap = (room - 6600 * unit) / 3
  const bubbles = [
    { radius: 600, fromTip: 0 },
    { radius: 1200, fromTip: gap + 1800 * unit },
    { radius: 1800, fromTip: 2 * gap + 4800 * unit },
  ].map(({ radius, fromTip }) => {
    const share = 1 - fromTip / length
    const x = middle + (tailX * share * box) / width
    const y = middle + (tailY * share * box) / height
    const radii = [(box * radius * unit) / width, (box * radius * unit) / height] as const
    const arcTo = (end: number) => drawArc({ radii, to: [end, y] })
    return [draw('M', x + radii[0], y), arcTo(x - radii[0]), arcTo(x + radii[0]), close].join(' ')
  })
  return whole(cloudOutline, ...bubbles)
}

type Point = readonly [x: number, y: number]

/** Through points that are given as shares of the box. */
export const polygon = (...points: readonly Point[]): BuiltPath =>
  whole(...points.map(([x, y], index) => draw(index === 0 ? 'M' : 'L', x * box, y * box)), close)

type Sides<Value> = readonly [top: Value, right: Value, bottom: Value, left: Value]

/**
 * A rectangle whose corners are cut round, each as a share of the shorter side, clockwise from the top left. A tail
 * leaves one of its sides.
 */
export function roundedPath(
  { width, height }: Size,
  corners: Sides<number>,
  tails: Sides<string> = ['', '', '', ''],
): BuiltPath {
  const [topLeft, topRight, bottomRight, bottomLeft] = corners.map(share => {
    const radius = Math.min(width, height) * clamp(share, 0, 0.5)
    return [(box * radius) / width, (box * radius) / height] as const
  }) as [Point, Point, Point, Point]
  const turn = (radii: Point, x: number, y: number) => (radii[0] > 0 ? [drawArc({ radii, to: [x, y] })] : [])
  const commands = [
    draw('M', topLeft[0], 0),
    tails[0],
    draw('L', box - topRight[0], 0),
    ...turn(topRight, box, topRight[1]),
    tails[1],
    draw('L', box, box - bottomRight[1]),
    ...turn(bottomRight, box - bottomRight[0], box),
    tails[2],
    draw('L', bottomLeft[0], box),
    ...turn(bottomLeft, 0, box - bottomLeft[1]),
    tails[3],
    draw('L', 0, topLeft[1]),
    ...turn(topLeft, topLeft[0], 0),
    close,
  ]
  return whole(...commands.filter(Boolean))
}

/** A speech bubble: its tail leaves the side that its tip is nearest to, on the tip's half of that side. */
export function bubblePath(geometry: Element, size: Size, corner: number): BuiltPath {
  const tipX = clamp(readPresetAdjust(geometry, 'adj1', -20_833), -10, 10)
  const tipY = clamp(readPresetAdjust(geometry, 'adj2', 62_500), -10, 10)
  const isUpright = Math.abs(tipY) > Math.abs(tipX)
  const isFarHalf = (isUpright ? tipX : tipY) > 0
  const root: Point = isFarHalf ? [14, 20] : [4, 10]
  const side = isUpright ? (tipY > 0 ? 2 : 0) : tipX > 0 ? 1 : 3
  const edge = side === 1 || side === 2 ? box : 0
  const drawRoot = (place: number) => (isUpright ? draw('L', place, edge) : draw('L', edge, place))
  const [first, last] = side < 2 ? root : [root[1], root[0]]
  const tip = draw('L', middle + tipX * box, middle + tipY * box)
  const tails = ['', '', '', ''].with(side, [drawRoot(first), tip, drawRoot(last)].join(' '))
  return roundedPath(size, [corner, corner, corner, corner], tails as unknown as Sides<string>)
}

const fullTurn = 21_600_000

/**
 * A part of a ring, or of a disk where it is half as thick as the box. Its ends are given where the file doesn't say
 * them. Nothing when the arc has no length.
 */
export function sectorPath(
  geometry: Element,
  { width, height }: Size,
  [from, to]: Point,
  share: number,
): BuiltPath | undefined {
  const angleOf = (name: string, fallback: number) =>
    clamp(Math.round(readPresetAdjust(geometry, name, fallback) * 100_000), 0, fullTurn - 1)
  const start = angleOf('adj1', from)
  const end = angleOf('adj2', to)
  const sweep = (end - start + fullTurn) % fullTurn
  if (sweep === 0) return undefined
  const thickness = clamp(share, 0, 0.5) * Math.min(width, height)
  const outer: Point = [middle, middle]
  const inner: Point = [middle - (box * thickness) / width, middle - (box * thickness) / height]
  const pointAt = (angle: number, [radiusX, radiusY]: Point): Point => {
    const radians = (angle / (fullTurn / 2)) * Math.PI
    const across = Math.cos(radians) * height
    const down = Math.sin(radians) * width
    const reach = (radiusX * radiusY) / Math.hypot(radiusY * across, radiusX * down)
    return [middle + reach * across, middle + reach * down]
  }
  const isLarge = sweep > fullTurn / 2
  const hasHole = inner[0] > 0.00001 && inner[1] > 0.00001
  return whole(
    draw('M', ...pointAt(start, outer)),
    drawArc({ radii: outer, to: pointAt(end, outer), isLarge }),
    ...(hasHole
      ? [
          draw('L', ...pointAt(end, inner)),
          drawArc({ radii: inner, to: pointAt(start, inner), isLarge, isBackwards: true }),
        ]
      : [draw('L', middle, middle)]),
    close,
  )
}

const rectangle = (insetX: number, insetY: number) =>
  [
    draw('M', insetX, insetY),
    draw('L', box - insetX, insetY),
    draw('L', box - insetX, box - insetY),
    draw('L', insetX, box - insetY),
    close,
  ].join(' ')

/** The inner rectangle is a hole. */
export function framePath(geometry: Element, { width, height }: Size): BuiltPath {
  const thickness = Math.min(width, height) * clamp(readPresetAdjust(geometry, 'adj1', 12_500), 0, 0.5)
  return whole(rectangle(0, 0), rectangle((box * thickness) / width, (box * thickness) / height))
}

export const lineAlong = (pptxPath: string): BuiltPath => ({ pptxPath, fills: false, strokes: true })

/** Where a connector turns, in the box's units; nothing where its ends lie level or upright: there it is a straight line. */
function readBend(geometry: Element, { width, height }: Size): number | undefined {
  if (Math.min(width, height) <= 1) return undefined
  return box * clamp(readPresetAdjust(geometry, 'adj1', 50_000), -10, 10)
}

export function bentConnectorPath(geometry: Element, size: Size): BuiltPath | undefined {
  const bend = readBend(geometry, size)
  if (bend === undefined) return undefined
  return lineAlong([draw('M', 0, 0), draw('L', bend, 0), draw('L', bend, box), draw('L', box, box)].join(' '))
}

export function curvedConnectorPath(geometry: Element, size: Size): BuiltPath | undefined {
  const bend = readBend(geometry, size)
  if (bend === undefined) return undefined
  const first = draw('C', bend / 2, 0, bend, box / 4, bend, middle)
  const second = draw('C', bend, (box * 3) / 4, (bend + box) / 2, box, box, box)
  return lineAlong([draw('M', 0, 0), first, second].join(' '))
}
