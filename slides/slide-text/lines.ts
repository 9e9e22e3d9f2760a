// Lays the text of an object out into lines. Imported text keeps the habits of the program that it comes from:
// tabs, hanging bullets, spacing, columns.
import type { Insets, Paragraph } from '../types.ts'
import { startsRightToLeft } from './characters.ts'
import { columnFrame, fillColumns } from './columns.ts'
import { addImportedRow } from './imported-row.ts'
import { createLineFlow, type TextLine } from './line-flow.ts'
import { hasVisibleText, listMarker, startsWithBullet, validParagraphs } from './object-runs.ts'
import { joinedText } from './runs.ts'
import {
  canvasFont,
  defaultTextStyle,
  type FullTextStyle,
  importedLineHeight,
  overlayStyle,
  ownLineHeight,
  type TextBox,
  type TextContext,
  textInsets,
} from './text-style.ts'

export interface TextLayout {
  lines: TextLine[]
  inset: Insets
  columns: TextLine[][]
  /** From the left inset. */
  columnOffset(column: number): number
}

/** A list marker's width as a multiple of the text size. */
const markerWidth = 1.35

export function shownParagraphs(element: TextBox): Paragraph[] {
  return validParagraphs(element) ?? (element.text ?? '').split('\n').map(text => ({ runs: [{ text }] }))
}

/** Without the empty paragraphs that would push imported text away from the side it stands at. */
function anchoredParagraphs(element: TextBox): Paragraph[] {
  const paragraphs = shownParagraphs(element)
  if (!element.pptxText || element.verticalAlign === 'middle' || !paragraphs.some(hasVisibleText)) return paragraphs
  return element.verticalAlign === 'bottom'
    ? paragraphs.slice(paragraphs.findIndex(hasVisibleText))
    : paragraphs.slice(0, paragraphs.findLastIndex(hasVisibleText) + 1)
}

/** Sets only what changes: a context takes its time to look up a font. */
function createFontSetter(ctx: TextContext, imported: boolean) {
  let font = ''
  let letterSpacing = ''
  let caps = ''
  return (style: FullTextStyle): string => {
    const newFont = canvasFont(style)
    if (newFont !== font) ctx.font = font = newFont
    if (!imported) return font
    const newSpacing = `${style.letterSpacing || 0}px`
    if (newSpacing !== letterSpacing) ctx.letterSpacing = letterSpacing = newSpacing
    const newCaps = style.caps === 'small' ? 'small-caps' : 'normal'
    if (newCaps !== caps) ctx.fontVariantCaps = caps = newCaps
    return font
  }
}

interface ParagraphPlace {
  /** The object's list marker for this paragraph, or none. */
  marker: string
  style: FullTextStyle
  columnWidth: number
  paragraphIndent: number
}

/** Where the lines of a paragraph start and end, and what they have in common. */
function lineStarter(
  paragraph: Paragraph,
  { marker, style, columnWidth, paragraphIndent }: ParagraphPlace,
  imported: boolean,
) {
  const hang = marker ? style.size * markerWidth : 0
  const { marginLeft = 0, marginRight = 0, indent = 0, spaceBefore = 0 } = imported ? paragraph : {}
  const left = marginLeft + paragraphIndent + hang
  const firstIndent = indent - hang
  const isCentredPlain = imported && style.align === 'center' && !paragraph.bullet && !marker
  const direction = style.direction ?? (!imported && startsRightToLeft(joinedText(paragraph.runs)) ? 'rtl' : undefined)
  return {
    hang,
    firstIndent,
    startLine(isFirst: boolean): TextLine {
      const start = left + (isFirst ? (isCentredPlain ? Math.max(0, firstIndent) : firstIndent) : 0)
      return {
        runs: [],
        // Text that reads from the right has its margins the other way round.
        start: direction === 'rtl' ? marginRight : start,
        limit: columnWidth - start - marginRight,
        width: 0,
        height: 0,
        align: style.align ?? 'left',
        direction,
        before: isFirst ? spaceBefore : 0,
        after: 0,
      }
    },
  }
}

/** The lines of the element's text, measured with the fonts that are there now. */
export function textLines(ctx: TextContext, element: TextBox): TextLayout {
  const imported = !!element.pptxText
  const wraps = element.wrap !== false
  const base = overlayStyle(defaultTextStyle, element.style)
  const inset = textInsets(element)
  const column = columnFrame(element, inset)
  const paragraphIndent = Math.min(Math.max(base.paragraphIndent || 0, 0), column.width / 3)
  const setFont = createFontSetter(ctx, imported)
  const heightOf = imported ? importedLineHeight : ownLineHeight
  let markedParagraphs = 0

  function layOutParagraph(paragraph: Paragraph): TextLine[] {
    const style = overlayStyle(base, paragraph.style)
    const marker = hasVisibleText(paragraph) ? listMarker(base.list, markedParagraphs) : ''
    const place = { marker, style, columnWidth: column.width, paragraphIndent }
    const { hang, firstIndent, startLine } = lineStarter(paragraph, place, imported)
    const flow = createLineFlow(ctx, wraps, startLine)
    if (imported) ctx.direction = style.direction ?? 'ltr'
    if (marker) {
      markedParagraphs += 1
      const markerStyle = { ...style, italic: false, highlight: undefined }
      const look = { style: markerStyle, canvasFont: setFont(markerStyle), lineHeight: importedLineHeight(style) }
      // Its own room lies after the marker, on whichever side that is.
      const width = flow.line().direction === 'rtl' ? Math.min(hang, ctx.measureText(marker).width) : hang
      flow.addMarker(marker, width, look)
      if (width < hang) flow.addMarker(' ', hang - width, look)
    }
    const hangsBullet = firstIndent < 0 && startsWithBullet(paragraph)
    for (const [index, run] of paragraph.runs.entries()) {
      const runStyle = overlayStyle(style, run.style)
      const look = { style: runStyle, canvasFont: setFont(runStyle), lineHeight: heightOf(runStyle) }
      const plain = (run.text ?? '').replaceAll('\r', '')
      const text = imported && runStyle.caps === 'all' ? plain.toUpperCase() : plain
      if (imported && hangsBullet && index === 0) {
        flow.addMarker(text, Math.max(-firstIndent, ctx.measureText(text).width), look)
        continue
      }
      for (const [rowIndex, row] of text.split('\n').entries()) {
        if (rowIndex > 0) flow.breakLine()
        if (imported) addImportedRow(ctx, flow, row, look, paragraph.pptxTabInterval)
        else flow.addText(row, look)
      }
    }
    const { lines } = flow
    for (const line of lines) line.height ||= heightOf(style)
    const last = lines.at(-1)!
    if (imported) last.after = paragraph.spaceAfter ?? 0
    else last.height += paragraph.spaceAfter ?? 0
    return lines
  }

  const lines = anchoredParagraphs(element).flatMap(layOutParagraph)
  if (imported) {
    ctx.letterSpacing = '0px'
    ctx.fontVariantCaps = 'normal'
  }
  return {
    lines,
    inset,
    columns: fillColumns(lines, column.count, element.height - inset.top - inset.bottom),
    columnOffset: column.offset,
  }
}
