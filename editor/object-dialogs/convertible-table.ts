// Tables that an older import left as separate cells.

import { collectSlideTable } from '../../slides/slide-data-objects.ts'
import type { Slide, SlideObject } from '../../slides/types.ts'

/** The table that the object is a cell of, and the list that holds its cells. */
export function convertibleTable(slide: Slide | undefined, object: SlideObject) {
  const items = slide?.elements?.includes(object) ? slide.elements : slide?.overlays
  const table = items?.includes(object) ? collectSlideTable(items, object) : undefined
  return items && table && { ...table, items }
}
