// A redraw replaces rows, and what may not be used for a moment is disabled: both take the focus from a control. It
// comes back when the control, or what has taken its place, can be used again.

import { sameControl } from './row-focus.ts'

/** A menu does not survive the redraw of its row. Answers the button that it hangs on. */
function closeRowMenu(list: HTMLElement): HTMLElement | undefined {
  const menu = list.querySelector<HTMLElement>(':popover-open')
  if (!menu) return undefined
  const opener = menu.contains(document.activeElement)
    ? list.querySelector<HTMLElement>(`[aria-controls="${CSS.escape(menu.id)}"]`)
    : null
  menu.hidePopover()
  return opener ?? undefined
}

export interface KeptFocusOptions {
  /** What a redraw changes. */
  regions: readonly HTMLElement[]
  list: HTMLElement
  /** What is disabled now will come back. */
  isBusy(): boolean
}

/** Answers what wraps a redraw. */
export function createKeptFocus({ regions, list, isBusy }: KeptFocusOptions): (redraw: () => void) => void {
  let wanted: HTMLElement | undefined
  /** Has the focus until then. */
  let substitute: Element | null = null

  return redraw => {
    const opener = closeRowMenu(list)
    const { activeElement } = document
    const hasMoved = activeElement !== document.body && activeElement !== wanted && activeElement !== substitute
    if (hasMoved) wanted = undefined
    if (opener) wanted = opener
    else if (!wanted && activeElement instanceof HTMLElement && regions.some(region => region.contains(activeElement)))
      wanted = activeElement
    redraw()
    if (!wanted) return
    const control = wanted.isConnected ? wanted : sameControl(wanted)
    if (control && control !== document.activeElement) control.focus({ preventScroll: true })
    substitute = document.activeElement
    if (!isBusy()) wanted = undefined
  }
}
