/*
 * Checks how imported text is shrunk to its box, and what is reported when that fails. Most tests
 * build an object with `imported`, lay it out in a fresh text context and compare the size, the
 * overflow or the tops of the lines. The later tests go past the box: they scale a record
 * directly, look for objects that the text runs into, and shrink it above them. Widths and heights
 * are round numbers, so the expected values can be worked out by hand.
 */
import { expect, test } from 'vitest'
import { createTextContext } from '../../testing/text-context.ts'
import {
  fitImportedTextAbove,
  fittedObjectText,
  importedTextCollisions,
  isVerticalLayout,
  objectTextOverflow,
  positionedTextLines,
  scaleObjectText,
} from '../slide-text.ts'
import type { SlideObject, TextStyle } from '../types.ts'

const noInsets = { left: 0, right: 0, top: 0, bottom: 0 }

/** Imported text of lines without wrapping; a line of 40 px is 48 high. */
function imported(lines: number, { style, ...fields }: Partial<SlideObject> = {}): SlideObject {
  const text = Array(lines).fill('text').join('\n')
  const object = { kind: 'text', x: 0, y: 0, width: 400, height: 48, text, pptxText: true, insets: noInsets } as const
  // The style is merged after the other fields, so a case that sets only part of it keeps the size
  // of 40.
  return { ...object, ...fields, style: { size: 40, ...style } }
}

const fittedSize = (object: SlideObject) => fittedObjectText(createTextContext(), object).element.style?.size

// Two lines of 40 px need 96. Unmarked text may go down to 0.86 of its size, or 82.56, which suits
// a box of 90 but not one of 60. Marked text may go to 0.65, or 62.4, which suits 64 but not 48.
// No case goes below 12 px, and where even the lowest size overflows, the full size comes back.
test.each<[string, SlideObject, number]>([
  ['text that fits', imported(1), 40],
  ['a little too high', imported(2, { height: 90 }), 37.55],
  ['too high for its lowest size', imported(2, { height: 60 }), 40],
  ['marked to shrink', imported(2, { height: 64, pptxAutoFit: true }), 26],
  ['marked to shrink, but much too high', imported(2, { height: 48, pptxAutoFit: true }), 40],
  ['without a size of its own, as far as it must', imported(24, { height: 600, pptxFitDefaultSize: true }), 20.6],
  ['without a size of its own, but illegible if it fitted', imported(2, { height: 28, pptxFitDefaultSize: true }), 40],
  ['with an empty line at its end', { ...imported(1, { pptxAutoFit: true }), text: 'text\n' }, 40],
  ['small text, down to 12 px', imported(2, { height: 29, pptxAutoFit: true, style: { size: 16 } }), 12],
  ['text below 12 px', imported(2, { height: 23, pptxAutoFit: true, style: { size: 10 } }), 10],
  ['own text', { ...imported(2, { height: 90 }), pptxText: false }, 40],
])('the size of %s', (_, object, size) => {
  // A precision of 0 accepts a difference below 0.5. Five halvings only come near the best size:
  // from 0.86 to 1 they move in steps of 0.004375, and 18 steps give 0.93875, or 37.55 px.
  expect(fittedSize(object)).toBeCloseTo(size, 0)
})

test('shrinking leaves the record alone, and is done once for all draws', () => {
  const object = imported(2, { height: 90 })
  const before = structuredClone(object)
  const ctx = createTextContext()
  const first = fittedObjectText(ctx, object)
  const { measured } = ctx
  // The clone is another object with the same content, so a result without new measuring shows
  // that fits are remembered by content and not by identity.
  expect(fittedObjectText(ctx, structuredClone(object))).toEqual(first)
  expect(ctx.measured).toBe(measured)
  expect(object).toEqual(before)
  // The height is part of the key, so one unit more has to be measured anew.
  fittedObjectText(ctx, { ...object, height: 91 })
  expect(ctx.measured).toBeGreaterThan(measured)
})

test('a mark alone may stand over its box, and a label on a mirrored shape gives up its margins first', () => {
  const mark = { ...imported(1, { height: 10, width: 10 }), text: '、' }
  expect(fittedObjectText(createTextContext(), mark)).toMatchObject({ overflow: false, allowOverhang: true })
  const insets = { left: 0, right: 0, top: 6, bottom: 6 }
  // The line needs 48 but has 50 - 12 = 38 between the margins. Without them it fits, so its size
  // is never touched.
  const label = imported(1, { height: 50, insets, verticalAlign: 'middle', pptxUnflipTextH: true })
  const { element, overflow } = fittedObjectText(createTextContext(), label)
  expect([overflow, element.style?.size, element.insets]).toEqual([false, 40, noInsets])
})

// Turned by -90, the text gets a box 48 wide and 50 high. Its four letters of 20 each don't fit
// side by side, so they break into two lines, 96 high.
test.each<[string, Partial<SlideObject>, unknown]>([
  ['a picture', { kind: 'image' }, null],
  ['a clock', { widget: 'clock' }, null],
  ['a hidden object', { hidden: true }, null],
  ['an object without text', { text: '' }, null],
  ['text that is too high', { height: 20 }, { overflow: true, horizontal: false, requiredHeight: 48 }],
  [
    'turned text, which is as wide as its box is high',
    { width: 50, pptxTextRotation: -90 },
    { overflow: true, horizontal: false, requiredHeight: 96 },
  ],
])('the overflow of %s', (_, fields, expected) => {
  expect(objectTextOverflow(createTextContext(), imported(1, fields))).toEqual(expected)
})

// The two lines need 96 and can't shrink into 48, so bottom alignment starts at 48 - 96 = -48 and
// middle at half of that. In a height of 196 the spare 100 is split evenly.
test('text that is too high hangs over its box, but begins at its top where it is to be cut off', () => {
  const tops = (fields: Partial<SlideObject>) => {
    const { element, layout } = fittedObjectText(createTextContext(), imported(2, fields))
    if (isVerticalLayout(layout)) throw new Error('not vertical')
    return positionedTextLines(element, layout).map(line => line.y)
  }
  expect(tops({ verticalAlign: 'bottom' })).toEqual([-48, 0])
  expect(tops({ verticalAlign: 'middle' })).toEqual([-24, 24])
  expect(tops({ verticalAlign: 'bottom', pptxClipText: true })).toEqual([0, 48])
  expect(tops({ verticalAlign: 'middle', height: 196 })).toEqual([50, 98])
})

test('scaling takes along every distance of the text', () => {
  const style: TextStyle = { size: 33.33, lineHeightPx: 50, letterSpacing: 2 }
  const paragraph = { spaceBefore: 4, spaceAfter: 6, marginLeft: 8, marginRight: 10, indent: -8 }
  const object = imported(1, { pdfBaseline: 30, insets: { ...noInsets, top: 6 } })
  object.style = {}
  // Paragraph and run share one style object. Scaling it in place once for each would leave a
  // quarter of its values instead of half.
  object.paragraphs = [{ ...paragraph, style, runs: [{ text: 'text', style }] }]
  scaleObjectText(object, 0.5)
  const half: TextStyle = { size: 16.67, lineHeightPx: 25, letterSpacing: 1 }
  expect(object).toMatchObject({ style: { size: 20 }, pdfBaseline: 15, insets: { top: 6 } })
  expect(object.paragraphs).toEqual([
    {
      spaceBefore: 2,
      spaceAfter: 3,
      marginLeft: 4,
      marginRight: 5,
      indent: -4,
      style: half,
      runs: [{ text: 'text', style: half }],
    },
  ])
})

// The three lines end at 144 and are 80 wide, so a shape at x 90 or y 145 is just out of reach. A
// clearance is the top of the nearest obstacle less 1.
test('text that runs into an object below is found, and shrinks until it ends above', () => {
  const ctx = createTextContext()
  const text = imported(3, { height: 200, pptxAutoFit: true })
  const shape = (fields: Partial<SlideObject>): SlideObject => ({ x: 0, y: 120, width: 400, height: 50, ...fields })
  const clearance = (...objects: SlideObject[]) => importedTextCollisions(ctx, [text, ...objects]).get(text)
  expect(clearance(shape({ fill: '#ffffff' }))).toBe(119)
  expect(clearance(shape({ fill: '#ffffff' }), shape({ y: 110, kind: 'image' }))).toBe(109)
  const harmless: Partial<SlideObject>[] = [
    { fill: '#ffffff', fillOpacity: 0.5 },
    { fill: 'none', stroke: '#000000', strokeWidth: 2, shape: 'line' },
    { fill: '#ffffff', x: 90 },
    { fill: '#ffffff', y: 145 },
    { fill: '#ffffff', rotation: 5 },
    { fill: '#ffffff', hidden: true },
  ]
  for (const fields of harmless) expect(clearance(shape(fields)), JSON.stringify(fields)).toBeUndefined()
  // An object without a fill still counts through its own text, but from lower down than a filled
  // shape at y 100, which would give 99.
  expect(clearance({ ...imported(1, { y: 100 }), fill: 'none' })).toBeCloseTo(108.2)

  // The lowest ratio is 0.65, and the halvings arrive at 0.825: 33 px, three lines of 39.6, 118.8
  // in all. Only style and paragraphs are copied back, so the box keeps its height.
  fitImportedTextAbove(ctx, text, 119)
  expect(text.height).toBe(200)
  expect(text.style?.size).toBeLessThan(34)
  expect(clearance(shape({ fill: '#ffffff' }))).toBeUndefined()
  const { size } = text.style!
  // A height of 50 has room for one line of 33 px, so fitting is tried, but three lines at 0.65 of
  // that still need about 77. The element must then stay as it is.
  fitImportedTextAbove(ctx, text, 50)
  expect(text.style?.size).toBe(size)
})
