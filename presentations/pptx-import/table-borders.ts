// The lines of a table: each is drawn once, though both cells beside it may give it.
import type { Bounds, TableEdge, TableSide } from '../../slides/types.ts'
import { readPptxLine } from './lines.ts'
import type { SlideReading } from './reading.ts'
import type { CellLook, CellSide, CellSpan } from './table-style.ts'
import { childOf } from './xml.ts'

/**
 * One side of one cell, ready to draw. `start` and `end` are page points, already led through the
 * matrix, while `cell` and `side` still name the place in the grid, which `addEdge` in the table
 * reader needs.
 */
export interface BorderLine {
  cell: CellSpan
  side: TableSide
  edge: TableEdge & { strokeWidth: number }
  start: DOMPoint
  end: DOMPoint
}

const sides: readonly (readonly [side: TableSide, styleSide: CellSide])[] = [
  ['lnL', 'left'],
  ['lnR', 'right'],
  ['lnT', 'top'],
  ['lnB', 'bottom'],
]

/**
 * Both ends follow the box and not the cell: upright sides run from top to bottom, level ones from
 * left to right. The right side of one cell and the left side of the next therefore give the same
 * two points, and so the same key in `add`.
 */
function endsOf({ left, top, right, bottom }: Bounds, side: TableSide): [DOMPointInit, DOMPointInit] {
  const x = side === 'lnR' ? right : left
  const y = side === 'lnB' ? bottom : top
  const isUpright = side === 'lnL' || side === 'lnR'
  return [{ x, y }, isUpright ? { x, y: bottom } : { x: right, y }]
}

export interface TableBorders {
  add(cell: CellSpan, box: Bounds, properties: Element | undefined, look: CellLook): void
  lines(): BorderLine[]
}

/** `matrix` leads from the grid to the page. */
export function createTableBorders(reading: SlideReading, matrix: DOMMatrixReadOnly): TableBorders {
  const { scale } = reading.deck
  const lines = new Map<string, BorderLine>()
  /** How much the table is stretched across upright lines and across level ones. */
  const stretches = { upright: Math.hypot(matrix.a, matrix.b) / scale, level: Math.hypot(matrix.c, matrix.d) / scale }

  // A line element in the cell's own properties replaces the style's answer entirely. The bare
  // colour of a built-in style counts when the style gives neither a line nor a reference; width
  // and opacity then still come from `readPptxLine`.
  function readEdge(own: Element | undefined, look: CellLook, styleSide: CellSide) {
    const { line, reference, color } = own ? { line: own } : look.line(styleSide)
    const { stroke, strokeWidth, strokeOpacity, borderPattern } = readPptxLine(reading, line, reference)
    const isColorAlone = !line && !reference && color
    return { stroke: isColorAlone ? color : stroke, strokeWidth, strokeOpacity, dashed: borderPattern !== undefined }
  }

  return {
    add(cell, box, properties, look) {
      for (const [side, styleSide] of sides) {
        const edge = readEdge(childOf(properties, side), look, styleSide)
        // A side without a stroke is not stored, so it cannot push out a line that the neighbour
        // draws there.
        if (edge.stroke === 'none') continue
        // The thickness of an upright line lies along the grid's x axis, so the stretch in that
        // direction widens it; for level lines it is the y axis.
        edge.strokeWidth *= side === 'lnL' || side === 'lnR' ? stretches.upright : stretches.level
        const [start, end] = endsOf(box, side).map(point => matrix.transformPoint(point)) as [DOMPoint, DOMPoint]
        // Three decimals hide tiny rounding differences between the points of two neighbours.
        const key = [start.x, start.y, end.x, end.y].map(length => length.toFixed(3)).join()
        const other = lines.get(key)
        // The wider line wins, and at equal width the one added first stays. The winner brings its
        // own cell and side along.
        if (!other || other.edge.strokeWidth < edge.strokeWidth) lines.set(key, { cell, side, edge, start, end })
      }
    },
    lines: () => [...lines.values()],
  }
}
