/*
 * Checks what becomes of pictures between the file and the page, first through the whole reader
 * and then in the drawing code alone. Tests that need real pixels open a module in a browser page,
 * find it there as `window.part`, and close the page at the end. Code given to `page.evaluate`
 * runs inside that page, so files travel as base64 arguments and only plain values come back. Most
 * sources are of one flat colour, which lets the expected channels be worked out by hand. The last
 * test needs no browser, because it only edits bytes in memory.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { makePng, makePptx, place, readPptx, shape, sharePptxReader } from '../../testing/pptx.ts'
import type { PictureEffects } from '../picture-effects.ts'
import { dropOrientation } from './orientation.ts'

sharePptxReader()

/**
 * Every picture gets the same id and the same place, so the tests tell them apart by name. `crop`
 * follows the blip inside the fill, while `properties` follows the transform, where geometry
 * belongs.
 */
const picture = (name: string, blip: string, { crop = '', properties = '' } = {}) =>
  `<p:pic><p:nvPicPr><p:cNvPr id="3" name="${name}"/></p:nvPicPr><p:blipFill>${blip}${crop}</p:blipFill><p:spPr>${place(0, 0, 100, 100)}${properties}</p:spPr></p:pic>`
const blip = (id: string, content = '') => `<a:blip r:embed="${id}">${content}</a:blip>`

test('pictures keep their own file unless the page changes them', async () => {
  const png = makePng(40, 20, [200, 100, 50])
  const svg = (id: string) => `<a:extLst><a:ext><x:svgBlip xmlns:x="x" r:embed="${id}"/></a:ext></a:extLst>`
  // Each picture stands for one outcome. 'nothing left' loses 60% on the left and 50% on the
  // right, more than its whole width, and 'outside' links to a picture instead of embedding it;
  // both are missing from the expected elements. 'broken drawing' falls back to the PNG beside its
  // unusable SVG.
  const { slides } = await readPptx({
    slides: [
      {
        shapes: [
          picture('plain', blip('png'), { properties: '<a:prstGeom prst="ellipse"/>' }),
          picture('cropped', blip('png'), { crop: '<a:srcRect l="50000"/>' }),
          picture('drawing', blip('png', svg('svg'))),
          picture('broken drawing', blip('png', svg('bad'))),
          picture('nothing left', blip('png'), { crop: '<a:srcRect l="60000" r="50000"/>' }),
          picture('old', blip('emf')),
          picture('outside', '<a:blip r:link="web"/>'),
          picture('changed', blip('png', '<a:lum bright="20000"/><a:blur/>')),
        ].join(''),
        targets: {
          png: 'image ../media/a.png',
          svg: 'image ../media/a.svg',
          bad: 'image ../media/b.svg',
          emf: 'image ../media/a.emf',
          web: 'image https://example.org/a.png',
        },
      },
    ],
    files: {
      'ppt/media/a.png': png,
      'ppt/media/a.svg':
        '<svg xmlns="http://www.w3.org/2000/svg" width="100%" viewBox="0 0 30 10"><path d="M0 0h30v10z"/></svg>',
      'ppt/media/b.svg': '<!DOCTYPE svg><svg xmlns="http://www.w3.org/2000/svg"/>',
      'ppt/media/a.emf': 'x',
    },
  })
  const [page] = slides
  // A blob with the type and exact byte count of the PNG counts as the untouched file; pictures
  // that are redrawn may have any size.
  const own = { type: 'image/png', size: png.length }
  expect(page!.elements.map(({ name, blob, referenceCrop }) => [name, blob ?? referenceCrop?.done])).toEqual([
    ['plain', own],
    ['cropped', { type: 'image/png', size: expect.any(Number) }],
    ['drawing', { type: 'image/png', size: expect.any(Number) }],
    ['broken drawing', own],
    ['old', '本页的旧式图片已从原稿画面恢复。'],
    ['changed', { type: 'image/png', size: expect.any(Number) }],
  ])
  expect(page!.elements[0]!.imageMask).toBe('ellipse')
  // Both the drawing and its fallback end up as PNG, so only a size other than the fallback's
  // shows that the SVG was used.
  expect(page!.elements[2]!.blob).not.toEqual(own)
  // Order and number both count here. The last two warnings come from 'changed', the one picture
  // with effects in its blip.
  expect(page!.conversionWarnings).toEqual([
    '本页有图片无法读取，相关图片已跳过。',
    '本页的旧式图片格式需要从原稿画面提取预览。',
    '本页有外链图片或暂不支持的图片格式，相关图片已跳过。',
    '本页有暂不支持的图片效果，请核对原稿画面。',
    '本页含调整亮度的图片，已请求保留原稿画面供核对。',
  ])
})

test('effects change size, colours and opacity as the file says', async () => {
  const { page, close } = await openPart('presentations/picture-effects.ts')
  /** Size of the result, and the pixels at its corner and in its middle. */
  const render = (size: [number, number], changes: Partial<PictureEffects>) =>
    page.evaluate(
      async ({ base64, changes }) => {
        const { renderPictureEffects } = Reflect.get(window, 'part') as typeof import('../picture-effects.ts')
        const bytes = await (await fetch(`data:;base64,${base64}`)).arrayBuffer()
        // Neutral values for every effect, so that a test names just what it changes.
        const plain = { crop: [0, 0, 0, 0] as [number, number, number, number], brightness: 0, alpha: 1, softEdge: 0 }
        const source = new Blob([bytes], { type: 'image/png' })
        const box = { width: 100, height: 50 }
        const result = await renderPictureEffects(source, box, { ...plain, ...changes })
        const bitmap = await createImageBitmap(result!)
        const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
        context.drawImage(bitmap, 0, 0)
        const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data]
        return {
          size: [bitmap.width, bitmap.height],
          corner: at(0, 0),
          middle: at(bitmap.width >> 1, bitmap.height >> 1),
        }
      },
      { base64: Buffer.from(makePng(...size, [200, 100, 50])).toString('base64'), changes },
    )
  // With a precision of -0.5 the tolerance is about 1.58, so a channel may be off by one through
  // rounding, but not by two.
  const near = (...channels: number[]) => channels.map(channel => expect.closeTo(channel, -0.5))
  // A negative share adds an empty margin and a positive one cuts: 40 × 1.5 gives a width of 60,
  // and 20 × 0.5 a height of 10. The margin takes the first 20 columns, so the corner is empty and
  // the middle, at column 30, shows the photo.
  expect(await render([40, 20], { crop: [-0.5, 0, 0, 0.5] })).toEqual({
    size: [60, 10],
    corner: [0, 0, 0, 0],
    middle: [200, 100, 50, 255],
  })
  // The longer side is held to 4096 pixels and the other follows: 2000 × 4096 / 8000 = 1024.
  expect((await render([8000, 2000], { alpha: 0.5 })).size).toEqual([4096, 1024])
  expect((await render([40, 20], { alpha: 0.5 })).middle).toEqual(near(200, 100, 50, 128))
  // Brightening moves each channel a fifth of the way to 255, as in 200 + 0.2 × 55 = 211.
  // Darkening by half, below, simply halves the channels.
  expect((await render([40, 20], { brightness: 0.2 })).middle).toEqual(near(211, 131, 91, 255))
  expect((await render([40, 20], { brightness: -0.5 })).middle).toEqual(near(100, 50, 25, 255))
  const duotone: PictureEffects['duotone'] = {
    colors: [
      [0, 0, 0],
      [0, 0, 255],
    ],
    alphas: [1, 1],
  }
  // The colour's luminance picks the place between black and blue: 0.2126 × 200 + 0.7152 × 100 +
  // 0.0722 × 50 is about 118.
  expect((await render([40, 20], { duotone })).middle).toEqual(near(0, 0, 118, 255))
  // Two tiles lie side by side, each empty on its left half; the second one is mirrored.
  const tiles: PictureEffects['tiles'] = {
    inch: 25,
    stretch: [1, 1],
    anchor: [0, 0],
    offset: [0, 0],
    mirrors: [true, false],
  }
  // The large one loses pixels on its way.
  for (const width of [96, 4096]) {
    // Either width comes to 96 after stretching, so both runs must look alike. That makes 25 units
    // of the box, or 50 with the empty margin, and two tiles fill the width of 100. The middle
    // lies at the start of the second tile, which shows the photo there only because it is
    // mirrored.
    const stretch: [number, number] = [96 / width, 1]
    const tiled = await render([width, 96], { crop: [-1, 0, 0, 0], tiles: { ...tiles, stretch } })
    // The result may hold more or fewer pixels than the box has units, so the height is checked
    // against the density found from the width.
    const density = tiled.size[0]! / 100
    expect(tiled).toEqual({ size: [100 * density, 50 * density], corner: [0, 0, 0, 0], middle: [200, 100, 50, 255] })
  }
  const soft = await render([400, 200], { softEdge: 10 })
  expect([soft.corner[3], soft.middle[3]]).toEqual([0, 255])
  await close()
})

test('a drawing that is laid as tiles keeps its own size', async () => {
  const { page, close } = await openPart('presentations/pptx-import.ts')
  const fill = `<a:blipFill>${blip('drawing')}<a:tile/></a:blipFill>`
  const deck = await makePptx({
    // One inch wide, like the drawing.
    slides: [{ shapes: shape('box', { properties: fill }), targets: { drawing: 'image ../media/drawing.svg' } }],
    files: {
      'ppt/media/drawing.svg':
        '<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96"><path fill="#f00" d="M0 0h48v96H0z"/><path fill="#00f" d="M48 0h48v96H48z"/></svg>',
    },
  })
  const ends = await page.evaluate(async base64 => {
    const { parsePptx } = Reflect.get(window, 'part') as typeof import('../pptx-import.ts')
    const { slides } = await parsePptx(await (await fetch(`data:;base64,${base64}`)).blob())
    const bitmap = await createImageBitmap(slides[0]!.elements[0]!.fillImage!)
    const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
    context.drawImage(bitmap, 0, 0)
    return [0.1, 0.9].map(share => [...context.getImageData(bitmap.width * share, bitmap.height / 2, 1, 1).data])
  }, Buffer.from(deck).toString('base64'))
  // Red near the left end and blue near the right fit a single tile across the shape. At twice the
  // size, the point at 0.9 would still fall on the red half.
  expect(ends).toEqual([
    [255, 0, 0, 255],
    [0, 0, 255, 255],
  ])
  await close()
})

test('a cropped photo stays a photo unless it gets transparent', async () => {
  const { page, close } = await openPart('presentations/picture-effects.ts')
  const types = await page.evaluate(async () => {
    const { renderPictureEffects } = Reflect.get(window, 'part') as typeof import('../picture-effects.ts')
    const canvas = new OffscreenCanvas(40, 20)
    canvas.getContext('2d')!.fillRect(0, 0, 40, 20)
    const photo = await canvas.convertToBlob({ type: 'image/jpeg' })
    const effects = { brightness: 0, alpha: 1, softEdge: 0 }
    // The first crop cuts a tenth off, the second adds an empty tenth. JPEG can't hold
    // transparency, so the second has to become a PNG.
    const crops: PictureEffects['crop'][] = [
      [0.1, 0, 0, 0],
      [-0.1, 0, 0, 0],
    ]
    const drawn = crops.map(crop => renderPictureEffects(photo, canvas, { ...effects, crop }))
    return (await Promise.all(drawn)).map(picture => picture!.type)
  })
  expect(types).toEqual(['image/jpeg', 'image/png'])
  await close()
})

test('a photo that hangs far over its shape is cut there, and keeps its proportions', async () => {
  const { page, close } = await openPart('presentations/pptx-import.ts')
  const fill = `<a:blipFill>${blip('photo')}<a:srcRect l="50000"/><a:stretch><a:fillRect l="-20000" t="-300000" b="-300000"/></a:stretch></a:blipFill>`
  const deck = await makePptx({
    slides: [{ shapes: shape('strip', { properties: fill }), targets: { photo: 'image ../media/photo.png' } }],
    files: { 'ppt/media/photo.png': makePng(40, 70, [200, 100, 50]) },
  })
  const found = await page.evaluate(async base64 => {
    const { parsePptx } = Reflect.get(window, 'part') as typeof import('../pptx-import.ts')
    const { slides } = await parsePptx(await (await fetch(`data:;base64,${base64}`)).blob())
    const { fillImage, fillImageInsets } = slides[0]!.elements[0]!
    const { width, height } = await createImageBitmap(fillImage!)
    return { size: [width, height], insets: fillImageInsets }
  }, Buffer.from(deck).toString('base64'))
  // Half of the 40 columns are cropped away, leaving 20. The photo is 1 + 3 + 3 = 7 times as tall
  // as the shape, so 70 / 7 = 10 rows remain and the insets at top and bottom drop to 0. The small
  // overhang on the left isn't cut but stays as an inset of -0.2.
  expect(found).toEqual({ size: [20, 10], insets: [-0.2, 0, 0, 0] })
  await close()
})

test('a photo says that it stands upright, and nothing else in it changes', () => {
  // Two segments, the second with the metadata of a phone: orientation 6, in either order of bytes.
  for (const isLittle of [true, false]) {
    const photo = new Uint8Array(60)
    const view = new DataView(photo.buffer)
    photo.set([0xff, 0xd8, 0xff, 0xe0, 0, 4, 1, 2, 0xff, 0xe1, 0, 40, 0x45, 0x78, 0x69, 0x66, 0, 0])
    photo.set(isLittle ? [0x49, 0x49] : [0x4d, 0x4d], 18)
    // This offset counts from byte 18, where the byte order is written, so 8 leads to byte 26,
    // where the next line writes.
    view.setUint32(22, 8, isLittle)
    view.setUint16(26, 1, isLittle)
    view.setUint16(28, 0x0112, isLittle)
    view.setUint16(30, 3, isLittle)
    view.setUint32(32, 1, isLittle)
    view.setUint16(36, 6, isLittle)
    const before = photo.slice()
    dropOrientation(photo)
    expect(view.getUint16(36, isLittle)).toBe(1)
    // Putting the 6 back must restore the whole array, which proves that no other byte was
    // touched.
    view.setUint16(36, 6, isLittle)
    expect(photo).toEqual(before)
    // Metadata that points out of the file leaves it as it is.
    view.setUint32(22, 5000, isLittle)
    // An offset of 5000 leads far beyond the 60 bytes, and the call must neither throw nor write.
    const astray = photo.slice()
    dropOrientation(photo)
    expect(photo).toEqual(astray)
  }
})
