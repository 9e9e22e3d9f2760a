// The chosen cells of the selected table, and every change of its data.

import { tableRange } from '../../../slides/slide-data-objects.ts'
import { growTable } from '../../table-growth.ts'
import type { TableCellPoint, TableChange } from '../../types.ts'
import { options, selection } from '../given.ts'
import { inspected } from '../inspected.ts'
import { placeFrame } from './frame.ts'
import { readTable, selectedObject } from './selected.ts'
import { objectChanged } from './selection.ts'

function tableChanged(): void {
  placeFrame()
  inspected.table = {}
  options.tableSelectionChanged()
}

/**
 * Without a point the selection is cleared. When extending, the earlier anchor stays and the range
 * spans from it to the new point; with no earlier anchor the point serves as both ends.
 */
export function setTableSelection(point?: TableCellPoint, extend = false): void {
  const { data } = readTable()
  if (!data) return
  const anchor = (extend && selection.table?.anchor) || point
  selection.table = point && anchor && { anchor, point, range: tableRange(data, anchor, point) }
  tableChanged()
}

/**
 * Answers false, with nothing touched, when no table is selected, it is locked or the editor is
 * busy.
 */
export function mutateTable(change: TableChange): boolean {
  const table = selectedObject()
  const { data } = readTable()
  if (!table || !data || options.isBusy() || table.locked) return false
  options.beforeChange()
  // The change gets the range chosen before it, or undefined when no cell is chosen.
  change(data, selection.table?.range)
  growTable(table, options.getSlide())
  // A merge may reach beyond the range.
  if (selection.table) setTableSelection(selection.table.point, true)
  else tableChanged()
  objectChanged()
  options.beforeChange()
  return true
}
