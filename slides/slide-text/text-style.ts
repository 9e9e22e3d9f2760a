// What the layout of object text starts from: default style and insets, the font of a run, line heights.
import { objectFont } from '../../common/slide-fonts.ts'
import type { Insets, TextFields, TextStyle } from '../types.ts'

/** A text object, a shape or a table cell in its box. */
export interface TextBox extends TextFields {
  width: number
  height: number
}

/** What the layout asks of a canvas context. */
export type TextContext = Pick<
  CanvasRenderingContext2D,
  'font' | 'measureText' | 'direction' | 'letterSpacing' | 'fontVariantCaps'
>

export const defaultTextSize = 40
const defaultLineHeight = 1.2

export const defaultTextStyle = {
  font: 'auto',
  size: defaultTextSize,
  weight: '400',
  color: '#20253b',
  align: 'left',
  lineHeight: defaultLineHeight,
} as const satisfies TextStyle

const defaultInsets: Readonly<Insets> = { left: 8, right: 8, top: 6, bottom: 6 }

export const textInsets = ({ insets }: TextFields): Insets => ({ ...defaultInsets, ...insets })

/** A style of its own for each stretch of text; a size that no canvas takes would leave the neighbour's font on. */
export type FullTextStyle = TextStyle & { size: number }

export function overlayStyle(base: FullTextStyle, style: TextStyle | undefined): FullTextStyle {
  if (!style) return base
  const merged = { ...base, ...style }
  return merged.size > 0 ? merged : { ...merged, size: base.size }
}

/** Raised and lowered letters, such as the numbers of verses, are smaller than those of their line. */
const shiftedScale = 2 / 3

export function canvasFont({ italic, weight, size, font, baseline }: FullTextStyle): string {
  return `${italic ? 'italic ' : ''}${weight || '400'} ${baseline ? size * shiftedScale : size}px ${objectFont(font)}`
}

/** From the middle of letters down to their feet, as a multiple of their size. */
const feetBelowMiddle = 0.35

/** How far the middle of raised letters lies above that of their line. It is their feet that rise by the shift itself. */
export function raisedMiddle({ size, baseline }: FullTextStyle): number {
  return baseline ? size * (baseline - (1 - shiftedScale) * feetBelowMiddle) : 0
}

export const ownLineHeight = ({ size, lineHeight }: FullTextStyle): number => size * (lineHeight || defaultLineHeight)

export function importedLineHeight(style: FullTextStyle): number {
  return Math.max(1, style.lineHeightPx || ownLineHeight(style))
}
