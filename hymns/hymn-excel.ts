// Reads Excel workbooks. Few sessions import one, so it is a file of its own that loads with the first.
import { strFromU8, strToU8, type Unzipped, unzipSync, zipSync } from 'fflate'
import { type Row, readSheet } from 'read-excel-file/browser'

const lastRow = 1_048_576
/** What rows and cells are named by: `<row r="2">`, `<c r="B2">`. */
const names = /(<(?:\w+:)?(?:row|c)\s(?:[^<>]*?\s)?r\s*=\s*["'])([^"']+)/g
const blankCells = /<(?:\w+:)?c\s[^<>]*\/>/g
const blankRows = /<(?:\w+:)?row\b[^<>]*(?:\/>|>\s*<\/(?:\w+:)?row>)/g

const rowOf = (name: string) => Number(/^[A-Z]{0,3}(\d+)$/.exec(name)?.[1])

/** The path of the named sheet in its workbook. */
function findSheet(files: Unzipped, name: string): string {
  const find = (path: string, tag: string, key: string, value?: string) => {
    const xml = new DOMParser().parseFromString(strFromU8(files[path]!), 'application/xml')
    return [...xml.getElementsByTagNameNS('*', tag)].find(each => each.getAttribute(key) === value)
  }
  const attributes = find('xl/workbook.xml', 'sheet', 'name', name)?.attributes ?? []
  const id = [...attributes].find(({ localName }) => localName === 'id')?.value
  const target = find('xl/_rels/workbook.xml.rels', 'Relationship', 'Id', id)?.getAttribute('Target')
  if (!target) throw new Error(`No sheet ${name}`)
  return target.startsWith('/') ? target.slice(1) : `xl/${target}`
}

/** The rows of the named sheet by their numbers, without blank ones; fails when there is no such sheet. */
export async function readSheetRows(file: Blob, sheet: string): Promise<Map<number, Row>> {
  const files = unzipSync(new Uint8Array(await file.arrayBuffer()), {
    filter: ({ name }) => /\.(xml|rels)$/.test(name),
  })
  const path = findSheet(files, sheet)
  const xml = strFromU8(files[path]!)
  for (const [, , name] of xml.matchAll(names)) {
    if (!(rowOf(name!) <= lastRow)) throw new RangeError(`No place in a sheet: ${name}`)
  }
  // The reader makes a row for every number up to the highest, so it gets the filled ones as neighbours.
  const numbers: number[] = []
  const filled = xml.replace(blankCells, '').replace(blankRows, '')
  const joined = filled.replace(names, (_, start: string, name: string) => {
    if (rowOf(name) > (numbers.at(-1) ?? 0)) numbers.push(rowOf(name))
    return `${start}${name.replace(/\d+$/, '')}${numbers.length}`
  })
  const rows = await readSheet(zipSync({ ...files, [path]: strToU8(joined) }, { level: 0 }), sheet, { trim: false })
  return new Map(rows.map((row, index) => [numbers[index]!, row]))
}
