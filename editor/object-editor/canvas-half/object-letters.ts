// Where the letters of an object are drawn.

import {
  defaultTextStyle,
  fittedObjectText,
  isVerticalLayout,
  positionedTextLines,
  rotatedTextFrame,
  type VerticalLayout,
} from '../../../slides/slide-text.ts'
import type { Placement, SlideObject } from '../../../slides/types.ts'
import { type DrawnLine, letterContext, writtenLines } from '../../canvas-text/lines.ts'
import type { CanvasTextLook } from '../../types.ts'

/** From the foot of letters up to their middle, as a multiple of their size. */
const middleAboveFoot = 0.35

/** Its sides exchanged about the same middle, as text that is turned by a quarter sees the box. */
function turnedBox({ x, y, width, height, rotation = 0 }: Placement, turn: number): Placement {
  if (!turn) return { x, y, width, height, rotation }
  const [left, top] = [x + (width - height) / 2, y + (height - width) / 2]
  return { x: left, y: top, width: height, height: width, rotation: rotation + turn }
}

/** Columns from right to left are lines from top to bottom in a box that is turned by a quarter. */
function verticalLines(object: SlideObject, { columns, inset, available }: VerticalLayout): DrawnLine[] {
  const { verticalAlign, style, width } = object
  const before = verticalAlign === 'bottom' ? 1 : verticalAlign === 'middle' ? 0.5 : 0
  const free = width - inset.left - inset.right - columns.reduce((sum, column) => sum + column.width, 0)
  let top = inset.right + (style?.align === 'center' ? free / 2 : 0)
  return columns.map(column => {
    const runs = column.glyphs.map(({ glyph, advance, style: { size = advance, color } }) => {
      return { text: glyph, width: advance, canvasFont: '', size, color }
    })
    const x = inset.top + Math.max(0, available - column.height) * before
    top += column.width
    return { runs, x, middle: top - column.width / 2, isRightToLeft: false }
  })
}

export function objectTextLook(object: SlideObject): CanvasTextLook {
  const { element, layout } = fittedObjectText(letterContext(), rotatedTextFrame(object))
  const { size, color, lineHeight } = { ...defaultTextStyle, ...element.style }
  const isVertical = isVerticalLayout(layout)
  const lines = isVertical
    ? verticalLines(element, layout)
    : positionedTextLines(element, layout).map(({ runs, x, y, height, direction, limit }) => {
        const foot = element.pdfBaseline
        const middle = y + (foot === undefined ? height / 2 : foot - (runs[0]?.size ?? size) * middleAboveFoot)
        // Letters from a PDF are made narrower where they wouldn't fit.
        const room = foot !== undefined && limit > 0 ? limit : Infinity
        const drawn = runs.map(run => ({ ...run, width: Math.min(run.advance, room) }))
        return { runs: drawn, x, middle, isRightToLeft: direction === 'rtl' }
      })
  // Vertical text has no column before its first letter.
  const first = { runs: [], x: layout.inset.left, middle: layout.inset.top + size / 2, isRightToLeft: false }
  const text = (object.text ?? '').replaceAll('\r', '')
  return {
    frame: turnedBox(object, isVertical ? 90 : (object.pptxTextRotation ?? 0)),
    lines: writtenLines(text, {
      lines: lines.length ? lines : [first],
      list: element.style?.list,
      lineHeight: size * lineHeight,
    }),
    size,
    color,
  }
}
