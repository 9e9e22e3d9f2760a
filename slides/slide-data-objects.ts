// Tables and bar charts on pages.
export { drawSlideChart, newSlideChart } from './slide-data-objects/bar-chart.ts'
export { chartPointLimit, validChartData } from './slide-data-objects/chart-record.ts'
export { collectSlideTable } from './slide-data-objects/loose-cells.ts'
export { tableDrawing } from './slide-data-objects/table-drawing.ts'
export {
  equalizeTableColumns,
  fitTableMerges,
  flipSlideTable,
  setColumnShare,
  tableCellAt,
  tableCells,
  tableGrid,
  tableMergeAt,
  tableRange,
  tableRangeBox,
  toggleTableMerge,
} from './slide-data-objects/table-grid.ts'
export {
  tableColumnLimit,
  tableRowLimit,
  validTableBorder,
  validTableData,
  validTableMerges,
} from './slide-data-objects/table-record.ts'
export {
  applyTablePreset,
  newSlideTable,
  setTableFill,
  type TablePreset,
  tableBorder,
  tablePresets,
} from './slide-data-objects/table-style.ts'
export { updateSlideTable } from './slide-data-objects/table-update.ts'
