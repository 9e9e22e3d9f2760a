// Outlines that a file draws itself, point by point.
import { type BuiltPath, box, close, draw } from './preset-paths.ts'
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
