// The canvas with the current page, and every other picture of a page that the editor shows.

import { $ } from '../common/ui-actions.ts'
import { drawAuthoredSlide, type SlideCanvas } from '../slides/slide-objects.ts'
import { displayScale } from './canvas/scale.ts'
import { createThumbnails } from './canvas/thumbnails.ts'
import { setupAnimationPanel } from './slide-animation-panel.ts'
import { type CanvasOperations, type Editor, later } from './types.ts'

export { displayScale } from './canvas/scale.ts'

export function createCanvas(editor: Editor): CanvasOperations {
  const { session } = editor
  const canvas = $<SlideCanvas & HTMLCanvasElement>('#slide-editor-preview')

  const animationPanel = setupAnimationPanel($('#slide-animation-panel'), {
    getSlide: () => session.slide(),
    getSlides: () => session.model?.slides ?? [],
    getSelection() {
      const { selectedBaseField } = session
      return editor.operations.objectEditor.current()?.id ?? (selectedBaseField && `base:${selectedBaseField}`)
    },
    mutate(change) {
      if (session.change(change)) editor.operations.refreshPreview()
    },
    play: (mode, options) => editor.operations.previewAnimations(mode, options),
    stop: () => editor.operations.stopAnimationPreview(),
  })

  return {
    ...createThumbnails(),
    refreshPreview() {
      const slide = session.slide()
      if (slide && !session.viewingGroupPages) {
        void drawAuthoredSlide(canvas, slide, displayScale(canvas), { editSlots: true })
      }
    },
    schedulePreview: later,
    positionCanvasOverlay: later,
    syncBaseSelection: later,
    syncEmptyPlaceholders: later,
    finishCanvasText() {
      $('#slide-editor').querySelector<HTMLElement>('.slide-canvas-text-editor')?.blur()
    },
    revealPageText: later,
    updateCanvasZoom: later,
    syncPageMedia: later,
    releaseEditorMedia: later,
    hideCanvas: later,
    closeCanvas: later,
    previewAnimations: later,
    stopAnimationPreview: later,
    animationPanel,
  }
}
