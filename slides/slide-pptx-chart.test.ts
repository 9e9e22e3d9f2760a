/*
 * Checks the drawing of imported charts and the helpers behind it for number formats, labels,
 * scales and numbers in markup. The helpers are called directly with tables of cases. Drawings go
 * to a recording context, and the tests then read back the boxes, texts and steps that were drawn,
 * so they compare positions, colours and order rather than pixels. Marks are found by the colour
 * of their series, which is why a shared default colour and distinct colours per series matter.
 * Vertical comparisons follow the canvas, where y grows downwards.
 */
import { expect, test } from 'vitest'
import { createDrawingContext } from '../testing/drawing-context.ts'
import type { ChartSeries, ImportedChart } from './chart-types.ts'
import { parseNumber } from './slide-pptx-chart/chart-xml.ts'
import { chartDate, chartLabel, chartNumber } from './slide-pptx-chart/label-text.ts'
import { axisLimits, axisTicks, createValueScale } from './slide-pptx-chart/scale.ts'
import { drawPptxChart } from './slide-pptx-chart.ts'

/**
 * The fields come last, so a test can replace the name, the colour or even the values. Several
 * tests search the recording for the default colour, so changing it here means changing it there
 * too.
 */
const series = (values: (number | null)[], fields: Partial<ChartSeries> = {}): ChartSeries => ({
  name: '出席',
  color: '#4472c4',
  values,
  ...fields,
})

/** A chart that shows its axes, with points named by letters. */
function createChart(type: ImportedChart['type'], all: ChartSeries[], fields: Partial<ImportedChart> = {}) {
  // One letter for each value of the first series, so three values give A, B and C. A longer
  // second series would have values without a label.
  const labels = all[0]!.values.map((_, index) => String.fromCharCode(65 + index))
  // The given fields win over these defaults, also over the labels, which the crowding test
  // replaces with texts of its own.
  return { type, title: '', labels, series: all, categoryAxis: true, valueAxis: true, legend: null, ...fields }
}

/**
 * Each call draws on a fresh recording, so nothing is left over from an earlier chart in the same
 * test.
 */
function draw(chart: ImportedChart, width = 900, height = 526) {
  const recorded = createDrawingContext()
  drawPptxChart(recorded.context, chart, width, height)
  return recorded
}

test('numbers follow their format code', () => {
  // The rows pin down rounding: halves go away from zero (2.5 becomes 3 and -2.5 becomes -3),
  // 1.005 becomes 1.01 although its binary value lies just below, and -0.2 becomes 0 without a
  // minus sign. An escaped or quoted percent sign is plain text, so 25 stays 25, whereas a real
  // one multiplies 0.256 to 25.6%.
  const cases: [number, string | undefined, string, boolean?][] = [
    [1234.5, '#,##0.00', '1,234.50'],
    [0.256, '0.0%', '25.6%'],
    [25, '0\\%', '25%'],
    [25, '0"%"', '25%'],
    [0.25, '0', '25%', true],
    [1234567, '0', '1234567'],
    [2.5, '0', '3'],
    [-2.5, '0', '-3'],
    [1.005, '0.00', '1.01'],
    [-0.2, '0', '0'],
    [12, '0.0#', '12.0'],
    [7, '0;[Red]-0', '7'],
    [0.1 + 0.2, undefined, '0.3'],
    [1234.5, '$#,##0', '1234.5'],
    [0.5, undefined, '50%', true],
    [-0.025, 'General', '-2%', true],
  ]
  for (const [value, format, text, percent] of cases) {
    // The message names the value and its format, since the rows share one expectation.
    expect(chartNumber(value, format, percent), `${value} as ${format}`).toBe(text)
  }
})

test('days and times follow their format code, and other numbers have none', () => {
  // Undefined means that the code is not one for a day or a time, so the number has to be written
  // in another way. Running times such as [h]:mm and mm:ss belong there too, and so does a d
  // within quotes.
  const cases: [format: string, text: string | undefined][] = [
    ['yyyy/m/d', '2026/1/4'],
    ['[$-804]yyyy"年"m"月"d"日";@', '2026年1月4日'],
    ['yyyy年mm月dd日', '2026年01月04日'],
    ['yyyy\\-mm\\-dd', '2026-01-04'],
    ['d\\-mmm\\-yy', '4-Jan-26'],
    ['dddd, mmmm d', 'Sunday, January 4'],
    ['[$-409]mmmmm\\-yy;@', 'J-26'],
    ['m/d/yyyy h:mm AM/PM', '1/4/2026'],
    ['[$-804]aaaa;@', '星期日'],
    ['m/d aaa', '1/4 周日'],
    ['hh:mm', '09:20'],
    ['上午/下午h"时"mm"分";@', '09:20'],
    ...['', 'General', 'Standard', 'G/通用格式', '0', '#,##0.00', '0"d"', '0%', '[h]:mm', 'mm:ss'].map(
      (format): [string, undefined] => [format, undefined],
    ),
  ]
  // The whole part of the number is the day, and 560 of the 1440 minutes of a day make 9:20. Codes
  // with both parts show the day alone.
  for (const [format, text] of cases) expect(chartDate(46_026 + 560 / 1440, format), format).toBe(text)
})

test('numbers and format codes without an end hold nobody up', () => {
  // The x at the end lets the match fail only after 300,000 digits. A pattern that then tried
  // every shorter run again would need time that grows with the square of the length.
  expect(parseNumber(`${'1'.repeat(300_000)}x`)).toBeUndefined()
  // Brackets that never close are the same trap for a search that starts anew at each of them.
  expect(chartDate(1, '['.repeat(300_000))).toBeUndefined()
}, 10_000)

test('a label joins what it shows, or fills in its own text', () => {
  const all = { category: true, value: true, percent: true }
  expect(chartLabel(all, 12, 'East', 0.25)).toBe('East, 12, 25%')
  // An empty category leaves no comma behind.
  expect(chartLabel(all, 12, '', 0.25)).toBe('12, 25%')
  // Without a share of its own the percentage is taken from the value.
  expect(chartLabel({ percent: true }, 0.25, 'East')).toBe('25%')
  // In a replacement text $& would stand for the match, so this name shows that names are put in
  // literally.
  expect(chartLabel({ text: '[CATEGORY NAME]: [VALUE]', format: '0.0' }, 12.5, 'A$&B')).toBe('A$&B: 12.5')
})

test('value axes hold zero and end on a step', () => {
  // Each row holds the values, the settings of the axis and the expected limits with their step.
  // The later rows cover settings that can't be used as they are: a least value above all data,
  // equal limits, and a text, a null and a negative step, which count as not given.
  const cases: [number[], Partial<ImportedChart>, [min: number, max: number, unit: number]][] = [
    [[3, 7, 12], {}, [0, 12, 2]],
    [[-5, 8], {}, [-5, 10, 2.5]],
    [[-3, -7], {}, [-8, 0, 2]],
    [[0, 0], {}, [0, 0.2, 0.2]],
    [[0.3], {}, [0, 0.3, 0.05]],
    [[5], { min: 10 }, [10, 10.2, 0.2]],
    [[5], { min: 1, max: 1 }, [1, 1.2, 0.2]],
    [[5], { min: 'a', max: null, majorUnit: -1 } as unknown as ImportedChart, [0, 5, 1]],
  ]
  for (const [values, axis, [min, max, unit]] of cases) {
    const scale = createValueScale(axis, values, false, 0, 100)
    // Computed limits can carry rounding remainders, so they are compared as close numbers.
    expect(scale, JSON.stringify([values, axis])).toMatchObject({
      min: expect.closeTo(min),
      max: expect.closeTo(max),
      unit: expect.closeTo(unit),
    })
    // The scale runs from 0 to 100 here, so its greatest value has to land on 100.
    expect(scale.position(max)).toBeCloseTo(100)
  }
  // The third argument asks for shares: the axis reaches 100% although the highest value is only
  // 40%.
  const shares = createValueScale({}, [0.4], true, 0, 1)
  expect(axisTicks(shares).map(shares.text)).toEqual(['0%', '20%', '40%', '60%', '80%', '100%'])

  expect(axisLimits({}, [2, 8])).toEqual({ min: 0, max: 8, unit: 2 })
  expect(axisTicks(axisLimits({}, [-3.7, 5]))).toEqual([-2, 0, 2, 4, 6])
  expect(axisLimits({}, [0.1, 0.2])).toEqual({ min: 0, max: 1, unit: 0.2 })
  // A step of a millionth over a range of a million would make 10^12 ticks, so the number of ticks
  // has to be capped.
  expect(axisTicks({ min: 0, max: 1_000_000, unit: 0.000001 })).toHaveLength(25)
})

test('stacked columns grow away from zero on both sides', () => {
  const colors = ['#111111', '#222222', '#333333']
  const values = [[5], [-2], [3]]
  const all = values.map((list, index) => series(list, { color: colors[index] }))
  // Fixed limits keep the axis the same whatever the stack adds up to.
  const recorded = draw(createChart('column', all, { grouping: 'stacked', min: -10, max: 10 }))
  // A box is read as x, top, width and height.
  const [first, second, third] = colors.map(color => recorded.boxes(color)[0]!)
  // The column of -2 hangs from the zero line, so its top is zero and half its height is one unit.
  // The column of 5 has to end at that line, and the 3 has to stand on top of the 5, untouched by
  // the negative value between them.
  const [, zero] = second!
  const unit = second![3]! / 2
  expect(first![1]! + first![3]!).toBeCloseTo(zero!, 1)
  expect(first![3]).toBeCloseTo(5 * unit, 1)
  expect(third![1]! + third![3]!).toBeCloseTo(first![1]!, 1)
})

test('bar charts list their categories from the bottom, unless reversed', () => {
  // Sorting by y reads the labels from the top down, so CBA means that A stands at the bottom.
  const order = (reverseCategories: boolean) =>
    draw(createChart('bar', [series([1, 2, 3])], { reverseCategories }))
      .texts()
      .filter(({ text }) => /[A-C]/.test(text))
      .sort((one, other) => one.y - other.y)
      .map(({ text }) => text)
      .join('')
  expect([order(false), order(true)]).toEqual(['CBA', 'ABC'])
})

test('crowded category labels are thinned out', () => {
  const values = Array.from({ length: 30 }, (_, index) => index)
  const labels = values.map(value => `L${value}`)
  // On a canvas of 900 by 900 these shares make a plot of 600 by 600, which leaves each of the 30
  // categories 20 pixels. Columns need more room per label than bars, hence every third label
  // against every second.
  const plotBounds: ImportedChart['plotBounds'] = [0.1, 0.1, 600 / 900, 600 / 900]
  const shown = (type: 'column' | 'bar') =>
    draw(createChart(type, [series(values)], { labels, plotBounds }), 900, 900)
      .texts()
      .filter(({ text }) => text.startsWith('L'))
  expect(shown('column').map(({ text }) => text)).toEqual(labels.filter((_, index) => index % 3 === 0))
  expect(shown('bar').map(({ text }) => text)).toEqual(labels.filter((_, index) => index % 2 === 0))
})

test('a missing value breaks a line, is bridged, or counts as zero', () => {
  // Selecting by the colour of the series keeps out grid and axis lines; what remains is the y at
  // which each piece of the line ends.
  const segments = (blanks: string) =>
    draw(createChart('line', [series([4, 2, null, 4])], { blanks }))
      .steps.filter(({ method, stroke }) => method === 'lineTo' && stroke === '#4472c4')
      .map(({ args }) => args[1])
  // With a gap only the piece from 4 to 2 is left. Bridging adds one from 2 to the last 4.
  expect(segments('gap')).toHaveLength(1)
  expect(segments('span')).toHaveLength(2)
  // With zero there are three pieces: the second ends at 0 and the third at 4, and the lower value
  // has the greater y.
  const [, low, high] = segments('zero')
  expect(low).toBeGreaterThan(high as number)
})

test('data labels stand clear of columns, and a label list silences the chart-wide setting', () => {
  // Gives the distance from the middle of the label to the top and to the bottom of the column. A
  // positive number lies outside the column, a negative one within it.
  const place = (position: string | undefined, value: number) => {
    const recorded = draw(createChart('column', [series([value], { dataLabels: [{ value: true, position }] })]))
    const [[, top, , height] = []] = recorded.boxes('#4472c4')
    // Tick labels may show the same number, but they are aligned to the right.
    const label = recorded.texts().find(({ align, text }) => align === 'center' && text === `${value}`)!
    return { above: top! - label.y, below: label.y - top! - height!, color: label.color }
  }
  for (const position of [undefined, 'outEnd']) {
    expect(place(position, 7).above).toBeGreaterThan(23 / 2)
    expect(place(position, -7).below).toBeGreaterThan(23 / 2)
  }
  expect(place('inEnd', 7).above).toBeLessThan(-23 / 2)
  // Within the blue column the label is white; outside it has the default text colour.
  expect([place('inEnd', 7).color, place('outEnd', 7).color]).toEqual(['#ffffff', '#555555'])
  // In a combined chart only the label of the line gets a rim, so exactly one text is stroked.
  const combined = [series([7], { kind: 'column' }), series([3], { kind: 'line', dataLabels: [{ value: true }] })]
  const rims = draw(createChart('combo', combined)).steps.filter(({ method }) => method === 'strokeText')
  expect(rims.map(({ args, stroke }) => [args[0], stroke])).toEqual([['3', '#ffffff']])
  // A list that holds only nulls is still a list: it wins over labelsVisible, and no label
  // appears.
  const silent = createChart('pie', [series([1, 1], { dataLabels: [null, null] })], { labelsVisible: true })
  expect(draw(silent).texts()).toEqual([])
})

test('pies count magnitudes, and their labels lie halfway out', () => {
  const chart = createChart('pie', [series([1, -1, 2])], { labelsVisible: true, firstAngle: 90 })
  const recorded = draw(chart)
  // Without a hole each slice is one arc, and the difference of its angles over a full turn is its
  // share. The magnitudes 1, 1 and 2 add up to 4, which makes two quarters and a half.
  const turns = recorded.steps
    .filter(({ method }) => method === 'arc')
    .map(({ args }) => ((args[4] as number) - (args[3] as number)) / (2 * Math.PI))
  expect(turns.map(turn => turn.toFixed(2))).toEqual(['0.25', '0.25', '0.50'])
  const [x, y, radius] = recorded.steps.find(({ method }) => method === 'arc')!.args as number[]
  expect(recorded.texts().map(({ text }) => text)).toEqual(['1', '1', '2'])
  const [first] = recorded.texts()
  expect(Math.hypot(first!.x - x!, first!.y - y!)).toBeCloseTo(radius! / 2, 0)
  // From 3 o'clock the first quarter lies at the lower right.
  expect(first!.x > x! && first!.y > y!).toBe(true)
  // In a narrow slice the label goes out to where it leaves room for its neighbours.
  const narrow = draw(createChart('pie', [series([1000, 30_000])], { labelsVisible: true })).texts()[0]!
  // The slice takes 1000 of 31,000, about 3% of the turn. The centre and radius of the first pie
  // serve here as well, since both are drawn at the same size without a legend or title.
  expect(Math.hypot(narrow.x - x!, narrow.y - y!) / radius!).toBeGreaterThan(0.7)
})

test('bubbles show sizes by their areas, and none without a size or beyond the axes', () => {
  const chart = createChart(
    'bubble',
    [series([1, 2, 3, 4, 50], { xValues: [1, 2, 3, 4, 5], sizes: [1, 4, 0, null, 4] })],
    { max: 10, xAxis: {} },
  )
  // Five points leave two circles: size 0 and size null draw none, and the value 50 lies beyond
  // the maximum of 10. Sizes 1 and 4 give radii of 1 to 2, because the area follows the size.
  const [small, large, ...others] = draw(chart)
    .steps.filter(({ method }) => method === 'arc')
    .map(({ args }) => args[2] as number)
  expect(large! / small!).toBeCloseTo(2, 1)
  expect(others).toEqual([])
})

test('the legend stands where it is asked for, stacked columns from the top down', () => {
  const all = ['甲', '乙'].map(name => series([1, 2], { name }))
  const legend = (fields: Partial<ImportedChart>) =>
    draw(createChart('column', all, fields))
      .texts()
      .filter(({ text }) => text === '甲' || text === '乙')
  // Stacked columns have their last series on top, so a legend at the side lists it first.
  expect(legend({ legend: 'r', grouping: 'stacked' }).map(({ text }) => text)).toEqual(['乙', '甲'])
  expect(legend({ legend: 'r' }).map(({ text }) => text)).toEqual(['甲', '乙'])
  expect(legend({ legend: 'tr' })).toEqual(legend({ legend: 'r' }))
  // At the bottom both names share one line.
  expect(legend({ legend: 'b' }).map(({ y }) => y)).toEqual([503, 503])
  expect(legend({})).toEqual([])
})

test('drawing stands any value that the check of the record lets through', () => {
  const types = ['column', 'bar', 'line', 'pie', 'doughnut', 'combo', 'scatter', 'bubble', 'radar'] as const
  // These are spread after the odd fields, so they stay valid and the drawing gets past them to
  // the code that uses the odd settings.
  const lists = { xValues: [1, 2, 3], sizes: [1, 2, 3], kind: 'line' as const }
  const names =
    'grouping pointColors hole firstAngle titleSize legend gap scatterStyle bubbleScale xAxis radarStyle blanks ' +
    'categoryLine valueLine valueTick min max majorUnit numberFormat secondaryAxis lineWidth trend error smooth'
  const { context } = createDrawingContext()
  // A real canvas refuses circles of negative size.
  const strict = new Proxy(context, {
    // Settings are written to the recording context itself; only arc is replaced, by a function
    // that checks the radius and draws nothing. NaN passes because a canvas ignores such a circle
    // instead of throwing.
    set: (target, name, value) => Reflect.set(target, name, value),
    get(target, name) {
      if (name !== 'arc') return Reflect.get(target, name)
      return (...[, , radius]: number[]) => expect(radius! >= 0 || Number.isNaN(radius)).toBe(true)
    },
  })
  // The huge numbers are finite and so pass for numbers, yet they overflow once multiplied or
  // squared.
  for (const odd of [null, -1e300, 1e300, 'x', {}, [], true]) {
    const fields = Object.fromEntries(names.split(' ').map(name => [name, odd]))
    for (const type of types) {
      // The second series has nothing but gaps, next to one with a single gap.
      const all = [series([1, null, 3], { ...fields, ...lists }), series([null, null, null], lists)]
      drawPptxChart(strict, { ...createChart(type, all), title: '标题', ...fields }, 900, 526)
      // A canvas without any size leaves no room for plot or labels, so subtracted margins turn
      // negative.
      drawPptxChart(strict, createChart(type, all), 0, 0)
    }
  }
})
