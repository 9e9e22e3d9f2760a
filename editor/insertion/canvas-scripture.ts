// Finds the passage that goes onto the canvas.

import { element } from '../../common/ui-actions.ts'
import type { CanvasScripturePicker, Editor, InsertState } from '../types.ts'

/** Fills the host with its controls. */
export function createCanvasScripturePicker(
  _editor: Editor,
  _state: InsertState,
  host: HTMLElement,
): CanvasScripturePicker {
  const search = element('input')
  host.replaceChildren(search)
  return { search, hasSelection: () => true, update() {}, dispose() {} }
}
