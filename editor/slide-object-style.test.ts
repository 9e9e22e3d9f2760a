// Looks taken from one object and given to another, as plain records.
import { expect, test } from 'vitest'
import type { SlideObject } from '../slides/types.ts'
import { applyObjectStyle, type ObjectStyle, readObjectStyle } from './slide-object-style.ts'

const box = { x: 0, y: 0, width: 400, height: 100 }
const text = (fields: Partial<SlideObject>): SlideObject => ({ ...box, kind: 'text', text: '恩典', ...fields })
/**
 * An empty look of the text kind, to which each test adds only the fields it is about.
 */
const look = (fields: Partial<ObjectStyle>): ObjectStyle => ({ kind: 'text', style: {}, appearance: {}, ...fields })

test('the first letters tell the look, and no content goes with it', () => {
  // The empty run is dropped and '16' is passed over for its baseline, so the third run decides:
  // its 60 and red win over the object's 40 and dark blue. The highlight is no part of a look, and
  // the border pattern is read as `dashed`.
  const object = text({
    style: { font: 'auto', size: 40, color: '#20253b', highlight: '#ffff00' },
    paragraphs: [
      {
        runs: [
          { text: '' },
          { text: '16', style: { baseline: 0.3 } },
          { text: '恩典', style: { size: 60, color: '#ff0000' } },
        ],
      },
    ],
    fill: '#ffffff',
    borderPattern: 'dashed',
  })
  expect(readObjectStyle(object)).toEqual({
    kind: 'text',
    style: { font: 'auto', size: 60, color: '#ff0000' },
    appearance: { fill: '#ffffff', dashed: true },
  })
})

test('a look governs the whole text, and what it lacks returns to the default', () => {
  // Alignment, italics and the run's colour go, since the look lacks them, and leave an empty
  // style behind. Highlight and strike stay because a look doesn't cover them. The gradient goes
  // only because the look brings a fill.
  const object = text({
    style: { size: 40, italic: true, highlight: '#ffff00' },
    paragraphs: [
      { style: { align: 'right' }, runs: [{ text: '恩典', style: { color: '#ff0000', strike: 'single' } }] },
    ],
    cornerRadius: 30,
    borderPattern: 'dotted',
    fillGradient: { stops: [] },
  })
  const applied = look({ style: { size: 60 }, appearance: { fill: '#aabbcc' } })
  expect(applyObjectStyle(object, applied)).toBe(true)
  expect(object).toEqual(
    text({
      style: { size: 60, highlight: '#ffff00' },
      paragraphs: [{ style: {}, runs: [{ text: '恩典', style: { strike: 'single' } }] }],
      fill: '#aabbcc',
    }),
  )
})

test('imported text grows with its box, and its lines keep apart', () => {
  // From 30 to 60 is a factor of 2, which doubles width, height and baseline. The exact line
  // height of 33 is dropped, as it would win over the look's line height.
  const object = text({ style: { size: 30, lineHeightPx: 33 }, pdfBaseline: 24 })
  applyObjectStyle(object, look({ style: { size: 60 } }))
  expect(object).toEqual(text({ width: 800, height: 200, style: { size: 60 }, pdfBaseline: 48 }))
})

test('a stored look may hold anything', () => {
  // Only the opacity survives: the size is a string, the colour is null, the fill is an object,
  // and `webLink` and `x` are no fields of a look.
  const stored = {
    kind: 'text',
    style: { size: '60', color: null, webLink: 'x' },
    appearance: { x: 5, opacity: 0.5, fill: {} },
  }
  const object = text({})
  expect(applyObjectStyle(object, stored as unknown as ObjectStyle)).toBe(true)
  expect(object).toEqual(text({ style: {}, opacity: 0.5 }))
  // A preset without `style` and `appearance` is accepted as an empty look.
  expect(applyObjectStyle(object, { kind: 'text' } as ObjectStyle)).toBe(true)
  expect(applyObjectStyle(text({ locked: true }), look({}))).toBe(false)
  expect(applyObjectStyle(object, look({ kind: 'shape' }))).toBe(false)
})
