// Measures the texts of imported pages: other fonts and other line breaks may need more room than the file gives them.

import { slidePageSize } from '../../slides/slide-geometry.ts'
import { fitImportedTableRows, growTableRows, importedTextOverflows } from '../../slides/slide-objects.ts'
import {
  coversWords,
  fitImportedTextAbove,
  importedLineBoxes,
  importedTextCollisions,
  objectTextOverflow,
  shareBefore,
  type TextContext,
} from '../../slides/slide-text.ts'
import type { Bounds } from '../../slides/types.ts'
import type { ImportedObject, ImportedSlide } from '../pptx-import.ts'
import { textsOf } from './page-pictures.ts'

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

/** Whether the text stands on a panel or picture, or in a box that has a colour itself. */
const isGround = ({ fill, x, y, width, height }: ImportedObject, text: ImportedObject): boolean =>
  fill !== 'none' &&
  Math.abs(x + width / 2 - text.x - text.width / 2) <= width / 2 &&
  y <= text.y &&
  y + height >= text.y + text.height

/**
 * The object in a box that holds all of its words; nothing where they can't be read beyond their own box. `elements` are
 * those of the page up to the object.
 */
function withRoom(
  context: TextContext,
  object: ImportedObject,
  elements: readonly ImportedObject[],
  pageHeight: number,
): ImportedObject | undefined {
  if (!importedTextOverflows(context, [object])) return object
  const measure = objectTextOverflow(context, object)
  if (!measure || measure.horizontal || object.rotation || object.pptxClipText) return undefined
  const y = object.y + (object.height - measure.requiredHeight) * shareBefore(object.verticalAlign)
  const whole = { ...object, y, height: measure.requiredHeight }
  const lines = importedLineBoxes(context, whole)
  // Beside the colour behind them, white words may stand on white.
  const grounds = elements.filter(ground => isGround(ground, object))
  const highest = Math.max(0, ...grounds.map(ground => ground.y))
  const lowest = Math.min(pageHeight, ...grounds.map(ground => ground.y + ground.height))
  const isSeen = ({ top, bottom }: Bounds) => top >= highest && bottom <= lowest
  return lines.length > 0 && lines.every(isSeen) ? whole : undefined
}

/** Bent words fill their whole box and are never larger, whatever size their letters are given. */
function fitWordArt(
  context: TextContext,
  object: ImportedObject,
  elements: readonly ImportedObject[],
  pageHeight: number,
): void {
  const insets = { left: 0, right: 0, top: 0, bottom: 0 }
  if (withRoom(context, { ...object, insets, rotation: 0 }, elements, pageHeight)) return
  Object.assign(object, { insets, pptxFitDefaultSize: true })
}

/** Whether words stand in columns: only the original keeps all of their places. */
const hasColumns = (elements: readonly ImportedObject[]) =>
  textsOf(elements).some(({ text }) => text?.match(/.+/g)?.some(line => line.trimEnd().includes('\t')))

/** Whether words leave the page, are too wide, run into others, or leave their box where columns may be lost. */
function hidesWords(context: TextContext, elements: readonly ImportedObject[], pageHeight: number): boolean {
  const objects = elements.map((object, index) => withRoom(context, object, elements.slice(0, index + 1), pageHeight))
  const readable = objects.filter(object => object !== undefined)
  if (readable.length < objects.length || importedTextCollisions(context, readable).size > 0) return true
  const grown = readable.filter((object, index) => object !== elements[index])
  return (grown.length > 0 && hasColumns(elements)) || coversWords(context, grown, readable)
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
  const wordArt = elements.filter(({ isWordArt }) => isWordArt)
  for (const object of wordArt) delete object.isWordArt
  const tables = elements.filter(({ kind }) => kind === 'table')
  const changed = tables.filter(table => fitImportedTableRows(context, table))
  if (changed.length > 0) {
    slide.showsOriginal = true
    flag('此页重新分配了表格行高，原稿画面可供核对。')
  }
  const overflows = importedTextOverflows(context, elements)
  if (overflows) {
    flag('此页部分文字超出文本框，请核对原稿。')
    shrinkTexts(context, elements)
  }
  const clearances = importedTextCollisions(context, elements)
  if (clearances.size > 0) {
    slide.textCollisions = true
    flag('此页文字可能与相邻对象重叠，请核对原稿。')
  }
  for (const [object, clearance] of clearances) {
    const smaller = { ...object, pptxAutoFit: true }
    fitImportedTextAbove(context, smaller, clearance)
    Object.assign(object, { style: smaller.style, paragraphs: smaller.paragraphs })
  }
  if (!overflows && clearances.size === 0) return
  const { height } = slidePageSize(slide)
  if (hidesWords(context, elements, height)) slide.showsOriginal = true
  for (const object of wordArt) fitWordArt(context, object, elements, height)
  // In the programs that tables come from, rows grow with their words, and files may hold the heights from before.
  for (const table of tables) {
    if (importedTextOverflows(context, [table])) growTableRows(context, table, height - table.y)
  }
}
