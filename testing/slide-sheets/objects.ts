// Slide objects of every kind with their looks, and every shape and icon.

import { newSlideChart } from '../../slides/slide-data-objects.ts'
import { iconGroups, shapeGroups, shapeSymbol } from '../../slides/slide-shapes.ts'
import type { SlideObject } from '../../slides/types.ts'
import { objectTile, type Sheet, testPicture } from './sheet.ts'

/**
 * Two sheets: one with a hand-written list of objects and their looks, the other with every shape
 * and icon taken from the groups the program offers. Both draw through objectTile. Objects in the
 * first list are spread from a few shared bases, so an entry names just what differs; the second
 * pairs each drawing with the small symbol for the same item.
 */
const gradient = {
  angle: 30,
  stops: [
    { offset: 0, color: '#3b82f6ff' },
    { offset: 1, color: '#db2777ff' },
  ],
}
/**
 * The last two digits are opacity: 80 is 128 of 255, about half. The offset goes 8 to the right
 * and 8 down.
 */
const shadow = { color: '#00000080', blur: 16, x: 8, y: 8 }
const text = '清晨的光 照亮山岗'

export const objectSheet: Sheet = async () => {
  // One picture for all entries that need one, as image or as fill, so their looks can be
  // compared.
  const blob = await testPicture()
  // as const keeps kind as the literal image rather than any string, which the type of the list
  // below demands. The same goes for the next two bases.
  const image = { kind: 'image', blob } as const
  const shape = { kind: 'shape', fill: '#3b6fb6' } as const
  // Has no fill, unlike the base for shapes, since a line shows by its stroke alone.
  const line = { kind: 'shape', shape: 'line', stroke: '#20253b', strokeWidth: 6 } as const
  // Later fields win over the base, as where turned text replaces the blue fill with a pale one.
  // Paragraphs repeat the words of text in runs: aBc, 清晨, x, 2 and 红 join to the same string,
  // spaces included, so change both together. The path of the mask is a diamond with corners at
  // 12,1, 23,12, 12,23 and 1,12. Too much text repeats nine characters six times, 54 in all, at
  // size 30. The chart brings its own box, because newSlideChart's is replaced here.
  const objects: [string, Partial<SlideObject>][] = [
    ['picture', image],
    ['cropped', { ...image, crop: { left: 0.25, top: 0.25, right: 0, bottom: 0 } }],
    ['round corners, border', { ...image, cornerRadius: 20, stroke: '#20253b', strokeWidth: 8 }],
    ['ellipse, border', { ...image, imageMask: 'ellipse', stroke: '#c2410c', strokeWidth: 8, dashed: true }],
    ['path mask', { ...image, pptxPath: 'M12 1L23 12L12 23L1 12Z', stroke: '#20253b', strokeWidth: 4 }],
    ['shadow', { ...image, outerShadow: shadow }],
    ['translucent with border', { ...image, opacity: 0.5, stroke: '#20253b', strokeWidth: 16, outerShadow: shadow }],
    ['turned, mirrored', { ...image, rotation: 20, flipH: true }],
    ['box', { ...shape, stroke: '#20253b', strokeWidth: 4 }],
    ['round corners', { ...shape, shape: 'roundRect', borderPattern: 'dotted', stroke: '#20253b', strokeWidth: 4 }],
    ['gradient, shadow', { ...shape, fillGradient: gradient, outerShadow: shadow, shape: 'ellipse' }],
    ['glow', { ...shape, outerGlow: { color: '#f59e0bcc', blur: 24, x: 0, y: 0 } }],
    ['pattern', { ...shape, fillPattern: { preset: 'diagCross', foreground: '#3b6fb6ff', background: '#dbeafeff' } }],
    ['picture fill', { ...shape, shape: 'star5', fillImage: blob, fillImageInsets: [0.1, 0.1, 0.1, 0.1] }],
    ['brace', { kind: 'shape', shape: 'leftBrace', stroke: '#20253b', strokeWidth: 4 }],
    ['arrow', { ...shape, shape: 'upArrow', arrowDepth: 0.8, arrowShaft: 0.3 }],
    ['connector triangle, oval', { ...line, connectorEnds: ['triangle', 'oval'] }],
    ['connector stealth, diamond', { ...line, lineHorizontal: true, connectorEnds: ['stealth', 'diamond'] }],
    ['connector arrow', { ...line, flipV: true, connectorEnds: ['none', 'arrow'] }],
    ['text', { kind: 'text', text }],
    [
      'text in a shape',
      {
        ...shape,
        shape: 'roundRect',
        text,
        verticalAlign: 'middle',
        style: { align: 'center', color: '#ffffff', size: 32 },
      },
    ],
    ['too much text', { kind: 'text', text: text.repeat(6), style: { size: 30 } }],
    [
      'text looks',
      {
        kind: 'text',
        text: 'aBc 清晨 x2 红',
        paragraphs: [
          {
            runs: [
              { text: 'aBc ', style: { underline: true } },
              { text: '清晨 ', style: { highlight: '#fde68a', strike: 'double' } },
              { text: 'x' },
              { text: '2 ', style: { baseline: 0.3 } },
              { text: '红', style: { textGradient: gradient, size: 60, weight: '700' } },
            ],
          },
        ],
      },
    ],
    [
      'imported, small capitals, spaced',
      {
        kind: 'text',
        pptxText: true,
        text: 'Grace and Peace',
        paragraphs: [
          {
            runs: [
              { text: 'Grace and ', style: { caps: 'small' } },
              { text: 'Peace', style: { letterSpacing: 6, strike: 'single' } },
            ],
          },
        ],
      },
    ],
    ['vertical', { kind: 'text', pptxText: true, pptxVertical: true, text, style: { size: 28 } }],
    ['turned text', { ...shape, fill: '#dbeafe', text, pptxText: true, pptxTextRotation: -90, style: { size: 28 } }],
    [
      'mirrored shape, readable text',
      {
        ...shape,
        fill: '#dbeafe',
        shape: 'rightArrow',
        flipH: true,
        pptxUnflipTextH: true,
        text: '清晨',
        verticalAlign: 'middle',
      },
    ],
    ['clock', { kind: 'text', widget: 'clock', text: '' }],
    ['timer', { kind: 'text', widget: 'timer', duration: 90, text: '' }],
    ['chart', { ...newSlideChart('', n => `类别 ${n}`), x: 10, y: 10, width: 280, height: 180 }],
  ]
  // All are drawn at once, and the tiles still come in the order of the list.
  return Promise.all(objects.map(([label, object]) => objectTile(label, object)))
}

export const shapeSheet: Sheet = async () => {
  // Shapes first, then icons, in one flat list. Its indexes also count the drawings below, so
  // neither may be sorted or filtered alone.
  const items = [...shapeGroups, ...iconGroups].flatMap(group => group.items)
  // Gives a pair for each item: one in a square of 100 and one stretched to 180 by 60, which shows
  // how the outline bears a ratio of 3 to 1. Both tiles leave a margin of 10, as 120 and 200 by 80
  // are 20 more each way. The square has a stroke just for items marked as line, the stretched one
  // has it for all.
  const drawings = await Promise.all(
    items.map(item =>
      Promise.all([
        objectTile(
          '',
          {
            kind: 'shape',
            shape: item.id,
            fill: '#3b6fb6',
            stroke: item.line ? '#20253b' : undefined,
            strokeWidth: 4,
            x: 10,
            y: 10,
            width: 100,
            height: 100,
          },
          { width: 120, height: 120 },
        ),
        objectTile(
          '',
          {
            kind: 'shape',
            shape: item.id,
            fill: '#3b6fb6',
            stroke: '#20253b',
            strokeWidth: 4,
            x: 10,
            y: 10,
            width: 180,
            height: 60,
          },
          { width: 200, height: 80 },
        ),
      ]),
    ),
  )
  // Puts four views of an item in one row: square, stretched, then its symbol on a light and on a
  // dark ground. The row has one label, so the tiles above were given empty ones and only their
  // elements are used.
  return items.map((item, index) => {
    const element = document.createElement('div')
    element.className = 'shape'
    const [light, dark] = [document.createElement('span'), document.createElement('span')]
    dark.className = 'dark'
    // The symbol is made anew for each ground, because a node can have one parent only: appending
    // the same one twice would move it out of the first.
    light.append(shapeSymbol(item))
    dark.append(shapeSymbol(item))
    element.append(...drawings[index]!.map(tile => tile.element), light, dark)
    return { label: `${item.id} ${item.name}`, element }
  })
}
