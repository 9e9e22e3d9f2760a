// Where things lie on the page that the canvas shows: a pointer in page units, and what is laid over the canvas.

import { slidePageSize } from '../../../slides/slide-geometry.ts'
import type { Placement, Slide } from '../../../slides/types.ts'
import type { ScreenPoint } from '../../types.ts'

export interface PagePoint {
  x: number
  y: number
}

/** How many page units one pixel of the screen is. */
export function pageScale(canvas: HTMLCanvasElement, slide: Slide): PagePoint {
  const { width, height } = slidePageSize(slide)
  const shown = canvas.getBoundingClientRect()
  return { x: width / shown.width, y: height / shown.height }
}

export function pagePoint(canvas: HTMLCanvasElement, slide: Slide, { clientX, clientY }: ScreenPoint): PagePoint {
  const { left, top } = canvas.getBoundingClientRect()
  const scale = pageScale(canvas, slide)
  return { x: (clientX - left) * scale.x, y: (clientY - top) * scale.y }
}

/** A press begins no selection of words. The mouse event still arrives elsewhere: open popups close on it. */
export function keepWordsUnselected(element: HTMLElement): void {
  element.addEventListener('mousedown', event => {
    if (event.button === 0) event.preventDefault()
  })
}

/** Lays an element in the canvas's parent over a part of the page. */
export function placeOnPage(
  element: HTMLElement,
  { x, y, width, height, rotation = 0 }: Placement,
  slide: Slide | undefined,
): void {
  const page = slidePageSize(slide)
  Object.assign(element.style, {
    left: `${(x / page.width) * 100}%`,
    top: `${(y / page.height) * 100}%`,
    width: `${(width / page.width) * 100}%`,
    height: `${(height / page.height) * 100}%`,
    rotate: `${rotation}deg`,
  })
}
