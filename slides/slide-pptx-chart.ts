// Charts that were read from imported files.
export { pptxChartPoints, validPptxChart } from './slide-pptx-chart/record.ts'
