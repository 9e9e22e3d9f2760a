// What the data dialog does to a table: new texts in the cells, and rows and columns more or less.
import { writeObjectText } from '../slide-text.ts'
import type { SlideTable, TableCell } from '../types.ts'
import { fitTableMerges, sumOf } from './table-grid.ts'
import { newTableCell } from './table-style.ts'

/** Added rows and columns are as large as the last one; the table grows or shrinks with them. */
function fitSizes(sizes: readonly number[], count: number): number[] {
  const last = sizes.at(-1)!
  return Array.from({ length: count }, (_, index) => sizes[index] ?? last)
}

function writeCellText(cell: TableCell, text: string): TableCell {
  if (cell.text !== text) writeObjectText(cell, text)
  return cell
}

/** The texts by row and column, at least one. */
export function updateSlideTable(table: SlideTable, values: readonly (readonly string[])[]): void {
  const old = table.tableData
  const rows = fitSizes(old.rows, values.length)
  const columns = fitSizes(old.columns, values[0]?.length ?? 0)
  const cells = values.map((texts, row) =>
    texts.map((text, column) => writeCellText(old.cells[row]?.[column] ?? newTableCell(row, old.preset), text)),
  )
  table.width *= sumOf(columns) / sumOf(old.columns)
  table.height *= sumOf(rows) / sumOf(old.rows)
  const merges = fitTableMerges(old.merges, rows.length, columns.length)
  table.tableData = { ...old, columns, rows, cells, ...(merges && { merges }) }
}
