// Draws a picture as its file changes it, so that the painter never has to know these changes. Runs in a worker of its
// own: large photos would block the main thread of the console.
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

/** How a picture is laid side by side until it covers its box. */
export interface Tiles {
  /** Page units. */
  inch: number
  /** Of the size that its file says. */
  stretch: Pair
  /** Which point of the box the first one lies at, from 0 to 1, and how far from there, in page units. */
  anchor: Pair
  offset: Pair
  /** Whether every other one is mirrored, across and down. */
  mirrors: readonly [boolean, boolean]
}
type Pair = readonly [x: number, y: number]

export interface PictureEffects {
  crop: FractionInsets
  tiles?: Tiles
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

const changesNothing = ({ crop, tiles, duotone, brightness, alpha, softEdge }: PictureEffects) =>
  !tiles && !duotone && brightness === 0 && alpha === 1 && softEdge === 0 && crop.every(side => side === 0)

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

/** How much finer than its own size, or than the page, a drawing is turned into pixels. */
export const drawingFineness = 2
const usualDensity = 96
const densities = { least: 10, most: 2400 }
const headBytes = 4096

/** Pixels in an inch. Only photos and PNG files say it, and few of them. */
async function readDensity(picture: Blob): Promise<number> {
  const head = new DataView(await picture.slice(0, headBytes).arrayBuffer())
  const isAt = (place: number, mark: string) =>
    [...mark].every((letter, index) => head.getUint8(place + index) === letter.charCodeAt(0))
  let density = 0
  if (head.byteLength > 18 && isAt(6, 'JFIF')) {
    const inches = [0, 1, 2.54][head.getUint8(13)] ?? 0
    density = head.getUint16(14) * inches
  } else if (head.byteLength > 8 && isAt(1, 'PNG')) {
    const isInside = (place: number) => place + 17 <= head.byteLength && !isAt(place + 4, 'IDAT')
    for (let place = 8; isInside(place); place += head.getUint32(place) + 12) {
      if (isAt(place + 4, 'pHYs')) density = head.getUint32(place + 8) * 0.0254
    }
  }
  return density >= densities.least && density <= densities.most ? density : usualDensity
}

const finestTiles = 2

function layTiles(picture: OffscreenCanvas, density: number, box: Size, tiles: Tiles): OffscreenCanvas {
  const { inch, stretch, anchor, offset, mirrors } = tiles
  const width = (picture.width / density) * inch * stretch[0]
  const height = (picture.height / density) * inch * stretch[1]
  const [columns, rows] = mirrors.map(Number) as [number, number]
  const pattern = new OffscreenCanvas(picture.width * (1 + columns), picture.height * (1 + rows))
  const unit = pattern.getContext('2d')!
  for (let column = 0; column <= columns; column++) {
    for (let row = 0; row <= rows; row++) {
      unit.setTransform(column ? -1 : 1, 0, 0, row ? -1 : 1, column * pattern.width, row * pattern.height)
      unit.drawImage(picture, 0, 0)
    }
  }
  const fineness = Math.min(
    Math.min(finestTiles, Math.max(1, picture.width / width)),
    largestSide / Math.max(box.width, box.height),
  )
  const canvas = new OffscreenCanvas(
    Math.max(1, Math.round(box.width * fineness)),
    Math.max(1, Math.round(box.height * fineness)),
  )
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  const paint = context.createPattern(pattern, 'repeat')!
  const place = [anchor[0] * (box.width - width) + offset[0], anchor[1] * (box.height - height) + offset[1]] as const
  paint.setTransform({
    a: (width / picture.width) * fineness,
    d: (height / picture.height) * fineness,
    e: place[0] * fineness,
    f: place[1] * fineness,
  })
  context.fillStyle = paint
  context.fillRect(0, 0, canvas.width, canvas.height)
  return canvas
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
    const cropped = cropPicture(bitmap, bitmap, effects.crop)
    if (!cropped) return undefined
    const density = picture instanceof Blob ? await readDensity(picture) : usualDensity * drawingFineness
    // Large ones have lost pixels, and still cover as much.
    const reduction = cropped.width / (bitmap.width * (1 - effects.crop[0] - effects.crop[2]))
    const canvas = effects.tiles ? layTiles(cropped, density * reduction, box, effects.tiles) : cropped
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
