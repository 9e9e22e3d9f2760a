/*
 * Prepares drawn pictures in a browser, where `OffscreenCanvas` and `createImageBitmap` exist, and
 * compares the type and size of the result, or the message of the refusal.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import type * as pictureFile from './picture-file.ts'

declare const part: typeof pictureFile

test('a picture is made smaller where it must be, and refused where it is none', async () => {
  const { page, close } = await openPart('editor/pictures/picture-file.ts')
  const results = await page.evaluate(async () => {
    const limit = 10 * 1024 * 1024
    async function prepare(width: number, height: number, { type = 'image/png', size = 0 } = {}): Promise<string> {
      const canvas = new OffscreenCanvas(width, height)
      canvas.getContext('2d')
      // Drawn as PNG whatever `type` says, which only labels the file. So the GIF is refused for
      // its label, not for its content.
      const drawn = await canvas.convertToBlob({ type: 'image/png' })
      // What follows the picture in its file is no part of it.
      const file = new Blob([drawn, new Uint8Array(Math.max(0, size - drawn.size))], { type })
      try {
        const prepared = await part.prepareSlideImage(file)
        const picture = await createImageBitmap(prepared)
        return `${prepared.type} ${picture.width} × ${picture.height}`
      } catch (error) {
        return (error as Error).message
      }
    }
    // At 1 × 5000 the scale is 0.32; the width would round to 0 and is kept at 1. Exactly 10 MiB
    // still passes, one byte more does not.
    return [
      await prepare(4000, 3000),
      await prepare(800, 600),
      await prepare(1, 5000),
      await prepare(8, 8, { size: limit }),
      await prepare(8, 8, { size: limit + 1 }),
      await prepare(8, 8, { type: 'image/gif' }),
    ]
  })
  const refused = '请选择不超过 10 MB 的 PNG、JPEG 或 WebP 图片。'
  const sizes = ['1600 × 1200', '800 × 600', '1 × 1600', '8 × 8'].map(size => `image/webp ${size}`)
  expect(results).toEqual([...sizes, refused, refused])
  await close()
})
