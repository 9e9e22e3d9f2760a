// The look of a run of text, laid over the one below it.
import type { TextStyle } from '../../slides/types.ts'
import { resolvePptxColor, withAlpha } from './colors.ts'
import { readPptxGradient } from './fills.ts'
import { pptxFontValue } from './fonts.ts'
import { readPptxLine } from './lines.ts'
import { type SlideReading, warn } from './reading.ts'
import { warnings } from './warnings.ts'
import {
  anyChildOf,
  childOf,
  childrenOf,
  flagAttribute,
  fractionAttribute,
  numberAttribute,
  textAttribute,
} from './xml.ts'

/** Font sizes and their like come in hundredths of a point. */
export const emuPerHundredthPoint = 127
/**
 * This is 4,000 points. A larger size counts as not given and is not cut down to it.
 */
const largestSize = 400_000
/**
 * In page units, so it applies after scaling.
 */
const smallestPageSize = 4

const strikes = new Map<string, TextStyle['strike']>([
  ['sngStrike', 'single'],
  ['dblStrike', 'double'],
])
/**
 * Picture and pattern fills are absent on purpose: they only cause the warning about effects, and
 * the text keeps the colour from below.
 */
const textFills = ['solidFill', 'srgbClr', 'gradFill', 'noFill']

/**
 * One such character is enough to make the whole run East Asian, even among Latin words.
 */
const isEastAsianText = (text: string) =>
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u.test(text)

/** In hundredths of a point; some programs write it as a child. */
function readSize(properties: Element): number | undefined {
  // The attribute wins over the child, and of several children the last counts. A missing value
  // becomes NaN and an empty one 0; the next line turns down both, so the size from below stays.
  const size = Number(textAttribute(properties, 'sz') ?? textAttribute(childrenOf(properties, 'sz').at(-1), 'val'))
  return Number.isInteger(size) && size >= 1 && size <= largestSize ? size : undefined
}

function readFill(
  reading: SlideReading,
  properties: Element,
  current: string,
): Pick<TextStyle, 'color' | 'textGradient'> {
  const fill = anyChildOf(properties, textFills)
  // An empty object leaves colour and gradient from below alone.
  if (!fill) return {}
  // `textGradient` is named even when undefined: spread over the base, it removes an inherited
  // gradient that a plain colour replaces.
  return {
    color: fill.localName === 'noFill' ? 'transparent' : resolvePptxColor(reading, fill, current),
    textGradient: fill.localName === 'gradFill' ? readPptxGradient(reading, fill, { fallback: current }) : undefined,
  }
}

function readOutline(reading: SlideReading, properties: Element): Pick<TextStyle, 'textOutline'> {
  const line = childOf(properties, 'ln')
  if (!line) return {}
  const { stroke, strokeWidth, strokeOpacity } = readPptxLine(reading, line, undefined)
  // An outline that is switched off has to erase the inherited one, so the key is there with
  // undefined. Without an `ln` the key is missing and the inherited outline stays.
  if (!stroke || stroke === 'none') return { textOutline: undefined }
  return { textOutline: { color: strokeOpacity < 1 ? withAlpha(stroke, strokeOpacity) : stroke, width: strokeWidth } }
}

/** Shadows and the like, and letters filled with a picture or a pattern. */
const hasOtherEffects = (properties: Element): boolean =>
  !!childOf(properties, 'effectLst')?.firstElementChild || !!anyChildOf(properties, ['blipFill', 'pattFill'])

function readTypeface(reading: SlideReading, properties: Element, text: string): string | undefined {
  const isEastAsian = isEastAsianText(text)
  const fonts = isEastAsian ? ['ea', 'latin'] : ['latin']
  // East Asian text falls back to the Latin typeface, but Latin text doesn't look at `ea`. Empty
  // names are passed over.
  const typeface = fonts.map(name => textAttribute(childOf(properties, name), 'typeface')).find(Boolean)
  return typeface && pptxFontValue(reading, typeface, isEastAsian)
}

/** For `rPr`, `defRPr` and `endParaRPr`; the text decides between Latin and East Asian fonts. */
export function readRunProperties(
  reading: SlideReading,
  properties: Element | undefined,
  base: TextStyle,
  text: string,
): TextStyle {
  if (!properties) return base
  const { scale } = reading.deck
  // Blank runs show no effects, so they are not worth a warning.
  if (text.trim() && hasOtherEffects(properties)) warn(reading, warnings.textEffects)
  const fill = readFill(reading, properties, base.color ?? '#000000')
  // The base is copied, not changed, because the runs of a paragraph start from the same one.
  const style: TextStyle = { ...base, ...fill, ...readOutline(reading, properties) }
  const has = (name: string) => properties.hasAttribute(name)
  const size = readSize(properties)
  // A size of 1800 is 18 points, or 228,600 EMU, before the scale makes page units of it.
  if (size) style.size = Math.max(smallestPageSize, size * emuPerHundredthPoint * scale)
  // Here and below, the presence of the attribute decides, not its value: `b="0"` must be able to
  // undo bold from below.
  if (has('b')) style.weight = flagAttribute(properties, 'b') ? '700' : '400'
  if (has('i')) style.italic = flagAttribute(properties, 'i')
  if (has('u')) style.underline = properties.getAttribute('u') !== 'none'
  // Values outside the map, such as `noStrike`, give undefined and so remove an inherited line.
  if (has('strike')) style.strike = strikes.get(properties.getAttribute('strike')!)
  if (has('cap')) style.caps = readCaps(properties.getAttribute('cap'))
  if (has('baseline')) style.baseline = fractionAttribute(properties, 'baseline')
  if (has('spc')) style.letterSpacing = numberAttribute(properties, 'spc') * emuPerHundredthPoint * scale
  const highlight = resolvePptxColor(reading, childOf(properties, 'highlight'), undefined)
  // Without a colour that can be resolved, the highlight from below stays.
  if (highlight) style.highlight = highlight
  const font = readTypeface(reading, properties, text)
  if (font) style.font = font
  return style
}

/**
 * Unknown values count as `none`, which also ends capitals set further below.
 */
const readCaps = (value: string | null): TextStyle['caps'] => (value === 'all' || value === 'small' ? value : 'none')
