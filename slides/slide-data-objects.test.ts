import { expect, test } from 'vitest'
import { createDrawingContext } from '../testing/drawing-context.ts'
import {
  applyTablePreset,
  collectSlideTable,
  drawSlideChart,
  flipSlideTable,
  newSlideChart,
  newSlideTable,
  setTableFill,
  tableBorder,
  tableCellAt,
  tableDrawing,
  tableMergeAt,
  tableRange,
  toggleTableMerge,
  updateSlideTable,
} from './slide-data-objects.ts'
import type { SlideObject, SlideTable, TableBorder, TableCell, TableData, TableMerge } from './types.ts'

const merge = (row: number, column: number, rowSpan: number, columnSpan: number): TableMerge => ({
  row,
  column,
  rowSpan,
  columnSpan,
})

/** A table whose cells are numbered by letters, row by row. */
function letterTable(rows: number, columns: number, merges?: TableMerge[]): SlideTable {
  const table = newSlideTable('表格', rows, columns)
  for (const [index, cell] of table.tableData.cells.flat().entries()) cell.text = String.fromCharCode(97 + index)
  if (merges) table.tableData.merges = merges
  return table
}

const letters = ({ tableData }: SlideTable) =>
  tableData.cells.map(row => row.map(({ text }) => text).join('')).join(' ')
const linesOf = (table: SlideTable) => tableDrawing(table).filter(({ shape }) => shape === 'line')
const contentsOf = (table: SlideTable) => tableDrawing(table).filter(({ shape }) => shape !== 'line')

test('a new table has the plain look and a size for its cells', () => {
  const small = newSlideTable('表格')
  expect(small).toMatchObject({ kind: 'table', name: '表格', x: 200, y: 150, width: 645, height: 201 })
  expect(small.tableData.border).toEqual({ mode: 'grid', color: '#d9d9d9', pattern: 'solid', width: 1 })
  expect(small.tableData.cells.flat().map(({ fill, style }) => [fill, style?.color, style?.weight])).toEqual([
    ...Array(3).fill(['#ffffff', '#20252d', '700']),
    ...Array(6).fill(['#ffffff', '#20252d', '400']),
  ])
  expect(newSlideTable('表格', 20, 12)).toMatchObject({ width: 1180, height: 620 })
})

test('a border draws its lines around cells and merges', () => {
  const whole = [merge(0, 0, 2, 2)]
  const cases: [TableBorder['mode'], TableMerge[], number][] = [
    ['grid', [], 12],
    ['grid', whole, 8],
    ['outline', [], 8],
    ['horizontal', [], 6],
    ['horizontal', whole, 4],
    ['none', [], 0],
  ]
  for (const [mode, merges, count] of cases) {
    const table = letterTable(2, 2, merges)
    table.tableData.border = { mode, color: '#123456', pattern: 'dotted', width: 3 }
    const lines = linesOf(table)
    expect(lines, `${mode}, ${merges.length} merges`).toHaveLength(count)
    for (const line of lines) expect(line).toMatchObject({ stroke: '#123456', strokeWidth: 3, borderPattern: 'dotted' })
  }
})

test('cells fill the object by their proportions, and lines lie between them', () => {
  const table = letterTable(2, 3, [merge(0, 1, 2, 2)])
  Object.assign(table, { width: 400, height: 100 })
  Object.assign(table.tableData, { columns: [1, 1, 2], rows: [1, 3] })
  const boxes = contentsOf(table).map(({ text, x, y, width, height, stroke }) => [text, x, y, width, height, stroke])
  expect(boxes).toEqual([
    ['a', 0, 0, 100, 25, 'none'],
    ['b', 100, 0, 300, 100, 'none'],
    ['d', 0, 25, 100, 75, 'none'],
  ])
  // The left line of the second row: turned about the middle of its stretch.
  expect(linesOf(table)).toContainEqual(
    expect.objectContaining({ x: -37.5, y: 62, width: 75, height: 1, rotation: 90, tablePart: { edge: 'lnL' } }),
  )
})

test('without a border the wider line of two neighbours is drawn, in the place of the first', () => {
  const table = letterTable(1, 2)
  const { tableData } = table
  const [left, right] = tableData.cells[0] as [TableCell, TableCell]
  delete tableData.border
  left.edges = { lnR: { stroke: '#111111', strokeWidth: 2 }, lnB: { stroke: '#333333', strokeWidth: 1 } }
  right.edges = { lnL: { stroke: '#222222', strokeWidth: 2 } }
  expect(linesOf(table).map(({ stroke }) => stroke)).toEqual(['#111111', '#333333'])
  right.edges = { lnL: { stroke: '#222222', strokeWidth: 2.5 } }
  expect(linesOf(table).map(({ stroke }) => stroke)).toEqual(['#222222', '#333333'])
})

test('broken data draw nothing', () => {
  const table = letterTable(2, 2)
  const { border, cells } = table.tableData
  const picture = { ...cells[0]![0]!, kind: 'image' }
  const damages = [
    { columns: [1, 0] },
    { rows: [1, 10_001] },
    { cells: [cells[0], cells[1]!.slice(1)] },
    { cells: [cells[0], [picture, picture]] },
    { merges: [merge(0, 0, 1, 1)] },
    { merges: [merge(0, 0, 2, 1), merge(1, 0, 1, 2)] },
    { border: { ...border, width: 0.5 } },
    newSlideTable('', 21, 1).tableData,
    newSlideTable('', 1, 13).tableData,
  ]
  for (const fields of damages) {
    const tableData = { ...table.tableData, ...fields } as TableData
    expect(tableDrawing({ ...table, tableData }), JSON.stringify(fields).slice(0, 80)).toEqual([])
  }
  expect(tableDrawing({ kind: 'table', x: 0, y: 0, width: 1, height: 1 })).toEqual([])
})

test('a range never cuts through a merge, and merging replaces those inside', () => {
  const { tableData } = letterTable(3, 4, [merge(0, 1, 2, 2), merge(1, 3, 2, 1)])
  expect(tableRange(tableData, { row: 0, column: 1 }, { row: 0, column: 0 })).toEqual(merge(0, 0, 2, 3))
  // Here the first merge widens the range so far that it meets the second.
  const wide = tableRange(tableData, { row: 0, column: 2 }, { row: 0, column: 3 })
  expect(wide).toEqual(merge(0, 1, 3, 3))

  toggleTableMerge(tableData, wide)
  expect(tableData.merges).toEqual([wide])
  expect(tableMergeAt(tableData, { ...wide })).toEqual(wide)
  toggleTableMerge(tableData, { ...wide })
  expect(tableData.merges).toEqual([])
})

test('a point finds its cell, also at and beyond the edges', () => {
  const { tableData } = letterTable(2, 2)
  tableData.columns = [1, 3]
  const cases: [number, number, number, number][] = [
    [0, 0, 0, 0],
    [0.24, 0.5, 1, 0],
    [0.25, 0.49, 0, 1],
    [1, 1, 1, 1],
    [-0.1, 1.2, 1, 0],
  ]
  for (const [x, y, row, column] of cases) expect(tableCellAt(tableData, x, y), `${x} ${y}`).toEqual({ row, column })
})

test('a flip keeps the content of a merge and the lines around it', () => {
  const table = letterTable(2, 3, [merge(0, 0, 1, 2)])
  const { tableData } = table
  delete tableData.border
  const [first, second] = tableData.cells[0] as [TableCell, TableCell]
  first.edges = { lnL: { stroke: '#aaaaaa', strokeWidth: 1 }, lnT: { stroke: '#bbbbbb', strokeWidth: 1 } }
  second.edges = { lnR: { stroke: '#cccccc', strokeWidth: 1 } }

  flipSlideTable(tableData, 'horizontal')
  expect(tableData.merges).toEqual([merge(0, 1, 1, 2)])
  expect(tableData.preset).toBeUndefined()
  expect(letters(table)).toBe('cab fed')
  const width = table.width / 3
  const places = () => linesOf(table).map(({ stroke, x, width: length }) => [stroke, x + length / 2])
  expect(places()).toEqual([
    ['#cccccc', width],
    ['#aaaaaa', 3 * width],
    ['#bbbbbb', 2.5 * width],
  ])

  flipSlideTable(tableData, 'vertical')
  expect(letters(table)).toBe('fed cab')
  expect(tableData.merges).toEqual([merge(1, 1, 1, 2)])
  expect(linesOf(table).find(({ stroke }) => stroke === '#bbbbbb')).toMatchObject({ y: table.height - 0.5 })
})

test('a preset colours cells and formatted text, and unknown ones change nothing', () => {
  const { tableData } = letterTable(4, 1)
  const [header, row] = tableData.cells.flat() as [TableCell, TableCell]
  header.paragraphs = [{ runs: [{ text: 'a', style: { size: 40, color: '#ff0000' } }] }]
  row.fillGradient = { angle: 0, stops: [] }
  row.fillOpacity = 0.5
  const before = structuredClone(tableData)
  applyTablePreset(tableData, 'constructor')
  expect(tableData).toEqual(before)

  applyTablePreset(tableData, 'navy')
  expect(tableData.cells.flat().map(({ fill }) => fill)).toEqual(['#214874', '#ffffff', '#edf3fa', '#ffffff'])
  expect(header.paragraphs).toEqual([{ runs: [{ text: 'a', style: { size: 40, color: '#ffffff' } }] }])
  expect(row).not.toHaveProperty('fillGradient')
  expect(row).not.toHaveProperty('fillOpacity')
})

test('the border of an imported table is read from its lines', () => {
  const { tableData } = letterTable(1, 2)
  const [first, second] = tableData.cells[0] as [TableCell, TableCell]
  delete tableData.border
  first.stroke = second.stroke = 'none'
  expect(tableBorder(tableData)).toEqual({ mode: 'none', color: '#d9d9d9', pattern: 'solid', width: 1 })
  second.edges = { lnB: { stroke: '#11223344', strokeWidth: 20.4, dashed: true } }
  expect(tableBorder(tableData)).toEqual({ mode: 'grid', color: '#d9d9d9', pattern: 'dashed', width: 16 })
})

test('a fill reaches the cells under a merge', () => {
  const { tableData } = letterTable(2, 2, [merge(0, 0, 2, 1)])
  const gradient = { angle: 90, stops: [{ offset: 0, color: '#000000ff' }] }
  setTableFill(tableData, merge(0, 0, 2, 1), gradient)
  gradient.angle = 0
  expect(tableData.cells.map(([cell]) => [cell!.fill, cell!.fillGradient?.angle])).toEqual([
    ['none', 90],
    ['none', 90],
  ])
  tableData.cells[0]![0]!.fillPattern = { preset: 'pct50', foreground: '#000000', background: '#ffffff' }
  setTableFill(tableData, undefined, '#abcdef')
  const isPlain = (cell: TableCell) => cell.fill === '#abcdef' && !cell.fillGradient && !cell.fillPattern
  expect(tableData.cells.flat().every(isPlain)).toBe(true)
})

test('new data keep the look of the text, and the table grows and shrinks with its cells', () => {
  const table = letterTable(3, 3, [merge(0, 0, 3, 1), merge(1, 1, 2, 1)])
  applyTablePreset(table.tableData, 'blue')
  const [cell] = table.tableData.cells[0]!
  Object.assign(cell!, { text: '主日', paragraphs: [{ runs: [{ text: '主日', style: { weight: '700' } }] }] })
  updateSlideTable(table, [
    ['主日崇拜', 'b', 'c', '新'],
    ['d', 'e', 'f', ''],
  ])
  expect(table).toMatchObject({ width: 860, height: 134 })
  expect(table.tableData).toMatchObject({ columns: [1, 1, 1, 1], rows: [1, 1], merges: [merge(0, 0, 2, 1)] })
  const runs = table.tableData.cells[0]![0]!.paragraphs![0]!.runs
  expect(runs.map(({ text, style }) => [text, style?.weight])).toEqual([['主日崇拜', '700']])
  expect(table.tableData.cells.map(row => row[3]!.fill)).toEqual(['#e6f4ff', '#ffffff'])
})

test('new rows and columns look like the cells beside them, and the stripes of a preset go on', () => {
  const grow = ({ tableData: { cells } }: SlideTable) => [
    ...cells.map(row => [...row.map(({ text }) => text), '新']),
    ['新', '新', '新'],
  ]
  const table = letterTable(3, 2, [merge(2, 0, 1, 2)])
  applyTablePreset(table.tableData, 'navy')
  for (const cell of table.tableData.cells.flat()) cell.style = { ...cell.style, size: 40, align: 'center' }
  updateSlideTable(table, grow(table))
  setTableFill(table.tableData, merge(3, 0, 1, 1), '#ff0000')
  updateSlideTable(table, [...table.tableData.cells.map(row => row.map(({ text }) => text)), ['', '', '']])
  const { cells } = table.tableData
  expect(cells.flat().every(({ style }) => style?.size === 40 && style.align === 'center')).toBe(true)
  expect(cells.map(row => [row[2]!.fill, row[2]!.style?.color])).toEqual([
    ['#214874', '#ffffff'],
    ['#ffffff', '#223247'],
    ['#edf3fa', '#223247'],
    ['#ffffff', '#223247'],
    ['#edf3fa', '#223247'],
  ])
  expect(cells[4]!.map(({ fill }) => fill)).toEqual(['#ff0000', '#edf3fa', '#edf3fa'])

  // Imported words have their look in their runs, and a merge hides the cells that it covers.
  const imported = letterTable(1, 2, [merge(0, 0, 1, 2)])
  delete imported.tableData.preset
  const style = { size: 44, color: '#ffff00' }
  Object.assign(imported.tableData.cells[0]![0]!, { fill: '#123456', paragraphs: [{ runs: [{ text: 'a', style }] }] })
  updateSlideTable(imported, [
    ['a', 'b'],
    ['', '新'],
  ])
  expect(imported.tableData.cells[1]![1]).toMatchObject({
    fill: '#123456',
    paragraphs: [{ runs: [{ text: '新', style }] }],
  })

  const header = letterTable(1, 1)
  applyTablePreset(header.tableData, 'navy')
  updateSlideTable(header, [['a'], ['']])
  expect(header.tableData.cells[1]![0]).toMatchObject({ fill: '#ffffff', style: { color: '#223247', weight: '400' } })
})

/** What older imports left of a table: cells, and one line at the top of the first. */
function looseTable(): SlideObject[] {
  const part = (row: number, column: number) => ({ id: 't', name: '事工表', row, column })
  const cells = [0, 1, 2, 3].map((slot): SlideObject => {
    const [row, column] = [Math.floor(slot / 2), slot % 2]
    return {
      id: `${slot}`,
      kind: 'shape',
      shape: 'rect',
      text: `${slot}`,
      x: 100 + 50 * column,
      y: 10 + 20 * row,
      width: 50 + 30 * column,
      height: 20,
      tablePart: part(row, column),
    }
  })
  const line = { stroke: '#333333', strokeWidth: 2, strokeOpacity: 1, dashed: true }
  return [
    { kind: 'text', x: 0, y: 0, width: 1, height: 1 },
    ...cells,
    {
      ...line,
      kind: 'shape',
      shape: 'line',
      x: 0,
      y: 0,
      width: 9,
      height: 1,
      tablePart: { ...part(0, 0), edge: 'lnT' },
    },
  ]
}

test('loose cells become a table again when they form a clean grid', () => {
  const items = looseTable()
  const collected = collectSlideTable(items, items[4]!)!
  expect(collected).toMatchObject({ first: 1, length: 5 })
  expect(collected.element).toMatchObject({ name: '事工表', x: 100, y: 10, width: 130, height: 40 })
  expect(letters(collected.element)).toBe('01 23')
  expect(collected.element.tableData.cells[0]![0]).toEqual({
    kind: 'shape',
    shape: 'rect',
    text: '0',
    edges: { lnT: { stroke: '#333333', strokeWidth: 2, strokeOpacity: 1, dashed: true } },
  })

  const part = items[1]!.tablePart!
  const damages: [number, Partial<SlideObject>][] = [
    [1, { hidden: true }],
    [5, { locked: true }],
    [2, { rotation: 5 }],
    [2, { x: 150.06 }],
    [2, { text: undefined }],
    [3, { tablePart: { ...part, column: 1 } }],
    [5, { tablePart: { ...part, edge: 'lnT', row: 7 } }],
  ]
  for (const [index, fields] of damages) {
    const loose = items.with(index, { ...items[index]!, ...fields })
    expect(collectSlideTable(loose, loose[1]!), JSON.stringify(fields)).toBeUndefined()
  }
  expect(collectSlideTable(items.toSpliced(2, 1), items[1]!)).toBeUndefined()
  expect(collectSlideTable(items.toSpliced(2, 0, items[0]!), items[1]!)).toBeUndefined()
})

test('the oldest loose cells are known by their names, unless lines would stay behind', () => {
  const items = looseTable()
    .slice(1, 5)
    .map(({ tablePart, ...item }): SlideObject => {
      const name = `表 · 甲 · ${tablePart!.row! + 1}, ${tablePart!.column! + 1}`
      return { ...item, name, pptxText: true }
    })
  expect(collectSlideTable(items, items[0]!)?.element.name).toBe('表 · 甲')
  const line = { kind: 'shape' as const, shape: 'line', name: '表 · 甲 · 1, 1', x: 0, y: 0, width: 1, height: 1 }
  expect(collectSlideTable([...items, line], items[0]!)).toBeUndefined()
})

test('a bar chart stands on its zero line, with labels clear of the bars', () => {
  const draw = (values: number[]) => {
    const recorded = createDrawingContext()
    const chart = newSlideChart('柱状图', number => `类别 ${number}`)
    chart.chartData = values.map((value, index) => ({ ...chart.chartData[index]!, value }))
    drawSlideChart(recorded.context, chart)
    return { bars: recorded.boxes('#2563b9'), texts: recorded.texts().map(({ text, x, y }) => [text, x, y]) }
  }
  const grown = draw([8, 12, 16])
  expect(grown.bars.map(([, y, width, height]) => [y, width, height])).toEqual([
    [246.8, 161.47, 214.4],
    [139.6, 161.47, 321.6],
    [32.4, 161.47, 428.8],
  ])
  expect(grown.texts.slice(0, 2)).toEqual([
    ['8', 171.6, 231.2],
    ['类别 1', 171.6, 504.94],
  ])
  // Below zero everything hangs from the top; without any value the bars are flat.
  expect(draw([-5, -10, 0]).bars.map(([, y, , height]) => [y, height])).toEqual([
    [32.4, 214.4],
    [32.4, 428.8],
    [32.4, 0],
  ])
  expect(draw([-5, -10, 0]).texts[0]).toEqual(['-5', 171.6, 265.52])
  expect(draw([0, 0, 0]).bars.map(([, y, , height]) => [y, height])).toEqual(Array(3).fill([461.2, 0]))
  expect(draw([1_000_000_000, 1, 1]).texts).toEqual([])
})
