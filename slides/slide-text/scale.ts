// Makes the text of an object larger or smaller.
import type { TextFields, TextStyle } from '../types.ts'
import { defaultTextSize } from './text-style.ts'

function scaleFields<T extends object>(record: T, fields: readonly (keyof T)[], ratio: number): void {
  for (const field of fields) {
    const value = record[field]
    if (typeof value === 'number') Object.assign(record, { [field]: value * ratio })
  }
}

function scaleStyle(style: TextStyle | undefined, ratio: number): void {
  if (!style) return
  if (style.size && style.size > 0) style.size = Math.round(style.size * ratio * 100) / 100
  scaleFields(style, ['lineHeightPx', 'letterSpacing'], ratio)
}

/** Changes all sizes and distances of the text in place, but not its insets. */
export function scaleObjectText(element: TextFields, ratio: number): void {
  element.style = { ...element.style, size: element.style?.size || defaultTextSize }
  scaleStyle(element.style, ratio)
  scaleFields(element, ['pdfBaseline'], ratio)
  for (const paragraph of element.paragraphs ?? []) {
    scaleFields(paragraph, ['spaceBefore', 'spaceAfter', 'marginLeft', 'marginRight', 'indent'], ratio)
    scaleStyle(paragraph.style, ratio)
    for (const run of paragraph.runs) scaleStyle(run.style, ratio)
  }
}
