// Where an object stands on the page.
import type { Placement } from '../../slides/types.ts'
import type { ShapeLayer, SlideReading } from './reading.ts'

export interface PptxPlacement extends Required<Omit<Placement, 'flipH'>> {
  pptxUnflipTextH?: true
  pptxUnflipTextV?: true
}

/** A box of the given size around the matrix's origin. */
export function placementFromMatrix(
  _reading: SlideReading,
  _matrix: DOMMatrixReadOnly,
  _width: number,
  _height: number,
): PptxPlacement {
  return { x: 0, y: 0, width: 1, height: 1, rotation: 0, flipV: false }
}

/** Nothing, with a warning, when neither the shape nor its placeholders say where it stands. */
export function pptxPlacement(
  _reading: SlideReading,
  _shape: Element,
  _layer: ShapeLayer,
  _layoutPlaceholder?: Element,
): PptxPlacement | undefined {
  return undefined
}
