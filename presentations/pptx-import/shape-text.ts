// The text of a shape: which styles of the master it follows, and where it stands inside the outline.
import type { FractionInsets, Insets } from '../../slides/types.ts'
import { resolvePptxColor } from './colors.ts'
import { findStyle, type Inheritance } from './inheritance.ts'
import { type Frame, type PptxPlacement, readFrame } from './placement.ts'
import { type ShapeLayer, type SlideReading, warn } from './reading.ts'
import { readTextBody, type TextBody } from './text-body.ts'
import { warnings } from './warnings.ts'
import { allOf, childOf } from './xml.ts'

const titleTypes = ['title', 'ctrTitle']
const marginTypes = ['dt', 'ftr', 'sldNum', 'hdr']

function masterStyle({ type, isDetached }: Inheritance): string {
  if (type && titleTypes.includes(type)) return 'titleStyle'
  return type && !isDetached && !marginTypes.includes(type) ? 'bodyStyle' : 'otherStyle'
}

const middleOf = ({ x, y, width, height }: Frame) => ({ x: x + width / 2, y: y + height / 2 })

/** How far the sides of a box of text lie inside those of the shape, however both are turned, in page units. */
function innerInsets(shape: Frame, text: Frame, isOnItsSide: boolean, { width, height }: PptxPlacement): Insets {
  const [from, to] = [middleOf(shape), middleOf(text)]
  const shift = new DOMMatrix().rotate(-shape.rotation).transformPoint({ x: to.x - from.x, y: to.y - from.y })
  const inset = (length: number, textLength: number, moved: number, size: number) => {
    if (length <= 0) return [0, 0] as const
    const spare = (length - (textLength || length)) / 2
    return [((spare + moved) / length) * size, ((spare - moved) / length) * size] as const
  }
  const [textWidth, textHeight] = isOnItsSide ? [text.height, text.width] : [text.width, text.height]
  const [left, right] = inset(shape.width, textWidth, shift.x, width)
  const [top, bottom] = inset(shape.height, textHeight, shift.y, height)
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

/** Drawings of a SmartArt give text a box beside the shape's own, and turn it back where the shape is turned. */
function placeInOwnBox(reading: SlideReading, shape: Element, placement: PptxPlacement, body: TextBody): void {
  const textTransform = childOf(shape, 'txXfrm')
  const transform = childOf(shape, 'spPr', 'xfrm')
  if (!textTransform || !transform) return
  const text = readFrame(textTransform)
  const turn = (text.rotation + 360) % 360
  if (turn % 90) {
    warn(reading, warnings.turnedText)
    return
  }
  const isOnItsSide = turn === 90 || turn === 270
  const { left, right, top, bottom } = innerInsets(readFrame(transform), text, isOnItsSide, placement)
  if (turn === 180) {
    body.pptxUnflipTextH = !placement.pptxUnflipTextH
    body.pptxUnflipTextV = !placement.pptxUnflipTextV
    body.insets = grow(body.insets, { left: right, right: left, top: bottom, bottom: top })
    return
  }
  if (isOnItsSide) body.pptxTextRotation = turn === 90 ? 90 : -90
  body.insets = grow(body.insets, { left, right, top, bottom })
}

interface ShapeTextOptions {
  /** The text's colour where the fill decides it. */
  ink?: string
  /** What the outline leaves free, as shares of the box. */
  margins?: FractionInsets
}

export function readShapeText(
  reading: SlideReading,
  shape: Element,
  { relationships }: ShapeLayer,
  inheritance: Inheritance,
  placement: PptxPlacement,
  { ink, margins }: ShapeTextOptions,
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
  if (childOf(shape, 'txXfrm')) placeInOwnBox(reading, shape, placement, body)
  else if (margins) {
    const { width, height } = placement
    const [left, top, right, bottom] = margins
    const room = { left: left * width, right: right * width, top: top * height, bottom: bottom * height }
    body.insets = grow(body.insets, room)
  }
  return body
}

/** Whether some run has its size in a child element, as a few programs write it. */
export const hasSizeElements = (shape: Element): boolean =>
  allOf(childOf(shape, 'txBody'), 'drawing', 'rPr').some(run => !run.hasAttribute('sz') && childOf(run, 'sz'))
