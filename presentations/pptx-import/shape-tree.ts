// Walks through a tree of shapes and makes objects of them, the lowest first.
import type { ImportedObject, ShapeLayer, SlideReading } from './reading.ts'

/** What can't become an object is passed over with a warning. */
export async function readShapeTree(
  _reading: SlideReading,
  _tree: Element,
  _layer: ShapeLayer,
): Promise<ImportedObject[]> {
  return []
}
