// What the data dialog does to a table: new texts in the cells, and rows and columns more or less.
import { writeObjectText } from '../slide-text.ts'
import type { SlideTable, TableCell } from '../types.ts'
import { fitTableMerges, sumOf, tableGrid } from './table-grid.ts'
import { cellLike } from './table-style.ts'

/** Added rows and columns are as large as the last one; the table grows or shrinks with them. */
function fitSizes(sizes: readonly number[], count: number): number[] {
  const last = sizes.at(-1)!
  return Array.from({ length: count }, (_, index) => sizes[index] ?? last)
}

function writeCellText(cell: TableCell, text: string): TableCell {
  if (cell.text !== text) writeObjectText(cell, text)
  return cell
}

/** Like the cell above, in a new column like the one beside it; of a merge only the first cell is seen. */
function newCell({ tableData }: SlideTable, row: number, column: number): TableCell {
  const { cells, rows, columns, preset } = tableData
  const nearest = tableGrid(tableData)[Math.min(row, rows.length - 1)]![Math.min(column, columns.length - 1)]!
  return cellLike(cells[nearest.row]![nearest.column]!, nearest.row, row, preset)
}

/** The texts by row and column, at least one. */
export function updateSlideTable(table: SlideTable, values: readonly (readonly string[])[]): void {
  const old = table.tableData
  const rows = fitSizes(old.rows, values.length)
  const columns = fitSizes(old.columns, values[0]?.length ?? 0)
  const cells = values.map((texts, row) =>
    texts.map((text, column) => writeCellText(old.cells[row]?.[column] ?? newCell(table, row, column), text)),
  )
  table.width *= sumOf(columns) / sumOf(old.columns)
  table.height *= sumOf(rows) / sumOf(old.rows)
  const merges = fitTableMerges(old.merges, rows.length, columns.length)
  table.tableData = { ...old, columns, rows, cells, ...(merges && { merges }) }
}
