// Tells whether the text of an imported page fits, tables included.
import { tableDrawing } from '../slide-data-objects.ts'
import { objectTextOverflow, type TextContext } from '../slide-text.ts'
import type { SlideObject } from '../types.ts'

export function importedTextOverflows(ctx: TextContext, objects: readonly SlideObject[]): boolean {
  return objects.some(object => {
    if (object.hidden) return false
    if (object.kind === 'table') return importedTextOverflows(ctx, tableDrawing(object))
    return !!object.pptxText && !!object.text?.trim() && !!objectTextOverflow(ctx, object)?.overflow
  })
}
