// What the table controls are given: they read the selected table anew each time and keep no copy of it.
import type { TableData, TableMerge } from '../../slides/types.ts'

export interface TableSelection {
  /** Only while a single table is selected. */
  data?: TableData
  /** The selected cells; without them the whole table counts. */
  range?: TableMerge
}

export interface TableSource {
  read(): TableSelection
  /** Runs the change as one undo step, or not at all while the table can't be changed. */
  mutate(change: (data: TableData, range?: TableMerge) => void): void
  /** The colours of the document, in the order to show. */
  getColors(): readonly string[]
}

/** A part of the controls that follows the selected table. */
export interface TableControl {
  element: HTMLElement
  sync(): void
}
