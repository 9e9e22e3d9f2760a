// What the toolbar knows of the text that it formats, and what its steps and presets make of it.
import { defaultTextStyle } from '../../slides/slide-text.ts'
import type { FontWeight } from '../../slides/types.ts'
import type { TextLook } from '../types.ts'

/**
 * A look whose size and indent are surely numbers, with the size limits that hold for this kind of
 * text.
 */
export interface FormatState extends TextLook {
  size: number
  paragraphIndent: number
  minSize: number
  maxSize: number
}

export const objectSizes = { min: 8, max: 512 }
const pageTextSizes = { min: 16, max: 160 }
export const indentLimit = 240
const indentStep = 24

export const listedSizes: readonly number[] = [
  8, 10, 12, 14, 16, 18, 20, 24, 28, 32, 36, 40, 44, 48, 56, 64, 72, 80, 96, 112, 128, 144, 160,
]

export interface StylePreset {
  label: string
  size: number
  weight: FontWeight
  lineHeight: number
}

export const stylePresets: readonly StylePreset[] = [
  { label: '大标题', size: 88, weight: '700', lineHeight: 1.12 },
  { label: '标题', size: 64, weight: '700', lineHeight: 1.18 },
  { label: '副标题', size: 46, weight: '500', lineHeight: 1.24 },
  { label: '正文', size: 32, weight: '400', lineHeight: 1.4 },
  { label: '小号正文', size: 24, weight: '400', lineHeight: 1.4 },
]

/**
 * The spread comes first so that the cleaned numbers replace the raw ones. A missing, zero or
 * unreadable size becomes the default. The limits are only noted here: page text of size 200 keeps
 * its 200 beside a `maxSize` of 160.
 */
export function formatState(look: TextLook): FormatState {
  const { min, max } = look.isPageText ? pageTextSizes : objectSizes
  return {
    ...look,
    size: Number(look.size) || defaultTextStyle.size,
    paragraphIndent: Number(look.paragraphIndent) || 0,
    minSize: min,
    maxSize: max,
  }
}

/**
 * With one digit, 12.36 becomes 123.6, then 124, then 12.4.
 */
export const roundTo = (value: number, digits: number): number => Math.round(value * 10 ** digits) / 10 ** digits

/**
 * Steps by one pixel, not to the next listed size. In page text 159.5 would give 160.5 and is held
 * at 160.
 */
export const steppedSize = ({ size, minSize, maxSize }: FormatState, step: 1 | -1): number =>
  Math.min(maxSize, Math.max(minSize, roundTo(size + step, 1)))

/**
 * An indent of 230 grows to 240 and not to 254; one of 10 shrinks to 0.
 */
export const steppedIndent = ({ paragraphIndent }: FormatState, step: 1 | -1): number =>
  Math.min(indentLimit, Math.max(0, paragraphIndent + step * indentStep))

/** Line spacing isn't compared: it is adjusted to a text without making it another kind of text. */
export const matchingPreset = ({ size, weight }: FormatState): StylePreset | undefined =>
  stylePresets.find(preset => preset.size === size && preset.weight === weight)
