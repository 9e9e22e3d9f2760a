// The command bar above the canvas, the panel beside it, and the tools that float over it. Ties the object editor and
// the floating bars to the session.

import { $ } from '../common/ui-actions.ts'
import { findCanvas } from './canvas/find-canvas.ts'
import { refreshPreview } from './canvas/preview.ts'
import { isInText } from './canvas-meant.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import { resumeCanvasText, writeOnCanvas } from './canvas-text.ts'
import { session } from './given.ts'
import { chooseShape, closeCommandBar, setupCommandBar } from './inspector/command-bar.ts'
import {
  closeFloatingTools,
  followMenu,
  positionFloatingTools,
  setupFloatingTools,
  syncFloatingTools,
} from './inspector/floating-tools.ts'
import { openTools, setupModes } from './inspector/modes.ts'
import { setupNotes } from './inspector/notes.ts'
import { setupPageRatio } from './inspector/page-ratio.ts'
import { followSelection } from './inspector/selection.ts'
import { setupSourceModes } from './inspector/source-modes.ts'
import { openPictureCrop, openSlideData } from './object-dialogs.ts'
import { setupObjectEditor } from './object-editor.ts'
import { selectBase } from './page-text/base-selection.ts'
import { editBaseText } from './page-text/canvas-editing.ts'
import { refreshFormatScope } from './page-text/format-state.ts'
import { formatFloatingText } from './page-text/formatting.ts'
import { openBaseMenu } from './page-text/text-menu.ts'
import { usedSlideTextColors } from './page-text/used-colors.ts'
import { importSlideAsset, setBackground } from './pictures.ts'

/** Until then the canvas tells where the texts of another page stand. */
const isDrawn = () => findCanvas().slotsFor === session.slide()

export function setupInspector(): void {
  const canvas = findCanvas()
  setupModes()
  setupNotes()
  setupCommandBar()
  setupFloatingTools({
    format(changes, options) {
      formatFloatingText(changes, options)
      // A menu or list that closes now would keep the keys from the text that is written.
      setTimeout(() => resumeCanvasText(!isInText(document.activeElement)))
    },
    editData: openSlideData,
    crop: openPictureCrop,
    showInspector: object => openTools('object', object),
  })
  setupObjectEditor({
    container: $('#slide-object-editor'),
    canvas,
    getSlide: () => session.slide(),
    isBusy: () => session.busy,
    changed() {
      refreshPreview()
      positionFloatingTools()
    },
    selected: followSelection,
    selectBase: region => selectBase(isDrawn() ? region : undefined),
    editBase(region, point) {
      if (isDrawn()) editBaseText(region.field, point)
    },
    baseMenu(region, point) {
      if (isDrawn()) openBaseMenu(region, point, () => editBaseText(region.field))
    },
    insertImage: file => void importSlideAsset(file, 'image', canvas),
    setBackground,
    editData: openSlideData,
    chooseShape,
    tableColors: usedSlideTextColors,
    tableSelectionChanged: () => syncFloatingTools(),
    menuChanged: followMenu,
    beforeChange: session.captureCheckpoint,
    getLetters: () => session.selectedLetters,
    setLetters(letters) {
      session.selectedLetters = letters
      if (!letters) return
      refreshFormatScope()
      syncFloatingTools()
    },
    openText: writeOnCanvas,
    finishText: finishCanvasText,
    report: session.report,
    reportText(message) {
      $('#slide-inspector-text-status').textContent = message
    },
  })
  setupPageRatio()
  setupSourceModes()
}

/** The editor closes, and with it menus, pickers, floating tools, object dialog and notes. */
export function closeInspectorTools(): void {
  closeCommandBar()
  closeFloatingTools()
  document.querySelector<HTMLDialogElement>('.slide-object-dialog')?.close()
  $('#slide-speaker-notes').hidden = $('#slide-speaker-notes-cancel').hidden = true
  $('#slide-speaker-notes-open').ariaExpanded = 'false'
}
