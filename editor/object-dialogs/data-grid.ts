// A grid of fields for the texts of a table or the numbers of a chart. It grows and shrinks at its ends, and takes cells
// from a spreadsheet.
import { t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import { fitTableMerges, tableGrid } from '../../slides/slide-data-objects.ts'
import type { TableMerge } from '../../slides/types.ts'
import { copiedCells } from './copied-cells.ts'

const valueLimit = 999_999_999

export interface GridColumn {
  label: string
  /** Numbers may be empty unless they are required. */
  kind: 'text' | 'label' | 'number'
  maxLength?: number
  required?: boolean
}

/** One direction in which the grid changes its size. */
interface GridEnd {
  limit: number
  add: string
  remove: string
}

export interface GridContent {
  /** By row, then by column. */
  values: string[][]
  column(index: number): GridColumn
  rows: GridEnd
  columns?: GridEnd
  /** What a row that is added holds; nothing without it. */
  newRow?(number: number): string[]
  /** Cells that show as one. */
  merges?: readonly TableMerge[]
}

export interface DataGrid {
  element: HTMLElement
  read(): string[][]
  focus(row: number, column: number): void
}

type Field = HTMLInputElement | HTMLTextAreaElement

function createField({ kind, maxLength, required = false }: GridColumn): Field {
  if (kind === 'text') {
    const area = element('textarea')
    area.rows = 2
    return area
  }
  const field = element('input')
  if (maxLength !== undefined) field.maxLength = maxLength
  if (kind === 'label') return field
  field.type = 'number'
  field.min = String(-valueLimit)
  field.max = String(valueLimit)
  field.step = 'any'
  field.required = required
  return field
}

/** Thousands that are parted by commas, not the decimals of other languages: "0,125" and "1.234,567" are no such numbers. */
const partedThousands = /(?<![\d.,])[1-9]\d{0,2}(?:,\d{3})+(?![\d,])/

/** "12€50" and "1.234 €" are other amounts than their digits would make here. */
const foreignMoney = /\d\s*[A-Z]*\p{Sc}\s*\d|^(?=.*\p{Sc})\D*[1-9]\d{0,2}\.\d{3}\D*$/u

/**
 * A number that a spreadsheet shows has its thousands parted. Money has its sign and room around it, too, stands in
 * parentheses below zero, and nothing is a dash.
 */
function plainNumber(text: string): string {
  if (foreignMoney.test(text)) return ''
  const number = text
    .replace(/\s*[A-Z]*\p{Sc}\s*/u, '')
    .replace(partedThousands, thousands => thousands.replaceAll(',', ''))
    .trim()
  return number === '-' && text !== '-' ? '0' : number.replace(/^\((.+)\)$/, '-$1')
}

const fittingText = ({ kind, maxLength }: GridColumn, text: string): string =>
  kind === 'number' ? plainNumber(text) : text.slice(0, maxLength)

export function createDataGrid(content: GridContent): DataGrid {
  const { column: columnAt } = content
  let values = content.values
  /** Cells that a merge covers have no field and keep their text. */
  let fields: (Field | undefined)[][] = []
  const table = element('table')

  const read = () => values.map((row, y) => row.map((value, x) => fields[y]?.[x]?.value ?? value))

  function renderHead(columns: readonly GridColumn[]): HTMLElement {
    const head = element('thead')
    const row = head.insertRow()
    row.append(element('td'))
    for (const { label } of columns) {
      const heading = element('th', undefined, label)
      heading.scope = 'col'
      row.append(heading)
    }
    return head
  }

  function render(): void {
    const width = values[0]?.length ?? 0
    const columns = Array.from({ length: width }, (_, index) => columnAt(index))
    const merges = fitTableMerges(content.merges, values.length, width)
    const owners = tableGrid({ cells: values, ...(merges && { merges }) })
    fields = values.map(() => [])
    const body = element('tbody')
    for (const [y, row] of values.entries()) {
      const line = body.insertRow()
      const number = element('th', undefined, String(y + 1))
      number.scope = 'row'
      line.append(number)
      for (const [x, value] of row.entries()) {
        const owner = owners[y]![x]!
        if (owner.row !== y || owner.column !== x) continue
        const field = createField(columns[x]!)
        field.ariaLabel = t('第 {0} 行，第 {1} 列', [y + 1, x + 1])
        field.value = value
        fields[y]![x] = field
        const cell = line.insertCell()
        cell.rowSpan = owner.rowSpan
        cell.colSpan = owner.columnSpan
        cell.style.setProperty('--rows', String(owner.rowSpan))
        cell.append(field)
      }
    }
    table.replaceChildren(renderHead(columns), body)
  }

  const newRow = (number: number) => content.newRow?.(number) ?? values[0]?.map(() => '') ?? []

  function redraw(): void {
    render()
    notice.textContent = ''
    for (const sync of syncs) sync()
  }

  /** From that field on, as far as the grid can grow. */
  function spread(cells: readonly (readonly string[])[], top: number, left: number): void {
    const old = read()
    const neededRows = Math.max(old.length, top + cells.length)
    const neededColumns = Math.max(old[0]!.length, left + Math.max(...cells.map(({ length }) => length)))
    const rowCount = Math.min(content.rows.limit, neededRows)
    const columnCount = Math.min(content.columns?.limit ?? old[0]!.length, neededColumns)
    values = Array.from({ length: rowCount }, (_, y) => {
      const row = old[y] ?? newRow(y + 1)
      return Array.from({ length: columnCount }, (_, x) => {
        const text = cells[y - top]?.[x - left]
        return text === undefined ? (row[x] ?? '') : fittingText(columnAt(x), text)
      })
    })
    redraw()
    if (rowCount < neededRows || columnCount < neededColumns) {
      notice.textContent = t('只能粘贴到第 {0} 行、第 {1} 列，其余内容未粘贴。', [rowCount, columnCount])
    }
    fields[top]?.[left]?.focus()
  }

  table.addEventListener('paste', event => {
    const cells = event.clipboardData && copiedCells(event.clipboardData)
    const top = fields.findIndex(row => row.includes(event.target as Field))
    if (!cells || top < 0) return
    event.preventDefault()
    spread(cells, top, fields[top]!.indexOf(event.target as Field))
  })

  const scroller = element('div', 'data-grid-scroller')
  scroller.append(table)
  const actions = element('div', 'data-grid-actions')
  const notice = element('small')
  notice.role = 'status'
  const syncs: (() => void)[] = []

  function addEnd({ limit, add, remove }: GridEnd, count: () => number, resize: (grow: boolean) => void): void {
    const change = (grow: boolean) => () => {
      values = read()
      resize(grow)
      redraw()
      if (grow) scroller.scrollTo({ top: scroller.scrollHeight, left: content.columns ? scroller.scrollWidth : 0 })
    }
    const [grow, shrink] = [button(add, change(true)), button(remove, change(false))]
    actions.append(grow, shrink)
    syncs.push(() => {
      grow.disabled = count() >= limit
      shrink.disabled = count() <= 1
    })
  }
  addEnd(
    content.rows,
    () => values.length,
    grow => {
      values = grow ? [...values, newRow(values.length + 1)] : values.slice(0, -1)
    },
  )
  if (content.columns) {
    addEnd(
      content.columns,
      () => values[0]?.length ?? 0,
      grow => {
        values = values.map(row => (grow ? [...row, ''] : row.slice(0, -1)))
      },
    )
  }

  actions.append(notice)
  redraw()
  const grid = element('div', 'data-grid')
  grid.append(scroller, actions)
  return {
    element: grid,
    read,
    focus: (row, column) => fields[row]?.[column]?.focus(),
  }
}
