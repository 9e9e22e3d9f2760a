/*
 * Runs the editor in a browser page and sends pictures and films through `importSlideAsset`, the
 * file field, `setBackground` and the button that turns the page's own picture into an object. The
 * files are made inside the page by the helpers of `init`, and what comes back is sizes, flags and
 * plain fields, since a picture is measured and compared where it lives. The editor is shared
 * between the tests, so each gives it a page of its own before it does anything else. After an
 * import the tests look at the page, the selection, the status line and the focus.
 */
import { expect, test } from 'vitest'
import type { Slide } from '../slides/types.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { type Recorder, recorder } from '../testing/recorder.ts'
import { page, shareEditor } from '../testing/shared-editor.ts'

/**
 * `part` and the functions below exist only in the browser page. These declarations give types to
 * the callbacks of `page.evaluate`; called outside of one, each would be a ReferenceError.
 */
declare const part: EditorParts
/**
 * Missing until the film test adds the recorder's script to the page.
 */
declare const record: Recorder['record']
/** A picture file of that size. */
declare const draw: (width: number, height: number) => Promise<File>
/** A file without a picture, of that many bytes. */
declare const fileOf: (size: number, type: string) => File
/**
 * Gives a text such as `1600x1200 image/webp`: the size as decoded, the type as the blob states
 * it.
 */
declare const sizeOf: (picture: Blob) => Promise<string>

/**
 * A script as text, so it can use neither types nor constants of the test. `fileOf` repeats one
 * blob of a mebibyte and adds the rest: 100 MiB and one byte become 100 times the same blob and an
 * array of length 1, so files at the limit cost little to make.
 */
const init = `
  window.draw = async (width, height) => {
    const canvas = new OffscreenCanvas(width, height)
    canvas.getContext('2d').fillRect(0, 0, 9, 9)
    return new File([await canvas.convertToBlob()], '湖.png', { type: 'image/png' })
  }
  const mebibyte = new Blob([new Uint8Array(1024 * 1024)])
  /** Parts that are blobs are not copied. */
  window.fileOf = (size, type) => {
    const whole = Array(Math.floor(size / mebibyte.size)).fill(mebibyte)
    return new File([...whole, new Uint8Array(size % mebibyte.size)], '档', { type })
  }
  window.sizeOf = async picture => {
    const { width, height } = await createImageBitmap(picture)
    return width + 'x' + height + ' ' + picture.type
  }`

shareEditor({ init })

const status = () => page.locator('#slide-editor-status').textContent()
/**
 * Gives the editor a document of one page with these fields.
 */
const edit = (fields: Partial<Slide>) => page.evaluate(fields => part.edit([fields]), fields as object)

// The large picture is first reduced to 1600 × 1200 and then shown at min(1, 640 / 1600, 680 /
// 1200) = 0.4, which is 640 × 480. On a page of 1600 × 900 that leaves (1600 − 640) / 2 = 480 at
// the side and (900 − 480) / 2 = 210 above; on 4:3 the page is 1200 high, hence 360. The small one
// keeps its size.
test.for([
  ['a large one', 2000, 1500, '16:9', '1600x1200 image/webp', { x: 480, y: 210, width: 640, height: 480 }],
  ['on a 4:3 page', 2000, 1500, '4:3', '1600x1200 image/webp', { x: 480, y: 360, width: 640, height: 480 }],
  ['a small one', 300, 200, '16:9', '300x200 image/webp', { x: 650, y: 350, width: 300, height: 200 }],
] as const)('a picture stands in the middle of the canvas: %s', async ([, width, height, aspectRatio, size, place]) => {
  await edit({ aspectRatio })
  const found = await page.evaluate(
    async ([width, height]) => {
      const { session } = part
      await part.importSlideAsset(await draw(width, height), 'image')
      // The blob is set apart and measured here, so that only plain values are left in `object`.
      const { blob, ...object } = session.slide()!.overlays![0]!
      return { object, size: await sizeOf(blob!), isSelected: part.selectedObject()?.id === object.id }
    },
    [width, height] as const,
  )
  expect(found).toMatchObject({ object: { kind: 'image', name: '湖.png', ...place }, size, isSelected: true })
  // One step back must take the whole import away, so it has to be a single step of the history.
  await page.evaluate(() => part.session.travelHistory(-1))
  expect(await page.evaluate(() => part.session.slide()!.overlays ?? [])).toEqual([])
})

test('a film becomes the background as it is, with its first picture', async () => {
  await page.addScriptTag({ content: recorder })
  // Both are set beforehand, so that the film has something to displace.
  await edit({ backgroundColor: '#123456', backgroundMotionId: 'sea' })
  const found = await page.evaluate(async () => {
    const file = new File([await record(960, 540)], '海.webm', { type: 'video/webm' })
    await part.importSlideAsset(file, 'backgroundImage')
    const { backgroundImage, backgroundVideo, ...slide } = part.session.slide()!
    // Compared by identity: the page must hold the chosen file itself, not a converted film. Only
    // the poster is reduced, here from 960 × 540 to half of that.
    return { slide, poster: await sizeOf(backgroundImage!), isUnchanged: backgroundVideo === file }
  })
  expect(found).toMatchObject({ slide: { backgroundName: '海.webm' }, poster: '480x270 image/jpeg', isUnchanged: true })
  // `toMatchObject` passes over fields it isn't asked about, so what must be gone is checked by
  // itself.
  expect(found.slide).not.toHaveProperty('backgroundColor')
  expect(found.slide).not.toHaveProperty('backgroundMotionId')
})

const mebibyte = 1024 * 1024
const picturesOnly = '请选择不超过 10 MB 的 PNG、JPEG 或 WebP 图片。'
const filmsOnly = '请选择不超过 100 MB 的 MP4 或 WebM 背景视频。'

test('what can not be used says why, and the page stays as it was', async () => {
  await edit({})
  // Exactly 100 MiB passes the check of type and size and fails only when the film is read, hence
  // the other message; one byte more, no bytes or another type is stopped before that. A film is
  // accepted as a background alone, so the role `image` answers with the rule for pictures. The
  // last row has a permitted type but no picture inside, and fails in decoding.
  for (const [role, type, size, message] of [
    ['backgroundImage', 'video/mp4', 100 * mebibyte, '无法读取这段背景视频，请换一个文件。'],
    ['backgroundImage', 'video/mp4', 100 * mebibyte + 1, filmsOnly],
    ['backgroundImage', 'video/mp4', 0, filmsOnly],
    ['backgroundImage', 'video/quicktime', 9, filmsOnly],
    ['image', 'video/mp4', 9, picturesOnly],
    ['layoutImage', 'image/gif', 9, picturesOnly],
    ['layoutImage', 'image/png', 9, '无法读取图片，请换一张图片。'],
  ] as const) {
    const isSame = await page.evaluate(
      async ([role, type, size]) => {
        const { session } = part
        const before = JSON.stringify(session.slide())
        await part.importSlideAsset(fileOf(size, type), role)
        // Compared as text, a field that was added or changed would show. `isReady` tells that a
        // failed import has ended the busy state too.
        return JSON.stringify(session.slide()) === before && session.isReady()
      },
      [role, type, size] as const,
    )
    // All rows run in one test, so the second argument says which of them failed.
    expect([await status(), isSame], `${role} ${type} ${size}`).toEqual([message, true])
  }
})

test('the same file can be chosen twice, and the focus stays where keys are heard', async () => {
  await edit({})
  const picture = await page.evaluate(async () => [...new Uint8Array(await (await draw(40, 30)).arrayBuffer())])
  const file = { name: '湖.png', mimeType: 'image/png', buffer: Buffer.from(picture) }
  const objects = () => page.evaluate(() => part.session.slide()!.overlays?.length ?? 0)
  // Were the field to keep its value, choosing the same file again would fire no `change`, and the
  // count would stay at 1. The focus is looked at only once the editor is ready, since the import
  // moves it at its end.
  for (const count of [1, 2]) {
    await page.locator('#slide-image').setInputFiles(file)
    await expect.poll(objects).toBe(count)
    await expect.poll(() => page.evaluate(() => part.session.isReady())).toBe(true)
    expect(await page.evaluate(() => document.activeElement!.closest('#slide-editor') !== null)).toBe(true)
  }
})

// The last column is the `imageLayout` afterwards: `split` wherever something stood beside the
// picture, so that it keeps its place, and nothing where the picture was alone.
test.for([
  ['beside a text', { title: '信' }, 'split'],
  ['beside the speaker', { speaker: '讲员' }, 'split'],
  ['beside a chapter', { chapter: '一' }, 'split'],
  ['alone', {}, undefined],
  ['alone on a 4:3 page', { aspectRatio: '4:3' }, undefined],
  ['beside a text on a 4:3 page', { title: '信', aspectRatio: '4:3' }, 'split'],
] as const)("the page's own picture becomes an object, and nothing moves: %s", async ([, fields, imageLayout]) => {
  const found = await page.evaluate(async fields => {
    part.edit([{ ...fields, image: await draw(400, 300) }], fields)
    const canvas = document.createElement('canvas')
    // Draws the page at half size; equal data URLs before and after mean equal pixels.
    const look = async () => {
      await part.drawAuthoredSlide(canvas, part.session.slide()!, 0.5)
      return canvas.toDataURL()
    }
    const before = await look()
    document.querySelector<HTMLElement>('#slide-adjust-image')!.click()
    // The click returns while its listener still measures the picture. The loop relies on `busy`
    // being set by then, and looks again with each frame.
    while (part.session.busy) await new Promise(requestAnimationFrame)
    return { slide: part.session.slide()!, isSame: (await look()) === before }
  }, fields)
  expect(found).toMatchObject({ slide: { image: null, overlays: [{ name: '页内图片' }] }, isSame: true })
  expect(found.slide.imageLayout).toBe(imageLayout)
  expect(await page.evaluate(() => document.querySelector<HTMLElement>('#slide-adjust-image')!.hidden)).toBe(true)
})

test('a picture object becomes the background, but not where an original would hide it', async () => {
  const found = await page.evaluate(async () => {
    const { session } = part
    const slides = []
    // An ordinary page first, then the two kinds of imported page, where `setBackground` has to
    // return without touching anything.
    for (const sourceMode of [undefined, 'original', 'elements'] as const) {
      const object = { id: 'a', kind: 'image' as const, x: 0, y: 0, width: 9, height: 9, blob: await draw(40, 30) }
      const list = sourceMode === 'elements' ? 'elements' : 'overlays'
      part.edit([{ theme: 'green', backgroundColor: '#123456', [list]: [object], ...(sourceMode && { sourceMode }) }])
      // The object is taken off the page by identity, so the one given to `edit` is passed on, not
      // a copy.
      part.setBackground(object)
      const slide = session.slide()!
      slides.push([slide[list]!.length, slide.backgroundImage === object.blob, slide.backgroundColor])
    }
    return slides
  })
  // In each row: the objects left, whether the background is the object's blob, and the colour.
  // Only the ordinary page gives up both its object and its colour.
  expect(found).toEqual([
    [0, true, undefined],
    [1, false, '#123456'],
    [1, false, '#123456'],
  ])
})
