// The record of a table: its limits and its checks.
import { isHexColor } from '../../common/ui-actions.ts'
import { fieldsOf } from '../../common/unchecked.ts'
import type { TableBorder, TableData, TableMerge } from '../types.ts'

/**
 * Together the two limits allow 240 cells at most.
 */
export const tableRowLimit = 20
export const tableColumnLimit = 12
const sizeLimit = 10_000
export const borderWidthLimit = 16

const isListOf = (value: unknown, length: number): value is unknown[] => Array.isArray(value) && value.length === length

/**
 * Zero, negative and NaN sizes all fail `size > 0`, so a valid list has a positive sum, by which
 * `gridOffsets` can divide.
 */
function validSizes(sizes: unknown, limit: number): sizes is number[] {
  return (
    Array.isArray(sizes) &&
    sizes.length >= 1 &&
    sizes.length <= limit &&
    sizes.every(size => typeof size === 'number' && size > 0 && size <= sizeLimit)
  )
}

function readMerge(value: unknown): TableMerge | undefined {
  const { row, column, rowSpan, columnSpan } = fieldsOf(value)
  const numbers = [row, column, rowSpan, columnSpan]
  return numbers.every(Number.isInteger) ? ({ row, column, rowSpan, columnSpan } as TableMerge) : undefined
}

/** Merges lie inside the grid, span two cells at least, and never meet. */
export function validTableMerges(data: Pick<TableData, 'rows' | 'columns'> & { merges?: unknown }): boolean {
  const { merges = [], rows, columns } = data
  // Merges that cover two slots or more without meeting can't outnumber half the slots: a grid of
  // 3 by 3 has room for 4. Testing this first also keeps the walk below short.
  if (!Array.isArray(merges) || merges.length > (rows.length * columns.length) / 2) return false
  // Shared by all rounds of `every`, so each merge is checked against the slots of those before
  // it.
  const covered = new Set<number>()
  return merges.every((entry: unknown) => {
    const merge = readMerge(entry)
    if (!merge) return false
    const { row, column, rowSpan, columnSpan } = merge
    if (row < 0 || column < 0 || rowSpan < 1 || columnSpan < 1 || rowSpan * columnSpan < 2) return false
    // Has to come before the loops: it bounds them, and a column past the end would get the number
    // of a slot in the next row.
    if (row + rowSpan > rows.length || column + columnSpan > columns.length) return false
    for (let y = row; y < row + rowSpan; y++) {
      for (let x = column; x < column + columnSpan; x++) {
        // With 4 columns, row 2, column 1 is slot 9.
        const slot = y * columns.length + x
        if (covered.has(slot)) return false
        covered.add(slot)
      }
    }
    return true
  })
}

/**
 * The width may be a fraction, but NaN fails both comparisons.
 */
export function validTableBorder(border: unknown): border is TableBorder {
  const { mode, color, pattern, width } = fieldsOf(border)
  return (
    ['grid', 'outline', 'horizontal', 'none'].some(known => known === mode) &&
    isHexColor(color) &&
    ['solid', 'dashed', 'dotted'].some(known => known === pattern) &&
    typeof width === 'number' &&
    width >= 1 &&
    width <= borderWidthLimit
  )
}

/** Says nothing about what the cells are filled with. */
export function validTableData(data: unknown): data is TableData {
  const { columns, rows, cells, merges, border } = fieldsOf(data)
  // The sizes come first because the checks of cells and merges rely on the lengths of these
  // lists.
  if (!validSizes(columns, tableColumnLimit) || !validSizes(rows, tableRowLimit)) return false
  if (!isListOf(cells, rows.length) || !cells.every(row => isListOf(row, columns.length))) return false
  const isCell = (cell: { kind?: unknown; text?: unknown } | null | undefined) =>
    (cell?.kind === 'shape' || cell?.kind === 'text') && typeof cell.text === 'string'
  return (
    (cells as Parameters<typeof isCell>[0][][]).every(row => row.every(isCell)) &&
    validTableMerges({ merges, rows, columns }) &&
    (border === undefined || validTableBorder(border))
  )
}
