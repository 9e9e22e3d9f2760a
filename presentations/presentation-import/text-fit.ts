// Measures the texts of imported pages: other fonts and other line breaks may need more room than the file gives them.

import { fitImportedTableRows, importedTextOverflows } from '../../slides/slide-objects.ts'
import {
  fitImportedTextAbove,
  importedTextCollisions,
  objectTextOverflow,
  type TextContext,
} from '../../slides/slide-text.ts'
import type { ImportedObject, ImportedSlide } from '../pptx-import.ts'

/** An imported page with what only the import needs to know of it. */
export interface MeasuredSlide extends ImportedSlide {
  /** A text may run into what stands below it. */
  textCollisions?: true
}

/** Lets texts get smaller where that makes them fit. */
function shrinkTexts(context: TextContext, elements: readonly ImportedObject[]): void {
  for (const object of elements) {
    if (!object.pptxText || object.pptxClipText || object.pptxAutoFit) continue
    if (!objectTextOverflow(context, object)?.overflow) continue
    if (objectTextOverflow(context, { ...object, pptxAutoFit: true })?.overflow === false) object.pptxAutoFit = true
  }
}

/**
 * Gives the texts of the page the room that there is, and says on the page what to check. Only what still has none
 * shows the original: the converter lacks the same fonts, and lets words run over the edge.
 */
export function fitTexts(context: TextContext, slide: MeasuredSlide): void {
  const { elements, conversionWarnings } = slide
  function flag(warning: string): void {
    slide.needsOriginal = true
    conversionWarnings.push(warning)
  }
  const tables = elements.filter(({ kind }) => kind === 'table')
  const changed = tables.filter(table => fitImportedTableRows(context, table))
  if (changed.length > 0) {
    slide.showsOriginal = true
    flag('此页重新分配了表格行高，原稿画面可供核对。')
  }
  if (importedTextOverflows(context, elements)) {
    flag('此页部分文字超出文本框，请核对原稿。')
    shrinkTexts(context, elements)
    if (importedTextOverflows(context, elements)) slide.showsOriginal = true
  }
  const clearances = importedTextCollisions(context, elements)
  if (clearances.size === 0) return
  slide.textCollisions = true
  flag('此页文字可能与相邻对象重叠，请核对原稿。')
  for (const [object, clearance] of clearances) {
    const smaller = { ...object, pptxAutoFit: true }
    fitImportedTextAbove(context, smaller, clearance)
    Object.assign(object, { style: smaller.style, paragraphs: smaller.paragraphs })
  }
  if (importedTextCollisions(context, elements).size > 0) slide.showsOriginal = true
}
