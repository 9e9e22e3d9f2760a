/*
 * Checks page arithmetic against written-out numbers: page sizes, corner drags, alignment, layer
 * moves and the change of page ratio. Small builders make boxes and pages with just the fields a
 * case needs. Resizing and aligning answer new coordinates and leave their box alone, while a
 * layer move changes the slide in place, so the steps of that test build on each other. The ratio
 * change answers a copy, which is compared with its source. Turned boxes are compared
 * approximately, because sines and cosines leave rounding residue.
 */
import { expect, test } from 'vitest'
import {
  alignSlideElement,
  changeSlideRatio,
  type ElementCorner,
  importedSlideAspectRatio,
  moveSlideLayer,
  newSlide,
  resizeSlideElement,
  slidePageSize,
} from './slide-geometry.ts'
import type { Slide, SlideObject } from './types.ts'

/**
 * The extra fields are spread last, so a case can also replace the kind, as the table below does.
 */
const box = (x: number, y: number, width: number, height: number, fields: Partial<SlideObject> = {}): SlideObject => ({
  kind: 'shape',
  x,
  y,
  width,
  height,
  ...fields,
})
/**
 * Without this source mode the elements would be neither drawn nor moved between layers. No ratio
 * is set, which counts as 16:9.
 */
const imported = (fields: Partial<Slide>): Slide => ({ ...newSlide(), sourceMode: 'elements', ...fields })
const ids = (objects: Slide['elements']) => objects?.map(({ id }) => id).join('')

test('knows the page ratios', () => {
  // 14 / 9 is the boundary itself, and the comparison is strict, so it falls to 16:9.
  expect([
    importedSlideAspectRatio(1024, 768),
    importedSlideAspectRatio(1280, 720),
    importedSlideAspectRatio(14, 9),
  ]).toEqual(['4:3', '16:9', '16:9'])
  expect(slidePageSize({ aspectRatio: '4:3' })).toEqual({ width: 1600, height: 1200 })
  // A ratio that is not known, let in by the cast, gets the height of 16:9, like a missing one.
  expect(slidePageSize({ aspectRatio: '4/3' as '4:3' })).toEqual({ width: 1600, height: 900 })
  expect(slidePageSize()).toEqual({ width: 1600, height: 900 })
})

// Expected values are x, y, width and height. In the quarter turn, dragging 100 down the page is
// 100 along the object's own width: it grows to 500, the centre moves down by 50, and x becomes
// 200 - 250 = -50. With the ratio kept, 5000 / 400 would scale by 12.5, but the width limit of
// 3200 allows 8. A line of height 1 takes its scale from the width alone, 1212 / 1200 = 1.01, and
// does not get thinner than it was. The picture 4000 wide is past the limit, so it keeps that
// width.
test.each<[string, SlideObject, ElementCorner, [number, number], boolean, [number, number, number, number]]>([
  ['outwards', box(10, 20, 400, 220), 'se', [100, 50], false, [10, 20, 500, 270]],
  ['inwards', box(10, 20, 400, 220), 'nw', [100, 50], false, [110, 70, 300, 170]],
  ['beyond the opposite corner', box(10, 20, 400, 220), 'ne', [-900, 900], false, [10, 236, 4, 4]],
  ['turned a quarter', box(0, 0, 400, 200, { rotation: 90 }), 'se', [0, 100], false, [-50, 50, 500, 200]],
  ['far out with the ratio kept', box(0, 0, 400, 200), 'se', [4600, 0], true, [0, 0, 3200, 1600]],
  ['an imported line', box(0, 0, 1200, 1), 'se', [1, 0], false, [0, 0, 1201, 1]],
  ['an imported line with the ratio kept', box(0, 0, 1200, 1), 'se', [12, 3], true, [0, 0, 1212, 1.01]],
  ['an imported line made shorter', box(0, 0, 1200, 1), 'se', [-600, 0], true, [0, 0, 600, 1]],
  ['an oversized picture', box(0, 0, 4000, 1000), 'se', [100, 10], false, [0, 0, 4000, 1010]],
])('resizes by a corner: %s', (_name, element, corner, [dx, dy], keepRatio, expected) => {
  const { x, y, width, height } = resizeSlideElement(element, corner, dx, dy, keepRatio)
  expected.forEach((value, index) => {
    expect([x, y, width, height][index]).toBeCloseTo(value, 6)
  })
})

test('the opposite corner of a turned object keeps its place on the page', () => {
  // The top left corner, turned by 30 degrees about the centre; it lies opposite the dragged 'se'
  // corner.
  const corner = ({ x, y, width, height }: SlideObject) => {
    const angle = (30 * Math.PI) / 180
    return [
      x + width / 2 - (width / 2) * Math.cos(angle) + (height / 2) * Math.sin(angle),
      y + height / 2 - (width / 2) * Math.sin(angle) - (height / 2) * Math.cos(angle),
    ]
  }
  const element = box(100, 100, 400, 220, { rotation: 30 })
  // The resize answers no rotation, so its box is laid over the element to keep the angle.
  const resized = { ...element, ...resizeSlideElement(element, 'se', 70, -40) }
  // Without a real change of size, the corner would stay in place trivially.
  expect(resized.width).not.toBeCloseTo(element.width)
  expect(corner(resized)[0]).toBeCloseTo(corner(element)[0]!)
  expect(corner(resized)[1]).toBeCloseTo(corner(element)[1]!)
})

test('aligns the turned box with the page', () => {
  // Turned by 90 degrees, the 400 by 200 box covers 200 by 400 on the page, so at the left edge
  // its x is (200 - 400) / 2 = -100.
  const upright = box(300, 300, 400, 200, { rotation: 90 })
  const page = { width: 1600, height: 1200 }
  const results = (['left', 'center', 'right', 'top', 'middle', 'bottom'] as const).map(alignment =>
    Object.entries(alignSlideElement(upright, alignment, page)).flat(),
  )
  // Each answer holds one axis only, so an alignment leaves the other coordinate alone.
  expect(results.map(([axis]) => axis).join('')).toBe('xxxyyy')
  const values = [-100, 600, 1300, 100, 500, 900]
  results.forEach(([, value], index) => {
    expect(value).toBeCloseTo(values[index]!)
  })
})

test('a layer move changes a page only when something moves', () => {
  const slide = imported({
    elements: [box(0, 0, 9, 9, { id: 'a' }), box(0, 0, 9, 9, { id: 'b' })],
    overlays: [box(0, 0, 9, 9, { id: 'c' })],
  })
  // The topmost object cannot go up, and an unknown id is not found; neither call may merge the
  // overlays into the elements.
  expect(moveSlideLayer(slide, 'c', 'up')).toBe(false)
  expect(moveSlideLayer(slide, 'x', 'front')).toBe(false)
  expect([ids(slide.elements), ids(slide.overlays)]).toEqual(['ab', 'c'])
  expect(moveSlideLayer(slide, 'a', 'up')).toBe(true)
  // The first real move puts both lists into one, abc, before a and b change places.
  expect([ids(slide.elements), ids(slide.overlays)]).toEqual(['bac', ''])
  expect(moveSlideLayer(slide, 'c', 'back')).toBe(true)
  expect(ids(slide.elements)).toBe('cba')

  // This page has no source mode, so its elements take no part in the order: a is not found, and
  // only the overlays, cba at this point, are rearranged.
  const own: Slide = { ...newSlide(), elements: [box(0, 0, 9, 9, { id: 'a' })], overlays: slide.elements }
  expect(moveSlideLayer(own, 'a', 'front')).toBe(false)
  expect(moveSlideLayer(own, 'b', 'down')).toBe(true)
  expect([ids(own.elements), ids(own.overlays)]).toEqual(['a', 'bca'])
})

test('another page ratio keeps content that fits in the middle', () => {
  const blob = new Blob(['picture'])
  const slide = imported({ elements: [box(100, 100, 400, 300, { blob, style: { size: 40 } })] })
  // The page grows from 900 to 1200, so content moves down by half the difference, 150, and y
  // becomes 250. It fits, so the scale stays 1.
  const changed = changeSlideRatio(slide, '4:3')
  expect(changed).toMatchObject({
    aspectRatio: '4:3',
    elements: [{ x: 100, y: 250, width: 400, height: 300, style: { size: 40 } }],
  })
  // Records are copied but files are shared, so the very same blob must come back.
  expect(changed.elements![0]!.blob).toBe(blob)
  expect(slide.elements![0]!.y).toBe(100)
})

test('another page ratio scales text with the objects that no longer fit', () => {
  const text = {
    style: { size: 40, lineHeightPx: 100, lineHeight: 1.2 },
    paragraphs: [
      {
        spaceBefore: 8,
        spaceAfter: 4,
        marginLeft: 20,
        style: { lineHeightPx: 80 },
        runs: [{ text: '主', style: { size: 20 } }],
      },
    ],
  }
  // The objects span 1200 in height and the new page has 900, which gives a scale of 0.75: size 40
  // becomes 30 and an exact line height of 100 becomes 75. The relative lineHeight and marginLeft
  // stay as they are.
  const scaled = {
    style: { size: 30, lineHeightPx: 75, lineHeight: 1.2 },
    paragraphs: [
      {
        spaceBefore: 6,
        spaceAfter: 3,
        marginLeft: 20,
        style: { lineHeightPx: 60 },
        runs: [{ text: '主', style: { size: 15 } }],
      },
    ],
  }
  const cell = { kind: 'text' as const, text: '主', ...text }
  // Both videos start from this one object; the page copy gives each its own, so moving one leaves
  // the other alone.
  const placement = { x: 0, y: 1000, width: 400, height: 200 }
  const video = { type: 'video' as const, blob: new Blob([]), name: '' }
  const slide = imported({
    aspectRatio: '4:3',
    elements: [
      box(0, 0, 800, 1200, { ...text, pdfBaseline: 40 }),
      box(0, 0, 80, 80, { id: 'poster', kind: 'table', tableData: { columns: [1], rows: [1], cells: [[cell]] } }),
    ],
    media: { ...video, placement },
    additionalMedia: [{ ...video, posterId: 'poster', placement }],
  })
  // The first video is shifted by -150 to 850, scaled to 637.5 and brought in by 112.5, which
  // makes 750. The second has a poster among the objects, so its placement is left untouched.
  expect(changeSlideRatio(slide, '16:9')).toMatchObject({
    elements: [
      { x: 0, y: 0, width: 600, height: 900, pdfBaseline: 30, ...scaled },
      { y: 0, tableData: { cells: [[scaled]] } },
    ],
    media: { placement: { x: 0, y: 750, width: 300, height: 150 } },
    additionalMedia: [{ placement }],
  })
})

test('an object outside the new page comes in without a change of size', () => {
  const slide: Slide = { ...newSlide(), aspectRatio: '4:3', overlays: [box(1500, 0, 200, 100)] }
  // The right edge at 1700 is 100 too far, so x becomes 1400; the shift of -150 from the lower
  // page is undone at the top edge.
  expect(changeSlideRatio(slide, '16:9').overlays).toMatchObject([{ x: 1400, y: 0, width: 200, height: 100 }])
})
