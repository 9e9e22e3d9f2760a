// Gives the rows of an imported table the heights that their text needs.
import { tableDrawing, tableGrid, tableRangeBox } from '../slide-data-objects.ts'
import { measureObjectText, type TextContext } from '../slide-text.ts'
import type { SlideObject } from '../types.ts'
import { importedTextOverflows } from './text-overflow.ts'

const sum = (sizes: readonly number[]) => sizes.reduce((total, size) => total + size, 0)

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
      const { requiredHeight } = measureObjectText(ctx, { ...cell, width: box.width, height: box.height })
      const end = row + range.rowSpan
      const missing = requiredHeight - sum(rows.slice(row, end))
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
