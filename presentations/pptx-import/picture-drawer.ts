// Hands pictures to the worker that draws them. It ends with the reading of the file.
import {
  cropPicture,
  type DrawingAnswer,
  type DrawingOrder,
  drawingFineness,
  type PictureEffects,
  type Size,
} from '../picture-effects.ts'

export interface PictureDrawer {
  /**
   * `box` is what the picture fills, in page units. Without a change its own file comes back; a picture that is cropped
   * to nothing gives nothing, and one that can't be decoded fails.
   */
  draw(picture: Blob, box: Size, effects: PictureEffects): Promise<Blob | undefined>
  close(): void
}

/** Only a page can read an SVG. */
async function cropDrawing(
  picture: Blob,
  box: Size,
  { crop, tiles }: PictureEffects,
): Promise<ImageBitmap | undefined> {
  const image = new Image()
  image.src = URL.createObjectURL(picture)
  try {
    await image.decode()
    const size = { width: image.naturalWidth, height: image.naturalHeight }
    const stretch = (shown: Size) => (tiles ? 1 : Math.max(1, box.width / shown.width, box.height / shown.height))
    const fineness = (shown: Size) => drawingFineness * stretch(shown)
    return cropPicture(image, size, crop, fineness)?.transferToImageBitmap()
  } finally {
    URL.revokeObjectURL(image.src)
  }
}

export function createPictureDrawer(): PictureDrawer {
  let worker: Worker | undefined

  function order(picture: Blob | ImageBitmap, box: Size, effects: PictureEffects): Promise<Blob | undefined> {
    worker ??= new Worker('/bundles/picture-effects.js', { type: 'module' })
    const { port1, port2 } = new MessageChannel()
    const answer = new Promise<Blob | undefined>((resolve, reject) => {
      port1.onmessage = ({ data }: MessageEvent<DrawingAnswer>) => {
        port1.close()
        if ('error' in data) reject(new Error(data.error))
        else resolve(data.picture)
      }
      worker!.addEventListener('error', () => {
        worker = undefined
        reject(new Error('The worker that draws pictures has failed.'))
      })
    })
    const given: DrawingOrder = { picture, box, effects, port: port2 }
    worker.postMessage(given, picture instanceof Blob ? [port2] : [port2, picture])
    return answer
  }

  return {
    async draw(picture, box, effects) {
      if (picture.type !== 'image/svg+xml') return order(picture, box, effects)
      const drawing = await cropDrawing(picture, box, effects)
      return drawing && order(drawing, box, { ...effects, crop: [0, 0, 0, 0] })
    },
    close: () => worker?.terminate(),
  }
}
