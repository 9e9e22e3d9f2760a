// The canvas with the current page, and every other picture of a page that the editor shows.

import { $ } from '../common/ui-actions.ts'
import { createAnimationPreview } from './canvas/animation-preview.ts'
import { createOverlays } from './canvas/overlays.ts'
import { createPageMedia } from './canvas/page-media.ts'
import { createPageTextSection } from './canvas/page-text-section.ts'
import { createPreview } from './canvas/preview.ts'
import { createZoom } from './canvas/zoom.ts'
import { setupAnimationPanel } from './slide-animation-panel.ts'
import type { CanvasOperations, Editor, EditorCanvas } from './types.ts'

export function createCanvas(editor: Editor): CanvasOperations {
  const { session } = editor
  const canvas = $<EditorCanvas>('#slide-editor-preview')
  const preview = createPreview(editor, canvas)
  const resetZoom = createZoom()
  const pageText = createPageTextSection(editor)
  const media = createPageMedia(editor)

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
    ...preview.operations,
    ...createOverlays(editor, canvas),
    ...pageText.operations,
    ...media,
    ...createAnimationPreview(editor, canvas),
    closeCanvas() {
      editor.operations.stopAnimationPreview()
      media.releaseEditorMedia()
      preview.clear()
      resetZoom()
      pageText.close()
    },
    animationPanel,
  }
}
