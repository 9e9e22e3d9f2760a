// Makes the text of an object larger or smaller.
import { scaleFields } from '../slide-geometry.ts'
import type { TextFields, TextStyle } from '../types.ts'
import { defaultTextSize } from './text-style.ts'

/** A new record: several runs may share one style. */
function scaledStyle(style: TextStyle, ratio: number): TextStyle {
  const scaled = { ...style }
  if (scaled.size && scaled.size > 0) scaled.size = Math.round(scaled.size * ratio * 100) / 100
  scaleFields(scaled, ['lineHeightPx', 'letterSpacing'], ratio)
  return scaled
}

/** Changes all sizes and distances of the text in place, but not its insets. */
export function scaleObjectText(element: TextFields, ratio: number): void {
  element.style = scaledStyle({ ...element.style, size: element.style?.size || defaultTextSize }, ratio)
  scaleFields(element, ['pdfBaseline'], ratio)
  for (const paragraph of element.paragraphs ?? []) {
    scaleFields(paragraph, ['spaceBefore', 'spaceAfter', 'marginLeft', 'marginRight', 'indent'], ratio)
    for (const part of [paragraph, ...paragraph.runs]) if (part.style) part.style = scaledStyle(part.style, ratio)
  }
}
