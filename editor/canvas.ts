// The canvas with the current page, and every other picture of a page that the editor shows.

import { $ } from '../common/ui-actions.ts'
import { previewAnimations, stopAnimationPreview } from './canvas/animation-preview.ts'
import { setupOverlays } from './canvas/overlays.ts'
import { releaseEditorMedia, setupPageMedia } from './canvas/page-media.ts'
import { closePageText, setupPageTextSection } from './canvas/page-text-section.ts'
import { clearCanvas, refreshPreview, setupPreview } from './canvas/preview.ts'
import { resetZoom, setupZoom } from './canvas/zoom.ts'
import { session } from './given.ts'
import { selectedObject } from './object-editor.ts'
import { setupAnimationPanel } from './slide-animation-panel.ts'

/**
 * Connects the parts of the canvas and gives the animation panel its way to the session. The panel
 * reads the page and the selection through callbacks, so it gets the state at the moment of each
 * call. Its edits go through session.change, and the preview is redrawn only when that returns a
 * truthy result.
 */
export function setupCanvas(): void {
  setupPreview()
  setupZoom()
  setupPageTextSection()
  setupPageMedia()
  setupAnimationPanel($('#slide-animation-panel'), {
    getSlide: () => session.slide(),
    getSlides: () => session.model?.slides ?? [],
    getSelection() {
      const { selectedBaseField } = session
      // A selected object wins over page text. With no object and 'title' selected, the result is
      // 'base:title'.
      return selectedObject()?.id ?? (selectedBaseField && `base:${selectedBaseField}`)
    },
    mutate(change) {
      if (session.change(change)) refreshPreview()
    },
    play: previewAnimations,
    stop: stopAnimationPreview,
  })
  setupOverlays()
}

/** The editor closes: zoom, players, drawings and thumbnails end. */
export function closeCanvas(): void {
  stopAnimationPreview()
  releaseEditorMedia()
  clearCanvas()
  resetZoom()
  closePageText()
}
