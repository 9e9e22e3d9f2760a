// Charts that were read from imported files.
export { drawPptxChart } from './slide-pptx-chart/draw.ts'
export { pptxChartPoints, validPptxChart } from './slide-pptx-chart/record.ts'
