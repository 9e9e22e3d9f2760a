// How tables look: new cells, the presets, borders and fills.
import { isHexColor } from '../../common/ui-actions.ts'
import type { ImportedGradient } from '../background-types.ts'
import { writeObjectText } from '../slide-text.ts'
import type { SlideTable, TableBorder, TableCell, TableData, TableMerge } from '../types.ts'
import { tableCells } from './table-grid.ts'
import { borderWidthLimit } from './table-record.ts'

export interface TablePreset {
  /** Translated where it is shown. */
  name: string
  /** Fill of the first row; the rows below take `body` and `stripe` in turn. */
  header: string
  /** Text of the first row, where it differs from the others. */
  title?: string
  body: string
  stripe: string
  /**
   * Text of the rows below the first, and of the first too when there is no `title`.
   */
  ink: string
  grid: string
  mode: TableBorder['mode']
}

/**
 * A table stores the key of its preset, so a renamed key is no longer found for tables that hold
 * the old one.
 */
export const tablePresets: Readonly<Record<string, TablePreset>> = {
  plain: {
    name: '简洁网格',
    header: '#ffffff',
    body: '#ffffff',
    stripe: '#ffffff',
    ink: '#20252d',
    grid: '#d9d9d9',
    mode: 'grid',
  },
  blue: {
    name: '浅蓝条纹',
    header: '#e6f4ff',
    body: '#ffffff',
    stripe: '#f2f8ff',
    ink: '#14375f',
    grid: '#bacfe6',
    mode: 'grid',
  },
  navy: {
    name: '深蓝表头',
    header: '#214874',
    title: '#ffffff',
    body: '#ffffff',
    stripe: '#edf3fa',
    ink: '#223247',
    grid: '#c9d6e4',
    mode: 'grid',
  },
  gray: {
    name: '灰白条纹',
    header: '#e9ebef',
    body: '#ffffff',
    stripe: '#f5f6f8',
    ink: '#242933',
    grid: '#d4d8df',
    mode: 'horizontal',
  },
  sand: {
    name: '暖色分隔',
    header: '#f4e5cc',
    body: '#ffffff',
    stripe: '#fbf6ed',
    ink: '#49351c',
    grid: '#d9c8b1',
    mode: 'horizontal',
  },
  minimal: {
    name: '无边框',
    header: '#edf1f6',
    body: '#ffffff',
    stripe: '#ffffff',
    ink: '#252d3a',
    grid: '#d9d9d9',
    mode: 'none',
  },
}

const defaultBorderColor = '#d9d9d9'

/**
 * `Object.hasOwn` keeps a key such as "toString" from finding an inherited member.
 */
const findPreset = (key: string | undefined): TablePreset | undefined =>
  key !== undefined && Object.hasOwn(tablePresets, key) ? tablePresets[key] : undefined

/**
 * Builds new `insets` and `style` objects on each call, so that no two cells share them.
 */
function tableCell(row: number): TableCell {
  return {
    kind: 'text',
    shape: 'rect',
    text: '',
    verticalAlign: 'middle',
    insets: { top: 5, right: 12, bottom: 5, left: 12 },
    fill: row === 0 ? '#e8eff8' : '#ffffff',
    stroke: '#cbd5e1',
    strokeWidth: 1,
    style: { font: 'auto', size: 24, weight: row === 0 ? '700' : '400', color: '#1f2937', align: 'left' },
  }
}

/**
 * Leaves `fill` itself alone; the callers set it right after.
 */
function clearFills(cell: TableCell): void {
  delete cell.fillGradient
  delete cell.fillImage
  delete cell.fillImageInsets
  delete cell.fillOpacity
  delete cell.fillPattern
}

/**
 * Row 1 takes `body`, row 2 `stripe`, row 3 `body` again.
 */
function presetFill({ header, body, stripe }: TablePreset, row: number): string {
  if (row === 0) return header
  return row % 2 === 0 ? stripe : body
}

/**
 * Paragraphs and runs with a style of their own are recoloured too, as the cell's colour alone
 * wouldn't change theirs. Pieces without a style get none.
 */
function presetCell(cell: TableCell, row: number, preset: TablePreset): void {
  const color = row === 0 ? (preset.title ?? preset.ink) : preset.ink
  clearFills(cell)
  cell.fill = presetFill(preset, row)
  cell.style = { ...cell.style, color }
  for (const paragraph of cell.paragraphs ?? []) {
    for (const piece of [paragraph, ...paragraph.runs]) if (piece.style) piece.style = { ...piece.style, color }
  }
}

/**
 * An unknown key changes nothing. A known one replaces the table's border and the fill of every
 * cell, chosen fills included.
 */
export function applyTablePreset(data: TableData, key: string): void {
  const preset = findPreset(key)
  if (!preset) return
  data.preset = key
  data.border = { mode: preset.mode, color: preset.grid, pattern: 'solid', width: 1 }
  for (const [row, cells] of data.cells.entries()) for (const cell of cells) presetCell(cell, row, preset)
}

/** An empty cell that looks like the one of that row, in another row of a table that may have a preset. */
export function cellLike(model: TableCell, modelRow: number, row: number, presetKey?: string): TableCell {
  // Cloned first, so that emptying the text leaves the model as it is.
  const cell = structuredClone(model)
  writeObjectText(cell, '')
  const preset = findPreset(presetKey)
  // A fill that somebody has chosen stays.
  if (!preset || row === modelRow || cell.fill !== presetFill(preset, modelRow)) return cell
  // In a "navy" table, a cell modelled on row 1 changes from #ffffff to #edf3fa when it goes to
  // row 2.
  if (modelRow > 0) cell.fill = presetFill(preset, row)
  else {
    // A header cell may have its own text colour: the white title of "navy" would vanish on a
    // white body row, so the text is recoloured along with the fill.
    presetCell(cell, row, preset)
    // New tables have a bold first row, which a body row must not take over.
    cell.style = { ...cell.style, weight: '400' }
  }
  return cell
}

export function newSlideTable(name: string, rows = 3, columns = 3): SlideTable {
  const tableData: TableData = {
    columns: Array(columns).fill(1),
    rows: Array(rows).fill(1),
    cells: Array.from({ length: rows }, (_, row) => Array.from({ length: columns }, () => tableCell(row))),
  }
  // Replaces the fills and text colours from `tableCell`; the bold weight of the first row
  // remains.
  applyTablePreset(tableData, 'plain')
  // Columns and rows of size 1 are equal shares of this box. Three of each give 645 by 201; from 6
  // columns or 10 rows on, the caps hold.
  return {
    kind: 'table',
    name,
    x: 200,
    y: 150,
    width: Math.min(1180, columns * 215),
    height: Math.min(620, rows * 67),
    tableData,
  }
}

/** The border that the controls show: the table's own, else one like the first line of its cells. */
export function tableBorder(data: TableData): TableBorder {
  // This is the table's own record, not a copy, so a change to it changes the table.
  if (data.border) return data.border
  // Goes row by row and takes each cell's own stroke before its edges.
  const line = data.cells
    .flat()
    .flatMap(cell => [cell, ...Object.values(cell.edges ?? {})])
    .find(({ stroke, strokeWidth = 0 }) => stroke && stroke !== 'none' && strokeWidth > 0)
  if (!line) return { mode: 'none', color: defaultBorderColor, pattern: 'solid', width: 1 }
  // Brings the width into the range that `validTableBorder` accepts: 0.4 rounds to 0 and becomes
  // 1, while 20 becomes 16.
  return {
    mode: 'grid',
    color: isHexColor(line.stroke) ? line.stroke : defaultBorderColor,
    pattern: line.dashed ? 'dashed' : 'solid',
    width: Math.min(borderWidthLimit, Math.max(1, Math.round(line.strokeWidth!))),
  }
}

/** Fills the range, or the whole table. */
export function setTableFill(data: TableData, range: TableMerge | undefined, fill: string | ImportedGradient): void {
  // The preset's key stays; `cellLike` recognises a chosen fill by its difference from the
  // preset's.
  for (const cell of tableCells(data, range)) {
    clearFills(cell)
    if (typeof fill === 'string') cell.fill = fill
    else {
      cell.fill = 'none'
      // Each cell gets its own gradient, so that a later change to one doesn't reach the others.
      cell.fillGradient = structuredClone(fill)
    }
  }
}
