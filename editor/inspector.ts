// The command bar above the canvas, the panel beside it, and the tools that float over it. Ties the object editor and
// the floating bars to the session.

import { $ } from '../common/ui-actions.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import { writeOnCanvas } from './canvas-text.ts'
import { createCommandBar } from './inspector/command-bar.ts'
import { createFloatingTools } from './inspector/floating-tools.ts'
import { createModes } from './inspector/modes.ts'
import { createNotes } from './inspector/notes.ts'
import { createPageRatio } from './inspector/page-ratio.ts'
import { createSelectionFollower } from './inspector/selection.ts'
import { createSourceModes } from './inspector/source-modes.ts'
import { setupObjectEditor } from './object-editor.ts'
import type { Editor, EditorCanvas, InspectorOperations } from './types.ts'

export function createInspector(editor: Editor): InspectorOperations {
  const { session } = editor
  const canvas = $<EditorCanvas>('#slide-editor-preview')
  /** Until then the canvas tells where the texts of another page stand. */
  const isDrawn = () => canvas.slotsFor === session.slide()
  const modes = createModes(editor)
  const notes = createNotes(editor)
  const commands = createCommandBar(editor)
  const floating = createFloatingTools(editor)

  const objectEditor = setupObjectEditor({
    container: $('#slide-object-editor'),
    canvas,
    getSlide: () => session.slide(),
    isBusy: () => session.busy,
    changed() {
      editor.operations.refreshPreview()
      editor.operations.positionFloatingTools()
    },
    selected: createSelectionFollower(editor),
    selectBase: region => editor.operations.selectBase(isDrawn() ? region : undefined),
    editBase(region, point) {
      if (isDrawn()) editor.operations.editBaseText(region.field, point)
    },
    baseMenu(region, point) {
      if (isDrawn()) editor.operations.openBaseMenu(region, point)
    },
    insertImage: file => void editor.operations.importSlideAsset(file, 'image', canvas),
    setBackground: element => editor.operations.setBackground(element),
    editData: element => editor.operations.openSlideData(element),
    chooseShape: (anchor, selected, choose) => commands.shapes.open(anchor, { selected, choose }),
    tableColors: () => editor.operations.usedSlideTextColors(),
    tableSelectionChanged: floating.syncTable,
    menuChanged: floating.setMenuOpen,
    beforeChange: session.captureCheckpoint,
    getLetters: () => session.selectedLetters,
    setLetters(letters) {
      session.selectedLetters = letters
      if (!letters) return
      editor.operations.refreshFormatScope()
      editor.operations.syncFloatingTools()
    },
    openText: (text, place) => writeOnCanvas(text, place),
    finishText: () => finishCanvasText(),
    report: session.report,
    reportText(message) {
      $('#slide-inspector-text-status').textContent = message
    },
  })

  return {
    objectEditor,
    ...modes,
    ...notes,
    ...commands.operations,
    ...floating.operations,
    ...createPageRatio(editor),
    ...createSourceModes(editor),
    closeInspectorTools() {
      commands.close()
      floating.close()
      document.querySelector<HTMLDialogElement>('.slide-object-dialog')?.close()
      $('#slide-speaker-notes').hidden = $('#slide-speaker-notes-cancel').hidden = true
      $('#slide-speaker-notes-open').ariaExpanded = 'false'
    },
  }
}
