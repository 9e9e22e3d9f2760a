// Works on the objects of the page that is being edited. It keeps no copy of the document and knows only its options.
// One half lives on the canvas, the other in the inspector, which follows the first.

import { forgetDrag } from './object-editor/canvas-half/dragging.ts'
import { closeMenu } from './object-editor/canvas-half/menu.ts'
import { forgetResize } from './object-editor/canvas-half/resizing.ts'
import { clearSelection } from './object-editor/canvas-half/selection.ts'
import { setupObjectCanvas } from './object-editor/canvas-half.ts'
import { giveObjectEditor, options, selection } from './object-editor/given.ts'
import { setupObjectPanel } from './object-editor/panel-half.ts'
import type { ObjectEditorOptions } from './types.ts'

export { editText } from './object-editor/canvas-half/canvas-text.ts'
export { mutateTable } from './object-editor/canvas-half/cells.ts'
export { addObject } from './object-editor/canvas-half/changes.ts'
export { canPaste, copyToClipboard, pasteObject } from './object-editor/canvas-half/clipboard.ts'
export { pressKey } from './object-editor/canvas-half/keys.ts'
export { showMenu } from './object-editor/canvas-half/menu.ts'
export { readTable, selectedObject } from './object-editor/canvas-half/selected.ts'
export { clearSelection, selectObject } from './object-editor/canvas-half/selection.ts'
export { hasTextSelection, textStyle, updateStyles } from './object-editor/canvas-half/text-format.ts'
export { checkObjects } from './object-editor/inspected.ts'

/** Another page or document is shown. */
export function loadObjects(): void {
  closeMenu()
  options.finishText()
  selection.multiSelect = false
  forgetDrag()
  forgetResize()
  clearSelection()
}

export function setupObjectEditor(options: ObjectEditorOptions): void {
  giveObjectEditor(options)
  setupObjectCanvas()
  setupObjectPanel()
}
