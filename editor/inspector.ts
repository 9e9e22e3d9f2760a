// The command bar above the canvas, the panel beside it, and the tools that float over it. Ties the object editor and
// the floating bars to the session.

import { $ } from '../common/ui-actions.ts'
import { createPageRatio } from './inspector/page-ratio.ts'
import { createSourceModes } from './inspector/source-modes.ts'
import { setupObjectEditor } from './object-editor.ts'
import { type Editor, type InspectorOperations, later } from './types.ts'

export function createInspector(editor: Editor): InspectorOperations {
  const { session } = editor
  const objectEditor = setupObjectEditor({
    container: $('#slide-object-editor'),
    canvas: $<HTMLCanvasElement>('#slide-editor-preview'),
    getSlide: () => session.slide(),
    isBusy: () => session.busy,
    changed: () => editor.operations.refreshPreview(),
    selected() {},
    beforeChange: session.captureCheckpoint,
    report: session.report,
  })

  return {
    objectEditor,
    showTools: later,
    setInspectorVisible: later,
    isInspectorVisible: () => !$('#slide-inspector').hidden,
    revealInspectorSection: later,
    syncInspectorCommands: later,
    arrangeInsertCommands: later,
    openPalette: later,
    syncSpeakerNotes: later,
    closeSpeakerNotes: later,
    syncFloatingTools: later,
    positionFloatingTools: later,
    ...createPageRatio(editor),
    ...createSourceModes(editor),
    closeInspectorTools: later,
  }
}
