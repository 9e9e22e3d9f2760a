import { expect, test } from 'vitest'
import { makePng, place, readPptx, shape, sharePptxReader, solid } from '../../testing/pptx.ts'
import type { ImportedObject, ParsedPptx } from './reading.ts'

sharePptxReader()

const byName = ({ slides }: ParsedPptx): Record<string, ImportedObject | undefined> =>
  Object.fromEntries(slides.flatMap(({ elements }) => elements).map(object => [object.name, object]))
const geometry = (preset: string, guides: Record<string, number> = {}) =>
  `<a:prstGeom prst="${preset}"><a:avLst>${Object.entries(guides)
    .map(([name, value]) => `<a:gd name="${name}" fmla="val ${value}"/>`)
    .join('')}</a:avLst></a:prstGeom>`
const scheme = (name: string, modifiers = '') => `<a:schemeClr val="${name}">${modifiers}</a:schemeClr>`
const fill = (color: string) => `<a:solidFill>${color}</a:solidFill>`

test('colours go through the theme, and their changes apply in their order', async () => {
  const cases: [color: string, result: string, opacity?: number][] = [
    [scheme('tx1'), '#111111'],
    [scheme('accent1', '<a:lumMod val="40000"/><a:lumOff val="60000"/>'), '#b4c7e7'],
    [scheme('accent1', '<a:lumOff val="60000"/><a:lumMod val="40000"/>'), '#666666'],
    [scheme('bg1', '<a:lumMod val="75000"/>'), '#bfbfbf'],
    ['<a:srgbClr val="808080"><a:shade val="50000"/></a:srgbClr>', '#5c5c5c'],
    ['<a:srgbClr val="808080"><a:tint val="50000"/></a:srgbClr>', '#cdcdcd'],
    ['<a:srgbClr val="ff0000"><a:hueOff val="7200000"/><a:alpha val="40000"/></a:srgbClr>', '#00ff00', 0.4],
    ['<a:srgbClr val="123456"><a:alpha val="140000"/></a:srgbClr>', '#123456'],
    ['<a:sysClr val="windowText" lastClr="0a0b0c"/>', '#0a0b0c'],
    ['<a:prstClr val="dkBlue"/>', '#00008b'],
    ['<a:prstClr val="medAquamarine"/>', '#66cdaa'],
    ['<a:prstClr val="nothing"/>', '#ffffff'],
  ]
  const { slides } = await readPptx({
    slides: [cases.map(([color], index) => shape(`${index}`, { properties: fill(color) })).join('')],
  })
  expect(slides[0]!.elements.map(object => [object.fill, object.fillOpacity])).toEqual(
    cases.map(([, color, opacity = 1]) => [color, opacity]),
  )
})

test('a shape’s own fill and line come first, then its style, then what its placeholders have', async () => {
  const style = (index: number, color: string) =>
    `<p:style><a:lnRef idx="${index}">${scheme(color)}</a:lnRef><a:fillRef idx="${index}">${scheme(color)}</a:fillRef><a:fontRef idx="minor">${scheme('lt1')}</a:fontRef></p:style>`
  const title = { placeholder: 'type="title"', text: '题' }
  const objects = byName(
    await readPptx({
      slides: [
        shape('plain', title) +
          shape('styled', { ...title, after: style(1, 'accent2') }) +
          shape('unstyled', { ...title, after: style(0, 'accent2') }) +
          shape('own', {
            ...title,
            properties: `${solid('010203')}<a:ln w="25400">${solid('040506')}<a:prstDash val="lgDashDot"/></a:ln>`,
            after: style(1, 'accent2'),
          }) +
          shape('hairline', {
            properties: `<a:ln w="0">${solid('070809')}<a:custDash><a:ds d="1" sp="1"/></a:custDash></a:ln>`,
          }),
      ],
      layout: {
        shapes: shape('title', { placeholder: 'type="title"', properties: place(10, 20, 300, 50) + solid('aaaaaa') }),
      },
      master: {
        shapes: shape('title', {
          placeholder: 'type="title"',
          properties: `<a:noFill/><a:ln>${solid('bbbbbb')}</a:ln>`,
        }),
      },
      formats: `<a:fillStyleLst>${fill(scheme('phClr'))}</a:fillStyleLst><a:lnStyleLst><a:ln w="6350">${fill(scheme('phClr'))}<a:prstDash val="sysDot"/></a:ln></a:lnStyleLst>`,
    }),
  )
  const lookOf = (object: ImportedObject | undefined) => [
    object?.fill,
    object?.stroke,
    object?.borderPattern,
    object?.paragraphs?.[0]?.runs[0]?.style?.color,
  ]
  expect(lookOf(objects.plain)).toEqual(['#aaaaaa', '#bbbbbb', undefined, '#20253b'])
  expect(lookOf(objects.styled)).toEqual(['#ed7d31', '#ed7d31', 'dotted', '#ffffff'])
  expect(lookOf(objects.unstyled)).toEqual(['#aaaaaa', '#bbbbbb', undefined, '#ffffff'])
  expect(lookOf(objects.own)).toEqual(['#010203', '#040506', 'dashed', '#ffffff'])
  expect(objects.own).toMatchObject({
    x: expect.closeTo(12),
    y: expect.closeTo(24),
    strokeWidth: expect.closeTo(10 / 3),
  })
  expect(objects.hairline).toMatchObject({ stroke: '#070809', strokeWidth: 1, borderPattern: 'dashed' })
})

test('groups carry their shapes along, turned and mirrored, but never mirror text', async () => {
  const group = (name: string, transform: string, content: string) =>
    `<p:grpSp><p:nvGrpSpPr><p:cNvPr id="9" name="${name}" hidden="1"/></p:nvGrpSpPr><p:grpSpPr>${transform}</p:grpSpPr>${content}</p:grpSp>`
  const inner = (x: number, y: number, width: number, height: number) =>
    `<a:chOff x="${x}" y="${y}"/><a:chExt cx="${width}" cy="${height}"/></a:xfrm>`
  const grouped = (attributes: string, content: string) =>
    group('group', place(100, 100, 200, 100, attributes).replace('</a:xfrm>', inner(0, 0, 100, 50)), content)
  const box = (name: string) =>
    shape(name, { properties: '<a:xfrm><a:off x="0" y="0"/><a:ext cx="50" cy="50"/></a:xfrm>', text: 'x' })
  const { slides } = await readPptx({
    slides: [
      grouped('', box('plain') + shape('hidden', { marks: 'hidden="1"' })) +
        grouped('rot="5400000"', box('turned')) +
        grouped('flipH="1"', box('mirrored')) +
        group(
          'empty',
          '<a:xfrm><a:off x="0" y="0"/><a:ext cx="1" cy="1"/><a:chExt cx="0" cy="1"/></a:xfrm>',
          box('lost'),
        ) +
        '<mc:AlternateContent xmlns:mc="mc"><mc:Choice/><mc:Fallback>' +
        shape('fallback') +
        '</mc:Fallback></mc:AlternateContent><p:contentPart/>',
    ],
  })
  const [page] = slides
  expect(page!.elements.map(({ name }) => name)).toEqual(['plain', 'turned', 'mirrored', 'fallback'])
  const near = (fields: Record<string, number>) =>
    Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, expect.closeTo(value, 3)]))
  const [plain, turned, mirrored] = page!.elements
  expect(plain).toMatchObject({ ...near({ x: 120, y: 120, width: 120, height: 120, rotation: 0 }), flipV: false })
  expect(turned).toMatchObject(near({ x: 180, y: 60, rotation: 90 }))
  expect(mirrored).toMatchObject({ ...near({ x: 240, rotation: 180 }), flipV: true, pptxUnflipTextH: true })
  expect(mirrored).not.toHaveProperty('pptxUnflipTextV')
  expect(page!.conversionWarnings).toEqual([
    '本页有组合对象的位置无法解析，相关对象已跳过。',
    '本页含表格、图表、SmartArt 或其他暂不支持的对象，相关对象已跳过。',
  ])
})

test('outlines become shapes, paths or, where there is text, boxes', async () => {
  const path = (commands: string, attributes = 'w="100" h="50"') =>
    `<a:custGeom><a:pathLst><a:path ${attributes}>${commands}</a:path></a:pathLst></a:custGeom>${solid('112233')}`
  const point = (x: number | string, y: number) => `<a:pt x="${x}" y="${y}"/>`
  const triangle = `<a:moveTo>${point(0, 0)}</a:moveTo><a:lnTo>${point(100, 50)}</a:lnTo><a:lnTo>${point(0, 50)}</a:lnTo><a:lnTo>${point(0, 0)}</a:lnTo>`
  const ends = '<a:ln w="12700"><a:headEnd type="oval"/></a:ln>'
  const shapes = {
    open: { properties: path(triangle) },
    unfilled: { properties: path(triangle, 'w="100" h="50" fill="none" stroke="0"') },
    flat: { properties: path(`<a:moveTo>${point(0, 0)}</a:moveTo><a:lnTo>${point(100, 0)}</a:lnTo>`, 'w="100" h="0"') },
    arc: {
      properties: path(`<a:moveTo>${point(100, 25)}</a:moveTo><a:arcTo wR="50" hR="25" stAng="0" swAng="21600000"/>`),
    },
    endless: { properties: path(`${triangle}<a:arcTo/>`) },
    guide: { properties: path(`<a:moveTo>${point('hc', 0)}</a:moveTo>`), text: 'x' },
    chevron: { properties: geometry('chevron', { adj: 30_000 }) },
    round: { properties: geometry('roundRect') },
    frame: { properties: geometry('frame', { adj1: 25_000 }) },
    star: { properties: geometry('star5') },
    leaning: { properties: geometry('triangle', { adj: 25_000 }) },
    upright: { properties: geometry('triangle', { adj: 50_000 }) },
    plate: { properties: place(0, 0, 200, 100) + geometry('homePlate') },
    bubble: { properties: geometry('wedgeRectCallout', { adj1: 75_000, adj2: -25_000 }) },
    gear: { properties: geometry('gear6') },
    ring: { properties: geometry('blockArc', { adj1: 5, adj2: 5 }) },
    line: { kind: 'cxnSp', properties: geometry('straightConnector1') + ends },
    elbow: { kind: 'cxnSp', properties: geometry('bentConnector3') },
    flatElbow: { kind: 'cxnSp', properties: place(0, 0, 100, 0) + geometry('bentConnector3') + ends },
  }
  const deck = await readPptx({
    slides: [
      Object.entries(shapes)
        .map(([name, markup]) => shape(name, markup))
        .join(''),
    ],
  })
  const objects = byName(deck)
  const found = Object.keys(shapes).map(name => [
    name,
    objects[name]?.shape,
    objects[name]?.pptxPath,
    objects[name]?.fill,
  ])
  expect(found).toEqual([
    ['open', 'custom', 'M0 0 L24 24 L0 24 L0 0', '#112233'],
    ['unfilled', 'custom', 'M0 0 L24 24 L0 24 L0 0', 'none'],
    ['flat', 'custom', 'M0 0 L24 0', '#112233'],
    ['arc', 'custom', 'M24 12 A12 12 0 0 1 0 12 A12 12 0 0 1 24 12', '#112233'],
    ['endless', undefined, undefined, undefined],
    ['guide', 'rect', undefined, '#112233'],
    ['chevron', 'chevron', undefined, 'none'],
    ['round', 'roundRect', undefined, 'none'],
    ['frame', 'custom', 'M0 0 L24 0 L24 24 L0 24 Z M6 6 L18 6 L18 18 L6 18 Z', 'none'],
    [
      'star',
      'custom',
      'M12 0 L14.83277 9.16723 L23.99997 9.16716 L16.58351 14.83275 L19.41639 23.99994 L12 18.33424 L4.58361 23.99994 L7.41649 14.83275 L0.00003 9.16716 L9.16723 9.16723 Z',
      'none',
    ],
    ['leaning', 'custom', 'M6 0 L24 24 L0 24 Z', 'none'],
    ['upright', 'triangle', undefined, 'none'],
    ['plate', 'custom', 'M0 0 L18 0 L24 12 L18 24 L0 24 Z', 'none'],
    ['bubble', 'custom', 'M0 0 L24 0 L24 4 L30 6 L24 10 L24 24 L0 24 L0 0 Z', 'none'],
    ['gear', undefined, undefined, undefined],
    ['ring', undefined, undefined, undefined],
    ['line', 'line', undefined, 'none'],
    ['elbow', 'custom', 'M0 0 L12 0 L12 24 L24 24', 'none'],
    ['flatElbow', 'line', undefined, 'none'],
  ])
  expect(objects.chevron?.arrowDepth).toBe(0.3)
  expect(objects.round?.cornerRadius).toBeCloseTo(16.667)
  expect([objects.line, objects.flatElbow].map(line => line?.connectorEnds)).toEqual(Array(2).fill(['oval', 'none']))
  expect(deck.slides[0]!.conversionWarnings).toEqual([
    '本页含暂不支持的自定义形状，相关形状已跳过。',
    '本页部分形状的轮廓无法转换，已保留文字和位置。',
  ])
})

test('a placeholder has the outline and border of its layout, and a picture in it too', async () => {
  const inLayout = (index: number, preset: string) =>
    shape(preset, {
      placeholder: `type="pic" idx="${index}"`,
      properties: `${place(0, 0, 100, 100)}${geometry(preset)}<a:ln w="12700">${solid('112233')}</a:ln>`,
    })
  const picture = `<p:pic><p:nvPicPr><p:cNvPr id="1" name="photo"/><p:nvPr><p:ph type="pic" idx="1"/></p:nvPr></p:nvPicPr>
    <p:blipFill><a:blip r:embed="photo"/></p:blipFill><p:spPr/></p:pic>`
  const { slides } = await readPptx({
    slides: [
      {
        shapes:
          picture +
          shape('empty', { placeholder: 'type="pic" idx="1"' }) +
          shape('own', { placeholder: 'type="pic" idx="1"', properties: geometry('diamond') }) +
          shape('unknown', { placeholder: 'type="pic" idx="2"', text: 'x' }),
        targets: { photo: 'image ../media/photo.png' },
      },
    ],
    layout: { shapes: inLayout(1, 'ellipse') + inLayout(2, 'gear6') },
    files: { 'ppt/media/photo.png': makePng(2, 2, [0, 0, 0]) },
  })
  const [page] = slides
  expect(page!.elements.map(({ name, shape, imageMask, stroke }) => [name, shape ?? imageMask, stroke])).toEqual([
    ['photo', 'ellipse', '#112233'],
    ['empty', 'ellipse', '#112233'],
    ['own', 'diamond', '#112233'],
    ['unknown', 'rect', '#112233'],
  ])
  expect(page!.conversionWarnings).toEqual([])
})

test('a film that is a control of its page is told', async () => {
  const { slides } = await readPptx({
    slides: [''],
    files: {
      'ppt/slides/slide1.xml':
        '<p:sld xmlns:p="p"><p:cSld><p:spTree/><p:controls><p:control name="ShockwaveFlash1"/></p:controls></p:cSld></p:sld>',
    },
  })
  expect(slides[0]!.conversionWarnings).toEqual(['本页含表格、图表、SmartArt 或其他暂不支持的对象，相关对象已跳过。'])
})

test('links lead to pages and web addresses, and nowhere else', async () => {
  const targets = {
    page: 'slide slide2.xml',
    web: 'hyperlink https://example.org/a?b=1&c=2',
    signed: 'hyperlink https://me:word@example.org/',
    file: 'hyperlink file:///etc/passwd',
    long: `hyperlink https://example.org/${'x'.repeat(2048)}`,
  }
  const click = (id: string, action = '') => `<a:hlinkClick r:id="${id}" ${action}/>`
  const jump = 'action="ppaction://hlinksldjump"'
  const links = [click('page', jump), click('page'), ...['web', 'signed', 'file', 'long', 'none'].map(id => click(id))]
  const { slides } = await readPptx({
    slides: [{ shapes: links.map(click => shape('x', { click })).join(''), targets }, ''],
  })
  expect(slides[0]!.elements.map(({ slideLink, webLink }) => slideLink ?? webLink)).toEqual([
    slides[1]!.flowPageId,
    undefined,
    'https://example.org/a?b=1&c=2',
    ...Array(4).fill(undefined),
  ])
})

const chart = (series: number) =>
  `<c:chartSpace xmlns:c="c" xmlns:a="a"><c:chart><c:plotArea><c:pieChart>${'<c:ser><c:val><c:numLit><c:pt idx="0"><c:v>3</c:v></c:pt></c:numLit></c:val></c:ser>'.repeat(series)}</c:pieChart><c:dTable/></c:plotArea></c:chart></c:chartSpace>`

test('frames bring charts, drawings of a SmartArt and places for embedded documents', async () => {
  const frame = (name: string, data: string) =>
    `<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="1" name="${name}"/></p:nvGraphicFramePr>${place(100, 100, 200, 100).replaceAll('a:xfrm', 'p:xfrm')}<a:graphic>${data}</a:graphic></p:graphicFrame>`
  const chartFrame = (id: string) => frame(id, `<a:graphicData><c:chart xmlns:c="c" r:id="${id}"/></a:graphicData>`)
  const smartArt = '<a:graphicData><dgm:relIds xmlns:dgm="d" r:dm="data"/></a:graphicData>'
  const { slides } = await readPptx({
    slides: [
      {
        shapes: `${chartFrame('good')}${chartFrame('rings')}${chartFrame('broken')}${frame('smart', smartArt)}${frame(
          'document',
          '<a:graphicData uri="http://schemas.openxmlformats.org/presentationml/2006/ole"><p:oleObj/></a:graphicData>',
        )}`,
        targets: {
          good: 'chart ../charts/good.xml',
          rings: 'chart ../charts/rings.xml',
          broken: 'chart ../charts/broken.xml',
          data: 'diagramData ../diagrams/data.xml',
          drawing: 'diagramDrawing ../diagrams/drawing.xml',
        },
      },
    ],
    files: {
      'ppt/charts/good.xml': chart(1),
      'ppt/charts/rings.xml': chart(2),
      'ppt/charts/broken.xml': '<c:chart',
      'ppt/diagrams/data.xml': '<d><dataModelExt relId="drawing"/></d>',
      // It holds a SmartArt again, which must not be drawn into itself for ever.
      'ppt/diagrams/drawing.xml': `<d xmlns:p="p" xmlns:a="a" xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships"><spTree>${shape('part')}${frame('smart', smartArt)}</spTree></d>`,
    },
  })
  const [page] = slides
  expect(page!.elements.map(({ name, kind, referenceCrop }) => [name, kind, referenceCrop?.done])).toEqual([
    ['good', 'chart', undefined],
    ['part', 'shape', undefined],
    ['document', 'shape', '本页的内嵌文档已保留为预览图片。'],
  ])
  expect(page!.elements[1]).toMatchObject({ x: expect.closeTo(120), y: expect.closeTo(120) })
  expect(page!.preferOriginalForEffects).toBe(true)
  expect(page!.conversionWarnings).toEqual([
    '此图表附有原始数据表，请核对原稿画面。',
    '本页含暂不支持的图表类型或图表数据，无法拆分为可编辑对象。',
    '本页 SmartArt 缺少可用的绘图，请核对原稿画面。',
    '本页有内嵌文档需要从原稿画面提取预览。',
  ])
})
