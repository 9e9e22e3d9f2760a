// Decoded pictures on their way to a canvas: how they are read, where they go and how smoothly they are drawn.
import type { Box, FractionInsets } from '../types.ts'
import type { DrawingContext } from './context.ts'

/** Nothing for a picture that can't be decoded: it is left out and the rest is drawn. */
export async function decodePicture(ctx: DrawingContext, picture: Blob): Promise<ImageBitmap | undefined> {
  try {
    return await (ctx.animationBitmap ?? createImageBitmap)(picture)
  } catch {
    return undefined
  }
}

/** The box without its insets, which are fractions of its sides. */
export function insetBox({ x, y, width, height }: Box, [left, top, right, bottom]: FractionInsets = [0, 0, 0, 0]): Box {
  return {
    x: x + left * width,
    y: y + top * height,
    width: (1 - left - right) * width,
    height: (1 - top - bottom) * height,
  }
}

/** The picture as large as the box takes it, in its middle. */
export function containedBox(picture: { width: number; height: number }, { x, y, width, height }: Box): Box {
  const scale = Math.min(width / picture.width, height / picture.height)
  const drawn = { width: picture.width * scale, height: picture.height * scale }
  return { x: x + (width - drawn.width) / 2, y: y + (height - drawn.height) / 2, ...drawn }
}

/** From here on a picture that gets smaller would come out jagged. */
const jaggedReduction = 1.5

/** Stretches the picture, or a part of it, over the box. */
export function drawBitmap(ctx: DrawingContext, bitmap: ImageBitmap, box: Box, part?: Box): void {
  const from = part ?? { x: 0, y: 0, width: bitmap.width, height: bitmap.height }
  const { a, b } = ctx.getTransform()
  // The better smoothing takes twice the time.
  const isReduced = from.width > box.width * Math.hypot(a, b) * jaggedReduction
  ctx.imageSmoothingQuality = isReduced ? 'medium' : 'low'
  ctx.drawImage(bitmap, from.x, from.y, from.width, from.height, box.x, box.y, box.width, box.height)
}
