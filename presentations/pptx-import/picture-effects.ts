// Draws a picture as its file changes it, so that the painter never has to know these changes.

import type { FractionInsets } from '../../slides/types.ts'
import type { Rgb } from './color-modifiers.ts'
import { clamp } from './xml.ts'

/** Of the longer side, in pixels. */
const largestSide = 4096
/** How much finer than the page a drawing is turned into pixels. */
const drawingFineness = 2
/** Colours are changed in bands of this many pixels, so that the console answers in between. */
const bandPixels = 500_000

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

interface Size {
  width: number
  height: number
}

interface Decoded extends Size {
  image: CanvasImageSource
  release(): void
}

const isSvg = (picture: Blob) => picture.type === 'image/svg+xml'

async function decode(picture: Blob): Promise<Decoded> {
  if (!isSvg(picture)) {
    const bitmap = await createImageBitmap(picture)
    return { image: bitmap, width: bitmap.width, height: bitmap.height, release: () => bitmap.close() }
  }
  const image = new Image()
  const address = URL.createObjectURL(picture)
  const release = () => URL.revokeObjectURL(address)
  image.src = address
  try {
    await image.decode()
  } catch (error) {
    release()
    throw error
  }
  return { image, width: image.naturalWidth, height: image.naturalHeight, release }
}

const changesNothing = ({ crop, duotone, brightness, alpha, softEdge }: PictureEffects) =>
  !duotone && brightness === 0 && alpha === 1 && softEdge === 0 && crop.every(side => side === 0)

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

async function colorInBands(
  context: OffscreenCanvasRenderingContext2D,
  duotone: Duotone,
  pause: () => Promise<void>,
): Promise<void> {
  const { width, height } = context.canvas
  const rows = Math.max(1, Math.floor(bandPixels / width))
  for (let top = 0; top < height; top += rows) {
    const band = context.getImageData(0, top, width, Math.min(rows, height - top))
    applyDuotone(band, duotone)
    context.putImageData(band, 0, top)
    await pause()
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
    const reach = clamp(share, 0, 0.5)
    gradient.addColorStop(0, '#0000')
    gradient.addColorStop(reach, '#000f')
    gradient.addColorStop(1 - reach, '#000f')
    gradient.addColorStop(1, '#0000')
    keepUnder(context, gradient)
  }
}

/**
 * `box` is what the picture fills, in page units. Without a change its own file comes back; a picture that is cropped
 * to nothing gives nothing, and one that can't be decoded fails.
 */
export async function renderPictureEffects(
  picture: Blob,
  box: Size,
  effects: PictureEffects,
  pause: () => Promise<void>,
): Promise<Blob | undefined> {
  const { image, width, height, release } = await decode(picture)
  try {
    if (!isSvg(picture) && changesNothing(effects)) return picture
    const { crop, duotone, brightness, alpha, softEdge } = effects
    const [left, top, right, bottom] = crop
    const shown = { width: width * (1 - left - right), height: height * (1 - top - bottom) }
    // Also false when a drawing has no size.
    if (!(shown.width > 0 && shown.height > 0)) return undefined
    const fineness = isSvg(picture)
      ? drawingFineness * Math.max(1, box.width / shown.width, box.height / shown.height)
      : 1
    const scale = Math.min(fineness, largestSide / Math.max(shown.width, shown.height))
    const canvas = new OffscreenCanvas(
      Math.max(1, Math.round(shown.width * scale)),
      Math.max(1, Math.round(shown.height * scale)),
    )
    const context = canvas.getContext('2d', { willReadFrequently: !!duotone })!
    context.imageSmoothingQuality = 'high'
    const across = canvas.width / shown.width
    const down = canvas.height / shown.height
    context.drawImage(image, -width * left * across, -height * top * down, width * across, height * down)
    if (duotone) await colorInBands(context, duotone, pause)
    if (brightness !== 0) {
      context.globalCompositeOperation = 'source-atop'
      context.globalAlpha = Math.abs(brightness)
      context.fillStyle = brightness > 0 ? '#fff' : '#000'
      context.fillRect(0, 0, canvas.width, canvas.height)
      context.globalAlpha = 1
    }
    if (alpha < 1) keepUnder(context, `rgb(0 0 0 / ${alpha})`)
    if (softEdge > 0) fadeEdges(context, softEdge, box)
    return await canvas.convertToBlob({ type: 'image/png' })
  } finally {
    release()
  }
}
