// Cells on their way from a spreadsheet.
import { plainLineEnds } from '../../common/ui-actions.ts'

/** The texts by row; nothing when what was copied isn't a range of cells. */
export function copiedCells(clipboard: DataTransfer): string[][] | undefined {
  const text = clipboard.getData('text/plain').replace(/\r\n?/g, '\n').replace(/\n$/, '')
  if (!text.includes('\t') && !/<td[\s>]/i.test(clipboard.getData('text/html'))) return undefined
  const rows: string[][] = [[]]
  // A cell of several lines stands in quotes.
  for (const [, cell = '', end] of text.matchAll(/("(?:[^"\t]|"")*"(?=[\t\n]|$)|[^\t\n]*)(\t|\n|$)/g)) {
    rows.at(-1)!.push(plainLineEnds(cell.includes('\n') ? cell.slice(1, -1).replaceAll('""', '"') : cell))
    if (!end) break
    if (end === '\n') rows.push([])
  }
  return rows
}
