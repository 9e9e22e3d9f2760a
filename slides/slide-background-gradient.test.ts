/*
 * Tests the shadings of slide backgrounds in two surroundings. Reading, comparing, new stops,
 * swatches and the check of imported gradients are plain functions, called directly. Drawing needs
 * a real canvas, so those tests run inside one browser page that they share, where the module is
 * found as `window.part`, and judge the result by single pixels. Because the page is shared, tiles
 * kept by one test are still there in the next.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import type { BackgroundGradient } from './background-types.ts'
import {
  gradientPresets,
  gradientSwatch,
  newGradientStop,
  readBackgroundGradient,
  sameBackgroundGradient,
  validImportedGradient,
} from './slide-background-gradient.ts'

const stop = (position: number, color = '#000000', opacity = 100) => ({ position, color, opacity })
const twoStops = [stop(0), stop(100)]
/**
 * The id must be one of the presets: the cast hides from the type checker that an unknown one
 * gives undefined.
 */
const preset = (id: string) => gradientPresets.find(preset => preset.id === id)?.value as BackgroundGradient

describe('stored shadings', () => {
  // Each case gives what is stored and the cleaned form it is read as: `start` and `end` become
  // stops at 0 and 100, colours go to lower case, stops are sorted by position, and a centre stays
  // only with `radial`, where 50, 50 stands in for a missing one.
  test.each([
    [
      'the older form',
      { direction: 'down', start: { color: '#FFFFFF', opacity: 0 }, end: { color: '#000000', opacity: 50 } },
      { direction: 'down', stops: [stop(0, '#ffffff', 0), stop(100, '#000000', 50)] },
    ],
    ['stops out of order', { direction: 'up', stops: [stop(100), stop(0)] }, { direction: 'up', stops: twoStops }],
    [
      'a centre that a direction has no use for',
      { direction: 'left', stops: twoStops, center: { x: 1, y: 2 } },
      { direction: 'left', stops: twoStops },
    ],
    [
      'a radial one without a centre',
      { direction: 'radial', stops: twoStops },
      { direction: 'radial', stops: twoStops, center: { x: 50, y: 50 } },
    ],
  ])('read %s', (_, stored, read) => expect(readBackgroundGradient(stored)).toEqual(read))

  // One fault in each case makes the whole shading undefined, with no repair: an inherited name as
  // direction, too few stops or 13 of them, a stop that is null, a fractional position, an opacity
  // above 100, a short colour, half a centre.
  test.each([
    [null],
    [{ direction: 'toString', stops: twoStops }],
    [{ direction: 'down', stops: [stop(0)] }],
    [{ direction: 'down', stops: Array.from({ length: 13 }, (_, n) => stop(n)) }],
    [{ direction: 'down', stops: [stop(0), null] }],
    [{ direction: 'down', stops: [stop(0), stop(50.5)] }],
    [{ direction: 'down', stops: [stop(0), stop(100, '#000000', 101)] }],
    [{ direction: 'down', stops: [stop(0), stop(100, '#fff')] }],
    [{ direction: 'radial', stops: twoStops, center: { x: 50 } }],
  ])('refuse %j', value => expect(readBackgroundGradient(value)).toBeUndefined())

  test('are equal when they look the same', () => {
    const corners = preset('dark-corners')
    expect(sameBackgroundGradient(undefined, preset('default'))).toBe(true)
    // The centre is part of the look: 50, 50 equals the preset, and one percent lower is already
    // different.
    expect(sameBackgroundGradient(corners, { ...corners, center: { x: 50, y: 50 } })).toBe(true)
    expect(sameBackgroundGradient(corners, { ...corners, center: { x: 50, y: 51 } })).toBe(false)
    expect(sameBackgroundGradient(preset('navy'), undefined)).toBe(false)
  })
})

test('a new stop halves the widest gap in the colour that is there', () => {
  const white = stop(100, '#ffffff', 0)
  // Halfway between 0 and 100 each channel is 127.5, rounded to 128 or `80`, and the opacity is
  // 25.5, rounded to 26.
  expect(newGradientStop([stop(0, '#000000', 51), white])).toEqual(stop(50, '#808080', 26))
  // The space outside the stops counts as a gap too: 20 to 100 is wider than 10 to 20, so the stop
  // lands at 60 and takes the last stop's colour and opacity unmixed.
  expect(newGradientStop([stop(10, '#102030'), stop(20, '#405060', 30)])).toEqual(stop(60, '#405060', 30))
  expect(newGradientStop([stop(30, '#102030')])).toEqual(stop(65, '#102030'))
  // Of two equally wide gaps the first is taken.
  expect(newGradientStop([stop(0), stop(50, '#ffffff'), stop(100)]).position).toBe(25)
})

test('a swatch shows the shading as CSS', () => {
  expect(gradientSwatch(preset('dark-bottom'))).toBe(
    'linear-gradient(to bottom, rgb(0 0 0 / 0%) 0%, rgb(0 0 0 / 82%) 100%)',
  )
  const corners = 'rgb(0 0 0 / 0%) 0%, rgb(0 0 0 / 0%) 50%, rgb(0 0 0 / 82%) 100%'
  // The radii are 50% times the square root of 2, which puts the last stop exactly on the corners
  // of the box.
  expect(gradientSwatch(preset('dark-corners'))).toBe(
    `radial-gradient(ellipse 70.71067811865476% 70.71067811865476% at 50% 50%, ${corners})`,
  )
  // As a strip, a radial shading is laid out from left to right with the same stops.
  expect(gradientSwatch(preset('dark-corners'), { strip: true })).toBe(`linear-gradient(to right, ${corners})`)
})

test('imported gradients need an angle or a centre, and whole stops', () => {
  const stops = [
    { offset: 0, color: '#000000ff' },
    { offset: 1, color: '#FFFFFF00' },
  ]
  // The second has no usable angle and passes by its centre alone.
  for (const good of [
    { angle: 45, stops },
    { angle: 'x', radial: [0, 1], stops },
  ])
    expect(validImportedGradient(good)).toBe(true)
  // A centre outside 0 to 1 fails even beside a good angle, and so does a colour without its two
  // alpha digits.
  for (const bad of [
    null,
    { stops },
    { angle: Number.NaN, stops },
    { angle: 0, radial: [0.5, 1.2], stops },
    { angle: 0, stops: stops.slice(1) },
    { angle: 0, stops: [...stops, null] },
    { angle: 0, stops: [...stops, { offset: 1, color: '#ffffff' }] },
  ])
    expect(validImportedGradient(bad), JSON.stringify(bad)).toBe(false)
})

describe('on a canvas', () => {
  let part: PartPage
  beforeAll(async () => {
    part = await openPart('slides/slide-background-gradient.ts')
    // Draws on white and reads the red channel at points given as fractions of a canvas of 200 by 100.
    await part.page.evaluate(() => {
      // Put on the window because functions given to `evaluate` run in the page and cannot reach
      // the test's own variables.
      Reflect.set(window, 'reds', (draw: (context: CanvasRenderingContext2D) => void, points: number[][]) => {
        const canvas = new OffscreenCanvas(200, 100)
        const context = canvas.getContext('2d')! as unknown as CanvasRenderingContext2D
        context.fillStyle = '#fff'
        context.fillRect(0, 0, 200, 100)
        draw(context)
        // On opaque white, red tells how much black was laid over a pixel: 0 for full cover, 128
        // for half, 255 for none. Points are whole pixels, so [199, 99] is the last one.
        return points.map(([x = 0, y = 0]) => context.getImageData(x, y, 1, 1).data[0]!)
      })
    })
  })

  type Reds = (draw: (context: CanvasRenderingContext2D) => void, points: number[][]) => number[]

  test('shadings stretch with the box, imported gradients keep their angle', async () => {
    const found = await part.page.evaluate(() => {
      const { drawBackgroundGradient, drawImportedGradient } = Reflect.get(
        window,
        'part',
      ) as typeof import('./slide-background-gradient.ts')
      const reds = Reflect.get(window, 'reds') as Reds
      const stops = [
        { position: 0, color: '#000000', opacity: 100 },
        { position: 100, color: '#000000', opacity: 0 },
      ]
      const importedStops = [
        { offset: 0, color: '#000000ff' },
        { offset: 1, color: '#ffffffff' },
      ]
      return {
        // The other two corners lie on the middle line of the stretched diagonal.
        diagonal: reds(
          context => drawBackgroundGradient(context, { direction: 'downRight', stops }, 100, 100, 100),
          [
            [50, 50],
            [100, 0],
            [199, 0],
            [100, 99],
            [199, 99],
          ],
        ),
        radial: reds(
          context => drawBackgroundGradient(context, { direction: 'radial', stops }, 0, 200, 100),
          [
            [100, 50],
            [199, 50],
            [100, 99],
            [0, 0],
          ],
        ),
        down: reds(
          context => drawImportedGradient(context, { angle: 90, stops: importedStops }, 0, 0, 200, 100),
          [
            [0, 0],
            [199, 0],
            [100, 50],
            [100, 99],
          ],
        ),
        // A circle: the edges at the sides are farther from the centre than those above and below.
        circle: reds(
          context => drawImportedGradient(context, { radial: [0.5, 0.5], stops: importedStops }, 0, 0, 200, 100),
          [
            [100, 50],
            [100, 0],
            [199, 50],
            [0, 0],
          ],
        ),
      }
    })
    // The tolerance allows for rounding and for pixel centres lying half a pixel off the exact
    // points.
    const near = (values: number[], wanted: number[]) =>
      expect(
        values.every((value, n) => Math.abs(value - wanted[n]!) < 6),
        `${values} for ${wanted}`,
      ).toBe(true)
    // The box begins at x 100, so the first point lies outside it and stays white.
    near(found.diagonal, [255, 0, 128, 128, 255])
    // The middle of a side is 1/√2 of the way to the corner, and 0.707 × 255 is 180, the same for
    // both sides because the ellipse stretches with the box.
    near(found.radial, [0, 180, 180, 255])
    near(found.down, [0, 0, 128, 255])
    // The radius reaches the corner, √(100² + 50²) or about 112 pixels: the top edge is at 50/112,
    // red 114, and the side at 100/112, red 228.
    near(found.circle, [0, 114, 228, 255])
  })

  test('patterns start at the corner of the box, and a broken one paints nothing', async () => {
    const found = await part.page.evaluate(() => {
      const { drawImportedPattern } = Reflect.get(window, 'part') as typeof import('./slide-background-gradient.ts')
      const reds = Reflect.get(window, 'reds') as Reds
      // The grey background would read 128, which tells a point between the grid's lines from the
      // black lines and from untouched white.
      const grid = { preset: 'smGrid', foreground: '#000000ff', background: '#808080ff' }
      const points = [
        [12, 13],
        [13, 13],
        [13, 14],
        [18, 14],
      ]
      const broken: unknown[] = [
        {},
        { preset: 'constructor', foreground: 1, background: null },
        { ...grid, foreground: 'no colour', background: {} },
      ]
      return {
        grid: reds(context => drawImportedPattern(context, grid, 13, 13, 50, 50), points),
        broken: broken.map(pattern =>
          reds(context => drawImportedPattern(context, pattern as typeof grid, 13, 13, 50, 50), points),
        ),
      }
    })
    // The first point is one pixel left of the box and stays white; the other three fall on lines
    // counted from its corner.
    expect(found).toEqual({ grid: [255, 0, 0, 0], broken: Array(3).fill([255, 255, 255, 255]) })
  })

  test('64 tiles are kept, and the oldest goes first', async () => {
    const built = await part.page.evaluate(() => {
      const { drawImportedPattern } = Reflect.get(window, 'part') as typeof import('./slide-background-gradient.ts')
      // An ordinary canvas element, so that only tiles add to the count of `OffscreenCanvas`
      // objects.
      const context = document.createElement('canvas').getContext('2d')!
      let built = 0
      const Original = OffscreenCanvas
      Reflect.set(
        window,
        'OffscreenCanvas',
        class extends Original {
          constructor(width: number, height: number) {
            super(width, height)
            built++
          }
        },
      )
      // Tells whether this draw had to build a tile. The number goes into the blue channel, so
      // each one is a different pattern: 64 gives `#000040ff`.
      const draw = (n: number) => {
        const before = built
        const foreground = `#0000${n.toString(16).padStart(2, '0')}ff`
        drawImportedPattern(context, { preset: 'horz', foreground, background: '#ffffffff' }, 0, 0, 9, 9)
        return built > before
      }
      for (let n = 0; n < 64; n++) draw(n)
      // The order of these calls matters. Tile 0 is found again, 64 pushes one out, 1 is still
      // kept and 0 has to be rebuilt. So age counts from building: the use of 0 just before did
      // not save it.
      const results = { again: draw(0), next: draw(64), second: draw(1), first: draw(0) }
      Reflect.set(window, 'OffscreenCanvas', Original)
      return results
    })
    expect(built).toEqual({ again: false, next: true, second: false, first: true })
  })
})
