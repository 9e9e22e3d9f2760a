// Where an object stands and how large it is, also when it is turned about its centre.
import type { SlideObject } from '../types.ts'
import type { PageSize } from './page.ts'

export type ElementBox = Pick<SlideObject, 'x' | 'y' | 'width' | 'height' | 'rotation'>
export type ElementCorner = 'nw' | 'ne' | 'sw' | 'se'
export type ElementAlignment = 'left' | 'center' | 'right' | 'top' | 'middle' | 'bottom'

const minSide = 4
const maxWidth = 3200
const maxHeight = 1800

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high)

function turn({ rotation = 0 }: ElementBox): { cos: number; sin: number } {
  const angle = (rotation * Math.PI) / 180
  return { cos: Math.cos(angle), sin: Math.sin(angle) }
}

/** The size of the upright box around a turned object; both share their centre. */
export function turnedSize(element: ElementBox): PageSize {
  const { width, height } = element
  const { cos, sin } = turn(element)
  return {
    width: Math.abs(width * cos) + Math.abs(height * sin),
    height: Math.abs(width * sin) + Math.abs(height * cos),
  }
}

/**
 * The size after a corner was dragged by (du, dv) in the object's own frame. Imported objects can lie
 * outside the limits; such a side may stay as it is, but does not move further out.
 */
function draggedSize({ width, height }: ElementBox, du: number, dv: number, keepRatio: boolean): PageSize {
  const least = { width: Math.min(minSide, width), height: Math.min(minSide, height) }
  const most = { width: Math.max(maxWidth, width), height: Math.max(maxHeight, height) }
  if (!keepRatio) {
    return {
      width: clamp(width + du, least.width, most.width),
      height: clamp(height + dv, least.height, most.height),
    }
  }
  // A side as thin as a line says nothing about the scale: one unit more would double the object.
  const isThin = { width: width < minSide, height: height < minSide }
  const byWidth = isThin.width === isThin.height ? Math.abs(du / width) >= Math.abs(dv / height) : isThin.height
  const smallest = Math.max(isThin.width ? 0 : minSide / width, isThin.height ? 0 : minSide / height)
  const scale = clamp(
    byWidth ? (width + du) / width : (height + dv) / height,
    smallest,
    Math.min(most.width / width, most.height / height),
  )
  return { width: Math.max(width * scale, least.width), height: Math.max(height * scale, least.height) }
}

/** The box after a corner was dragged by page units; the opposite corner keeps its place on the page. */
export function resizeSlideElement(
  element: ElementBox,
  corner: ElementCorner,
  dx: number,
  dy: number,
  keepRatio = false,
): { x: number; y: number; width: number; height: number } {
  const { x, y, width, height } = element
  const { cos, sin } = turn(element)
  const right = corner.includes('e') ? 1 : -1
  const down = corner.includes('s') ? 1 : -1
  const size = draggedSize(element, right * (dx * cos + dy * sin), down * (dy * cos - dx * sin), keepRatio)
  const across = (right * (size.width - width)) / 2
  const along = (down * (size.height - height)) / 2
  return {
    x: x + width / 2 + across * cos - along * sin - size.width / 2,
    y: y + height / 2 + across * sin + along * cos - size.height / 2,
    ...size,
  }
}

/** The place that puts a turned object against an edge of the page or into its middle. */
export function alignSlideElement(
  element: ElementBox,
  alignment: ElementAlignment,
  page: PageSize = { width: 1600, height: 900 },
): { x: number } | { y: number } {
  const turned = turnedSize(element)
  if (alignment === 'left') return { x: (turned.width - element.width) / 2 }
  if (alignment === 'right') return { x: page.width - (turned.width + element.width) / 2 }
  if (alignment === 'center') return { x: (page.width - element.width) / 2 }
  if (alignment === 'top') return { y: (turned.height - element.height) / 2 }
  if (alignment === 'bottom') return { y: page.height - (turned.height + element.height) / 2 }
  return { y: (page.height - element.height) / 2 }
}
