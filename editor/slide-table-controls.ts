// The controls of tables: the size of a new one, and the look of the selected one in the inspector and beside it.
export { createTableInspector } from './slide-table-controls/inspector.ts'
export { createTableSizePicker } from './slide-table-controls/size-picker.ts'
export { createTableToolbar } from './slide-table-controls/toolbar.ts'
