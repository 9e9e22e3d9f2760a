// Tables and bar charts on pages.
export { chartPointLimit, validChartData } from './slide-data-objects/chart-record.ts'
export {
  tableColumnLimit,
  tableRowLimit,
  validTableBorder,
  validTableData,
  validTableMerges,
} from './slide-data-objects/table-record.ts'
