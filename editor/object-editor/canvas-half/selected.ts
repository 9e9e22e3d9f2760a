// The one object that is selected, and the chosen cells of a table.

import { activeObjects } from '../../../slides/slide-geometry.ts'
import type { SlideObject } from '../../../slides/types.ts'
import type { TableReading } from '../../types.ts'
import { options, selection } from '../given.ts'

/** Nothing when several are. */
export function selectedObject(): SlideObject | undefined {
  const slide = options.getSlide()
  if (!slide || selection.layers.size !== 1) return undefined
  return activeObjects(slide).find(({ id }) => id !== undefined && selection.layers.has(id))
}

export function readTable(): TableReading {
  const object = selectedObject()
  const data = object?.kind === 'table' ? object.tableData : undefined
  return { ...(data && { data }), ...(data && selection.table && { range: selection.table.range }) }
}
