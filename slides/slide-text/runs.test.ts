/*
 * Pins down which look, indent and spacing text keeps while its runs are cut, retyped, or turned
 * from paragraphs into a flat list and back. New text is expected to go on with the look before
 * it, except behind a list marker, a verse number or a line break, where the words that follow
 * give the look. Stored runs and paragraphs count only while they spell the text beside them.
 * Several tests write to one element again and again, as typing does, so the order of their steps
 * matters.
 */
import { expect, test } from 'vitest'
import {
  clearImportedListMarkers,
  formatTextRange,
  objectListStyle,
  objectTextRuns,
  replaceTextRuns,
  runsInSelection,
  validBodyRuns,
  writeObjectRuns,
  writeObjectText,
} from '../slide-text.ts'
import type { PageTextRun, Slide, TextFields } from '../types.ts'

const bold = (text: string): PageTextRun => ({ text, bold: true })
const plain = (text: string): PageTextRun => ({ text })

test('a range is cut out of the runs it touches', () => {
  const runs = [bold('abc'), plain('def')]
  const red = (run: PageTextRun) => ({ ...run, color: '#ff0000' })
  // Offsets run through the joined text 'abcdef' and the end is exclusive: 1 to 4 takes 'bc' from
  // the first run and 'd' from the second.
  expect(formatTextRange(runs, 1, 4, red)).toEqual([bold('a'), red(bold('bc')), red(plain('d')), plain('ef')])
  // A change that returns undefined takes the piece out.
  expect(formatTextRange(runs, 0, 3, () => undefined)).toEqual([plain('def')])
  // A range that starts behind the last character touches no run, so the runs come back as equal
  // copies.
  expect(formatTextRange(runs, 6, 9, red)).toEqual(runs)
  expect(runsInSelection(runs, { start: 2, end: 5 })).toEqual([bold('c'), plain('de')])
  // Both functions work on clones, so the runs passed in must still be whole here.
  expect(runs).toEqual([bold('abc'), plain('def')])
})

// Each row holds a name, the old runs, the new text and the runs expected. Inserted text stays a
// run of its own even beside one of the same look, as replaceTextRuns doesn't join. The emoji and
// the Han characters share their first code unit with their replacement, yet must be exchanged
// whole. With the accent, the common start falls back from 4 to 3, because 'e' and its accent are
// one character.
test.each<[string, PageTextRun[], string, PageTextRun[]]>([
  ['typing where two runs meet', [bold('ab'), plain('cd')], 'abXcd', [bold('ab'), bold('X'), plain('cd')]],
  ['typing before everything', [bold('ab'), plain('cd')], 'Xabcd', [bold('X'), bold('ab'), plain('cd')]],
  ['another text', [bold('ab'), plain('cd')], 'xyz', [bold('xyz')]],
  ['a repeated letter', [plain('a'), bold('a')], 'aaa', [plain('a'), bold('a'), bold('a')]],
  ['taking out', [bold('ab'), plain('cd')], 'ad', [bold('a'), plain('d')]],
  ['one emoji for another', [bold('a😀b')], 'a😁b', [bold('a'), bold('😁'), bold('b')]],
  ['a rare Han character for another', [plain('𠮷野')], '𠮸野', [plain('𠮸'), plain('野')]],
  [
    'an accent on the letter before',
    [bold('cafe'), plain('s')],
    'cafe\u0301s',
    [bold('caf'), bold('e\u0301'), plain('s')],
  ],
  ['text where there was none', [], 'a', [plain('a')]],
])('new text keeps the look of the old: %s', (_, runs, text, expected) => {
  expect(replaceTextRuns(runs, text)).toEqual(expected)
})

test('the text of an object can be edited as one list of runs', () => {
  const element: TextFields = {
    text: 'one\ntwo',
    paragraphs: [
      { indent: 1, runs: [{ text: 'one', style: { weight: '700' } }] },
      { indent: 2, runs: [{ text: 'two' }] },
    ],
  }
  // writeObjectRuns changes the element in place, so the comparison needs a copy from before.
  const before = structuredClone(element)
  const runs = objectTextRuns(element)
  expect(runs.map(run => run.text)).toEqual(['one', '\n', 'two'])
  writeObjectRuns(element, runs)
  expect(element).toEqual(before)
  // 'new\n' is inserted behind the line break and copies its paragraph fields. That break belongs
  // to the paragraph it opens, so the new line gets indent 2, not 1.
  writeObjectRuns(element, replaceTextRuns(runs, 'one\nnew\ntwo'))
  expect(element.text).toBe('one\nnew\ntwo')
  expect(element.paragraphs?.map(({ indent }) => indent)).toEqual([1, 2, 2])

  // The paragraphs don't spell '12:30', so they are passed over and the text comes as one run
  // without a look.
  expect(objectTextRuns({ ...element, text: '12:30' })).toEqual([{ text: '12:30' }])
  // Even an empty list leaves one paragraph with an empty run.
  writeObjectRuns(element, [])
  expect(element).toMatchObject({ text: '', paragraphs: [{ runs: [{ text: '' }] }] })
})

test('text that is written letter by letter keeps the look before it and stays one run', () => {
  const red = { color: '#aa0000', size: 60 }
  const plain = { size: 30 }
  const marker = { color: '#ff8800' }
  const element: TextFields = {
    text: '• one\n\nend',
    paragraphs: [
      {
        bullet: '•',
        runs: [
          { text: '• ', style: marker },
          { text: 'one', style: red },
        ],
      },
      { runs: [] },
      { spaceAfter: 5, runs: [{ text: 'end', style: plain }] },
    ],
  }
  // Every call goes on from what the last one left in the element, so these expectations can't be
  // reordered.
  const write = (...texts: string[]) => {
    for (const text of texts) writeObjectText(element, text)
    return element.paragraphs?.map(({ runs }) => runs)
  }
  const first = [
    { text: '• ', style: marker },
    { text: 'ones', style: red },
  ]
  const last = [{ text: 'the end', style: plain }]
  // The 't' stands right behind a line break and takes the look of 'end', with which it then joins
  // into one run. The blank line gets an empty run in the red of the line above.
  expect(write('• ones\n\nend', '• ones\n\ntend', '• ones\n\nthend', '• ones\n\nthe end')).toEqual([
    first,
    [{ text: '', style: red }],
    last,
  ])
  // The empty run on the blank line hands its red to the first letter typed there.
  expect(write('• ones\na\nthe end', '• ones\nab\nthe end')).toEqual([first, [{ text: 'ab', style: red }], last])
  // A line that is begun before another one goes on as the line above.
  expect(write('• ones\nab\n\nthe end', '• ones\nab\nc\nthe end')?.[2]).toEqual([{ text: 'c', style: red }])
  write('• ones\nab\nthe end')
  const written = '• ones\nab\nthe end\n'
  // No words follow the last line break, so the new line goes on in the look of 'the end'.
  expect(write(written, `${written}a`, `${written}ab`)?.at(-1)).toEqual([{ text: 'ab', style: plain }])

  // The marker's colour is its own.
  expect(write('• x\nab\nthe end', '• \nab\nthe end', '• y\nab\nthe end')?.[0]).toEqual([
    { text: '• ', style: marker },
    { text: 'y', style: red },
  ])

  element.paragraphs = [
    { indent: 5, runs: [{ text: 'all', style: red }] },
    { indent: 6, runs: [{ text: 'gone', style: plain }] },
  ]
  // The text must be set along with the paragraphs, or they would no longer spell it and their
  // looks would be ignored.
  element.text = 'all\ngone'
  // Emptying the text keeps the end of the first line, which carries its red and indent 5 on to
  // 'a'. Nothing of the second paragraph is left.
  write('', 'a', 'ab')
  expect(element.paragraphs).toEqual([{ indent: 5, runs: [{ text: 'ab', style: red }] }])
})

test('lines stay as they are when one is begun or taken out between them', () => {
  const element: TextFields = {
    text: 'one\ntwo\nlast',
    paragraphs: ['one', 'two', 'last'].map((text, index) => ({ indent: index + 1, runs: [{ text }] })),
  }
  const indents = (text: string) => {
    writeObjectText(element, text)
    return element.paragraphs?.map(({ indent }) => indent)
  }
  // 'last' keeps its own indent 3 when the line before it goes.
  expect(indents('one\nlast')).toEqual([1, 3])
  // The blank line is begun at the end of 'one' and so copies indent 1, not the 3 of the line
  // below.
  expect(indents('one\n\nlast')).toEqual([1, 1, 3])
})

test('a verse that is written anew is not as small as its number', () => {
  const number = { baseline: 0.3 }
  const words = { color: '#ff0000' }
  const verse = [
    { text: '16', style: number },
    { text: '神爱世人', style: words },
  ]
  // Each call starts from a new element. The calls can share `verse` because writeObjectText
  // builds new runs and leaves the old ones alone.
  const write = (...texts: string[]) => {
    const element: TextFields = { text: '16神爱世人', paragraphs: [{ runs: verse }] }
    for (const text of texts) writeObjectText(element, text)
    return element.paragraphs![0]!.runs
  }
  const written = [
    { text: '16', style: number },
    { text: '耶稣', style: words },
  ]
  expect(write('16耶稣')).toEqual(written)
  // With the words gone, an empty run behind '16' still holds their look for the next letter.
  expect(write('16', '16耶', '16耶稣')).toEqual(written)
  // The '7' is still a raised number, so it keeps the number's look and joins the '1'.
  expect(write('17神爱世人')).toEqual([{ text: '17', style: number }, verse[1]])
  // Words written over the number itself take the look of the words behind it.
  expect(write('耶稣')).toEqual([{ text: '耶稣', style: words }])
})

test('the markers of an imported list leave its text when another list is chosen', () => {
  const element: TextFields = {
    text: '• one\nplain',
    paragraphs: [
      { bullet: '•', indent: -20, marginLeft: 30, runs: [{ text: '• ' }, { text: 'one' }] },
      { indent: 5, runs: [{ text: 'plain' }] },
    ],
  }
  // A bullet with a letter or digit in it, like 'a)', means an ordered list; '•' has neither.
  expect(objectListStyle(element)).toBe('unordered')
  expect(objectListStyle({ paragraphs: [{ bullet: 'a)', runs: [] }] })).toBe('ordered')
  // The margin becomes 30 - 20 = 10, which is where the bullet stood. The paragraph without a
  // bullet keeps its indent.
  expect(clearImportedListMarkers(element)).toBe(true)
  expect(element).toEqual({
    text: 'one\nplain',
    paragraphs: [
      { marginLeft: 10, runs: [{ text: 'one' }] },
      { indent: 5, runs: [{ text: 'plain' }] },
    ],
  })
  // No paragraph has a bullet any more, so a second call changes nothing and says so.
  expect(clearImportedListMarkers(element)).toBe(false)
})

test('the runs of a page count only while they spell its text, and only with what is known of them', () => {
  // The cast lets values through that the type of a page would refuse.
  const page = (bodyRuns: unknown) => ({ body: '神爱', bodyRuns }) as Slide
  const run = {
    text: '神',
    bold: true,
    italic: 'yes',
    color: '#FF0000',
    highlight: 'red',
    font: 'x'.repeat(201),
    size: 9,
  }
  // A bad field costs only itself: the string for italic, 'red', the font name one character over
  // the limit of 200 and the unknown size go, while the run stays.
  expect(validBodyRuns(page([run, { text: '爱' }]))).toEqual([
    { text: '神', bold: true, color: '#FF0000' },
    { text: '爱' },
  ])
  // The first two lists don't spell '神爱', and the other two values are no arrays.
  for (const runs of [[run, { text: '世' }], [run, null], 'runs', undefined])
    expect(validBodyRuns(page(runs))).toBeUndefined()
})
