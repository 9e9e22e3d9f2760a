// Where laid-out lines stand in the box of their object.
import { lineRoom, sum } from './columns.ts'
import type { TextLine } from './line-flow.ts'
import type { TextLayout } from './lines.ts'
import { type TextBox, textInsets } from './text-style.ts'

export interface PlacedLine extends TextLine {
  /** The top left corner, in the object's box. */
  x: number
  y: number
}

/** The box as the text sees it: text turned by a quarter finds its sides exchanged. */
export function rotatedTextFrame<T extends TextBox>(element: T): T {
  const turn = element.pptxTextRotation
  if (turn !== 90 && turn !== -90) return element
  const { left, top, right, bottom } = textInsets(element)
  const insets =
    turn === 90
      ? { left: top, top: right, right: bottom, bottom: left }
      : { left: bottom, top: left, right: top, bottom: right }
  return { ...element, width: element.height, height: element.width, insets }
}

/** The part of the free room that lies before the text. */
export const shareBefore = (align: string | undefined): number =>
  align === 'right' || align === 'bottom' ? 1 : align === 'center' || align === 'middle' ? 0.5 : 0

export function positionedTextLines(
  { height, pptxText, pptxClipText, verticalAlign }: TextBox,
  { columns, columnOffset, inset }: TextLayout,
): PlacedLine[] {
  return columns.flatMap((lines, column) => {
    const free = height - inset.top - inset.bottom - sum(lines.map(lineRoom))
    let y = inset.top + (pptxText && pptxClipText ? Math.max(0, free) : free) * shareBefore(verticalAlign)
    return lines.map(line => {
      const x = columnOffset(column) + inset.left + line.start + (line.limit - line.width) * shareBefore(line.align)
      const placed = { ...line, x, y: y + line.before }
      y += lineRoom(line)
      return placed
    })
  })
}
