import { expect, test } from 'vitest'
import { createTextContext } from '../../testing/text-context.ts'
import { textLines } from '../slide-text.ts'
import type { Paragraph, TextFields } from '../types.ts'

/** 20 px text is 10 wide for each character; a width of 100 holds ten. */
function box(fields: TextFields & { width?: number; height?: number }) {
  const insets = { left: 0, right: 0, top: 0, bottom: 0 }
  return { width: 100, height: 100, insets, ...fields, style: { size: 20, ...fields.style } }
}

const linesOf = (fields: Parameters<typeof box>[0]) =>
  textLines(createTextContext(), box(fields)).lines.map(line => line.runs.map(run => run.text).join('|'))

const imported = (text: string, fields: Partial<Paragraph> = {}): TextFields => ({
  pptxText: true,
  text,
  paragraphs: [{ runs: [{ text }], ...fields }],
})

test.each<[string, Parameters<typeof box>[0], string[]]>([
  ['own text breaks anywhere and keeps spaces', { text: 'abc def', width: 30 }, ['abc', ' de', 'f']],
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
  ['a space at a full line opens no new one', imported('abcdefghij \nnext'), ['abcdefghij', 'next']],
  ['a marker before a long word', { ...imported('abcdefghijkl'), style: { list: 'ordered' } }, ['1.|abcdefg', 'hijkl']],
  ['capitals', { ...imported('straße'), style: { caps: 'all' } }, ['STRASSE']],
])('%s', (_, fields, lines) => {
  expect(linesOf(fields)).toEqual(lines)
})
