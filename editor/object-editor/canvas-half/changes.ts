// Adding, removing, arranging and locking objects. What the selection or a lock forbids does nothing.

import { moveSlideLayer } from '../../../slides/slide-geometry.ts'
import type { SlideObject } from '../../../slides/types.ts'
import type { LayerAction } from '../../types.ts'
import { options } from '../given.ts'
import { showObjects } from '../inspected.ts'
import { selectedObject } from './selected.ts'
import { clearSelection, objectChanged, selectObject } from './selection.ts'

/**
 * Undefined stands for both no selection and a locked object, so one check in the callers covers
 * both.
 */
function unlocked(): SlideObject | undefined {
  const element = selectedObject()
  return element?.locked ? undefined : element
}

export function addObject(element: SlideObject, allowBusy = false): void {
  const slide = options.getSlide()
  if (!slide || (options.isBusy() && !allowBusy)) return
  // Only the source mode 'elements' puts the object among the elements; otherwise it goes into the
  // overlays. The list is made when missing.
  const list = slide.sourceMode === 'elements' ? 'elements' : 'overlays'
  element.id = crypto.randomUUID()
  slide[list] ??= []
  slide[list].push(element)
  selectObject(element.id)
  objectChanged()
}

export function removeObject(): void {
  const slide = options.getSlide()
  const element = unlocked()
  if (!slide || !element) return
  options.beforeChange()
  // The object is found by identity and must be in one of the two lists, as an index of -1 would
  // make splice take the last entry.
  const list = slide.overlays?.includes(element) ? slide.overlays : (slide.elements ?? [])
  list.splice(list.indexOf(element), 1)
  clearSelection()
  objectChanged()
  // The last message may be about what is gone.
  options.report('')
}

export function reorderObject(action: LayerAction): void {
  const slide = options.getSlide()
  const element = unlocked()
  if (!slide || !element?.id) return
  options.beforeChange()
  // When no move is reported, nothing is announced as changed.
  if (!moveSlideLayer(slide, element.id, action)) return
  showObjects()
  objectChanged()
}

export function toggleLock(): void {
  // Asks selectedObject, since unlocked would hide the very object that is to be freed.
  const element = selectedObject()
  if (!element || options.isBusy()) return
  options.beforeChange()
  element.locked = !element.locked
  showObjects()
  objectChanged()
}
