// Tells whether the text of objects fits, that of tables included.
import { tableDrawing } from '../slide-data-objects.ts'
import { objectTextOverflow, type TextContext } from '../slide-text.ts'
import type { SlideObject } from '../types.ts'

/**
 * A table overflows as soon as one of its cells does; hidden objects and blank text never do.
 */
export function textOverflows(ctx: TextContext, object: SlideObject): boolean {
  if (object.hidden) return false
  if (object.kind === 'table') return tableDrawing(object).some(cell => textOverflows(ctx, cell))
  return !!object.text?.trim() && !!objectTextOverflow(ctx, object)?.overflow
}

/**
 * Tables are opened here instead of in textOverflows, so that each cell must itself have pptxText
 * to count.
 */
export function importedTextOverflows(ctx: TextContext, objects: readonly SlideObject[]): boolean {
  return objects.some(object => {
    if (object.hidden) return false
    if (object.kind === 'table') return importedTextOverflows(ctx, tableDrawing(object))
    return !!object.pptxText && textOverflows(ctx, object)
  })
}
