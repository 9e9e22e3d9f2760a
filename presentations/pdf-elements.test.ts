/*
 * Builds small PDF files from strings, has a browser page take them apart, and compares the
 * pictures, texts and warnings that come out with what each case expects. The bytes travel through
 * the shared `pdf`: takePages stores them, the page fetches them as /file.pdf, and the results
 * come back as plain data. So two calls of takePages must not overlap, and beforeAll must have
 * opened the page first. The last test does the same with PDFs of real decks and looks only at the
 * wrong pixels.
 */
import { readFileSync } from 'node:fs'
import { beforeAll, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import { deckNames, hasOffice, makeDecks } from '../testing/decks.ts'
import type * as likeness from '../testing/pdf-likeness.ts'
import { servePdfRenderer } from '../testing/pdf-renderer.ts'

/**
 * A value of the browser page, not of this process: only functions handed to `evaluate` may use
 * it.
 */
declare const part: typeof likeness

/**
 * Five minutes, for the real decks alone; the other tests keep the runner's own limit.
 */
const timeoutMs = 300_000
let pdf: Uint8Array
let opened: PartPage

beforeAll(async () => {
  // The handler reads `pdf` anew at each request, so one opened page serves all tests.
  opened = await openPart('testing/pdf-likeness.ts', {
    handle: request =>
      new URL(request.url).pathname === '/file.pdf' ? new Response(new Uint8Array(pdf)) : servePdfRenderer(request),
  })
})

function takePages(bytes: Uint8Array) {
  pdf = bytes
  // This function runs in the browser, where the variables of this module don't exist; that is why
  // the bytes are fetched there and not used directly.
  return opened.page.evaluate(async () => {
    const pages = await part.takePages(await (await fetch('/file.pdf')).blob())
    // Ids are random, so an object is cut down to its box or to one line such as `Grace #000000
    // 400 family:Helvetica`. The first warning is the one that extractPdfPage gives to every page,
    // so it is left out.
    return pages.map(({ elements, conversionWarnings, wrongPixels }) => ({
      pictures: elements.filter(({ kind }) => kind === 'image').map(({ x, y, width, height }) => [x, y, width, height]),
      texts: elements
        .filter(({ kind }) => kind === 'text')
        .map(({ text, style: { color, weight, font, italic } = {} }) =>
          [text, color, weight, font, ...(italic ? ['italic'] : [])].join(' '),
        ),
      warnings: conversionWarnings.slice(1),
      wrongPixels,
    }))
  })
}

/**
 * The length is counted in characters. It is right in bytes too, because onePage writes the file
 * as latin1; a character beyond latin1 in the content would break that.
 */
const stream = (entries: string, content: string) =>
  `<< ${entries} /Length ${content.length} >> stream\n${content}\nendstream`

/**
 * Hex digits carry binary data through the string unharmed. The `>` marks the end of the data and
 * counts towards the length.
 */
const hexStream = (content: Buffer) => stream('/Filter /ASCIIHexDecode', `${content.toString('hex')}>`)

/** A font in which the letters have the numbers of their characters less 29; some programs write a map of all codes. */
const letterFont = readFileSync('node_modules/pdfjs-dist/standard_fonts/LiberationSans-Regular.ttf')
const letterNumbers = Buffer.alloc(0x20000)
// Two bytes for each code, high byte first, as a /CIDToGIDMap wants them. G is 0x47, so glyph 0x2a
// is written at byte 0x8e; codes outside the range keep glyph 0.
for (let code = 0x20; code < 0x7f; code++) letterNumbers.writeUInt16BE(code - 29, 2 * code)

/** In short tables all codes that are no letters share one glyph. */
const codeTable = letterNumbers.subarray(0, 0x100)
/**
 * Both tables know just three glyphs, those of G, a and r; their other codes lead to glyph 0. In
 * the first a code is the glyph's own number, in the second it is 0x29 lower.
 */
const [numberTable, movedTable] = [0, 0x29].map(distance => {
  const table = Buffer.alloc(0x100)
  // With the distance 0x29 the glyph 0x55 is written at place 0x2c, which is why a case shows
  // `<002C>` in the font MovedNumbers.
  for (const glyph of [0x2a, 0x44, 0x55]) table.writeUInt16BE(glyph, 2 * (glyph - distance))
  return table
}) as [Buffer, Buffer]

/** The same without the glyph for what is missing, as in many files: where it ends, there the next one begins. */
const subsetFont = Buffer.from(letterFont)
/**
 * An entry in the font's table directory holds the tag, a checksum and then the offset, four bytes
 * each, so the offset of `loca` stands 8 bytes after the start of its name.
 */
const glyphPlaces = subsetFont.readUInt32BE(subsetFont.indexOf('loca') + 8)
// Glyph 0 now starts where glyph 1 starts, which leaves it without an outline. Steps of four bytes
// fit only the long form of `loca`. The buffer is a copy, so `letterFont` stays whole.
subsetFont.copy(subsetFont, glyphPlaces, glyphPlaces + 4, glyphPlaces + 8)

/** A page of 160 by 90 points, so that one of them is ten page units. */
function onePage(content: string): Uint8Array {
  // An object's number is its place in this list plus one, and the references are written by hand:
  // the content is `4 0 R` because it comes fourth. New objects therefore belong at the end, and
  // what a page doesn't need becomes `null` instead of being dropped. The large font data goes in
  // only when the content names a font that uses it, and the annotation only when it contains the
  // word `note`.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R /OCProperties << /OCGs [14 0 R] /D << /OFF [14 0 R] >> >> >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 160 90] /Contents 4 0 R /Annots [10 0 R] /Resources 5 0 R >>',
    stream('', `0 g ${content}`),
    `<< /Font << /Plain 6 0 R /Bold 7 0 R /Signs 8 0 R /Upright 15 0 R /Level 18 0 R
      /Numbers 19 0 R /Codes 20 0 R /Subset 27 0 R /Partly 28 0 R /Soft 32 0 R
      /TableNumbers 34 0 R /MovedNumbers 35 0 R /TableCodes 36 0 R >> /XObject << /Group 9 0 R >>
      /Properties << /Hidden 14 0 R >> /ExtGState << /Clear << /ca 0 >> /Half << /SMask << /S /Luminosity /G 11 0 R >> >> >> >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica-Bold >>',
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /ToUnicode 12 0 R >>',
    stream('/Subtype /Form /BBox [0 0 160 90] /Group << /S /Transparency >>', picture(0, 0, 40, 40)),
    content.includes('note')
      ? '<< /Type /Annot /Subtype /FreeText /Rect [0 0 160 90] /F 4 /AP << /N 13 0 R >> >>'
      : 'null',
    stream('/Subtype /Form /BBox [0 0 160 90] /Group << /S /Transparency /CS /DeviceGray >>', '1 g 0 0 40 90 re f'),
    stream(
      '',
      `begincmap 1 begincodespacerange <00> <ff> endcodespacerange
      1 beginbfchar <6c> <f06c> endbfchar endcmap`,
    ),
    stream('/Subtype /Form /BBox [0 0 160 90] /Resources 5 0 R', 'BT /Bold 40 Tf 10 30 Td (Note) Tj ET'),
    '<< /Type /OCG /Name (Hidden) >>',
    '<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UCS2-V /DescendantFonts [16 0 R] >>',
    `<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light /FontDescriptor 17 0 R
      /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 2 >> >>`,
    '<< /Type /FontDescriptor /FontName /STSong-Light /Flags 4 /FontBBox [0 -200 1000 900] /Ascent 900 /Descent -200 >>',
    '<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UCS2-H /DescendantFonts [16 0 R] >>',
    '<< /Type /Font /Subtype /Type0 /BaseFont /LiberationSans /Encoding /Identity-H /DescendantFonts [21 0 R] >>',
    '<< /Type /Font /Subtype /Type0 /BaseFont /LiberationSans /Encoding /Identity-H /DescendantFonts [22 0 R] /ToUnicode 24 0 R >>',
    ...['/Identity', '25 0 R'].map(
      numbers => `<< /Type /Font /Subtype /CIDFontType2 /BaseFont /LiberationSans /FontDescriptor 23 0 R /DW 600
        /CIDToGIDMap ${numbers} /CIDSystemInfo << /Registry (Adobe) /Ordering (Identity) /Supplement 0 >> >>`,
    ),
    `<< /Type /FontDescriptor /FontName /LiberationSans /Flags 4 /FontBBox [0 -200 1000 900] /Ascent 900 /Descent -200
      /FontFile2 26 0 R >>`,
    stream(
      '',
      `begincmap 1 begincodespacerange <0000> <ffff> endcodespacerange
      1 beginbfrange <0000> <ffff> <0000> endbfrange endcmap`,
    ),
    ...(/Numbers|Codes/.test(content) ? [letterNumbers, letterFont].map(hexStream) : ['null', 'null']),
    ...['', '/ToUnicode 31 0 R'].map(
      names =>
        `<< /Type /Font /Subtype /Type0 /BaseFont /LiberationSans /Encoding /Identity-H /DescendantFonts [29 0 R] ${names} >>`,
    ),
    `<< /Type /Font /Subtype /CIDFontType2 /BaseFont /LiberationSans /DW 600 /CIDToGIDMap /Identity
      /CIDSystemInfo << /Registry (Adobe) /Ordering (Identity) /Supplement 0 >> /FontDescriptor << /Type /FontDescriptor
      /FontName /LiberationSans /Flags 4 /FontBBox [0 -200 1000 900] /Ascent 900 /Descent -200 /FontFile2 30 0 R >> >>`,
    /Subset|Partly/.test(content) ? hexStream(subsetFont) : 'null',
    stream(
      '',
      `begincmap 1 begincodespacerange <0000> <ffff> endcodespacerange
      3 beginbfchar <002a> <0047> <0055> <0072> <0044> <0044> endbfchar endcmap`,
    ),
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /ToUnicode 33 0 R >>',
    stream(
      '',
      `begincmap 1 begincodespacerange <00> <ff> endcodespacerange
      3 beginbfchar <2d> <00ad> <78> <05e9> <79> <05dc> endbfchar endcmap`,
    ),
    ...[37, 38, 39].map(
      letters =>
        `<< /Type /Font /Subtype /Type0 /BaseFont /LiberationSans /Encoding /Identity-H /DescendantFonts [${letters} 0 R] >>`,
    ),
    ...[40, 41, 42].map(
      table => `<< /Type /Font /Subtype /CIDFontType2 /BaseFont /LiberationSans /FontDescriptor 23 0 R /DW 600
        /CIDToGIDMap ${table} 0 R /CIDSystemInfo << /Registry (Adobe) /Ordering (Identity) /Supplement 0 >> >>`,
    ),
    ...[numberTable, movedTable, codeTable].map(hexStream),
  ]
  const body = objects.map((object, index) => `${index + 1} 0 obj ${object} endobj`).join('\n')
  // There is no cross-reference table, so the renderer has to find the objects by searching for
  // their `obj` marks.
  return Buffer.from(`%PDF-1.7\n${body}\ntrailer << /Root 1 0 R >>`, 'latin1')
}

/** In one colour, at a place in points from the lower left corner. */
const picture = (x: number, y: number, width: number, height: number, color = 'a@@') =>
  `q ${width} 0 0 ${height} ${x} ${y} cm BI /W 1 /H 1 /CS /RGB /BPC 8 ID ${color} EI Q`
/**
 * `look` comes after the font and before the words, so it can hold any operators for place, colour
 * or mode. Nothing is restored afterwards: a colour or a `3 Tr` also holds for the texts that
 * follow, until another one replaces it.
 */
const text = (words: string, look = '', font = 'Plain') => `BT /${font} 20 Tf ${look} (${words}) Tj ET`

/**
 * These three have to match the warnings in extractPdfPage to the letter, and the cases list them
 * in the order in which they are added there.
 */
const kept = '透明组合或蒙版中的图像与阴影保留为底层图形，暂不能单独替换。'
const scanned = '本页是扫描图与 OCR 隐藏文字层，图中文字不能作为独立文字修改；可替换整张扫描图。'
const wordless = '本页没有可直接修改的文字；文字可能是扫描图或已转为轮廓。'
/**
 * Has to give the same line as takePages does, with the same order and blanks.
 */
const word = (words: string, color = '#000000', weight = 400) => `${words} ${color} ${weight} family:Helvetica`

// A list that a case leaves out is expected to be empty. Boxes are in page units from the upper
// left corner, while the content counts points from the lower left: a picture at 10, 10 of 40 by
// 40 points lies at x 100 and y (90 - 10 - 40) * 10 = 400. Behind the mask, which is open up to x
// 40, a picture from 10 to 70 shows only 30 points, hence the width 300.
test.each<[string, string, { pictures?: number[][]; texts?: string[]; warnings?: string[] }]>([
  ['a blank page', '', { warnings: [wordless] }],
  [
    'a picture beside a drawing is cut out, one with a drawing on it stays',
    `${picture(10, 10, 40, 40)} ${picture(100, 10, 40, 40)} 1 0 0 rg 110 20 10 10 re f`,
    { pictures: [[100, 400, 400, 400]], warnings: [kept, wordless] },
  ],
  ['a picture in a transparent group stays', '/Group Do', { warnings: [kept, wordless] }],
  [
    'a picture behind a mask is cut out as it looks',
    `q /Half gs ${picture(10, 10, 60, 40)} Q`,
    { pictures: [[100, 400, 300, 400]], warnings: [wordless] },
  ],
  [
    'a scan with the text that was recognised',
    `${picture(0, 0, 160, 90)} ${text('Grace', '3 Tr 10 40 Td')}`,
    { pictures: [[0, 0, 1600, 900]], warnings: [scanned, wordless] },
  ],
  [
    'a word in two colours, on its own ground each',
    `0 g 0 45 160 45 re f ${text('Peace', '1 g 10 60 Td')} ${text('Peace', '1 0 0 rg 10 10 Td', 'Bold')}`,
    { texts: [word('Peace', '#ffffff'), word('Peace', '#ff0000', 700)] },
  ],
  [
    'letters cut out of a drawing stay in it',
    `q ${text('Peace', '7 Tr 10 40 Td', 'Bold')} 1 0 0 rg 0 0 160 90 re f Q ${text('Grace', '10 10 Td')}`,
    { texts: [word('Grace')] },
  ],
  [
    'signs of a font of their own stay in the background',
    `${text('l', '10 40 Td', 'Signs')} ${text('Grace', '30 40 Td')}`,
    { texts: [word('Grace')] },
  ],
  [
    'letters that their font only numbers stay in the background',
    `BT /Numbers 60 Tf 10 40 Td <002A00550044> Tj <0020> Tj ET ${text('Grace', '10 10 Td')}`,
    { texts: [word('Grace')] },
  ],
  [
    'so they do when the font has only the letters that the page shows',
    `BT /Subset 60 Tf 10 40 Td <002A00550044> Tj ET ${text('Grace', '10 10 Td')}`,
    { texts: [word('Grace')] },
  ],
  [
    'so they do when most numbers share one glyph',
    `BT /TableNumbers 40 Tf 10 40 Td <002A00550044> Tj /MovedNumbers 40 Tf <002C> Tj ET ${text('Grace', '10 10 Td')}`,
    { texts: [word('Grace')] },
  ],
  [
    'words with a letter that the font only numbers stay there, those with a number that is its character too do not',
    'BT /Partly 8 Tf 10 40 Td <002A00550048> Tj 0 -30 Td <002A00550044> Tj ET',
    { texts: ['GrD #000000 400 family:Liberation Sans'] },
  ],
  [
    'what stands behind a text or a blank without a place of its own stays where it is',
    `BT /Plain 40 Tf 5 50 Td (Gr) Tj /Partly 40 Tf <00550048> Tj /Plain 8 Tf (Peace) Tj ET
      BT /Partly 40 Tf 5 10 Td <0048> Tj /Plain 40 Tf (     ) Tj /Partly 40 Tf <0048> Tj ET`,
    { texts: [word('Peace')] },
  ],
  [
    'soft hyphens are written where they take room, and a loose one stays in the background',
    `1 0 0 rg ${text('23:1-6', '10 65 Td', 'Soft')} BT 100 65 Td [(A-) 333 (men)] TJ ET ${text('- Grace -', '10 45 Td', 'Soft')}
      ${text('23:1', '10 25 Td', 'Soft')} ${text('-', '48.9 25 Td', 'Soft')} ${text('6', '55.6 25 Td', 'Soft')}
      ${text('-', '10 5 Td', 'Soft')} ${text('Peace', '40 5 Td')}`,
    { texts: ['23:1-6', 'Amen', '- Grace -', '23:1-6', 'Peace'].map(words => word(words, '#ff0000')) },
  ],
  [
    'words that are read from right to left keep their colour',
    'BT /Soft 4 Tf 1 0 0 rg 10 40 Td (xy) Tj 0 0 1 rg 0 -30 Td (yxx) Tj ET',
    { texts: ['לש #ff0000 400 family:Helvetica', 'ששל #0000ff 400 family:Helvetica'] },
  ],
  [
    'letters whose codes are characters become texts',
    `BT /Codes 8 Tf 10 40 Td <00470072006100630065> Tj /Level 8 Tf 0 -30 Td <4E3B76845E735B89> Tj
      /TableCodes 8 Tf 0 60 Td <00500065006100630065> Tj ET`,
    {
      texts: [
        'Grace #000000 400 family:Liberation Sans',
        '主的平安 #000000 400 family:STSong',
        'Peace #000000 400 family:Liberation Sans',
      ],
    },
  ],
  [
    'a column of Chinese letters stays in the background',
    `BT /Upright 20 Tf 30 80 Td <4E3B80367A23> Tj ET ${text('Grace', '60 40 Td')}`,
    { texts: [word('Grace')] },
  ],
  [
    'a hidden layer stays hidden',
    `/OC /Hidden BDC ${text('Peace', '10 40 Td')} ${picture(10, 10, 40, 40)} EMC ${text('Grace', '10 10 Td')}`,
    { texts: [word('Grace')] },
  ],
  [
    'transparent text stays unseen',
    `q /Clear gs ${text('Peace', '10 40 Td')} Q ${text('Grace', '10 10 Td')}`,
    { texts: [word('Grace')] },
  ],
  [
    'words keep their slant, and no second copy comes of the invisible one beneath their shadow',
    `${text('Grace', '3 Tr 1 0 0.3 1 12 38 Tm')} ${text('Grace', '0 Tr 1 0 0.3 1 10 40 Tm')}`,
    { texts: [`${word('Grace')} italic`] },
  ],
  ['a note on the page stays in the background', '% note', { warnings: [wordless] }],
])('%s', async (_, content, { pictures = [], texts = [], warnings = [] }) => {
  const [page] = await takePages(onePage(content))
  // With two digits, closeTo lets the wrong pixels be less than 0.005 away from zero.
  expect(page).toEqual({ pictures, texts, warnings, wrongPixels: expect.closeTo(0, 2) })
})

test('recognised text becomes an object when the page shows it elsewhere', async () => {
  // The mode `3 Tr` draws nothing, as in the text layer of a scan.
  const hidden = [text('Grace', '3 Tr 10 40 Td'), text('Peace', '3 Tr 10 60 Td')]
  // `0 Tr` is needed because the invisible mode would otherwise go on. One visible text is enough
  // for the page not to count as a scan, so its hidden texts are read as well.
  const [page] = await takePages(onePage([...hidden, text('Grace', '0 Tr 0 0 1 rg 10 10 Td')].join(' ')))
  // The hidden Grace comes out in the blue of the visible one. Peace is shown nowhere and gives no
  // object.
  expect(page?.texts).toEqual([word('Grace', '#0000ff'), word('Grace', '#0000ff')])
})

test('a page of more than 200 pictures is left whole', async () => {
  // The `0 g` between the pictures doesn't change their look, but it breaks up the run of inline
  // images, which the renderer could otherwise join into one operation.
  const pictures = (count: number) =>
    onePage(Array.from({ length: count }, (_, at) => picture(at % 160, 0, 1, 1)).join(' 0 g '))
  // 201 is the first count above the limit. The error is thrown in the browser, and a part of its
  // message is enough here.
  await expect(takePages(pictures(201))).rejects.toThrow('单页图片过多')
})

test.skipIf(!hasOffice)(
  'pages of real decks look as the renderer draws them',
  async () => {
    const wrong: number[] = []
    // One deck after the other, since all of them pass through the same `pdf`.
    for (const path of await makeDecks(deckNames, 'pdf')) {
      const pages = await takePages(readFileSync(path))
      wrong.push(...pages.map(({ wrongPixels }) => wrongPixels))
    }
    // Without the comparison, numbers would be sorted as strings, and 1e-7 would come after 0.01.
    wrong.sort((a, b) => a - b)
    // Nine pages in ten must stay below 0.005: of 20 pages this is the one at index 17, the
    // eighteenth. With no pages at all the value is undefined and the test fails.
    expect(wrong[Math.ceil(wrong.length * 0.9) - 1]).toBeLessThan(0.005)
    // The worst page of all has a wider limit of its own.
    expect(wrong.at(-1)).toBeLessThan(0.04)
  },
  timeoutMs,
)
