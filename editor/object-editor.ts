// Works on the objects of the page that is being edited. It keeps no copy of the document and knows only its options.
// One half lives on the canvas, the other in the inspector, which follows the first.

import { editText } from './object-editor/canvas-half/canvas-text.ts'
import { mutateTable } from './object-editor/canvas-half/cells.ts'
import { addObject } from './object-editor/canvas-half/changes.ts'
import { canPaste, copyToClipboard, pasteObject } from './object-editor/canvas-half/clipboard.ts'
import { forgetDrag } from './object-editor/canvas-half/dragging.ts'
import { pressKey } from './object-editor/canvas-half/keys.ts'
import { closeMenu, showMenu } from './object-editor/canvas-half/menu.ts'
import { forgetResize } from './object-editor/canvas-half/resizing.ts'
import { readTable, selectedObject } from './object-editor/canvas-half/selected.ts'
import { clearSelection, selectObject } from './object-editor/canvas-half/selection.ts'
import { hasTextSelection, textStyle, updateStyles } from './object-editor/canvas-half/text-format.ts'
import { setupObjectCanvas } from './object-editor/canvas-half.ts'
import { giveObjectEditor, options, selection } from './object-editor/given.ts'
import { setupObjectPanel } from './object-editor/panel-half.ts'
import type { ObjectEditor, ObjectEditorOptions } from './types.ts'

let checkOverflow = () => {}

/** What the other tools ask of it. */
export const objectEditor: ObjectEditor = {
  load() {
    closeMenu()
    options.finishText()
    selection.multiSelect = false
    forgetDrag()
    forgetResize()
    clearSelection()
  },
  current: selectedObject,
  select: selectObject,
  clear: clearSelection,
  add: addObject,
  editText,
  readTable,
  mutateTable,
  copyToClipboard,
  paste: pasteObject,
  canPaste,
  showMenu,
  hasTextSelection,
  textStyle,
  updateStyles,
  pressKey,
  checkOverflow: () => checkOverflow(),
}

export function setupObjectEditor(options: ObjectEditorOptions): void {
  giveObjectEditor(options)
  setupObjectCanvas()
  checkOverflow = setupObjectPanel()
}
