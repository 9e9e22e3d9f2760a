// What the toolbar knows of the text that it formats, and what its steps and presets make of it.
import type { FontWeight, ListStyle, TextAlign, TextFields } from '../../slides/types.ts'

/** The look of the whole text or of its selected part. Page text comes from form fields, hence the texts. */
export interface FormatStyle {
  font?: string
  size?: number | string
  weight?: FontWeight | ''
  color?: string
  /** A colour or `none`. */
  highlight?: string
  align?: TextAlign | ''
  list?: ListStyle
  paragraphIndent?: number
  lineHeight?: number | string
  italic?: boolean
  underline?: boolean
  /** Only objects have one. */
  verticalAlign?: TextFields['verticalAlign']
  /** The page's own title or body, which keeps to narrower limits. */
  isPageText?: boolean
}

export interface FormatChanges {
  font?: string
  size?: number
  weight?: FontWeight
  color?: string
  highlight?: string
  align?: TextAlign
  list?: ListStyle
  paragraphIndent?: number
  lineHeight?: number
  italic?: boolean
  underline?: boolean
  verticalAlign?: TextFields['verticalAlign']
}

export interface FormatState extends FormatStyle {
  size: number
  paragraphIndent: number
  minSize: number
  maxSize: number
}

export const objectSizes = { min: 8, max: 512 }
const pageTextSizes = { min: 16, max: 160 }
const defaultSize = 40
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

export function formatState(style: FormatStyle): FormatState {
  const { min, max } = style.isPageText ? pageTextSizes : objectSizes
  return {
    ...style,
    size: Number(style.size) || defaultSize,
    paragraphIndent: Number(style.paragraphIndent) || 0,
    minSize: min,
    maxSize: max,
  }
}

export const roundTo = (value: number, digits: number): number => Math.round(value * 10 ** digits) / 10 ** digits

export const steppedSize = ({ size, minSize, maxSize }: FormatState, step: 1 | -1): number =>
  Math.min(maxSize, Math.max(minSize, roundTo(size + step, 1)))

export const steppedIndent = ({ paragraphIndent }: FormatState, step: 1 | -1): number =>
  Math.min(indentLimit, Math.max(0, paragraphIndent + step * indentStep))

/** Line spacing isn't compared: it is adjusted to a text without making it another kind of text. */
export const matchingPreset = ({ size, weight }: FormatState): StylePreset | undefined =>
  stylePresets.find(preset => preset.size === size && preset.weight === weight)
