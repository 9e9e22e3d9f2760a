// Gradients, patterns and shadows, and the entries of the theme that shapes refer to.
import type { ImportedGradient, ImportedPattern } from '../../slides/background-types.ts'
import type { ObjectShadow } from '../../slides/types.ts'
import type { SlideReading } from './reading.ts'

/** The theme's fill or line that a `fillRef`, `lnRef` or `bgRef` means. */
export function themeStyleEntry(
  _reading: SlideReading,
  _reference: Element | undefined,
  _list: 'fillStyleLst' | 'lnStyleLst',
): Element | undefined {
  return undefined
}

/** Nothing for kinds that can't be drawn. */
export function readPptxGradient(
  _reading: SlideReading,
  _fill: Element | undefined,
  _options: { fallback?: string; placeholder?: string } = {},
): ImportedGradient | undefined {
  return undefined
}

export function readPptxPattern(
  _reading: SlideReading,
  _fill: Element | undefined,
  _placeholder?: string,
): ImportedPattern | undefined {
  return undefined
}

export function readPptxShadow(_reading: SlideReading, _shadow: Element | undefined): ObjectShadow | undefined {
  return undefined
}
