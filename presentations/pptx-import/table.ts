// Tables: one object when the program's own tables can hold it, else its cells and lines.
import { tableColumnLimit, tableRowLimit, validTableData } from '../../slides/slide-data-objects.ts'
import type { Bounds, TableCell, TableMerge } from '../../slides/types.ts'
import { frameMatrix, placementFromMatrix, readFrame, withReadableText } from './placement.ts'
import { type ImportedObject, type ShapeIdentity, type ShapeLayer, type SlideReading, warn } from './reading.ts'
import { type BorderLine, createTableBorders } from './table-borders.ts'
import { type CellSpan, readTableLook } from './table-style.ts'
import { readTextBody } from './text-body.ts'
import { warnings } from './warnings.ts'
import { childOf, childrenOf, clamp, flagAttribute, numberAttribute } from './xml.ts'

/**
 * Counted as rows times columns of the grid, so merged cells don't lower it. Exactly 2500 still
 * passes.
 */
const cellLimit = 2500
/** Google Slides writes this as the width and height of every table, whatever its columns and rows say. */
const googleSideEmu = 3_000_000

interface Cell {
  span: CellSpan
  object: ImportedObject
}

const sum = (lengths: readonly number[]) => lengths.reduce((total, length) => total + length, 0)

/** Where each row or column begins, and where the last one ends. */
function edgesOf(lengths: readonly number[]): number[] {
  // The result has one entry more than `lengths`: [100, 300] gives [0, 100, 400]. A span can
  // therefore use its end as an index, even at the last row or column.
  const edges = [0]
  for (const length of lengths) edges.push(edges.at(-1)! + length)
  return edges
}

/** Rows without a height share what the others leave of the frame, and get half of an even share at least. */
function readRowHeights(rows: readonly Element[], frameHeight: number): number[] {
  const heights = rows.map(row => numberAttribute(row, 'h'))
  const open = heights.filter(height => height === 0).length
  // Also covers a table without rows, which would otherwise divide by zero below.
  if (open === 0) return heights
  const total = sum(heights)
  const even = frameHeight / rows.length
  // With a frame of 120 and rows of 0, 90 and 30, nothing is left over, so the open row gets half
  // of the even share of 40, which is 20. The others are then pressed by 100 / 120 into 75 and 25,
  // and the sum is 120 again.
  const openHeight = Math.min(even, Math.max(even / 2, (frameHeight - total) / open))
  const stretch = total > 0 ? (frameHeight - open * openHeight) / total : 1
  return heights.map(height => (height === 0 ? openHeight : height * stretch))
}

/**
 * The clamps keep at least the cell itself and stop at the end of the table: a `gridSpan` of 5 in
 * column 1 of 3 ends at 3. Later code indexes the edges and the grid with these ends and relies on
 * that.
 */
function readSpan(cell: Element, row: number, column: number, rows: number, columns: number): CellSpan {
  return {
    row,
    column,
    rowEnd: clamp(row + numberAttribute(cell, 'rowSpan', 1), row + 1, rows),
    columnEnd: clamp(column + numberAttribute(cell, 'gridSpan', 1), column + 1, columns),
  }
}

/** Only its look and words: place and name are the table's. */
function toTableCell({
  id,
  name,
  x,
  y,
  width,
  height,
  rotation,
  flipV,
  tablePart,
  ...cell
}: ImportedObject): TableCell {
  return { ...cell, kind: cell.kind === 'text' ? 'text' : 'shape', text: cell.text ?? '' }
}

/**
 * Writes a line into each stored cell along it. The right side of a cell over rows 0 and 1 is set
 * on both rows, in the last column of the span.
 */
function addEdge(cells: readonly (TableCell | undefined)[][], { cell, side, edge }: BorderLine): void {
  const { row, column, rowEnd, columnEnd } = cell
  const isUpright = side === 'lnL' || side === 'lnR'
  const fixed = { lnL: column, lnR: columnEnd - 1, lnT: row, lnB: rowEnd - 1 }[side]
  const [from, to] = isUpright ? [row, rowEnd] : [column, columnEnd]
  for (let place = from; place < to; place++) {
    const stored = isUpright ? cells[place]?.[fixed] : cells[fixed]?.[place]
    // Spreading makes a new record, so the sides set before by other lines stay.
    if (stored) stored.edges = { ...stored.edges, [side]: edge }
  }
}

/** The records of one table object; cells may be missing, and then it is none. */
function toTableData(cells: readonly Cell[], lines: readonly BorderLine[], columns: number[], rows: number[]): unknown {
  const grid: (TableCell | undefined)[][] = rows.map(() => columns.map(() => undefined))
  const merges: TableMerge[] = []
  // Cells are stored at the first row and column of their span; the rest of a merged area is still
  // open here.
  for (const { span, object } of cells) grid[span.row]![span.column] = toTableCell(object)
  for (const { row, column, rowEnd, columnEnd } of cells.map(({ span }) => span)) {
    const rowSpan = rowEnd - row
    const columnSpan = columnEnd - column
    if (rowSpan * columnSpan === 1) continue
    merges.push({ row, column, rowSpan, columnSpan })
    for (let y = row; y < rowEnd; y++) {
      // The places covered by a merge get empty cells, and `??=` keeps the real one in the corner.
      // A place that no cell covers stays undefined.
      for (let x = column; x < columnEnd; x++) grid[y]![x] ??= { kind: 'shape', shape: 'rect', text: '', fill: 'none' }
    }
  }
  // Lines come after the covered places are filled, because `addEdge` skips places without a cell
  // and would lose the outer edge of a merged area.
  for (const line of lines) addEdge(grid, line)
  return { columns, rows, cells: grid, ...(merges.length > 0 && { merges }) }
}

/**
 * True for a matrix that moves and stretches but neither turns, mirrors nor slants. The tolerance
 * lets through the tiny remainders of sine and cosine.
 */
const isStraight = ({ a, b, c, d }: DOMMatrixReadOnly) =>
  a > 0 && d > 0 && Math.abs(b) < a / 1_000_000 && Math.abs(c) < d / 1_000_000

/**
 * Builds the line as a level box, as long as the line and 1 high, centred on the midpoint of both
 * ends, and then gives it their angle. `edge` is spread after the geometry and brings stroke and
 * width.
 */
function toLineObject(
  { cell, side, edge, start, end }: BorderLine,
  table: { id: string; name: string },
): ImportedObject {
  const length = Math.hypot(end.x - start.x, end.y - start.y)
  const { row, column } = cell
  return {
    id: crypto.randomUUID(),
    name: cellName(table.name, cell),
    kind: 'shape',
    shape: 'line',
    x: (start.x + end.x - length) / 2,
    y: (start.y + end.y - 1) / 2,
    width: length,
    height: 1,
    rotation: (Math.atan2(end.y - start.y, end.x - start.x) * 180) / Math.PI,
    lineHorizontal: true,
    ...edge,
    tablePart: { ...table, row, column, edge: side },
  }
}

const cellName = (table: string, { row, column }: CellSpan) => `${table} · ${row + 1}, ${column + 1}`

/**
 * Reads the grid, fits it to the frame, reads the cells while gathering their borders, and then
 * chooses the form of the result. One table object needs a grid within the limits, a straight
 * matrix and data that validates; otherwise the same cells and lines are returned as loose
 * objects.
 */
export async function readPptxTable(
  reading: SlideReading,
  table: Element,
  frame: Element,
  layer: ShapeLayer,
  { id, name, action }: ShapeIdentity,
): Promise<ImportedObject[]> {
  const rowElements = childrenOf(table, 'tr')
  const widths = childrenOf(childOf(table, 'tblGrid'), 'gridCol').map(column => numberAttribute(column, 'w'))
  const transform = childOf(frame, 'xfrm')
  const place = transform && readFrame(transform)
  const heights = readRowHeights(rowElements, place?.height ?? 0)
  const grid = { width: sum(widths), height: sum(heights) }
  // Both sides must have that exact size. The frame then takes the size of the grid, which makes
  // the stretch below 1.
  if (place?.width === googleSideEmu && place.height === googleSideEmu) Object.assign(place, grid)
  const cellCount = widths.length * heights.length
  // Also guards the divisions by the grid's width and height when the matrix is built.
  const isMeasurable = [place?.width, place?.height, grid.width, grid.height].every(length => (length ?? 0) > 0)
  if (cellCount === 0 || cellCount > cellLimit || !place || !isMeasurable) {
    warn(reading, warnings.table)
    return []
  }
  // The grid always fills its frame.
  const matrix = frameMatrix(layer.matrix, place)
    .translate(-place.width / 2, -place.height / 2)
    .scale(place.width / grid.width, place.height / grid.height)
  const look = readTableLook(reading, table, heights.length, widths.length)
  const borders = createTableBorders(reading, matrix)
  // Loose cells and lines share this id, which shows that they belong to one table.
  const part = { id: crypto.randomUUID(), name }
  // Two flips cancel each other: the table is mirrored when either the layer or the frame is
  // flipped, but not both.
  const isMirrored = layer.isFlipped !== place.flipH
  const columnEdges = edgesOf(widths)
  const rowEdges = edgesOf(heights)

  // The look must be read first, as the text needs its ink and weight and the borders need its
  // lines. Besides returning the cell, this adds its sides to `borders`.
  function readCell(element: Element, span: CellSpan, box: Bounds): Cell {
    const { row, column, rowEnd, columnEnd } = span
    const properties = childOf(element, 'tcPr')
    const cellLook = look.cellLook(span, properties)
    const { ink, weight, fill, fillOpacity } = cellLook
    const { relationships } = layer
    const text = readTextBody(reading, childOf(element, 'txBody'), { relationships, cell: { properties }, ink, weight })
    borders.add(span, box, properties, cellLook)
    // Moves the origin to the middle of the cell, in grid units; the size is passed in the same
    // units, and the matrix holds the stretch.
    const centre = matrix.translate((box.left + box.right) / 2, (box.top + box.bottom) / 2)
    const placement = placementFromMatrix(reading, centre, box.right - box.left, box.bottom - box.top)
    const object: ImportedObject = {
      id: crypto.randomUUID(),
      name: cellName(name, span),
      kind: text.text ? 'text' : 'shape',
      shape: 'rect',
      ...text,
      ...withReadableText(placement, isMirrored),
      fill,
      fillOpacity,
      tablePart: { ...part, row, column, rowSpan: rowEnd - row, columnSpan: columnEnd - column },
    }
    return { span, object }
  }

  const cells: Cell[] = []
  for (const [row, rowElement] of rowElements.entries()) {
    await reading.deck.pause()
    // Cells beyond the grid's columns are cut off. Continued cells of a merge are skipped in the
    // loop and not filtered out before, since they still count for the column index of those after
    // them.
    for (const [column, element] of childrenOf(rowElement, 'tc').slice(0, widths.length).entries()) {
      if (flagAttribute(element, 'hMerge') || flagAttribute(element, 'vMerge')) continue
      const span = readSpan(element, row, column, heights.length, widths.length)
      const box = {
        left: columnEdges[column]!,
        right: columnEdges[span.columnEnd]!,
        top: rowEdges[row]!,
        bottom: rowEdges[span.rowEnd]!,
      }
      // A cell in a column or row of no size gives neither an object nor lines.
      if (box.right > box.left && box.bottom > box.top) cells.push(readCell(element, span, box))
    }
  }

  // Must wait until all cells are read, because a later neighbour may replace a line with a wider
  // one.
  const lines = borders.lines()
  if (heights.length <= tableRowLimit && widths.length <= tableColumnLimit && isStraight(matrix)) {
    const data = toTableData(
      cells,
      lines,
      widths.map(width => width * matrix.a),
      heights.map(height => height * matrix.d),
    )
    if (validTableData(data)) {
      const { x, y } = matrix.transformPoint({ x: 0, y: 0 })
      const size = { width: grid.width * matrix.a, height: grid.height * matrix.d }
      // Below 1 when the frame stretches the rows: a grid 50 high in a frame of 100 gives 0.5. At
      // 1 or more nothing is passed on.
      const share = grid.height / place.height
      const minimum = share < 1 ? { tableRowMinimumScale: share } : {}
      return [{ id, name, kind: 'table', x, y, ...size, tableData: data, ...minimum, ...action }]
    }
  }
  // Lines follow the cells in the list.
  return [...cells.map(({ object }) => object), ...lines.map(line => toLineObject(line, part))]
}
