// Runs whenever the editor closes, whatever closed it.

import { $ } from '../../common/ui-actions.ts'
import { forgetBatches } from '../backgrounds/last-batches.ts'
import { forgetThumbnails } from '../canvas/thumbnails.ts'
import { forgetPages } from '../pages/navigation.ts'
import type { Editor } from '../types.ts'

const canBeSeen = (element: HTMLElement | null | undefined): element is HTMLElement =>
  element?.isConnected === true && element.checkVisibility({ visibilityProperty: true })

/** What the operator came from, or stands for it. */
function nextFocus({ quickMode, quickOpener, quickFlow }: Editor['session']): HTMLElement | null {
  if (quickMode) {
    if (canBeSeen(quickOpener)) return quickOpener
    return document.querySelector<HTMLElement>(quickFlow ? '#assistant-add' : '#presentation-quick-use')
  }
  return $('#presentation-document-actions').hidden ? $('#presentation-create') : $('#presentation-edit')
}

export function closeEditor({ session, operations, options }: Editor): void {
  // The steps hold copies of the pages, which would stay in memory for the whole service.
  session.startHistory()
  operations.closeLayoutPicker()
  operations.closeInspectorTools()
  options.draftPreview?.close()
  operations.animationPanel.dismiss()
  operations.closeDeckSettings()
  operations.closeCanvas()
  operations.backgroundPreviewSource()
  operations.closeInsertPanel(false)

  Object.assign(session, { model: undefined, initialSnapshot: undefined, removedPages: [] })
  forgetBatches()
  forgetThumbnails()
  forgetPages()
  operations.objectEditor.load()

  const focus = nextFocus(session)
  Object.assign(session, { quickMode: false, quickOpener: undefined, quickFlow: undefined })
  $('#slide-editor').removeAttribute('data-quick-use')
  focus?.focus({ preventScroll: true })
}
