// The records of charts: the program's own bar chart, and charts read from imported files.

export type ChartData = { label: string; value: number }[]

export type ImportedChartKind =
  'column' | 'bar' | 'line' | 'pie' | 'doughnut' | 'combo' | 'scatter' | 'bubble' | 'radar'

export interface DataLabelStyle {
  value?: boolean
  percent?: boolean
  category?: boolean
  hidden?: boolean
  position?: string
  format?: string
  color?: string
  /** Manual shift, in fractions of the object's size. */
  offset?: [x: number, y: number]
  text?: string
}

export interface ChartSeries {
  name: string
  /** null: no value at that point. */
  values: (number | null)[]
  color: string
  pointColors?: (string | null)[]
  dataLabels?: (DataLabelStyle | null)[]
  lineWidth?: number
  /** Only the markers of a line are drawn. */
  hideLine?: boolean
  marker?: boolean
  smooth?: boolean
  xValues?: (number | null)[]
  sizes?: (number | null)[]
  trend?: { name: string; color: string }
  error?: {
    type: 'stdErr' | 'fixedVal' | 'percentage'
    direction?: string
    amount: number
    cap: boolean
  }
  kind?: 'column' | 'line'
  secondary?: boolean
}

export interface ChartAxis {
  min?: number
  max?: number
  majorUnit?: number
  visible?: boolean
}

/** What the check of the record doesn't cover may be missing: drawing has a default for it. */
export interface ImportedChart {
  type: ImportedChartKind
  /** The names of the points; every list of a series is as long. */
  labels: string[]
  series: ChartSeries[]
  grouping?: string
  /** Left, top, width and height of the plot as fractions of the object. */
  plotBounds?: [number, number, number, number]
  pointColors?: (string | null)[]
  /** Inner radius of a doughnut as a fraction of the outer one. */
  hole?: number
  /** Degrees, clockwise from 12 o'clock. */
  firstAngle?: number
  title: string
  titleSize?: number
  titleColor?: string
  legend?: string | null
  background?: string
  grid?: boolean
  gridColor?: string
  /** Between neighbouring categories, in percent of a bar's thickness. */
  gap?: number
  labelsVisible?: boolean
  labelsPercent?: boolean
  scatterStyle?: string
  bubbleScale?: number
  xAxis?: ChartAxis & { grid?: boolean }
  radarStyle?: string
  blanks?: string
  categoryAxis?: boolean
  valueAxis?: boolean
  categoryTitle?: string
  valueTitle?: string
  hideCategoryLabels?: boolean
  hideValueLabels?: boolean
  categoryLine?: string | null
  valueLine?: string | null
  valueTick?: string
  min?: number
  max?: number
  majorUnit?: number
  numberFormat?: string
  secondaryAxis?: ChartAxis & { numberFormat?: string; color?: string }
  reverseCategories?: boolean
  categoryColor?: string
  valueColor?: string
}
