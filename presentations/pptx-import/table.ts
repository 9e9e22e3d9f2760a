// Tables: one object when the program's own tables can hold it, else its cells and lines.
import type { ClickAction, ImportedObject, ShapeLayer, SlideReading } from './reading.ts'

/** `object` is what the frame is called, and where a click on it leads. */
export function readPptxTable(
  _reading: SlideReading,
  _table: Element,
  _frame: Element,
  _layer: ShapeLayer,
  _object: { id: string; name: string; action: ClickAction },
): ImportedObject[] {
  return []
}
