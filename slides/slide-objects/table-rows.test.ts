/*
 * Checks how table rows get their heights from their text, both when an imported table is fitted
 * and when a table grows. Tables are built from line counts, start 120 high with equal rows, and
 * are changed in place by the calls. Expected heights follow from 24 per line and, for fitting,
 * from least heights of half the starting rows.
 */
import { expect, test } from 'vitest'
import { createTextContext } from '../../testing/text-context.ts'
import { fitImportedTableRows, growTableRows, textOverflows } from '../slide-objects.ts'
import type { SlideObject, TableCell } from '../types.ts'

/** Lines of 20 px are 24 high; a cell is 100 wide. */
function cell(lineCount: number): TableCell {
  // Without insets a cell needs exactly its lines: three of them take 72.
  const insets = { left: 0, right: 0, top: 0, bottom: 0 }
  return { kind: 'text', text: Array(lineCount).fill('text').join('\n'), pptxText: true, insets, style: { size: 20 } }
}

function table(lineCounts: number[][], fields: Partial<SlideObject> = {}): SlideObject {
  const cells = lineCounts.map(row => row.map(cell))
  const rows = cells.map(() => 120 / cells.length)
  const tableData = { columns: cells[0]!.map(() => 100), rows, cells }
  return {
    kind: 'table',
    x: 0,
    y: 0,
    width: 100 * cells[0]!.length,
    height: 120,
    tableRowMinimumScale: 0.5,
    tableData,
    ...fields,
  }
}

const rowsAfter = (object: SlideObject, changed = true) => {
  expect(fitImportedTableRows(createTextContext(), object)).toBe(changed)
  // The scale is used up by the first call, even when no row changes.
  expect(object).not.toHaveProperty('tableRowMinimumScale')
  return object.tableData!.rows
}

test('rows take the spare height of their table when their text needs it', () => {
  expect(rowsAfter(table([[1], [2]]), false)).toEqual([60, 60])
  // The least heights are 30 each; three lines raise the second to 72, and 102 fits into 120.
  expect(rowsAfter(table([[1], [3]]))).toEqual([30, 72])
  expect(rowsAfter(table([[1], [3]], { tableRowMinimumScale: undefined }), false)).toEqual([60, 60])
})

test('when they need more than there is, each gets its share, and the text may shrink', () => {
  const object = table([[1], [5]])
  // Needed are 30 and 120, together 150. Of the 90 above the least heights 60 are to be had, so
  // the second row gets 30 + 90 * 60 / 90.
  expect(rowsAfter(object)).toEqual([30, 90])
  expect(object.tableData!.cells.flat().every(({ pptxAutoFit }) => pptxAutoFit)).toBe(true)
})

test('a cell over two rows asks both for the same', () => {
  const object = table([
    [4, 1],
    [1, 1],
    [2, 1],
  ])
  object.tableData!.merges = [{ row: 0, column: 0, rowSpan: 2, columnSpan: 1 }]
  // The four lines need 96, so both spanned rows go from 20 to 48; the third needs 48 as well, and
  // 144 is shrunk to 120.
  expect(rowsAfter(object)).toEqual([48, 48, 48].map(row => 20 + (row - 20) * (60 / 84)))
})

test('rows grow with their text, up to the room that there is', () => {
  const grown = (object: SlideObject, highest: number) => {
    growTableRows(createTextContext(), object, highest)
    return [object.height, object.tableData!.rows, textOverflows(createTextContext(), object)]
  }
  expect(grown(table([[1], [2]]), 900)).toEqual([120, [60, 60], false])
  expect(grown(table([[1], [5]]), 900)).toEqual([180, [60, 120], false])
  // Half of the missing 60 is available, so the row stops at 90 and its text still overflows.
  expect(grown(table([[1], [5]]), 150)).toEqual([150, [60, 90], true])
  // A limit below the present height never shrinks the table.
  expect(grown(table([[1], [5]]), 100)).toEqual([120, [60, 60], true])
})

test('text turned by a quarter asks for the length of its lines', () => {
  const object = table([
    [1, 1],
    [1, 3],
  ])
  const { tableData } = object
  tableData!.columns = [30, 170]
  tableData!.cells[0]![0]!.pptxTextRotation = -90
  // The turned line is 40 long, which sets the height of the first row.
  expect(rowsAfter(object)).toEqual([40, 72])
})
