// Outlines that a file draws itself, point by point.
import { type BuiltPath, box, close, draw, drawArc } from './preset-paths.ts'
import { childOf, childrenOf, numberAttribute, parseNumber, textAttribute } from './xml.ts'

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

type Point = readonly [x: number, y: number]

/** An arc that begins where the path has come to, in two halves: one alone could be no whole turn. */
function arcFrom(
  [x, y]: Point,
  arc: Element,
): { end: Point; halves: { radii: Point; to: Point; isBackwards: boolean }[] } {
  const [across = 0, down = 0, start = 0, sweep = 0] = ['wR', 'hR', 'stAng', 'swAng'].map(
    name => parseNumber(arc.getAttribute(name)) ?? Number.NaN,
  )
  const pointAt = (angle: number): Point => {
    const radians = (angle / 10_800_000) * Math.PI
    const [cosine, sine] = [Math.cos(radians), Math.sin(radians)]
    const reach = (across * down) / (Math.hypot(down * cosine, across * sine) || 1)
    return [reach * cosine, reach * sine]
  }
  const from = pointAt(start)
  const halves = [start + sweep / 2, start + sweep].map(angle => {
    const to = pointAt(angle)
    return {
      radii: [across, down] as const,
      to: [x + to[0] - from[0], y + to[1] - from[1]] as const,
      isBackwards: sweep < 0,
    }
  })
  return { end: halves[1]!.to, halves }
}

/** Nothing when it has reckoned points. */
function drawPath(path: Element): string | undefined {
  const width = numberAttribute(path, 'w')
  const height = numberAttribute(path, 'h')
  // A straight line is written as a path without a height or a width.
  if (width < 0 || height < 0 || width + height === 0 || path.children.length > commandLimit) return undefined
  const scaled = ([x, y]: Point): Point => [(x * box) / (width || box), (y * box) / (height || box)]
  const isNear = (points: readonly Point[]) => points.flat().every(number => Math.abs(number) <= farthest)
  const drawn: string[] = []
  let place: Point = [0, 0]
  for (const element of path.children) {
    if (element.localName === 'arcTo') {
      const { end, halves } = arcFrom(place, element)
      const arcs = halves.map(arc => ({ ...arc, radii: scaled(arc.radii), to: scaled(arc.to) }))
      if (!isNear(arcs.flatMap(({ radii, to }) => [radii, to]))) return undefined
      drawn.push(...arcs.map(drawArc))
      place = end
      continue
    }
    const [letter, count] = commands.get(element.localName) ?? []
    const points = childrenOf(element, 'pt').map(
      (point): Point => [
        parseNumber(point.getAttribute('x')) ?? Number.NaN,
        parseNumber(point.getAttribute('y')) ?? Number.NaN,
      ],
    )
    const numbers = points.map(scaled)
    if (letter === undefined || points.length !== count || !isNear(numbers)) return undefined
    drawn.push(draw(letter, ...numbers.flat()))
    place = points.at(-1) ?? place
  }
  return drawn[0]?.startsWith('M') ? drawn.join(' ') : undefined
}

/**
 * Nothing for outlines whose parts are filled or drawn in ways of their own, or with reckoned points. Programs close a
 * path by a command or by returning to its start, so only the path itself can say that it stays empty.
 */
export function customGeometryPath(geometry: Element | undefined): BuiltPath | undefined {
  const paths = childrenOf(childOf(geometry, 'pathLst'), 'path')
  const [first] = paths
  const fill = textAttribute(first, 'fill') ?? 'norm'
  const stroke = textAttribute(first, 'stroke')
  const looksAlike = (path: Element) =>
    (textAttribute(path, 'fill') ?? 'norm') === fill && textAttribute(path, 'stroke') === stroke
  if (!first || !['norm', 'none'].includes(fill) || !paths.every(looksAlike)) return undefined
  const drawn = paths.map(drawPath)
  if (drawn.includes(undefined)) return undefined
  return { pptxPath: drawn.join(' '), fills: fill !== 'none', strokes: stroke !== 'false' && stroke !== '0' }
}
