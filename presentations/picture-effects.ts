// Draws a picture as its file changes it, so that the painter never has to know these changes. Runs in a worker of its
// own: large photos would hold the console.
import type { FractionInsets } from '../slides/types.ts'
import type { Rgb } from './pptx-import/color-modifiers.ts'

/** Of the longer side, in pixels. */
const largestSide = 4096
const photoQuality = 0.92

export interface Duotone {
  /** For black and for white, each with its opacity. */
  colors: readonly [Rgb, Rgb]
  alphas: readonly [number, number]
}

export interface PictureEffects {
  crop: FractionInsets
  duotone?: Duotone
  /** From -1, all black, to 1, all white. */
  brightness: number
  alpha: number
  /** In page units. */
  softEdge: number
}

export interface Size {
  width: number
  height: number
}

/** What the worker is asked for, with the port for its answer. */
export interface DrawingOrder {
  /** A drawing comes already cropped: workers can't read its file. */
  picture: Blob | ImageBitmap
  /** What it fills, in page units. */
  box: Size
  effects: PictureEffects
  port: MessagePort
}
export type DrawingAnswer = { picture?: Blob } | { error: string }

const changesNothing = ({ crop, duotone, brightness, alpha, softEdge }: PictureEffects) =>
  !duotone && brightness === 0 && alpha === 1 && softEdge === 0 && crop.every(side => side === 0)

const staysOpaque = ({ crop, duotone, alpha, softEdge }: PictureEffects) =>
  alpha === 1 && softEdge === 0 && crop.every(side => side >= 0) && !duotone?.alphas.some(share => share < 1)

/** Nothing when the crop leaves nothing. `fineness` is how many pixels become of one. */
export function cropPicture(
  image: CanvasImageSource,
  { width, height }: Size,
  [left, top, right, bottom]: FractionInsets,
  fineness: (shown: Size) => number = () => 1,
): OffscreenCanvas | undefined {
  const shown = { width: width * (1 - left - right), height: height * (1 - top - bottom) }
  // Also false when a drawing has no size.
  if (!(shown.width > 0 && shown.height > 0)) return undefined
  const scale = Math.min(fineness(shown), largestSide / Math.max(shown.width, shown.height))
  const canvas = new OffscreenCanvas(
    Math.max(1, Math.round(shown.width * scale)),
    Math.max(1, Math.round(shown.height * scale)),
  )
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  const across = canvas.width / shown.width
  const down = canvas.height / shown.height
  context.drawImage(image, -width * left * across, -height * top * down, width * across, height * down)
  return canvas
}

/** Between two colours, by how bright each pixel is. */
function applyDuotone({ data }: ImageData, { colors: [dark, light], alphas: [darkAlpha, lightAlpha] }: Duotone): void {
  for (let pixel = 0; pixel < data.length; pixel += 4) {
    const brightness = (0.2126 * data[pixel]! + 0.7152 * data[pixel + 1]! + 0.0722 * data[pixel + 2]!) / 255
    data[pixel] = dark[0] + (light[0] - dark[0]) * brightness
    data[pixel + 1] = dark[1] + (light[1] - dark[1]) * brightness
    data[pixel + 2] = dark[2] + (light[2] - dark[2]) * brightness
    data[pixel + 3]! *= darkAlpha + (lightAlpha - darkAlpha) * brightness
  }
}

/** Keeps of the picture what the paint covers, as much as it covers it. */
function keepUnder(context: OffscreenCanvasRenderingContext2D, paint: string | CanvasGradient): void {
  context.globalCompositeOperation = 'destination-in'
  context.fillStyle = paint
  context.fillRect(0, 0, context.canvas.width, context.canvas.height)
}

function fadeEdges(context: OffscreenCanvasRenderingContext2D, softEdge: number, box: Size): void {
  const { width, height } = context.canvas
  const directions = [
    { share: softEdge / box.width, gradient: context.createLinearGradient(0, 0, width, 0) },
    { share: softEdge / box.height, gradient: context.createLinearGradient(0, 0, 0, height) },
  ]
  for (const { share, gradient } of directions) {
    const reach = Math.min(0.5, Math.max(0, share))
    gradient.addColorStop(0, '#0000')
    gradient.addColorStop(reach, '#000f')
    gradient.addColorStop(1 - reach, '#000f')
    gradient.addColorStop(1, '#0000')
    keepUnder(context, gradient)
  }
}

/**
 * Without a change the picture's own file comes back; a picture that is cropped to nothing gives nothing, and one that
 * can't be decoded fails.
 */
export async function renderPictureEffects(
  picture: Blob | ImageBitmap,
  box: Size,
  effects: PictureEffects,
): Promise<Blob | undefined> {
  const bitmap = picture instanceof Blob ? await createImageBitmap(picture) : picture
  try {
    if (picture instanceof Blob && changesNothing(effects)) return picture
    const canvas = cropPicture(bitmap, bitmap, effects.crop)
    if (!canvas) return undefined
    const context = canvas.getContext('2d')!
    const { duotone, brightness, alpha, softEdge } = effects
    if (duotone) {
      const pixels = context.getImageData(0, 0, canvas.width, canvas.height)
      applyDuotone(pixels, duotone)
      context.putImageData(pixels, 0, 0)
    }
    if (brightness !== 0) {
      context.globalCompositeOperation = 'source-atop'
      context.globalAlpha = Math.abs(brightness)
      context.fillStyle = brightness > 0 ? '#fff' : '#000'
      context.fillRect(0, 0, canvas.width, canvas.height)
      context.globalAlpha = 1
    }
    if (alpha < 1) keepUnder(context, `rgb(0 0 0 / ${alpha})`)
    if (softEdge > 0) fadeEdges(context, softEdge, box)
    const isPhoto = picture instanceof Blob && picture.type === 'image/jpeg' && staysOpaque(effects)
    return await canvas.convertToBlob({ type: isPhoto ? 'image/jpeg' : 'image/png', quality: photoQuality })
  } finally {
    bitmap.close()
  }
}

addEventListener('message', ({ data }: MessageEvent<DrawingOrder>) => {
  const { picture, box, effects, port } = data
  const answer = (value: DrawingAnswer) => port.postMessage(value)
  renderPictureEffects(picture, box, effects).then(
    drawn => answer({ picture: drawn }),
    error => answer({ error: String(error) }),
  )
})
