// Pictures as the file shows them: cropped, coloured and faded.
import type { FractionInsets } from '../../slides/types.ts'
import type { Duotone, PictureEffects, Size, Tiles } from '../picture-effects.ts'
import { colorToRgb, pptxColorAlpha, resolvePptxColor } from './colors.ts'
import { readPptxImage } from './images.ts'
import { type Relationships, relationshipOf } from './parts.ts'
import { type DeckReading, type SlideReading, warn } from './reading.ts'
import { warnings } from './warnings.ts'
import { childOf, clamp, firstBelow, fractionAttribute, numberAttribute, textAttribute } from './xml.ts'

export interface PictureFillOptions {
  /** Tells the operator when there is no picture. */
  warns?: boolean
  placeholder?: string
  /** In page units. */
  softEdge?: number
  /** What to cut off beside the file's own crop, as shares of what that leaves. */
  crop?: FractionInsets
  tiles?: Tiles
}

/** Left, top, right and bottom of a rectangle that is given by how far its sides lie inside the box. */
const readSides = (rectangle: Element | undefined) =>
  ['l', 't', 'r', 'b'].map(side => fractionAttribute(rectangle, side)) as FractionInsets

function readCrop(fill: Element | undefined, [left, top, right, bottom]: FractionInsets = [0, 0, 0, 0]) {
  const own = readSides(childOf(fill, 'srcRect')).map(side => clamp(side, -1, 1)) as FractionInsets
  const width = 1 - own[0] - own[2]
  const height = 1 - own[1] - own[3]
  return [
    own[0] + left * width,
    own[1] + top * height,
    own[2] + right * width,
    own[3] + bottom * height,
  ] satisfies FractionInsets
}

/** Nothing unless there are two colours to go between. */
function readDuotone(reading: SlideReading, element: Element | undefined, placeholder?: string): Duotone | undefined {
  const elements = [...(element?.children ?? [])]
  const colors = elements.map(color => resolvePptxColor(reading, color, undefined, { placeholder }))
  const [dark, light] = colors
  if (colors.length !== 2 || !dark || !light) return undefined
  return {
    colors: [colorToRgb(dark), colorToRgb(light)],
    alphas: [pptxColorAlpha(elements[0]), pptxColorAlpha(elements[1])],
  }
}

/** What can't be drawn is left out, with a warning. */
function readEffects(
  reading: SlideReading,
  fill: Element | undefined,
  { placeholder, softEdge = 0, crop, tiles }: PictureFillOptions,
): PictureEffects {
  const blip = childOf(fill, 'blip')
  const duotoneElement = childOf(blip, 'duotone')
  const duotone = readDuotone(reading, duotoneElement, placeholder)
  const light = childOf(blip, 'lum')
  const brightness = clamp(fractionAttribute(light, 'bright'), -1, 1)
  const isPlainLight = numberAttribute(light, 'contrast') === 0
  const isSupported = ({ localName }: Element) =>
    ['duotone', 'alphaModFix', 'extLst'].includes(localName) ||
    (localName === 'lum' && isPlainLight && !(duotoneElement && brightness !== 0))
  if (![...(blip?.children ?? [])].every(isSupported) || (duotoneElement && !duotone)) {
    warn(reading, warnings.pictureEffects)
  }
  if (brightness !== 0 && isPlainLight && !duotoneElement) {
    warn(reading, warnings.brightness)
  }
  return {
    crop: readCrop(fill, crop),
    tiles,
    duotone,
    brightness: duotoneElement ? 0 : brightness,
    alpha: clamp(fractionAttribute(childOf(blip, 'alphaModFix'), 'amt', 1), 0, 1),
    softEdge,
  }
}

/** Layouts bring the same pictures for every page, so what has been drawn once is kept. */
function render(
  deck: DeckReading,
  path: string,
  picture: Blob,
  { width, height }: Size,
  effects: PictureEffects,
): Promise<Blob | undefined> {
  const isSized = effects.softEdge > 0 || effects.tiles !== undefined || picture.type === 'image/svg+xml'
  const key = `${path} ${JSON.stringify([effects, isSized && [width, height]])}`
  let rendered = deck.pictures.get(key)
  if (!rendered) {
    rendered = deck.drawer.draw(picture, { width, height }, effects)
    deck.pictures.set(key, rendered)
  }
  return rendered
}

/** `box` is the size that it fills, in page units. Without a change the picture keeps its own file. */
export async function readPictureFill(
  reading: SlideReading,
  fill: Element | undefined,
  relationships: Relationships,
  box: Size,
  options: PictureFillOptions = {},
): Promise<Blob | undefined> {
  const effects = readEffects(reading, fill, options)
  const blip = childOf(fill, 'blip')
  const sources = [
    relationshipOf(relationships, firstBelow(blip, 'svgBlip'), 'embed'),
    relationshipOf(relationships, blip, 'embed'),
  ]
  let isFound = false
  for (const path of new Set(sources.map(source => source?.path))) {
    if (path === undefined) continue
    try {
      const picture = await readPptxImage(reading.deck, path)
      if (!picture) continue
      isFound = true
      const rendered = await render(reading.deck, path, picture, box, effects)
      if (rendered) return rendered
    } catch {
      // A damaged drawing often comes with a picture of itself.
      isFound = true
    }
  }
  if (options.warns) {
    warn(reading, isFound ? warnings.pictureUnreadable : warnings.pictureMissing)
  }
  return undefined
}

type Axis = readonly [start: number, end: number]

/**
 * How far a stretched picture lies inside its box along one side. Pages store insets up to the length of the box: what
 * hangs over further, as of an upright photo in a flat box, is cut off the picture.
 */
function fitAxis(start: number, end: number): { insets: Axis; crop: Axis } {
  if (start >= -1 && end >= -1) return { insets: [Math.min(start, 1), Math.min(end, 1)], crop: [0, 0] }
  const length = 1 - start - end
  return { insets: [0, 0], crop: [-start / length, -end / length] }
}

export interface StretchedPicture {
  picture: Blob
  /** How far it lies inside its box, or hangs over. */
  insets?: FractionInsets
}

const emuPerInch = 914_400

function readTiles({ deck }: SlideReading, tile: Element): Tiles {
  const flip = textAttribute(tile, 'flip') ?? 'none'
  // Such as `tl` or `b`: what isn't named lies in the middle.
  const corner = textAttribute(tile, 'algn') ?? 'tl'
  const anchorAt = (start: string, end: string) =>
    corner === 'ctr' ? 0.5 : corner.includes(start) ? 0 : corner.includes(end) ? 1 : 0.5
  return {
    inch: emuPerInch * deck.scale,
    stretch: [fractionAttribute(tile, 'sx', 1) || 1, fractionAttribute(tile, 'sy', 1) || 1],
    anchor: [anchorAt('l', 'r'), anchorAt('t', 'b')],
    offset: [numberAttribute(tile, 'tx') * deck.scale, numberAttribute(tile, 'ty') * deck.scale],
    mirrors: [flip.includes('x'), flip.includes('y')],
  }
}

/** The picture that fills a shape or a page; tiles are drawn into one of its size. */
export async function readStretchedPicture(
  reading: SlideReading,
  fill: Element | undefined,
  relationships: Relationships,
  box: Size,
  placeholder: string | undefined,
): Promise<StretchedPicture | undefined> {
  const tile = childOf(fill, 'tile')
  if (tile) {
    const picture = await readPictureFill(reading, fill, relationships, box, {
      placeholder,
      tiles: readTiles(reading, tile),
    })
    return picture && { picture }
  }
  const rectangle = childOf(fill, 'stretch', 'fillRect')
  const [left, top, right, bottom] = readSides(rectangle)
  const across = fitAxis(left, right)
  const down = fitAxis(top, bottom)
  const toSides = (x: Axis, y: Axis): FractionInsets => [x[0], y[0], x[1], y[1]]
  const crop = toSides(across.crop, down.crop)
  const picture = await readPictureFill(reading, fill, relationships, box, { placeholder, crop })
  return picture && { picture, ...(rectangle && { insets: toSides(across.insets, down.insets) }) }
}
