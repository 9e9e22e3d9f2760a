/*
 * Checks which documents `validateSlideDocument` accepts and which message it throws for the
 * others. The fixtures at the top are valid, and the fault lists spread them and spoil a detail,
 * so a failure points at that detail. `failure` turns the thrown error into a value, and
 * `pageFailure` and `objectFailure` wrap fields or one object into a whole document around it.
 * Limits are tried from both sides: the largest accepted value in the tests that must pass, the
 * next one among the faults.
 */
import { expect, test } from 'vitest'
import { newSlide } from '../slide-geometry.ts'
import { validateSlideDocument } from './document-check.ts'

const picture = new Blob(['picture'], { type: 'image/png' })
/**
 * WebM is one of the two accepted types for a background video; the faults below try Ogg.
 */
const video = new Blob(['video'], { type: 'video/webm' })
const page = newSlide('标题')
const cell = { kind: 'text', text: '' }
/**
 * Two columns by two rows, with the cells listed row by row; the table faults break this
 * agreement.
 */
const table = { columns: [1, 2], rows: [1, 1], cells: [0, 1].map(() => [{ ...cell }, { ...cell }]) }
/**
 * The null is a gap in the data and must be accepted; there are as many values as labels in
 * `chart`.
 */
const series = { name: '', color: '#4472c4', values: [1, null] }
const chart = { type: 'column', title: '', labels: ['甲', '乙'], series: [series] }
/**
 * Positions run from 0 to 100 and stand in falling order on purpose: stops needn't be sorted.
 */
const stops = [
  { position: 100, color: '#FFFFFF', opacity: 80 },
  { position: 0, color: '#000000', opacity: 0 },
]
/**
 * Imported stops differ from the ones above: offsets run from 0 to 1, and the opacity sits in the
 * last two digits of the colour.
 */
const importedStops = [
  { offset: 0, color: '#000000ff' },
  { offset: 1, color: '#FFFFFF00' },
]
/**
 * Lies exactly on the allowed edge: 1600 + 0.01 = 1600.01. The page faults widen it to 0.02, which
 * is too far.
 */
const link = { webLink: 'https://example.org', x: 1600, y: 0, width: 0.01, height: 10 }

/**
 * Returns the message instead of throwing, so that many documents can be mapped and compared at
 * once; undefined means accepted.
 */
function failure(document: unknown): string | undefined {
  try {
    validateSlideDocument(document)
    return undefined
  } catch (error) {
    return (error as Error).message
  }
}

/** What the check says of a document whose second page has the fields. */
const pageFailure = (fields: object) => failure({ title: '主日', slides: [page, { ...page, ...fields }] })
/**
 * Puts the object among the overlays, which go through the same check as the elements.
 */
const objectFailure = (object: object) => pageFailure({ overlays: [object] })

const incomplete = '第 2 页资料不完整，请重新导出文档包。'

test('accepts a document with everything on it', () => {
  const animation = {
    id: '1',
    target: 'a',
    phase: 'enter',
    effect: 'fade',
    trigger: 'click',
    direction: 'l',
    duration: 1,
    delay: 0,
  }
  // Holds many optional fields at once, some of them at the edge of what is allowed, such as the
  // inset of 1 and the tile scales 0.01 and 100. Null stands where a page may say that it has no
  // image or overlays.
  const full = {
    ...page,
    aspectRatio: '4:3',
    reveal: false,
    transition: { type: 'fade', milliseconds: 500 },
    animations: [animation, { ...animation, id: '2' }],
    image: null,
    backgroundImage: picture,
    backgroundVideo: video,
    backgroundColor: '#ABCDEF',
    backgroundGradient: { direction: 'radial', stops },
    sourceGradient: { angle: 45, stops: importedStops },
    sourceBackgroundInset: [0, -0.5, 1, 0],
    referenceWebLinks: [link],
    media: { type: 'video', blob: video, name: '' },
    additionalMedia: [{ type: 'audio', blob: video, name: '', poster: picture }],
    embeddedFonts: [{ font: `embedded:${'a'.repeat(24)}:Kai`, weight: '400', style: 'normal', blob: picture }],
    elements: [
      { kind: 'image', blob: picture },
      { kind: 'table', tableData: { ...table, merges: [{ row: 0, column: 0, rowSpan: 2, columnSpan: 1 }] } },
      { kind: 'chart', pptxChart: chart, chartImageTile: [0.01, 100] },
      { kind: 'chart', chartData: [{ label: '', value: -1 }] },
      {
        kind: 'shape',
        fillImage: picture,
        fillImageInsets: [0, 0, 0, 0],
        fillGradient: { radial: [0, 1], stops: importedStops },
      },
    ],
    overlays: null,
  }
  // Name, page count and group name are as long as they may be: 80, 500 and 50. The fault table
  // below tries 81, 501 and 51.
  const deck = {
    title: '恩'.repeat(80),
    slides: Array.from({ length: 500 }, () => full),
    groups: [{ id: 'a', name: '恩'.repeat(50) }],
    liveQueueVersion: 0,
    liveQueue: [
      { id: '1', title: '', kind: 'video', mediaId: 'm', file: null },
      { id: '2', title: '', kind: 'countdown', task: { id: 't', revision: 'r', seconds: 0 } },
      { id: '3', title: '', kind: 'hymn', state: { songId: 's', sections: [{}] } },
      { id: '4', title: '', kind: 'scripture', state: { ranges: [{ from: 3, to: 3 }], groups: [] } },
    ],
  }
  // Taken before the check, so the comparison afterwards shows that validating leaves the document
  // as it was.
  const before = structuredClone(deck)
  expect(failure(deck)).toBeUndefined()
  expect(deck).toEqual(before)
})

const deck = { title: '主日', slides: [page] }
const cue = { id: '1', title: '', kind: 'video', mediaId: 'm' }
/**
 * Runs backwards, so the scripture cue that carries it must be refused.
 */
const range = { from: 2, to: 1 }
// Each row pairs one message with the documents that must cause it. In the last row both pages of
// one document are faulty, and the message must name the first.
test.each<[string, unknown[]]>([
  [
    '文档资料无效：请确认名称和页数（1–500 页）。',
    [
      null,
      [deck],
      picture,
      { ...deck, title: ' ' },
      { ...deck, title: '恩'.repeat(81) },
      { ...deck, slides: [] },
      { ...deck, slides: Array.from({ length: 501 }, () => page) },
    ],
  ],
  ['文档页面比例无效。', [{ ...deck, aspectRatio: '4/3' }]],
  [
    '文档分组资料无效。',
    [
      { ...deck, groups: null },
      { ...deck, groups: [{ id: '', name: 'a' }] },
      { ...deck, groups: [{ id: 'a', name: 'a'.repeat(51) }] },
      {
        ...deck,
        groups: [
          { id: 'a', name: 'a' },
          { id: 'a', name: 'b' },
        ],
      },
    ],
  ],
  [
    '待播清单版本无效。',
    [
      { ...deck, liveQueueVersion: -1 },
      { ...deck, liveQueueVersion: 1.5 },
    ],
  ],
  ['待播清单资料无效。', [{ ...deck, liveQueue: {} }]],
  [
    '待播清单资料不完整，请重新导出文档包。',
    [
      [null],
      [cue, cue],
      [{ ...cue, mediaId: 1 }],
      [{ ...cue, file: 'm' }],
      [{ ...cue, kind: 'slide' }],
      [{ ...cue, kind: 'countdown', task: { id: 't', revision: 'r', seconds: Infinity } }],
      [{ ...cue, kind: 'hymn', state: { songId: 's', sections: [] } }],
      [{ ...cue, kind: 'scripture', state: { ranges: [range], groups: [] } }],
      [{ ...cue, kind: 'scripture', state: { ranges: [null], groups: [] } }],
    ].map(liveQueue => ({ ...deck, liveQueue })),
  ],
  [
    '第 1 页资料不完整，请重新导出文档包。',
    [
      { ...deck, slides: [null] },
      { ...deck, slides: [{ ...page, reveal: 'yes' }, null] },
    ],
  ],
])('tells what is wrong: %s', (message, documents) => {
  // Comparing whole lists shows at which index a document got another message, or none.
  expect(documents.map(failure)).toEqual(documents.map(() => message))
})

test('takes what pages may leave open', () => {
  // Null counts as absent for these fields, though not for all: `aspectRatio` and
  // `backgroundColor` are refused as null in the next test. The empty objects show that an object
  // needs no kind, and 5000 of them fill a list to its limit.
  const open = [
    { media: null, elements: null },
    { overlays: Array.from({ length: 5000 }, () => ({})) },
    { backgroundVideo: null },
  ]
  expect(open.map(pageFailure)).toEqual(open.map(() => undefined))
})

test('finds faults of a page', () => {
  // Some faults lie in a combination: a video without a background picture, or additional media
  // without main media, even as an empty list. 'toString' is a name that plain objects inherit, so
  // it must not pass as a known direction. The Blob among the elements is an object too, but not a
  // slide object.
  const faults = [
    { theme: undefined },
    { aspectRatio: null },
    { reveal: 'yes' },
    { transition: { type: 'fade', milliseconds: 50 } },
    { animations: [{}] },
    { image: 'picture.png' },
    { referenceWebLinks: [{ ...link, width: 0.02 }] },
    { referenceWebLinks: [{ ...link, height: 0 }] },
    { backgroundVideo: video },
    { backgroundVideo: new Blob([], { type: 'video/ogg' }), backgroundImage: picture },
    { backgroundColor: '#fff' },
    { backgroundColor: null },
    { backgroundGradient: { direction: 'toString', stops } },
    { backgroundGradient: { direction: 'down', stops: [...stops, null] } },
    { backgroundGradient: { direction: 'radial', stops, center: { x: 50.5, y: 0 } } },
    { sourceGradient: { stops: importedStops } },
    { sourceBackgroundInset: [0, 0, 0, 1.1] },
    { media: { type: 'video', blob: null } },
    { additionalMedia: [] },
    { embeddedFonts: [{}] },
    { overlays: Array.from({ length: 5001 }, () => ({})) },
    { elements: [picture] },
  ]
  // Keeps the entries that were accepted or got another message, so a failing run prints exactly
  // those.
  expect(faults.filter(fields => pageFailure(fields) !== incomplete)).toEqual([])
})

test('finds faults of an object', () => {
  // Replaces single fields of the valid table, so the rest can't be the cause of a refusal.
  const withTable = (fields: object) => ({ kind: 'table', tableData: { ...table, ...fields } })
  // Covers both cells of the first row. Moved to column 1 it would reach past the second column, a
  // second merge from the same cell overlaps it, and with both spans at 1 it merges nothing.
  const merge = { row: 0, column: 0, rowSpan: 1, columnSpan: 2 }
  const withChart = (fields: object) => ({ kind: 'chart', pptxChart: { ...chart, ...fields } })
  // Sizes are tried just past their limits: a border width of 17, a label of 81 characters and 13
  // series. The bad entry often follows a good one, so checking only the first of a list wouldn't
  // be enough.
  const faults = [
    { kind: 'image' },
    { fillImage: null },
    { fillGradient: { angle: 0, stops: importedStops.slice(1) } },
    { fillGradient: { angle: 0, stops: [importedStops[0], null] } },
    { chartImageTile: [0, 1] },
    { kind: 'table' },
    withTable({ columns: [1, 0] }),
    withTable({ rows: [1] }),
    withTable({ cells: [[cell, cell], [cell]] }),
    withTable({
      cells: [
        [cell, cell],
        [cell, { kind: 'text' }],
      ],
    }),
    withTable({
      cells: [
        [cell, cell],
        [cell, { ...cell, fillGradient: {} }],
      ],
    }),
    withTable({ merges: [{ ...merge, column: 1 }] }),
    withTable({ merges: [merge, { ...merge, rowSpan: 2, columnSpan: 1 }] }),
    withTable({ merges: [{ ...merge, columnSpan: 1 }] }),
    withTable({ border: { mode: 'grid', color: '#000000', pattern: 'solid', width: 17 } }),
    { kind: 'chart' },
    { kind: 'chart', chartData: [] },
    { kind: 'chart', chartData: [{ label: '甲'.repeat(81), value: 1 }] },
    { kind: 'chart', chartData: [{ label: '甲', value: 1e9 }] },
    withChart({ type: 'area' }),
    withChart({ type: 'combo' }),
    withChart({ type: 'scatter' }),
    withChart({ plotBounds: null }),
    withChart({ labels: ['甲'] }),
    withChart({ series: [{ ...series, pointColors: ['red', null] }] }),
    withChart({ series: [{ ...series, dataLabels: [{ offset: [1.5, 0] }, null] }] }),
    withChart({ series: Array.from({ length: 13 }, () => series) }),
  ]
  expect(faults.filter(object => objectFailure(object) !== incomplete)).toEqual([])
  // The counterpart to the faults: the unspoiled chart and the table with one merge pass, so the
  // refusals above come from the changed fields.
  expect(objectFailure(withChart({}))).toBeUndefined()
  expect(objectFailure(withTable({ merges: [merge] }))).toBeUndefined()
})
