// Charts that were read from imported files, and the lookups in their markup, which the reader of the files shares.

export * from './slide-pptx-chart/chart-xml.ts'
export { drawPptxChart } from './slide-pptx-chart/draw.ts'
export { readPptxChart } from './slide-pptx-chart/read-chart.ts'
export { pptxChartPoints, validPptxChart } from './slide-pptx-chart/record.ts'
