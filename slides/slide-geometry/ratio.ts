// A page for the other page height: what it holds keeps its size where it fits, and never leaves the page.
import type { AspectRatio, Bounds, Slide, SlideObject, TextFields, TextStyle } from '../types.ts'
import { copyRecord } from './copy.ts'
import { slidePageSize } from './page.ts'
import { type ElementBox, turnedSize } from './place.ts'
import { scaleFields } from './scale.ts'

/** Exact heights and distances go with the sizes, or the last lines would leave the smaller box. */
function scaleText(item: TextFields, scale: number): void {
  const scaleStyle = (style: TextStyle | undefined) => scaleFields(style, ['size', 'lineHeightPx'], scale)
  scaleFields(item, ['pdfBaseline'], scale)
  scaleStyle(item.style)
  for (const paragraph of item.paragraphs ?? []) {
    scaleFields(paragraph, ['spaceBefore', 'spaceAfter'], scale)
    scaleStyle(paragraph.style)
    for (const run of paragraph.runs) scaleStyle(run.style)
  }
}

function unionOf(boxes: readonly ElementBox[]): Bounds {
  const bounds: Bounds = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity }
  for (const box of boxes) {
    const turned = turnedSize(box)
    const left = box.x + (box.width - turned.width) / 2
    const top = box.y + (box.height - turned.height) / 2
    bounds.left = Math.min(bounds.left, left)
    bounds.top = Math.min(bounds.top, top)
    bounds.right = Math.max(bounds.right, left + turned.width)
    bounds.bottom = Math.max(bounds.bottom, top + turned.height)
  }
  return bounds
}

/** The shift that brings a scaled stretch into a page side. */
const shiftInside = (from: number, to: number, side: number) => Math.max(0, -from) + Math.min(0, side - to)

/** A copy of the page, with the old height's middle on the new one's. */
export function changeSlideRatio(slide: Slide, aspectRatio: AspectRatio): Slide {
  const changed = copyRecord(slide)
  changed.aspectRatio = aspectRatio
  const page = slidePageSize(changed)
  const down = (page.height - slidePageSize(slide).height) / 2

  const objects: SlideObject[] = [...(changed.elements ?? []), ...(changed.overlays ?? [])]
  // A video plays in its own place unless an object on the page stands for it.
  const videos = [changed.media, ...(changed.additionalMedia ?? [])].flatMap(item =>
    item?.placement && !objects.some(({ id }) => id !== undefined && id === item.posterId) ? [item.placement] : [],
  )
  const boxes = [...objects, ...videos]
  for (const box of boxes) box.y += down
  if (!boxes.length) return changed

  const { left, top, right, bottom } = unionOf(boxes)
  const scale = Math.min(1, page.width / Math.max(1, right - left), page.height / Math.max(1, bottom - top))
  const dx = shiftInside(left * scale, right * scale, page.width)
  const dy = shiftInside(top * scale, bottom * scale, page.height)
  for (const box of boxes) {
    box.x = box.x * scale + dx
    box.y = box.y * scale + dy
    box.width *= scale
    box.height *= scale
  }
  for (const object of objects) {
    scaleText(object, scale)
    for (const cell of object.tableData?.cells.flat() ?? []) scaleText(cell, scale)
  }
  return changed
}
