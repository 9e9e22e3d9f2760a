import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { objectTextOverflow } from '../slides/slide-text.ts'
import { openPart, type PartPage } from '../testing/browser.ts'
import type * as Part from '../testing/import-part.ts'
import { makePdf, type PdfPageMarkup } from '../testing/pdf.ts'
import { servePdfRenderer } from '../testing/pdf-renderer.ts'
import { makePng, makePptx, type PartMarkup, place, shape, solid } from '../testing/pptx.ts'
import { createTextContext } from '../testing/text-context.ts'

declare const part: typeof Part

let opened: PartPage
beforeAll(async () => {
  opened = await openPart('testing/import-part.ts', { handle: servePdfRenderer })
})

type Conversions = Partial<Record<'pdf' | 'pptx', Uint8Array>>

async function runImport(name: string, bytes: Uint8Array, conversions: Conversions = {}) {
  const encode = (content: Uint8Array) => Buffer.from(content).toString('base64')
  const converted = Object.fromEntries(Object.entries(conversions).map(([output, file]) => [output, encode(file)]))
  const given = [{ name, content: encode(bytes) }, converted] as const
  return opened.page.evaluate(([file, conversions]) => part.runImport(file, conversions), given)
}

async function importFile(name: string, bytes: Uint8Array, conversions?: Conversions) {
  const { document, error, progress } = await runImport(name, bytes, conversions)
  if (!document) throw new Error(error)
  return { ...document, progress }
}

const colors = ['1 0 0', '0 1 0', '0 0 1', '1 0 1']
const coloredPages = (count: number) =>
  makePdf(colors.slice(0, count).map(color => ({ content: `${color} rg 0 0 960 540 re f` })))

const texts = {
  pending: '本页的旧式图片格式需要从原稿画面提取预览。',
  restored: '本页的旧式图片已从原稿画面恢复。',
  original: '此页默认显示原稿画面，可切换到可编辑内容。',
  editable: '此页保留可编辑画面以播放动画、音视频或使用文字链接。',
  collision: '此页文字可能与相邻对象重叠，请核对原稿。',
}

/** A picture in a format of old programs, which only the original page can show. */
const oldPicture = (name: string, left = 100) =>
  `<p:pic><p:nvPicPr><p:cNvPr id="${left}" name="${name}"/></p:nvPicPr><p:blipFill><a:blip r:embed="emf"/></p:blipFill><p:spPr>${place(left, 100, 200, 100)}</p:spPr></p:pic>`
const files = { 'ppt/media/a.emf': 'x' }
const targets = { emf: 'image ../media/a.emf' }

test('old pictures come from the original page, whichever pages the converter leaves out', async () => {
  const deck = await makePptx({
    slides: [
      { shapes: oldPicture('one') + oldPicture('outside', 2000), targets },
      { shapes: oldPicture('hidden'), targets, root: 'show="0"' },
      { shapes: shape('plain') },
      { shapes: oldPicture('moving'), targets, after: '<p:transition><x:morph xmlns:x="x"/></p:transition>' },
    ],
    files,
  })
  async function look(pages: number) {
    const { slides, progress } = await importFile('主日.PPTX', deck, { pdf: coloredPages(pages) })
    const looks = slides.map(({ sourceMode, referenceImage, elements, conversionWarnings }) => ({
      mode: sourceMode,
      picture: referenceImage,
      objects: elements!.map(({ name, kind, blob }) => [name, kind, blob]),
      warnings: conversionWarnings,
    }))
    return { looks, progress: progress.slice(2) }
  }
  const crop = (name: string, color: string) => [name, 'image', `image/png 240 × 120 ${color}`]
  const plain = { mode: 'elements', picture: undefined, objects: [['plain', 'shape', undefined]], warnings: [] }
  const lost = { mode: 'elements', picture: undefined, objects: [], warnings: [texts.pending] }

  const whole = await look(4)
  expect(whole.looks).toEqual([
    {
      mode: 'original',
      picture: 'image/webp 1600 × 900 #f00',
      objects: [crop('one', '#f00')],
      warnings: [texts.pending, texts.restored, texts.original],
    },
    {
      mode: 'original',
      picture: 'image/webp 1600 × 900 #0f0',
      objects: [crop('hidden', '#0f0')],
      warnings: [texts.restored, texts.original],
    },
    plain,
    {
      mode: 'elements',
      picture: 'image/webp 1600 × 900 #f0f',
      objects: [crop('moving', '#f0f')],
      warnings: [texts.restored, texts.editable],
    },
  ])
  expect(whole.progress).toEqual([1, 2, 4].map(page => `正在生成原稿画面 ${page} / 4…`))

  const withoutHidden = await look(3)
  expect(withoutHidden.looks.map(({ objects }) => objects)).toEqual([
    [crop('one', '#f00')],
    [],
    plain.objects,
    [crop('moving', '#00f')],
  ])
  expect((await look(2)).looks).toEqual([lost, lost, plain, lost])
})

test('a trifle, or what the master lacks, leaves a page editable', async () => {
  const blurred = shape('blurred', { properties: '<a:effectLst><a:blur/></a:effectLst>' })
  const gear = shape('gear', { properties: '<a:prstGeom prst="gear6"/>' })
  const pages = async (slides: string[], master = '') => {
    const deck = await makePptx({ slides, master: { shapes: master + oldPicture('logo'), targets }, files })
    const imported = await importFile('主日.pptx', deck, { pdf: coloredPages(slides.length) })
    return imported.slides.map(({ sourceMode, referenceImage, elements }) => [
      sourceMode,
      !!referenceImage,
      elements!.map(({ name, kind }) => `${name} ${kind}`),
    ])
  }
  expect(await pages([blurred, gear], gear)).toEqual([
    ['elements', true, ['logo image', 'blurred shape']],
    ['original', true, ['logo image']],
  ])
})

test('a panel of the master that shows the background through asks for the original where light words could be lost', async () => {
  const panel = shape('panel').replace('<p:sp>', '<p:sp useBgFill="1">')
  const gradient = (...colors: string[]) => {
    const stops = colors.map((color, index) => `<a:gs pos="${index}00000"><a:srgbClr val="${color}"/></a:gs>`)
    return `<a:gradFill><a:gsLst>${stops.join('')}</a:gsLst><a:lin ang="0"/></a:gradFill>`
  }
  const fills = [gradient('000066', '660000'), gradient('ffffff', 'ccddee'), solid('000066')]
  const slides = fills.map(fill => ({ background: `<p:bg><p:bgPr>${fill}</p:bgPr></p:bg>` }))
  const deck = await makePptx({ slides, master: { shapes: panel } })
  const imported = await importFile('主日.pptx', deck, { pdf: coloredPages(3) })
  expect(imported.slides.map(({ sourceMode }) => sourceMode)).toEqual(['original', 'elements', 'elements'])
})

test('words on an old picture show the original page, also when it moves: they would stand there twice', async () => {
  const page: PartMarkup = {
    shapes: shape('text', { properties: place(100, 100, 600, 100), text: 'Living waters' }),
    after: '<p:transition><x:morph xmlns:x="x"/></p:transition>',
  }
  const show = async (left: number, baseline = 420) => {
    const deck = await makePptx({ slides: [page], master: { shapes: oldPicture('picture', left), targets }, files })
    const original = makePdf([{ content: `BT /F1 20 Tf 100 ${baseline} Td (Living waters) Tj ET` }])
    return (await importFile('主日.pptx', deck, { pdf: original })).slides[0]
  }
  expect(await show(100)).toMatchObject({
    sourceMode: 'original',
    conversionWarnings: [texts.restored, texts.original],
  })
  // The letters stand below the picture, and reach into it.
  expect(await show(100, 390)).toMatchObject({ sourceMode: 'original' })
  // Beside the words, but within their box.
  expect(await show(500)).toMatchObject({ sourceMode: 'elements', conversionWarnings: [texts.restored] })
})

const tight = place(100, 100, 300, 60)
/** A text that is larger than its box, above a filled shape. */
const collidingPage = (link = ''): PartMarkup => ({
  shapes:
    shape('text', {
      properties: tight,
      text: `<a:p><a:r><a:rPr sz="4000">${link}</a:rPr><a:t>Living waters, living waters</a:t></a:r></a:p>`,
    }) + shape('box', { properties: place(100, 120, 300, 100) + solid('ff0000') }),
  targets: { web: 'hyperlink https://example.org/a' },
})

const frame = (content: string) =>
  `<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="5" name="表"/></p:nvGraphicFramePr>${place(0, 0, 200, 120).replaceAll('a:xfrm', 'p:xfrm')}<a:graphic><a:graphicData>${content}</a:graphicData></a:graphic></p:graphicFrame>`
const row = (text: string) =>
  `<a:tr h="100000"><a:tc><a:txBody><a:bodyPr/><a:p><a:r><a:t>${text}</a:t></a:r></a:p></a:txBody><a:tcPr/></a:tc></a:tr>`
/** Its first row is too low for the words. */
const crampedTable = frame(
  `<a:tbl><a:tblGrid><a:gridCol w="1"/></a:tblGrid>${row('Living waters, living waters')}${row('')}</a:tbl>`,
)

test('without a converter a PPTX stays editable and says what to check', async () => {
  const deck = await makePptx({ slides: [crampedTable, collidingPage()] })
  const { slides, importSource, groups, progress } = await importFile('主日.pptx', deck)
  expect(slides.map(({ sourceMode, needsOriginal }) => [sourceMode, needsOriginal])).toEqual([
    ['elements', true],
    ['elements', true],
  ])
  expect(slides[0]!.conversionWarnings).toEqual(['此页重新分配了表格行高，原稿画面可供核对。'])
  expect(slides[1]!.conversionWarnings).toContain(texts.collision)
  expect(JSON.stringify(slides)).not.toMatch(
    /textCollisions|tableRowMinimumScale|referenceCrop|preferOriginal|showsOriginal/,
  )
  expect(importSource).toMatchObject({ filename: '主日.pptx', extension: '.pptx', notes: [], elementConversion: true })
  expect(groups).toBeUndefined()
  expect(progress).toEqual(['正在读取 PPTX 文本框、图片与形状…', '正在尝试保留复杂页面的原稿画面…'])
})

const annotation = (address: string, rect = '96 270 480 540') =>
  `/Subtype /Link /Rect [${rect}] /A << /S /URI /URI (${address}) >>`
const link = '<a:hlinkClick r:id="web"/>'
const words = 'BT /F1 20 Tf 100 100 Td (Living waters, living waters) Tj ET'
const region = { x: 160, y: 0, width: 640, height: 450, webLink: 'https://example.org/a' }
test.each([
  ['the same link', link, [annotation('https://example.org/a'), annotation('https://example.org/b')], [region]],
  ['no links at all', '', [annotation('https://example.org/b')], []],
  ['a link that hangs over', link, [annotation('https://example.org/a', '96 270 480 900')], [region]],
  ['another link', link, [annotation('https://example.org/b')], undefined],
  ['a sign-in', link, [annotation('https://me:secret@example.org/a')], undefined],
  [
    'a link after 500 others',
    link,
    [...Array(500).fill('/Subtype /Text'), annotation('https://example.org/a')],
    undefined,
  ],
])('a page shows its original when that has its links: %s', async (_, link, annotations, links) => {
  const deck = await makePptx({ slides: [collidingPage(link)] })
  const { slides } = await importFile('主日.pptx', deck, { pdf: makePdf([{ content: words, annotations }]) })
  expect(slides[0]).toMatchObject({ sourceMode: links ? 'original' : 'elements' })
  expect(slides[0]!.referenceWebLinks).toEqual(links)
  expect(slides[0]!.conversionWarnings!.at(-1)).toBe(links ? texts.original : texts.editable)
})

test('a page that our own objects show in another way shows its original', async () => {
  const bulleted = (bullet: string) =>
    shape('text', { text: `<a:p><a:pPr>${bullet}</a:pPr><a:r><a:t>Living waters</a:t></a:r></a:p>` })
  const softPicture = `<p:pic><p:nvPicPr><p:cNvPr id="7" name="soft"/></p:nvPicPr><p:blipFill><a:blip r:embed="png"/></p:blipFill><p:spPr>${place(100, 100, 200, 100)}<a:prstGeom prst="ellipse"/><a:effectLst><a:softEdge rad="91440"/></a:effectLst></p:spPr></p:pic>`
  const movedLabel =
    '<c:dLbls><c:dLbl><c:idx val="0"/><c:layout><c:manualLayout/></c:layout></c:dLbl></c:dLbls><c:val><c:numLit><c:pt idx="0"><c:v>3</c:v></c:pt></c:numLit></c:val>'
  const pages: [warning: string, markup: PartMarkup][] = [
    ['此页重新分配了表格行高，原稿画面可供核对。', { shapes: crampedTable }],
    [
      '此页部分文字超出文本框，请核对原稿。',
      { shapes: shape('text', { text: '<a:p><a:r><a:rPr sz="8000"/><a:t>Living waters</a:t></a:r></a:p>' }) },
    ],
    [
      '本页有使用柔化边缘的非矩形图片，请核对原稿画面。',
      { shapes: softPicture, targets: { png: 'image ../media/a.png' } },
    ],
    ['本页含暂不支持的图片项目符号，请核对原稿画面。', { shapes: bulleted('<a:buBlip/>') }],
    [
      '本页包含依赖专用字体的项目符号，请核对原稿画面。',
      { shapes: bulleted('<a:buFont typeface="Wingdings"/><a:buChar char="\uf021"/>') },
    ],
    [
      '本页含带有自定义标注的图表，请核对原稿画面。',
      { shapes: frame('<c:chart xmlns:c="c" r:id="chart"/>'), targets: { chart: 'chart ../charts/a.xml' } },
    ],
  ]
  const deck = await makePptx({
    slides: pages.map(([, markup]) => markup),
    files: {
      'ppt/media/a.png': makePng(4, 4, [9, 9, 9]),
      'ppt/charts/a.xml': `<c:chartSpace xmlns:c="c"><c:chart><c:plotArea><c:pieChart><c:ser>${movedLabel}</c:ser></c:pieChart></c:plotArea></c:chart></c:chartSpace>`,
    },
  })
  const { slides } = await importFile('主日.pptx', deck, { pdf: makePdf(pages.map(() => ({ content: words }))) })
  expect(slides.map(({ sourceMode, conversionWarnings }) => [sourceMode, conversionWarnings])).toEqual(
    pages.map(([warning]) => ['original', [warning, texts.original]]),
  )
})

test('a page whose texts fit once they are smaller shows them, with its original to compare', async () => {
  const large = (text: string) => `<a:p><a:r><a:rPr sz="4000"/><a:t>${text}</a:t></a:r></a:p>`
  const running = shape('text', { properties: place(100, 100, 300, 200), text: large('Living') + large('waters') })
  // One below another, in boxes that are high enough in the deck's own font.
  const smartTexts = [100, 160]
    .map(top =>
      shape('text', {
        properties: place(100, top, 300, 60),
        text: large('Living'),
        body: '<a:bodyPr anchor="ctr"><a:noAutofit/></a:bodyPr>',
      }),
    )
    .join('')
  const deck = await makePptx({
    slides: [
      shape('text', { properties: tight, text: large('Living') }),
      running + shape('box', { properties: place(100, 209, 300, 100) + solid('ff0000') }),
      {
        shapes: frame('<dgm:relIds xmlns:dgm="d" r:dm="data"/>'),
        targets: { data: 'diagramData ../diagrams/data.xml', drawing: 'diagramDrawing ../diagrams/drawing.xml' },
      },
    ],
    files: {
      'ppt/diagrams/data.xml': '<d><dataModelExt relId="drawing"/></d>',
      'ppt/diagrams/drawing.xml': `<d xmlns:p="p" xmlns:a="a"><spTree>${smartTexts}</spTree></d>`,
    },
  })
  const original = makePdf(Array(3).fill({ content: words }))
  const { slides } = await importFile('主日.pptx', deck, { pdf: original })
  expect(slides.map(({ sourceMode, conversionWarnings }) => [sourceMode, conversionWarnings])).toEqual([
    ['elements', ['此页部分文字超出文本框，请核对原稿。']],
    ['elements', [texts.collision]],
    ['elements', ['此页部分文字超出文本框，请核对原稿。']],
  ])
  expect(slides.map(({ referenceImage }) => referenceImage)).not.toContain(undefined)
  const [overflowing, colliding] = slides.map(({ elements }) => elements![0]!)
  expect(overflowing!.pptxAutoFit).toBe(true)
  // Both lines end above the box, which begins 131 below the text's own.
  expect(colliding!.style!.size! * 1.2 * 2).toBeLessThan(131)
})

test('words that only leave their own box are shown there', async () => {
  const text = (top: number, height: number, size = 2800, body = '<a:bodyPr anchor="ctr"/>', fill = '') =>
    shape('text', {
      properties: place(100, top, 200, height) + fill,
      text: `<a:p><a:r><a:rPr sz="${size}"/><a:t>Living waters</a:t></a:r></a:p>`,
      body,
    })
  const tabbed = (text: string) => shape('list', { properties: place(600, 100, 400, 100), text })
  const panel = (top: number, height: number) =>
    shape('panel', { properties: place(90, top, 220, height) + solid('003366') })
  const pages: [name: string, mode: string, shapes: string][] = [
    ['a page number in a low box', 'elements', text(700, 18, 1200)],
    ['one at the edge of the page', 'elements', text(732, 18, 1200)],
    ['two lines in a box for one', 'elements', text(300, 30)],
    ['words over the edge of the page', 'original', text(715, 30)],
    ['words on other words', 'original', text(300, 30) + text(325, 100)],
    ['words on others that were drawn before', 'original', text(325, 100) + text(300, 30)],
    ['words beside the colour of their box', 'original', text(300, 30, 2800, '<a:bodyPr/>', solid('003366'))],
    ['words beside the panel below their box', 'original', panel(290, 50) + text(300, 30)],
    ['words beside their box on a panel', 'elements', panel(250, 150) + text(300, 30)],
    ['words that are too wide', 'original', text(300, 100, 5000, '<a:bodyPr wrap="none"/>')],
    ['two lines in a box for one, and a list in columns', 'original', text(300, 30) + tabbed('Amen\tAll')],
    ['two lines in a box for one, and a tab that nothing follows', 'elements', text(300, 30) + tabbed('Amen\t')],
    ['a list in columns', 'elements', tabbed('Amen\tAll')],
  ]
  const deck = await makePptx({ slides: pages.map(([, , shapes]) => shapes) })
  const { slides } = await importFile('主日.pptx', deck, { pdf: makePdf(pages.map(() => ({ content: words }))) })
  expect(slides.map(({ sourceMode }, index) => [pages[index]![0], sourceMode])).toEqual(
    pages.map(([name, mode]) => [name, mode]),
  )
  expect(slides[0]).toMatchObject({
    referenceImage: expect.anything(),
    conversionWarnings: ['此页部分文字超出文本框，请核对原稿。'],
  })
})

test('rows of a table grow with words that have no room in its frame', async () => {
  const rows = row('Living waters, living waters').repeat(3)
  const table = frame(`<a:tbl><a:tblGrid><a:gridCol w="1"/></a:tblGrid>${rows}</a:tbl>`)
  const { slides } = await importFile('主日.pptx', await makePptx({ slides: [table] }))
  const { height, tableData } = slides[0]!.elements![0]!
  // Two lines each, where the frame has 48 for a row.
  expect(Math.min(...tableData!.rows)).toBeGreaterThan(100)
  expect(height).toBeGreaterThan(300)
})

test('a chart that says more than ours shows its original', async () => {
  const numbers = (format: string) =>
    `<c:cat><c:numRef><c:numCache><c:formatCode>${format}</c:formatCode><c:pt idx="0"><c:v>2026</c:v></c:pt></c:numCache></c:numRef></c:cat>`
  const title = '<c:title><c:tx><c:rich><a:t xmlns:a="a">Members</a:t></c:rich></c:tx></c:title>'
  const values = (name: string) => `<c:${name}><c:numLit><c:pt idx="0"><c:v>3</c:v></c:pt></c:numLit></c:${name}>`
  const columns = (names: string) => `<c:barChart><c:ser>${names}${values('val')}</c:ser></c:barChart>`
  const charts: [plot: string, mode: string][] = [
    [columns(numbers('[$-804]yyyy/m/d')), 'original'],
    [columns('<c:cat><c:multiLvlStrRef/></c:cat>'), 'original'],
    [
      `<c:scatterChart><c:ser>${values('xVal')}${values('yVal')}</c:ser></c:scatterChart><c:valAx>${title}</c:valAx>`,
      'original',
    ],
    [`${columns(numbers('0_);[Red]-0'))}<c:catAx>${title}</c:catAx>`, 'elements'],
    [columns(numbers('G/通用格式')), 'elements'],
  ]
  const deck = await makePptx({
    slides: charts.map((_, index) => ({
      shapes: frame('<c:chart xmlns:c="c" r:id="chart"/>'),
      targets: { chart: `chart ../charts/${index}.xml` },
    })),
    files: Object.fromEntries(
      charts.map(([plot], index) => [
        `ppt/charts/${index}.xml`,
        `<c:chartSpace xmlns:c="c"><c:chart><c:plotArea>${plot}</c:plotArea></c:chart></c:chartSpace>`,
      ]),
    ),
  })
  const { slides } = await importFile('主日.pptx', deck, { pdf: makePdf(charts.map(() => ({ content: words }))) })
  expect(slides.map(({ sourceMode }) => sourceMode)).toEqual(charts.map(([, mode]) => mode))
  expect(slides[0]!.conversionWarnings).toEqual(['本页含带有自定义标注的图表，请核对原稿画面。', texts.original])
  expect(slides[3]!.conversionWarnings).toEqual([])
})

test('a page whose original has lost its words stays editable', async () => {
  const deck = await makePptx({ slides: [collidingPage()] })
  const { slides } = await importFile('主日.pptx', deck, {
    pdf: makePdf([{ content: words.replace(/Living.*waters/, 'Page') }]),
  })
  expect(slides[0]).toMatchObject({ sourceMode: 'elements' })
  expect(slides[0]!.conversionWarnings!.at(-1)).toBe('原稿画面缺少部分文字，此页显示可编辑内容。')
})

test('a PDF becomes pages of its format', async () => {
  /** A light line through the middle, one pixel high; by calculation the page is a hair higher than 900. */
  const [width, height] = [1058.4, 595.44]
  const line = `0 g 0 0 ${width} ${height} re f 0.8 g 0 ${(449 * height) / 900} ${width} ${height / 900} re f`
  const pages: PdfPageMarkup[] = [
    { size: [720, 540], content: '1 0 0 rg 0 0 720 540 re f' },
    { size: [960, 540] },
    { size: [width, height], content: line },
    { size: [960, 0.001] },
  ]
  const { aspectRatio, slides, importSource, progress } = await importFile('诗篇.pdf', makePdf(pages))
  expect(aspectRatio).toBe('4:3')
  expect(slides).toMatchObject([
    { sourcePage: 1, aspectRatio: '4:3', referenceImage: 'image/webp 1600 × 1200 #f00', title: '', overlays: [] },
    { sourcePage: 2, aspectRatio: '16:9', referenceImage: 'image/webp 1600 × 900 #fff' },
    { sourcePage: 3, aspectRatio: '16:9', referenceImage: 'image/webp 1600 × 900 #fff in #000' },
    { sourcePage: 4, aspectRatio: '16:9' },
  ])
  expect(importSource).toMatchObject({ filename: '诗篇.pdf', extension: '.pdf', pdf: '', notes: [] })
  expect(progress).toEqual([1, 2, 3, 4].map(page => `正在生成原稿画面 ${page} / 4…`))
})

test('a faulty PDF harms neither its own pages nor what comes in after it', async () => {
  onTestFinished(() => opened.page.evaluate(() => part.startPdfWorkers()))
  // Stamped and joined papers restore a state that nobody has saved, and clip after it.
  const stamped = 'Q Q 100 100 400 300 re W n 1 0 0 rg 0 0 960 540 re f'
  const sound = 'q 100 100 400 300 re W n Q 1 0 0 rg 0 0 960 540 re f BT /F1 20 Tf 100 100 Td (Amen) Tj ET'
  const pages = [stamped, sound].map((content): PdfPageMarkup => ({ content }))
  const { slides } = await importFile('诗篇.pdf', makePdf(pages))
  expect(slides.map(({ sourceMode, elements }) => [sourceMode, elements?.map(({ text }) => text)])).toEqual([
    ['elements', []],
    ['elements', ['Amen']],
  ])
  const deck = await makePptx({ slides: [shape('own', { text: 'Amen' })] })
  expect((await importFile('主日.pptx', deck)).slides).toHaveLength(1)
})

test('a page of another format stands on white paper, a dark one on the black of the screen', async () => {
  const ground = (color: string) => `${color} rg 0 0 160 100 re f 1 0 0 rg 70 40 20 20 re f`
  const pages = ['1 1 1', '0 0 0.4'].map((color): PdfPageMarkup => ({ size: [160, 100], content: ground(color) }))
  const { slides } = await importFile('诗篇.pdf', makePdf(pages))
  expect(slides.map(({ referenceImage, sourceGraphics }) => [referenceImage, sourceGraphics])).toEqual([
    Array(2).fill('image/webp 1600 × 900 #f00 in #fff'),
    Array(2).fill('image/webp 1600 × 900 #f00 in #000'),
  ])
})

test('an old PPT comes in as PPTX, else as PDF, else with advice', async () => {
  const ppt = new Uint8Array([0xd0, 0xcf, 0x11, 0xe0])
  const pptx = await makePptx({ slides: [shape('own')] })
  const pdf = coloredPages(2)
  const whole = await importFile('旧.ppt', ppt, { pptx, pdf })
  expect(whole.slides).toHaveLength(1)
  expect(whole.importSource).toMatchObject({ filename: '旧.ppt', extension: '.ppt', elementConversion: true })

  for (const broken of [{ pdf }, { pptx: pptx.subarray(0, 500), pdf }]) {
    const { slides, importSource } = await importFile('旧.ppt', ppt, broken)
    expect(slides.map(({ conversionWarnings }) => conversionWarnings![0])).toEqual(
      Array(2).fill('旧版 PPT 已通过 PDF 导入。可编辑识别出的文字和图片，复杂图形保留为底图。'),
    )
    expect(importSource).toMatchObject({ filename: '旧.ppt', extension: '.ppt', pdf: 'application/octet-stream' })
  }
  expect((await runImport('旧.ppt', ppt)).error).toMatch(/^无法自动导入旧版 PPT。请用 WPS 演示打开原文件/)
})

test('pages of a PPT take their pictures from the PPT itself, and show them in place of its 艺术字', async () => {
  const wordArt = shape('words', {
    text: 'Living waters',
    body: '<a:bodyPr wrap="none"><a:prstTxWarp prst="textPlain"/></a:bodyPr>',
  })
  const pptx = await makePptx({ slides: [{ shapes: oldPicture('picture'), targets }, wordArt, shape('plain')], files })
  const pdf = coloredPages(3)
  const look = async (name: string, file: Uint8Array) =>
    (await importFile(name, file, { pptx, pdf })).slides.map(({ sourceMode, referenceImage }) => [
      sourceMode,
      referenceImage,
    ])
  const [first, second] = ['#f00', '#0f0'].map(color => `image/webp 1600 × 900 ${color}`)
  const plain = ['elements', undefined]
  expect(await look('旧.ppt', new Uint8Array([0xd0]))).toEqual([['original', first], ['original', second], plain])
  expect(await look('主日.pptx', pptx)).toEqual([['original', first], ['elements', second], plain])
})

test('艺术字 that is too large for its box shrinks until it fits, and the original still shows it bent', async () => {
  const wordArt = shape('words', {
    properties: place(100, 100, 400, 100),
    text: '<a:p><a:r><a:rPr sz="9600"/><a:t>Living waters</a:t></a:r></a:p>',
    body: '<a:bodyPr wrap="none"><a:prstTxWarp prst="textArchUp"/></a:bodyPr>',
  })
  const deck = await makePptx({ slides: [wordArt] })
  const [own] = (await importFile('主日.pptx', deck)).slides
  expect(objectTextOverflow(createTextContext(), own!.elements![0]!)).toMatchObject({ overflow: false })
  const [original] = (await importFile('主日.pptx', deck, { pdf: makePdf([{ content: words }]) })).slides
  expect(original).toMatchObject({ sourceMode: 'original' })
})

test('a locked PPT says so at once', async () => {
  const locked = new Uint8Array(192)
  locked.set([0xd0, 0xcf, 0x11, 0xe0])
  locked.set([0, 0, 0xf6, 0x0f, 32, 0, 0, 0, 20, 0, 0, 0, 0xdf, 0xc4, 0xd1, 0xf3], 128)
  expect(await runImport('旧.ppt', locked)).toEqual({ error: '这份 PPT 有密码保护，请先解除密码。', progress: [] })
})

const tooLarge = '请选择不超过 80 MB 的 PPT、PPTX 或 PDF。'
test.each([
  ['没有后缀', new Uint8Array(1), tooLarge],
  ['空白.pptx', new Uint8Array(), tooLarge],
  ['诗篇.pdf', makePdf(Array(501).fill({})), '文档超过 500 页，请拆分后导入。'],
  ['损坏.pdf', new TextEncoder().encode('%PDF-1.7 and then nothing'), '无法读取这份 PDF，文件可能已损坏。'],
  ['无页.pdf', makePdf([]), '无法读取这份 PDF，文件可能已损坏。'],
  ['损坏.pptx', new Uint8Array(1), '这个文件已损坏，或者不是 PPTX 文件。'],
])('%s is refused in plain words', async (name, bytes, message) => {
  expect((await runImport(name, bytes)).error).toBe(message)
})
