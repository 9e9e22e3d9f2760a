// Adding, removing, arranging and locking objects. What the selection or a lock forbids does nothing.

import { moveSlideLayer } from '../../../slides/slide-geometry.ts'
import type { SlideObject } from '../../../slides/types.ts'
import type { ObjectCanvas, ObjectEditing } from '../../types.ts'

type ChangeOperations = Pick<ObjectCanvas, 'add' | 'remove' | 'reorder' | 'toggleLock'>

export function createChanges(editing: ObjectEditing): ChangeOperations {
  const { options } = editing

  function unlocked(): SlideObject | undefined {
    const element = editing.canvas.current()
    return element?.locked ? undefined : element
  }

  return {
    add(element, allowBusy = false) {
      const slide = options.getSlide()
      if (!slide || (options.isBusy() && !allowBusy)) return
      const list = slide.sourceMode === 'elements' ? 'elements' : 'overlays'
      element.id = crypto.randomUUID()
      slide[list] ??= []
      slide[list].push(element)
      editing.canvas.select(element.id)
      editing.canvas.notify()
    },
    remove() {
      const slide = options.getSlide()
      const element = unlocked()
      if (!slide || !element) return
      options.beforeChange()
      const list = slide.overlays?.includes(element) ? slide.overlays : (slide.elements ?? [])
      list.splice(list.indexOf(element), 1)
      editing.canvas.clear()
      editing.canvas.notify()
      // The last message may be about what is gone.
      editing.canvas.announce('')
    },
    reorder(action) {
      const slide = options.getSlide()
      const element = unlocked()
      if (!slide || !element?.id) return
      options.beforeChange()
      if (!moveSlideLayer(slide, element.id, action)) return
      editing.panel.render()
      editing.canvas.notify()
    },
    toggleLock() {
      const element = editing.canvas.current()
      if (!element || options.isBusy()) return
      options.beforeChange()
      element.locked = !element.locked
      editing.panel.render()
      editing.canvas.notify()
    },
  }
}
