/*
 * Checks `readPptxChart` on small pieces of chart markup, built here as strings and read in a
 * browser page, because the reader works on a parsed XML document. The helpers nest: `points` goes
 * into `numbers` or `texts`, these into `ser`, that into `columns` or `lines`, and `plot` wraps
 * the whole. `read` sends the markup to the page and brings back the record, or undefined for a
 * refused chart. The page is opened once and shared by the tests.
 */
import { beforeAll, expect, test } from 'vitest'
import { openPart, type PartPage } from '../../testing/browser.ts'
import type { ImportedChart } from '../chart-types.ts'

let part: PartPage
beforeAll(async () => {
  part = await openPart('slides/slide-pptx-chart.ts')
})

/** Reads markup at the scale of a wide deck, with the colours as they are written. */
function read(markup: string): Promise<ImportedChart | undefined> {
  // The inner function runs in the page and sees nothing of this module, so the markup goes in as
  // an argument.
  return part.page.evaluate(markup => {
    // Broken markup doesn't throw here: the parser returns a document with an error element, which
    // the reader must refuse.
    const document = new DOMParser().parseFromString(markup, 'text/xml')
    const color = (fill: Element | undefined, fallback: unknown) =>
      fill ? `#${fill.firstElementChild!.getAttribute('val')}` : fallback
    return (
      window as unknown as { part: { readPptxChart(...args: unknown[]): ImportedChart | undefined } }
    ).part.readPptxChart(document, color, 1600 / 12_192_000)
  }, markup)
}

/** Settings as empty elements: `name=value`, separated by blanks. */
const set = (settings: string) =>
  settings
    .split(' ')
    .filter(Boolean)
    .map(setting => {
      // `delete` alone gives an element without `val`, which has to count as true, while
      // `delete=0` writes the value out.
      const [name, value] = setting.split('=')
      return value === undefined ? `<c:${name}/>` : `<c:${name} val="${value}"/>`
    })
    .join('')
const fill = (color: string) => `<a:solidFill><a:srgbClr val="${color}"/></a:solidFill>`
const shape = (content: string) => `<c:spPr>${content}</c:spPr>`
/**
 * A null writes no point, but the next one keeps its own `idx`: of 12, null, 15 only 0 and 2 are
 * written, so the reader can't count elements.
 */
const points = (values: (string | number | null)[]) =>
  values.map((value, index) => (value === null ? '' : `<c:pt idx="${index}"><c:v>${value}</c:v></c:pt>`)).join('')
const numbers = (name: string, values: (string | number | null)[], format = 'General') =>
  `<c:${name}><c:numRef><c:f>Sheet1!B2</c:f><c:numCache><c:formatCode>${format}</c:formatCode>${points(values)}</c:numCache></c:numRef></c:${name}>`
const texts = (name: string, values: (string | null)[]) =>
  `<c:${name}><c:strRef><c:strCache>${points(values)}</c:strCache></c:strRef></c:${name}>`
const ser = (values: (string | number | null)[], content = '') => `<c:ser>${content}${numbers('val', values)}</c:ser>`
/**
 * `beside` lands before the plot area, where title and legend belong. The prefixes must be bound,
 * or the XML parser rejects the markup.
 */
const plot = (plotArea: string, beside = '') =>
  `<c:chartSpace xmlns:c="c" xmlns:a="a"><c:chart>${beside}<c:plotArea>${plotArea}</c:plotArea></c:chart></c:chartSpace>`
const columns = (content: string, settings = 'barDir=col grouping=clustered') =>
  `<c:barChart>${set(settings)}${content}</c:barChart>`
const lines = (content: string, settings = 'grouping=standard') =>
  `<c:lineChart>${set(settings)}${content}</c:lineChart>`

// Sizes follow from the scale in `read`: the line width 25400 becomes 25400 * 1600 / 12192000 =
// 10/3. The missing second name becomes its position, `2`, and the two runs of the title are
// joined.
test('a column chart brings its points, look and axes', async () => {
  const record = await read(
    plot(
      columns(
        ser(
          [12, null, '1.5e1'],
          texts('tx', ['出席']) +
            shape(`${fill('112233')}<a:ln w="25400">${fill('445566')}</a:ln>`) +
            `<c:dPt>${set('idx=2')}${shape(fill('aabbcc80'))}</c:dPt>` +
            texts('cat', ['一月', null, '三月']),
        ) + set('gapWidth=80 axId=1 axId=2'),
      ) +
        `<c:catAx>${set('axId=1 delete=0')}<c:scaling>${set('orientation=maxMin')}</c:scaling></c:catAx>` +
        `<c:valAx>${set('axId=2 delete majorTickMark=out majorUnit=5')}<c:scaling>${set('max=20 min=0')}</c:scaling>` +
        `<c:majorGridlines>${shape(`<a:ln>${fill('eeeeee')}</a:ln>`)}</c:majorGridlines><c:numFmt formatCode="0%"/></c:valAx>`,
      `<c:title><c:tx><c:rich><a:p><a:pPr><a:defRPr sz="1800">${fill('ffffff')}</a:defRPr></a:pPr>` +
        `<a:r><a:rPr lang="zh-CN"/><a:t>主日</a:t></a:r><a:r><a:t>出席</a:t></a:r></a:p></c:rich></c:tx></c:title>` +
        `<c:legend>${set('legendPos=r')}</c:legend>`,
    ),
  )
  // `toEqual` passes over undefined fields, so the record may have more keys than these if they
  // hold nothing.
  expect(record).toEqual({
    type: 'column',
    labels: ['一月', '2', '三月'],
    series: [
      {
        name: '出席',
        values: [12, null, 15],
        color: '#112233',
        pointColors: [null, null, '#aabbcc80'],
        lineWidth: expect.closeTo(10 / 3),
        marker: false,
      },
    ],
    grouping: 'clustered',
    title: '主日出席',
    titleSize: expect.closeTo(30),
    titleColor: '#ffffff',
    legend: 'r',
    background: 'none',
    grid: true,
    gridColor: '#eeeeee',
    gap: 80,
    labelsVisible: false,
    labelsPercent: false,
    categoryAxis: true,
    valueAxis: false,
    hideCategoryLabels: false,
    hideValueLabels: false,
    categoryLine: null,
    valueLine: null,
    valueTick: 'out',
    min: 0,
    max: 20,
    majorUnit: 5,
    numberFormat: '0%',
    reverseCategories: true,
    categoryColor: '#555555',
    valueColor: '#555555',
  })
})

// Day 46026 is 4 January 2026 when counted from 1900; a file that counts from 1904 means a day
// 1462 days later, 5 January 2030. A missing date becomes its position, and a text stays as it is.
test('points by date have their days as names', async () => {
  const labels = async (beside: string) => {
    const chart = plot(columns(ser([1, 2, 3], numbers('cat', [46_026, null, 'Easter'], 'yyyy/m/d'))))
    // The date setting stands outside `<c:chart>`, out of reach of `plot`, so it is put in
    // afterwards.
    return (await read(chart.replace('<c:chart>', `${beside}<c:chart>`)))?.labels
  }
  expect(await labels(set('date1904=0'))).toEqual(['2026/1/4', '2', 'Easter'])
  expect(await labels(set('date1904=1'))).toEqual(['2030/1/5', '2', 'Easter'])
})

test('names in the only level of several are those of the points', async () => {
  const level = (names: string[]) => `<c:lvl>${points(names)}</c:lvl>`
  const labels = async (levels: string) => {
    const names = `<c:cat><c:multiLvlStrRef><c:multiLvlStrCache>${levels}</c:multiLvlStrCache></c:multiLvlStrRef></c:cat>`
    return (await read(plot(columns(ser([1, 2], names)))))?.labels
  }
  expect(await labels(level(['成人', '儿童']))).toEqual(['成人', '儿童'])
  // With two levels neither is taken: the points get their positions as names.
  expect(await labels(level(['成人', '儿童']) + level(['早堂']))).toEqual(['1', '2'])
})

test('a title that the program wrote by itself is the name of the only series', async () => {
  const title = async (series: string) => (await read(plot(columns(series), set('title'))))?.title
  const named = ser([1], texts('tx', ['出席']))
  // Only a single series with a name lends it to the title; two series, or one without a name,
  // give the fixed text.
  expect([await title(named), await title(named + named), await title(ser([1]))]).toEqual([
    '出席',
    'Chart Title',
    'Chart Title',
  ])
})

test('columns with lines are one chart, the columns first', async () => {
  const secondAxis = `<c:valAx>${set('axId=4')}<c:numFmt formatCode="0.0"/></c:valAx>`
  // The lines stand first in the markup, yet the columns must come first in the record and be
  // numbered 1 and 2. `lineAxis` decides whether the lines share value axis 2 or use axis 4.
  const combine = (lineAxis: string, bars?: string) =>
    read(
      plot(
        `${lines(ser([3]), `grouping=standard axId=1 ${lineAxis}`)}${columns(ser([1]) + ser([2]), bars ?? 'barDir=col axId=1 axId=2')}` +
          `<c:valAx>${set('axId=2')}</c:valAx>${secondAxis}`,
      ),
    )
  const apart = await combine('axId=4')
  expect(apart?.series.map(({ name, kind, secondary }) => [name, kind, secondary])).toEqual([
    ['Series 1', 'column', false],
    ['Series 2', 'column', false],
    ['Series 3', 'line', true],
  ])
  expect(apart?.secondaryAxis).toEqual({ numberFormat: '0.0', visible: true, color: '#555555' })
  // Axis 4 is still in the markup, but no group uses it, so it must not become the secondary axis.
  const together = await combine('axId=2')
  expect(together?.series.some(({ secondary }) => secondary)).toBe(false)
  expect(together).not.toHaveProperty('secondaryAxis')
  for (const bars of ['barDir=col grouping=stacked', 'barDir=bar', 'axId=1']) {
    expect(await combine('axId=2', bars), bars).toBeUndefined()
  }
})

test('what can’t be drawn is refused, whatever the file holds', async () => {
  // The empty text and `0x10` would be 0 and 16 under JavaScript's `Number`, so the reader has to
  // be stricter than that. The 101 points are only claimed by `ptCount`; a single value is there.
  const refused = {
    'nothing at all': '<x/>',
    'broken markup': '<c:chartSpace',
    'an empty plot': plot(''),
    'an area chart': plot(`<c:areaChart>${ser([1])}</c:areaChart>`),
    'a chart in 3-D': plot(`<c:bar3DChart>${ser([1])}</c:bar3DChart>`),
    'stacked lines': plot(lines(ser([1]), 'grouping=stacked')),
    'three groups': plot(columns(ser([1])) + lines(ser([1])) + lines(ser([1]))),
    'a pie with two series': plot(`<c:pieChart>${ser([1])}${ser([1])}</c:pieChart>`),
    '13 series': plot(columns(ser([1]).repeat(13))),
    '101 points': plot(columns(ser([1], set('ptCount=101')))),
    'no value': plot(columns(ser(['', '0x10', 'n/a']))),
    'a value out of range': plot(columns(ser([1_000_000_000]))),
  }
  for (const [name, markup] of Object.entries(refused)) expect(await read(markup), name).toBeUndefined()
})

test('labels of points, series and chart go from the general to the special', async () => {
  const general = `<c:dLbls>${set('showVal=1 dLblPos=outEnd')}</c:dLbls>`
  // Point 1 loses its label. Point 2 keeps the general settings and adds its own; its offset of -3
  // is held to -1, and `[VALUE]` stays in the text for `chartLabel` to fill.
  const own = `<c:dLbls><c:dLbl>${set('idx=1 delete=1')}</c:dLbl><c:dLbl>${set('idx=2 showCatName')}<c:layout><c:manualLayout>${set('x=0.1 y=-3')}</c:manualLayout></c:layout><c:tx><c:rich><a:t>约 </a:t><a:t>[VALUE]</a:t></c:rich></c:tx></c:dLbl></c:dLbls>`
  const record = await read(
    plot(columns(`${ser([1, 2, 3], own)}${ser([1], `<c:dLbls>${set('showVal=0')}</c:dLbls>`)}${general}`)),
  )
  const plain = { value: true, position: 'outEnd', format: 'General' }
  expect(record?.labelsVisible).toBe(true)
  // The second series has one value but three entries, one for each label of the chart.
  expect(record?.series.map(({ dataLabels }) => dataLabels)).toEqual([
    [plain, null, { ...plain, category: true, offset: [0.1, -1], text: '约 [VALUE]' }],
    [null, null, null],
  ])
})

test('points without a line stay points, and bars without a fill stay invisible', async () => {
  const noLine = shape('<a:ln w="19050"><a:noFill/></a:ln>')
  const xy = (content: string) => `<c:ser>${content}${numbers('xVal', [1, 2])}${numbers('yVal', [3, 4])}</c:ser>`
  const scatter = await read(
    plot(`<c:scatterChart>${set('scatterStyle=lineMarker')}${xy(noLine)}${xy('')}</c:scatterChart>`),
  )
  expect(scatter?.labels).toEqual(['1', '2'])
  expect(scatter?.series.map(({ hideLine, marker, xValues }) => [hideLine, marker, xValues])).toEqual([
    [true, true, [1, 2]],
    [undefined, false, [1, 2]],
  ])
  // The unfilled first series becomes fully transparent instead of taking a default colour, so the
  // bar stacked on it seems to float. The second has no fill setting and gets the second default
  // colour.
  const floating = await read(plot(columns(ser([5], shape('<a:noFill/>')) + ser([1]), 'grouping=stacked')))
  expect(floating?.series.map(({ color }) => color)).toEqual(['#ffffff00', '#ed7d31'])
})

test('pies and rings have their angles, holes and slice colours', async () => {
  const ring = async (settings: string) => {
    const slice = `<c:dPt>${set('idx=1')}${shape(fill('123456'))}</c:dPt>`
    return read(
      plot(`<c:doughnutChart>${ser([1, 2], slice)}${set(settings)}</c:doughnutChart>`, set('autoTitleDeleted=0 title')),
    )
  }
  expect(await ring('holeSize=75 firstSliceAng=30')).toMatchObject({
    hole: 0.75,
    firstAngle: 30,
    pointColors: ['#4472c4', '#123456'],
    title: 'Chart Title',
  })
  // Hole sizes are held between 0.1 and 0.9, and a missing one counts as 0.5.
  expect([(await ring('holeSize=5'))?.hole, (await ring('holeSize=95'))?.hole, (await ring(''))?.hole]).toEqual([
    0.1, 0.9, 0.5,
  ])
})

test('the plot’s own place counts when it lies within the chart', async () => {
  const place = async (settings: string) =>
    (await read(plot(`<c:layout><c:manualLayout>${set(settings)}</c:manualLayout></c:layout>${columns(ser([1]))}`)))
      ?.plotBounds
  expect(await place('xMode=edge yMode=edge x=0.1 y=0.2 w=0.5 h=0.6')).toEqual([0.1, 0.2, 0.5, 0.6])
  // Here 0.1 + 0.95 passes the right edge, so the whole place is dropped. The next two lack
  // `xMode` and `y`.
  expect(await place('xMode=edge yMode=edge x=0.1 y=0.2 w=0.95 h=0.6')).toBeUndefined()
  expect(await place('yMode=edge x=0.1 y=0.2 w=0.5 h=0.6')).toBeUndefined()
  expect(await place('xMode=edge yMode=edge x=0.1 w=0.5 h=0.6')).toBeUndefined()
})
