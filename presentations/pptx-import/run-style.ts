// The look of a run of text, laid over the one below it.
import type { TextStyle } from '../../slides/types.ts'
import type { SlideReading } from './reading.ts'

/** For `rPr`, `defRPr` and `endParaRPr`; the text decides between Latin and East Asian fonts. */
export function readRunProperties(
  _reading: SlideReading,
  _properties: Element | undefined,
  base: TextStyle,
  _text: string,
): TextStyle {
  return base
}
