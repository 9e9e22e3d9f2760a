// Gradients, patterns and shadows, and the entries of the theme that shapes refer to.
import type { ImportedGradient, ImportedPattern } from '../../slides/background-types.ts'
import type { ObjectShadow } from '../../slides/types.ts'
import { pptxColorAlpha, resolvePptxColor, withAlpha } from './colors.ts'
import type { SlideReading } from './reading.ts'
import { childOf, childrenOf, clamp, fractionAttribute, numberAttribute, textAttribute } from './xml.ts'

const stopLimit = 64
/** References from here on mean the theme's backgrounds. */
const firstBackgroundIndex = 1001
const blurLimit = 120
const patternPresets = ['diagCross', 'smGrid', 'lgGrid', 'horz', 'vert', 'cross', 'ltDnDiag', 'ltUpDiag']
const defaultInk = '#20253b'
const white = '#ffffff'

/** The theme's fill or line that a `fillRef`, `lnRef` or `bgRef` means. */
export function themeStyleEntry(
  { formatScheme }: SlideReading,
  reference: Element | undefined,
  list: 'fillStyleLst' | 'lnStyleLst',
): Element | undefined {
  // References count from 1, so 1 means the first child. With 0 the index becomes -1, which finds
  // nothing: the shape has no entry of the theme. 1001 is the first background, at index 0 of its
  // own list.
  const index = numberAttribute(reference, 'idx')
  return list === 'fillStyleLst' && index >= firstBackgroundIndex
    ? childOf(formatScheme, 'bgFillStyleLst')?.children[index - firstBackgroundIndex]
    : childOf(formatScheme, list)?.children[index - 1]
}

/** Nothing for kinds that can't be drawn. */
export function readPptxGradient(
  reading: SlideReading,
  fill: Element | undefined,
  { fallback = white, placeholder }: { fallback?: string; placeholder?: string } = {},
): ImportedGradient | undefined {
  const line = childOf(fill, 'lin')
  const path = childOf(fill, 'path')
  // A linear gradient needs only its `lin` element. Of the gradients along a path, just the
  // circular ones go on; other shapes give undefined, and the caller has to cope.
  if (!line && textAttribute(path, 'path') !== 'circle') return undefined
  const stops = childrenOf(childOf(fill, 'gsLst'), 'gs')
    .slice(0, stopLimit)
    .map(stop => ({
      offset: clamp(fractionAttribute(stop, 'pos'), 0, 1),
      color: withAlpha(resolvePptxColor(reading, stop, fallback, { placeholder }), pptxColorAlpha(stop)),
    }))
  if (stops.length < 2) return undefined
  // Angles come in 60,000ths of a degree: 5,400,000 becomes 90.
  if (line) return { angle: numberAttribute(line, 'ang') / 60_000, stops }
  const [left, top, right, bottom] = ['l', 't', 'r', 'b'].map(side =>
    fractionAttribute(childOf(path, 'fillToRect'), side),
  ) as [number, number, number, number]
  // The four insets shrink to the middle of the rectangle they leave. With left 0.2 and right 0.8
  // that is (1 + 0.2 - 0.8) / 2 = 0.2 of the width; with all four at 0.5 it is the centre.
  return { radial: [clamp((1 + left - right) / 2, 0, 1), clamp((1 + top - bottom) / 2, 0, 1)], stops }
}

export function readPptxPattern(
  reading: SlideReading,
  fill: Element | undefined,
  placeholder?: string,
): ImportedPattern | undefined {
  const preset = textAttribute(fill, 'prst') ?? ''
  if (!patternPresets.includes(preset)) return undefined
  // A colour that is missing or can't be read takes the fallback, yet still goes through
  // `withAlpha`, so both colours of a pattern carry eight digits.
  const colorOf = (name: string, fallback: string) => {
    const color = childOf(fill, name)
    return withAlpha(resolvePptxColor(reading, color, fallback, { placeholder }), pptxColorAlpha(color))
  }
  return { preset, foreground: colorOf('fgClr', defaultInk), background: colorOf('bgClr', white) }
}

/** A length in EMU as the blur of a shadow. */
export const blurOf = ({ deck }: SlideReading, length: number): number => clamp(length * deck.scale, 0, blurLimit)

export function readPptxShadow(reading: SlideReading, shadow: Element | undefined): ObjectShadow | undefined {
  // The undefined fallback tells a missing colour from a real one: without a colour there is no
  // shadow, not a black one.
  const color = resolvePptxColor(reading, shadow, undefined)
  if (!color) return undefined
  // The direction is in 60,000ths of a degree and turned into an offset. As y grows downwards, 0
  // points right and 5,400,000 straight down; a distance of 10 at 2,700,000 gives about 7.07 for
  // both x and y.
  const radians = (numberAttribute(shadow, 'dir') / 60_000 / 180) * Math.PI
  const distance = numberAttribute(shadow, 'dist') * reading.deck.scale
  return {
    color: withAlpha(color, pptxColorAlpha(shadow)),
    blur: blurOf(reading, numberAttribute(shadow, 'blurRad')),
    x: Math.cos(radians) * distance,
    y: Math.sin(radians) * distance,
  }
}
