// Colours of a PPTX: through the theme and its colour map, with their modifiers. Opacity is read apart.
import { applyHslModifier, applyModifier, fromLinear, type Rgb } from './color-modifiers.ts'
import type { SlideReading } from './reading.ts'
import {
  anyChildOf,
  childOf,
  firstBelow,
  fractionAttribute,
  namespaces,
  numberAttribute,
  textAttribute,
} from './xml.ts'

export interface ColorOptions {
  /** What stands for `phClr` inside an entry of the theme. */
  placeholder?: string
  /** The colours of a chart's own theme, and its own map. */
  scheme?: Element
  map?: Element
}

const colorNames = ['srgbClr', 'schemeClr', 'sysClr', 'prstClr', 'scrgbClr', 'hslClr']
/** Where a theme without a colour map has the colours of text and background. */
const unmappedSlots: Record<string, string> = { tx1: 'dk1', tx2: 'dk2', bg1: 'lt1', bg2: 'lt2' }

const isHex = (value: string | undefined): value is string => /^[\da-f]{6}$/i.test(value ?? '')

const hexToRgb = (hex: string): Rgb =>
  [0, 2, 4].map(start => Number.parseInt(hex.slice(start, start + 2), 16)) as unknown as Rgb

const twoDigits = (channel: number) =>
  Math.round(Math.min(Math.max(channel, 0), 255))
    .toString(16)
    .padStart(2, '0')

export const toColor = (rgb: Rgb): string => `#${rgb.map(twoDigits).join('')}`

/** The channels of a colour as this module writes it. */
export const colorToRgb = (color: string): Rgb => hexToRgb(color.slice(1))

/** Six hex digits. */
export function schemeColorValue(
  reading: SlideReading,
  name: string,
  { scheme = reading.colorScheme, map = reading.colorMap }: Pick<ColorOptions, 'scheme' | 'map'> = {},
): string | undefined {
  const mapped = map?.getAttributeNS(namespaces.drawing, name) ?? map?.getAttribute(name)
  const slot = childOf(scheme, mapped ?? unmappedSlots[name] ?? name)
  const value = textAttribute(childOf(slot, 'srgbClr'), 'val') ?? textAttribute(childOf(slot, 'sysClr'), 'lastClr')
  return isHex(value) ? value.toLowerCase() : undefined
}

let colorTable: OffscreenCanvasRenderingContext2D | null | undefined

/** The names are those of the web but for their short forms, such as `dkBlue`. */
function presetColor(name: string): string | undefined {
  const webName = name
    .replace(/^dk/, 'dark')
    .replace(/^lt/, 'light')
    .replace(/^med(?!ium)/, 'medium')
  colorTable ??= new OffscreenCanvas(1, 1).getContext('2d')
  if (!colorTable || !/^[a-z]+$/i.test(webName)) return undefined
  // A canvas keeps its colour when it doesn't know the new one.
  colorTable.fillStyle = 'transparent'
  colorTable.fillStyle = webName
  const value = `${colorTable.fillStyle}`.slice(1)
  return isHex(value) ? value : undefined
}

function baseColor(reading: SlideReading, color: Element, options: ColorOptions): Rgb | undefined {
  const value = textAttribute(color, 'val') ?? ''
  let hex: string | undefined
  switch (color.localName) {
    case 'scrgbClr':
      return ['r', 'g', 'b'].map(name => fromLinear(fractionAttribute(color, name))) as unknown as Rgb
    case 'hslClr':
      // From pure red, whose hue survives each step.
      return ['hue', 'sat', 'lum'].reduce<Rgb>(
        (rgb, name) => applyHslModifier(rgb, name, numberAttribute(color, name)),
        [255, 0, 0],
      )
    case 'sysClr':
      hex = textAttribute(color, 'lastClr')
      break
    case 'schemeClr':
      hex = value === 'phClr' ? options.placeholder?.slice(1, 7) : schemeColorValue(reading, value, options)
      break
    case 'prstClr':
      hex = presetColor(value)
      break
    default:
      hex = value
  }
  return isHex(hex) ? hexToRgb(hex) : undefined
}

/** Where a fill keeps the colour that stands for it. */
function colorElement(element: Element | undefined): Element | undefined {
  if (!element || colorNames.includes(element.localName)) return element
  if (element.localName === 'gradFill') return anyChildOf(childOf(element, 'gsLst', 'gs'), colorNames)
  return anyChildOf(element.localName === 'pattFill' ? childOf(element, 'fgClr') : element, colorNames)
}

/** `element` is a colour or holds one; without a colour the fallback comes back as it is. */
export function resolvePptxColor<T extends string | null | undefined>(
  reading: SlideReading,
  element: Element | undefined,
  fallback: T,
  options: ColorOptions = {},
): string | T {
  const color = colorElement(element)
  let rgb = color && baseColor(reading, color, options)
  if (!rgb) return fallback
  for (const modifier of color!.children) {
    rgb = applyModifier(rgb, modifier.localName, numberAttribute(modifier, 'val'))
  }
  return toColor(rgb)
}

/** From 0 to 1. */
export function pptxColorAlpha(element: Element | undefined): number {
  const alpha = fractionAttribute(firstBelow(element, 'alpha'), 'val', 1)
  return alpha >= 0 && alpha <= 1 ? alpha : 1
}

/** The colour with its opacity as two more digits. */
export const withAlpha = (color: string, alpha: number): string => `${color}${twoDigits(alpha * 255)}`
