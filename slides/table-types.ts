// The record of a table on a page.
import type { ObjectFields, SlideObject } from './types.ts'

/** Left, right, top and bottom line of a cell. */
export type TableSide = 'lnL' | 'lnR' | 'lnT' | 'lnB'

export interface TableEdge {
  stroke?: string
  strokeWidth?: number
  strokeOpacity?: number
  dashed?: boolean
}

/** A text or shape object without place or identity. */
export interface TableCell extends Omit<ObjectFields, 'id' | 'name' | 'x' | 'y' | 'width' | 'height'> {
  kind: 'text' | 'shape'
  text: string
  shape?: string
  edges?: Partial<Record<TableSide, TableEdge>>
}

/** Also the shape of a range of cells. */
export interface TableMerge {
  row: number
  column: number
  rowSpan: number
  columnSpan: number
}

export interface TableBorder {
  mode: 'grid' | 'outline' | 'horizontal' | 'none'
  color: string
  pattern: 'solid' | 'dashed' | 'dotted'
  width: number
}

export interface TableData {
  /** Relative sizes: only their proportions count in drawing. */
  columns: number[]
  rows: number[]
  cells: TableCell[][]
  merges?: TableMerge[]
  border?: TableBorder
  preset?: string
}

export interface SlideTable extends SlideObject {
  tableData: TableData
}
