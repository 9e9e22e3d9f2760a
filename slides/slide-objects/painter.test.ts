import { beforeAll, expect, test } from 'vitest'
import { openSlides, picture } from '../../testing/slides.ts'
import type { SlideObject } from '../types.ts'

let slides: Awaited<ReturnType<typeof openSlides>>
beforeAll(async () => {
  slides = await openSlides()
})

const none = '#00000000'
const box = { kind: 'shape', x: 20, y: 20, width: 100, height: 60, fill: '#ff0000' } as const
const image = { ...box, kind: 'image', fill: undefined } as const
const line = { ...box, shape: 'line', lineHorizontal: true, stroke: '#0000ff', strokeWidth: 4 } as const

const wideWords = {
  text: 'm'.repeat(20),
  pptxText: true,
  wrap: false,
  style: { size: 40, color: '#00ff00', highlight: '#00ff00' },
}

const highWords = { ...wideWords, wrap: true }

const verseNumber = { baseline: 0.3, color: '#00ff00', highlight: '#00ff00' }

type Look = [name: string, object: Partial<SlideObject>, colors: Record<string, string>]
const looks: Look[] = [
  ['a box', {}, { '25,25': '#ff0000', '15,25': none }],
  ['a hidden box', { hidden: true }, { '70,50': none }],
  ['a turned box', { rotation: 90 }, { '25,50': none, '70,5': '#ff0000' }],
  ['round corners', { cornerRadius: 60 }, { '22,22': none, '70,50': '#ff0000' }],
  ['an unknown shape', { shape: 'constructor' }, { '22,22': '#ff0000' }],
  ['a shape of the catalog', { shape: 'donut' }, { '70,50': none, '30,50': '#ff0000' }],
  ['an icon, which has no inside', { shape: 'icon-target', stroke: '#0000ff', strokeWidth: 1 }, { '90,38': none }],
  ['an imported outline', { pptxPath: 'M0 0H12V24H0Z' }, { '30,30': '#ff0000', '100,30': none }],
  ['imported words that are wider than their box', wideWords, { '180,50': '#00ff00' }],
  ['imported words that are higher than their box', highWords, { '70,105': '#00ff00' }],
  ['own words that are higher than their box', { ...highWords, pptxText: false }, { '70,105': '#00ff00' }],
  [
    'own words in a table, which would run into the next row',
    {
      kind: 'table',
      tableData: { columns: [1], rows: [1], cells: [[{ ...highWords, kind: 'text', pptxText: false }]] },
    },
    { '70,50': '#00ff00', '70,105': none },
  ],
  ['words that are to be cut off', { ...wideWords, pptxClipText: true }, { '110,50': '#00ff00', '180,50': none }],
  [
    'letters with an outline below them',
    { text: 'l', style: { size: 60, color: '#00ff00', textOutline: { color: '#0000ff', width: 20 } } },
    { '35,50': '#00ff00', '42,50': '#0000ff' },
  ],
  [
    'the raised number of a verse, marked as high as its words',
    { text: '16', paragraphs: [{ runs: [{ text: '16', style: verseNumber }] }] },
    { '30,26': '#ff0000', '30,66': '#00ff00' },
  ],
  ['a half of a mirrored outline', { pptxPath: 'M0 0H12V24H0Z', flipH: true }, { '30,30': none, '100,30': '#ff0000' }],
  [
    'a gradient without a shadow, which shows what lies beneath',
    {
      fillGradient: {
        angle: 0,
        stops: [
          { offset: 0, color: '#00ff0000' },
          { offset: 1, color: '#00ff0000' },
        ],
      },
    },
    { '70,50': none },
  ],
  [
    'a gradient with a shadow, on its first colour',
    {
      fillGradient: {
        angle: 0,
        stops: [
          { offset: 0, color: '#00ff00ff' },
          { offset: 1, color: '#00ff0000' },
        ],
      },
      outerShadow: { color: '#000000', blur: 0, x: 10, y: 10 },
    },
    { '70,50': '#00ff00', '125,85': '#000000' },
  ],
  [
    'fills that no check has seen',
    { fillPattern: { preset: { toString: 7 } }, fillGradient: { stops: 'x' } } as never,
    { '70,50': '#ff0000' },
  ],
  [
    'a picture fill that cannot be read',
    { fillImage: picture('broken'), stroke: '#0000ff', strokeWidth: 4 },
    { '70,50': none, '20,50': '#0000ff' },
  ],
  [
    'a cropped picture',
    { ...image, blob: picture('red', 'lime'), crop: { left: 0.5, top: 0, right: 0, bottom: 0 } },
    { '25,50': '#00ff00' },
  ],
  [
    'a picture in an ellipse',
    { ...image, blob: picture('red'), imageMask: 'ellipse', outerShadow: { color: '#000', blur: 0, x: 20, y: 20 } },
    { '22,22': none, '70,50': '#ff0000', '130,90': none },
  ],
  [
    'a translucent picture, as translucent as its border',
    { ...image, blob: picture('blue'), opacity: 0.5, stroke: '#0000ff', strokeWidth: 10 },
    { '70,50': '#0000ff80', '25,50': '#0000ff80' },
  ],
  [
    'a dashed line of the catalog',
    { ...line, shape: 'dashLine', borderPattern: 'dotted', strokeWidth: 2 },
    { '24,50': '#0000ff', '27,50': '#0000ff' },
  ],
  [
    'a level line without a height of its own',
    { ...line, lineHorizontal: false, height: 1, strokeWidth: 1 },
    { '22,20': '#0000ff', '118,20': '#0000ff' },
  ],
  [
    'an upright line without a width of its own',
    { ...line, lineHorizontal: false, width: 1, strokeWidth: 1 },
    { '20,22': '#0000ff', '20,78': '#0000ff' },
  ],
  [
    'a connector with an arrow that ends in a point',
    { ...line, strokeWidth: 12, connectorEnds: ['none', 'triangle'] },
    { '22,45': '#0000ff', '118,45': none, '90,42': '#0000ff' },
  ],
  [
    'a connector that ends in a round dot',
    { ...line, strokeWidth: 12, connectorEnds: ['none', 'oval'] },
    { '85,45': '#0000ff', '105,40': '#0000ff', '119,45': none },
  ],
]

test('draws objects with their looks', async () => {
  const found: Look[] = []
  for (const [name, object, colors] of looks) {
    const at = Object.keys(colors).map(place => place.split(',').map(Number) as [number, number])
    const { pixels, openPictures, error } = await slides.draw({ objects: [{ ...box, ...object }], at })
    expect({ name, error, openPictures }).toEqual({ name, error: undefined, openPictures: 0 })
    found.push([name, object, Object.fromEntries(at.map((place, index) => [place.join(), pixels[index]!]))])
  }
  expect(found).toEqual(looks)
})

test('leaves out a picture that cannot be read and draws the rest', async () => {
  const objects = [
    { ...image, blob: picture('broken'), stroke: '#0000ff', strokeWidth: 10 },
    { ...box, x: 200 },
  ]
  const { pixels, error } = await slides.draw({
    objects,
    at: [
      [22, 22],
      [210, 30],
    ],
  })
  expect({ pixels, error }).toEqual({ pixels: [none, '#ff0000'], error: undefined })
})

test('draws the lines and cells of a table on whole pixels at any scale', async () => {
  const cell = { kind: 'text', text: '', fill: '#00ff00' } as const
  const table = {
    ...box,
    kind: 'table',
    width: 101,
    tableData: {
      columns: [1, 1],
      rows: [1],
      cells: [[cell, cell]],
      border: { mode: 'grid', color: '#0000ff', pattern: 'solid', width: 1 },
    },
  } satisfies SlideObject
  // The middle of the table lies at 42.3 pixels, its upper edge at 12.
  const row = Array.from({ length: 8 }, (_, index): [number, number] => [39 + index, 25])
  const { pixels } = await slides.draw({ objects: [table], scale: 0.6, at: row })
  expect(pixels.filter(color => color !== '#00ff00')).toEqual(['#0000ff'])

  const whole = await slides.draw({
    objects: [{ ...table, x: 0, y: 0, width: 300, height: 150 }],
    at: [
      [0, 20],
      [299, 20],
      [20, 0],
      [20, 149],
    ],
  })
  expect(whole.pixels).toEqual(Array(4).fill('#0000ff'))
})

test('shows clocks and timers in place of their text', async () => {
  const widget = { kind: 'text', x: 0, y: 0, width: 290, height: 80, text: '旧', style: { size: 20 } } as const
  const started = Date.now() - 100_000
  const overlays: SlideObject[] = [
    { ...widget, widget: 'timer' },
    { ...widget, widget: 'timer', duration: 90 },
    { ...widget, widget: 'timer', duration: 7300 },
    { ...widget, widget: 'clock' },
  ]
  const page = { title: '', body: '', theme: 'light', layout: 'center', overlays }
  const running = await slides.draw({ slide: { ...page, widgetStartedAt: started } })
  expect(running.texts.map(({ text }) => text)).toEqual([
    expect.stringMatching(/^08:(20|19)$/),
    '00:00',
    expect.stringMatching(/^(120:00|119:59)$/),
    expect.stringMatching(/^\d\d:\d\d:\d\d$/),
  ])
  const waiting = await slides.draw({ slide: page })
  expect(waiting.texts[0]!.text).toBe('10:00')
})

test('draws text in runs, readable on mirrored shapes, and notes its links', async () => {
  const text = {
    ...box,
    width: 400,
    text: 'ab c',
    style: { size: 20, color: 'no colour' },
    paragraphs: [
      {
        runs: [
          { text: 'ab ', style: { color: '#0000ff' } },
          { text: 'c', style: { webLink: 'https://example.org' } },
        ],
      },
    ],
  } satisfies SlideObject
  const slide = { title: '', body: '', theme: 'light', layout: 'center' }
  const plain = await slides.draw({ slide: { ...slide, overlays: [text] }, scale: 0.5 })
  expect(plain.texts.map(({ text, color }) => [text, color])).toEqual([
    ['ab ', '#0000ff'],
    ['c', '#20253b'],
  ])
  const [region] = plain.page.slideLinkRegions!
  expect(region).toMatchObject({ webLink: 'https://example.org', text: 'c', height: 24, rotation: 0 })
  expect(region!.x).toBeCloseTo(plain.texts[1]!.x * 2)

  const flipped = { ...text, flipH: true, pptxText: true, pptxUnflipTextH: true }
  const mirrored = await slides.draw({ slide: { ...slide, overlays: [flipped] } })
  expect(mirrored.texts.map(({ x }) => Math.round(x))).toEqual(plain.texts.map(({ x }) => Math.round(x * 2)))
  const whole = { ...wideWords, style: { size: 40, webLink: 'https://example.org' } }
  const wide = await slides.draw({ slide: { ...slide, overlays: [{ ...box, ...whole }] } })
  expect(wide.page.slideLinkRegions![0]!.width).toBeGreaterThan(400)
  const hidden = await slides.draw({ slide: { ...slide, overlays: [{ ...text, hidden: true }] } })
  expect(hidden.page.slideLinkRegions).toEqual([])
})

test('marks the words of a line without gaps between their runs', async () => {
  const runs = [...'illicit'].map((text, index) => ({
    text,
    style: { size: 17, color: '#00ff00', highlight: '#00ff00', underline: index % 2 > 0 },
  }))
  const row = Array.from({ length: 24 }, (_, index): [number, number] => [30 + index, 36])
  const { pixels } = await slides.draw({ objects: [{ ...box, text: 'illicit', paragraphs: [{ runs }] }], at: row })
  expect(new Set(pixels)).toEqual(new Set(['#00ff00']))
})

test('raises and lowers letters from the feet of their line', async () => {
  const at = Array.from({ length: 600 }, (_, index): [number, number] => [10 + 5 * (index % 5), Math.floor(index / 5)])
  const feetWith = async (baseline: number) => {
    const letter: SlideObject = { ...box, x: 0, y: 0, fill: undefined, text: 'H', style: { size: 80, baseline } }
    const { pixels } = await slides.draw({ objects: [{ ...letter, height: 120 }], at })
    return Math.max(...at.map(([, y], index) => (pixels[index] === none ? 0 : y)))
  }
  const feet = await feetWith(0)
  expect(Math.abs(feet - (await feetWith(0.3)) - 24)).toBeLessThan(3)
  expect(Math.abs((await feetWith(-0.25)) - feet - 20)).toBeLessThan(3)
})

test('uses the decoder of an animation and leaves its pictures and the context to it', async () => {
  const left = await slides.page.evaluate(
    async json => {
      const { part, readRecord } = window as unknown as import('../../testing/slides.ts').SlidesPage
      const objects: SlideObject[] = await readRecord(JSON.parse(json))
      const context: import('../slide-objects.ts').DrawingContext = document.createElement('canvas').getContext('2d')!
      const decoded: ImageBitmap[] = []
      context.animationBitmap = async blob => {
        decoded.push(await createImageBitmap(blob))
        return decoded.at(-1)!
      }
      context.elementAnimations = new Map([['gone', { opacity: 0 }]])
      context.globalAlpha = 0.5
      await part.drawObjects(context, objects)
      const { globalAlpha, fillStyle } = context
      const { a, e } = context.getTransform()
      const widths = decoded.map(({ width }) => width)
      for (const bitmap of decoded) bitmap.close()
      return { widths, globalAlpha, fillStyle, a, e }
    },
    JSON.stringify([
      { ...image, blob: picture('red') },
      { ...image, id: 'gone', blob: picture('red') },
      { ...box, rotation: 5 },
    ]),
  )
  expect(left).toEqual({ widths: [40], globalAlpha: 0.5, fillStyle: '#000000', a: 1, e: 0 })
})
