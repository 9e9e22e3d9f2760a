// Tables: one object when the program's own tables can hold it, else its cells and lines.
import type { ImportedObject, ShapeIdentity, ShapeLayer, SlideReading } from './reading.ts'

export function readPptxTable(
  _reading: SlideReading,
  _table: Element,
  _frame: Element,
  _layer: ShapeLayer,
  _identity: ShapeIdentity,
): ImportedObject[] {
  return []
}
