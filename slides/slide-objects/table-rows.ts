// Gives the rows of an imported table the heights that their text needs.
import { tableDrawing, tableGrid, tableRangeBox } from '../slide-data-objects.ts'
import { isVerticalLayout, measureObjectText, rotatedTextFrame, type TextBox, type TextContext } from '../slide-text.ts'
import type { SlideObject } from '../types.ts'
import { importedTextOverflows } from './text-overflow.ts'

const sum = (sizes: readonly number[]) => sizes.reduce((total, size) => total + size, 0)

/** How high a cell must be for its text; turned by a quarter, the lines run along its height. */
function neededHeight(ctx: TextContext, cell: TextBox): number {
  const frame = rotatedTextFrame(cell)
  const { layout, requiredHeight } = measureObjectText(ctx, frame)
  if (frame === cell || isVerticalLayout(layout)) return requiredHeight
  const { lines, inset } = layout
  return inset.left + Math.max(...lines.map(({ start, width }) => start + width)) + inset.right
}

/**
 * Frames may be taller than their rows, and then the rows were stretched evenly; where that leaves text without
 * room, the spare height goes to the rows that need it. Answers whether the rows changed.
 */
export function fitImportedTableRows(ctx: TextContext, table: SlideObject): boolean {
  const { tableRowMinimumScale: scale, tableData: data, width, height } = table
  delete table.tableRowMinimumScale
  if (!scale || !data || !importedTextOverflows(ctx, tableDrawing(table))) return false

  const minimums = data.rows.map(row => row * scale)
  const rows = [...minimums]
  const grid = tableGrid(data)
  for (const [row, cells] of data.cells.entries()) {
    for (const [column, cell] of cells.entries()) {
      const range = grid[row]![column]!
      if (range.row !== row || range.column !== column || !cell.text.trim()) continue
      const box = tableRangeBox(data, range, width, height)
      const needed = neededHeight(ctx, { ...cell, width: box.width, height: box.height })
      const end = row + range.rowSpan
      const missing = needed - sum(rows.slice(row, end))
      if (missing > 0) for (let spanned = row; spanned < end; spanned++) rows[spanned]! += missing / range.rowSpan
    }
  }

  const least = sum(minimums)
  const asked = sum(rows)
  if (asked <= height) data.rows = rows
  else {
    data.rows = minimums.map((minimum, row) => minimum + ((rows[row]! - minimum) * (height - least)) / (asked - least))
    for (const cell of data.cells.flat()) if (cell.pptxText) cell.pptxAutoFit = true
  }
  return true
}
