/*
 * Builds small decks from markup, has them read as PPTX files and compares the result: pages,
 * groups, shows and colours, or the message of a refusal. A deck goes to `readPptx` as a
 * description, or is packed by `makePptx` first where the test wants the bytes themselves. Parts a
 * test doesn't describe come from the shared helpers, so some expected values, such as `#4472c4`
 * for `accent1`, rest on their defaults. The later tests on colours and backgrounds follow one
 * value from theme, master or layout down to the page and its shapes.
 */
import { zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { type DeckMarkup, makePptx, readPptx, shape, sharePptxReader, solid } from '../testing/pptx.ts'

sharePptxReader()

/**
 * The prefix is bound to a mere `p14`, so the groups are found only if the reader doesn't insist
 * on the full namespace address.
 */
const sections = (markup: string) =>
  `<p:extLst><p:ext><p14:sectionLst xmlns:p14="p14">${markup}</p14:sectionLst></p:ext></p:extLst>`
/**
 * The ids are those of the deck's page list: as the expectations below show, 256 is the first page
 * and 258 the third.
 */
const section = (name: string, ...ids: number[]) =>
  `<p14:section name="${name}"><p14:sldIdLst>${ids.map(id => `<p14:sldId id="${id}"/>`).join('')}</p14:sldIdLst></p14:section>`

test('a deck brings its pages with groups, shows, notes and the layers behind them', async () => {
  // The placeholder type decides whether a text counts: `body` holds the speaker's words, `sldNum`
  // only the page number.
  const note = (type: string, text: string) =>
    `<p:sp><p:nvSpPr><p:nvPr><p:ph type="${type}"/></p:nvPr></p:nvSpPr><p:txBody>${text}</p:txBody></p:sp>`
  const words = (text: string) => `<a:p><a:r><a:t>${text}</a:t></a:r></a:p>`
  const { slides, groups, customShows, fonts, aspectRatio } = await readPptx({
    slides: [
      {
        shapes: shape('number', { text: '<a:p><a:fld type="slidenum"><a:t>‹#›</a:t></a:fld></a:p>' }),
        targets: { notes: 'notesSlide ../notesSlides/notes.xml' },
      },
      { shapes: shape('own'), root: 'showMasterSp="0" show="0"' },
      shape('own', { text: 'x', body: '<a:bodyPr/>' }),
    ],
    layout: { shapes: shape('layout') + shape('title', { placeholder: 'type="title"' }) },
    master: { shapes: shape('master') },
    presentation: `<p:custShowLst><p:custShow name=" 晚会 "><p:sldLst><p:sld r:id="s3"/><p:sld r:id="none"/><p:sld r:id="s1"/></p:sldLst></p:custShow><p:custShow name="empty"><p:sldLst/></p:custShow></p:custShowLst>${sections(
      section('诗歌', 256, 999) + section('讲道', 256, 258) + section('空', 256),
    )}`,
    files: {
      'ppt/notesSlides/notes.xml': `<p:notes xmlns:p="http://schemas.openxmlformats.org/presentationml/2006/main" xmlns:a="a">${
        note('body', `${words('先唱')}<a:p><a:r><a:t>再</a:t></a:r><a:br/><a:r><a:t>读</a:t></a:r></a:p>`) +
        note('sldNum', words('7'))
      }</p:notes>`,
    },
  })
  expect(aspectRatio).toBe('16:9')
  // The layout's title placeholder is missing although its other shape is drawn, because a
  // placeholder is no content of the page. `showMasterSp="0"` on the second page takes away the
  // layout's shapes as well as the master's.
  expect(slides.map(({ elements }) => elements.map(({ name }) => name))).toEqual([
    ['master', 'layout', 'number'],
    ['own'],
    ['master', 'layout', 'own'],
  ])
  // In the notes a new paragraph and an `<a:br/>` both become a line break, and the 7 of the
  // number placeholder stays out.
  expect(slides[0]).toMatchObject({
    title: '',
    theme: 'light',
    layout: 'center',
    sourceMode: 'elements',
    notes: '先唱\n再\n读',
    sourcePage: 1,
    sourceBackground: '#ffffff',
    sourceViewport: { x: 0, y: 0, width: 1600, height: 900 },
    conversionWarnings: [],
  })
  // The field's stored text is `‹#›`; the reader has to put in the number of the page.
  expect(slides[0]!.elements.at(-1)!.text).toBe('1')
  expect(slides.map(slide => slide.hiddenInShow)).toEqual([undefined, true, undefined])
  // A page belongs to the first section that names it. 讲道 lists 256 too but gets only 258, 空 is
  // left without pages and drops out, and 999 matches no page.
  expect(groups.map(({ name }) => name)).toEqual(['诗歌', '讲道'])
  expect(slides.map(({ groupId }) => groupId)).toEqual([groups[0]!.id, undefined, groups[1]!.id])
  // The show keeps its own order, third page before first. The unknown `none` is skipped, the name
  // is trimmed, and the show without pages is dropped.
  expect(customShows).toEqual([
    { id: expect.any(String), name: '晚会', pageIds: [slides[2]!.flowPageId, slides[0]!.flowPageId] },
  ])
  expect(fonts).toEqual(['Arial'])
})

// Our page is 1600 wide and 900 or 1200 high, and the file's page is fitted into it whole. At
// 16:10 a height of 900 gives a width of 1440, which leaves (1600 − 1440) / 2 = 80 on either side;
// the upright page gets 900 of 1600, so 350.
test.each([
  ['standard', 9_144_000, 6_858_000, '4:3', { x: 0, y: 0, width: 1600, height: 1200 }],
  ['16:10', 12_192_000, 7_620_000, '16:9', { x: 80, y: 0, width: 1440, height: 900 }],
  ['upright', 6_858_000, 9_144_000, '4:3', { x: 350, y: 0, width: 900, height: 1200 }],
])('a page of the format %s lies in the middle of ours', async (_, width, height, aspectRatio, viewport) => {
  // The box is as large as the file's page, so it must land exactly on the viewport; this ties the
  // scaling of shapes to that of the page.
  const deck = await readPptx({
    slides: [shape('box', { properties: `<a:xfrm><a:ext cx="${width}" cy="${height}"/></a:xfrm>` })],
    size: `<p:sldSz cx="${width}" cy="${height}"/>`,
  })
  expect(deck).toMatchObject({ aspectRatio, width, height })
  // Scaling from the file's units leaves tiny fractions, so the lengths are compared to five
  // decimals.
  const close = Object.fromEntries(Object.entries(viewport).map(([name, length]) => [name, expect.closeTo(length, 5)]))
  expect(deck.slides[0]!.sourceViewport).toEqual(close)
  expect(deck.slides[0]!.elements[0]).toMatchObject(close)
})

const oneSlide = { slides: [''] }
/**
 * Each row changes one thing in a deck that could otherwise be read. A part set to `undefined` is
 * left out of the archive, and a target beginning with a slash counts from the archive's root.
 * From `ppt/slides`, three steps up lead out of the file.
 */
const refusals: [name: string, deck: DeckMarkup, message: string][] = [
  ['no pages', { slides: [] }, 'PPTX 页数无效或超过 500 页。'],
  ['501 pages', { slides: Array(501).fill('') }, 'PPTX 页数无效或超过 500 页。'],
  [
    'a page without a part',
    { ...oneSlide, files: { 'ppt/slides/slide1.xml': undefined } },
    'PPTX 缺少 ppt/slides/slide1.xml',
  ],
  ['no presentation', { ...oneSlide, files: { 'ppt/presentation.xml': undefined } }, 'PPTX 缺少 ppt/presentation.xml'],
  ['pages without a size', { ...oneSlide, size: '<p:sldSz cx="0" cy="5"/>' }, 'PPTX 页面尺寸无效。'],
  ['a path out of the file', { slides: [{ targets: { x: 'image ../../../x.png' } }] }, 'PPTX 内部路径无效。'],
  ['broken markup', { ...oneSlide, files: { 'ppt/theme/theme1.xml': '<a:theme' } }, 'PPTX XML 无法解析。'],
  [
    'an entity in notes',
    {
      slides: [{ targets: { notes: 'notesSlide /ppt/notes.xml' } }],
      files: { 'ppt/notes.xml': '<!doctype x [<!entity a "aa">]><x>&a;</x>' },
    },
    'PPTX XML 包含不支持的实体声明。',
  ],
]
test.each(refusals)('a file with %s is refused', async (_, deck, message) => {
  // A string given to `toThrow` only has to occur in the message, so words around it don't fail
  // the test.
  await expect(makePptx(deck).then(readPptx)).rejects.toThrow(message)
})

test('what is no PPTX is refused in plain words', async () => {
  const archive = await makePptx(oneSlide)
  const damaged = '这个文件已损坏，或者不是 PPTX 文件。'
  await expect(readPptx(new TextEncoder().encode('%PDF-1.7'))).rejects.toThrow(damaged)
  // A ZIP file keeps its directory at the end, so the first half alone can't be opened even though
  // it begins correctly.
  await expect(readPptx(archive.subarray(0, archive.length / 2))).rejects.toThrow(damaged)
  // Zeros pack to very little, so the archive itself is small and only the unpacked size can lead
  // to this refusal.
  const bomb = zipSync({ 'ppt/presentation.xml': new Uint8Array(65 * 1024 * 1024) })
  await expect(readPptx(bomb)).rejects.toThrow('PPTX 解压后过大，请减少素材后重试。')
  await expect(readPptx(new Uint8Array([0xd0, 0xcf, 0x11, 0xe0, 0xa1]))).rejects.toThrow('密码')
})

test('the layout’s own colours hold on ordinary pages', async () => {
  const text = (name: string) => `<a:solidFill><a:schemeClr val="${name}"/></a:solidFill>`
  const map = (markup: string) => `<p:clrMapOvr>${markup}</p:clrMapOvr>`
  // Turns light and dark round for the layout: `bg1` becomes the dark colour and `tx1` the light
  // one.
  const turned = '<a:overrideClrMapping bg1="dk1" tx1="lt1"/>'
  const { slides } = await readPptx({
    slides: [
      { shapes: shape('box', { properties: text('tx1') }), after: map('<a:masterClrMapping/>') },
      { shapes: shape('box', { properties: text('tx1') }), after: map('<a:overrideClrMapping tx1="accent1"/>') },
    ],
    layout: { after: map(turned), background: '<p:bg><p:bgRef idx="1001"><a:schemeClr val="bg1"/></p:bgRef></p:bg>' },
    formats: `<a:bgFillStyleLst>${text('phClr')}</a:bgFillStyleLst>`,
  })
  // The first page names the master's mapping, yet the layout's still holds: white text colour on
  // `#111111`. The second page has a mapping of its own, which replaces the layout's, so `bg1` is
  // white again even though the background itself comes from the layout.
  expect(slides.map(({ elements, sourceBackground }) => [elements[0]!.fill, sourceBackground])).toEqual([
    ['#ffffff', '#111111'],
    ['#4472c4', '#ffffff'],
  ])
})

test('backgrounds come from the page, its layout or its master, and what can’t be read is told', async () => {
  const background = (fill: string) => `<p:bg><p:bgPr>${fill}</p:bgPr></p:bg>`
  // The wrapper is cut off because a gradient stop holds the bare colour. The second stop is half
  // transparent, which comes out as `80` at the end of its colour.
  const stops = `<a:gsLst><a:gs pos="0">${solid('ff0000').replace(/<\/?a:solidFill>/g, '')}</a:gs><a:gs pos="100000"><a:srgbClr val="00ff00"><a:alpha val="50000"/></a:srgbClr></a:gs></a:gsLst>`
  const backgrounds = [
    '',
    background(solid('123456')),
    background(`<a:gradFill>${stops}<a:lin ang="5400000"/></a:gradFill>`),
    background(`<a:gradFill>${stops}<a:path path="rect"/></a:gradFill>`),
    background('<a:pattFill prst="smGrid"><a:fgClr><a:srgbClr val="aabbcc"/></a:fgClr></a:pattFill>'),
    background('<a:blipFill><a:blip r:embed="x"/><a:tile/></a:blipFill>'),
  ]
  // `useBgFill` makes the shape show the background through, so its fill tells which colour the
  // background left for shapes.
  const { slides } = await readPptx({
    slides: backgrounds.map(background => ({
      background,
      shapes: shape('hole', { marks: '' }).replace('<p:sp>', '<p:sp useBgFill="1">'),
    })),
    master: { background: background(solid('fefefe')) },
  })
  const complex = '背景使用复杂填充，请在转换预览中核对。'
  expect(
    slides.map(({ sourceBackground, sourceGradient, sourcePattern, conversionWarnings, elements }) => [
      sourceBackground,
      (sourceGradient ?? sourcePattern) !== undefined,
      conversionWarnings.includes(complex),
      elements[0]!.fill,
    ]),
  ).toEqual([
    ['#fefefe', false, false, '#fefefe'],
    ['#123456', false, false, '#123456'],
    ['#ffffff', true, false, '#ff0000'],
    ['#ff0000', false, true, '#ff0000'],
    ['#ffffff', true, false, '#ffffff'],
    ['#ffffff', false, true, '#ffffff'],
  ])
  // 5400000 is in 60000ths of a degree, hence 90, and the positions up to 100000 become 0 to 1.
  expect(slides[2]!.sourceGradient).toEqual({
    angle: 90,
    stops: [
      { offset: 0, color: '#ff0000ff' },
      { offset: 1, color: '#00ff0080' },
    ],
  })
  expect(slides[5]!.needsOriginal).toBe(true)
})
