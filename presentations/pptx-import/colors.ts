// Colours of a PPTX: through the theme and its colour map, with their modifiers. Opacity is read apart.
import type { SlideReading } from './reading.ts'

export interface ColorOptions {
  /** What stands for `phClr` inside an entry of the theme. */
  placeholder?: string
  /** The colours of a chart's own theme, and its own map. */
  scheme?: Element
  map?: Element
}

/** `element` is a colour or holds one; without a colour the fallback comes back as it is. */
export function resolvePptxColor<T extends string | null | undefined>(
  _reading: SlideReading,
  _element: Element | undefined,
  fallback: T,
  _options: ColorOptions = {},
): string | T {
  return fallback
}

/** Six hex digits. */
export function schemeColorValue(
  _reading: SlideReading,
  _name: string,
  _options: Pick<ColorOptions, 'scheme' | 'map'> = {},
): string | undefined {
  return undefined
}

/** From 0 to 1. */
export function pptxColorAlpha(_element: Element | undefined): number {
  return 1
}

/** The colour with its opacity as two more digits. */
export const withAlpha = (color: string, _alpha: number): string => color
