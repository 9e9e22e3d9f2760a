// Tells whether the text of an object fits its box.
import { lineRoom, overflowTolerance, sum } from './columns.ts'
import type { TextLine } from './line-flow.ts'
import { type TextLayout, textLines } from './lines.ts'
import type { TextBox, TextContext } from './text-style.ts'
import { type VerticalLayout, verticalTextColumns } from './vertical.ts'

export interface TextMeasure {
  layout: TextLayout | VerticalLayout
  overflow: boolean
  /** The text is too wide. */
  horizontal: boolean
  /**
   * Includes the top and bottom insets, so it can be held directly against the element's height.
   */
  requiredHeight: number
  /** An ornament in a small anchor box keeps its size. */
  allowOverhang: boolean
}

/**
 * Only a vertical layout has `available`. A field of that name in TextLayout would make this test
 * take every layout for a vertical one.
 */
export const isVerticalLayout = (layout: TextLayout | VerticalLayout): layout is VerticalLayout => 'available' in layout

function measureVertical(element: TextBox): TextMeasure {
  const layout = verticalTextColumns(element)
  const { columns, inset } = layout
  // Columns stand side by side, so the tallest sets the height while the widths add up. The 0
  // keeps Math.max from giving -Infinity when there are no columns.
  const requiredHeight = Math.max(0, ...columns.map(({ height }) => height)) + inset.top + inset.bottom
  const requiredWidth = sum(columns.map(({ width }) => width)) + inset.left + inset.right
  const horizontal = requiredWidth > element.width + overflowTolerance
  const overflow = horizontal || requiredHeight > element.height + overflowTolerance
  return { layout, overflow, horizontal, requiredHeight, allowOverhang: false }
}

/** Imported text may end in lines that nobody sees; words are no smaller for them. */
const withoutBlankEnd = (lines: readonly TextLine[]): readonly TextLine[] =>
  lines.slice(0, lines.findLastIndex(({ runs }) => runs.some(run => run.text.trim())) + 1)

export function measureObjectText(ctx: TextContext, element: TextBox): TextMeasure {
  if (element.pptxVertical) return measureVertical(element)
  const layout = textLines(ctx, element)
  const { lines, columns, inset } = layout
  const counted = element.pptxText ? columns.map(withoutBlankEnd) : columns
  // The fullest column decides: columns of 120 and 80 with insets of 10 above and below need 140.
  const requiredHeight = Math.max(...counted.map(column => sum(column.map(lineRoom)))) + inset.top + inset.bottom
  // A line's limit already leaves out its start and right margin, so its bare width is compared.
  const horizontal = lines.some(({ width, limit }) => width > limit + overflowTolerance)
  // One punctuation mark alone on one line, such as “, may stick out; two marks may not. This
  // silences `overflow`, while `horizontal` still tells that the line is too wide.
  const allowOverhang =
    !!element.pptxText && !element.pptxClipText && lines.length === 1 && /^\p{P}$/u.test((element.text ?? '').trim())
  const overflow = !allowOverhang && (horizontal || requiredHeight > element.height + overflowTolerance)
  return { layout, overflow, horizontal, requiredHeight, allowOverhang }
}
