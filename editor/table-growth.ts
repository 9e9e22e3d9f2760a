// Lets the rows of a table grow with their text, down to the end of its page.
import { slidePageSize } from '../slides/slide-geometry.ts'
import { growTableRows } from '../slides/slide-objects.ts'
import type { Slide, SlideObject } from '../slides/types.ts'

export function growTable(table: SlideObject, slide: Slide | undefined): void {
  const context = document.createElement('canvas').getContext('2d')!
  growTableRows(context, table, slidePageSize(slide).height - table.y)
}
