// Pictures that the operator chooses, made ready for a page.

import { t } from '../../common/i18n.ts'
import { createCanvas, saveCanvas } from '../../common/ui-actions.ts'
import { imageTypes } from '../../slides/slide-geometry.ts'
import type { Box } from '../../slides/types.ts'

const sizeLimit = 10 * 1024 * 1024
const longestSide = 1600
const quality = 0.88

/** Fails with a message for the operator. */
export function checkPictureFile({ type, size }: Blob): void {
  if (!imageTypes.includes(type) || !size || size > sizeLimit) {
    throw new Error(t('请选择不超过 10 MB 的 PNG、JPEG 或 WebP 图片。'))
  }
}

export async function pictureSize(picture: Blob): Promise<Pick<Box, 'width' | 'height'>> {
  const bitmap = await createImageBitmap(picture)
  const { width, height } = bitmap
  bitmap.close()
  return { width, height }
}

/** What the operator is told. The browser's own words for a picture that it can't decode tell them nothing. */
export const pictureFailure = (error: unknown, unreadable: string): string =>
  error instanceof Error && !(error instanceof DOMException) ? error.message : unreadable

/** Fails with a message for the operator, or with the browser's own when the picture can't be decoded. */
export async function prepareSlideImage(file: Blob): Promise<Blob> {
  checkPictureFile(file)
  const picture = await createImageBitmap(file)
  try {
    const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
    const side = (length: number) => Math.max(1, Math.round(length * scale))
    const { canvas, context } = createCanvas(side(picture.width), side(picture.height))
    context.drawImage(picture, 0, 0, canvas.width, canvas.height)
    return await saveCanvas(canvas, t('无法处理这张图片。'), 'image/webp', quality)
  } finally {
    picture.close()
  }
}
