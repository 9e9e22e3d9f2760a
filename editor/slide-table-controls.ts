// The controls of tables: the size of a new one, and the look of the selected one in the inspector and beside it.
export { createTableInspector, type TableInspector } from './slide-table-controls/inspector.ts'
export { createTableSizePicker, type InsertTable, type TableSizePicker } from './slide-table-controls/size-picker.ts'
export type { TableSelection, TableSource } from './slide-table-controls/source.ts'
export { createTableToolbar, type TableToolbar, type TableToolbarOptions } from './slide-table-controls/toolbar.ts'
