// East Asian vertical text: one character below the other, columns from right to left.
import { objectFont } from '../../common/slide-fonts.ts'
import type { Insets, TextStyle } from '../types.ts'
import { splitCharacters } from './characters.ts'
import { sum } from './columns.ts'
import { drawLetters } from './letters.ts'
import { shownParagraphs } from './lines.ts'
import { shareBefore } from './place.ts'
import { defaultTextStyle, type TextBox, textInsets } from './text-style.ts'

interface VerticalGlyph {
  glyph: string
  style: TextStyle
  /**
   * Height taken up in the column; drawing steps down by this same value, so layout and picture
   * agree.
   */
  advance: number
}

interface VerticalColumn {
  glyphs: VerticalGlyph[]
  height: number
  width: number
}

export interface VerticalLayout {
  columns: VerticalColumn[]
  inset: Insets
  /** The height between the insets. */
  available: number
}

const defaultSize = 24
const defaultLineHeight = 1.3
const columnWidth = 1.12
/**
 * Floor for the advance as a share of the size: at size 40 and line height 0.5, glyphs step 24
 * units instead of 20.
 */
const minAdvance = 0.6

/**
 * Paragraphs, line feeds and full columns each start a new column. Only height limits the layout:
 * the sum of the column widths is not checked against the box.
 */
export function verticalTextColumns(element: TextBox): VerticalLayout {
  const inset = textInsets(element)
  const available = element.height - inset.top - inset.bottom
  const columns: VerticalColumn[] = []
  const startColumn = () => columns.push({ glyphs: [], height: 0, width: 0 })
  for (const paragraph of shownParagraphs(element)) {
    startColumn()
    for (const run of paragraph.runs) {
      const style = { ...element.style, ...paragraph.style, ...run.style }
      const size = style.size || defaultSize
      const spread = size * (style.lineHeight || defaultLineHeight) + (style.letterSpacing || 0)
      const advance = Math.max(size * minAdvance, spread)
      for (const glyph of splitCharacters((run.text ?? '').replaceAll('\r', ''))) {
        if (glyph === '\n') {
          startColumn()
          continue
        }
        // Never undefined, since each paragraph starts a column before its runs are read.
        const { height, glyphs } = columns.at(-1)!
        // A column takes its first glyph even when that is too tall; otherwise empty columns would
        // pile up. With 100 available and advances of 52, the second glyph (104) moves on.
        if (element.wrap !== false && glyphs.length > 0 && height + advance > available) startColumn()
        const column = columns.at(-1)!
        column.glyphs.push({ glyph, style, advance })
        column.height += advance
        column.width = Math.max(column.width, size * columnWidth)
      }
    }
  }
  // Empty paragraphs and repeated line feeds leave no gap, as their columns are dropped here.
  return { columns: columns.filter(({ glyphs }) => glyphs.length > 0), inset, available }
}

export function drawVerticalText(
  ctx: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D,
  { width, style: objectStyle, verticalAlign }: TextBox,
  { columns, inset, available }: VerticalLayout,
): void {
  // Negative when the columns are wider than the box; centred text then sticks out equally on both
  // sides.
  const free = width - inset.left - inset.right - sum(columns.map(column => column.width))
  let right = width - inset.right - (objectStyle?.align === 'center' ? free / 2 : 0)
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  for (const column of columns) {
    // An overfull column starts at the top inset whatever the alignment.
    let y = inset.top + Math.max(0, available - column.height) * shareBefore(verticalAlign)
    for (const { glyph, style, advance } of column.glyphs) {
      const { italic, weight, size = defaultSize, font, color } = style
      ctx.font = `${italic ? 'italic ' : ''}${weight || '400'} ${size || defaultSize}px ${objectFont(font)}`
      ctx.fillStyle = color || defaultTextStyle.color
      // Both coordinates are the middle of the glyph's cell, matching the alignment set on the
      // context above.
      drawLetters(ctx, glyph, right - column.width / 2, y + advance / 2, style)
      y += advance
    }
    right -= column.width
  }
}
