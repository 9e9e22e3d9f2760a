// What the keys do that are meant for the canvas. The first rule that fits holds.

import { tableCells } from '../../../slides/slide-data-objects.ts'
import { writeObjectText } from '../../../slides/slide-text.ts'
import type { SlideObject, TableData, TableMerge } from '../../../slides/types.ts'
import { options, selection } from '../given.ts'
import { showPlace } from '../inspected.ts'
import { editText } from './canvas-text.ts'
import { mutateTable, setTableSelection } from './cells.ts'
import { removeObject, reorderObject } from './changes.ts'
import { copyObject, copyToClipboard } from './clipboard.ts'
import { openMenu } from './menu.ts'
import { readTable, selectedObject } from './selected.ts'
import { objectChanged } from './selection.ts'

const steps: Readonly<Record<string, readonly [dx: number, dy: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
const longStep = 10

const isDelete = ({ key }: KeyboardEvent) => key === 'Delete' || key === 'Backspace'

/** With Shift a bracket key reports another character, so its place on the keyboard counts. */
const isBracket = ({ key, code, shiftKey }: KeyboardEvent, bracket: '[' | ']'): boolean =>
  key === bracket || (shiftKey && code === (bracket === ']' ? 'BracketRight' : 'BracketLeft'))

function emptyCells(data: TableData, range?: TableMerge): void {
  for (const cell of range ? tableCells(data, range) : []) writeObjectText(cell, '')
}

/** Keys that a control answers itself: a button is pressed, a list or slider goes on, a search is emptied. */
function isForControl(event: KeyboardEvent): boolean {
  const { key, target } = event
  if (!(target instanceof Element)) return false
  if (target.closest(':popover-open:not([popover="manual"])')) return true
  const isForField = (key in steps || isDelete(event)) && target.matches('input, select')
  return isForField || ['Enter', 'Escape', 'F10', 'ContextMenu'].includes(key)
}

/** Marking words leaves the focus on no control. Once another one is pressed, the object is meant again. */
const copiesWords = ({ target }: KeyboardEvent): boolean =>
  target instanceof HTMLElement && target.tabIndex < 0 && document.getSelection()?.isCollapsed === false

function moveCells([dx, dy]: readonly [number, number], extend: boolean): void {
  const { data } = readTable()
  if (!data) return
  if (!selection.table) setTableSelection({ row: 0, column: 0 })
  const { row, column } = selection.table!.point
  const within = (place: number, count: number) => Math.max(0, Math.min(place, count - 1))
  const point = { row: within(row + dy, data.rows.length), column: within(column + dx, data.columns.length) }
  setTableSelection(point, extend)
}

/** What the key does to a table, if it means its cells. */
function tableAction(event: KeyboardEvent): (() => void) | undefined {
  const step = steps[event.key]
  if (step && (selection.table || event.shiftKey)) return () => moveCells(step, event.shiftKey)
  if (!selection.table) return undefined
  if (event.key === 'Escape') return () => setTableSelection()
  return isDelete(event) ? () => mutateTable(emptyCells) : undefined
}

function objectAction(event: KeyboardEvent, object: SlideObject): (() => void) | undefined {
  const { key, shiftKey } = event
  if (event.ctrlKey || event.metaKey) {
    if (key.toLowerCase() === 'd') return event.isComposing ? undefined : copyObject
    if (isBracket(event, ']')) return () => reorderObject(shiftKey ? 'front' : 'up')
    if (isBracket(event, '[')) return () => reorderObject(shiftKey ? 'back' : 'down')
  }
  const step = steps[key]
  if (!step) return isDelete(event) ? removeObject : undefined
  return () => {
    const length = shiftKey ? longStep : 1
    object.x += step[0] * length
    object.y += step[1] * length
    showPlace()
    objectChanged()
  }
}

function openObjectMenu(): void {
  const { left, top, width, height } = options.canvas.getBoundingClientRect()
  openMenu(left + width / 2, top + height / 2)
}

function actionOf(event: KeyboardEvent, object: SlideObject): (() => void) | undefined {
  const { key } = event
  if ((event.ctrlKey || event.metaKey) && key.toLowerCase() === 'c') {
    return copiesWords(event) ? undefined : () => copyToClipboard()
  }
  if (object.locked) return undefined
  if (key === 'Enter') return () => (object.kind === 'table' ? options.editData(object) : editText(object))
  if ((key === 'F10' && event.shiftKey) || key === 'ContextMenu') return openObjectMenu
  return (object.kind === 'table' ? tableAction(event) : undefined) ?? objectAction(event, object)
}

/** A key that is meant for the canvas. Answers whether it did something to what is chosen there. */
export function pressKey(event: KeyboardEvent): boolean {
  const object = selectedObject()
  const isElsewhere = event.target !== options.canvas && event.target !== document.body
  if (options.isBusy() || !object || !options.canvas.checkVisibility()) return false
  if (isElsewhere && isForControl(event)) return false
  const action = actionOf(event, object)
  if (!action) return false
  event.preventDefault()
  event.stopPropagation()
  action()
  return true
}
