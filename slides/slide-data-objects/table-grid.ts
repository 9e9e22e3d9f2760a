// The grid of a table: where its lines lie, which cells belong together, and the changes of its order.
import type { Box, TableCell, TableData, TableMerge, TableSide } from '../types.ts'

export interface CellPlace {
  row: number
  column: number
}

export const sumOf = (sizes: readonly number[]): number => sizes.reduce((sum, size) => sum + size, 0)

/** The places of all grid lines when the sizes fill the extent. */
export function gridOffsets(sizes: readonly number[], extent: number): number[] {
  const total = sumOf(sizes)
  const offsets = [0]
  let end = 0
  for (const size of sizes) {
    end += size
    offsets.push((end / total) * extent)
  }
  return offsets
}

/** The box of a range between the grid lines of the columns and those of the rows. */
export function boxBetween(range: TableMerge, columns: readonly number[], rows: readonly number[]): Box {
  const x = columns[range.column]!
  const y = rows[range.row]!
  return {
    x,
    y,
    width: columns[range.column + range.columnSpan]! - x,
    height: rows[range.row + range.rowSpan]! - y,
  }
}

/**
 * For each slot the range that it belongs to. All slots of a merge share that merge's own record, so that
 * neighbours can be compared by identity.
 */
export function tableGrid(data: {
  cells: readonly (readonly unknown[])[]
  merges?: readonly TableMerge[]
}): TableMerge[][] {
  const grid: TableMerge[][] = data.cells.map((cells, row) =>
    cells.map((_, column) => ({ row, column, rowSpan: 1, columnSpan: 1 })),
  )
  for (const merge of data.merges ?? []) {
    for (const slots of grid.slice(merge.row, merge.row + merge.rowSpan)) {
      slots.fill(merge, merge.column, merge.column + merge.columnSpan)
    }
  }
  return grid
}

/** The smallest range that holds both cells and cuts through no merge. */
export function tableRange(data: TableData, from: CellPlace, to: CellPlace = from): TableMerge {
  const grid = tableGrid(data)
  let top = Math.min(from.row, to.row)
  let left = Math.min(from.column, to.column)
  let bottom = Math.max(from.row, to.row) + 1
  let right = Math.max(from.column, to.column) + 1
  // Growing over one merge can cut the next.
  let area = 0
  while (area < (bottom - top) * (right - left)) {
    area = (bottom - top) * (right - left)
    for (const owner of grid.slice(top, bottom).flatMap(slots => slots.slice(left, right))) {
      top = Math.min(top, owner.row)
      left = Math.min(left, owner.column)
      bottom = Math.max(bottom, owner.row + owner.rowSpan)
      right = Math.max(right, owner.column + owner.columnSpan)
    }
  }
  return { row: top, column: left, rowSpan: bottom - top, columnSpan: right - left }
}

export const tableRangeBox = (data: TableData, range: TableMerge, width: number, height: number): Box =>
  boxBetween(range, gridOffsets(data.columns, width), gridOffsets(data.rows, height))

/** The cell under a point that is given in fractions of the table's box; points outside get the nearest cell. */
export function tableCellAt(data: TableData, x: number, y: number): CellPlace {
  function slotAt(sizes: readonly number[], position: number): number {
    const starts = gridOffsets(sizes, 1).slice(0, -1)
    return Math.max(
      0,
      starts.findLastIndex(start => start <= position),
    )
  }
  return { row: slotAt(data.rows, y), column: slotAt(data.columns, x) }
}

/** All cells of the range or of the whole table, those under a merge too, so that a split shows the same look. */
export function tableCells(data: TableData, range?: TableMerge): TableCell[] {
  if (!range) return data.cells.flat()
  const { row, column, rowSpan, columnSpan } = range
  return data.cells.slice(row, row + rowSpan).flatMap(slots => slots.slice(column, column + columnSpan))
}

const sameRange = (one: TableMerge, other: TableMerge) =>
  one.row === other.row &&
  one.column === other.column &&
  one.rowSpan === other.rowSpan &&
  one.columnSpan === other.columnSpan

export const tableMergeAt = (data: TableData, range?: TableMerge): TableMerge | undefined =>
  range && data.merges?.find(merge => sameRange(merge, range))

/** Splits the range when it is one merge; else merges it, in place of the merges inside. */
export function toggleTableMerge(data: TableData, range: TableMerge): void {
  const merges = data.merges ?? []
  const existing = tableMergeAt(data, range)
  if (existing) {
    data.merges = merges.filter(merge => merge !== existing)
    return
  }
  const isInside = ({ row, column }: TableMerge) =>
    row >= range.row &&
    row < range.row + range.rowSpan &&
    column >= range.column &&
    column < range.column + range.columnSpan
  data.merges = [...merges.filter(merge => !isInside(merge)), { ...range }]
}

/** What is left of the merges in a grid of another size. */
export function fitTableMerges(
  merges: readonly TableMerge[] | undefined,
  rows: number,
  columns: number,
): TableMerge[] | undefined {
  return merges
    ?.filter(({ row, column }) => row < rows && column < columns)
    .map(merge => ({
      ...merge,
      rowSpan: Math.min(merge.rowSpan, rows - merge.row),
      columnSpan: Math.min(merge.columnSpan, columns - merge.column),
    }))
    .filter(({ rowSpan, columnSpan }) => rowSpan * columnSpan > 1)
}

export function equalizeTableColumns(data: TableData): void {
  const mean = sumOf(data.columns) / data.columns.length
  data.columns = data.columns.map(() => mean)
}

/** Each column of the range gets that share of the table's width; the others keep their proportions in the rest. */
export function setColumnShare(data: TableData, { column, columnSpan }: TableMerge, share: number): void {
  const isChosen = (index: number) => index >= column && index < column + columnSpan
  const total = sumOf(data.columns)
  const others = sumOf(data.columns.filter((_, index) => !isChosen(index)))
  const rest = 1 - share * columnSpan
  data.columns = data.columns.map((size, index) => (isChosen(index) ? share * total : (size / others) * rest * total))
}

/** Exchanges the contents of two cells; the lines belong to their places and stay. */
function swapContents(cells: readonly TableCell[][], one: CellPlace, other: CellPlace): void {
  const { edges: oneEdges, ...oneContent } = cells[one.row]![one.column]!
  const { edges: otherEdges, ...otherContent } = cells[other.row]![other.column]!
  cells[one.row]![one.column] = { ...otherContent, ...(oneEdges && { edges: oneEdges }) }
  cells[other.row]![other.column] = { ...oneContent, ...(otherEdges && { edges: otherEdges }) }
}

/** Two sides of every cell change places. */
function mirrorEdges(cells: readonly TableCell[][], first: TableSide, last: TableSide): void {
  for (const cell of cells.flat()) {
    if (!cell.edges) continue
    const edges = { ...cell.edges }
    delete edges[first]
    delete edges[last]
    if (cell.edges[last]) edges[first] = cell.edges[last]
    if (cell.edges[first]) edges[last] = cell.edges[first]
    cell.edges = edges
  }
}

export function flipSlideTable(data: TableData, axis: 'horizontal' | 'vertical'): void {
  const { cells, columns, rows, merges = [] } = data
  delete data.preset
  // The content of a merge is that of its top left cell, after the flip too.
  if (axis === 'horizontal') {
    for (const merge of merges) {
      swapContents(cells, merge, { row: merge.row, column: merge.column + merge.columnSpan - 1 })
      merge.column = columns.length - merge.column - merge.columnSpan
    }
    columns.reverse()
    for (const slots of cells) slots.reverse()
    mirrorEdges(cells, 'lnL', 'lnR')
  } else {
    for (const merge of merges) {
      swapContents(cells, merge, { row: merge.row + merge.rowSpan - 1, column: merge.column })
      merge.row = rows.length - merge.row - merge.rowSpan
    }
    rows.reverse()
    cells.reverse()
    mirrorEdges(cells, 'lnT', 'lnB')
  }
}
