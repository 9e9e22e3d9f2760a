// Gives the rows of a table the heights that their text needs.
import { tableDrawing, tableGrid, tableRangeBox } from '../slide-data-objects.ts'
import { isVerticalLayout, measureObjectText, rotatedTextFrame, type TextBox, type TextContext } from '../slide-text.ts'
import type { SlideObject, SlideTable } from '../types.ts'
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

/** The heights of the rows, more where their text needs it. */
function neededRows(ctx: TextContext, { tableData: data, width, height }: SlideTable, least: readonly number[]) {
  const rows = [...least]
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
  return rows
}

/** Where there is less room than the rows need, each gets its share of what is to spare. */
function shareRoom(least: readonly number[], needed: readonly number[], room: number): number[] {
  const share = (room - sum(least)) / (sum(needed) - sum(least))
  return least.map((height, row) => height + (needed[row]! - height) * share)
}

const hasData = (table: SlideObject): table is SlideTable => table.tableData !== undefined

/**
 * Frames may be taller than their rows, and then the rows were stretched evenly; where that leaves text without
 * room, the spare height goes to the rows that need it. Answers whether the rows changed.
 */
export function fitImportedTableRows(ctx: TextContext, table: SlideObject): boolean {
  const { tableRowMinimumScale: scale, height } = table
  delete table.tableRowMinimumScale
  if (!scale || !hasData(table) || !importedTextOverflows(ctx, tableDrawing(table))) return false

  const { tableData: data } = table
  const least = data.rows.map(row => row * scale)
  const needed = neededRows(ctx, table, least)
  if (sum(needed) <= height) data.rows = needed
  else {
    data.rows = shareRoom(least, needed, height)
    for (const cell of data.cells.flat()) if (cell.pptxText) cell.pptxAutoFit = true
  }
  return true
}

/** Rows that are too low for their text grow, and the table with them, up to that height. */
export function growTableRows(ctx: TextContext, table: SlideObject, highest: number): void {
  if (!hasData(table)) return
  const { tableData: data, height } = table
  const rows = data.rows.map(row => (row * height) / sum(data.rows))
  const needed = neededRows(ctx, table, rows)
  const room = Math.max(height, highest)
  if (sum(needed) <= height || room === height) return
  data.rows = sum(needed) <= room ? needed : shareRoom(rows, needed, room)
  table.height = sum(data.rows)
}
