// Runs whenever the editor closes, whatever closed it.

import { $ } from '../../common/ui-actions.ts'
import { forgetBatches } from '../backgrounds/last-batches.ts'
import { backgroundPreviewSource } from '../backgrounds/summary.ts'
import { forgetThumbnails } from '../canvas/thumbnails.ts'
import { closeCanvas } from '../canvas.ts'
import { closeDeckSettings } from '../deck-settings.ts'
import { options, session } from '../given.ts'
import { hideInsertPanel } from '../insertion/hide-panels.ts'
import { closeInspectorTools } from '../inspector.ts'
import { loadObjects } from '../object-editor.ts'
import { forgetPages } from '../pages/navigation.ts'
import { animationPanel } from '../slide-animation-panel.ts'
import { closeLayoutPicker } from '../templates/layout-picker.ts'
import type { EditorSession } from '../types.ts'

/**
 * An element taken out of the document or hidden by its style, `visibility: hidden` included,
 * can't receive focus. Null and undefined give false, so callers can pass an opener that was not
 * given.
 */
const canBeSeen = (element: HTMLElement | null | undefined): element is HTMLElement =>
  element?.isConnected === true && element.checkVisibility({ visibilityProperty: true })

/** What the operator came from, or stands for it. */
function nextFocus({ quickMode, quickOpener, quickFlow }: EditorSession): HTMLElement | null {
  if (quickMode) {
    // The opener may have gone or been hidden while the editor was open; then a button of the page
    // takes its place, chosen by whether quick use had a flow.
    if (canBeSeen(quickOpener)) return quickOpener
    return document.querySelector<HTMLElement>(quickFlow ? '#assistant-add' : '#presentation-quick-use')
  }
  return $('#presentation-document-actions').hidden ? $('#presentation-create') : $('#presentation-edit')
}

/**
 * The panels and the canvas are closed while the session still has its model; the model and the
 * caches go after that.
 */
export function closeEditor(): void {
  // The steps hold copies of the pages, which would stay in memory for the whole service.
  session.startHistory()
  closeLayoutPicker()
  closeInspectorTools()
  options.draftPreview?.close()
  animationPanel.dismiss()
  closeDeckSettings()
  closeCanvas()
  backgroundPreviewSource()
  hideInsertPanel()

  Object.assign(session, { model: undefined, initialSnapshot: undefined, removedPages: [] })
  forgetBatches()
  forgetThumbnails()
  forgetPages()
  loadObjects()

  // Has to be chosen before the next line clears the quick fields. Afterwards quick use would look
  // like ordinary editing, and focus would go to the document buttons instead of the opener.
  const focus = nextFocus(session)
  Object.assign(session, { quickMode: false, quickOpener: undefined, quickFlow: undefined })
  $('#slide-editor').removeAttribute('data-quick-use')
  focus?.focus({ preventScroll: true })
}
