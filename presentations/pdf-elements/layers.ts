// Sorts the operations that draw a PDF page: what becomes texts and pictures, and what stays in the picture behind them.
import type { OPS } from 'pdfjs-dist'

/** In drawing order, each with its arguments. */
export interface OperationList {
  fnArray: readonly number[]
  argsArray: readonly unknown[]
}

/** Where each operation has drawn, as fractions of the picture; rounded outwards to some pixels. */
export interface OperationBoxes {
  isEmpty(index: number): boolean
  minX(index: number): number
  minY(index: number): number
  maxX(index: number): number
  maxY(index: number): number
}

export type OperationCodes = typeof OPS

/** What isn't painted itself, such as places, clips and masks, belongs to every layer. */
export type Layer = 'text' | 'picture' | 'background' | 'all'

export interface PageLayers {
  /** Operations whose pictures become objects. */
  pictures: readonly number[]
  /** Some pictures stay in the background. */
  keepsPictures: boolean
  isBackground(index: number): boolean
  isCutOut(index: number, picture: number): boolean
}

export const textCodes = (codes: OperationCodes): number[] => [
  codes.showText,
  codes.showSpacedText,
  codes.nextLineShowText,
  codes.nextLineSetSpacingShowText,
]

function operationLayers(codes: OperationCodes) {
  const pictures = [
    codes.paintImageXObject,
    codes.paintInlineImageXObject,
    codes.paintImageXObjectRepeat,
    codes.paintInlineImageXObjectGroup,
  ]
  const masks = [
    codes.paintImageMaskXObject,
    codes.paintImageMaskXObjectGroup,
    codes.paintImageMaskXObjectRepeat,
    codes.paintSolidColorImageMask,
  ]
  const painting = [
    codes.stroke,
    codes.closeStroke,
    codes.fill,
    codes.eoFill,
    codes.fillStroke,
    codes.eoFillStroke,
    codes.closeFillStroke,
    codes.closeEOFillStroke,
    codes.shadingFill,
    codes.rawFillPath,
  ]
  const layers = new Map<number, Layer>()
  for (const code of textCodes(codes)) layers.set(code, 'text')
  for (const code of pictures) layers.set(code, 'picture')
  for (const code of [...masks, ...painting]) layers.set(code, 'background')
  return { layers, masks: new Set<number>(masks) }
}

/** Told by the arguments of the operation that begins the group. */
export const isMaskGroup = (values: unknown): boolean => !!(values as [{ smask?: unknown }])[0].smask

const isBlank = (values: unknown) =>
  (values as unknown[]).flat().every(part => !(part as { unicode?: string } | null)?.unicode?.trim())

const overlaps = (boxes: OperationBoxes, one: number, other: number) =>
  boxes.minX(one) < boxes.maxX(other) &&
  boxes.minX(other) < boxes.maxX(one) &&
  boxes.minY(one) < boxes.maxY(other) &&
  boxes.minY(other) < boxes.maxY(one)

/** `texts` has the layers of those texts that become no objects. */
export function sortOperations(
  { fnArray, argsArray }: OperationList,
  boxes: OperationBoxes,
  codes: OperationCodes,
  texts: ReadonlyMap<number, Layer>,
): PageLayers {
  const known = operationLayers(codes)
  /** The groups around an operation, each with whether it only masks others. */
  const groups: boolean[] = []
  let isAnnotation = false
  let keepsPictures = false

  function layerOf(code: number, index: number): Layer {
    const [first] = (argsArray[index] ?? []) as unknown[]
    if (code === codes.beginGroup) groups.push(isMaskGroup(argsArray[index]))
    if (code === codes.endGroup) groups.pop()
    if (code === codes.beginAnnotation) isAnnotation = true
    if (code === codes.endAnnotation) isAnnotation = false

    // A path is built and painted by one operation, which names the one that ends it.
    const layer = known.layers.get(code === codes.constructPath ? (first as number) : code) ?? 'all'
    const staysPicture = known.masks.has(code) || (layer === 'picture' && groups.length > 0)
    if (staysPicture) keepsPictures = true
    if (groups.includes(true)) return 'all'
    if (staysPicture) return 'background'
    if (layer !== 'text') return layer
    const own = texts.get(index)
    if (own) return own
    // What follows them without a place of its own would move.
    if (isBlank(argsArray[index])) return 'all'
    // What the renderer tells as the page's texts leaves out those of notes and form fields.
    return isAnnotation ? 'background' : 'text'
  }
  const layers = fnArray.map(layerOf)

  // Objects lie above the background, so a picture that has some of it painted over must stay there.
  const above: number[] = []
  for (let index = layers.length - 1; index >= 0; index--) {
    if (layers[index] === 'picture' && above.some(other => overlaps(boxes, index, other))) {
      layers[index] = 'background'
      keepsPictures = true
    }
    if (layers[index] === 'background' && !boxes.isEmpty(index)) above.push(index)
  }

  return {
    pictures: layers.flatMap((layer, index) => (layer === 'picture' ? [index] : [])),
    keepsPictures,
    isBackground: index => layers[index] === 'background' || layers[index] === 'all',
    isCutOut: (index, picture) => index === picture || layers[index] === 'all',
  }
}
