// Tables in every preset and border, with merges, fills, lines of their own, mirrored, turned and full.
import {
  applyTablePreset,
  flipSlideTable,
  newSlideTable,
  setTableFill,
  tablePresets,
  toggleTableMerge,
  updateSlideTable,
} from '../../slides/slide-data-objects.ts'
import type { SlideObject, SlideTable, TableBorder } from '../../slides/types.ts'
import { objectTile, type Sheet } from './sheet.ts'

const texts = [
  ['时间', '内容', '负责人', '地点'],
  ['09:00', '祷告会', '陈弟兄', '二楼小礼拜堂'],
  ['10:00', '主日崇拜', '王牧师', '大堂'],
  ['11:45', '爱宴与团契', '李姊妹', '副堂'],
]

/**
 * The change runs after the texts and the preset are in place, so what it sets is the last word
 * over the preset's look.
 */
function createTable(preset: string, change?: (table: SlideTable) => void): SlideTable {
  const table = newSlideTable('', 4, 4)
  updateSlideTable(table, texts)
  applyTablePreset(table.tableData, preset)
  change?.(table)
  return table
}

const tile = (label: string, table: SlideObject) => {
  const width = Math.min(680, table.width)
  // The box replaces the table's own place and size. A table 400 high is drawn 320 high, but only
  // 240 when it is turned, while the canvas stays 360 high either way, which leaves room for the
  // tilted corners.
  const box = { x: 20, y: 20, width, height: table.height * (table.rotation ? 0.6 : 0.8) }
  return objectTile(
    label,
    { ...table, ...box },
    { width: width + 40, height: 0.8 * table.height + 40, ground: '#ece7de' },
  )
}

/**
 * The two areas must not overlap: the first two cells of the top row, then the two-by-two block in
 * rows 1 and 2, columns 2 and 3.
 */
function merged({ tableData }: SlideTable): void {
  toggleTableMerge(tableData, { row: 0, column: 0, rowSpan: 1, columnSpan: 2 })
  toggleTableMerge(tableData, { row: 1, column: 2, rowSpan: 2, columnSpan: 2 })
}

export const tableSheet: Sheet = () => {
  const presets = Object.keys(tablePresets).map((preset): [string, SlideTable] => [preset, createTable(preset)])
  const modes: TableBorder['mode'][] = ['grid', 'outline', 'horizontal', 'none']
  const patterns: [TableBorder['pattern'], number][] = [
    ['solid', 1],
    ['dashed', 3],
    ['dotted', 5],
  ]
  // Four modes times three patterns give twelve tiles, each with a table of its own, since the
  // callback changes it in place.
  const borders = modes.flatMap(mode =>
    patterns.map(([pattern, width]): [string, SlideTable] => [
      `${mode}, ${pattern}`,
      createTable('plain', table => {
        merged(table)
        table.tableData.border = { mode, pattern, width, color: '#8a3b2b' }
      }),
    ]),
  )
  const gradient = {
    angle: 45,
    stops: [
      { offset: 0, color: '#ffe8b0ff' },
      { offset: 1, color: '#f0a35eff' },
    ],
  }
  const others: [string, SlideTable][] = [
    ['merged', createTable('navy', merged)],
    [
      'mirrored',
      createTable('navy', table => {
        // Merged before the flip, so that the tile shows how merged cells are carried over to the
        // other side.
        merged(table)
        flipSlideTable(table.tableData, 'horizontal')
      }),
    ],
    [
      'upside down',
      createTable('navy', table => {
        merged(table)
        flipSlideTable(table.tableData, 'vertical')
      }),
    ],
    ['turned', createTable('navy', table => Object.assign(table, { rotation: 8 }))],
    [
      'filled',
      createTable('blue', ({ tableData }) => {
        // The gradient covers the four middle cells as one area; the last row is then set to no
        // fill across all four columns.
        setTableFill(tableData, { row: 1, column: 1, rowSpan: 2, columnSpan: 2 }, gradient)
        setTableFill(tableData, { row: 3, column: 0, rowSpan: 1, columnSpan: 4 }, 'none')
      }),
    ],
    [
      'lines of the cells',
      createTable('plain', ({ tableData }) => {
        // Without the table's own border, the lines set on each cell below are what this tile
        // shows.
        delete tableData.border
        for (const [row, cells] of tableData.cells.entries()) {
          for (const cell of cells) {
            cell.stroke = 'none'
            cell.edges = {
              lnB: { stroke: '#214874', strokeWidth: row ? 1 : 4 },
              lnR: { stroke: '#999999', strokeWidth: 1, strokeOpacity: 0.6, dashed: true },
            }
          }
        }
      }),
    ],
    ['full', newSlideTable('', 20, 12)],
  ]
  // The tiles are drawn concurrently but keep this order, whichever finishes first.
  return Promise.all([...presets, ...borders, ...others].map(([label, table]) => tile(label, table)))
}
