// Works on the objects of the page that is being edited. It keeps no copy of the document and knows only its options.
// One half lives on the canvas, the other in the inspector; they share one record.

import { createObjectCanvas } from './object-editor/canvas-half.ts'
import { createObjectPanel } from './object-editor/panel-half.ts'
import type { ObjectCanvas, ObjectEditing, ObjectEditor, ObjectEditorOptions, ObjectPanel } from './types.ts'

/** The object editor of this page. */
export let objectEditor: ObjectEditor

export function setupObjectEditor(options: ObjectEditorOptions): void {
  const nothing = () => {}
  const { report = nothing } = options
  const editing: ObjectEditing = {
    options: {
      selectBase: nothing,
      editBase: nothing,
      baseMenu: nothing,
      insertImage: nothing,
      setBackground: nothing,
      editData: nothing,
      chooseShape: nothing,
      tableColors: () => [],
      tableSelectionChanged: nothing,
      menuChanged: nothing,
      getLetters: () => undefined,
      setLetters: nothing,
      openText: nothing,
      finishText: nothing,
      report,
      reportText: report,
      beforeChange: nothing,
      ...options,
    },
    selection: { layers: new Set(), anchor: undefined, multiSelect: false, table: undefined },
    get canvas() {
      return canvas
    },
    get panel() {
      return panel
    },
  }
  const canvas: ObjectCanvas = createObjectCanvas(editing)
  const panel: ObjectPanel = createObjectPanel(editing)
  objectEditor = canvas
}
