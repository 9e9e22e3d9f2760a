/*
 * Builds small decks as markup, sends them through the whole import and compares the objects and
 * warnings that come out. The first helpers wrap text in runs, paragraphs and shapes; a second set
 * further down does the same for tables. Lengths in the markup are EMU or hundredths of a point,
 * while results are in page units, so most expected numbers are conversions at 1600 units for
 * 12,192,000 EMU, or 120 for an inch. Warnings are compared as full lists where they matter, so an
 * extra one fails the test as well.
 */
import { expect, test } from 'vitest'
import type { TextStyle } from '../../slides/types.ts'
import { type DeckMarkup, place, readPptx, shape, sharePptxReader, solid } from '../../testing/pptx.ts'
import type { ImportedObject } from './reading.ts'

sharePptxReader()

/** Hundredths of a point in page units. */
const points = (size: number) => expect.closeTo((size * 127 * 1600) / 12_192_000, 3)
/**
 * `properties` is a whole `a:rPr` element, put in as it stands before the text.
 */
const run = (text: string, properties = '') => `<a:r>${properties}<a:t>${text}</a:t></a:r>`
/**
 * Text that begins with `<` is taken as finished runs, and empty text gives a paragraph without a
 * run. `after` goes behind the runs, where an `endParaRPr` belongs.
 */
const paragraph = (text: string, properties = '', after = '') =>
  `<a:p>${properties}${text.startsWith('<') || !text ? text : run(text)}${after}</a:p>`

/**
 * All texts become shapes of one slide, in order, so `objects` has the same order and the warnings
 * of all of them come together.
 */
async function readTexts(texts: Parameters<typeof shape>[1][], deck: Partial<DeckMarkup> = {}) {
  const { slides } = await readPptx({ slides: [texts.map(text => shape('text', text)).join('')], ...deck })
  return { objects: slides[0]!.elements, warnings: slides[0]!.conversionWarnings, slide: slides[0]! }
}
const linesOf = ({ text }: ImportedObject) => text!.split('\n')

test('numbers count on through deeper levels and blank lines', async () => {
  // `start` is a raw attribute, so that a test can leave it out.
  const numbered = (text: string, type = 'arabicPeriod', level = 0, start = '') =>
    paragraph(text, `<a:pPr lvl="${level}"><a:buAutoNum type="${type}" ${start}/></a:pPr>`)
  const { objects } = await readTexts([
    {
      text: [
        numbered('one'),
        numbered('two'),
        numbered('deep', 'alphaLcParenR', 1),
        numbered('deep', 'alphaLcParenR', 1),
        numbered(''),
        numbered('three'),
        paragraph('plain'),
        numbered('again'),
      ].join(''),
    },
    { text: [1, 2, 3].map(() => numbered('x', 'alphaUcParenBoth', 0, 'startAt="26"')).join('') },
    { text: numbered('x', 'romanUcPeriod', 0, 'startAt="4"') + numbered('x', 'romanUcPeriod', 0, 'startAt="9"') },
  ])
  // The blank line after the deeper level doesn't disturb the count, but the plain paragraph ends
  // the list, and `again` is 1. A repeated `startAt` of 26 counts on from Z to AA and AB, while
  // another `startAt`, 9 after 4, begins anew.
  expect(objects.map(linesOf)).toEqual([
    ['1. one', '2. two', 'a) deep', 'b) deep', '', '3. three', 'plain', '1. again'],
    // Programs write the start of a list at each of its paragraphs.
    ['(Z) x', '(AA) x', '(AB) x'],
    ['4. x', '9. x'],
  ])
})

// Each layer sets something that the others leave open, so a missing layer shows up as one wrong
// field.
test('styles lie over each other from the deck down to the run', async () => {
  const level = (name: string, attributes: string, run: string) =>
    `<a:${name} ${attributes}><a:defRPr ${run}/></a:${name}>`
  const body = (markup: string) => `<a:bodyPr/><a:lstStyle>${markup}</a:lstStyle>`
  const { objects } = await readTexts(
    [
      {
        placeholder: 'type="body" idx="1"',
        text: paragraph(
          run('大', '<a:rPr sz="4000" b="1"><a:ea typeface="等线"/></a:rPr>') +
            run('x', '<a:rPr u="sng" baseline="30000"/>'),
          '<a:pPr marL="12700"/>',
        ),
      },
      { text: 'free' },
    ],
    {
      presentation: `<p:defaultTextStyle>${level('lvl1pPr', 'algn="r"', 'sz="1000" i="1"')}</p:defaultTextStyle>`,
      master: {
        shapes: shape('body', {
          placeholder: 'type="body"',
          properties: place(0, 0, 100, 100),
          text: '',
          body: body(level('lvl1pPr', '', 'spc="300"')),
        }),
        after: `<p:txStyles><p:bodyStyle>${level('lvl1pPr', 'algn="ctr"', 'sz="2000"')}</p:bodyStyle><p:otherStyle>${level('lvl1pPr', 'algn="ctr"', 'sz="3000"')}</p:otherStyle></p:txStyles>`,
      },
      layout: {
        shapes: shape('body', {
          placeholder: 'type="body" idx="1"',
          text: '',
          body: `<a:bodyPr anchor="b" lIns="0"><a:normAutofit fontScale="50000" lnSpcReduction="20000"/></a:bodyPr><a:lstStyle>${level('lvl1pPr', 'indent="-12700"', 'cap="all"')}</a:lstStyle>`,
        }),
      },
    },
  )
  const [placeholder, free] = objects
  // The anchor and the left inset of 0 come from the layout. The right inset is named nowhere and
  // is the default of 91,440 EMU, or 12 units.
  expect(placeholder).toMatchObject({
    verticalAlign: 'bottom',
    pptxAutoFit: true,
    insets: { left: 0, right: expect.closeTo(12) },
  })
  const [text] = placeholder!.paragraphs!
  // Italic comes from the deck, the alignment from the master's `bodyStyle`, the letter spacing
  // from the master's shape and the capitals from the layout. The line height is the default 1.2
  // less 20 percent, which is 0.96.
  const shared = {
    italic: true,
    align: 'center',
    letterSpacing: points(300),
    caps: 'all',
    lineHeight: expect.closeTo(0.96),
  }
  // The margin stands in the paragraph and the indent in the layout; 12,700 EMU are 5/3 units.
  expect(text).toMatchObject({ marginLeft: expect.closeTo(5 / 3), indent: expect.closeTo(-5 / 3) })
  // The run's own 40 points are halved by the layout's font scale of 50 percent.
  expect(text!.runs[0]!.style).toMatchObject({ ...shared, size: points(2000), weight: '700', font: 'dengxian' })
  // This run names no size, so the 20 points of `bodyStyle` are halved to 10. A baseline of 30000
  // is 30 percent.
  expect(text!.runs[1]!.style).toMatchObject({
    ...shared,
    size: points(1000),
    underline: true,
    baseline: 0.3,
    font: 'family:Arial',
  })
  // For free text the deck's own style lies above the master's.
  expect(free!.style).toMatchObject({ size: points(1000), align: 'right' })
})

test('spaces, breaks and bullets are part of the text that is stored', async () => {
  const { objects, warnings } = await readTexts([
    {
      text:
        paragraph(
          'a',
          '<a:pPr><a:lnSpc><a:spcPts val="3000"/></a:lnSpc><a:spcBef><a:spcPts val="1000"/></a:spcBef><a:spcAft><a:spcPct val="50000"/></a:spcAft><a:buFont typeface="Wingdings"/><a:buChar char="n"/></a:pPr>',
        ) +
        paragraph(
          `${run('b')}<a:br/>${run('\tc')}`,
          '<a:pPr defTabSz="914400"><a:spcBef><a:spcPts val="1000"/></a:spcBef><a:buNone/></a:pPr>',
        ),
    },
    { text: paragraph('x', '<a:pPr><a:buBlip/></a:pPr>') },
  ])
  // The letter n in the bullet's Wingdings font is a filled square, and the break and the tab are
  // kept as characters.
  const [first] = objects
  expect(first!.text).toBe('■ a\nb\n\tc')
  // The runs, put together, must give the stored text exactly.
  expect(first!.paragraphs!.map(({ runs }) => runs.map(({ text }) => text).join('')).join('\n')).toBe(first!.text)
  // The first paragraph's 10 points above and any space below the last are dropped. 50 percent
  // after a paragraph of 24 points is 12 points, and a default tab of 914,400 EMU is 120 units.
  expect(first!.paragraphs).toMatchObject([
    { bullet: '■', spaceBefore: 0, spaceAfter: points(1200), style: { lineHeightPx: points(3000) } },
    { spaceBefore: points(1000), spaceAfter: 0, pptxTabInterval: expect.closeTo(120) },
  ])
  expect(warnings).toEqual(['本页含暂不支持的图片项目符号，请核对原稿画面。'])
})

test('the parts of a service and who leads them stand in columns', async () => {
  // The default tab is one inch in these lines, so an answer of 1 shows that the stops were not
  // used as they stand.
  const line = (text: string, ...stops: string[]) =>
    paragraph(text, `<a:pPr defTabSz="914400"><a:tabLst>${stops.join('')}</a:tabLst></a:pPr>`)
  const stop = (inches: number, alignment = 'l') => `<a:tab pos="${inches * 914_400}" algn="${alignment}"/>`
  const { objects } = await readTexts([
    {
      text: [
        line('读经\t王弟兄', stop(4)),
        line('一\t二\t三', stop(2), stop(4)),
        line('一\t二\t三', stop(2), stop(5)),
        line('一\t二\t三', stop(4)),
        line('证道\t10:30', stop(4, 'r')),
        line('祝福', stop(4)),
        line('诗歌\t123', stop(0), stop(4)),
        paragraph('诗歌\t123'),
      ].join(''),
    },
  ])
  // 120 units are an inch; a paragraph without an interval stays undefined.
  const inches = objects[0]!.paragraphs!.map(
    ({ pptxTabInterval }) => pptxTabInterval && Math.round(pptxTabInterval / 120),
  )
  // One tab with a stop at 4 inches gives 4, and two tabs with stops at 2 and 4 give 2. Stops at 2
  // and 5, two tabs for one stop, and a right-aligned stop give 1. A line without a tab has no
  // interval, a stop at 0 is passed over, and without any settings the interval is an inch.
  expect(inches).toEqual([4, 2, 1, 1, 1, undefined, 4, 1])
})

// The words have 10 points and the body shrinks them by half, so the number before them has 5.
test('bullets are as large as the words after them, and have their colour', async () => {
  const words = run('x', `<a:rPr sz="1000">${solid('010203')}</a:rPr>`)
  const bulleted = (content: string) => paragraph(words, `<a:pPr>${content}</a:pPr>`)
  const { objects } = await readTexts([
    {
      body: '<a:bodyPr><a:normAutofit fontScale="50000"/></a:bodyPr>',
      text: [
        '<a:buAutoNum/>',
        '<a:buSzPct val="150000"/><a:buChar char="•"/>',
        `<a:buClr><a:srgbClr val="0a0b0c"/></a:buClr><a:buSzPts val="3000"/><a:buChar char="•"/>`,
      ]
        .map(bulleted)
        .join(''),
    },
  ])
  // 150 percent of the shrunk 5 points are 7.5, and a fixed size of 30 points is shrunk to 15.
  // Only the third bullet names a colour; the other two take that of the words.
  expect(objects[0]!.paragraphs!.map(({ runs }) => runs[0]!.style)).toMatchObject([
    { size: points(500), color: '#010203' },
    { size: points(750), color: '#010203' },
    { size: points(1500), color: '#0a0b0c' },
  ])
})

test('symbols become ordinary characters, and unknown ones keep their font', async () => {
  // The font is given as `a:sym`, while the characters lie in the private range where symbol fonts
  // keep theirs.
  const symbols = (text: string) => run(text, '<a:rPr><a:sym typeface="Wingdings"/></a:rPr>')
  const { objects, warnings } = await readTexts([
    {
      text: paragraph(
        symbols('\uf0fc\uf06c\uf077'),
        '<a:pPr><a:buFont typeface="Wingdings"/><a:buChar char="Ø"/></a:pPr>',
      ),
    },
    { text: paragraph(symbols('\uf021')) },
    // Written as the letters that lie under the symbols.
    { text: paragraph(run('m \uf0d6»', '<a:rPr><a:latin typeface="Symbol"/></a:rPr>')) },
    { text: 'x', body: '<a:bodyPr vert="wordArtVert"/>' },
    { text: 'x', body: '<a:bodyPr vert="vert270" wrap="none" numCol="3"/>' },
    { text: 'x', body: '<a:bodyPr numCol="3" spcCol="127000" vertOverflow="clip"/>' },
    { text: 'x', body: '<a:bodyPr><a:prstTxWarp prst="textNoShape"/></a:bodyPr>' },
  ])
  // The known Wingdings characters become ordinary ones in an ordinary font. The unknown one keeps
  // both its code and its font, since another font would show something else. The last four shapes
  // only test the body's attributes.
  expect(objects.map(({ text, style }) => [text, style?.font])).toEqual([
    ['➢ ✓●◆', 'family:Arial'],
    ['\uf021', 'family:Wingdings'],
    ['μ √≈', 'family:Symbol'],
    ...Array(4).fill(['x', 'family:Arial']),
  ])
  // Three columns are asked for here too, but turned text doesn't get them.
  expect(objects[4]).toMatchObject({ pptxTextRotation: -90, wrap: false, pptxFitDefaultSize: true })
  expect(objects[4]).not.toHaveProperty('pptxTextColumns')
  // A gap of 127,000 EMU is 50/3 units, and clipping in one direction is enough for
  // `pptxClipText`.
  expect(objects[5]).toMatchObject({
    pptxTextColumns: { count: 3, gap: expect.closeTo(50 / 3), rtl: false },
    pptxClipText: true,
  })
  // The first comes from the unknown symbol, the second from `wordArtVert`. The warp `textNoShape`
  // adds none.
  expect(warnings).toEqual([
    '本页包含依赖专用字体的文字，请核对原稿画面。',
    '本页含暂不支持的文字方向，已保留文字内容。',
  ])
})

test('a page with words along an arch asks for its original', async () => {
  const { warnings } = await readTexts([{ text: 'x', body: '<a:bodyPr><a:prstTxWarp prst="textArchUp"/></a:bodyPr>' }])
  expect(warnings).toEqual(['本页的部分阴影或其他视觉效果未导入。'])
})

test('words in a SmartArt stand upright on turned shapes, in the box of their own', async () => {
  // Angles are given in degrees, and the markup wants 60,000ths of a degree. The insets in the
  // body are 0, so those in the result come from the place of the text alone.
  const turned = (turn: number, textTurn: number, textPlace: [number, number, number, number]) => ({
    text: 'x',
    body: '<a:bodyPr lIns="0" tIns="0" rIns="0" bIns="0"/>',
    properties: place(100, 100, 200, 100, `rot="${turn * 60_000}"`),
    after: place(...textPlace, `rot="${textTurn * 60_000}"`).replaceAll('a:xfrm', 'p:txXfrm'),
  })
  const { objects, warnings } = await readTexts([
    turned(0, 0, [110, 100, 180, 90]),
    turned(180, 180, [110, 100, 180, 90]),
    // It stands on its short side, from 150 to 250 across and from 50 to 250 down.
    turned(90, -90, [150, 60, 100, 170]),
    turned(270, 90, [150, 60, 100, 170]),
    turned(0, 45, [100, 100, 200, 100]),
  ])
  // Division by 1.2 leads back to the units that `place` takes, in which the shape is 200 by 100.
  // Two unflips together are a half turn and are shown as 180.
  const looks = objects.map(({ insets, pptxTextRotation, pptxUnflipTextH, pptxUnflipTextV }) => {
    const { left, top, right, bottom } = insets!
    const isTurned = pptxUnflipTextH && pptxUnflipTextV
    return [[left, top, right, bottom].map(inset => Math.round(inset / 1.2)), isTurned ? 180 : pptxTextRotation]
  })
  // In the third case the shape stands from 50 to 250 and the text from 60 to 230, which leaves 10
  // above and 20 below. A quarter turn brings the shape's left side to the top, so these are its
  // left and right insets. At 270 they change places.
  expect(looks).toEqual([
    [[10, 0, 10, 10], undefined],
    [[10, 0, 10, 10], 180],
    [[10, 0, 20, 0], -90],
    [[20, 0, 10, 0], 90],
    [[0, 0, 0, 0], undefined],
  ])
  // Only the turn of 45 degrees causes this; its shape keeps insets of 0 and no rotation of the
  // text.
  expect(warnings).toEqual(['本页部分文字使用独立旋转，请核对原稿画面。'])
})

test('letters keep their outline, and other effects are told', async () => {
  const outline = `<a:ln w="12700">${solid('010203')}</a:ln>`
  const { objects, warnings } = await readTexts([
    {
      text: paragraph(
        run('hollow', `<a:rPr>${outline}<a:noFill/></a:rPr>`) +
          run('plain', '<a:rPr><a:ln w="0"><a:noFill/></a:ln></a:rPr>'),
      ),
    },
    { text: paragraph(run('x', '<a:rPr><a:effectLst/></a:rPr>')) },
  ])
  const [{ style, paragraphs }] = objects as [ImportedObject]
  // A run may leave out what the paragraph or the object already says, so the three styles are
  // laid over each other before comparing.
  const looks = paragraphs![0]!.runs.map(run => ({ ...style, ...paragraphs![0]!.style, ...run.style }))
  // Letters without a fill but with an outline are transparent, and 12,700 EMU make an outline of
  // 1600 / 960 units. A line without a fill gives no outline.
  expect(looks.map(({ color, textOutline }) => [color, textOutline])).toEqual([
    ['transparent', { color: '#010203', width: expect.closeTo(1600 / 960) }],
    [expect.any(String), undefined],
  ])
  // An empty effect list is no effect, whereas the shadow below has to be told.
  expect(warnings).toEqual([])
  const shadow = '<a:effectLst><a:outerShdw><a:srgbClr val="000000"/></a:outerShdw></a:effectLst>'
  const told = await readTexts([{ text: paragraph(run('x', `<a:rPr>${shadow}</a:rPr>`)) }])
  expect(told.warnings).toEqual(['本页的部分阴影或其他视觉效果未导入。'])
})

test('linked words take the theme’s colour unless they keep their own; the number before them never does', async () => {
  const link = (content: string, attributes = '') =>
    run('x', `<a:rPr ${attributes}>${solid('010203')}<a:hlinkClick r:id="web">${content}</a:hlinkClick></a:rPr>`)
  // With this extension a link keeps the colour of its run.
  const kept =
    '<a:extLst><a:ext><x:hlinkClr xmlns:x="http://schemas.microsoft.com/office/drawing/2018/hyperlinkcolor" val="tx"/></a:ext></a:extLst>'
  const { slides } = await readPptx({
    slides: [
      {
        shapes: shape('text', { text: paragraph(link('') + link(kept, 'u="none"'), '<a:pPr><a:buAutoNum/></a:pPr>') }),
        targets: { web: 'hyperlink http://example.org' },
      },
    ],
  })
  const webLink = 'http://example.org/'
  // The first run is the number. It has the colour of the words but neither the link nor its
  // underline. The second takes the theme's link colour in spite of its own, and the third keeps
  // its colour and, through `u="none"`, has no underline.
  expect(slides[0]!.elements[0]!.paragraphs![0]!.runs.map(({ style }) => style)).toMatchObject([
    { color: '#010203', underline: false },
    { webLink, color: '#0563c1', underline: true },
    { webLink, color: '#010203', underline: false },
  ])
})

test('what marks single words or lines doesn’t reach the ones beside them', async () => {
  // The same properties are also put on the paragraph's end mark, which must not pass them on to
  // the plain run.
  const marked = `<a:rPr strike="sngStrike"><a:highlight><a:srgbClr val="ffff00"/></a:highlight><a:hlinkClick r:id="web"/></a:rPr>`
  const { slides } = await readPptx({
    slides: [
      {
        shapes: shape('text', {
          text:
            paragraph(
              run('marked', marked) + run('plain'),
              '<a:pPr rtl="1"><a:lnSpc><a:spcPts val="3000"/></a:lnSpc></a:pPr>',
              marked.replaceAll('rPr', 'endParaRPr'),
            ) + paragraph('next'),
        }),
        targets: { web: 'hyperlink http://example.org' },
      },
    ],
  })
  const [{ style, paragraphs }] = slides[0]!.elements as [ImportedObject]
  // Lays the styles over each other from object to run, so a mark left on an outer style would
  // show on the plain words too.
  const drawn = paragraphs!.flatMap(each => each.runs.map(run => ({ ...style, ...each.style, ...run.style })))
  // The first entry is any one of the three marks of a run. The second is the direction, but only
  // where a fixed line height is present, so it tests both marks of the paragraph at once.
  const marksOf = ({ strike, highlight, webLink, lineHeightPx, direction }: TextStyle) => [
    strike ?? highlight ?? webLink,
    lineHeightPx && direction,
  ]
  // Both runs of the first paragraph share its direction and line height; the next paragraph has
  // none of the marks.
  expect(drawn.map(marksOf)).toEqual([
    ['single', 'rtl'],
    [undefined, 'rtl'],
    [undefined, undefined],
  ])
})

/**
 * Widths and heights are EMU and may be tiny, because the grid is stretched to the frame. `cells`
 * is the finished markup of a row.
 */
interface TableMarkup {
  columns: number[]
  rows: [height: number, cells: string][]
  properties?: string
  transform?: string
}
/**
 * `properties` goes inside `tcPr`, so lines and fills are written there as child elements;
 * `attributes` is for spans and merges.
 */
const cell = (text: string, properties = '', attributes = '') =>
  `<a:tc ${attributes}><a:txBody><a:bodyPr/>${paragraph(text)}</a:txBody><a:tcPr>${properties}</a:tcPr></a:tc>`
/**
 * A graphic frame has its transform in the `p` namespace, so the one from `place` is renamed.
 */
const table = ({ columns, rows, properties = '', transform = place(0, 0, 200, 100) }: TableMarkup) =>
  `<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id="5" name="表"/></p:nvGraphicFramePr>${transform.replaceAll('a:xfrm', 'p:xfrm')}<a:graphic><a:graphicData><a:tbl>${properties}<a:tblGrid>${columns
    .map(width => `<a:gridCol w="${width}"/>`)
    .join(
      '',
    )}</a:tblGrid>${rows.map(([height, cells]) => `<a:tr h="${height}">${cells}</a:tr>`).join('')}</a:tbl></a:graphicData></a:graphic></p:graphicFrame>`

async function readTable(markup: TableMarkup, files?: DeckMarkup['files']) {
  const { slides } = await readPptx({ slides: [table(markup)], files })
  return { objects: slides[0]!.elements, warnings: slides[0]!.conversionWarnings }
}

// The cell on the left covers both rows, and it and its upper neighbour each give a line for the
// border between them.
test('a table fills its frame, with merged cells and one line between neighbours', async () => {
  const line = (side: string, width: number) => `<a:${side} w="${width}">${solid('abcdef')}</a:${side}>`
  const { objects, warnings } = await readTable({
    columns: [100, 300],
    rows: [
      [25, cell('a', line('lnR', 12_700), 'rowSpan="2"') + cell('b', `${line('lnL', 25_400)}${solid('112233')}`)],
      [25, cell('', '', 'vMerge="1"') + cell('c', '<a:noFill/>')],
    ],
  })
  expect(warnings).toEqual([])
  const [object] = objects
  expect(object).toMatchObject({ kind: 'table', name: '表', width: expect.closeTo(240), height: expect.closeTo(120) })
  // The grid is 50 EMU high and its frame 914,400, so the rows are stretched and the share is
  // passed on.
  expect(object!.tableRowMinimumScale).toBeCloseTo(50 / 914_400)
  const { columns, rows, cells, merges } = object!.tableData!
  // Columns of 100 and 300 share 240 units as 60 and 180; two equal rows share 120.
  expect([columns, rows].flat().map(Math.round)).toEqual([60, 180, 60, 60])
  expect(merges).toEqual([{ row: 0, column: 0, rowSpan: 2, columnSpan: 1 }])
  // The place under the merged cell is filled with an empty cell, so the rows stay complete.
  expect(cells.map(row => row.map(({ text, fill }) => [text, fill]))).toEqual([
    [
      ['a', 'none'],
      ['b', '#112233'],
    ],
    [
      ['', 'none'],
      ['c', 'none'],
    ],
  ])
  expect(cells[0]![1]!.edges).toMatchObject({ lnL: { stroke: '#abcdef', dashed: false } })
})

test('a table from Google Slides is as large as its columns and rows', async () => {
  const { objects } = await readTable({
    columns: [914_400, 2_743_200],
    rows: [[457_200, cell('a') + cell('b')]],
    transform: '<a:xfrm><a:off x="914400" y="914400"/><a:ext cx="3000000" cy="3000000"/></a:xfrm>',
  })
  // The columns add up to 3,657,600 EMU, which is 480 units, and the row of 457,200 is 60. The
  // frame's 3,000,000 by 3,000,000 must not show.
  const box = { x: 120, y: 120, width: 480, height: 60 }
  expect(objects).toMatchObject([
    Object.fromEntries(Object.entries(box).map(([key, size]) => [key, expect.closeTo(size)])),
  ])
})

test('centred words of a cell have the room that hangs before them', async () => {
  // The margin and the indent cancel each other, and there is no bullet that needs the room.
  const centred = cell('Group').replace('<a:p>', '<a:p><a:pPr marL="342900" indent="-342900" algn="ctr"/>')
  const { objects } = await readTable({ columns: [914_400], rows: [[914_400, centred]] })
  expect(objects[0]!.tableData!.cells[0]![0]!.paragraphs).toMatchObject([{ marginLeft: 0, indent: 0 }])
})

test('a built-in style colours header and bands, and a style of the file draws its own lines', async () => {
  const rows: TableMarkup['rows'] = ['h', 'x', 'y'].map(text => [10, cell(text) + cell(text)])
  const properties = (id: string) =>
    `<a:tblPr firstRow="1" bandRow="1"><a:tableStyleId>{${id}}</a:tableStyleId></a:tblPr>`
  const builtIn = await readTable({
    columns: [1, 1],
    rows,
    properties: properties('5C22544A-7EE6-4342-B048-85BDC9FD1C3A'),
  })
  // One cell for each row is enough, as both columns are alike.
  const looks = builtIn.objects[0]!.tableData!.cells.map(([first]) => [
    first!.fill,
    first!.style?.color,
    first!.style?.weight,
  ])
  // The header has the full accent colour with bold white text. The row after it is band 1 and
  // gets a fifth of the colour, the next one a tenth. The style names no ink for these, so the
  // default colour stays.
  expect(looks).toEqual([
    ['#4472c4', '#ffffff', '700'],
    ['#dae3f3', '#20253b', '400'],
    ['#ecf1f9', '#20253b', '400'],
  ])
  const border = (name: string, color: string) => `<a:${name}><a:ln w="12700">${solid(color)}</a:ln></a:${name}>`
  const part = (name: string, borders: string) =>
    `<a:${name}><a:tcStyle><a:tcBdr>${borders}</a:tcBdr></a:tcStyle></a:${name}>`
  // The id differs from the one in the styles part in case and braces, and must still be found.
  const own = await readTable(
    { columns: [1, 1], rows, properties: properties('own') },
    {
      'ppt/tableStyles.xml': `<a:tblStyleLst xmlns:a="a"><a:tblStyle styleId="{OWN}">${part('wholeTbl', border('top', 'aa0000') + border('bottom', 'aa0000'))}${part('firstRow', border('bottom', '00aa00'))}</a:tblStyle></a:tblStyleLst>`,
    },
  )
  const edges = own.objects[0]!.tableData!.cells.map(([first]) =>
    Object.entries(first!.edges ?? {}).map(([side, edge]) => [side, edge.stroke]),
  )
  // Inside, the outer lines of the whole table don't count.
  expect(edges).toEqual([
    [
      ['lnT', '#aa0000'],
      ['lnB', '#00aa00'],
    ],
    [],
    [['lnB', '#aa0000']],
  ])
  // Neither the deck nor the built-in lists know this id.
  const unknown = await readTable({ columns: [1], rows, properties: properties('ABCD') })
  expect(unknown.warnings).toEqual(['本页表格使用本机尚未识别的主题样式。'])
})

test('tables that ours can’t hold become cells and lines', async () => {
  const lined = cell('x', `<a:lnB w="12700">${solid('010101')}</a:lnB>`)
  const turned = await readTable({
    columns: [1],
    rows: [[1, lined]],
    transform: place(0, 0, 100, 100, 'rot="5400000"'),
  })
  // The frame of 100 is 120 units. After a quarter turn the lower side lies upright at x = 0, and
  // a level box of 120 centred there begins at -60.
  expect(turned.objects).toMatchObject([
    { kind: 'text', name: '表 · 1, 1', rotation: expect.closeTo(90), tablePart: { row: 0, column: 0, rowSpan: 1 } },
    { kind: 'shape', shape: 'line', rotation: expect.closeTo(90), x: expect.closeTo(-60), tablePart: { edge: 'lnB' } },
  ])
  const mirrored = await readTable({
    columns: [1],
    rows: [[1, cell('x')]],
    transform: place(0, 0, 100, 100, 'flipH="1"'),
  })
  // A mirrored table isn't straight either. Left and right swapped is the same as a half turn with
  // top and bottom swapped, hence `flipV`.
  expect(mirrored.objects).toMatchObject([{ flipV: true, pptxUnflipTextH: true }])
  // The first row has one cell for two columns, so the grid is incomplete and no table object can
  // hold it.
  const hole = await readTable({
    columns: [1, 1],
    rows: [
      [0, lined],
      [0, lined + lined],
    ],
  })
  // Three cells come first, then the lower line of each.
  expect(hole.objects.map(({ kind }) => kind)).toEqual(['text', 'text', 'text', 'shape', 'shape', 'shape'])
  // Both rows have no height and share the 120 units of the frame.
  expect(hole.objects[0]!.height).toBeCloseTo(60)
  // 51 columns by 50 rows are 2550 places, just over the limit, which counts the grid and not the
  // cells that are present.
  const huge = await readTable({ columns: Array(51).fill(1), rows: Array(50).fill([1, '']) })
  expect(huge).toEqual({ objects: [], warnings: ['本页含无法转换的表格，相关表格已跳过。'] })
})
