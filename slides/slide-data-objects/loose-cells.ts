// Tables that older imports left as separate cells and lines on the page, put together into one table again.
import type { SlideObject, SlideTable, TableCell, TablePart } from '../types.ts'
import { boxBetween, gridOffsets, sumOf } from './table-grid.ts'
import { tableColumnLimit, tableRowLimit, validTableData } from './table-record.ts'

/** In page units: what rounding may have moved a cell by. */
const placeTolerance = 0.05

/**
 * A piece whose table and slot are known for certain; `row` and `column` count from zero.
 */
type Part = TablePart & Required<Pick<TablePart, 'id' | 'name' | 'row' | 'column'>>
type Member = { object: SlideObject; part: Part }

/** What a name like "Table · 2, 3" says; the oldest imports wrote nothing else. */
function readPartName(name = ''): Part | undefined {
  // The greedy first group runs to the last " · ", so "A · 1, 2 · 2, 3" is table "A · 1, 2", row
  // 1, column 2 once both numbers are lowered by one. The `s` flag lets the table's name hold line
  // breaks.
  const [, table, row, column] = /^(.*) · (\d+), (\d+)$/s.exec(name) ?? []
  if (table === undefined) return undefined
  return { id: table, name: table, row: Number(row) - 1, column: Number(column) - 1 }
}

/**
 * A stored part wins over the name: when it lacks an id or whole numbers, the object counts as no
 * piece at all, and its name isn't tried.
 */
function tablePart(object: SlideObject): Part | undefined {
  const { tablePart: part, pptxText, shape, name } = object
  if (!part) return pptxText && shape === 'rect' ? readPartName(name) : undefined
  const { id, row, column } = part
  if (id === undefined || !Number.isInteger(row) || !Number.isInteger(column)) return undefined
  return { ...part, id, name: part.name ?? '', row: row!, column: column! }
}

/**
 * Only such a cell can be described by column widths and row heights alone, since `toCell` later
 * drops its rotation and flips.
 */
function isPlainCell({ object, part }: Member): boolean {
  const { x, y, width, height, rotation, flipH, flipV } = object
  return (
    (part.rowSpan ?? 1) === 1 &&
    (part.columnSpan ?? 1) === 1 &&
    !rotation &&
    !flipH &&
    !flipV &&
    [x, y, width, height].every(Number.isFinite) &&
    width > 0 &&
    height > 0
  )
}

interface LooseGrid {
  columns: number[]
  rows: number[]
  /** By row, then by column. */
  cells: SlideObject[]
  origin: SlideObject
}

/** The grid that the cells fill, within the limits of a table. */
function readGrid(members: readonly Member[]): LooseGrid | undefined {
  // Without members `Math.max` gives -Infinity, which the test of the limits below turns away, so
  // an empty list ends here too.
  const rowCount = Math.max(...members.map(({ part }) => part.row)) + 1
  const columnCount = Math.max(...members.map(({ part }) => part.column)) + 1
  if (!(rowCount >= 1 && rowCount <= tableRowLimit && columnCount >= 1 && columnCount <= tableColumnLimit)) {
    return undefined
  }
  const bySlot = new Map<number, SlideObject>()
  for (const member of members) {
    const { row, column } = member.part
    // Slots count along the rows: with 3 columns, row 1, column 2 is slot 5. As `columnCount`
    // comes from the largest column, two places can't share a number.
    const slot = row * columnCount + column
    if (row < 0 || column < 0 || bySlot.has(slot) || !isPlainCell(member)) return undefined
    bySlot.set(slot, member.object)
  }
  // Each slot is distinct and inside the grid by now, so a full count proves that there is no gap.
  if (bySlot.size !== rowCount * columnCount) return undefined
  // The cells may stand in the list in another order than in the grid, and the slices below count
  // on slot order.
  const cells = [...bySlot].sort(([one], [other]) => one - other).map(([, cell]) => cell)
  // The first row gives the widths and the first column the heights; `isRegular` then holds all
  // cells to them.
  const grid = {
    columns: cells.slice(0, columnCount).map(({ width }) => width),
    rows: cells.filter((_, slot) => slot % columnCount === 0).map(({ height }) => height),
    cells,
    origin: cells[0]!,
  }
  return isRegular(grid) ? grid : undefined
}

/**
 * With the sum as the extent, the offsets stay in page units: widths 100 and 50 give 0, 100 and
 * 150. The second cell must then start within 0.05 of `origin.x + 100`.
 */
function isRegular({ columns, rows, cells, origin }: LooseGrid): boolean {
  const columnOffsets = gridOffsets(columns, sumOf(columns))
  const rowOffsets = gridOffsets(rows, sumOf(rows))
  const isNear = (one: number, other: number) => Math.abs(one - other) < placeTolerance
  return cells.every((cell, slot) => {
    const place = { row: Math.floor(slot / columns.length), column: slot % columns.length, rowSpan: 1, columnSpan: 1 }
    const box = boxBetween(place, columnOffsets, rowOffsets)
    return (
      isNear(cell.x, origin.x + box.x) &&
      isNear(cell.y, origin.y + box.y) &&
      isNear(cell.width, box.width) &&
      isNear(cell.height, box.height)
    )
  })
}

/**
 * Place and size now follow from the grid, so they go. The copy is shallow: nested values are
 * still those of the page's object.
 */
function toCell(object: SlideObject): TableCell {
  const { id, name, tablePart: _, x, y, width, height, rotation, flipH, flipV, ...content } = object
  return content as TableCell
}

/**
 * Fails when the line names a slot outside the grid. A second line for the same side replaces the
 * first. `edges` is set anew on the copy from `toCell`, so the page's objects stay unchanged.
 */
function attachLine({ object, part }: Member, cells: readonly TableCell[][]): boolean {
  const cell = cells[part.row]?.[part.column]
  if (!cell || !part.edge) return false
  const { stroke, strokeWidth, strokeOpacity, dashed } = object
  cell.edges = { ...cell.edges, [part.edge]: { stroke, strokeWidth, strokeOpacity, ...(dashed && { dashed }) } }
  return true
}

export interface CollectedTable {
  /** Where the pieces start in the list, and how many they are: the table takes their place. */
  first: number
  length: number
  element: SlideTable
}

/** The table that the selected cell belongs to; nothing when its pieces form no clean grid. */
export function collectSlideTable(items: readonly SlideObject[], selected: SlideObject): CollectedTable | undefined {
  const table = tablePart(selected)
  if (!table) return undefined
  const isMember = (object: SlideObject) => tablePart(object)?.id === table.id
  const first = items.findIndex(isMember)
  const pieces = items.filter(isMember)
  // The table replaces one unbroken run of the list, so pieces at 4, 5 and 7 fail: the third is
  // compared with item 6. A hidden or locked piece also stops the collection.
  if (pieces.some((piece, index) => piece !== items[first + index] || piece.hidden || piece.locked)) return undefined

  const members = pieces.map(object => ({ object, part: tablePart(object)! }))
  const grid = readGrid(members.filter(({ part }) => !part.edge))
  if (!grid) return undefined
  // Lines that only a name ties to the table would stay behind on the page.
  const isNamedLine = ({ shape, name }: SlideObject) => shape === 'line' && readPartName(name)?.id === table.id
  if (!selected.tablePart && items.some(isNamedLine)) return undefined

  const { columns, rows, origin } = grid
  const loose = grid.cells.map(toCell)
  const cells = rows.map((_, row) => loose.slice(row * columns.length, (row + 1) * columns.length))
  const lines = members.filter(({ part }) => part.edge)
  if (!lines.every(line => attachLine(line, cells))) return undefined
  const tableData = { columns, rows, cells }
  // Nothing before this has looked at the kind and text of the cells.
  if (!validTableData(tableData)) return undefined
  return {
    first,
    length: pieces.length,
    element: {
      kind: 'table',
      name: table.name,
      x: origin.x,
      y: origin.y,
      width: sumOf(columns),
      height: sumOf(rows),
      tableData,
    },
  }
}
