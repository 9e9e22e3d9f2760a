// The outline of shapes, pictures and table cells.
import type { ObjectFields } from '../../slides/types.ts'
import type { SlideReading } from './reading.ts'

export type LineFields = Required<Pick<ObjectFields, 'stroke' | 'strokeWidth' | 'strokeOpacity'>> &
  Pick<ObjectFields, 'borderPattern'>

/** `line` is the object's own, `reference` the one of its style. */
export function readPptxLine(
  _reading: SlideReading,
  _line: Element | undefined,
  _reference: Element | undefined,
): LineFields {
  return { stroke: 'none', strokeWidth: 0, strokeOpacity: 1 }
}
