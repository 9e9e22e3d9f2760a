// The fields of the selected object, the layer list, and the texts that don't fit their boxes.

import { activeObjects } from '../../slides/slide-geometry.ts'
import { later, type ObjectEditing, type ObjectPanel } from '../types.ts'

export function createObjectPanel(editing: ObjectEditing): ObjectPanel {
  const { options, selection } = editing

  function forgetRemoved(): void {
    const slide = options.getSlide()
    const present = new Set(slide && activeObjects(slide).map(({ id }) => id))
    for (const id of selection.layers) if (!present.has(id)) selection.layers.delete(id)
    if (!present.has(selection.anchor)) selection.anchor = undefined
  }

  return {
    render() {
      editing.canvas.closeMenu()
      forgetRemoved()
      editing.canvas.position()
    },
    checkOverflow: later,
    syncTable: later,
  }
}
