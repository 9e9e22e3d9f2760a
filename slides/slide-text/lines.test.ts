/*
 * Checks how text is broken into lines and columns, and where its pieces end up. Most tests pass a
 * small text box to `textLines` in a fresh context and compare the texts, widths or starts of the
 * lines that come back. The rest follow a layout further, into positions, drawing calls and link
 * areas. Since the characters have a fixed width, each expected break can be found by counting
 * letters.
 */
import { expect, test } from 'vitest'
import { createTextContext } from '../../testing/text-context.ts'
import {
  drawVerticalText,
  type LinkContext,
  positionedTextLines,
  recordTextLink,
  type SlideLinkRegion,
  textLines,
  verticalTextColumns,
} from '../slide-text.ts'
import type { Paragraph, TextFields } from '../types.ts'

/** 20 px text is 10 wide for each character; a width of 100 holds ten. */
function box(fields: TextFields & { width?: number; height?: number }) {
  const insets = { left: 0, right: 0, top: 0, bottom: 0 }
  return { width: 100, height: 100, insets, ...fields, style: { size: 20, ...fields.style } }
}

/**
 * Runs are joined with a bar, so the expected strings show where one drawn piece ends and the next
 * begins, list markers included.
 */
const linesOf = (fields: Parameters<typeof box>[0]) =>
  textLines(createTextContext(), box(fields)).lines.map(line => line.runs.map(run => run.text).join('|'))

const imported = (text: string, fields: Partial<Paragraph> = {}): TextFields => ({
  pptxText: true,
  text,
  paragraphs: [{ runs: [{ text }], ...fields }],
})

// Unless a case sets its width, a line holds ten characters. White space may hang over: "abc "
// stands in a width of 30. "well-known" fills a line exactly, so its comma has to go on to the
// next. The marker "1." leaves room for seven letters, so it takes up 30, more than its two
// characters. A blank paragraph gets no number and doesn't advance the count.
test.each<[string, Parameters<typeof box>[0], string[]]>([
  ['own text breaks between words', { text: 'abc def', width: 60 }, ['abc ', 'def']],
  ['a line that is full to its end', { text: 'abc def', width: 30 }, ['abc ', 'def']],
  ['words of other alphabets', { text: 'Слово было', width: 80 }, ['Слово ', 'было']],
  ['marks never begin a line', { text: '他说,很好', width: 20 }, ['他', '说,', '很好']],
  ['opening marks never end a line', { text: '我读《诗篇》。', width: 30 }, ['我读', '《诗', '篇》。']],
  ['a character wider than its box', { text: 'abc', width: 15 }, ['a', 'b', 'c']],
  ['line breaks of every kind', { text: 'a\r\n\nb' }, ['a', '', 'b']],
  ['no wrapping', { text: 'one long line of text', wrap: false }, ['one long line of text']],
  ['a list counts visible paragraphs', { text: 'a\n \nb', style: { list: 'ordered' } }, ['1.|a', ' ', '2.|b']],
  ['a lone marker never stands alone', { text: 'ab', width: 20, style: { list: 'unordered' } }, ['•|a', 'b']],
  ['closing marks stay with their character', imported('一二三四五六七八九十。末'), ['一二三四五六七八九', '十。末']],
  ['numbers with groups stay whole', imported('abcd 1,234.50元'), ['abcd ', '1,234.50元']],
  ['words stay whole, with their marks', imported('abcdef well-known, x'), ['abcdef ', 'well-known', ', x']],
  ['a long word breaks, and goes on', imported('a abcdefghijklmn op'), ['a ', 'abcdefghij', 'klmn op']],
  ['Arabic words stay whole', imported('abcdef والكلمة'), ['abcdef ', 'والكلمة']],
  ['a space at a full line opens no new one', imported('abcdefghij \nnext'), ['abcdefghij ', 'next']],
  ['a marker before a long word', { ...imported('abcdefghijkl'), style: { list: 'ordered' } }, ['1.|abcdefg', 'hijkl']],
  ['capitals', { ...imported('straße'), style: { caps: 'all' } }, ['STRASSE']],
])('%s', (_, fields, lines) => {
  expect(linesOf(fields)).toEqual(lines)
})

/**
 * One paragraph of several runs, for words that are split between looks.
 */
const runs = (...texts: string[]): TextFields => ({
  text: texts.join(''),
  paragraphs: [{ runs: texts.map(text => ({ text })) }],
})

// "in the gar" already fills its line when "den," arrives, so "gar" is taken back and moves down
// with it. "wildernesses" needs 120 and fits no line: "wil" moves down first, and as it now begins
// its line, nothing more is taken back and "dernesses" gets a line of its own.
test.each<[string, TextFields, string[]]>([
  ['a word', runs('in the gar', 'den, he'), ['in the ', 'gar|den, he']],
  ['a word of three looks', runs('all w', 'o', 'rds end'), ['all w|o|rds ', 'end']],
  ['a closing mark', runs('一二三四五六七八九十', '，末'), ['一二三四五六七八九', '十|，末']],
  ['what fits of a word longer than a line', runs('a wil', 'dernesses'), ['a ', 'wil', 'dernesses']],
  ['whole words', runs('in the ', 'wilderness'), ['in the ', 'wilderness']],
])('%s that changes its look stays whole', (_, fields, lines) => {
  expect(linesOf(fields)).toEqual(lines)
})

// The three cases reach the hanging space by different ways: inside one run, at the end of a run
// before a wrap, and as a run of its own after a full line. In the last, the space is added to the
// text before it without widening the line.
test('white space at the end of a line doesn’t push its words aside', () => {
  // `layoutOf` is a constant declared further down. That works because the test bodies run after
  // the whole module has been evaluated.
  const widths = (fields: TextFields) => layoutOf(fields).lines.map(line => line.width)
  expect(widths({ text: 'abcd wilderness' })).toEqual([40, 100])
  expect(widths(runs('abcd ', 'wilderness'))).toEqual([40, 100])
  expect(widths(runs('abcdefghij', ' ', 'k'))).toEqual([100, 10])
})

const layoutOf = (fields: Parameters<typeof box>[0]) => textLines(createTextContext(), box(fields))

test('imported paragraphs keep their margins, indents, spacing and tabs', () => {
  const bullet = layoutOf({
    pptxText: true,
    width: 200,
    text: '• Hanging text that goes on',
    paragraphs: [
      {
        bullet: '•',
        indent: -30,
        marginLeft: 30,
        marginRight: 10,
        spaceBefore: 5,
        spaceAfter: 7,
        runs: [{ text: '• ' }, { text: 'Hanging text that goes on' }],
      },
    ],
  })
  // The first line starts at 30 - 30 = 0 and has 200 - 10 = 190 of room. The bullet is 20 wide but
  // advances 30, so its text begins at the margin, where the second line starts too. Space before
  // belongs to the first line, space after to the last.
  expect(bullet.lines).toMatchObject([
    { start: 0, limit: 190, before: 5, after: 0, runs: [{ text: '• ', advance: 30 }, { text: 'Hanging text ' }] },
    { start: 30, limit: 160, before: 0, after: 7, runs: [{ text: 'that goes on' }] },
  ])

  const advances = (fields: Parameters<typeof box>[0]) =>
    layoutOf({ width: 400, ...fields }).lines[0]!.runs.map(run => [run.text, run.advance])
  // The text ends at 100, past the stop at 96, so the tab leads to 192 and is 92 wide.
  expect(advances(imported('0123456789\tx', { pptxTabInterval: 96 }))).toEqual([
    ['0123456789', 100],
    ['\t', 92],
    ['x', 10],
  ])
  // The text ends at the first stop, but for a rounding error.
  expect(advances(imported('0123456789\tx', { pptxTabInterval: 100.001 }))[1]).toEqual(['\t', expect.closeTo(100)])
  // Without a tab interval the row isn't split, and the tab is measured as an ordinary character
  // of the run.
  expect(advances(imported('01\tx'))).toEqual([['01\tx', 40]])

  // A hanging indent pulls the first line out to 0 only when the text is aligned left. Centred,
  // the line starts at its margin.
  const centred = { align: 'center' } as const
  expect(layoutOf({ ...imported('x', { indent: -20, marginLeft: 20 }), style: centred }).lines[0]?.start).toBe(20)
  expect(layoutOf({ ...imported('x', { indent: -20, marginLeft: 20 }) }).lines[0]?.start).toBe(0)
})

// The raised number is measured at two thirds of its size, 20 instead of 30, so its two digits
// take 20. The line is still as high as the full 30 px asks for: 36.
test('the number of a verse is smaller than its words, and takes less room', () => {
  const runs = [{ text: '16', style: { baseline: 0.3, size: 30 } }, { text: 'ab' }]
  const [line] = layoutOf({ pptxText: true, text: '16ab', paragraphs: [{ runs }] }).lines
  expect(line!.runs.map(run => run.advance)).toEqual([20, 20])
  expect(line!.height).toBe(36)
})

test('wide gaps of spaces keep their width where the font of the document is missing', () => {
  const ctx = createTextContext()
  // A space of 4 is below 0.3 of the 20 px size, which is the sign that the wide font is missing.
  // The gaps then get set widths: four spaces at the start 4 × 20 × 0.5 = 40, five after text 5 ×
  // 20 × 0.4 = 40. With another font the row stays one piece of 11 × 4 = 44.
  const measureText = (text: string) => ({ width: text.length * 4 }) as TextMetrics
  const text = '    a     b'
  const layout = (font: string) =>
    textLines({ ...ctx, measureText }, box({ ...imported(text), width: 400, style: { font } })).lines[0]!.runs
  expect(layout('family:pmingliu').map(run => run.advance)).toEqual([40, 4, 40, 4])
  expect(layout('family:Arial').map(run => run.advance)).toEqual([44])
})

// Of the four blank paragraphs, two are dropped when the text is aligned to the top or bottom. In
// the middle they all stay, since blanks on either side shift the centre. Text of nothing but
// blanks keeps its lines.
test('blank paragraphs push imported text away from nothing', () => {
  const text = '\n\na\n\n'
  const lineCount = (fields: TextFields) => layoutOf({ text, ...fields }).lines.length
  expect(lineCount({})).toBe(5)
  expect(lineCount({ pptxText: true })).toBe(3)
  expect(lineCount({ pptxText: true, verticalAlign: 'bottom' })).toBe(3)
  expect(lineCount({ pptxText: true, verticalAlign: 'middle' })).toBe(5)
  expect(lineCount({ pptxText: true, text: '\n' })).toBe(2)
})

// Two columns of (220 - 20) / 2 = 100 put the second at 120. A height of 50 takes two lines of 24;
// the fifth line has no third column to go to and stays in the last one, below the box. At a
// height of 10 each column still takes one line, because an empty column never passes a line on.
test('text pours into columns, and a line too high for any column still has its place', () => {
  const columns = (height: number, rtl = false) => {
    const element = box({
      pptxText: true,
      height,
      width: 220,
      text: 'a\nb\nc\nd\ne',
      pptxTextColumns: { count: 2, gap: 20, rtl },
    })
    return positionedTextLines(element, textLines(createTextContext(), element)).map(({ x, y }) => [x, y])
  }
  expect(columns(50)).toEqual([
    [0, 0],
    [0, 24],
    [120, 0],
    [120, 24],
    [120, 48],
  ])
  expect(columns(50, true)[0]).toEqual([120, 0])
  expect(columns(10).slice(0, 2)).toEqual([
    [0, 0],
    [120, 0],
  ])
})

test('letters that join are measured together, whole characters stay whole, and Arabic reads from the right', () => {
  const arabic = layoutOf({ text: 'في البدء كان', width: 90 })
  expect(arabic.lines.map(line => line.runs.map(run => run.text))).toEqual([['في البدء '], ['كان']])
  expect(arabic.lines[0]?.direction).toBe('rtl')
  // Decomposed, each syllable is three code units and so 30 wide. A break inside one would tear
  // its letters apart.
  const korean = '말씀'.normalize('NFD')
  expect(linesOf({ text: korean, width: 30 })).toEqual(['말', '씀'].map(syllable => syllable.normalize('NFD')))
  expect(linesOf({ ...imported(korean), width: 30 })).toEqual(['말', '씀'].map(syllable => syllable.normalize('NFD')))
})

// Characters follow each other at 26, so three fit into a height of 80. The family is several code
// points joined into one glyph and must not be split. With bottom alignment a lone glyph stands at
// 67, level with the last one of the full column.
test('vertical text goes down by whole characters, and in columns from the right', () => {
  const element = box({ text: '太初有道\n👨‍👩‍👧', height: 80, width: 100, verticalAlign: 'bottom' })
  const layout = verticalTextColumns(element)
  expect(layout.columns.map(({ glyphs }) => glyphs.map(({ glyph }) => glyph))).toEqual([
    ['太', '初', '有'],
    ['道'],
    ['👨‍👩‍👧'],
  ])
  const drawn: [string, number, number][] = []
  const fillText = (text: string, x: number, y: number) => drawn.push([text, Math.round(x), Math.round(y)])
  drawVerticalText({ fillText } as unknown as CanvasRenderingContext2D, element, layout)
  expect(drawn).toEqual([
    ['太', 89, 15],
    ['初', 89, 41],
    ['有', 89, 67],
    ['道', 66, 67],
    ['👨‍👩‍👧', 44, 67],
  ])
})

test('a linked run leaves its area on the page, turned with its object', () => {
  const slideLinkRegions: SlideLinkRegion[] = []
  // A quarter turn at half scale. The centre of the area, (60, 40), lands on (380, 130) of the
  // canvas, and the expected region has its centre at twice that, (760, 260). The same doubling
  // undoes the half scale, so the size stays 100 by 40.
  const matrix = { a: 0, b: 0.5, c: -0.5, d: 0, e: 400, f: 100 }
  const ctx = { slideLinkRegions, canvas: { width: 800 }, getTransform: () => matrix } as unknown as LinkContext
  recordTextLink(ctx, { text: ' Go ', slideLink: 'page' }, 10, 20, 100, 40)
  // A run without a link, or with nothing but white space to click on, must leave no area.
  for (const run of [{ text: 'no link' }, { text: ' ', webLink: 'https://example.org' }])
    recordTextLink(ctx, run, 0, 0, 9, 9)
  expect(slideLinkRegions).toEqual([
    { x: 710, y: 240, width: 100, height: 40, rotation: 90, text: 'Go', slideLink: 'page' },
  ])
})
