// Places the caret with a press and selects with a drag; a double press takes the word, a third one the paragraph.

import type { ScreenPoint } from '../types.ts'

export interface PointerSelection {
  placeOf(point: ScreenPoint): { offset: number; meansEnd: boolean }
  /** The caret stands at `to`. */
  select(from: number, to: number, meansEnd: boolean): void
  signal: AbortSignal
}

const words = new Intl.Segmenter(undefined, { granularity: 'word' })

/** What a press means with all that belongs to it. */
function unitAt(text: string, offset: number, presses: number): [start: number, end: number] {
  if (presses === 1) return [offset, offset]
  if (presses === 2) {
    const word = words.segment(text).containing(Math.min(offset, text.length - 1))
    return word ? [word.index, word.index + word.segment.length] : [offset, offset]
  }
  const end = text.indexOf('\n', offset)
  return [text.lastIndexOf('\n', offset - 1) + 1, end < 0 ? text.length : end]
}

export function selectByPointer(
  surface: HTMLElement,
  input: HTMLTextAreaElement,
  { placeOf, select, signal }: PointerSelection,
): void {
  let pressed: { start: number; end: number; presses: number } | undefined

  surface.addEventListener('mousedown', event => {
    // The text area keeps the focus, and its selection when the press asks for the menu.
    event.preventDefault()
    input.focus({ preventScroll: true })
    if (event.button !== 0) return
    const { offset, meansEnd } = placeOf(event)
    const [start, end] = unitAt(input.value, offset, Math.min(event.detail, 3))
    const anchor = input.selectionDirection === 'backward' ? input.selectionEnd : input.selectionStart
    pressed = event.shiftKey ? { start: anchor, end: anchor, presses: 1 } : { start, end, presses: event.detail }
    if (event.shiftKey) select(anchor, offset, meansEnd)
    else select(start, end, meansEnd && start === end)
  })
  window.addEventListener(
    'mousemove',
    event => {
      if (!(event.buttons & 1)) pressed = undefined
      if (!pressed) return
      const { offset, meansEnd } = placeOf(event)
      const [start, end] = unitAt(input.value, offset, Math.min(pressed.presses, 3))
      if (offset < pressed.start) select(pressed.end, start, meansEnd)
      else select(pressed.start, Math.max(end, pressed.end), meansEnd)
    },
    { signal },
  )
}
