// The frame over the canvas that shows the selected object, and in a table the chosen cells.

import { element } from '../../../common/ui-actions.ts'
import { tableRangeBox } from '../../../slides/slide-data-objects.ts'
import type { ObjectCanvas, ObjectEditing } from '../../types.ts'
import { placeOnPage } from './place.ts'

export function createFrame(editing: ObjectEditing, handles: readonly HTMLElement[]): Pick<ObjectCanvas, 'position'> {
  const { options } = editing
  const frame = element('div', 'slide-object-selection')
  frame.hidden = true
  const cells = element('div', 'slide-table-selection')
  cells.hidden = true
  cells.ariaHidden = 'true'
  frame.append(cells, ...handles)
  options.canvas.parentElement!.append(frame)

  function positionCells(): void {
    const { data, range } = editing.canvas.readTable()
    cells.hidden = !data || !range
    if (!data || !range) return
    const { x, y, width, height } = tableRangeBox(data, range, 100, 100)
    Object.assign(cells.style, { left: `${x}%`, top: `${y}%`, width: `${width}%`, height: `${height}%` })
  }

  return {
    position() {
      const object = editing.canvas.current()
      frame.hidden = !object || object.hidden === true
      if (!object || object.hidden) return
      placeOnPage(frame, object, options.getSlide())
      frame.classList.toggle('is-locked', object.locked === true)
      positionCells()
    },
  }
}
