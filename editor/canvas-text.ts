// The one place where text is written on the canvas, be it the page's own or that of an object. The page draws every
// letter; an unseen text area takes the keys, and caret and selection are laid over what is drawn.

import { type OpenText, openText } from './canvas-text/open-text.ts'
import { beginWriting } from './canvas-text/writing.ts'
import { session } from './given.ts'
import type { CanvasText, ScreenPoint, TextRange } from './types.ts'

const movingKeys: readonly string[] = ['Backspace', 'Delete', 'ArrowLeft', 'ArrowRight']

let open: OpenText | undefined

/** A point places the caret; without a place all is selected. */
export function writeOnCanvas(text: CanvasText, place?: ScreenPoint | TextRange): void {
  const ending = beginWriting()
  // What was done before is a step of its own, however soon the first letter follows.
  session.captureCheckpoint()
  open = openText(text, place, ending)
  ending.addEventListener('abort', () => {
    open = undefined
  })
}

/** A tool has changed the look of the text, which now goes on. */
export function resumeCanvasText(takesFocus = true): void {
  open?.accept()
  open?.follow()
  if (takesFocus) open?.focus()
}

/** A key that is pressed on a tool is meant for the text that is written. False when none is. */
export function takeCanvasKey({ key, ctrlKey, metaKey, target }: KeyboardEvent): boolean {
  const isCommand = ctrlKey || metaKey
  const writes = isCommand ? /^[cvx]$/i.test(key) : (key.length === 1 && key !== ' ') || movingKeys.includes(key)
  const isForField = target instanceof Element && target.matches('input, select')
  // The browser gives the key to what has the focus by then.
  if (writes && !isForField) open?.focus()
  return open !== undefined
}
