// What fills a shape: a colour, a gradient, a pattern, a picture, or the page's background.

import { colorToRgb, pptxColorAlpha, resolvePptxColor } from './colors.ts'
import { readPptxGradient, readPptxPattern, themeStyleEntry } from './fills.ts'
import { findStyledProperty, type Inheritance } from './inheritance.ts'
import type { Relationships } from './parts.ts'
import { readStretchedPicture } from './picture-fill.ts'
import type { PptxPlacement } from './placement.ts'
import { type ImportedObject, type ShapeLayer, type SlideReading, warn } from './reading.ts'
import { warnings } from './warnings.ts'
import { childOf, firstBelow, flagAttribute, parseNumber, withoutGaps } from './xml.ts'

const fills = ['noFill', 'solidFill', 'gradFill', 'blipFill', 'pattFill', 'grpFill']
const white = '#ffffff'
const inkOnDark = '#f1f6fb'

export interface ShapeFill {
  element?: Element
  /** Of the part that the fill stands in. */
  relationships: Relationships
  /** What stands for `phClr`, and fills where nothing else does. */
  placeholder?: string
}

export function findShapeFill(reading: SlideReading, { chain }: Inheritance, layer: ShapeLayer): ShapeFill {
  const { relationships } = layer
  const asksForBackground = chain.find(shape => shape.hasAttribute('useBgFill'))
  if (flagAttribute(asksForBackground, 'useBgFill')) {
    if (!reading.background.isPlain) {
      warn(reading, warnings.backgroundFill)
      // Also for a panel of the theme, on which the light words of every page could be lost.
      if (!reading.background.isLight) reading.showsOriginal = true
    }
    return { relationships, placeholder: reading.background.color }
  }
  const { element, owner, reference } = findStyledProperty(chain, fills, 'fillRef')
  const placeholder = resolvePptxColor(reading, reference, undefined)
  if (!element) {
    return {
      element: themeStyleEntry(reading, reference, 'fillStyleLst'),
      relationships: reading.theme?.relationships ?? relationships,
      placeholder,
    }
  }
  // Only a page's own shapes inherit: from its layout, then from the master.
  const home = [reading.layout, reading.master].find(part => owner !== chain[0] && part?.root.contains(owner!))
  return { element, relationships: home?.relationships ?? relationships, placeholder }
}

/** On a dark fill whose opacity is beyond reading, PowerPoint's own dark text would be lost. */
export function readInkOnFill(reading: SlideReading, { element, placeholder }: ShapeFill): string | undefined {
  const alpha = element?.localName === 'solidFill' ? firstBelow(element, 'alpha') : undefined
  const value = parseNumber(alpha?.getAttribute('val') ?? '100000') ?? -1
  if (!alpha || (value >= 0 && value <= 100_000)) return undefined
  const [red, green, blue] = colorToRgb(resolvePptxColor(reading, element, placeholder ?? white, { placeholder }))
  return 0.213 * red + 0.715 * green + 0.072 * blue < 125 ? inkOnDark : undefined
}

type FillFields = Pick<
  ImportedObject,
  'fill' | 'fillOpacity' | 'fillGradient' | 'fillPattern' | 'fillImage' | 'fillImageInsets'
>

export async function readShapeFill(
  reading: SlideReading,
  { element, relationships, placeholder }: ShapeFill,
  placement: PptxPlacement,
): Promise<FillFields> {
  const kind = element?.localName
  if (kind === 'noFill') return { fill: 'none', fillOpacity: 1 }
  const fields: FillFields = {}
  let solid = kind === 'solidFill' ? element : undefined
  if (kind === 'gradFill') {
    fields.fillGradient = readPptxGradient(reading, element, { placeholder })
    if (!fields.fillGradient) solid = childOf(element, 'gsLst', 'gs')
  } else if (kind === 'pattFill') {
    fields.fillPattern = readPptxPattern(reading, element, placeholder)
    if (!fields.fillPattern) solid = childOf(element, 'bgClr')
  } else if (kind === 'blipFill') {
    const stretched = await readStretchedPicture(reading, element, relationships, placement, placeholder)
    fields.fillImage = stretched?.picture
    fields.fillImageInsets = stretched?.insets
  }
  const isRead = fields.fillGradient ?? fields.fillPattern ?? fields.fillImage
  if (!isRead && ['gradFill', 'pattFill', 'blipFill'].includes(kind ?? '')) {
    warn(reading, warnings.fill)
  }
  const fallback = placeholder ?? (kind === 'solidFill' ? white : 'none')
  return withoutGaps({
    fill: resolvePptxColor(reading, solid, fallback, { placeholder }),
    fillOpacity: pptxColorAlpha(solid),
    ...fields,
  })
}
