// A press on the canvas selects what lies there, and moves it when the pointer goes on. On the table that is selected
// already, a click chooses a cell.

import { tableCellAt } from '../../../slides/slide-data-objects.ts'
import { carriesData } from '../../../slides/slide-geometry.ts'
import type { SlideCanvas } from '../../../slides/slide-objects.ts'
import type { SlideObject } from '../../../slides/types.ts'
import { options } from '../given.ts'
import { showPlace } from '../inspected.ts'
import { editText } from './canvas-text.ts'
import { setTableSelection } from './cells.ts'
import { objectsAt, pointInObject, regionAt } from './hit-test.ts'
import { keepWordsUnselected, type PagePoint, pagePoint } from './place.ts'
import { selectedObject } from './selected.ts'
import { objectChanged, selectObject } from './selection.ts'

/** A hand that clicks moves the pointer a little. */
const clickReachPx = 3

interface Drag {
  element: SlideObject
  /** Where the pointer went down. */
  press: PagePoint
  pointer: PointerEvent
  /** Where the object was then. */
  x: number
  y: number
  moved: boolean
  choosesCell: boolean
}

let drag: Drag | undefined

function chooseCell(table: SlideObject, press: PagePoint, extend: boolean): void {
  if (!table.tableData || table !== selectedObject()) return
  const { x, y } = pointInObject(table, press)
  const cell = tableCellAt(table.tableData, x / table.width + 0.5, y / table.height + 0.5)
  setTableSelection(cell, extend)
}

function release(event: PointerEvent): void {
  if (!drag || event.pointerId !== drag.pointer.pointerId) return
  const { element, press, pointer, moved, choosesCell } = drag
  drag = undefined
  if (moved) showPlace()
  else if (choosesCell && event.type === 'pointerup') chooseCell(element, press, pointer.shiftKey)
}

/** Another page shows. */
export function forgetDrag(): void {
  drag = undefined
}

export function setupDragging(): void {
  const canvas: SlideCanvas = options.canvas

  keepWordsUnselected(canvas)
  canvas.addEventListener('pointerdown', event => {
    // A second finger is none of a drag's, and chooses nothing.
    if (event.button !== 0 || !event.isPrimary || options.isBusy()) return
    // A field counts when it is left, and its value is meant for what is selected until now.
    canvas.focus({ preventScroll: true })
    const slide = options.getSlide()
    if (!slide) return
    const press = pagePoint(canvas, slide, event)
    const [element] = objectsAt(slide, press)
    const choosesCell = element?.kind === 'table' && element === selectedObject()
    if (!choosesCell) selectObject(element?.id)
    if (!element) return options.selectBase(regionAt(canvas.editableRegions, press))
    if (element.locked) return
    canvas.setPointerCapture(event.pointerId)
    drag = { element, press, pointer: event, x: element.x, y: element.y, moved: false, choosesCell }
  })

  canvas.addEventListener('pointermove', event => {
    const slide = options.getSlide()
    if (!drag || event.pointerId !== drag.pointer.pointerId || options.isBusy() || !slide) return
    const { element, press, pointer, x, y, moved } = drag
    if (!(event.buttons & 1)) return release(event)
    const distance = Math.hypot(event.clientX - pointer.clientX, event.clientY - pointer.clientY)
    if (!moved && distance < clickReachPx) return
    drag.moved = true
    const point = pagePoint(canvas, slide, event)
    element.x = Math.round(x + point.x - press.x)
    element.y = Math.round(y + point.y - press.y)
    objectChanged()
  })
  canvas.addEventListener('pointerup', release)
  canvas.addEventListener('lostpointercapture', release)

  canvas.addEventListener('dblclick', event => {
    const slide = options.getSlide()
    if (options.isBusy() || !slide) return
    const point = pagePoint(canvas, slide, event)
    const [element] = objectsAt(slide, point)
    const region = regionAt(canvas.editableRegions, point)
    if (element && carriesData(element)) {
      if (!element.locked) options.editData(element)
    } else if (element) editText(element, event)
    else if (region) options.editBase(region, event)
  })
}
