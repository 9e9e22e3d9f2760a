// Own bar charts, and imported charts of every kind with their labels, legends, gaps and negative values.
import type { ChartData, ChartSeries, DataLabelStyle, ImportedChart } from '../../slides/chart-types.ts'
import { newSlideChart } from '../../slides/slide-data-objects.ts'
import { objectTile, type Sheet } from './sheet.ts'

/**
 * Two lists of labelled chart data, own and imported, become tiles of one size on the same ground.
 * Entries of the imported list hold just what is special about them, and chartSheet puts common
 * defaults beneath. Small helpers build series and their labels, and several entries share the
 * same figures, so a change to these shows in many tiles.
 */
const colors = ['#4472c4', '#ed7d31', '#a5a5a5', '#ffc000', '#5b9bd5']
const quarters = ['一季度', '二季度', '三季度', '四季度']

/**
 * Colours start again after the fifth, so index 5 would get the first. The fields come last and
 * can replace any default, the colour too.
 */
const series = (index: number, name: string, values: (number | null)[], fields: Partial<ChartSeries> = {}) => ({
  name,
  values,
  color: colors[index % colors.length]!,
  lineWidth: 3,
  ...fields,
})
/**
 * Gives each of the first count values the same style object. The count has to match the values: 4
 * goes with four values, a null among them included.
 */
const labelled = (count: number, style: DataLabelStyle): Partial<ChartSeries> => ({
  dataLabels: Array(count).fill(style),
})

const attendance = [
  series(0, '主日崇拜', [120, 135, 128, 160]),
  series(1, '青年团契', [40, 52, 47, 61]),
  series(2, '儿童主日学', [25, 30, 28, 36]),
]
/**
 * Each category has values on both sides of zero, so a stack must grow both ways. The first has 5
 * and 3 above, 8 together, and -2 below; the last has 3 and 3 above and -4 below.
 */
const mixed = [series(0, 'A', [5, -2, 3]), series(1, 'B', [-2, 4, 3]), series(2, 'C', [3, -1, -4])]
/**
 * Adds up to 100, so each share in percent equals its value: 45 must show as 45%.
 */
const budget = [45, 25, 15, 10, 5]
const budgetNames = ['宣教', '事工', '行政', '场地', '其他']
/**
 * Four entries each, as many as the y values in the scatter and bubble series that take them in.
 * The steps between x values are even, while the sizes go up and down.
 */
const points = { xValues: [1, 3, 5, 7], sizes: [1, 4, 9, 2] }

/**
 * Type and series are required here because chartSheet has no default for them. The tiles for
 * missing values differ in how blanks is set, and the line is smooth for gap alone. Thirty
 * categories need labels of their own, as the default list has five; their values run from 0 to 29
 * squared, 841, which brings in the thousands format at most up to three digits.
 */
const imported: [string, Partial<ImportedChart> & Pick<ImportedChart, 'type' | 'series'>][] = [
  ['column', { type: 'column', series: attendance }],
  ['stacked, legend beside', { type: 'column', series: attendance, grouping: 'stacked', legend: 'r', gap: 60 }],
  ['percent, legend above', { type: 'column', series: attendance, grouping: 'percentStacked', legend: 't', gap: 50 }],
  ['negative, stacked, legend at the left', { type: 'column', series: mixed, grouping: 'stacked', legend: 'l' }],
  ...['outEnd', 'inEnd', 'inBase', 'ctr'].map((position): (typeof imported)[number] => [
    `labels at ${position}`,
    { type: 'column', series: [series(0, '收支', [5, -3, null, 8], labelled(4, { value: true, position }))] },
  ]),
  ['all negative', { type: 'column', series: [series(0, '支出', [-3, -7])] }],
  ['bar', { type: 'bar', series: attendance.slice(0, 2), gap: 80 }],
  [
    'bar, titles, legend at the left',
    {
      type: 'bar',
      labels: ['祷告会出席', '查经班', '探访与关怀事工', '诗班'],
      series: [series(0, '2025', [32, -45, 18, 27], labelled(4, { value: true, position: 'outEnd' }))],
      legend: 'l',
      valueTitle: '人数',
      categoryTitle: '事工',
    },
  ],
  ['bar, percent', { type: 'bar', series: attendance, grouping: 'percentStacked', gap: 50, legend: 'r' }],
  [
    'line, titles',
    {
      type: 'line',
      series: attendance.map(one => ({ ...one, marker: true })),
      categoryTitle: '季度',
      valueTitle: '人数',
    },
  ],
  ...['gap', 'span', 'zero'].map((blanks): (typeof imported)[number] => [
    `missing value: ${blanks}`,
    { type: 'line', blanks, series: [series(0, 'A', [3, 5, null, 4, 6], { marker: true, smooth: blanks === 'gap' })] },
  ]),
  ['pie', { type: 'pie', labels: budgetNames, series: [series(0, '预算', budget)], labelsPercent: true, legend: 'r' }],
  [
    'pie, names and shares',
    {
      type: 'pie',
      labels: budgetNames,
      series: [series(0, '预算', budget, labelled(5, { category: true, percent: true }))],
      legend: null,
    },
  ],
  ['doughnut', { type: 'doughnut', series: [series(0, '人数', [60, 85, 42, 30])], hole: 0.5, firstAngle: 30 }],
  [
    'combo with a second axis',
    {
      type: 'combo',
      series: [
        series(0, '奉献（千元）', [52, 61, 48, 75], { kind: 'column' }),
        series(1, '出席', [0, 135, 128, 160], { kind: 'line', secondary: true, marker: true }),
      ],
      secondaryAxis: { visible: true },
      valueTitle: '千元',
    },
  ],
  [
    'scatter, error bars, trend',
    {
      type: 'scatter',
      series: [
        series(0, 'A', [2, 4, 3, 8], {
          ...points,
          trend: { name: '趋势', color: '#c0822b' },
          error: { type: 'stdErr', direction: 'both', amount: 0, cap: true },
        }),
      ],
      xAxis: { grid: true },
    },
  ],
  [
    'scatter, smooth',
    { type: 'scatter', series: [series(0, 'A', [2, 4, 3, 8], { ...points, smooth: true })], scatterStyle: 'smooth' },
  ],
  ['bubble', { type: 'bubble', series: [series(0, 'A', [2, 6, 3, 8], points)], xAxis: { grid: true } }],
  ['radar', { type: 'radar', series: attendance.slice(1), radarStyle: 'filled' }],
  [
    'thirty categories',
    {
      type: 'column',
      labels: Array.from({ length: 30 }, (_, index) => `${index + 1}日`),
      series: [
        series(
          0,
          'A',
          Array.from({ length: 30 }, (_, index) => index ** 2),
        ),
      ],
      numberFormat: '#,##0',
      labelsVisible: false,
      legend: null,
    },
  ],
]

/**
 * Covers plain values, then a fraction, a negative and a zero side by side, then twenty bars. The
 * last of these is 900 + 19 * 137 = 3503, so the labels grow from three digits to four.
 */
const own: [string, ChartData][] = [
  ['own chart', [8, 12, 16].map((value, index) => ({ label: `类别 ${index + 1}`, value }))],
  ['own, negative', [120.5, -40, 85, 0].map((value, index) => ({ label: quarters[index]!, value }))],
  ['own, full', Array.from({ length: 20 }, (_, index) => ({ label: `${index + 1}月`, value: 900 + index * 137 }))],
]

/**
 * Starts all tiles at once and waits for them together. The order of the lists is kept, own charts
 * first, whichever is drawn sooner; if one tile fails, the whole sheet does.
 */
export const chartSheet: Sheet = () => {
  const size = { width: 480, height: 300 }
  // Leaves a margin of 10 on every side of the tile: 10 + 460 + 10 = 480 across and 10 + 280 + 10
  // = 300 down. Change it together with size.
  const box = { x: 10, y: 10, width: 460, height: 280 }
  // The box and the data come after the new chart's own fields and replace them.
  const ownTiles = own.map(([label, chartData]) =>
    objectTile(label, { ...newSlideChart('', String), ...box, chartData }, { ...size, ground: '#ece7de' }),
  )
  const importedTiles = imported.map(([label, fields]) => {
    // The entry's fields are spread last, so a legend of null removes the one at the bottom.
    // Labels are cut to the length of the first series: two values get the first two quarters, and
    // five get 五 after the four quarters.
    const pptxChart: ImportedChart = {
      title: label,
      titleSize: 20,
      labels: quarters.concat('五').slice(0, fields.series[0]!.values.length),
      legend: 'b',
      grid: true,
      categoryAxis: true,
      valueAxis: true,
      categoryLine: '#bfbfbf',
      labelsVisible: true,
      ...fields,
    }
    return objectTile(label, { kind: 'chart', pptxChart, ...box }, { ...size, ground: '#ece7de' })
  })
  return Promise.all([...ownTiles, ...importedTiles])
}
