// The one place where text is written on the canvas, be it the page's own or that of an object. The page draws every
// letter; an unseen text area takes the keys, and caret and selection are laid over what is drawn.

import { $ } from '../common/ui-actions.ts'
import { type OpenText, openText } from './canvas-text/open-text.ts'
import type { CanvasTextOperations, Editor } from './types.ts'

const movingKeys: readonly string[] = ['Backspace', 'Delete', 'ArrowLeft', 'ArrowRight']

export function createCanvasText(editor: Editor): CanvasTextOperations {
  const canvas = $<HTMLCanvasElement>('#slide-editor-preview')
  let open: OpenText | undefined

  return {
    writeOnCanvas(text, place) {
      open?.end()
      // What was done before is a step of its own, however soon the first letter follows.
      editor.session.captureCheckpoint()
      open = openText(editor, canvas, text, place, () => {
        open = undefined
      })
    },
    isWritingOnCanvas: () => open !== undefined,
    finishCanvasText: () => open?.end(),
    followCanvasText: () => open?.follow(),
    resumeCanvasText(takesFocus = true) {
      open?.accept()
      open?.follow()
      if (takesFocus) open?.focus()
    },
    takeCanvasKey({ key, ctrlKey, metaKey, target }) {
      const writes = (key.length === 1 && key !== ' ') || movingKeys.includes(key)
      const isForField = target instanceof Element && target.matches('input, select')
      // The browser gives the key to what has the focus by then.
      if (writes && !ctrlKey && !metaKey && !isForField) open?.focus()
      return open !== undefined
    },
  }
}
