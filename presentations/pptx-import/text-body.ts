// The text of shapes and table cells.
import type { TextFields } from '../../slides/types.ts'
import type { Relationships } from './parts.ts'
import type { SlideReading } from './reading.ts'

export interface TextBodyOptions {
  relationships: Relationships
  /** The master's `titleStyle`, `bodyStyle` or `otherStyle`. */
  listStyle?: Element
  layoutPlaceholder?: Element
  masterPlaceholder?: Element
  /** The `tcPr` of a table cell. */
  cell?: Element
  /** Colour and weight of what has none of its own. */
  ink?: string
  weight?: '400' | '700'
  /** No placeholder. */
  isFree?: boolean
  /** A placeholder that its layout doesn't know. */
  isDetached?: boolean
}

export type TextBody = TextFields & Required<Pick<TextFields, 'text' | 'paragraphs' | 'style' | 'insets'>>

export function readTextBody(_reading: SlideReading, _body: Element | undefined, _options: TextBodyOptions): TextBody {
  return { text: '', paragraphs: [], style: {}, insets: { left: 0, right: 0, top: 0, bottom: 0 } }
}
