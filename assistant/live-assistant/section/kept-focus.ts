// A drawing replaces rows, and what may not be used for a moment is disabled: both take the focus from a control. It
// comes back when the control, or what has taken its place, can be used again.

import { drawn } from '../../../common/signals.ts'
import { $ } from '../../../common/ui-actions.ts'
import { controlsBusy } from '../busy.ts'
import { sameControl } from '../row-focus.ts'

const regions = ['#live-assistant', '#assistant-return-panel', '#assistant-return-quick', '#booth-play-next'].map(
  part => $(part),
)
const list = $('#assistant-list')

let wanted: HTMLElement | undefined
/** Has the focus until then. */
let substitute: Element | null = null
let isSettling = false

/** The button on which an open menu hangs that has the focus. The menu doesn't survive when its row is replaced. */
function menuOpener(): HTMLElement | undefined {
  const menu = document.activeElement?.closest('[role="menu"]')
  if (!menu) return undefined
  return list.querySelector<HTMLElement>(`[aria-controls="${CSS.escape(menu.id)}"]`) ?? undefined
}

function remember(): void {
  const { activeElement } = document
  const hasMoved = activeElement !== document.body && activeElement !== wanted && activeElement !== substitute
  if (hasMoved) wanted = undefined
  if (!wanted && activeElement instanceof HTMLElement && regions.some(region => region.contains(activeElement))) {
    wanted = activeElement
  }
}

/** Other drawings of the same turn may first have to give the control free. */
function settle(): void {
  isSettling = false
  if (!controlsBusy()) wanted = undefined
}

function keepFocus(draw: () => void): void {
  const opener = menuOpener()
  remember()
  draw()
  if (opener && !opener.isConnected) wanted = opener
  if (!wanted) return
  const control = wanted.isConnected ? wanted : sameControl(wanted)
  if (control && control !== document.activeElement) control.focus({ preventScroll: true })
  substitute = document.activeElement
  if (isSettling) return
  isSettling = true
  queueMicrotask(settle)
}

/** Draws a part of the section, and again whenever what it has read has changed. Answers what ends it. */
export function drawnInPlace(draw: () => void): () => void {
  return drawn(() => keepFocus(draw))
}
