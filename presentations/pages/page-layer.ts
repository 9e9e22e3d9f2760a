// Layers over a drawn page, and the places of elements in them.

import { element } from '../../common/ui-actions.ts'
import type { SlideCanvas } from '../../slides/slide-objects.ts'
import type { Box, Slide, SlideMediaItem, SlideObject } from '../../slides/types.ts'

const pageWidth = 1600
const defaultPageHeight = 900

/** Covers the page itself, also on a stage of another shape. */
export function createPageLayer(className: string, canvas: SlideCanvas): HTMLElement {
  const layer = element('div', `presentation-layer ${className}`)
  layer.style.setProperty('--slide-ratio', String(canvas.width / canvas.height))
  return layer
}

/** In percentages of the page, so that the element keeps its place at every size. */
export function placeOnPage(
  placed: HTMLElement,
  canvas: SlideCanvas,
  { x, y, width, height, rotation = 0 }: Box & { rotation?: number },
): void {
  const pageHeight = canvas.pageHeight ?? defaultPageHeight
  const across = (units: number) => `${(units / pageWidth) * 100}%`
  const down = (units: number) => `${(units / pageHeight) * 100}%`
  Object.assign(placed.style, { left: across(x), top: down(y), width: across(width), height: down(height) })
  if (rotation) placed.style.rotate = `${rotation}deg`
}

/** The object that is drawn where the film will play. */
export const coverOf = (slide: Slide | undefined, { posterId }: SlideMediaItem): SlideObject | undefined =>
  posterId === undefined
    ? undefined
    : [...(slide?.elements ?? []), ...(slide?.overlays ?? [])].find(({ id }) => id === posterId)
