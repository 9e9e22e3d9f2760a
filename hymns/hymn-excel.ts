// Reads Excel workbooks. Few sessions import one, so it is a file of its own that loads with the first.
import { type Row, readSheet } from 'read-excel-file/browser'

/** The rows of the named sheet from its first on; fails when there is no such sheet. */
export function readSheetRows(file: Blob, sheet: string): Promise<Row[]> {
  return readSheet(file, sheet, { trim: false })
}
