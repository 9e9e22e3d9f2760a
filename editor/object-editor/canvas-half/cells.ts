// The chosen cells of the selected table, and every change of its data.

import { tableRange } from '../../../slides/slide-data-objects.ts'
import type { TableData } from '../../../slides/types.ts'
import { growTable } from '../../table-growth.ts'
import type { ObjectCanvas, ObjectEditing } from '../../types.ts'

type CellOperations = Pick<ObjectCanvas, 'readTable' | 'mutateTable' | 'setTableSelection'>

export function createCells(editing: ObjectEditing): CellOperations {
  const { options, selection } = editing

  function tableData(): TableData | undefined {
    const element = editing.canvas.current()
    return element?.kind === 'table' ? element.tableData : undefined
  }

  function tableChanged(): void {
    editing.canvas.position()
    editing.panel.syncTable()
    options.tableSelectionChanged()
  }

  const operations: CellOperations = {
    readTable() {
      const data = tableData()
      return { ...(data && { data }), ...(data && selection.table && { range: selection.table.range }) }
    },
    setTableSelection(point, extend = false) {
      const data = tableData()
      if (!data) return
      const anchor = (extend && selection.table?.anchor) || point
      selection.table = point && anchor && { anchor, point, range: tableRange(data, anchor, point) }
      tableChanged()
    },
    mutateTable(change) {
      const table = editing.canvas.current()
      const data = tableData()
      if (!table || !data || options.isBusy() || table.locked) return false
      options.beforeChange()
      change(data, selection.table?.range)
      growTable(table, options.getSlide())
      // A merge may reach beyond the range.
      if (selection.table) operations.setTableSelection(selection.table.point, true)
      else tableChanged()
      editing.canvas.notify()
      options.beforeChange()
      return true
    },
  }
  return operations
}
