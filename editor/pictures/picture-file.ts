// Pictures that the operator chooses, made ready for a page.

import { t } from '../../common/i18n.ts'
import { imageTypes } from '../../slides/slide-geometry.ts'

const sizeLimit = 10 * 1024 * 1024
const longestSide = 1600
const quality = 0.88

/** Fails with a message for the operator, or with the browser's own when the picture can't be decoded. */
export async function prepareSlideImage(file: Blob): Promise<Blob> {
  if (!imageTypes.includes(file.type) || !file.size || file.size > sizeLimit) {
    throw new Error(t('请选择不超过 10 MB 的 PNG、JPEG 或 WebP 图片。'))
  }
  const picture = await createImageBitmap(file)
  try {
    const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
    const side = (length: number) => Math.max(1, Math.round(length * scale))
    const canvas = document.createElement('canvas')
    canvas.width = side(picture.width)
    canvas.height = side(picture.height)
    canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height)
    const prepared = await new Promise<Blob | null>(done => canvas.toBlob(done, 'image/webp', quality))
    if (!prepared) throw new Error(t('无法处理这张图片。'))
    return prepared
  } finally {
    picture.close()
  }
}
