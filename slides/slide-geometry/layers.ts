// The objects of a page from back to front.
import type { Slide, SlideObject } from '../types.ts'

export type LayerMove = 'front' | 'back' | 'up' | 'down'

/** The objects that are drawn, in a new list: an imported page's own ones, then those added in the editor. */
export function activeObjects(slide: Pick<Slide, 'sourceMode' | 'elements' | 'overlays'>): SlideObject[] {
  return [...((slide.sourceMode === 'elements' && slide.elements) || []), ...(slide.overlays ?? [])]
}

/** The list that takes a page's layer changes; on an imported page that is one list from then on. */
export function slideLayerItems(slide: Slide): SlideObject[] {
  if (slide.sourceMode === 'elements') {
    slide.elements ??= []
    slide.elements.push(...(slide.overlays ?? []))
    slide.overlays = []
    return slide.elements
  }
  slide.overlays ??= []
  return slide.overlays
}

/** Answers whether anything moved; only then is the page changed. */
export function moveSlideLayer(slide: Slide, id: string, action: LayerMove): boolean {
  const order = activeObjects(slide)
  const from = order.findIndex(object => object.id === id)
  if (from < 0) return false
  const last = order.length - 1
  const targets = { front: last, back: 0, up: Math.min(from + 1, last), down: Math.max(from - 1, 0) }
  const to = targets[action] ?? from
  if (to === from) return false
  const items = slideLayerItems(slide)
  items.splice(to, 0, ...items.splice(from, 1))
  return true
}
