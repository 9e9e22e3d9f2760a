// The frame over the canvas that shows the selected object, and in a table the chosen cells.

import { element } from '../../../common/ui-actions.ts'
import { tableRangeBox } from '../../../slides/slide-data-objects.ts'
import { options } from '../given.ts'
import { placeOnPage } from './place.ts'
import { readTable, selectedObject } from './selected.ts'

let frame: HTMLElement
let cells: HTMLElement

function placeCells(): void {
  const { data, range } = readTable()
  cells.hidden = !data || !range
  if (!data || !range) return
  const { x, y, width, height } = tableRangeBox(data, range, 100, 100)
  Object.assign(cells.style, { left: `${x}%`, top: `${y}%`, width: `${width}%`, height: `${height}%` })
}

/** Places the selection frame and the chosen cells. */
export function placeFrame(): void {
  const object = selectedObject()
  frame.hidden = !object || object.hidden === true
  if (!object || object.hidden) return
  placeOnPage(frame, object, options.getSlide())
  frame.classList.toggle('is-locked', object.locked === true)
  placeCells()
}

export function setupFrame(handles: readonly HTMLElement[]): void {
  frame = element('div', 'slide-object-selection')
  frame.hidden = true
  cells = element('div', 'slide-table-selection')
  cells.hidden = true
  cells.ariaHidden = 'true'
  frame.append(cells, ...handles)
  options.canvas.parentElement!.append(frame)
}
