// Keeps the keyboard at work: a control that is disabled, hidden or replaced drops the focus where no key is heard.

import { drawNow } from '../signals.ts'

type Place = Element | null | undefined | false

/** The page's active element stays a disabled or hidden one until the next picture. */
export function isFocusLost(): boolean {
  const focused = document.activeElement
  return !focused || focused.matches('body, dialog, :disabled') || !focused.checkVisibility()
}

/** Focuses the first of them that can take it. */
export function focusFirst(...places: readonly Place[]): void {
  const before = document.activeElement
  for (const place of places) {
    if (!(place instanceof HTMLElement) || place === document.body) continue
    place.focus({ preventScroll: true })
    // Some controls hand the focus on to a widget in front of them, so only the outcome tells.
    const now = document.activeElement
    if (!isFocusLost() && (now === place || now !== before)) return
  }
}

/** Whoever has a place to type and press already stays there. */
export function rescueFocus(...places: readonly Place[]): void {
  if (isFocusLost()) focusFirst(...places)
}

/**
 * For work that disables or hides the control which began it. The answer gives a lost focus back to it, else to the
 * first of the other places that can take it; it moves nobody who had none.
 */
export function rememberFocus(): (...others: readonly Place[]) => void {
  const before = document.activeElement
  return (...others) => {
    if (!before || before === document.body || !isFocusLost()) return
    drawNow()
    rescueFocus(before, ...others)
  }
}

const nameOf = (control: Element): string => control.ariaLabel || control.textContent || ''

/** Changes a list under the reader's hands: the focus stays on the same action, known by its id, else by its name. */
export function keepAction(list: HTMLElement, change: () => void): void {
  const focused = list.contains(document.activeElement) ? document.activeElement : null
  change()
  if (!focused || focused === document.activeElement) return
  const actions = [...list.querySelectorAll<HTMLElement>('button, [aria-label]')]
  const same =
    actions.find(({ id }) => id && id === focused.id) ?? actions.find(each => nameOf(each) === nameOf(focused))
  same?.focus({ preventScroll: true })
}
