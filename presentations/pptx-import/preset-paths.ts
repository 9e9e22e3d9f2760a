// Outlines of shapes that the painter has none for, as paths in a box of 24 by 24 units. An angle or a corner keeps
// its shape only when the object's own proportions are reckoned with.
import { childOf, childrenOf, clamp, numberAttribute, parseNumber, textAttribute } from './xml.ts'

const box = 24
const middle = box / 2

export interface BuiltPath {
  pptxPath: string
  fills: boolean
  strokes: boolean
}

interface Size {
  width: number
  height: number
}

const round = (value: number) => Math.round(value * 100_000) / 100_000
const draw = (command: string, ...numbers: number[]) => command + numbers.map(round).join(' ')
const close = 'Z'

interface Arc {
  radii: readonly [x: number, y: number]
  to: readonly [x: number, y: number]
  isLarge?: boolean
  isBackwards?: boolean
}
const drawArc = ({ radii, to, isLarge, isBackwards }: Arc) =>
  draw('A', ...radii, 0, isLarge ? 1 : 0, isBackwards ? 0 : 1, ...to)

const whole = (...commands: string[]): BuiltPath => ({ pptxPath: commands.join(' '), fills: true, strokes: true })

/** How a shape was pulled from its preset; the default stands as in the file. */
export function readPresetAdjust(geometry: Element | undefined, name: string, fallback: number): number {
  const guide = childrenOf(childOf(geometry, 'avLst'), 'gd').find(
    ({ attributes }) => attributes.getNamedItem('name')?.value === name,
  )
  const value = /^val (-?\d+)$/.exec(guide?.getAttribute('fmla') ?? '')?.[1]
  return Number(value ?? fallback) / 100_000
}

function star5Path(geometry: Element): BuiltPath {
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

const cloudOutline = [
  'M2.16667 7.98333 A3.75167 5.10556 0 0 1 7.78063 2.89003 A2.96278 4.03722 0 0 1 12.47556 1.90671',
  'A2.425 3.30278 0 0 1 16.57385 1.37826 A2.69833 3.66389 0 0 1 21.28782 3.09778 A2.96278 4.04056 0 0 1 23.23244 8.58874',
  'A3.76389 5.12222 0 0 1 20.78019 16.77947 A3.21389 4.37056 0 0 1 15.86445 20.45183 A3.75111 5.11944 0 0 1 9.15582 21.81344',
  'A4.28889 5.85722 0 0 1 3.22497 19.70557 A2.42222 3.28778 0 0 1 1.17419 14.19347 A2.41389 3.30278 0 0 1 2.14645 8.05809',
  close,
].join(' ')

/** A cloud, and three bubbles from it to where its tail points. */
function cloudCalloutPath(geometry: Element, { width, height }: Size): BuiltPath {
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

/** A rectangle whose corners are cut round, each as a share of the shorter side, clockwise from the top left. */
function roundedPath({ width, height }: Size, shares: readonly [number, number, number, number]): BuiltPath {
  const [topLeft, topRight, bottomRight, bottomLeft] = shares.map(share => {
    const radius = Math.min(width, height) * clamp(share, 0, 0.5)
    return [(box * radius) / width, (box * radius) / height] as const
  }) as [Corner, Corner, Corner, Corner]
  const turn = (radii: Corner, x: number, y: number) => (radii[0] > 0 ? [drawArc({ radii, to: [x, y] })] : [])
  return whole(
    draw('M', topLeft[0], 0),
    draw('L', box - topRight[0], 0),
    ...turn(topRight, box, topRight[1]),
    draw('L', box, box - bottomRight[1]),
    ...turn(bottomRight, box - bottomRight[0], box),
    draw('L', bottomLeft[0], box),
    ...turn(bottomLeft, 0, box - bottomLeft[1]),
    draw('L', 0, topLeft[1]),
    ...turn(topLeft, topLeft[0], 0),
    close,
  )
}
type Corner = readonly [x: number, y: number]

const round1RectPath = (geometry: Element, size: Size): BuiltPath =>
  roundedPath(size, [0, readPresetAdjust(geometry, 'adj', 16_667), 0, 0])

function round2DiagRectPath(geometry: Element, size: Size): BuiltPath {
  const falling = readPresetAdjust(geometry, 'adj1', 16_667)
  const rising = readPresetAdjust(geometry, 'adj2', 0)
  return roundedPath(size, [falling, rising, falling, rising])
}

const fullTurn = 21_600_000

/** Nothing when the arc has no length. */
function blockArcPath(geometry: Element, { width, height }: Size): BuiltPath | undefined {
  const angleOf = (name: string, fallback: number) =>
    clamp(Math.round(readPresetAdjust(geometry, name, fallback) * 100_000), 0, fullTurn - 1)
  const start = angleOf('adj1', fullTurn / 2)
  const end = angleOf('adj2', 0)
  const sweep = (end - start + fullTurn) % fullTurn
  if (sweep === 0) return undefined
  const thickness = clamp(readPresetAdjust(geometry, 'adj3', 25_000), 0, 0.5) * Math.min(width, height)
  const outer: Corner = [middle, middle]
  const inner: Corner = [middle - (box * thickness) / width, middle - (box * thickness) / height]
  const pointAt = (angle: number, [radiusX, radiusY]: Corner): Corner => {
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
function framePath(geometry: Element, { width, height }: Size): BuiltPath {
  const thickness = Math.min(width, height) * clamp(readPresetAdjust(geometry, 'adj1', 12_500), 0, 0.5)
  return whole(rectangle(0, 0), rectangle((box * thickness) / width, (box * thickness) / height))
}

/** Nothing where its ends lie level or upright: there it is a straight line. */
function bentConnectorPath(geometry: Element, { width, height }: Size): BuiltPath | undefined {
  if (Math.min(width, height) <= 1) return undefined
  const bend = box * clamp(readPresetAdjust(geometry, 'adj1', 50_000), -10, 10)
  const commands = [draw('M', 0, 0), draw('L', bend, 0), draw('L', bend, box), draw('L', box, box)]
  return { pptxPath: commands.join(' '), fills: false, strokes: true }
}

const builders: ReadonlyMap<string, (geometry: Element, size: Size) => BuiltPath | undefined> = new Map([
  ['star5', star5Path],
  ['cloudCallout', cloudCalloutPath],
  ['round1Rect', round1RectPath],
  ['round2DiagRect', round2DiagRectPath],
  ['blockArc', blockArcPath],
  ['flowChartInputOutput', () => whole('M4.8 0 L24 0 L19.2 24 L0 24 Z')],
  ['bentConnector3', bentConnectorPath],
  ['frame', framePath],
])

export const presetPath = (geometry: Element | undefined, size: Size): BuiltPath | undefined =>
  geometry && builders.get(textAttribute(geometry, 'prst') ?? '')?.(geometry, size)

const commandLimit = 2000
/** Of a point, in the box's units. */
const farthest = 24_000

/** Letters by the file's names, with how many points follow. */
const commands: ReadonlyMap<string, readonly [letter: string, points: number]> = new Map([
  ['moveTo', ['M', 1]],
  ['lnTo', ['L', 1]],
  ['quadBezTo', ['Q', 2]],
  ['cubicBezTo', ['C', 3]],
  ['close', [close, 0]],
])

/**
 * Nothing for outlines of several parts, with arcs, or with reckoned points. Programs close a path by a command or by
 * returning to its start, so only the path itself can say that it stays empty.
 */
export function customGeometryPath(geometry: Element | undefined): BuiltPath | undefined {
  const paths = childrenOf(childOf(geometry, 'pathLst'), 'path')
  const [path] = paths
  const width = numberAttribute(path, 'w')
  const height = numberAttribute(path, 'h')
  const fill = textAttribute(path, 'fill') ?? 'norm'
  if (!path || paths.length > 1 || !['norm', 'none'].includes(fill)) return undefined
  // A straight line is written as a path without a height or a width.
  if (width < 0 || height < 0 || width + height === 0) return undefined
  const scaled = (coordinate: string | null, length: number) =>
    ((parseNumber(coordinate) ?? Number.NaN) * box) / (length || box)
  if (path.children.length > commandLimit) return undefined
  const drawn: string[] = []
  for (const element of path.children) {
    const [letter, points] = commands.get(element.localName) ?? []
    const numbers = childrenOf(element, 'pt').flatMap(point => [
      scaled(point.getAttribute('x'), width),
      scaled(point.getAttribute('y'), height),
    ])
    const isKnown = letter !== undefined && numbers.length === points! * 2
    if (!isKnown || !numbers.every(number => Math.abs(number) <= farthest)) return undefined
    drawn.push(draw(letter, ...numbers))
  }
  if (!drawn[0]?.startsWith('M')) return undefined
  const stroke = textAttribute(path, 'stroke')
  return { pptxPath: drawn.join(' '), fills: fill !== 'none', strokes: stroke !== 'false' && stroke !== '0' }
}
