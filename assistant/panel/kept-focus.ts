// A drawing replaces rows, and what may not be used for a moment is disabled: both take the focus from a control. It
// comes back when the control, or what has taken its place, can be used again.

import { drawn } from '../../common/signals.ts'
import { $, answerKey, isFocusLost } from '../../common/ui-actions.ts'
import { controlsBusy } from '../busy.ts'
import { given } from '../given.ts'
import { focusView, sameControl } from '../row-focus.ts'
import { state } from '../state.ts'

const regions = ['#live-assistant', '#assistant-return-panel', '#assistant-return-quick', '#booth-play-next'].map(
  part => $(part),
)
const list = $('#assistant-list')
const boothStep = $('#booth-play-next')

let wanted: HTMLElement | undefined
/** Has the focus until then. */
let substitute: Element | null = null
let isSettling = false

/** The button of the row whose menu has the focus, or is about to take it. */
function menuOpener(): HTMLElement | undefined {
  const { activeElement } = document
  const menu = activeElement?.closest('[role="menu"]')
  const isOpening =
    activeElement?.matches('[aria-haspopup="menu"][aria-expanded="true"]') && list.contains(activeElement)
  if (!menu) return isOpening ? (activeElement as HTMLElement) : undefined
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

/** Leaves a step button that was disabled at the end of the list or text: another press must send nothing. */
function leaveStep(): void {
  if (!isFocusLost()) return
  if (wanted === boothStep) $('#booth-title').focus({ preventScroll: true })
  else if (wanted?.closest('#assistant-transport, #assistant-more-below')) focusView()
}

/** Runs after all drawings of the turn. Does nothing while the assistant is busy or the screens are unplugged. */
function settle(): void {
  isSettling = false
  if (controlsBusy() || given.lostScreens()) return
  leaveStep()
  wanted = undefined
}

/** A menu doesn't survive when its row is replaced: the new row opens its own, at the same entry. */
function reopenMenu(opener: HTMLElement, entry: Element | null): void {
  const control = sameControl(opener)
  control?.focus({ preventScroll: true })
  if (!control?.matches('[aria-haspopup="menu"]')) return
  control.click()
  const sameEntry = entry && sameControl(entry)
  if (sameEntry?.closest('[role="menu"]')) sameEntry.focus()
}

function keepFocus(draw: () => void): void {
  const opener = menuOpener()
  const { activeElement } = document
  remember()
  draw()
  if (opener && !opener.isConnected) {
    wanted = undefined
    reopenMenu(opener, activeElement)
  }
  if (!wanted) return
  const control = wanted.isConnected ? wanted : sameControl(wanted)
  if (control && control !== document.activeElement) control.focus({ preventScroll: true })
  substitute = document.activeElement
  if (isSettling) return
  isSettling = true
  queueMicrotask(settle)
}

/** Draws a part of the panel, and again whenever what it has read has changed. Answers what ends it. */
export function drawnInPlace(draw: () => void): () => void {
  return drawn(() => keepFocus(draw))
}

export function setupKeptFocus(): void {
  // A press beside all controls lets go of the last one. A press on one that may not be used is not heard here.
  document.addEventListener('mousedown', event => {
    if (!event.defaultPrevented) wanted = undefined
  })
  // For the moment in which a button of the lookup rests, the press is still meant for the verse that stands there: the
  // booth or the console would send a picture of its own.
  answerKey('lookupSend', () => {
    const isResting = state.tab === 'scripture' && isFocusLost() && wanted?.closest('#live-assistant')
    return isResting ? undefined : 'next row'
  })
}
