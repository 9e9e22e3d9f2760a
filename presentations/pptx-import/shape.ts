// Shapes, text boxes and connectors.
import type { ConnectorEnd, FractionInsets } from '../../slides/types.ts'
import { pptxColorAlpha, resolvePptxColor, withAlpha } from './colors.ts'
import { customGeometryPath } from './custom-geometry.ts'
import { blurOf, readPptxShadow } from './fills.ts'
import { findGeometry, findProperty, findStyledProperty, readInheritance } from './inheritance.ts'
import { readPptxLine } from './lines.ts'
import { pptxPlacement } from './placement.ts'
import { type BuiltPath, readPresetAdjust } from './preset-paths.ts'
import { findPreset } from './presets.ts'
import { type ImportedObject, type ShapeIdentity, type ShapeLayer, type SlideReading, warn } from './reading.ts'
import { findShapeFill, readInkOnFill, readShapeFill } from './shape-fill.ts'
import { hasSizeElements, readShapeText } from './shape-text.ts'
import { warnings } from './warnings.ts'
import { childOf, clamp, numberAttribute, textAttribute, textBelow } from './xml.ts'

const arrows = ['rightArrow', 'leftArrow', 'upArrow', 'downArrow']
const unfilledShapes = ['line', 'leftBrace', 'rightBrace']

interface Geometry {
  shape: string
  path?: BuiltPath
  element?: Element
  /** What text leaves free, as shares of the box. */
  margins?: FractionInsets
}

/** Nothing for outlines that neither the painter nor a path can show. */
function toGeometry(
  element: Element | undefined,
  fallback: string,
  size: { width: number; height: number },
): Geometry | undefined {
  if (element?.localName === 'custGeom') {
    const path = customGeometryPath(element)
    return path && { shape: 'custom', path, element }
  }
  const preset = findPreset(textAttribute(element, 'prst') ?? fallback)
  const path = element && preset?.path?.(element, size)
  const shape = path ? 'custom' : preset?.shape
  const margins = element && preset?.margins?.(element, size)
  return shape ? { shape, path, element, margins } : undefined
}

/** Nothing, with a warning, for outlines that can't be drawn; text keeps a box. */
function readGeometry(
  reading: SlideReading,
  shape: Element,
  chain: readonly Element[],
  size: { width: number; height: number },
): Geometry | undefined {
  const fallback = shape.localName === 'cxnSp' ? 'line' : 'rect'
  const geometry = toGeometry(findGeometry(chain), fallback, size)
  if (geometry) return geometry
  const box = { shape: 'rect' }
  // One of the layout is no reason to show a picture in place of every page that uses it.
  if (!findGeometry([shape])) return box
  if (!textBelow(childOf(shape, 'txBody')).trim()) {
    warn(reading, warnings.shape)
    return undefined
  }
  warn(reading, warnings.outline)
  return box
}

/** How far arrows and corners were pulled. */
function readAdjustments({ shape, element }: Geometry): Partial<ImportedObject> {
  if (shape === 'roundRect') return { cornerRadius: clamp(readPresetAdjust(element, 'adj', 16_667), 0, 0.5) * 100 }
  const isArrow = arrows.includes(shape)
  if (!isArrow && shape !== 'chevron') return {}
  return {
    arrowDepth: clamp(readPresetAdjust(element, isArrow ? 'adj2' : 'adj', 50_000), 0, 10),
    arrowShaft: clamp(readPresetAdjust(element, 'adj1', 50_000), 0, 1),
  }
}

/** Many shapes of old decks only say how they would shine if they were solid. */
const hasDepth = (solid: Element | undefined): boolean =>
  ['extrusionH', 'contourW'].some(name => numberAttribute(solid, name) > 0) ||
  ['bevelT', 'bevelB'].some(name => {
    const bevel = childOf(solid, name)
    return bevel !== undefined && numberAttribute(bevel, 'w', 1) > 0 && numberAttribute(bevel, 'h', 1) > 0
  })

function readEffects(reading: SlideReading, shape: Element, chain: readonly Element[]): Partial<ImportedObject> {
  const effects = findProperty(chain, ['effectLst'])
  const shadow = childOf(effects, 'outerShdw')
  const glow = childOf(effects, 'glow')
  const known = ['outerShdw', 'glow']
  if ((shadow && glow) || [...(effects?.children ?? [])].some(({ localName }) => !known.includes(localName))) {
    warn(reading, warnings.effects)
  }
  if ([childOf(shape, 'txBody', 'bodyPr', 'sp3d'), findProperty(chain, ['sp3d'])].some(hasDepth)) {
    warn(reading, warnings.depth)
    reading.preferOriginalForEffects = true
  }
  const outerShadow = readPptxShadow(reading, shadow)
  const glowColor = resolvePptxColor(reading, glow, undefined)
  return {
    ...(outerShadow && { outerShadow }),
    ...(glowColor && {
      outerGlow: {
        color: withAlpha(glowColor, pptxColorAlpha(glow)),
        blur: blurOf(reading, numberAttribute(glow, 'rad') * 2),
        x: 0,
        y: 0,
      },
    }),
  }
}

function readOutline(
  reading: SlideReading,
  chain: readonly Element[],
  { shape, path }: Geometry,
): Partial<ImportedObject> {
  const { element: line, reference } = findStyledProperty(chain, ['ln'], 'lnRef')
  if ((textAttribute(line, 'cmpd') ?? 'sng') !== 'sng') {
    warn(reading, warnings.compoundLine)
  }
  const endOf = (name: string) => (textAttribute(childOf(line, name), 'type') ?? 'none') as ConnectorEnd
  const ends: [ConnectorEnd, ConnectorEnd] = [endOf('headEnd'), endOf('tailEnd')]
  return {
    ...readPptxLine(reading, line, reference),
    ...(path && !path.strokes && { stroke: 'none' }),
    ...(shape === 'line' && ends.some(end => end !== 'none') && { connectorEnds: ends }),
  }
}

export async function readShape(
  reading: SlideReading,
  element: Element,
  layer: ShapeLayer,
  { id, name, action }: ShapeIdentity,
): Promise<ImportedObject[]> {
  const inheritance = readInheritance(reading, element, layer)
  const { chain } = inheritance
  const placement = pptxPlacement(reading, element, layer, inheritance.layoutPlaceholder)
  const geometry = placement && readGeometry(reading, element, chain, placement)
  if (!placement || !geometry) return []
  const { shape, path, margins } = geometry
  const fill = findShapeFill(reading, inheritance, layer)
  const ink = readInkOnFill(reading, fill)
  const text = readShapeText(reading, element, layer, inheritance, placement, { ink, margins })
  if (hasSizeElements(element)) reading.defaultSizeTexts.add(id)
  const isFilled = path ? path.fills : !unfilledShapes.includes(shape)
  return [
    {
      id,
      name,
      kind: text.text ? 'text' : 'shape',
      shape,
      ...placement,
      ...text,
      ...action,
      ...(path && { pptxPath: path.pptxPath }),
      ...(isFilled ? await readShapeFill(reading, fill, placement) : { fill: 'none', fillOpacity: 1 }),
      ...readOutline(reading, chain, geometry),
      ...readEffects(reading, element, chain),
      ...readAdjustments(geometry),
    },
  ]
}
