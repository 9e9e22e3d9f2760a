// Whom a key, a paste or a step back is meant for. A press on a button takes the focus from the canvas, but one still
// looks at what is chosen there.

import { isDialogOpen } from '../common/ui-actions.ts'

const textFields =
  'input:not([type="checkbox"], [type="radio"], [type="range"], [type="color"], [type="file"]), textarea'

/** A choice has a field to search in, which holds the focus after choosing. */
const isUnusedSearch = (target: HTMLElement): boolean =>
  target instanceof HTMLInputElement && !target.value && target.closest('[data-select-for]') !== null

export const isInText = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (target.isContentEditable || target.closest(textFields) !== null) &&
  !isUnusedSearch(target)

/** Everywhere but in an open field or dialog. */
export const isCanvasMeant = (target: EventTarget | null = document.activeElement): boolean =>
  !isDialogOpen() && !isInText(target)

const panels = '#slide-inspector, #slide-editor-pages, .kit-popups'

/** In the panels beside the canvas one deletes, and goes along, what is there: nothing may vanish from the page. */
export const isForPanel = ({ key, target }: KeyboardEvent): boolean =>
  /^(?:Delete|Backspace|Arrow.+)$/.test(key) && target instanceof Element && target.closest(panels) !== null

/** Back or forth, if the key asks for that. */
export function historyStep({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): 1 | -1 | undefined {
  if (altKey || !(ctrlKey || metaKey)) return undefined
  const letter = key.toLowerCase()
  if (letter === 'y') return 1
  if (letter === 'z') return shiftKey ? 1 : -1
  return undefined
}
