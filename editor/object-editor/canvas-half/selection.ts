// Selects objects, and tells who follows them.

import { options, selection } from '../given.ts'
import { checkObjects, showObjects } from '../inspected.ts'
import { placeFrame } from './frame.ts'
import { selectedObject } from './selected.ts'

export function selectLayers(ids: Iterable<string>, anchor?: string, fromLayers = false): void {
  options.setLetters()
  selection.table = undefined
  selection.layers = new Set(ids)
  selection.anchor = anchor
  // What was told last is about something else.
  if (selection.layers.size) options.report('')
  placeFrame()
  showObjects()
  options.selected(selectedObject(), { fromLayers, multiple: selection.layers.size > 1 })
}

export const selectObject = (id?: string, { fromLayers = false } = {}): void =>
  selectLayers(id ? [id] : [], id, fromLayers)

export const clearSelection = (): void => selectLayers([])

/** After every change of an object: places the frame, checks for text that doesn't fit, tells the editor. */
export function objectChanged(): void {
  placeFrame()
  checkObjects()
  options.changed()
}
