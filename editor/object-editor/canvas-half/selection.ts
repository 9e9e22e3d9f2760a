// Which objects are selected, and who hears of it.

import { activeObjects } from '../../../slides/slide-geometry.ts'
import type { ObjectCanvas, ObjectEditing } from '../../types.ts'

type SelectionOperations = Pick<
  ObjectCanvas,
  'current' | 'select' | 'clear' | 'setLayerSelection' | 'notify' | 'announce'
>

export function createSelection(editing: ObjectEditing): SelectionOperations {
  const { options, selection } = editing

  const operations: SelectionOperations = {
    current() {
      const slide = options.getSlide()
      if (!slide || selection.layers.size !== 1) return undefined
      return activeObjects(slide).find(({ id }) => id !== undefined && selection.layers.has(id))
    },
    setLayerSelection(ids, anchor, fromLayers = false) {
      options.setLetters()
      selection.table = undefined
      selection.layers = new Set(ids)
      selection.anchor = anchor
      // What was told last is about something else.
      if (selection.layers.size) editing.canvas.announce('')
      editing.panel.render()
      options.selected(operations.current(), { fromLayers, multiple: selection.layers.size > 1 })
    },
    select: (id, { fromLayers } = {}) => operations.setLayerSelection(id ? [id] : [], id, fromLayers),
    clear: () => operations.select(),
    notify() {
      editing.canvas.position()
      editing.panel.checkOverflow()
      options.changed()
    },
    announce: options.report,
  }
  return operations
}
