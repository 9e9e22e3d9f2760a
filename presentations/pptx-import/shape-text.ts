// The text of a shape: which styles of the master it follows, and where it stands inside the outline.
import type { Insets } from '../../slides/types.ts'
import { resolvePptxColor } from './colors.ts'
import { findStyle, type Inheritance } from './inheritance.ts'
import { type Frame, type PptxPlacement, readFrame } from './placement.ts'
import { type ShapeLayer, type SlideReading, warnAndFlag } from './reading.ts'
import { readTextBody, type TextBody } from './text-body.ts'
import { allOf, childOf } from './xml.ts'

const titleTypes = ['title', 'ctrTitle']
const marginTypes = ['dt', 'ftr', 'sldNum', 'hdr']

/** Where the cloud of a callout has room for text, as shares of its box. */
const cloudInsets: Insets = {
  left: 2977 / 21_600,
  right: 4513 / 21_600,
  top: 3262 / 21_600,
  bottom: 4263 / 21_600,
}

function masterStyle({ type, isDetached }: Inheritance): string {
  if (type && titleTypes.includes(type)) return 'titleStyle'
  return type && !isDetached && !marginTypes.includes(type) ? 'bodyStyle' : 'otherStyle'
}

/** How far a box of text lies inside the shape's own, in page units. */
function innerInsets(shape: Frame, text: Frame, { width, height }: PptxPlacement): Insets {
  const inset = (start: number, length: number, textStart: number, textLength: number, size: number) => {
    if (length <= 0) return [0, 0] as const
    const before = textStart - start
    return [(before / length) * size, ((length - before - (textLength || length)) / length) * size] as const
  }
  const [left, right] = inset(shape.x, shape.width, text.x, text.width, width)
  const [top, bottom] = inset(shape.y, shape.height, text.y, text.height, height)
  return { left, right, top, bottom }
}

function grow(insets: Insets, { left, right, top, bottom }: Insets): Insets {
  return {
    left: insets.left + left,
    right: insets.right + right,
    top: insets.top + top,
    bottom: insets.bottom + bottom,
  }
}

/** Drawings of a SmartArt give text a box beside the shape's own. */
function readOwnTextBox(reading: SlideReading, shape: Element, placement: PptxPlacement): Insets | undefined {
  const textTransform = childOf(shape, 'txXfrm')
  const transform = childOf(shape, 'spPr', 'xfrm')
  if (!textTransform || !transform) return undefined
  const text = readFrame(textTransform)
  const own = readFrame(transform)
  if (text.rotation === own.rotation && text.flipH === own.flipH && text.flipV === own.flipV) {
    return innerInsets(own, text, placement)
  }
  warnAndFlag(reading, '本页部分文字使用独立旋转，请核对原稿画面。')
  return undefined
}

/** `ink` is the text's colour where the fill decides it. */
export function readShapeText(
  reading: SlideReading,
  shape: Element,
  { relationships }: ShapeLayer,
  inheritance: Inheritance,
  placement: PptxPlacement,
  { ink, preset }: { ink?: string; preset: string },
): TextBody {
  const { chain, type, isDetached, layoutPlaceholder, masterPlaceholder } = inheritance
  const body = readTextBody(reading, childOf(shape, 'txBody'), {
    relationships,
    listStyle: childOf(reading.master?.root, 'txStyles', masterStyle(inheritance)),
    layoutPlaceholder,
    masterPlaceholder,
    ink: ink ?? resolvePptxColor(reading, findStyle(chain, 'fontRef'), undefined),
    isFree: !type || (isDetached && !titleTypes.includes(type)),
    isDetached,
  })
  if (!body.text) return body
  if (preset === 'cloudCallout') {
    const { width, height } = placement
    const { left, right, top, bottom } = cloudInsets
    const cloud = { left: left * width, right: right * width, top: top * height, bottom: bottom * height }
    body.insets = grow(body.insets, cloud)
  }
  const ownBox = readOwnTextBox(reading, shape, placement)
  if (ownBox) body.insets = grow(body.insets, ownBox)
  return body
}

/** Whether some run has its size in a child element, as a few programs write it. */
export const hasSizeElements = (shape: Element): boolean =>
  allOf(childOf(shape, 'txBody'), 'drawing', 'rPr').some(run => !run.hasAttribute('sz') && childOf(run, 'sz'))
