// A table as the plain objects that a painter draws: its cells, then its lines.
import type { SlideObject, TableBorder, TableEdge, TableMerge, TableSide } from '../types.ts'
import { boxBetween, gridOffsets, tableGrid } from './table-grid.ts'
import { validTableData } from './table-record.ts'

type Line = TableEdge & Pick<SlideObject, 'borderPattern'>

/** The table's own border on one side of a cell; it takes the place of the cells' lines. */
function borderLine(border: TableBorder, side: TableSide, isOutside: boolean): Line | undefined {
  const { mode, color, pattern, width } = border
  const isHorizontal = side === 'lnT' || side === 'lnB'
  if (mode !== 'grid' && !(mode === 'outline' && isOutside) && !(mode === 'horizontal' && isHorizontal)) {
    return undefined
  }
  return { stroke: color, strokeWidth: width, borderPattern: pattern }
}

/** Objects in the table's own coordinates; none for data that can't be drawn. */
export function tableDrawing(table: SlideObject): SlideObject[] {
  const data = table.tableData
  if (!validTableData(data)) return []
  const { cells, border } = data
  const columns = gridOffsets(data.columns, table.width)
  const rows = gridOffsets(data.rows, table.height)
  const grid = tableGrid(data)
  const contents: SlideObject[] = []
  // One line for each stretch between two grid points: where two cells have one, the wider counts.
  const lines = new Map<string, SlideObject>()

  function addLine(line: Line, side: TableSide, row: number, column: number): void {
    const isHorizontal = side === 'lnT' || side === 'lnB'
    const cell = boxBetween({ row, column, rowSpan: 1, columnSpan: 1 }, columns, rows)
    const x = side === 'lnR' ? columns[column + 1]! : cell.x
    const y = side === 'lnB' ? rows[row + 1]! : cell.y
    const stretch = `${isHorizontal} ${x} ${y}`
    const held = lines.get(stretch)
    if (held && !((line.strokeWidth ?? 0) > (held.strokeWidth ?? 0))) return
    const length = isHorizontal ? cell.width : cell.height
    const center = isHorizontal ? { x: x + length / 2, y } : { x, y: y + length / 2 }
    lines.set(stretch, {
      ...line,
      kind: 'shape',
      shape: 'line',
      lineHorizontal: true,
      // A line along the y axis is one along the x axis, turned about its middle.
      x: center.x - length / 2,
      y: center.y - 0.5,
      width: length,
      height: 1,
      rotation: isHorizontal ? 0 : 90,
      tablePart: { edge: side },
    })
  }

  for (const [row, slots] of cells.entries()) {
    for (const [column, { edges, ...content }] of slots.entries()) {
      const ownerAt = (down: number, right: number) => grid[row + down]?.[column + right]
      const owner = ownerAt(0, 0)
      if (owner?.row === row && owner.column === column) {
        contents.push({
          ...content,
          // What doesn't fit would stand on the words of the next row.
          ...(!content.pptxText && { pptxClipText: true }),
          ...(border && { stroke: 'none' }),
          ...boxBetween(owner, columns, rows),
        })
      }
      const neighbours: [TableSide, TableMerge | undefined][] = [
        ['lnL', ownerAt(0, -1)],
        ['lnR', ownerAt(0, 1)],
        ['lnT', ownerAt(-1, 0)],
        ['lnB', ownerAt(1, 0)],
      ]
      for (const [side, neighbour] of neighbours) {
        if (neighbour === owner) continue
        const line = border ? borderLine(border, side, !neighbour) : edges?.[side]
        if (line) addLine(line, side, row, column)
      }
    }
  }
  return [...contents, ...lines.values()]
}
